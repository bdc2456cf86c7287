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
  // Goes on with the saved run. Where no run can have come to what was saved, a new one begins with its stars.
  void LoadGame();
  // Back to the first page; the run waits.
  void UnLoadGame();
  // Makes room on the board, at most as much as there is.
  void RemoveItemsAndContinue(int count);
  // After the last look at the ranks.
  void GameOver();
  void AskToLeave();
  // Back to town, where an advert may fit; the run waits.
  void Leave(const std::string& interstitial);

  const MergeRun& Run() const { return *run; }
  // The board waits for a drop.
  bool IsPlaying() const { return canSelect; }
  bool IsLesson() const { return lesson.has_value(); }
  std::optional<MergeBoard::Side> RoomBesideBoard() const { return _grid->RoomBeside(); }
  // Another item comes first, for stars or else for an advert.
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
  // With what a new run has dropped by itself; without it all that lies there comes back.
  Routine StartGame(MergeRun::Steps dropped);
  Routine PlayTurn(MergeRun::Steps steps, PlaceMentType how, MergeItemLevel unlockedBefore);
  Routine UntilPlaying();
  // Chests one after the other, then the next drop or the end.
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
  // Drops done in the lesson; nothing when there is none.
  std::optional<size_t> lesson;
  int HintTutorialCount = 0;
  Tween hint;
};

}  // namespace GridMerge
