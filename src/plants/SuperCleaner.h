#pragma once

#include "engine/Model.h"
#include "ui/DealPanel.h"

// From time to time a special cleaner offers to take some tons out of a yard, for an advert or gems.
class SuperCleaner : public Component {
 public:
  struct Rules {
    Ref<Model> yard;
    // The yard's front looks this way, in degrees.
    float turn = 0;
    // What is taken for an advert, and for gems.
    std::array<int, 2> tons;
    std::function<float()> stock;
    std::function<void(float tons)> take;
    // Somebody may need him.
    std::function<bool()> isWanted;
    const char* timerKey;
    // Of play, from one offer to the next.
    double seconds;
    const char *advertPlacement, *gemEvent, *uiName, *offerName, *screenName = "";
  };
  // Never more than there is.
  int Tons(bool isForGems) const;
  void Clean(bool isForGems);

 protected:
  void SetUp(Rules its);

 private:
  void StartTimer();
  void RefreshButton();
  void Offer();
  Rules rules;
  Ref<DealerPin> superCleanerButton;
};
