#include "plants/SuperCleaner.h"

#include "economy/PersistentTimerHandler.h"
#include "engine/Particles.h"
#include "engine/Texts.h"
#include "map/TownMap.h"
#include "ui/PopUpGenerator.h"

void SuperCleaner::SetUp(Rules its) {
  rules = std::move(its);
  superCleanerButton =
      Ui::Root(Layer::Pins).Create<DealerPin>(rules.yard, Vec3{-9, 12, 0}, "super_cleaner", [this] { Offer(); });
  if (!PersistentTimerHandler::Instance()->CheckIsTimerAvailable(rules.timerKey)) StartTimer();
  Every(Clock::Game, 0, 1, [this] { RefreshButton(); });
}

void SuperCleaner::RefreshButton() {
  const bool isReady = PersistentTimerHandler::Instance()->CheckIsTimerCompleted(rules.timerKey).first;
  // It comes when half a load lies there, and goes when nothing is left: few tons come and go all the time.
  const float least = superCleanerButton->IsShown() ? 1 : float(rules.tons[false]) / 2;
  superCleanerButton->SetShown(isReady && rules.stock() >= least && rules.isWanted());
}

void SuperCleaner::StartTimer() { PersistentTimerHandler::Instance()->Begin(rules.timerKey, rules.seconds, true); }

int SuperCleaner::Tons(bool isForGems) const { return std::min(rules.tons[isForGems], int(rules.stock())); }

void SuperCleaner::Offer() {
  // The last tons may just have gone.
  if (Tons(false) == 0) return RefreshButton();
  DealPanel::Open({.title = Tr("dumpyard", "super_cleaner"),
                   .text = Tr("dumpyard", "super_cleaner_text"),
                   .picture = "super_cleaner",
                   .describe =
                       [this](bool isForGems) {
                         const int tons = Tons(isForGems);
                         return tons > 0 ? Tr("dumpyard", "remove", tons) : "";
                       },
                   .gemPrice = 15,
                   .advertPlacement = rules.advertPlacement,
                   .gemEvent = rules.gemEvent,
                   .uiName = rules.uiName,
                   .offerName = rules.offerName,
                   .screenName = rules.screenName,
                   .onTaken = [this](bool isForGems) { Clean(isForGems); }});
}

// It sweeps once across the yard.
void SuperCleaner::Clean(bool isForGems) {
  const int tons = Tons(isForGems);
  rules.take(float(tons));
  const TownMap::Place yard{rules.yard->Position(), rules.turn};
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
