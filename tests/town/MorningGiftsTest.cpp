#include "economy/DataStructure.h"
#include "map/RoadMap.h"
#include "progression/TomorrowPanel.h"
#include "services/AnalyticsTimer.h"
#include "town/MorningGifts.h"
#include "town/TownScenery.h"
#include "town/TownTest.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/UIManager.h"
#include "widgets/SpendButton.h"

namespace {

struct MorningGiftsTest : TownTest {
  MorningGiftsTest() { AnalyticsTimer::Init(); }
  static MorningGifts& Gifts() { return *MorningGifts::Instance(); }
  // The calendar says that the last morning was so many days ago.
  size_t ReturnAfter(int days) {
    const StoredValue<int> lastDay("old_town", "last_morning");
    if (lastDay > 0) lastDay = lastDay - days;
    Gifts().OnReturn(Time::Utc());
    return Gifts().gifts.size();
  }
  static std::vector<std::string> Standing() {
    std::vector<std::string> names;
    for (const Ref<Model>& gift : Gifts().gifts) names.push_back(gift->Name());
    return names;
  }
  // In the window, opened anew.
  Ref<SpendButton> OrderButton(const TownMap::Gift& gift) {
    const Ref<TomorrowPanel> panel = UIManager::GetScreen<TomorrowPanel>();
    if (panel->IsShown()) panel->HideAndDestroy();
    engine.RunFor(1);
    UIManager::GetScreen<TomorrowPanel>()->Display();
    engine.RunFor(1);
    return UIManager::GetScreen<TomorrowPanel>()->object->FindNamed("Order " + gift.model)->Find<SpendButton>();
  }
};

TEST_F(MorningGiftsTest, EachNewMorningBringsOneThingThatStays) {
  EXPECT_EQ(ReturnAfter(0), 0u) << "still the first day";
  EXPECT_EQ(ReturnAfter(1), 1u);
  EXPECT_EQ(ReturnAfter(0), 1u);
  EXPECT_EQ(ReturnAfter(-3), 1u) << "the calendar was turned back";
  EXPECT_EQ(ReturnAfter(0), 1u);
  EXPECT_EQ(ReturnAfter(10), 4u) << "they didn't sit idle";
  const std::vector<std::string> before = Standing();
  Enter();
  EXPECT_EQ(Standing(), before);
  EXPECT_EQ(Gifts().News().size(), 3u) << "he hasn't been told yet";
  EXPECT_EQ(Gifts().sites.size(), 1u) << "the next one is on its way";
  Gifts().ShowNews();
  EXPECT_TRUE(Gifts().News().empty());
}

TEST_F(MorningGiftsTest, WhatHeOrdersStandsThereByTomorrowBesideTheSurprise) {
  ReturnAfter(0);
  ASSERT_EQ(Gifts().Offers().size(), 3u);
  const std::string wish = Gifts().Offers()[1]->model, dream = Gifts().Offers()[2]->model;
  Gifts().Order(*Gifts().Offers()[1]);
  Enter();
  ASSERT_TRUE(Gifts().Ordered());
  EXPECT_EQ(Gifts().sites.back()->Name(), wish) << "he sees where it will be";
  EXPECT_EQ(ReturnAfter(1), 2u);
  const std::vector<std::string> standing = Standing();
  EXPECT_EQ(standing.back(), wish);
  ASSERT_EQ(Gifts().News().size(), 2u);
  EXPECT_EQ(Gifts().News()[0]->Name(), wish) << "the surprise beside it";
  EXPECT_TRUE(Gifts().AwaitsOrder());
  EXPECT_FALSE(Gifts().Ordered());
  EXPECT_EQ(Gifts().Offers()[2]->model, dream) << "he may be saving for it";
  Enter();
  EXPECT_EQ(Standing(), standing);
  EXPECT_EQ(ReturnAfter(1), 3u);
  EXPECT_EQ(Gifts().News().size(), 1u);
}

TEST_F(MorningGiftsTest, OrdersOfClientsPayForIt) {
  const Ref<DataStructure> wallet = DataStructure::Instance();
  const TownMap::Gift& dream = *Gifts().Offers().back();
  const Ref<SpendButton> order = OrderButton(dream);
  wallet->SetGameCashValue(1e9);
  order->Click();
  EXPECT_FALSE(Gifts().Ordered()) << "a night's cash doesn't";
  wallet->Receive(Currency::BizCash, order->Price() * 3, GameCurrencyChangeId::Store);
  for (int taps = 0; taps < 3; ++taps) order->Click();
  ASSERT_TRUE(Gifts().Ordered());
  EXPECT_EQ(Gifts().Ordered(), &dream);
  EXPECT_EQ(wallet->Balance(Currency::BizCash), order->Price() * 2);
}

TEST_F(MorningGiftsTest, TheFirstOrderIsAPresent) {
  DataStructure::Instance()->SetGameCashValue(0);
  const Ref<SpendButton> order = OrderButton(*Gifts().Offers().front());
  order->Click();
  ASSERT_TRUE(Gifts().Ordered());
  Gifts().PassNights(1);
  EXPECT_GT(OrderButton(*Gifts().Offers().front())->Price(), 0);
}

TEST_F(MorningGiftsTest, OnceADayHeIsAskedWhatToBuild) {
  const auto isLed = [&] {
    engine.RunFor(60);
    return IsometricCameraTouchControl::Instance()->CurrentFOVValue() < 60;
  };
  EXPECT_FALSE(isLed());
  AnalyticsTimer::AddMinutes(10);
  EXPECT_TRUE(isLed());
  Enter();
  EXPECT_FALSE(isLed());
  Gifts().PassNights(1);
  EXPECT_FALSE(isLed()) << "the day has just begun";
  AnalyticsTimer::AddMinutes(10);
  EXPECT_TRUE(isLed());
}

TEST_F(MorningGiftsTest, InTheEndEachStandsThereOnce) {
  const std::vector<TownMap::Gift>& all = TownMap::Instance()->gifts;
  for (size_t night = 0; Gifts().gifts.size() < all.size(); ++night) {
    ASSERT_LT(night, all.size());
    const std::vector<const TownMap::Gift*>& offers = Gifts().Offers();
    if (!offers.empty()) Gifts().Order(*offers[night % offers.size()]);
    for (const Ref<Model>& site : Gifts().sites) {
      for (const Ref<Model>& gift : Gifts().gifts)
        EXPECT_GT((site->Position() - gift->Position()).Length(), 1) << site->Name() << " on " << gift->Name();
    }
    Gifts().PassNights(1);
  }
  std::set<std::string> names;
  for (const Ref<Model>& gift : Gifts().gifts) {
    names.insert(gift->Name());
    EXPECT_NE(MorningGifts::TextFor(gift), gift->Name());
    EXPECT_NE(MorningGifts::NameOf(gift->Name()), gift->Name() + "_name");
  }
  EXPECT_EQ(names.size(), all.size());
  EXPECT_TRUE(Gifts().Offers().empty() && Gifts().sites.empty());
  Gifts().ShowNews();
  EXPECT_EQ(ReturnAfter(1), all.size());
  EXPECT_TRUE(Gifts().News().empty());
  EXPECT_FALSE(log.Has("content/models")) << "a model or a colour is misspelt";
}

TEST_F(MorningGiftsTest, WhoHadThemInTheMapsOrderKeepsThem) {
  StoredValue<int>("old_town", "morning_gifts") = 5;
  StoredFlag("old_town", "morning_gift_is_helped") = true;
  Enter();
  std::vector<std::string> first;
  for (size_t i = 0; i < 5; ++i) first.push_back(TownMap::Instance()->gifts[i].model);
  EXPECT_EQ(Standing(), first);
  Gifts().PassNights(1);
  EXPECT_EQ(Gifts().gifts.size(), 7u) << "he had paid helpers already";
  EXPECT_FALSE(Gifts().Ordered());
}

TEST_F(MorningGiftsTest, WhoOrdersWhileHeIsShownAroundSeesTheNewSiteInstead) {
  ReturnAfter(0);
  ReturnAfter(1);
  Gifts().ShowNews();
  engine.RunFor(2);
  Gifts().Order(*Gifts().Offers().front());
  engine.RunFor(12);
  EXPECT_FALSE(log.Has("a reference to"));
}

TEST_F(MorningGiftsTest, TheyStandInNobodysWay) {
  const Ref<TownMap> map = TownMap::Instance();
  std::vector<std::pair<std::string, GroundBox>> taken;
  for (const RoadMap::Road& road : map->roads.Roads()) {
    const Vec3 from = map->roads.Node(road.from), way = map->roads.Node(road.to) - from, along = way.Normalized();
    const float width = road.isLane ? 7 : RoadMap::roadWidth + 5;
    taken.push_back({"a street", {from + way / 2, {width / 2, way.Length() / 2}, RightOf(along), along}});
  }
  const Spline railway = SceneryRecord::Load(TownMap::town).Track();
  for (float at = 0; at < railway.Length(); at += 4)
    taken.push_back({"the railway", GroundBox::From(railway.At(at), {6, 6})});
  for (int plot = 0; plot < TownMap::plotCount; ++plot)
    taken.push_back({"a plot", GroundBox::From(map->Plot(plot).position, {20, 20}, map->Plot(plot).turn)});
  for (const auto& [name, site] : map->Sites()) taken.push_back({name, site.area});
  for (const auto& [chapter, places] : map->moonstones) {
    for (const Vec3& place : places) taken.push_back({"a moonstone", GroundBox::From(place, {2, 2})});
  }
  for (const TownMap::Gift& gift : map->gifts) {
    if (gift.area.half.x == 0) continue;
    for (const auto& [name, area] : taken) EXPECT_FALSE(area.Touches(gift.area)) << gift.model << " stands on " << name;
    taken.push_back({gift.model, gift.area});
  }
}

}  // namespace
