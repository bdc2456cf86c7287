#pragma once

#include "ui/BaseScreen.h"

class MissionItemController;
class MissionLevelProgressLogic;
class PackBar;
class Shelf;

// The list of the running missions, with the way to the end of the chapter above it.
class MissionScreen : public BaseScreen {
 public:
  // Opens the list, or offers the next chapter when there are no more missions.
  static void Open();
  MissionScreen() : BaseScreen(SlideScreenWithFadeAnimation) { ShowBalances(); }
  void OnCreate() override;
  std::string screenTitle() const override { return "Mission Panel"; }
  // Where the key of a claimed mission flies to.
  Ref<Widget> key() const { return progress; }
  // A row for each mission, and the chest when all of a pack are claimed.
  void Refresh();

 protected:
  void Fill() override;
  void PrepareForInAnimation() override;
  void AfterScreenInAnimationCompleted() override;
  void OnClickClose() override;

 private:
  void AddRows();
  // Only one row at a time shows its buttons for adverts and gems.
  void Unfold(const Ref<MissionItemController>& row);

  Ref<MissionLevelProgressLogic> map;
  Ref<Text> progress;
  Ref<PackBar> packDone;
  Ref<Shelf> list;
  std::vector<Ref<MissionItemController>> rows;
  Ref<MissionItemController> unfolded;
  bool isFilled = false;
};
