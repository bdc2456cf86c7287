#pragma once

// What a chapter gives at its start.
struct RewardDataOnPrestige {
  int cashReward, bizCashReward, gemsCashReward, adTicketReward;
};

// Turns what the save holds of one chapter into the beginning of the next. It only changes the store: the scene must be
// loaded anew after it, and nobody may write to the store until then.
//
// The first two switches are light: only missions and the first tutorials begin anew. The one into the fourth chapter
// ends the old town's progress and puts a finished old town in its place: all that can be raised begins anew but for
// what is KEPT in PlayerPrefsHandler's list. Whatever else is stored ends there only when it's WIPED in that list.
struct ChapterSwitch {
  // From the stored chapter to the next.
  static void Run();
  // Changes the store wholly or, when it fails, not at all.
  static void AllOrNothing(const std::function<void()>& change);
  // The last of the old town's piles that a chapter finds clear, whatever the player has left of it.
  static int GetLastTrashPileOrHouseId(int level);

  // What the new town's mayor begins with.
  static constexpr RewardDataOnPrestige newTownReward{50000, 200, 20, 2};
};
