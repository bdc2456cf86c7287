#include "progression/OfflinePanel.h"

#include "core/GameManager.h"
#include "economy/DataStructure.h"
#include "engine/ModelView.h"
#include "engine/Texts.h"
#include "progression/PrestigeHandler.h"
#include "services/PromotionView.h"
#include "ui/ParticleHandler.h"
#include "ui/SpendButton.h"

static Ref<OfflineScreenLogicAndController> Logic() { return OfflineScreenLogicAndController::Instance(); }

OfflinePanel::OfflinePanel() : BaseScreen(PopUpScreenAnimation) { ShowBalances(); }

std::string OfflinePanel::screenTitle() const { return Tr("Offline", "title"); }

void OfflinePanel::Fill() {
  window->SetHeaderColor(*Color::Parse("#3A4272"));
  AddTownByNight();
  awayTime = window->content->Create<Text>("", Theme::Size("body"), Theme::Get("text soft"));
  awayTime->Wrap().Align(0.5f).SetSize({900, 110});
  rewardText = window->content->Create<Text>("", 110, Theme::Get("green dark"));
  rewardText->Bold().Align(0.5f).SetSize({900, 140});

  const OfflineBaseData& tuning = Logic()->GetDefaultValues();
  const Ref<Row> more = window->content->Create<Row>(20);
  more->Stretch().SetSize({900, 130});
  const Ref<RvTicketButtonController> advert = more->Create<RvTicketButtonController>("RV_2xoffline");
  advert->SetLabel(Tr("Offline", "text_earnings", tuning.rewardMultiplierForRVOrTicket));
  advert->Grow();
  advert->onSuccess.Add(this, [this] {
    Report(dataArgs.rvRewardValue, false);
    Collect(dataArgs.rvRewardValue);
  });
  const Ref<SpendButton> gems = more->Create<GemSpendButtonController>(tuning.gemCost, "Gem_Offlineearnings");
  gems->SetLabel(Tr("Offline", "text_earnings", tuning.rewardMultiplierForGems));
  gems->Grow();
  gems->onSuccess.Add(this, [this] {
    Report(dataArgs.gemRewardValue, true);
    Collect(dataArgs.gemRewardValue);
  });

  const Ref<Button> take = window->content->Create<Button>("green");
  take->object->name = "Collect";
  take->SetSize({900, 136});
  take->Create<Text>(Tr("Offline", "take"), 52, Theme::Get("text light"))->Bold().Align(0.5f).Fill(16, 4, 16, 14);
  take->onClick.Add(this, &OfflinePanel::OnClickClaim);
}

// Lit windows, a moon, and stars that twinkle.
void OfflinePanel::AddTownByNight() {
  const Ref<Surface> night = window->content->Create<Surface>(*Color::Parse("#2E3560"), 34.0f);
  night->SetSize({900, 430});
  Random chance(uint64_t(11));
  for (int i = 0; i < 34; ++i) {
    const float size = chance.Float(5, 13);
    const Ref<Surface> star = night->Create<Surface>(Theme::Get("text light"), size / 2);
    star->At({0, 0}, {chance.Float(20, 880), chance.Float(16, 250)}, {size, size});
    Animate(star, 0.25f, 0.95f, chance.Float(0.8f, 2.4f), [star](float alpha) { star->SetAlpha(alpha); })
        .Ease(Ease::InOutSine)
        .On(Clock::Real)
        .Repeat(-1, true);
  }
  const Ref<Surface> moon = night->Create<Surface>(*Color::Parse("#FBEFC4"), 56.0f);
  moon->At({1, 0}, {-70, 36}, {112, 112});
  const Ref<Surface> shadow = moon->Create<Surface>(*Color::Parse("#2E3560"), 48.0f);
  shadow->At({0, 0}, {-18, -10}, {96, 96});
  const Ref<Surface> hill = night->Create<Surface>(*Color::Parse("#3F5A5C"), Corners(0, 34));
  hill->Fill(0, 310, 0, 0);
  struct Spot {
    const char* model;
    float x, size;
  };
  for (const Spot& spot : {Spot{"house2_5", 30, 270}, Spot{"house1_5", 610, 290}, Spot{"house3_6", 250, 400}}) {
    const Ref<ModelView> house = night->Create<ModelView>(spot.model, Vec2{spot.size, spot.size}, 205);
    house->At({0, 1}, {spot.x, -16}, {spot.size, spot.size});
  }
}

void OfflinePanel::PrepareForInAnimation() {
  dataArgs = Logic()->GetDataToDisplayScreen();
  const int minutes = int(dataArgs.comeBackTime / 60), most = int(dataArgs.maxLimitInMinute) / 60;
  const bool isOver = float(minutes) > dataArgs.maxLimitInMinute;
  awayTime->Set(isOver         ? Tr("Offline", "away_over", minutes / 60, minutes % 60, most)
                : minutes < 60 ? Tr("Offline", "away_minutes", minutes)
                               : Tr("Offline", "away", minutes / 60, minutes % 60));
  // It counts up to what there is.
  Animate(rewardText, 0, 1, 1.3f,
          [text = rewardText, reward = dataArgs.currentReward](float part) {
            text->Set("<sprite=1> " + (reward * part).ToShortString());
          })
      .Delay(0.4f)
      .Ease(Ease::OutCubic)
      .On(Clock::Real);
}

void OfflinePanel::OnClickClaim() {
  CollectAGS taken;
  taken.triggered_by = TriggeredBy::open_game;
  taken.source = Source::pop_up;
  taken.offer_type = "single";
  taken.offer_name = "welcome_soft_A_earn_away";
  taken.currency_cash = dataArgs.currentReward;
  if (!isCollected) GameManager::Instance()->PassCollectAGSEventData(taken);
  Collect(dataArgs.currentReward);
}

// Whatever is tapped while it leaves, it pays once.
void OfflinePanel::Collect(const IdleCurrency& amount) {
  if (std::exchange(isCollected, true)) return;
  ParticleHandler::DisplayCollectionEffect(CollectEffectType::Cash);
  DataStructure::Instance()->UpdateGameCurrency(
      GameCurrencyChangeArgs::GetNewArgs(GameCurrencyChangeId::Offline, amount, CurrencyOperation::Add));
  Logic()->OnOfflineRewardCollected();
  HideAndDestroy();
}

void OfflinePanel::Report(const IdleCurrency& amount, bool isForGems) {
  const OfflineBaseData& tuning = Logic()->GetDefaultValues();
  PromotionView offer;
  offer.triggered_by = TriggeredBy::direct_widget;
  offer.source = Source::pop_up;
  offer.item_type = "soft_A";
  offer.offer_type = "single";
  offer.ui_name = "Welcome Back";
  offer.offer_name = isForGems ? fmt::format("welcome_soft_A_{}x_using_hc", tuning.rewardMultiplierForGems)
                               : fmt::format("welcome_soft_A_{}x_using_rv", tuning.rewardMultiplierForRVOrTicket);
  offer.payment_currency = isForGems ? GameUpgradeCostSource::GEMS : GameUpgradeCostSource::RV_AD;
  if (!isForGems) offer.placement_id = "RV_2xoffline";
  offer.currency_cash = amount;
  GameManager::Instance()->OnPromotionViewData(offer, true);
}
