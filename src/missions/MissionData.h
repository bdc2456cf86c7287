#pragma once

#include "missions/MissionPacks.h"

namespace Missions {

// The two documents that describe a chapter's missions, and where each stands.
struct MissionDocuments {
  std::string missions, packs, missionsPlace, packsPlace;
  bool IsThere() const { return !missions.empty() && !packs.empty(); }
  bool operator==(const MissionDocuments& other) const { return missions == other.missions && packs == other.packs; }
};

// Turns the documents into missions. One that couldn't be played to its end is left out, with the reason logged.
// Nothing when none remains: the caller then takes another source.
std::optional<MissionController> GetMissionPrestigeModel(const MissionDocuments& documents, const std::string& source);

// A sheet for designers, with tabs between its columns: all missions of a document, or only those that `order` names,
// in that order.
std::string GetMissionDataInCSVFormat(const std::string& prestigeTitle, const std::string& json,
                                      const std::vector<std::string>& order = {});

// The missions of a chapter (0 to 3) from the best source: remote settings, the last copy that was taken from there, or
// the game's own. When the remote ones have changed, what the player has reached goes over to the new packs.
MissionController LoadMissions(int prestigeLevel);

}  // namespace Missions
