#include "minigame/Leaderboard.h"

#include <ranges>

#include "engine/Content.h"
#include "engine/Letters.h"
#include "engine/Log.h"
#include "engine/Math.h"

namespace GridMerge {

// --- Who they are

static constexpr const char *CsvFilePath = "DummyUserData/profileData",
                            *ProfilePicturesPath = "DummyUserData/ProfilePictures/";

std::optional<UserData> UserDataLoaderUtility::GetUser(int place) {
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
  // The best three stand above every list, so nobody further down is one of them.
  if (place > 3 && lines.size() > 3) lines.erase(lines.begin(), lines.begin() + 3);
  std::istringstream row(lines[size_t(place - 1) % lines.size()]);
  for (std::string field; std::getline(row, field, ',');) fields.push_back(Trim(field));
  if (fields.size() < 4) return LogError("Error parsing random line: not enough fields."), std::nullopt;
  return UserData{std::atoi(fields[0].c_str()), fields[1], fields[2]};
}

// Folders in the name are ignored, so that it can't lead to any other file.
std::string UserDataLoaderUtility::LoadSpriteFromResources(const std::string& imageFileName) {
  const std::string name = Path(imageFileName).stem().string();
  std::error_code none;
  if (!name.empty() && std::filesystem::exists(Content::Folder() / "models" / (name + ".model"), none)) return name;
  LogError("Failed to load sprite at path: {}{}", ProfilePicturesPath, name);
  return {};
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

int GetScoreForRank(const std::vector<ScoreCategory>& ranks, int rank) {
  if (ranks.empty()) return 0;
  const auto isWorse = [&](int score) { return GetRankFormRange(ranks, score) > rank; };
  return *std::ranges::partition_point(std::views::iota(0, ranks.front().MaxScore), isWorse);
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

// --- The neighbours

static LeaderboardRow Rival(const MergeConfig& config, int place) {
  return {place, GetScoreForRank(config.ranks, place),
          UserDataLoaderUtility::GetUser(place).value_or(UserData{0, "?", ""})};
}

Neighbours MakeNeighbours(const MergeConfig& config, int highScore, int usuallyBelow) {
  // When the list is shown, the player's line climbs past so many neighbours: they need rows, too.
  constexpr int passed = 5;
  const int rank = std::max(1, GetRankFormRange(config.ranks, highScore));
  auto [above, below] = CalculatePlayersAround(highScore, rank, usuallyBelow);
  above = std::min(above, rank - 1);
  Neighbours all{{}, above};
  for (int place = rank - above; place < rank + below + passed; ++place) {
    all.rows.push_back(Rival(config, place));
    // The player has this rank himself, so all from here on are one further down.
    all.rows.back().Rank += place >= rank;
  }
  return all;
}

std::vector<LeaderboardRow> SetTopThreeRank(const MergeConfig& config, std::vector<LeaderboardRow>& rows) {
  std::vector<LeaderboardRow> best;
  for (int place = 1; place <= 3; ++place) {
    if (rows.empty() || rows.front().Rank != place) {
      best.push_back(Rival(config, place));
    } else {
      best.push_back(rows.front());
      rows.erase(rows.begin());
    }
  }
  return best;
}

}  // namespace GridMerge
