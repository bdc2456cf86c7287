#include "store/PiggyBank.h"

#include "core/App.h"
#include "core/GameManager.h"
#include "core/ScriptableObjectProvider.h"
#include "core/TriggerPointsManager.h"
#include "economy/DataStructure.h"
#include "economy/PersistentTimerHandler.h"
#include "engine/Format.h"
#include "engine/ModelView.h"
#include "engine/Texts.h"
#include "platform/RemoteValues.h"
#include "store/StoreLogicAndController.h"
#include "town/TownMap.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/HudCorners.h"
#include "ui/ParticleHandler.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"
#include "ui/WorldButton.h"

static constexpr double day = 24 * 3600, week = 7 * day;

void PiggyBankConfig::Check() const {
  if (effort < 1 || total_milestone < 1 || reward_per_milestone < 1)
    throw WrongValue("effort, total_milestone and reward_per_milestone must be at least 1");
  if (GetPiggyBankMaxCapacity() > 1000000) throw WrongValue("so many gems find no room in it");
  if (piggy_min_milestone_for_collect > total_milestone) throw WrongValue("nobody could ever break it");
  for (const std::string& date : {start_cool_down_time, start_time, end_time}) {
    if (!date.empty() && !ParseDate(date)) throw WrongValue(date + " is no date");
  }
}

bool PiggyBankTask::IsPiggyActive() const { return Time::Utc() >= startDate && Time::Utc() < endTime; }
bool PiggyBankTask::IsCoolDownStart() const { return Time::Utc() >= coolDownTime && Time::Utc() < startDate; }

int PiggyBankTask::TriggerTaskIfValid(const ChaseTaskTriggerEventArgs& done) {
  if (done.chaseTaskType != config.type || !IsPiggyActive() || isPiggyBankBreak || IsPiggyBankFull()) return 0;
  const double amount = done.amountInt > 0 ? done.amountInt : done.amountIdleCurrency.RealValue();
  const int64_t all = currentValue + int64_t(std::clamp(amount, 0.0, 1e9));
  const int before = totalCollected, most = config.GetPiggyBankMaxCapacity();
  currentValue = int(all % config.effort);
  totalCollected = int(std::min<int64_t>(most, before + all / config.effort * config.reward_per_milestone));
  if (IsPiggyBankFull()) lastPopUpOpenTime = Time::Utc();
  return totalCollected - before;
}

// --- The manager

void PiggyBankManager::OnCreate() {
  // What was paid before a restart is given as soon as the store opens.
  for (const PiggyBankTask& task : file.savedData.piggyBankTasks) SellHammer(task.config.productId_purchase);
}

void PiggyBankManager::SellHammer(const std::string& productId) {
  StoreLogicAndController::Instance()->AddProduct(productId, [this, productId] { GiveBalance(productId); });
}

void PiggyBankManager::OnFirstFrame() {
  TriggerPointsManager::AddListener(this, [this](const std::string& id) { triggered.insert(id); });
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] { CustomeStart(); });
}

static PiggyDataModel ReadConfiguration() {
  PiggyDataModel data = ScriptableObjectProvider::Get<PiggyDataModel>("piggy_bank");
  data.isEnabled = RemoteValues::Flag("piggy_bank_feature_enabled", data.isEnabled);
  if (!RemoteValues::Has("piggy_config")) return data;
  Guard(nullptr, "the remote piggy banks", [&] {
    PiggyDataModel remote;
    FromJsonText(remote, RemoteValues::Json("piggy_config", "{}"), "remote.json: piggy_config");
    data.piggy_bank_config = std::move(remote.piggy_bank_config);
  });
  return data;
}

void PiggyBankManager::CustomeStart() {
  const PiggyDataModel data = ReadConfiguration();
  if (!data.isEnabled) return;
  for (const PiggyBankConfig& config : data.piggy_bank_config) {
    ActivatePiggy(config);
    SellHammer(config.productId_purchase);
  }
  ChaseManager::taskTrigger->Add(this, [this](const ChaseTaskTriggerEventArgs& done) { OnTaskTrigger(done); });
  AppStatic::OnPreSave().Add(this, [this] { Save(); });
  Every(Clock::Real, 1, 1, [this] { Refresh(); });
}

