#pragma once

#include "engine/Widget.h"

// The way through the chapter: a road with a chest behind each pack of missions, the trophy at its end, the next
// chapter in the distance, and a truck that has come as far as the player.
class MissionLevelProgressLogic : public Scroll {
 public:
  MissionLevelProgressLogic() : Scroll(Stack::Direction::Across) {}
  void OnCreate() override;
  // Moves the truck to where so many claimed missions lead: at once when the player has just come, driving otherwise.
  void UpdateTruckPosition(int totalMissionClaimed, bool isInstant);
  // The road has no scroll bar, which would look like the progress of the pack.
  void DrawOver(Canvas&) override {}

 private:
  class Road;
  void ShowChests();
  void AddSpecialPoint();
  void AddNextChapter();
  Ref<Road> road;
  Ref<Image> truck;
  std::vector<Ref<Image>> listOfMileStone;
  int claimed = -1;
  // Which mission of this chapter is the hundredth of all.
  int special = 0;
  Ref<Image> specialPoint;
};
