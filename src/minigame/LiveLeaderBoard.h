#pragma once

#include "engine/Widget.h"
#include "minigame/Leaderboard.h"
#include "minigame/Panels.h"

namespace GridMerge {

// One line of a board: rank, portrait, name and score.
class LeaderBoardItem : public Surface {
 public:
  explicit LeaderBoardItem(bool isPlayer = false);
  void OnCreate() override;
  void SetItem(const LeaderboardRow& row);
  void SetRank(int rank) { _rank_Label->Set("#" + std::to_string(rank)); }
  void SetScroe(int score) { _score_Lable->Set(Format(score, "0")); }

 private:
  const bool isPlayer;
  Ref<Text> _rank_Label, _playerName_Label, _score_Lable;
};

// A list of neighbours in which the player's line climbs to its new place.
class ClimbingList : public Widget {
 public:
  ClimbingList(int visibleRows, float rowHeight) : visibleRows(visibleRows), rowHeight(rowHeight) {}
  bool Cuts() const override { return true; }
  void Arrange() override;
  // Moves the player's line up from his old rank and score to the new ones.
  void Climb(const Neighbours& neighbours, const LeaderboardRow& from, const LeaderboardRow& to, float delay,
             std::function<void()> done);

  // Removes the first rows of others, and the player's if he is among the three best: those are shown above the list.
  void RemoveFirst(int others, bool isWithPlayer);

 private:
  void Step(float part);

  const int visibleRows;
  const float rowHeight;
  std::vector<Ref<LeaderBoardItem>> rows;
  std::vector<int> scores;
  Ref<LeaderBoardItem> player;
  LeaderboardRow from, to;
  float begin = 0, end = 0, at = 0;
};

// The player's rank during a run. Each time that he has climbed past some others, the list opens for a moment.
class LiveLeaderBoard : public Widget {
 public:
  void OnCreate() override;
  void Measure() override;
  void OnFrame() override;
  void Open(int score);
  void OnHighScoreChange(int score);

 private:
  void ShowViewPanel();
  void HideViewPanel();
  void IncreaseRank(int newScore, int lastScore);

  Ref<Button> _visiblePlayerItem;
  Ref<Text> label;
  Ref<Button> viewPanel;
  Ref<ClimbingList> list;
  Tween hideRoutine;
  // The score at which the list opens next, the one that it has shown, and the one that counts now.
  int nextLook = 0, shownScore = -1, highScore = 0;
  bool isAnimationComplate = true;
};

// Where the run has brought the player, with the three best of all.
class LeaderboardPanel : public Panel {
 public:
  void Open() override;

 protected:
  void Build() override;

 private:
  void ShowTopThree(std::vector<LeaderboardRow> rows);

  Ref<Text> _score_Label;
  Ref<Column> _topThreePlayerList;
  Ref<ClimbingList> list;
  Ref<Button> _close_Btn;
};

}  // namespace GridMerge
