#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/Log.h"
#include "minigame/Leaderboard.h"
#include "minigame/MergeRun.h"

using namespace GridMerge;

namespace {

struct MergeRunTest : testing::Test {
  // "112 / .2. / ...": the level of each cell from the back, and the queue.
  static GameDataClass Saved(const MergeConfig& config, const std::string& board, std::array<int, 3> queue) {
    GameDataClass saved = MergeRun(config, random, 0).Save();
    size_t cell = 0;
    for (const char letter : board) {
      if (letter != '.' && !std::isdigit(letter)) continue;
      saved.gridItems[cell / size_t(config.totalColumn)][cell % size_t(config.totalColumn)] =
          MergeItemLevel(letter == '.' ? 0 : letter - '0');
      ++cell;
    }
    for (size_t i = 0; i < 3; ++i) saved.spawnerItems[i] = MergeItemLevel(queue[i]);
    return saved;
  }
  MergeRun Play(const std::string& board, int next) {
    MergeRun run(config, random, 0);
    run.Load(Saved(config, board, {next, 1, 1}));
    return run;
  }

  Engine engine{{}};
  static inline Random random{7};
  MergeConfig config{
      .totalRow = 3, .totalColumn = 3, .itemScores = {2, 4, 8, 16, 32, 64, 128, 256}, .chests = {{100}, {150}, {200}}};
};

std::string Board(const MergeRun& run) {
  std::string text;
  for (int node = 0; node < run.Grid().Count(); ++node)
    text += run.Grid().At(node).IsEmpty() ? '.' : char('0' + int(run.Grid().At(node).item));
  return text;
}

}  // namespace

// In each case the item is dropped on the middle cell.
TEST_F(MergeRunTest, OnlyTheGroupAroundTheDroppedItemMerges) {
  const struct {
    const char* before;
    int item;
    const char* after;
    int score;
  } drops[] = {
      {"1.. 1.. ...", 1,
       "...."
       "2"
       "....",
       2 + 2 * 2},                                             // round the corner
      {"1.. ... ...", 1, "1...1....", 2},                      // touches nobody
      {".1. ... ...", 1, ".1..1....", 2},                      // two are too few
      {".1. 1.1 .1.", 1, "....2....", 2 + 2 * 4},              // four fly in
      {".1. 1.2 .2.", 1, "....3....", 2 + 2 * 2 + 4 * 2 * 2},  // a chain: the second one counts twice
      {"333 ... .1.", 1, "333.1..1.", 2},                      // the row of 3s was there before and stays
      {".8. 8.. ...", 8, "....8....", 256 + 256 * 2},          // 8 is the highest level
  };
  for (const auto& [before, item, after, score] : drops) {
    MergeRun run = Play(before, item);
    const MergeRun::Steps steps = run.Drop(4);
    EXPECT_EQ(Board(run), after) << before;
    EXPECT_EQ(run.Data().score, score) << before;
    EXPECT_EQ(steps.back().data.score, score) << "what is shown last is how it stands";
    EXPECT_TRUE(run.Drop(4).empty()) << "the cell is taken";
  }
}

TEST_F(MergeRunTest, TheLessonEndsWithAChainOfThreeAndAChest) {
  const MergeConfig& real = MergeConfig::Get();
  MergeRun run(real, random, 0);
  run.BeginLesson();
  for (const PlacedItem& target : real.lessonTargets) {
    const MergeRun::Steps steps = run.Drop(real.NodeOf(target));
    EXPECT_EQ(steps.back().combo, &target == &real.lessonTargets.back() ? 3 : 1);
  }
  EXPECT_EQ(run.Data().activeRewardIndex, 1);
}

TEST_F(MergeRunTest, ARunEndsWhenNoCellIsFree) {
  MergeRun run = Play("121 2.2 121", 3);
  run.Drop(4);
  EXPECT_TRUE(run.Grid().IsGameOver());
  MergeRun saved = Play("121 1.2 121", 1);
  saved.Drop(4);
  EXPECT_FALSE(saved.Grid().IsGameOver()) << "the merge made room";
  config.disabledNodes = {{1, 1}};
  MergeRun holed = Play("121 2.2 121", 3);
  EXPECT_TRUE(holed.Drop(4).empty());
  EXPECT_TRUE(holed.Grid().IsGameOver()) << "the board has no such cell";
}

TEST_F(MergeRunTest, GoesOnExactlyAsItWasSaved) {
  const MergeConfig& real = MergeConfig::Get();
  MergeRun run(real, random, 0);
  run.Begin();
  run.UnlockNode();
  for (int node = 0; node < run.Grid().Count(); node += 2) run.Drop(node);
  const std::string text = ToJsonText(run.Save());
  GameDataClass read;
  ASSERT_TRUE(FromJsonText(read, text, "the run"));
  MergeRun next(real, random, 0);
  next.Load(read);
  EXPECT_EQ(ToJsonText(next.Save()), text);

  const std::function<void(GameDataClass&)> changes[] = {
      [](GameDataClass& saved) { saved.gridItems.pop_back(); },
      [](GameDataClass& saved) { saved.gridItems[2].push_back(MergeItemLevel::Level1); },
      [](GameDataClass& saved) { saved.gridItems[1][1] = MergeItemLevel(9); },
      // That cell is still locked.
      [](GameDataClass& saved) { saved.gridItems[0][4] = MergeItemLevel::Level1; },
      [](GameDataClass& saved) { saved.spawnerItems[0] = MergeItemLevel::None; },
      [](GameDataClass& saved) { saved.spawnerItems.clear(); },
      [](GameDataClass& saved) { saved.rvNodeCounter = 7; },
      [](GameDataClass& saved) { saved.rvNodeStatesList[2] = NodeState::Available; },
      [](GameDataClass& saved) { saved.unlockedItemLevel = MergeItemLevel::None; },
      [](GameDataClass& saved) { saved.activeRewardIndex = 5; },
      [](GameDataClass& saved) { saved.score = -4; },
  };
  for (const auto& change : changes) {
    GameDataClass broken = read;
    change(broken);
    EXPECT_ANY_THROW(next.Load(broken)) << ToJsonText(broken);
    EXPECT_EQ(ToJsonText(next.Save()), text);
  }
}

