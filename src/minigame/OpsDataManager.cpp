#include "minigame/OpsDataManager.h"

#include "engine/Preferences.h"
#include "save/ScopeExtensions.h"

namespace GridMerge {

int Star::GetNextStarTarget(int pointer) {
  const MergeConfig& config = MergeConfig::Get();
  const int count = int(config.starScores.size());
  return pointer < count ? config.starScores[size_t(std::max(0, pointer))]
                         : config.starScores.back() + (pointer - count + 1) * config.scoreForMoreStars;
}

int MostStars(int score) {
  int count = 0;
  while (score >= Star::GetNextStarTarget(count)) ++count;
  return count;
}

int MostChests(int score, const std::vector<OpsRewardChest>& chests) {
  int count = 0;
  while (count < int(chests.size()) && score >= chests[size_t(count)].requiredScore)
    score -= chests[size_t(count++)].requiredScore;
  return count;
}

int OpsDataManager::StageScore(const std::vector<OpsRewardChest>& chests) const {
  int stage = score;
  for (int i = 0; i < std::min(activeRewardIndex, int(chests.size())); ++i) stage -= chests[size_t(i)].requiredScore;
  return stage;
}

void OpsDataManager::AddScore(int value, const std::vector<OpsRewardChest>& chests) {
  score += value;
  highScore = std::max(highScore, score);
  if (score >= NextJokerScore()) ++startPointer, ++joker;
  if (activeRewardIndex < int(chests.size()) && StageScore(chests) >= chests[size_t(activeRewardIndex)].requiredScore) {
    ++activeRewardIndex;
  }
}

bool OpsDataManager::CheckAndUseJoker(int cost) {
  if (joker < cost) return false;
  joker -= cost;
  return true;
}

static constexpr const char *game = "GameData", *settings = "SettingData", *best = "HighScore", *tutorial = "Tutorial",
                            *isFinished = "IsOpsTutorialFinished", *level = "LevelCount";

int OpsPreferences::HighScore() { return std::max(0, Preferences::Get().GetInt(best)); }
void OpsPreferences::SaveHighScore(int score) { Preferences::Get().Set(best, score); }

// A run lies in the store with the wallet, so that what was paid for it is saved at the same moment. Older ones lie
// among the preferences until they end.
static constexpr const char* run = "MiniGame_Run";

bool OpsPreferences::CanContinueGame() { return GlobalExtension::HasGlobalKey(run) || Preferences::Get().Has(game); }

void OpsPreferences::SaveGame(const GameDataClass& data) { GlobalExtension::SetGlobalObject(run, data); }

GameDataClass OpsPreferences::Loadgame() {
  if (GlobalExtension::HasGlobalKey(run)) return GlobalExtension::GetGlobalObject<GameDataClass>(run);
  GameDataClass data;
  FromJsonText(data, Preferences::Get().GetText(game), game);
  return data;
}

void OpsPreferences::ClearGame() {
  GlobalExtension::DeleteGlobalKey(run);
  Preferences::Get().Delete(game);
  Preferences::Get().Flush();
}

SettingData OpsPreferences::LoadSettingData() {
  SettingData data;
  const std::string text = Preferences::Get().GetText(settings);
  if (!text.empty()) FromJsonText(data, text, settings);
  return data;
}

void OpsPreferences::SaveSettingData(const SettingData& data) {
  Preferences::Get().Set(settings, boost::json::string(ToJsonText(data)));
  Preferences::Get().Flush();
}

bool OpsPreferences::IsOpsTutorialFinished() {
  return Preferences::Get().Has(tutorial) || Preferences::Get().GetInt(isFinished) != 0;
}

void OpsPreferences::SaveTutotrial() {
  Preferences::Get().Set(tutorial, "");
  Preferences::Get().Set(isFinished, 1);
  Preferences::Get().Flush();
}

void OpsPreferences::DeleteKey() {
  Preferences::Get().Delete(tutorial);
  Preferences::Get().Delete(isFinished);
  Preferences::Get().Flush();
}

int OpsPreferences::LevelCount() { return Preferences::Get().Has(level) ? Preferences::Get().GetInt(level) : 1; }
void OpsPreferences::IncreseLevelCount() { Preferences::Get().Set(level, LevelCount() + 1); }

}  // namespace GridMerge
