#pragma once

#include "store/StoreLogicAndController.h"
#include "ui/BaseScreen.h"
#include "widgets/QuietRow.h"

// Sells something that works for ever, in the store and where the player would want it. In the panels of buildings it
// is a quiet line, which is there from the second chapter on and until the thing is bought.
class SpecialIapRow : public QuietRow {
 public:
  enum class Place { Store, Panel, Hub, PopUp };
  // Its name stands in the table "Store", and under the same key with "_text" what it does.
  SpecialIapRow(SpecialIap index, std::string icon, const std::string& text, Place place = Place::Panel);
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  // As tall as it gets, so that it moves no button when it unfolds.
  Vec2 Wanted() override { return InfoRow::Wanted(); }
  void Refresh();

 private:
  void ReportAsSeen();

  const SpecialIap index;
  const Place place;
  Ref<Button> button;
  Ref<Text> price;
  // Where it stands, for analytics; the store's own shelf needs none.
  std::optional<PromotionView> offer;
};

// Offers to switch adverts off, after some of them.
class RemoveAdView : public BaseScreen {
 public:
  RemoveAdView() { ShowOnce(); }
  std::string screenTitle() const override { return "Remove Ad Popup"; }
  // Lets the game's queue of popups show this window from now on.
  static void AnswerTheGame();

 protected:
  void Fill() override;
};