// Each one once. Those of past weeks are forgotten.
void PiggyBankManager::ActivatePiggy(const PiggyBankConfig& config) {
  PiggyBankTask task;
  task.config = config;
  const auto read = [](const std::string& date, double otherwise) { return ParseDate(date).value_or(otherwise); };
  // The first of January 1970 was a Thursday.
  const double monday = std::floor((Time::Utc() - 4 * day) / week) * week + 4 * day;
  task.coolDownTime = read(config.start_cool_down_time, monday);
  task.startDate = read(config.start_time, task.coolDownTime + day);
  task.endTime = read(config.end_time, task.coolDownTime + week);
  std::vector<PiggyBankTask>& all = file.savedData.piggyBankTasks;
  const auto isSame = [&](const PiggyBankTask& one) {
    return one.config.piggy_id == config.piggy_id && one.coolDownTime == task.coolDownTime;
  };
  if (std::ranges::any_of(all, isSame) || Time::Utc() >= task.endTime) return;
  std::erase_if(all, [](const PiggyBankTask& one) { return Time::Utc() >= one.endTime; });
  all.push_back(std::move(task));
}

PiggyBankTask* PiggyBankManager::Current() {
  if (!FTUE_Handler::Instance()->isTrashHubUnlockFTUEDone()) return nullptr;
  for (PiggyBankTask& task : file.savedData.piggyBankTasks) {
    if (triggered.contains(task.config.trigger) && !task.isPiggyBankBreak &&
        (task.IsPiggyActive() || task.IsCoolDownStart()))
      return &task;
  }
  return nullptr;
}

void PiggyBankManager::OnTaskTrigger(const ChaseTaskTriggerEventArgs& done) {
  PiggyBankTask* const task = Current();
  const int gems = task ? task->TriggerTaskIfValid(done) : 0;
  if (gems == 0) return;
  if (widget) CoinFlyEffectUI::PlayEffect(widget);
  AGSAnalyticalEventBuilder("task_end")
      .AddParameter("triggered_by", "piggy_task_end")
      .AddParameter("source", "piggy_bank")
      .AddParameter("hc", gems)
      .Send();
  Refresh();
}

void PiggyBankManager::Refresh() {
  if (!App::IsGameInitialized) return;
  PiggyBankTask* const task = Current();
  const bool isAwake = task && task->IsPiggyActive();
  if (task && !monument) {
    monument = Create<Model>("piggy_bank");
    monument->object->SetLocalScale(TownMap::houseScale);
    monument->SetPosition(TownMap::From(TownMap::Instance()->Site("municipality"), {-14, 0, 13}));
    monument->object->SetLocalTurn({0, TownMap::Instance()->Site("municipality").turn, 0});
    monument->object->Add<WorldButton>([this] { OpenScreen(); });
  }
  if (monument) {
    monument->SetShown(task != nullptr);
    monument->SetPaint("pig",
                       isAwake && task->IsPiggyBankFull() ? Theme::Get("yellow") : SolidModel::PaletteColor("pink"));
  }
  if (isAwake && !widget) {
    const BadgePlacements place = HudCorners::GetPlacementFromPiggyBankString(task->config.badge_placements);
    widget = UIHandler::Instance()->corners->AddBadge(place, "piggy");
    widget->object->name = "Piggy bank";
    widget->onClick.Add(this, &PiggyBankManager::OpenScreen);
    widgetText = widget->Create<Text>("", 30);
    widgetText->Bold().Align(0.5f).Outline(6, Theme::Get("panel")).At({0.5f, 1}, {0, 2}, {130, 40});
  }
  if (!widget) return;
  widget->SetShown(isAwake);
  if (!isAwake) return;
  widgetText->Set(std::to_string(task->totalCollected));
  OpenPopAuto();
}

// A full one reminds the player, but not too often.
void PiggyBankManager::OpenPopAuto() {
  PiggyBankTask& task = *Current();
  const bool isTime = Time::Utc() - task.lastPopUpOpenTime >= task.config.pop_up_cooldown * 3600;
  if (!task.IsPiggyBankFull() || !isTime || task.popUpAutoOpenCount >= task.config.max_pop_up_system_open ||
      UIHandler::IsPlayerBusy())
    return;
  ++task.popUpAutoOpenCount;
  task.lastPopUpOpenTime = Time::Utc();
  OpenScreen();
}

