#include "minigame/OpsGameManager.h"

#include "economy/DataStructure.h"
#include "engine/Preferences.h"
#include "minigame/GamePanel.h"
#include "minigame/LiveOppsGenerator.h"
#include "services/QuillmarshSetup.h"
#include "ui/LockComponent.h"
#include "ui/UIHandler.h"
#include "widgets/FloatText.h"
#include "widgets/NotEnoughCashParticle.h"

namespace GridMerge {

void OpsGameManager::OnCreate() {
  Add<LockComponent>();
  Create<OpsAdManager>();
  Create<OpsSoundManager>();
  _rewardManger = Create<OpsRewardManger>(config);
  // Far away from the town.
  object->SetPosition({10000, 0, 0});
  _grid = Create<MergeBoard>(config);
  _grid->onStep.Add(this, &OpsGameManager::ShowStep);

  page = Ui::Root(Layer::Popups).Create<Widget>();
  page->Fill();
  _nodeSelector = page->Create<NodeAndItemSelector>(_grid, config.totalRow * config.totalColumn, config.totalColumn);
  _nodeSelector->canSelect = [this](int node) { return CanSelect(node); };
  _nodeSelector->OnNodeSelect.Add(this, &OpsGameManager::OnNodeSelect);
  _tutorialPanel = page->Create<TutorialPanel>();
  _panelManager = page->Create<PanelManager>();
  _panelManager->Open<MenuPanel>();
}

void OpsGameManager::OnDestroy() {
  if (page) page->Destroy();
  // Writes the best score.
  Preferences::Get().Flush();
}

// --- Begin and end

void OpsGameManager::NewGame(int stars) {
  analytics.Trigger_LiveOps_Start_Event();
  // Pays the chests that the last run has reached and the player hasn't taken.
  if (OpsPreferences::CanContinueGame()) _rewardManger->PayAll(OpsPreferences::Loadgame());
  run.emplace(config, Engine::Get().random, OpsPreferences::HighScore());
  run->KeepStars(stars);
  lesson.reset();
  MergeRun::Steps steps;
  if (!OpsPreferences::IsOpsTutorialFinished() && !config.lessonTargets.empty()) {
    lesson = 0;
    run->BeginLesson();
  } else {
    steps = run->Begin();
  }
  SaveGame();
  Start(StartGame(std::move(steps)));
}

void OpsGameManager::LoadGame() {
  if (!OpsPreferences::CanContinueGame()) return;
  const GameDataClass saved = OpsPreferences::Loadgame();
  run.emplace(config, Engine::Get().random, OpsPreferences::HighScore());
  lesson.reset();
  try {
    run->Load(saved);
  } catch (const std::exception& problem) {
    LogWarning("The saved run on the board can't go on: {}", problem.what());
    NewGame(std::clamp(saved.joker, 0, MostStars(saved.score)));
    FloatText(_nodeSelector->MarkOf(config.totalColumn - 1), Tr("merge_game", "new_board"),
              {.seconds = 5, .bubble = Theme::Get("header")});
    return;
  }
  analytics.Trigger_LiveOps_Start_Event();
  Start(StartGame({}));
}

Routine OpsGameManager::StartGame(MergeRun::Steps dropped) {
  canSelect = false;
  _grid->Clear();
  gamePanel = _panelManager->Open<GamePanel>();
  ShowNodes();
  co_await GameSeconds(0.5f);
  _grid->ShowQueue(run->Queue());
  if (dropped.empty()) {
    co_await _grid->SetOldGridSequence(run->Grid());
  } else {
    co_await _grid->Fill(dropped);
  }
  co_await GoOn();
}

void OpsGameManager::ClearBoard() {
  canSelect = false;
  hint.Stop();
  _nodeSelector->PointAt(-1);
  _tutorialPanel->Say(0);
  _grid->Clear();
  if (lockIcon) lockIcon->Destroy();
}

void OpsGameManager::UnLoadGame() {
  if (!canSelect) return;
  ClearBoard();
  _panelManager->Open<MenuPanel>();
}

void OpsGameManager::GameOver() {
  analytics.Trigger_LiveOps_End_Event();
  OpsPreferences::ClearGame();
  ClearBoard();
  _panelManager->Open<GameOverPanel>();
}

void OpsGameManager::AskToLeave() {
  OpsAnalyticsManager::LogEvent("back_clicked");
  _panelManager->Open<Warning>();
}

void OpsGameManager::Leave(const std::string& interstitial) {
  LiveOppsGenerator::Instance()->DestroyLiveOpsObject();
  if (!interstitial.empty()) QuillmarshSetup::DisplayInterstitial(interstitial);
}

// Nothing of the lesson is saved: whoever leaves it begins it anew.
void OpsGameManager::SaveGame() const {
  if (lesson) return;
  OpsPreferences::SaveHighScore(run->Data().highScore);
  OpsPreferences::SaveGame(run->Save());
}

// --- A drop

bool OpsGameManager::CanSelect(int node) const {
  if (!canSelect || !gamePanel || !gamePanel->IsOpen()) return false;
  if (node < 0) return true;
  if (lesson) return node == config.NodeOf(config.lessonTargets[*lesson]);
  return run->Grid().At(node).IsFree() || node == run->Grid().LockedNodeOnOffer();
}

void OpsGameManager::OnNodeSelect(int node, PlaceMentType how) {
  _nodeSelector->PointAt(-1);
  _grid->SetInteractable(-1);
  _tutorialPanel->Say(0);
  hint.Stop();
  canSelect = false;
  if (!run->Grid().At(node).IsFree()) return TryToUnlock();
  const MergeItemLevel unlockedBefore = run->Data().unlockedItemLevel;
  const int starsBefore = run->Data().startPointer;
  MergeRun::Steps steps = run->Drop(node);
  for (int star = starsBefore; star < run->Data().startPointer; ++star) OpsAnalyticsManager::LogEvent("star:earned");
  if (lesson && ++*lesson == config.lessonTargets.size()) {
    lesson.reset();
    OpsPreferences::SaveTutotrial();
  }
  SaveGame();
  Start(PlayTurn(std::move(steps), how, unlockedBefore));
}

Routine OpsGameManager::PlayTurn(MergeRun::Steps steps, PlaceMentType how, MergeItemLevel unlockedBefore) {
  co_await _grid->Play(steps, run->Queue().back(), how == PlaceMentType::Drag);
  const bool isReward = run->Data().unlockedItemLevel > unlockedBefore ||
                        OpsRewardManger::WaitingChest(run->Number(), run->Data().activeRewardIndex) >= 0;
  // The player sees the merged board for a moment, before a window covers it.
  if (isReward) co_await GameSeconds(0.5f);
  co_await UntilPlaying();
  if (run->Data().unlockedItemLevel > unlockedBefore)
    _panelManager->Open<NewItemUnlockPopup>()->ShowItem(run->Data().unlockedItemLevel);
  co_await GoOn();
}

// Waits while the player is asked whether to leave, or looks at a new item.
Routine OpsGameManager::UntilPlaying() {
  const auto isPlaying = [this] { return gamePanel->IsOpen(); };
  co_await Until(isPlaying);
}

Routine OpsGameManager::GoOn() {
  co_await UntilPlaying();
  const int number = run->Number();
  for (int chest; (chest = OpsRewardManger::WaitingChest(number, run->Data().activeRewardIndex)) >= 0;) {
    const std::function<void(int)> take = [this, number, chest](int times) {
      _rewardManger->Pay(number, chest, times);
    };
    const Ref<RewardClaimSubPanel> claim = page->Create<RewardClaimSubPanel>(_rewardManger->RewardsOf(chest), take);
    const auto isTaken = [claim] { return !claim; };
    co_await Until(isTaken);
  }
  if (run->Grid().IsGameOver()) {
    _panelManager->Open<NoSpaceLeft>();
    co_return;
  }
  if (!lesson && !lockIcon) ShowNodes();
  canSelect = true;
  PointOut();
}

void OpsGameManager::ShowStep(const MergeRun::Step& step) {
  const std::string text = fmt::format("{}{}", step.points, step.combo > 1 ? fmt::format("x{}", step.combo) : "");
  _nodeSelector->SpawnScoreLable(step.node, text, 56 + 14 * float(std::min(step.combo, 4)));
  gamePanel->ShowNumbers(step.data);
}

// A hand shows where to drop: in the lesson always, later at most twice, when the player has hesitated for a while.
void OpsGameManager::PointOut() {
  if (lesson) {
    const int target = config.NodeOf(config.lessonTargets[*lesson]);
    _grid->SetInteractable(target);
    _tutorialPanel->Say(*lesson + 1);
    return _nodeSelector->PointAt(target);
  }
  if (HintTutorialCount > 1) return;
  constexpr float tutorialTime = 10;
  hint = After(Clock::Game, tutorialTime, [this] {
    for (int node = 0; node < run->Grid().Count(); ++node) {
      if (!run->Grid().At(node).IsFree()) continue;
      ++HintTutorialCount;
      return _nodeSelector->PointAt(node);
    }
  });
}

// --- For stars and adverts

void OpsGameManager::ShowNodes() {
  _grid->ShowNodes(run->Grid(), !lesson);
  if (lockIcon) lockIcon->Destroy();
  const int node = run->Grid().LockedNodeOnOffer();
  if (lesson || node < 0) return;
  lockIcon = _nodeSelector->MarkOf(node)->Create<Image>("", Vec2{76, 76});
  lockIcon->At({0.5f, 0.5f}, {}, {76, 76});
  DataStructure::Instance()->Ticket.Subscribe(
      lockIcon.Get(), [icon = lockIcon](int tickets) { icon->SetIcon(tickets > 0 ? "ticket" : "video"); });
}

void OpsGameManager::TryToUnlock() {
  UIHandler::Instance()->PlayTapSoundAndHaptic();
  // An item dragged onto the locked cell goes back to the queue: the drop only opens the cell.
  _grid->ResetItem();
  const Ref<Widget> mark = _nodeSelector->MarkOf(run->Grid().LockedNodeOnOffer());
  const auto end = [this, mark](bool isOpened) {
    if (isOpened) {
      run->UnlockNode();
      ShowNodes();
    } else if (!OpsAdManager::IsAdAvailable()) {
      NotEnoughCashParticle::ShowNoAdEffectParticle(mark);
    }
    canSelect = true;
    SaveGame();
    PointOut();
  };
  OpsAdManager::Instance()->ShowRewardedAd([end] { end(true); }, [end] { end(false); },
                                           fmt::format("tile_unlock_{}", run->Grid().GetRvNodeCounter() + 1));
}

void OpsGameManager::RemoveItemsAndContinue(int count) {
  if (!canSelect || lesson) return;
  for (const int node : run->RemoveItems(count)) _grid->RemoveItem(node);
  SaveGame();
}

void OpsGameManager::ChangeBlock(const StarOffer& offer, const Ref<Widget>& button, bool isForStars) {
  if (!canSelect) return;
  const auto change = [this, offer](int cost) {
    if (!run->ChangeBlock(offer.level, cost)) return;
    _grid->ShowQueue(run->Queue());
    gamePanel->ShowNumbers(run->Data());
    SaveGame();
  };
  if (isForStars) return change(offer.cost);
  const auto refuse = [button] {
    if (!OpsAdManager::IsAdAvailable()) NotEnoughCashParticle::ShowNoAdEffectParticle(button);
  };
  OpsAdManager::Instance()->ShowRewardedAd([change] { change(0); }, refuse, "unlock_object_" + EnumName(offer.level));
}

}  // namespace GridMerge
