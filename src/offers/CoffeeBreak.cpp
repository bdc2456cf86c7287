#include "offers/CoffeeBreak.h"

#include "core/GameManager.h"
#include "engine/Preferences.h"
#include "engine/Texts.h"
#include "platform/Adverts.h"
#include "services/AdsManager.h"
#include "store/SpecialIapRow.h"
#include "ui/UIManager.h"

static constexpr const char *LAST_AD_TIME_KEY = "LastAdShownTime", *FIRST_BREAK_SHOWN_KEY = "FirstBreakShown";
static constexpr int countdownDuration = 5;
// In seconds: of play between two breaks, and from the beginning of one until the cup comes.
static constexpr float gameplayInterval = 5 * 60, adDelayTime = 60;
static constexpr float outside = 700;

void CoffeeBreak::OnCreate() {
  CoffeeObject = Ui::Root(Layer::Hud).Create<Surface>(Theme::Get("panel"), 44);
  CoffeeObject->object->name = "Coffee break";
  CoffeeObject->Shadow().Solid().At({1, 0.5f}, {-30, 0}, {470, 190});
  CoffeeObject->Create<Image>("coffee")->At({0, 0.5f}, {24, 0}, {110, 110});
  CoffeBrakeTimer = CoffeeObject->Create<Text>("", 40);
  CoffeBrakeTimer->Bold().At({0, 0}, {154, 40}, {290, 56});
  fillBar = CoffeeObject->Create<Gauge>();
  fillBar->At({0, 0}, {154, 112}, {280, 28});
  AdBreakTitle = CoffeeObject->Create<Text>(TextKey{"Offers", "break"}, 40, Theme::Get("text light"));
  AdBreakTitle->Bold().Align(0.5f).At({0.5f, 0}, {0, -70}, {470, 56});
  closeButton = CoffeeObject->Create<Button>("quiet", 30.0f);
  closeButton->object->name = "No adverts";
  closeButton->At({1, 0}, {18, -18}, {60, 60});
  closeButton->Create<Image>("close")->Fill(12, 8, 12, 16);
  closeButton->onClick.Add(this, [] { UIManager::GetScreen<RemoveAdView>()->Display(); });
  CoffeeObject->Hide();
  GameManager::CallOrAddToGameInitListIfNotInitialize(this, [this] { Init(); });
}

// The first break comes five minutes after the start. Later starts count on from the last break.
void CoffeeBreak::Init() {
  const Preferences& kept = Preferences::Get();
  isTrackingGameplayTime = true;
  if (kept.GetInt(FIRST_BREAK_SHOWN_KEY) != 1) return;
  const double passed = Time::Utc() - ParseDate(kept.GetText(LAST_AD_TIME_KEY)).value_or(0);
  if (passed >= 0 && passed < gameplayInterval) gameplayTimeElapsed = passed;
}

void CoffeeBreak::SaveAdData() {
  Preferences& kept = Preferences::Get();
  kept.Set(LAST_AD_TIME_KEY, boost::json::string(DateText(Time::Utc())));
  kept.Set(FIRST_BREAK_SHOWN_KEY, 1);
  kept.Flush();
}

void CoffeeBreak::OnFrame() {
  if (!isTrackingGameplayTime) return;
  gameplayTimeElapsed += Time::Frame();
  if (gameplayTimeElapsed < gameplayInterval) return;
  gameplayTimeElapsed = 0;
  if (Preferences::Get().GetInt(FIRST_BREAK_SHOWN_KEY) != 1) SaveAdData();
  StartCoffeeBreak();
}

void CoffeeBreak::StartCoffeeBreak() {
  if (isBreakActive) return LogInfo("[CoffeeBreak] Skipped - Already active or ads removed");
  if (!Adverts::Get().HasInterstitial())
    return LogInfo("[CoffeeBreak] Interstitial ad not available, skipping coffee break");
  LogInfo("[CoffeeBreak] Starting coffee break - Ad is available");
  isBreakActive = true;
  announcement = Start(Announce());
}

void CoffeeBreak::Slide(float to, Ease ease) {
  StopTweens(CoffeeObject);
  MoveLocal(CoffeeObject, {to, 0, 0}, 2).Ease(ease).On(Clock::Real);
}

Routine CoffeeBreak::Announce() {
  co_await RealSeconds(adDelayTime);
  CoffeBrakeTimer->Set("");
  fillBar->Set(0);
  AdBreakTitle->object->SetLocalScale({0, 0, 1});
  closeButton->Hide();
  CoffeeObject->Show();
  CoffeeObject->object->SetLocalPosition({outside, 0, 0});
  Slide(0, Ease::OutQuad);
  co_await RealSeconds(2);
  closeButton->Show();
  for (int left = countdownDuration; left > 0; --left) {
    CoffeBrakeTimer->Set(Tr("Offers", "break_in", left));
    fillBar->Set(1 - float(left) / countdownDuration);
    co_await RealSeconds(1);
    // The countdown waits while the player looks at the offer to play without adverts.
    co_await Until([] { return !UIManager::IsScreenActive<RemoveAdView>(); });
  }
  Scale(AdBreakTitle, 1, 1).On(Clock::Real);
  co_await RealSeconds(1);
  // There is no advert if the player is watching another one, or has just paid to play without any.
  if (!Adverts::Get().HasInterstitial()) {
    EndCoffeeBreak();
    co_return;
  }
  const Ref<AdsManager> adverts = AdsManager::Instance();
  adverts->onInterstitialRewardDone = [self = Ref<CoffeeBreak>(this)](AdsManager::RewardArgs) {
    if (self) self->EndCoffeeBreak();
  };
  adverts->DisplayInterstitial("coffee_break");
}

void CoffeeBreak::EndCoffeeBreak() {
  AdsManager::Instance()->onInterstitialRewardDone = nullptr;
  SaveAdData();
  isBreakActive = false;
  AdBreakTitle->object->SetLocalScale({0, 0, 1});
  Slide(outside, Ease::InQuad);
}

void CoffeeBreak::ResetCoffeeBreak() {
  announcement.Stop();
  gameplayTimeElapsed = 0;
  isBreakActive = false;
  StopTweens(CoffeeObject);
  CoffeeObject->Hide();
}
