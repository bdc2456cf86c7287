#include <gtest/gtest.h>

#include "engine/Log.h"
#include "toolbox/ExtensionMethods.h"
#include "toolbox/GameUtility.h"

TEST(GameUtility, WritesTimesAsPlayersReadThem) {
  using U = GameUtility;
  constexpr double minute = 60, hour = 3600, day = 86400;
  for (const auto& [text, wanted] : std::vector<std::pair<std::string, std::string>>{
           {U::TimeSpanFormat_DH_Auto(day + 5 * hour + 3 * minute), "1d 5h"},
           {U::TimeSpanFormat_DH_Auto(5 * hour + 3 * minute), "5h 3m"},
           {U::TimeSpanFormat_DH_Auto(hour - 0.5), "59m 59s"},
           {U::TimeSpanFormat_DH_Auto(-5 * minute - 3), "-5m -3s"},
           {U::TimeSpanFormat_dhms_Auto(2 * hour + 7), "2h, 0m, 7s"},
           {U::TimeSpanFormat_dhms_Auto(3 * day), "3d, 0h, 0m, 0s"},
           {U::TimeSpanFormat_dhms_Auto_DigitalClock(3 * day + 4 * hour + 5 * minute), "03d:04h:05m"},
           {U::TimeSpanFormat_dhms_Auto_DigitalClock(-5 * hour - 3 * minute), "00d:-05h:-03m"},
           {U::ToPercentage(50), "50%"},
           {U::ToPercentage(0.5), "0.5%"},
           {U::ToPercentage(12.345), "12.35%"}}) {
    EXPECT_EQ(text, wanted);
  }
}

TEST(GameUtility, ChangesTexts) {
  EXPECT_EQ(GameUtility::FirstCharToUpper("dump yard"), "Dump yard");
  EXPECT_EQ(GameUtility::TitleCase("dUMP yard-gate"), "Dump Yard-Gate");
  EXPECT_EQ(GameUtility::RemoveSuffix("PlayerData", "Data"), "Player");
  EXPECT_EQ(GameUtility::RemoveSuffix("PlayerData", "data"), std::nullopt);
  EXPECT_EQ(GameUtility::RemoveSuffix("PlayerData", "data", true), "Player");
  EXPECT_EQ(GameUtility::GetIndexOfAlphabet('z'), 26);
  EXPECT_THROW(GameUtility::GetIndexOfAlphabet('1'), std::out_of_range);
}

TEST(GameUtility, HandlesLists) {
  std::vector<std::string> queue;
  GameUtility::AddToLastInList<std::string>(queue, "glass");
  GameUtility::AddToLastInList<std::string>(queue, "wood");
  EXPECT_EQ(GameUtility::RemoveFirstInList(queue), "glass");
  EXPECT_EQ(GameUtility::TakeFrom(std::vector{1, 2, 3, 4, 5}, 1, 3), (std::vector{2, 3, 4}));
  EXPECT_THROW(GameUtility::TakeFrom(std::vector{1, 2}, 1, 2), std::out_of_range);
  using Json = GameUtility::JSONHelper;
  EXPECT_EQ(Json::ToJson(queue), R"({"Items":["wood"]})");
  EXPECT_EQ(Json::FromJson<std::string>(Json::ToJson(queue)), queue);
  EXPECT_EQ(GameUtility::Lerp(10, -20, 1.5f), -35);
}

TEST(ExtensionMethods, CalculatesWithPoints) {
  using M = ExtensionMethods;
  EXPECT_EQ(M::Round({0.5f, 1.5f, 2.5f}, 0), (Vec3{0, 2, 2}));
  EXPECT_EQ(M::Map(5, 0, 10, 100, 200), 150);
  EXPECT_EQ(M::Min(std::vector<Vec3>{{3, 1, 9}, {2, 5, 0}}), (Vec3{2, 1, 9}));
  EXPECT_EQ(M::ClampPosition({5, -1, 3}, {0, 0, 4}, {3, 3, 2}), (Vec3{3, 0, 4}));
  const std::vector<Vec3> way{{0, 0, 0}, {3, 0, 0}, {0, 0, 0}, {3, 0, 0}, {9, 0, 0}};
  EXPECT_EQ(M::SimpleMovingAverage(way, 2), way);
  const std::vector<Vec3> smooth = M::SimpleMovingAverage(way, 4);
  EXPECT_EQ(smooth[1].x, 1);
  EXPECT_EQ(smooth[3].x, 4);
  EXPECT_EQ(smooth[4].x, 9);
}

TEST(GameUtility, CountsTheMidnightsOfThePlayersCalendar) {
  // Two minutes around midnight, wherever the player lives.
  tm night{};
  night.tm_year = 126, night.tm_mday = 1, night.tm_hour = 23, night.tm_min = 59, night.tm_isdst = -1;
  const double before = double(mktime(&night));
  EXPECT_EQ(GameUtility::GetCalenderDaysDifference(before + 120, before), 1);
  EXPECT_EQ(GameUtility::GetCalenderDaysDifference(before, before + 120), -1);
  EXPECT_EQ(GameUtility::GetCalenderDaysDifferencePositiveOnly(before, before + 120), 0);
}

TEST(CircularArray, GoesRoundBothWays) {
  CircularArray<char> circle({'a', 'b', 'c'});
  std::string seen;
  for (int i = 0; i < 5; ++i) seen += circle.Next();
  EXPECT_EQ(seen + circle.Previous(), "abcaba");
  EXPECT_EQ(CircularArray<char>({'a', 'b'}).Previous(), 'b');
  EXPECT_THROW(CircularArray<char>({}).Next(), std::out_of_range);
}
