#include <gtest/gtest.h>

#include "core/LanguageHandler.h"
#include "economy/DataStructure.h"
#include "engine/Preferences.h"
#include "engine/Script.h"
#include "engine/Texts.h"
#include "platform/Adverts.h"
#include "save/PlayerPrefsHandler.h"
#include "save/ScopeExtensions.h"
#include "toolbox/GeneralPopups.h"
#include "toolbox/LocalizeStringStateController.h"
#include "toolbox/SpareWidgets.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/HintManager.h"
#include "ui/HudCorners.h"
#include "ui/ParticleHandler.h"
#include "ui/SettingPanel.h"
#include "ui/TOPHUD.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"
#include "widgets/InfoTabs.h"
#include "widgets/SpendButton.h"
#include "widgets/UI_TapAndHold.h"

// Needs to be told whose it is, so that it can't be made by its class alone.
struct VendorScreen : BaseScreen {
  explicit VendorScreen(std::string vendor) : vendor(std::move(vendor)) {}
  std::string screenTitle() const override { return vendor; }
  void Fill() override {}
  void OnIapPurchased(const std::string& localID) override {
    bought += localID;
    if (localID == "bad") throw std::runtime_error("a broken offer");
  }
  const std::string vendor;
  std::string bought;
};

namespace {

struct OrderScreen : BaseScreen {
  std::string screenTitle() const override { return "Orders"; }
  void OnCreate() override {
    BaseScreen::OnCreate();
    foundItself = bool(UIManager::GetScreen<OrderScreen>());
  }
  void Fill() override { ++fills; }
  void PrepareForInAnimation() override { ++prepared; }
  bool foundItself = false;
  int fills = 0, prepared = 0;
};

struct DealScreen : BaseScreen {
  DealScreen() { ShowOnce(); }
  std::string screenTitle() const override { return "Deal"; }
  void Fill() override {}
};

struct ScreensTest : testing::Test {
  Engine engine{{}};
  Ref<DataStructure> wallet = engine.Scene().Create<DataStructure>();
  Ref<UIHandler> hub = engine.Scene().Create<UIHandler>();
  Ref<UIManager> manager = engine.Scene().Create<UIManager>();
  Ref<AdsManager> adverts = engine.Scene().Create<AdsManager>();
  ScreensTest() {
    AppStatic::DataSystem().ClearAll();
    engine.RunFor(0.1f);
  }
};

}  // namespace

TEST_F(ScreensTest, WhatSpeaksOfOneOccasionNeverComesAgainWhoeverClosedIt) {
  const Ref<DealScreen> first = UIManager::GetScreen<DealScreen>();
  first->Display();
  engine.RunFor(1);
  hub->CloseAllPanel();
  const Ref<DealScreen> next = UIManager::GetScreen<DealScreen>();
  EXPECT_NE(next, first);
  next->Display();
  engine.RunFor(1);
  EXPECT_FALSE(first);
  EXPECT_TRUE(next->IsScreenActive());
}

TEST_F(ScreensTest, AScreenIsMadeOnceAndKeptUntilItIsDestroyed) {
  EXPECT_FALSE(UIManager::HasInstance<OrderScreen>());
  const Ref<OrderScreen> screen = UIManager::GetScreen<OrderScreen>();
  EXPECT_FALSE(screen->foundItself);
  EXPECT_EQ(UIManager::GetScreen<OrderScreen>(), screen);
  EXPECT_FALSE(UIManager::IsAnyScreenActive());
  int shown = 0, hidden = 0;
  screen->onScreenDisplayed = [&](BaseScreen&) { ++shown; };
  screen->onScreenHide = [&](BaseScreen&) { ++hidden; };
  for (int i = 0; i < 2; ++i) {
    screen->Display();
    EXPECT_TRUE(UIManager::IsScreenActive<OrderScreen>());
    EXPECT_EQ(hub->GetScreenController().GetTopActiveScreen()->screenId(), screen->screenId());
    engine.RunFor(0.3f);
    screen->Hide();
    screen->Hide();
    engine.RunFor(0.3f);
    EXPECT_FALSE(UIManager::IsAnyScreenActive());
  }
  EXPECT_EQ((std::array{shown, hidden, screen->fills, screen->prepared}), (std::array{2, 2, 1, 2}));
  screen->Display();
  screen->HideAndDestroy();
  engine.RunFor(0.3f);
  EXPECT_FALSE(screen);
  EXPECT_TRUE(UIManager::GetScreen<OrderScreen>());
}

