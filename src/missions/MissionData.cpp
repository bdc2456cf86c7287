#include "missions/MissionData.h"

#include <charconv>

#include "engine/Content.h"
#include "engine/InEnglish.h"
#include "engine/Letters.h"
#include "engine/Log.h"
#include "engine/Misspelt.h"
#include "engine/Preferences.h"
#include "platform/RemoteValues.h"

namespace Missions {

static constexpr const char *cachedMissions = "cached_mission_json", *cachedPacks = "cached_mission_chapter_json",
                            *cachedLevel = "cached_mission_level";

// --- From documents to missions

// The store keeps a mission's progress under its id. So the id mustn't be another value's key, and the next chapter
// must know it to begin anew.
static void CheckId(const std::string& id) {
  const size_t digits = std::min(id.size(), std::string_view("mission_").size());
  int number = -1;
  std::from_chars(id.data() + digits, id.data() + id.size(), number);
  if (number < 0 || number > 999 || id != fmt::format("mission_{}", number))
    throw WrongValue("its id must be mission_ and a number below 1000, without zeros before it");
}

static MissionTaskModel ConvertConfigToMissionModel(const ConfigMission& config) {
  const PredefineMissionPattern* pattern = PredefineMissionsData::Get().GetMissionTaskModel(config.missionPatternId);
  if (!pattern) throw WrongValue(fmt::format("there is no kind of mission \"{}\"", config.missionPatternId));
  CheckId(config.localId);
  if (!(config.target >= 0 && config.target < 1e100)) throw WrongValue("its target can't be reached");
  const OverrideData& data = config.overrideData;
  MissionTaskModel task{*pattern};
  task.localId = config.localId;
  // Missions to open or clear something ask for one thing, and may leave the number out.
  task.targetValue = std::max(1.0, config.target);
  task.overrideData = data;
  task.taskDefaultWaitTime = ConfigKeys::WaitTime.In(data).value_or(0);
  if (task.taskDefaultWaitTime > 24 * 3600) throw WrongValue("it begins after more than a day");
  if (ConfigKeys::HandTutorialEnable.In(data).value_or(false)) {
    task.handDelayTimer = std::max(1.0f, ConfigKeys::TutorialHandWaitTime.In(data).value_or(task.handDelayTimer));
  }
  if (ConfigKeys::CanSkipUsingGems.In(data).value_or(false)) {
    task.gemCostToSkipMission = std::max(0, ConfigKeys::GemCostValueForSkip.In(data).value_or(0));
  }
  if (ConfigKeys::CanSkipUsingRV.In(data).value_or(false)) {
    task.rvCostToSkipMission = std::max(0, ConfigKeys::RVCostValueForSkip.In(data).value_or(0));
  }
  task.isCheckPointMission = ConfigKeys::CheckPointMission.In(data).value_or(false);
  return task;
}

static MissionPackModel ConvertConfigToMissionPackModel(const ConfigMissionsBunchPack& config, int index,
                                                        const std::map<std::string, const ConfigMission*>& missions,
                                                        std::set<std::string>& taken, std::string_view document) {
  MissionPackModel pack{index};
  int group = 1001 + index;
  for (const std::string& id : config.missions) {
    const auto found = missions.find(id);
    if (found == missions.end()) {
      LogError("mission ({}) is not found in the mission config", id);
      continue;
    }
    try {
      if (!taken.insert(id).second) throw WrongValue("it is there twice");
      if (!found->second->rewards) throw WrongValue("it has no reward");
      pack.missionModels.push_back(std::make_unique<MissionModel>(
          MissionModel{ConvertConfigToMissionModel(*found->second), RewardModel(*found->second->rewards)}));
    } catch (const std::exception& problem) {
      LogError("{}: {} is left out: {}", document, id, problem.what());
      continue;
    }
    MissionTaskModel& task = pack.missionModels.back()->missionTaskModel;
    task.chapterIndex = index;
    task.missionGroupIndex = group;
    group += task.isCheckPointMission;
  }
  for (const ConfigReward& reward : config.rewards) {
    try {
      pack.rewardModel.emplace_back(reward);
    } catch (const std::exception& problem) {
      LogError("The chest of pack {} lacks a reward: {}", index + 1, problem.what());
    }
  }
  return pack;
}

// Lets members be written with capitals. Only those in override_data stay as they are.
static boost::json::value WithSmallKeys(const boost::json::value& json) {
  if (json.is_array()) {
    boost::json::array list;
    for (const boost::json::value& part : json.get_array()) list.push_back(WithSmallKeys(part));
    return list;
  }
  if (!json.is_object()) return json;
  boost::json::object record;
  for (const auto& [name, part] : json.get_object()) {
    const std::string key = LowerCase(name);
    if (key == std::string_view(name) || !record.contains(key))
      record[key] = key == "override_data" ? part : WithSmallKeys(part);
  }
  return record;
}

// The records of a document's list, without those that aren't understood: a mission read by half would ask for next to
// nothing, and a pack would be empty.
template <class T>
static std::vector<T> Parse(const std::string& text, const JsonPlace& document, const char* name) {
  const boost::json::value json = WithSmallKeys(ParseJson(text, document.name));
  const boost::json::value* const list = ReadObject(json).if_contains(name);
  if (!list) throw WrongValue(fmt::format("{}: there are no {}", document.name, name));
  std::vector<T> records;
  const JsonPlace place(document, name);
  for (const boost::json::value& one : ReadList(*list)) {
    const size_t index = size_t(&one - ReadList(*list).data());
    const int complaints = JsonPlace::complaints;
    T record;
    try {
      FromJson(record, one, JsonPlace(place, index));
    } catch (const std::exception& problem) {
      JsonPlace(place, index).Complain(problem);
    }
    if (JsonPlace::complaints == complaints) {
      TellMisspelt(one, ToJson(record), JsonPlace(place, index));
      records.push_back(std::move(record));
    } else {
      LogError("{}: {}[{}] is left out", document.name, name, index);
    }
  }
  return records;
}

std::optional<MissionController> GetMissionPrestigeModel(const MissionDocuments& documents, const std::string& source) {
  try {
    const JsonPlace missionsPlace(documents.missionsPlace), packsPlace(documents.packsPlace);
    const auto list = Parse<ConfigMission>(documents.missions, missionsPlace, "missions");
    const auto chapter = Parse<ConfigMissionsBunchPack>(documents.packs, packsPlace, "packs");
    std::map<std::string, const ConfigMission*> missions;
    for (const ConfigMission& mission : list) missions.try_emplace(mission.localId, &mission);
    std::vector<MissionPackModel> packs;
    std::set<std::string> taken;
    for (const ConfigMissionsBunchPack& pack : chapter) {
      packs.push_back(
          ConvertConfigToMissionPackModel(pack, int(packs.size()), missions, taken, documents.missionsPlace));
    }
    if (std::ranges::all_of(packs, [](const MissionPackModel& pack) { return pack.missionModels.empty(); }))
      throw WrongValue(documents.missionsPlace + ": there are no missions");
    return MissionController(std::move(packs));
  } catch (const std::exception& problem) {
    LogError("The {} missions can't be used: {}", source, problem.what());
    return {};
  }
}

std::string GetMissionDataInCSVFormat(const std::string& prestigeTitle, const std::string& json,
                                      const std::vector<std::string>& order) {
  const auto list = Parse<ConfigMission>(json, prestigeTitle, "missions");
  std::vector<const ConfigMission*> kept;
  for (const ConfigMission& mission : list) {
    if (order.empty()) kept.push_back(&mission);
  }
  for (const std::string& id : order) {
    const auto found = std::ranges::find(list, id, &ConfigMission::localId);
    if (found == list.end()) {
      LogError("mission ({}) is not found in the mission config", id);
    } else {
      kept.push_back(&*found);
    }
  }
  const InEnglish english;
  std::string sheet = "Prestige\tIndex\tTitle\tTarget\tuniqueId\treward Mul\tlocalId\n";
  for (size_t i = 0; i < kept.size(); ++i) {
    const MissionTaskModel task = ConvertConfigToMissionModel(*kept[i]);
    sheet += fmt::format("{}\t{:03}\t{}\t{}\t{}\t{}\t{}\n", prestigeTitle, i + 1, task.Title(),
                         task.targetValue.ToShortString(), task.uniqueId, kept[i]->rewards.value().arguments.at(0),
                         task.localId);
  }
  return sheet;
}

// --- Where the documents come from

static MissionDocuments Remote(int chapter) {
  const std::string missions = fmt::format("mission_data_prestige_{}", chapter),
                    packs = fmt::format("chapter_data_prestige_{}", chapter);
  return {RemoteValues::Json(missions), RemoteValues::Json(packs), "remote.json: " + missions, "remote.json: " + packs};
}

// The copy is good for one chapter. After trouble with the save the player may be in another one.
static MissionDocuments Cached(int chapter) {
  const Preferences& kept = Preferences::Get();
  if (kept.GetInt(cachedLevel, chapter) != chapter) return {};
  return {kept.GetText(cachedMissions), kept.GetText(cachedPacks), cachedMissions, cachedPacks};
}

static MissionDocuments BuiltIn(int chapter) {
  const auto read = [](const std::string& key) {
    const boost::json::value* found = Content::Find(key);
    return found ? WriteJson(*found) : std::string();
  };
  const std::string missions = fmt::format("missions/mission_data_prestige_{}", chapter),
                    packs = fmt::format("missions/Prestige_mission_data_prestige_{}", chapter);
  return {read(missions), read(packs), missions + ".json", packs + ".json"};
}

static void KeepCopy(const MissionDocuments& documents, int chapter) {
  Preferences::Get().Set(cachedLevel, chapter);
  Preferences::Get().Set(cachedMissions, boost::json::string(documents.missions));
  Preferences::Get().Set(cachedPacks, boost::json::string(documents.packs));
  Preferences::Get().Flush();
}

// Carries the progress over to new packs, by their place: packs up to the last one that the player has closed are
// closed, the next one keeps what its missions have reached, and all behind it begin anew.
static void SyncMissionPackData(MissionController known, MissionController& fresh) {
  known.LoadProgress();
  int open = 0;
  for (const MissionPackModel& pack : known.packs) {
    if (pack.isRewardClaimed) open = pack.index + 1;
  }
  for (MissionPackModel& pack : fresh.packs) {
    pack.isPackCompleted = pack.isRewardClaimed = pack.index < open;
    if (pack.index < open) pack.SetAllMissionsCompletedAndClaimed();
    if (pack.index > open || pack.index >= int(known.packs.size())) pack.ResetAllMissionsData();
  }
  fresh.StoreProgress();
}

// For the log: which missions the game takes, and why.
static const char* Describe(const MissionDocuments& remote, const MissionDocuments& cached) {
  if (!remote.IsThere() && !cached.IsThere()) return "Mission data is empty for both RC and Cached values";
  if (!cached.IsThere()) return "Mission data is empty for Cached, RC values used for the game and copied to cached";
  if (!remote.IsThere()) return "Mission data is empty for RC, Cached values used for the game";
  return remote == cached ? "Mission data is same, skip sync"
                          : "Mission data is available for both cached and RC, Syncing the progress";
}

MissionController LoadMissions(int prestigeLevel) {
  const int chapter = prestigeLevel + 1;
  const MissionDocuments remote = Remote(chapter), cached = Cached(chapter);
  LogInfo("{}", Describe(remote, cached));
  auto known = cached.IsThere() ? GetMissionPrestigeModel(cached, "last known") : std::nullopt;
  if (remote.missions.empty() != remote.packs.empty())
    LogError("Remote missions of chapter {} need both documents: missions and packs", chapter);
  if (remote.IsThere() && remote != cached) {
    if (auto fresh = GetMissionPrestigeModel(remote, "remote")) {
      if (known) SyncMissionPackData(std::move(*known), *fresh);
      KeepCopy(remote, chapter);
      return std::move(*fresh);
    }
  }
  if (known) return std::move(*known);
  if (cached.IsThere()) LogError("Mission error for Prestige {}, using default json now", prestigeLevel);
  auto own = GetMissionPrestigeModel(BuiltIn(chapter), "built-in");
  return own ? std::move(*own) : MissionController();
}

}  // namespace Missions
