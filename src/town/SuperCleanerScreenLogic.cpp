#include "town/SuperCleanerScreenLogic.h"

#include "core/GameManager.h"
#include "economy/PersistentTimerHandler.h"
#include "engine/ModelView.h"
#include "engine/Particles.h"
#include "engine/Texts.h"
#include "progression/PrestigeHandler.h"
#include "town/Data_DumpYard.h"
#include "town/DumpYard.h"
#include "town/TownMap.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/AdvertOrGems.h"
#include "ui/PopUpGenerator.h"
#include "ui/UIManager.h"

static constexpr const char* timerKey = "super_cleaner_timer";
// In seconds of play.
static constexpr double superCleanerTimeFrequency = 480;
static constexpr int gemPrice = 15;

void SuperCleanerScreenLogic::OnFirstFrame() {
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] {
    const Ref<Data_DumpYard> yard = Data_DumpYard::Instance();
    superCleanerButton = Ui::Root(Layer::Pins).Create<Pin>(yard->building, Vec3{-9, 12, 0}, 130.0f);
    superCleanerButton->SetSize({150, 150});
    const Ref<Button> button = superCleanerButton->Create<Button>("panel", 66);
    button->object->name = "Super cleaner";
    button->Thick(8).Shadow(14).Fill();
    button->Create<ModelView>("super_cleaner")->At({0.5f, 0.42f}, {}, {118, 118});
    button->onClick.Add(this, [] { UIManager::GetScreen<SuperCleanerPanel>()->Display(); });
    MoveLocal(button, {0, -12, 0}, 0.7f).Ease(Ease::InOutSine).Repeat(-1, true);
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
  const Ref<PersistentTimerHandler> timers = PersistentTimerHandler::Instance();
  timers->RemoveTimerByIDIfExist(timerKey);
  const PersistentTimers::Timer timer = TimerDetails::GetTimerObject(timerKey, superCleanerTimeFrequency);
  timer->useGameTimeOnly = true;
  timers->AddTimerToList(timer);
}

int SuperCleanerScreenLogic::Tons(bool isForGems) const {
  static constexpr int tons[][2] = {{10, 25}, {15, 25}, {20, 30}, {20, 30}};
  return std::min(tons[PrestigeHandler::CurrentPrestigeLevel()][isForGems],
                  int(DumpYard::Instance()->totalDumpCollected));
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

std::string SuperCleanerPanel::screenTitle() const { return Tr("dumpyard", "super_cleaner"); }

void SuperCleanerPanel::Fill() {
  const Ref<ModelView> picture = window->content->Create<ModelView>("super_cleaner", Vec2{360, 360});
  picture->SetSize({900, 360});
  const Ref<Text> text = window->content->Create<Text>(Tr("dumpyard", "super_cleaner_text"), Theme::Size("body"));
  text->Wrap().Align(0.5f).SetSize({900, 110});
  const auto way = [](bool isForGems, const char* placement) {
    return AdvertOrGems::Way{Tr("dumpyard", "remove", SuperCleanerScreenLogic::Instance()->Tons(isForGems)), placement,
                             "offer_popup_clean_dumpyard"};
  };
  PromotionView promotion;
  promotion.source = Source::hub;
  promotion.item_type = "sell";
  promotion.ui_name = "clean dumpyard";
  window->content
      ->Create<AdvertOrGems>(promotion, way(false, "RV_Supercleaner"), way(true, "Gem_Supercleaner"), gemPrice)
      ->onTaken.Add(this, [this](bool isForGems) {
        SuperCleanerScreenLogic::Instance()->Clean(isForGems);
        HideAndDestroy();
      });
}
