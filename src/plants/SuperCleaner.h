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
    // Whether the player may need him now.
    std::function<bool()> isWanted;
    const char* timerKey;
    // Seconds of play from one offer to the next.
    double seconds;
    const char *advertPlacement, *gemEvent, *uiName, *offerName, *screenName = "";
  };
  // How many tons are taken, but never more than there are.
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