TEST_F(ScreensTest, OneScreenTakesThePlaceOfAnother) {
  EXPECT_THROW(UIManager::GetScreen("VendorScreen"), std::invalid_argument);
  UIManager::AddScreenPrefab("VendorScreen",
                             [](Object& layer) -> Ref<BaseScreen> { return layer.Create<VendorScreen>("Ada"); });
  const Ref<BaseScreen> vendor = UIManager::GetScreen("VendorScreen");
  EXPECT_EQ(UIManager::GetScreen<VendorScreen>()->screenTitle(), "Ada");
  const Ref<OrderScreen> orders = UIManager::GetScreen<OrderScreen>();
  orders->Display();
  engine.RunFor(0.3f);
  int switched = 0;
  UIManager::Switch<OrderScreen, VendorScreen>([&] { ++switched; }, true);
  EXPECT_TRUE(InputBlock::IsOn());
  engine.RunFor(0.5f);
  EXPECT_FALSE(orders || InputBlock::IsOn());
  EXPECT_EQ(switched, 1);
  EXPECT_EQ(UIManager::GetScreenActiveScreens(), std::vector<std::string>{"VendorScreen"});
  UIManagerExtension::HideAndDestroy(orders);
  EXPECT_FALSE(UIManager::RemoveInstance<OrderScreen>());
  vendor->Hide();
  engine.RunFor(0.3f);
  vendor->HideAndDestroy();
  EXPECT_FALSE(vendor) << "a hidden one goes at once";
  UIManager::GetScreen<OrderScreen>();
  EXPECT_TRUE(UIManager::RemoveInstance<OrderScreen>() && !UIManager::HasInstance<OrderScreen>());
}

TEST_F(ScreensTest, OpenScreensHearOfAPurchase) {
  UIManager::AddScreenPrefab("VendorScreen",
                             [](Object& layer) -> Ref<BaseScreen> { return layer.Create<VendorScreen>("Ada"); });
  const Ref<VendorScreen> vendor = UIManager::GetScreen<VendorScreen>();
  hub->GetScreenController().BroadCast_OnIapPurchased("early");
  vendor->Display();
  for (const char* id : {"bad", "good"}) hub->GetScreenController().BroadCast_OnIapPurchased(id);
  EXPECT_EQ(vendor->bought, "badgood");
}

TEST_F(ScreensTest, TwoPopupsOfOneClassAreTwoWindows) {
  const auto show = [](const char* title) { return UIHandler::DisplayPopup<PopupWithoutInteraction>(title, ""); };
  const Ref<AbstractPopup> first = show("first"), second = show("second");
  const UIScreenController& registry = hub->GetScreenController();
  EXPECT_EQ(registry.GetTopActiveScreen()->screenTitle(), "second");
  second->Destroy();
  EXPECT_EQ(registry.GetTopActiveScreen()->screenTitle(), "first");
  first->Destroy();
  EXPECT_TRUE(registry.IsAllScreenOff() && registry.GetAllScreens().empty());
}

