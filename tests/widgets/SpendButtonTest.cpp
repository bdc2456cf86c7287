#include "engine/Preferences.h"
#include "engine/Script.h"
#include "platform/Adverts.h"
#include "save/PlayerPrefsHandler.h"
#include "toolbox/SpareStoreWidgets.h"
#include "ui/HudTest.h"
#include "widgets/PayWithGems.h"
#include "widgets/UI_TapAndHold.h"

namespace {

struct SpendButtonTest : HudTest {};

TEST_F(SpendButtonTest, SpendButtonsTakeThePriceOnceAndOnlyWhenTheyMay) {
  const Ref<SpendButton> button = Ui::Root(Layer::Hud).Create<SpendButton>(Currency::Gems, 10, "finish_order");
  int bought = 0, failed = 0, refused = 0, missing = 0;
  bool isAllowed = false;
  button->onSuccess.Add(hub.Get(), [&] { ++bought; });
  button->onFail.Add(hub.Get(), [&] { ++failed; });
  button->onValidationFail.Add(hub.Get(), [&] { ++refused; });
  button->externalValidation = [&] { return isAllowed; };
  SpendButton::OnNotAvailable(Currency::Gems).Add(hub.Get(), [&](int count) { missing = count; });
  button->Click();
  EXPECT_EQ(wallet->gems(), 10);
  isAllowed = true;
  PayWithGems(button);
  EXPECT_EQ(wallet->gems(), 0);
  engine.RunFor(0.5f);
  button->Click();
  button->Click();
  EXPECT_EQ((std::array{bought, failed, refused, missing}), (std::array{1, 2, 1, 2}));
}

TEST_F(SpendButtonTest, GemsAreSpentByASecondTapThatIsMeant) {
  const Ref<SpendButton> button = Ui::Root(Layer::Hud).Create<SpendButton>(Currency::Gems, 10, "more_ground");
  for (const float pause : {0.2f, 0.8f}) {
    for (int tap = 0; tap < 20; ++tap) {
      button->Click();
      engine.RunFor(pause);
    }
    EXPECT_EQ(wallet->gems(), 10) << "who taps and taps meant another button";
  }
  engine.RunFor(3);
  button->Click();
  engine.RunFor(4.5f);
  button->Click();
  EXPECT_EQ(wallet->gems(), 10) << "the question is forgotten by then";
  engine.RunFor(1.1f);
  button->Click();
  EXPECT_EQ(wallet->gems(), 0);
}

TEST_F(SpendButtonTest, AQuickSeriesOfTapsPaysOnceAndTheNextOneAgain) {
  wallet->UpdateBiz(100, false);
  const IdleCurrency before = wallet->Balance(Currency::BizCash);
  const Ref<SpendButton> button = Ui::Root(Layer::Hud).Create<SpendButton>(Currency::BizCash, 10, "more_ground");
  for (const int paid : {10, 20}) {
    for (int tap = 0; tap < 6; ++tap) {
      button->Click();
      engine.RunFor(0.2f);
    }
    EXPECT_EQ(before - wallet->Balance(Currency::BizCash), paid);
    engine.RunFor(0.3f);
  }
}

TEST_F(SpendButtonTest, AHeldButtonBuysFasterAndFaster) {
  Script player{engine};
  const Ref<Button> button = Ui::Root(Layer::Hud).Create<Button>();
  button->object->name = "Buy";
  button->At({0.5f, 0.5f}, {}, {200, 100});
  int bought = 0, ended = 0;
  const Ref<UI_TapAndHold> hold = button->Add<UI_TapAndHold>();
  hold->OnTapAndHold.Add(hub.Get(), [&] { ++bought; });
  hold->OnTapAndHoldEnd.Add(hub.Get(), [&] { ++ended; });
  engine.RunFor(0.1f);
  const auto holdFor = [&](float seconds) {
    player.Hold("Buy", seconds);
    player.Wait(1.2f);
    return std::exchange(bought, 0);
  };
  EXPECT_EQ((std::array{holdFor(0.05f), holdFor(0.4f)}), (std::array{1, 1}));
  EXPECT_FALSE(PlayerPrefsHandler::IsTapAndHoldeComplete());
  EXPECT_EQ(holdFor(0.6f), 1);
  EXPECT_EQ(holdFor(0.8f), 3);
  EXPECT_GT(holdFor(2.5f), 40);
  EXPECT_TRUE(PlayerPrefsHandler::IsTapAndHoldeComplete());
  EXPECT_EQ(ended, 5);

  const auto isHintShown = [] { return Preferences::Get().GetInt("tap_and_hold_new_tutorial") == 1; };
  Preferences::Get().Delete("tap_and_hold_new_tutorial");
  for (int i = 0; i < 5; ++i) player.Tap("Buy");
  EXPECT_FALSE(isHintShown());
  player.Tap("Buy");
  EXPECT_FALSE(isHintShown()) << "nobody has read it yet: if it goes now, it comes again";
  engine.RunFor(2.5f);
  EXPECT_TRUE(isHintShown());
}

TEST_F(SpendButtonTest, EveryMoneyHasItsButton) {
  wallet->UpdateBiz(2000, false);
  wallet->UpdateMoonStone(5, false);
  wallet->UpdateGems(10000, false);
  Object& layer = Ui::Root(Layer::Hud);
  const std::vector<std::tuple<Ref<SpendButton>, Currency, const char*>> cases{
      {layer.Create<GemSpendButtonController>(10000, "chest"), Currency::Gems, "<sprite=0> 10000"},
      {layer.Create<GemSpendButtonController>(10001, "chest"), Currency::Gems, "<sprite=0> 10K"},
      {layer.Create<BizSpendButtonController>(1500, "crane"), Currency::BizCash, "<sprite=8> 1.5K"},
      {layer.Create<SpendButton>(Currency::MoonStone, 5, "rocket"), Currency::MoonStone, "<sprite=21> 5"}};
  engine.RunFor(0.05f);
  for (const auto& [button, currency, price] : cases) {
    EXPECT_EQ(button->object->FindAllBelow<Text>().back()->Get(), price);
    const IdleCurrency before = wallet->Balance(currency);
    const bool isAffordable = button->IsAffordable();
    currency == Currency::Gems ? PayWithGems(button) : button->Click();
    EXPECT_EQ(before - wallet->Balance(currency), isAffordable ? button->Price() : 0) << price;
  }
  EXPECT_EQ(wallet->Balance(Currency::MoonStone), 0);
}

TEST_F(SpendButtonTest, ATicketReplacesAnAdvert) {
  const Ref<RvTicketButtonController> button = Ui::Root(Layer::Hud).Create<RvTicketButtonController>("double_offer");
  int bought = 0, failed = 0;
  button->onSuccess.Add(hub.Get(), [&] { ++bought; });
  button->onFail.Add(hub.Get(), [&] { ++failed; });
  wallet->AddTicket(2);
  button->Click();
  button->Click();
  EXPECT_EQ(std::pair(bought, wallet->Ticket.Get()), std::pair(1, 1)) << "a double tap pays once";
  wallet->AddTicket(-1);
  engine.RunFor(0.5f);
  Adverts::Get().SetAvailable(false);
  button->Click();
  EXPECT_EQ(failed, 1);
  Adverts::Get().SetAvailable(true);
  button->Click();
  EXPECT_EQ(bought, 1);
  engine.RunFor(8);
  EXPECT_EQ(bought, 2);
  const Ref<StoreBaseButton> interstitial = Ui::Root(Layer::Hud).Create<InterstitialTicketButtonController>("chest");
  interstitial->onSuccess.Add(hub.Get(), [&] { ++bought; });
  interstitial->Click();
  EXPECT_EQ(bought, 2);
  engine.RunFor(8);
  EXPECT_EQ(bought, 3);
}

}  // namespace
