#include "town/SuperCleanerScreenLogic.h"

#include "core/GameManager.h"
#include "economy/PersistentTimerHandler.h"
#include "engine/Particles.h"
#include "engine/Texts.h"
#include "progression/PrestigeHandler.h"
#include "town/Data_DumpYard.h"
#include "town/DumpYard.h"
#include "town/TownMap.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/PopUpGenerator.h"

static constexpr const char* timerKey = "super_cleaner_timer";
// In seconds of play.
static constexpr double superCleanerTimeFrequency = 480;

void SuperCleanerScreenLogic::OnFirstFrame() {
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] {
    const Ref<Data_DumpYard> yard = Data_DumpYard::Instance();
    superCleanerButton =
        Ui::Root(Layer::Pins).Create<DealerPin>(yard->building, Vec3{-9, 12, 0}, "super_cleaner", [this] { Offer(); });
    if (!PersistentTimerHandler::Instance()->CheckIsTimerAvailable(timerKey)) StartTimer();
    Every(Clock::Game, 0, 1, [this] { RefreshButton(); });
  });
}

void SuperCleanerScreenLogic::RefreshButton() {
  const bool isReady = PersistentTimerHandler::Instance()->CheckIsTimerCompleted(timerKey).first;
  superCleanerButton->SetShown(isReady && FTUE_Handler::Instance()->fTUE_MissionIntro.IsDone() &&
                               DumpYard::Instance()->totalDumpCollected >= 1 &&
                               !Data_DumpYard::Instance()->isDumpYardUnlimited);
}

void SuperCleanerScreenLogic::StartTimer() {
  PersistentTimerHandler::Instance()->Begin(timerKey, superCleanerTimeFrequency, true);
}

int SuperCleanerScreenLogic::Tons(bool isForGems) const {
  static constexpr int tons[][2] = {{10, 25}, {15, 25}, {20, 30}, {20, 30}};
  return std::min(tons[PrestigeHandler::CurrentPrestigeLevel()][isForGems],
                  int(DumpYard::Instance()->totalDumpCollected));
}

void SuperCleanerScreenLogic::Offer() {
  DealPanel::Open({.title = Tr("dumpyard", "super_cleaner"),
                   .text = Tr("dumpyard", "super_cleaner_text"),
                   .picture = "super_cleaner",
                   .labels = {Tr("dumpyard", "remove", Tons(false)), Tr("dumpyard", "remove", Tons(true))},
                   .gemPrice = 15,
                   .advertPlacement = "RV_Supercleaner",
                   .gemEvent = "Gem_Supercleaner",
                   .uiName = "clean dumpyard",
                   .offerName = "offer_popup_clean_dumpyard",
                   .onTaken = [this](bool isForGems) { Clean(isForGems); }});
}

// It sweeps once across the yard.
void SuperCleanerScreenLogic::Clean(bool isForGems) {
  const int tons = Tons(isForGems);
  DumpYard::Instance()->TakeTons(float(tons));
  const TownMap::Place yard{Data_DumpYard::Instance()->building->Position(),
                            TownMap::Instance()->Site("dumpyard").turn};
  const Ref<Model> cleaner = Create<Model>("super_cleaner");
  cleaner->object->SetLocalScale(TownMap::truckScale);
  cleaner->object->SetLocalTurn({0, yard.turn + 90, 0});
  cleaner->Create<Particles>("dust");
  Tweens::Run(cleaner->object, 6,
              [cleaner, yard](float part) {
                cleaner->SetPosition(TownMap::From(yard, {-30 + 60 * part, 0, 4}));
                for (const char* brush : {"brush_left", "brush_right"})
                  cleaner->Part(brush).SetTurn({0, part * 2400, 0});
              })
      .Ease(Ease::InOutSine)
      .Then([cleaner] { cleaner->Destroy(); });
  After(Clock::Game, 3,
        [cleaner, tons] { PopUpGenerator::PopupFromSuperClener(cleaner, Tr("dumpyard", "cleaned", tons)); });
  StartTimer();
  RefreshButton();
}
