#pragma once

#include "progression/PopulationBaseData.h"
#include "services/PromotionView.h"
#include "ui/BaseScreen.h"

class Shelf;

// The chapter's families: who wants to move in now, and who will when more trash is gone.
class PopulationPanelView : public BaseScreen {
 public:
  PopulationPanelView() { ShowBalances(); }
  std::string screenTitle() const override { return "Population Panel View"; }
  void OnCreate() override;
  // The families come in their order: nobody is let in for nothing while one before them still waits.
  bool CanCollectRewardForThis(const Family& family);

 protected:
  void Fill() override {}
  void PrepareForInAnimation() override { everybody.reset(), UpdateAllItem(); }

 private:
  void UpdateAllItem();
  void TellFacts();
  // The family that has to move in before this one; null when it's this one's turn.
  static const Family* WhoComesFirst(const Family& family);
  void AddItem(const Family& family);
  // Closes the panel, so that the player sees who has come. It opens again if the next family costs nothing.
  void LetThemArrive();
  // Adds the row that sells all families of the chapter at once.
  void AddEverybody();
  Ref<Text> facts;
  Ref<Shelf> list;
  std::map<std::string, Ref<Widget>> listOfItem;
  // The offer of all families, as analytics heard of it: once each time the panel opens.
  std::optional<PromotionView> everybody;
  // How many families had reached their target when the panel was filled.
  int64_t reached = 0;
};
