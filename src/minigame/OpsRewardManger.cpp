#include "minigame/OpsRewardManger.h"

#include "economy/DataStructure.h"
#include "minigame/OpsServices.h"
#include "progression/OfflineScreenLogicAndController.h"
#include "save/StoredValue.h"
#include "store/StoreLogicAndController.h"
#include "widgets/NotEnoughCashParticle.h"
#include "widgets/SmallWidgets.h"

namespace GridMerge {

namespace {
struct PaidChests {
  int runNumber = 0, count = 0;
  FIELDS(runNumber, count)
};
const SerializeObjectJsonPropertyWithScop<PaidChests> paidChests{"global", "MiniGame_PaidChests"};
}  // namespace

// What the town earns in so many minutes: by the tons collected so far, or by what its houses pay if that is more, as
// in a new chapter, where little has been collected.
static IdleCurrency PayForMinutes(int minutes) {
  return std::max(OfflineScreenLogicAndController::Instance()->PayFor(minutes, false),
                  StoreLogicAndController::Instance()->GetTimerTravelReward(60 * minutes));
}

struct RewardKind {
  const char* icon = "gift";
  std::optional<Currency> money{};
};
// Kinds that aren't listed here are never paid.
static RewardKind KindOf(OpsRewardType type) {
  static const std::map<OpsRewardType, RewardKind> kinds{
      {OpsRewardType::Diamond, {"gem", Currency::Gems}},
      {OpsRewardType::Currency, {"cash", Currency::Money}},
      {OpsRewardType::AdTicket, {"ticket"}},
      {OpsRewardType::BizCash, {"biz", Currency::BizCash}},
      {OpsRewardType::MoonStone, {"moonstone", Currency::MoonStone}}};
  const auto found = kinds.find(type);
  return found == kinds.end() ? RewardKind() : found->second;
}

void OpsRewardManger::OnCreate() {
  Random& random = Engine::Get().random;
  for (const OpsRewardChest& chest : config.chests) {
    auto& rewards = amounts.emplace_back();
    for (const OpsReward& reward : chest.rewards) {
      const int amount = random.Int(reward.minRewardAmount, reward.maxRewardAmount);
      rewards.emplace_back(reward.type, reward.type == OpsRewardType::Currency ? PayForMinutes(amount) : amount);
    }
  }
}

int OpsRewardManger::WaitingChest(int runNumber, int activeRewardIndex) {
  const PaidChests paid = paidChests;
  const int next = paid.runNumber == runNumber ? paid.count : 0;
  return next < activeRewardIndex ? next : -1;
}

void OpsRewardManger::Pay(int runNumber, int chest, int times) {
  if (WaitingChest(runNumber, chest + 1) != chest || chest >= int(amounts.size())) return;
  paidChests = PaidChests{runNumber, chest + 1};
  const Ref<DataStructure> wallet = DataStructure::Instance();
  for (const auto& [type, amount] : amounts[size_t(chest)]) {
    const IdleCurrency value = amount * times;
    if (const std::optional<Currency> money = KindOf(type).money)
      wallet->Receive(*money, value, GameCurrencyChangeId::None);
    if (type == OpsRewardType::AdTicket) wallet->UpdateAdTickets(int(value.RealValue()), false);
  }
}

void OpsRewardManger::PayAll(const GameDataClass& game) {
  const int reached = std::min(game.activeRewardIndex, MostChests(game.score, config.chests));
  for (int chest; (chest = WaitingChest(game.runNumber, reached)) >= 0;) Pay(game.runNumber, chest, 1);
}

std::string OpsRewardManger::IconOf(OpsRewardType type) { return KindOf(type).icon; }

void RewardClaimSubPanel::OnCreate() {
  Create<Surface>(Theme::Get("shade"), 0)->Solid().CoverScreen();
  _chest = Create<Image>("chest", Vec2{400, 400});
  _chest->At({0.5f, 0.5f}, {0, 40}, {400, 400});
  _chest->object->SetLocalPosition({0, -1300, 0});
  MoveLocal(_chest, {0, 0, 0}, 0.6f).Ease(Ease::OutBounce);
  After(Clock::Game, 0.9f, [this] { ShowRewards(); });
}

void RewardClaimSubPanel::ShowRewards() {
  OpsSoundManager::Instance()->PlayChestRewardSfx();
  _chest->SetIcon("chest_open");
  Scale(_chest, 1.15f, 0.12f).Repeat(2, true);
  const float step = 280, first = -step * float(rewards.size() - 1) / 2;
  for (size_t i = 0; i < rewards.size(); ++i) {
    const Ref<Surface> tile = Create<Surface>(Theme::Get("panel"), 40);
    tile->Shadow().At({0.5f, 0.5f}, {first + step * float(i), -340}, {250, 210});
    tile->Create<Image>(OpsRewardManger::IconOf(rewards[i].first))->At({0.5f, 0}, {0, 22}, {104, 104});
    const Ref<Text> amount =
        tile->Create<Text>(DataStructure::Arriving(KindOf(rewards[i].first).money, rewards[i].second).ToShortString());
    amount->Bold().Align(0.5f).At({0.5f, 1}, {0, -12}, {230, 70});
    FitText(amount, 56, 220);
    // The reward flies out of the chest to its place.
    tile->object->SetLocalPosition({-first - step * float(i), 360, 0});
    tile->object->SetLocalScale(0.01f);
    const float delay = 0.15f + 0.2f * float(i);
    Scale(tile, 1, 0.45f).Ease(Ease::OutBack).Delay(delay);
    MoveLocal(tile, {0, 0, 0}, 0.45f).Ease(Ease::OutExpo).Delay(delay);
  }
  After(Clock::Game, 0.75f + 0.2f * float(rewards.size()), [this] { ShowButtons(); });
}

void RewardClaimSubPanel::ShowButtons() {
  const Ref<Column> column = Create<Column>(24);
  column->At({0.5f, 0.5f}, {0, 430}, {560, 280});
  buttons = column;
  const Ref<Button> more = column->Create<Button>("purple");
  more->object->name = "Three times";
  more->SetSize({560, 130});
  const Ref<Text> label = more->AddLabel("");
  DataStructure::Instance()->Ticket.Subscribe(label.Get(), [label](int tickets) {
    label->Set("<b>×3</b>  " + std::string(tickets > 0 ? "<sprite=3>" : "<sprite=5>"));
  });
  more->onClick.Add(this, [this, more] {
    OpsAdManager::Instance()->ShowRewardedAd(
        [self = Ref<RewardClaimSubPanel>(this)] {
          if (self) self->Take(3);
        },
        [more] {
          if (more) NotEnoughCashParticle::ShowNoAdEffectParticle(more);
        },
        "chest_open");
  });
  const Ref<Button> once = column->Create<Button>("green");
  once->object->name = "Take it";
  once->SetSize({560, 120});
  once->AddLabel(Tr("merge_game", "take_it"));
  once->onClick.Add(this, [this] { Take(1); });
  column->object->SetLocalScale(0.3f);
  Scale(column, 1, 0.25f).Ease(Ease::OutBack);
}

void RewardClaimSubPanel::Take(int times) {
  const auto pay = take;
  Destroy();
  pay(times);
}

}  // namespace GridMerge
