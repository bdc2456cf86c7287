#pragma once

#include "core/Singleton.h"
#include "minigame/NodeAndItemSelector.h"
#include "minigame/OpsRewardManger.h"
#include "minigame/OpsServices.h"
#include "minigame/Panels.h"

namespace GridMerge {

class GamePanel;

// One visit to the game on the board, with all that belongs to it: when it goes, nothing stays but what is saved.
class OpsGameManager : public SingletonBaseController<OpsGameManager> {
 public:
  void OnCreate() override;
  void OnDestroy() override;

  void NewGame(int stars = 0);
  // Goes on with the saved run. If the save can't be right, a new run begins with its stars.
  void LoadGame();
  // Back to the first page; the run waits.
  void UnLoadGame();
  // Removes so many random items, or all when there are fewer.
  void RemoveItemsAndContinue(int count);
  // Ends the run, after the player's last look at the ranks.
  void GameOver();
  void AskToLeave();
  // Back to town, where an advert follows if its placement is given; the run waits.
  void Leave(const std::string& interstitial);

  const MergeRun& Run() const { return *run; }
  // The board waits for a drop.
  bool IsPlaying() const { return canSelect; }
  bool IsLesson() const { return lesson.has_value(); }
  std::optional<MergeBoard::Side> RoomBesideBoard() const { return _grid->RoomBeside(); }
  // Puts another item first in the queue, for stars or else for an advert.
  void ChangeBlock(const StarOffer& offer, const Ref<Widget>& button, bool isForStars);

  Ref<PanelManager> _panelManager;
  OpsAnalyticsManager analytics;

 private:
  void ClearBoard();
  void SaveGame() const;
  bool CanSelect(int node) const;
  void OnNodeSelect(int node, PlaceMentType how);
  void TryToUnlock();
  void ShowNodes();
  void ShowStep(const MergeRun::Step& step);
  // Shows how the items of a new run drop; when there are none, those of the saved run come back.
  Routine StartGame(MergeRun::Steps dropped);
  Routine PlayTurn(MergeRun::Steps steps, PlaceMentType how, MergeItemLevel unlockedBefore);
  Routine UntilPlaying();
  // Opens the chests that the run has reached, one after the other; then comes the next drop or the end.
  Routine GoOn();
  void PointOut();

  const MergeConfig& config = MergeConfig::Get();
  std::optional<MergeRun> run;
  Ref<Widget> page;
  Ref<MergeBoard> _grid;
  Ref<NodeAndItemSelector> _nodeSelector;
  Ref<OpsRewardManger> _rewardManger;
  Ref<GamePanel> gamePanel;
  Ref<TutorialPanel> _tutorialPanel;
  Ref<Image> lockIcon;
  bool canSelect = false;
  // How many drops of the lesson are done; empty outside the lesson.
  std::optional<size_t> lesson;
  int HintTutorialCount = 0;
  Tween hint;
};

}  // namespace GridMerge