void PiggyBankManager::OpenScreen() {
  if (Current()) UIManager::GetScreen<PiggyBankScreenView>()->Display();
}

void PiggyBankManager::Break() {
  const PiggyBankTask* const task = Current();
  if (!task || !task->IsPiggyActive() || !task->IsReachedCapAmount()) return;
  PromotionView offer;
  offer.triggered_by = TriggeredBy::direct_widget;
  offer.source = Source::piggy_bank;
  offer.item_type = "hc";
  offer.offer_type = "single";
  offer.ui_name = offer.offer_name = "piggy_bank";
  offer.offer_items = {{"hc", task->totalCollected}};
  offer.store_SKU = task->config.productId_purchase;
  offer.payment_currency = GameUpgradeCostSource::REAL_MONEY;
  offer.currency_gems = task->totalCollected;
  StoreLogicAndController::Instance()->DoIap({.productId = task->config.productId_purchase,
                                              .rewardInfoId = task->config.productId_purchase,
                                              .promotionViewData = std::move(offer)});
}

// What was paid for is given, even if the answer comes when its time is over.
void PiggyBankManager::GiveBalance(const std::string& productId) {
  for (PiggyBankTask& task : file.savedData.piggyBankTasks) {
    if (task.config.productId_purchase != productId || task.isPiggyBankBreak || !task.IsReachedCapAmount()) continue;
    task.isPiggyBankBreak = true;
    DataStructure::Instance()->UpdateGems(std::exchange(task.totalCollected, 0), false);
    ParticleHandler::DisplayCollectionEffect(CollectEffectType::Gems);
    if (const Ref<PiggyBankScreenView> screen = UIManager::FindScreen<PiggyBankScreenView>()) screen->HideAndDestroy();
    Save();
    return Refresh();
  }
  LogError("no piggy bank is left that {} could break", productId);
}

// --- Its screen

void PiggyBankScreenView::Fill() {
  PiggyBankTask& task = *PiggyBankManager::Instance()->Current();
  const PiggyBankConfig& config = task.config;
  window->SetHeaderColor(*Color::Parse("#E88BA8"));
  const Ref<ModelView> pig = window->content->Create<ModelView>("piggy_bank", Vec2{420, 420}, 150.0f);
  pig->SetSize({924, 420});
  if (task.IsPiggyBankFull()) pig->SetPaint("pig", Theme::Get("yellow"));
  const auto left = [](double until) { return TimerDetails::FormatTimer(std::max(0.0, until - Time::Utc())); };
  const auto say = [this](const std::string& text) {
    window->content->Create<Text>(text, Theme::Size("body"))->Wrap().Align(0.5f).SetSize({924, 100});
  };
  if (!task.IsPiggyActive()) return say(Tr("Store", "piggy_sleeps", left(task.startDate)));

  const float most = float(config.GetPiggyBankMaxCapacity());
  const Ref<Gauge> gauge = window->content->Create<Gauge>(Theme::Get("gem"));
  gauge->SetSize({924, 44});
  Animate(gauge, float(task.lastUpdatedGemCount) / most, float(task.totalCollected) / most, 0.5f, [gauge](float part) {
    gauge->Set(part);
  }).Ease(Ease::InOutQuad);
  task.lastUpdatedGemCount = task.totalCollected;
  window->content->Create<Text>(fmt::format("<sprite=0> {} / {:.0f}", task.totalCollected, most), Theme::Size("title"))
      ->Bold()
      .Align(0.5f)
      .SetSize({924, 70});
  say(task.IsReachedCapAmount()
          ? Tr("Store", "piggy_ready", left(task.endTime))
          : Tr("Store", "piggy_text", config.effort, config.reward_per_milestone, config.GetPiggyCapAmount()));
  const Ref<Button> hammer = window->content->Create<Button>("yellow");
  hammer->object->name = "Break";
  hammer->SetSize({924, 128});
  hammer->AddLabel(Tr("Store", "piggy_break", Shop::PriceText(config.productId_purchase)), Theme::Size("label"),
                   Theme::Get("text"));
  hammer->SetActive(task.IsReachedCapAmount());
  hammer->onClick.Add(this, [] { PiggyBankManager::Instance()->Break(); });
}