TEST_F(ScreensTest, PopupsAreOpenedByNameToo) {
  struct OfferPopup : PopupWithProgressbar {
    OfferPopup() : PopupWithProgressbar("", "Loading the offer", "gift") {}
  };
  hub->popupsParentView.AddPrefab<OfferPopup>("offer");
  EXPECT_FALSE(hub->popupsParentView.GetPopupInstance("no_such_offer"));
  const Ref<AbstractPopup> offer = hub->popupsParentView.GetPopupInstance("offer");
  EXPECT_FALSE(UIHandler::IsAnyGeneralPopupActive());
  offer->Display();
  Ref<OfferPopup>(offer.Id())->UpdateView(0.456f);
  EXPECT_EQ(offer->object->FindBelow<ProgressBarToText>()->object->FindBelow<Text>()->Get(), "46%");
  int answers = 0;
  const Ref<AbstractPopup> question = MyPopUP::Display("Sell the truck?", [&] { ++answers; }, {});
  engine.RunFor(0.3f);
  question->object->FindNamed("Yes")->Find<Button>()->Click();
  engine.RunFor(0.3f);
  EXPECT_TRUE(answers == 1 && offer && !question);
}

TEST_F(ScreensTest, NothingIsTouchedWhileAPopupMoves) {
  int answers = 0;
  const auto ask = [&] {
    return UIHandler::DisplayPopup<GeneralPopupWithDynamicText>(
        "Leave?", "The trucks go on.",
        std::vector<GeneralPopupWithDynamicText::ButtonAction>{{"Yes", [&] { ++answers; }}, {"No"}});
  };
  const Ref<GeneralPopupWithDynamicText> popup = ask();
  EXPECT_TRUE(InputBlock::IsOn());
  Time::SetScale(0);
  engine.RunFor(0.3f);
  EXPECT_FALSE(InputBlock::IsOn());
  EXPECT_TRUE(AbstractPopup::IsAnyPopupActive());
  popup->window->object->FindNamed("Yes")->Find<Button>()->Click();
  EXPECT_EQ(answers, 1);
  EXPECT_TRUE(InputBlock::IsOn());
  engine.RunFor(0.3f);
  EXPECT_FALSE(popup);
  EXPECT_FALSE(InputBlock::IsOn() || AbstractPopup::IsAnyPopupActive());
  hub->BlockPopupInputBriefly(0.5f);
  EXPECT_TRUE(InputBlock::IsOn());
  engine.RunFor(0.6f);
  EXPECT_FALSE(InputBlock::IsOn());
  ask()->Destroy();
  engine.RunFor(0.1f);
  EXPECT_FALSE(InputBlock::IsOn()) << "a popup that is destroyed on its way in must not block for ever";
}

TEST_F(ScreensTest, SpendButtonsTakeThePriceOnceAndOnlyWhenTheyMay) {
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
  button->Click();
  EXPECT_EQ(wallet->gems(), 0);
  engine.RunFor(0.5f);
  button->Click();
  button->Click();
  EXPECT_EQ((std::array{bought, failed, refused, missing}), (std::array{1, 2, 1, 2}));
}

TEST_F(ScreensTest, AQuickSeriesOfTapsPaysOnceAndTheNextOneAgain) {
  wallet->UpdateGems(100, false);
  const IdleCurrency before = wallet->gems();
  const Ref<SpendButton> button = Ui::Root(Layer::Hud).Create<SpendButton>(Currency::Gems, 10, "more_ground");
  for (const int paid : {10, 20}) {
    for (int tap = 0; tap < 6; ++tap) {
      button->Click();
      engine.RunFor(0.2f);
    }
    EXPECT_EQ(before - wallet->gems(), paid);
    engine.RunFor(0.3f);
  }
}

TEST_F(ScreensTest, AHeldButtonBuysFasterAndFaster) {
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

TEST_F(ScreensTest, WhoNeverHoldsAButtonIsToldOnceThatItWorks) {
  const Ref<FTUE_Handler> tutorials = engine.Scene().Create<FTUE_Handler>();
  const Ref<HintManager> hint = engine.Scene().Create<HintManager>();
  engine.RunFor(301);
  EXPECT_TRUE(hint && !UIHandler::IsAnyGeneralPopupActive());
  tutorials->fTUE_NewDataToSave.isPowerPlantUnlocked = true;
  engine.RunFor(301);
  EXPECT_TRUE(!hint && UIHandler::IsAnyGeneralPopupActive() && PlayerPrefsHandler::IsTapAndHoldeComplete());
  engine.RunFor(61);
  EXPECT_FALSE(UIHandler::IsAnyGeneralPopupActive());
}

TEST_F(ScreensTest, EveryMoneyHasItsButton) {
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
    button->Click();
    EXPECT_EQ(before - wallet->Balance(currency), isAffordable ? button->Price() : 0) << price;
  }
  EXPECT_EQ(wallet->Balance(Currency::MoonStone), 0);
}

