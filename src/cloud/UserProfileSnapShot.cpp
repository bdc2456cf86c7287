#include "cloud/UserProfileSnapShot.h"

#include "economy/DataStructure.h"
#include "engine/Texts.h"
#include "save/DataScope.h"

std::string UserProfileSnapShot::ToText() const {
  return fmt::format("UserProfileSnapShot:\n  Prestige Index: {}\n  Mission Level: {}", prestigeIndex, missionLevel);
}

// Another machine's clock may be ahead, so a moment in the future counts as now.
std::string UserProfileSnapShot::LastPlayedText() const {
  if (lastPlayed <= 0) return Tr("account", "unknown_time");
  const double minutes = std::max(0.0, Time::Utc() - lastPlayed) / 60;
  const auto ago = [](const std::string& unit, double count) {
    const double whole = std::floor(count);
    return whole == 1 ? Tr("account", "one_" + unit) : Tr("account", unit + "s", whole);
  };
  return minutes < 2      ? Tr("account", "now")
         : minutes < 60   ? ago("minute", minutes)
         : minutes < 1440 ? ago("hour", minutes / 60)
                          : ago("day", minutes / 1440);
}

UserProfileSnapShot GetDataForUIPrompt(const EnhancedSyncManagerAdvance::ScopeSyncData* record) {
  UserProfileSnapShot found;
  const auto* full = dynamic_cast<const EnhancedSyncManagerAdvance::FullScopeSyncData*>(record);
  if (!full || !full->HasData()) {
    LogWarning("No data available for UI prompt");
    return found;
  }
  found.lastPlayed = full->LastModified;
  // Reads a part of the save as the game itself would.
  const auto scope = [&](const char* name) {
    DataScope read(name, {}, false);
    read.LoadData(full->allData.at(name).at("Data").as_object());
    return read;
  };
  Guard(nullptr, "telling of a town", [&] {
    found.prestigeIndex = std::clamp(scope("ftue_common").GetValue<int>("CurretPrestigeLevel"), 0, 3);
    DataStructure::SaveDataWrapper purse;
    FromJsonText(purse, scope("currency").GetValue<std::string>("gameCurrencyData", "{}"), "the purse");
    found.totalGem = purse.gems;
    found.totalCash = purse.gameCurrency;
    found.missionLevel = scope("mission").GetValue<int>("total_completed_mission");
  });
  return found;
}