TEST_F(MergeRunTest, EachRiseOfTheScoreBringsOneStarAndOneChestAtMost) {
  const struct {
    std::vector<int> added;
    int stars, chests, stage, nextStar;
  } cases[] = {
      {{99}, 0, 0, 99, 500},        {{100}, 0, 1, 0, 500},
      {{90, 310}, 0, 1, 300, 500},  {{90, 310, 2}, 0, 2, 152, 500},
      {{499, 1}, 1, 2, 250, 1000},  {{1200}, 1, 1, 1100, 1000},
      {{1200, 2}, 2, 2, 952, 1750}, {{1200, 600, 2, 800}, 4, 3, 2152, 3500},
  };
  for (const auto& [added, stars, chests, stage, nextStar] : cases) {
    OpsDataManager data;
    for (const int points : added) data.AddScore(points, config.chests);
    EXPECT_EQ(data.joker, stars) << data.score;
    EXPECT_EQ(data.activeRewardIndex, chests) << data.score;
    EXPECT_EQ(data.StageScore(config.chests), stage) << data.score;
    EXPECT_EQ(data.NextJokerScore(), nextStar) << data.score;
  }
}

TEST_F(MergeRunTest, RanksFollowTheTable) {
  const std::vector<ScoreCategory>& ranks = MergeConfig::Get().ranks;
  const std::pair<int, int> places[] = {{0, 999}, {150, 800}, {300, 600}, {700, 200}, {1400, 50}, {6000, 1}, {9000, 1}};
  for (const auto& [score, rank] : places) EXPECT_EQ(GetRankFormRange(ranks, score), rank) << score;
  EXPECT_EQ(GetRankFormRange({}, 5), 0);
  EXPECT_EQ(GetRankFormRange({{1, 10, 100, 200}}, 5), 10);

  // Whoever stands ahead has more points, and those whom the player overtakes keep their names and points.
  std::map<int, std::pair<int, std::string>> known;
  for (const int score : {0, 40, 228, 294, 295, 600, 1399, 2600, 5500, 8000}) {
    const int rank = GetRankFormRange(ranks, score);
    const Neighbours all = MakeNeighbours(MergeConfig::Get(), score, 4);
    for (int i = 0; i < int(all.rows.size()); ++i) {
      const LeaderboardRow& row = all.rows[size_t(i)];
      EXPECT_EQ(row.Rank, rank - all.above + i + (i >= all.above)) << score;
      EXPECT_TRUE(i < all.above ? row.Score > score : row.Score <= score) << score;
      EXPECT_FALSE(UserDataLoaderUtility::LoadSpriteFromResources(row.user.ImageFileName).empty());
      const std::pair now{row.Score, row.user.Name};
      EXPECT_EQ(known.try_emplace(row.Rank - (i >= all.above), now).first->second, now);
    }
  }
}

TEST_F(MergeRunTest, TheThreeBestLeaveTheListThatShowsThem) {
  for (const int first : {1, 2, 3, 4, 700}) {
    std::vector<LeaderboardRow> rows;
    for (int i = 0; i < 5; ++i) rows.push_back({first + i, 100 - i, {}});
    const std::vector<LeaderboardRow> best = SetTopThreeRank(MergeConfig::Get(), rows);
    ASSERT_EQ(best.size(), 3u);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(best[size_t(i)].Rank, i + 1) << first;
    EXPECT_EQ(rows.size(), first > 3 ? 5u : size_t(1 + first)) << first;
  }
}

// As somebody plays who always takes the largest group: worth a few minutes, and never without an end.
TEST_F(MergeRunTest, AGreedyPlayerHasAGoodRun) {
  std::vector<int> scores, drops;
  for (int i = 0; i < 50; ++i) {
    MergeRun run(MergeConfig::Get(), random, 0);
    run.Begin();
    int count = 0;
    for (; !run.Grid().IsGameOver(); ++count) {
      const auto worth = [&](int node) {
        return run.Grid().At(node).IsFree() ? run.Grid().GetConnectedSameLevel(node, run.Queue().front()).size() : 0;
      };
      int best = 0;
      for (int node = 1; node < run.Grid().Count(); ++node) {
        if (worth(node) > worth(best)) best = node;
      }
      run.Drop(best);
    }
    scores.push_back(run.Data().score);
    drops.push_back(count);
  }
  std::ranges::sort(scores);
  std::ranges::sort(drops);
  EXPECT_GT(scores[25], 600);
  EXPECT_LT(scores[25], 1300);
  EXPECT_LT(drops.back(), 600);
}