TEST_F(ScreensTest, ATicketReplacesAnAdvert) {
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

TEST_F(ScreensTest, SettingsAreHeardAtOnceAndStoredWhenTheWindowCloses) {
  EXPECT_TRUE(SettingPanel::IsSoundOn());
  EXPECT_FALSE(SettingPanel::IsVoiceOverOn());
  const Ref<SettingPanel> panel = UIManager::GetScreen<SettingPanel>();
  panel->Display();
  engine.RunFor(0.3f);
  const Ref<Slider> sounds = panel->window->object->FindNamed("sounds")->Find<Slider>();
  sounds->Set(0);
  EXPECT_FALSE(SettingPanel::IsSoundOn());
  sounds->Set(1);
  EXPECT_TRUE(SettingPanel::IsSoundOn());
  sounds->Set(0);
  panel->Hide();
  SettingPanel::ApplyStored();
  EXPECT_FALSE(SettingPanel::IsSoundOn());
  SettingExtension::SetSettingValue<std::string>("setting_data", "{broken");
  SettingPanel::ApplyStored();
  EXPECT_TRUE(SettingPanel::IsSoundOn());
}

TEST_F(ScreensTest, TheChosenLanguageIsKept) {
  const Ref<Text> label = Ui::Root(Layer::Hud).Create<Text>(TextKey{"common", "town"});
  LanguageHandler::SetLocal("de");
  EXPECT_EQ(label->Get(), "Stadt");
  Texts::Select("en");
  LanguageHandler::SetLanguage();
  EXPECT_EQ(LanguageHandler::GetCurrentLocalName(), "Deutsch");
  LanguageHandler::SetLocal("en");
  EXPECT_EQ(label->Get(), "Town");
}

TEST_F(ScreensTest, ATextKeepsWhatFillsItsGapsInEveryLanguage) {
  const Ref<Text> label = Ui::Root(Layer::Hud).Create<Text>();
  const Ref<LocalizeStringStateController> level =
      label->Add<LocalizeStringStateController>(TextKey{"common", "level"});
  CustomLocalizeTextWithOneParameter plain("common", "level");
  for (int value : {5, 6}) {
    level->UpdateValue(std::to_string(value));
    EXPECT_EQ(label->Get(), plain.SetIntValue(value));
  }
  EXPECT_EQ(label->Get(), "Level 6");
  LanguageHandler::SetLocal("de");
  EXPECT_EQ(label->Get(), "Stufe 6");
  EXPECT_EQ(plain.outputString(), "Stufe 6");
  label->Add<LocalizationBasedOnPrestige>(GamePrestigeLevel::Prestige_3, false, TextKey{"common", "town"});
  EXPECT_EQ(label->Get(), "Stadt");
  LanguageHandler::SetLocal("en");
}

TEST_F(ScreensTest, PartsOfARowStandByTheirPriority) {
  const Ref<Row> row = Ui::Root(Layer::Hud).Create<Row>();
  row->Add<PriorityHandler>();
  std::vector<Ref<StackPriority>> parts;
  for (int priority : {3, -1, 3, 0}) parts.push_back(row->Create<Widget>()->Add<StackPriority>(priority));
  const auto order = [&] {
    std::vector<int> places;
    for (const Ref<StackPriority>& part : parts) places.push_back(part->object->Index());
    return places;
  };
  EXPECT_EQ(order(), (std::vector{2, 0, 3, 1}));
  parts[0]->UpdatePriorityValue(-2);
  EXPECT_EQ(order(), (std::vector{0, 1, 3, 2}));

  StateChangeUtility states;
  std::string ran;
  states.Add("rich", [&] { ran += "r"; });
  states.Add("poor", [&] { ran += "p"; });
  for (const char* state : {"rich", "rich", "poor", "unknown", "poor"}) states.DoEffect(state);
  EXPECT_EQ(ran, "rpp");
}

TEST_F(ScreensTest, BadgesStandWhereTheyAreSent) {
  for (const auto& [word, place] : {std::pair("top_left", BadgePlacements::TopLeft),
                                    {"top_right", BadgePlacements::TopRight},
                                    {"bottom_left", BadgePlacements::BottomLeft},
                                    {"bottom_right", BadgePlacements::BottomRight},
                                    {"Top_left", BadgePlacements::BottomLeft}}) {
    EXPECT_EQ(HudCorners::GetPlacementFromPiggyBankString(word), place) << word;
    const Ref<Button> badge = hub->corners->AddBadge(place, "gift");
    engine.RunFor(0.05f);
    const Vec2 at = UIHandler::GetWorldToViewPortPoint(badge);
    EXPECT_EQ(std::pair(at.x > 0, at.y > 0), std::pair(int(place) % 2 == 1, int(place) >= 2)) << word;
  }
}

TEST_F(ScreensTest, TabsAndStepsTellOnlyWhatThePlayerChanges) {
  const Ref<Info_TopTwoButton> tabs = Ui::Root(Layer::Panels).Create<Info_TopTwoButton>("Work", "Trucks");
  std::vector<CurrentTabState> heard;
  tabs->OnStateChange.Add(hub.Get(), [&](CurrentTabState tab) { heard.push_back(tab); });
  tabs->SetSelected(CurrentTabState::Tab_2);
  tabs->object->FindNamed("Trucks")->Find<Button>()->Click();
  EXPECT_TRUE(heard.empty() && tabs->panel_Tab_2->IsShown() && !tabs->panel_Tab_1->IsShown());
  tabs->object->FindNamed("Work")->Find<Button>()->Click();
  EXPECT_EQ(heard, std::vector{CurrentTabState::Tab_1});

  const Ref<Info_UpgradeTabSlider> share = tabs->panel_Tab_1->Create<Info_UpgradeTabSlider>("leaf", "Carrots");
  share->Set(33);
  EXPECT_EQ(share->Get(), 33);
  share->object->FindBelow<Slider>()->Set(32.4f);
  EXPECT_EQ(share->Get(), 34);
}

TEST_F(ScreensTest, CoinsFlyToTheirCounterOverAnOpenScreen) {
  const Object* const before = hub->topHUD->View(TopView::Cash)->object->Parent()->Parent()->Parent();
  auto raised = std::make_optional<RaisedTopHUD>();
  int arrived = 0;
  ParticleHandler::PlayCashCollectparticle({}, [&] { ++arrived; });
  EXPECT_FALSE(hub->topHUD->View(TopView::Settings)->IsShown());
  engine.RunFor(3);
  EXPECT_EQ(arrived, 1);
  EXPECT_FALSE(Ui::Root(Layer::System).FindBelow<Image>());
  raised.reset();
  EXPECT_EQ(hub->topHUD->View(TopView::Cash)->object->Parent()->Parent()->Parent(), before);
}

TEST_F(ScreensTest, CoinsForThePiggyBankWaitUntilItCanBeSeen) {
  const Ref<OrderScreen> screen = UIManager::GetScreen<OrderScreen>();
  screen->Display();
  CoinFlyEffectUI::PlayEffect(hub->topHUD->Icon(TopView::Cash));
  const auto flying = [] { return Ui::Root(Layer::System).FindAllBelow<Image>().size(); };
  engine.RunFor(1);
  EXPECT_EQ(flying(), 0u);
  screen->Hide();
  engine.RunFor(0.5f);
  EXPECT_EQ(flying(), 10u);
  engine.RunFor(2);
  EXPECT_EQ(flying(), 0u);
}
