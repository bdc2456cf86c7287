#pragma once

#include "core/Singleton.h"
#include "ui/DealPanel.h"

// From time to time a special cleaner offers to take some tons out of the dump yard, for an advert or gems.
class SuperCleanerScreenLogic : public SingletonBaseController<SuperCleanerScreenLogic> {
 public:
  void OnFirstFrame() override;
  // What is taken for an advert, and for gems: never more than there is.
  int Tons(bool isForGems) const;
  void Clean(bool isForGems);

 private:
  void StartTimer();
  void RefreshButton();
  void Offer();
  Ref<DealerPin> superCleanerButton;
};
