#include <gtest/gtest.h>

#include "core/LanguageHandler.h"
#include "economy/DataStructure.h"
#include "engine/Preferences.h"
#include "engine/Screen.h"
#include "engine/Script.h"
#include "engine/Texts.h"
#include "save/PlayerPrefsHandler.h"
#include "save/ScopeExtensions.h"
#include "toolbox/GeneralPopups.h"
#include "toolbox/PopupsParentView.h"
#include "toolbox/SpareWidgets.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/HintManager.h"
#include "ui/HudCorners.h"
#include "ui/HudTest.h"
#include "ui/ParticleHandler.h"
#include "ui/SettingPanel.h"
#include "ui/TOPHUD.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"
#include "widgets/InfoTabs.h"

// The screen needs to be told whose it is, so it can't be made by its class alone.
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

struct ScreensTest : HudTest {};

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
  PopupsParentView popups;
  popups.AddPrefab<OfferPopup>("offer");
  EXPECT_FALSE(popups.GetPopupInstance("no_such_offer"));
  const Ref<AbstractPopup> offer = popups.GetPopupInstance("offer");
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

TEST_F(ScreensTest, WhoNeverHoldsAButtonIsToldOnceThatItWorks) {
  const Ref<FTUE_Handler> tutorials = engine.Scene().Create<FTUE_Handler>();
  const Ref<HintManager> hint = engine.Scene().Create<HintManager>();
  engine.RunFor(301);
  EXPECT_TRUE(hint && !UIHandler::IsAnyGeneralPopupActive());
  tutorials->fTUE_NewDataToSave.isPowerPlantUnlocked = true;
  engine.RunFor(303);
  EXPECT_TRUE(!hint && UIHandler::IsAnyGeneralPopupActive() && PlayerPrefsHandler::IsTapAndHoldeComplete());
  engine.RunFor(61);
  EXPECT_FALSE(UIHandler::IsAnyGeneralPopupActive());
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

TEST_F(ScreensTest, BalancesGetTheirSizeBackWhenATinyWindowGrows) {
  const auto size = [this] { return hub->topHUD->View(TopView::Population)->object->FindBelow<Text>()->style.size; };
  hub->topHUD->UpdatePopulationText(21647);
  engine.RunFor(0.1f);
  const float usual = size();
  Screen::Resize(270, 480);
  engine.RunFor(0.1f);
  EXPECT_LT(size(), usual);
  Screen::Resize(1080, 1920);
  engine.RunFor(0.1f);
  EXPECT_EQ(size(), usual);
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
