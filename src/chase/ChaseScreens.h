#pragma once

#include "chase/ChaseController.h"
#include "ui/AbstractPopup.h"
#include "ui/BaseScreen.h"

// The event on one page: its three tasks, the bar that they fill, and what that brings.
class ChaseMainScreenView : public BaseScreen {
 public:
  ChaseMainScreenView() { ShowOnce(); }
  std::string screenTitle() const override { return "Chase Offer"; }
  void OnCreate() override;
  void UpdateProgressBar(const Chase::MSArgs& next);
  // The bar to which collected items fly.
  Ref<Gauge> bar;

 protected:
  void Fill() override;
  // Destroys the page, so that the next one shows how things are by then.
  void OnClickClose() override;

 private:
  void ShowBanner(const ChaseController& chase);
  void ShowTutorialScreen(const ChaseController& chase);
  void ShowMilestone(const ChaseController& chase);
  void ShowTasks(const ChaseController& chase);
  void ShowGrandPrize(const ChaseController& chase);

  bool isExplaining = false;
  // The milestone whose bar the page shows.
  size_t milestone = 0;
  Ref<Text> clock, count;
};

// A full bar and its reward, which the player takes.
class ChaseRewardScreen : public AbstractPopup {
 public:
  ChaseRewardScreen(Ref<ChaseController> chase, size_t milestone) : chase(chase), milestone(milestone) {}
  std::string screenTitle() const override { return "chase reward screen"; }

 protected:
  void Fill() override;

 private:
  void Claim(Chase::RewardModel& reward) const;

  const Ref<ChaseController> chase;
  const size_t milestone;
};
