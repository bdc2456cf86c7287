#include "minigame/Leaderboard.h"

#include "engine/Content.h"
#include "engine/Letters.h"
#include "engine/Log.h"
#include "engine/Math.h"

namespace GridMerge {

// --- Who they are

static constexpr const char *CsvFilePath = "DummyUserData/profileData",
                            *ProfilePicturesPath = "DummyUserData/ProfilePictures/";

std::optional<UserData> UserDataLoaderUtility::GetRandomUser(Random& random) {
  const std::optional<std::string> text = ReadFile(Content::Folder() / (std::string(CsvFilePath) + ".csv"));
  if (!text) return LogError("CSV file not found at path: {}", CsvFilePath), std::nullopt;
  std::vector<std::string> lines;
  std::istringstream in(*text);
  for (std::string line; std::getline(in, line);) lines.push_back(Trim(line));
  // The first line names the columns.
  if (!lines.empty()) lines.erase(lines.begin());
  std::erase(lines, "");
  if (lines.empty()) return LogError("No data rows found in the CSV file."), std::nullopt;
  std::vector<std::string> fields;
  std::istringstream row(random.Pick(lines));
  for (std::string field; std::getline(row, field, ',');) fields.push_back(Trim(field));
  if (fields.size() < 4) return LogError("Error parsing random line: not enough fields."), std::nullopt;
  return UserData{std::atoi(fields[0].c_str()), fields[1], fields[2]};
}

// Only a plain name leads to a file.
std::string UserDataLoaderUtility::LoadSpriteFromResources(const std::string& imageFileName) {
  const std::string name = Path(imageFileName).stem().string();
  std::error_code none;
  if (!name.empty() && std::filesystem::exists(Content::Folder() / "models" / (name + ".model"), none)) return name;
  LogError("Failed to load sprite at path: {}{}", ProfilePicturesPath, name);
  return {};
}

// Whoever isn't among the others yet, as far as there are enough people.
static LeaderboardRow Somebody(Random& random, int rank, int score, const std::vector<LeaderboardRow>& others) {
  for (int tries = 1;; ++tries) {
    const UserData user = UserDataLoaderUtility::GetRandomUser(random).value_or(UserData{0, "?", ""});
    const auto isSame = [&](const LeaderboardRow& other) { return other.user.ID == user.ID; };
    if (tries == 20 || std::ranges::none_of(others, isSame)) return {rank, score, user};
  }
}

// --- Where the player stands

int GetRankFormRange(const std::vector<ScoreCategory>& ranks, int score) {
  if (ranks.empty()) return 0;
  for (const ScoreCategory& range : ranks) {
    if (range.MinScore > score) continue;
    const float part = Clamp01(float(score - range.MinScore) / float(range.MaxScore - range.MinScore));
    const int rank = int(float(range.MaxRank) + float(range.MinRank - range.MaxRank) * part);
    return rank != 0 ? rank : ranks.back().MaxRank;
  }
  return ranks.back().MaxRank;
}

float GetCategoryDifficulty(const std::vector<ScoreCategory>& ranks, int score) {
  for (const ScoreCategory& range : ranks) {
    if (range.MinScore <= score && score <= range.MaxScore)
      return Clamp01(float(score - range.MinScore) / float(range.MaxScore - range.MinScore));
  }
  return 1;
}

std::pair<int, int> CalculatePlayersAround(int highScore, int rank, int usuallyBelow) {
  if (rank >= 1 && rank <= 3) return {rank - 1, 8 - rank};
  if (highScore <= _minScore) return {7, 0};
  if (highScore >= _maxScore) return {0, 7};
  return {2, usuallyBelow};
}

// --- Their scores

// Halves go to the even neighbour.
static int Round(float value) { return int(std::nearbyint(double(value))); }

// More come below him than he leaves behind in the end: he climbs past the first of them.
static constexpr int passed = 5;

static Neighbours Arrange(Random& random, int rank, std::vector<int> higher, std::vector<int> lower) {
  std::ranges::sort(higher, std::greater());
  std::ranges::sort(lower, std::greater());
  Neighbours all{{}, int(higher.size())};
  int next = rank - all.above;
  for (const int score : higher) all.rows.push_back(Somebody(random, next++, score, all.rows));
  for (const int score : lower) all.rows.push_back(Somebody(random, ++next, score, all.rows));
  return all;
}

Neighbours MakeLiveNeighbours(const MergeConfig& config, Random& random, int highScore) {
  const int rank = GetRankFormRange(config.ranks, highScore);
  const auto [above, below] = CalculatePlayersAround(highScore, rank, 4);
  const float difficulty = GetCategoryDifficulty(config.ranks, highScore);
  std::vector<int> higher, lower;
  int sum = highScore;
  for (int i = 0; i < above; ++i) {
    sum += random.Int(Round(60 + 240 * difficulty), Round(180 + 1220 * difficulty));
    higher.push_back(sum);
  }
  int step = Round(80 + 320 * difficulty);
  for (int i = 0; i < above + below + passed; ++i) {
    lower.push_back(std::max(0, highScore - step - random.Int(0, step / 2)));
    step += Round(float(step) * 0.3f);
  }
  std::ranges::sort(lower, std::greater());
  lower.resize(size_t(below + passed));
  return Arrange(random, rank, std::move(higher), std::move(lower));
}

Neighbours MakeFinalNeighbours(const MergeConfig& config, Random& random, int highScore) {
  const int rank = GetRankFormRange(config.ranks, highScore);
  const auto [above, below] = CalculatePlayersAround(highScore, rank, 5);
  const int increments = std::max(1, _maxScore / std::max(1, config.totalPlayerCount));
  std::vector<int> higher, lower;
  for (int i = 0; i < above; ++i) higher.push_back(random.Int(highScore + 1, highScore + 2 * increments + 1));
  for (int i = 0; below > 0 && i < below + passed; ++i)
    lower.push_back(std::clamp(random.Int(highScore - 3 * increments, highScore), 0, highScore));
  return Arrange(random, rank, std::move(higher), std::move(lower));
}

std::vector<LeaderboardRow> SetTopThreeRank(const MergeConfig& config, Random& random,
                                            std::vector<LeaderboardRow>& rows) {
  constexpr int places = 3;
  const int first = rows.empty() ? 0 : rows.front().Rank;
  const int invented = first >= 1 && first <= places ? first - 1 : places;
  std::vector<int> scores;
  for (int i = 0; i < invented && !config.ranks.empty(); ++i)
    scores.push_back(random.Int(config.ranks.front().MinScore, config.ranks.front().MaxScore));
  std::ranges::sort(scores, std::greater());
  std::vector<LeaderboardRow> best;
  std::vector<LeaderboardRow> all = rows;
  for (const int score : scores) {
    best.push_back(Somebody(random, int(best.size()) + 1, score, all));
    all.push_back(best.back());
  }
  while (invented < places && int(best.size()) < places && !rows.empty()) {
    best.push_back(rows.front());
    rows.erase(rows.begin());
  }
  return best;
}

}  // namespace GridMerge
