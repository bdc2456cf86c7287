#include "map/RoadMap.h"
#include "town/MorningGifts.h"
#include "town/TownScenery.h"
#include "town/TownTest.h"

namespace {

struct MorningGiftsTest : TownTest {
  static MorningGifts& Gifts() { return *MorningGifts::Instance(); }
  // The calendar says that the last morning was so many days ago.
  size_t ReturnAfter(int days) {
    const StoredValue<int> lastDay("old_town", "last_morning");
    if (lastDay > 0) lastDay = lastDay - days;
    Gifts().OnReturn(Time::Utc());
    return Gifts().gifts.size();
  }
};

TEST_F(MorningGiftsTest, EachNewMorningBringsOneThingThatStays) {
  EXPECT_EQ(ReturnAfter(0), 0u) << "still the first day";
  EXPECT_EQ(ReturnAfter(1), 1u);
  EXPECT_EQ(ReturnAfter(0), 1u);
  EXPECT_EQ(ReturnAfter(-3), 1u) << "the calendar was turned back";
  EXPECT_EQ(ReturnAfter(0), 1u);
  EXPECT_EQ(ReturnAfter(10), 2u) << "one morning, however long he was away";
  Enter();
  ASSERT_EQ(Gifts().gifts.size(), 2u);
  EXPECT_EQ(Gifts().Newest(), Gifts().gifts.back()) << "he hasn't been told yet";
  ASSERT_EQ(Gifts().secrets.size(), 1u) << "the next one is on its way";
  Gifts().ShowNewest();
  EXPECT_FALSE(Gifts().Newest());
  const size_t all = TownMap::Instance()->gifts.size();
  for (size_t i = 0; i < all; ++i) ReturnAfter(1);
  Gifts().ShowNewest();
  EXPECT_EQ(ReturnAfter(1), all);
  EXPECT_FALSE(Gifts().Newest() || Gifts().IsHandWanted());
  EXPECT_TRUE(Gifts().secrets.empty());
  for (const Ref<Model>& gift : Gifts().gifts) EXPECT_NE(MorningGifts::TextFor(gift), gift->Name());
  EXPECT_FALSE(log.Has("content/models")) << "a model or a colour is misspelt";
}

TEST_F(MorningGiftsTest, WithAHandFromTheMayorTwoAreReadyByTomorrow) {
  ReturnAfter(0);
  Gifts().LendAHand();
  Enter();
  EXPECT_FALSE(Gifts().IsHandWanted());
  ASSERT_EQ(Gifts().secrets.size(), 2u);
  EXPECT_NE(Gifts().secrets[0]->Position(), Gifts().secrets[1]->Position());
  EXPECT_EQ(ReturnAfter(1), 2u);
  EXPECT_TRUE(Gifts().HadHelp());
  EXPECT_TRUE(Gifts().IsHandWanted());
  EXPECT_EQ(ReturnAfter(1), 3u);
  EXPECT_FALSE(Gifts().HadHelp());
}

TEST_F(MorningGiftsTest, WhoHelpsWhileHeIsShownAroundSeesTheNewClothInstead) {
  ReturnAfter(0);
  ReturnAfter(1);
  Gifts().ShowNewest();
  engine.RunFor(2);
  Gifts().LendAHand();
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
