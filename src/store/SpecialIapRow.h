#pragma once

#include "store/StoreLogicAndController.h"
#include "ui/BaseScreen.h"

// Sells something that works for ever: in the store, and in the panel where one would want it. There it shows only from
// the second chapter on, and goes once it is bought.
class SpecialIapRow : public InfoRow {
 public:
  enum class Place { Store, Panel };
  // Its name stands in the table "Store", and under the same key with "_text" what it does.
  SpecialIapRow(SpecialIap index, std::string icon, const std::string& text, Place place = Place::Panel);
  void OnCreate() override;

 private:
  void Refresh();
  PromotionView Describe() const;

  const SpecialIap index;
  const Place place;
  Ref<Button> button;
  Ref<Text> price;
};

// Offers to switch adverts off, after some of them.
class RemoveAdView : public BaseScreen {
 public:
  std::string screenTitle() const override;
  // The game's queue says when.
  static void AnswerTheGame();

 protected:
  void Fill() override;
  void OnClickClose() override { HideAndDestroy(); }
};
