#pragma once

#include "engine/Record.h"
#include "names/MissionTypes.h"
#include "names/P4_NewTownBuildingEnum.h"
#include "names/PlantType.h"
#include "names/TownBuildingType.h"
#include "names/TownTypes.h"

// How a chapter's missions are written down: one document lists them, another puts them into packs. Both may come from
// outside, so all that they say is checked when they are turned into missions.
namespace Missions {

// What an entry sets besides its usual members, as texts by key.
using OverrideData = std::map<std::string, std::string>;

// One such key and the kind of its value: ConfigKeys::WaitTime.In(mission.overrideData). What can't be read counts as
// absent.
template <class T>
struct ConfigKey {
  const char* name;
  std::optional<T> In(const OverrideData& data) const;
};

namespace ConfigKeys {
// Another title for the mission, from the texts "missions".
inline constexpr ConfigKey<std::string> LocalizationKey{"localization_key"};
// Seconds of play before the mission begins.
inline constexpr ConfigKey<float> WaitTime{"wait_time"};
// The mission stands out in the list.
inline constexpr ConfigKey<bool> HighLight{"highlight_enable"};
// The missions after this one wait until it and all before it are claimed.
inline constexpr ConfigKey<bool> CheckPointMission{"check_point_mission"};
// Seconds until a hand points to the mission's card.
inline constexpr ConfigKey<float> TutorialHandWaitTime{"hand_tutorial_wait_time"};
inline constexpr ConfigKey<bool> HandTutorialEnable{"hand_tutorial_enable"};
// For rewards: how many times as much an advert or gems bring, and how many gems.
inline constexpr ConfigKey<float> RewardMultiplierUsingRV{"reward_mul_using_rv"};
inline constexpr ConfigKey<float> RewardMultiplierUsingGems{"reward_mul_using_gems"};
inline constexpr ConfigKey<int> RewardMultiplierGemsCost{"gem_cost_for_reward_mul"};
// The player may pay to have the mission done at once.
inline constexpr ConfigKey<bool> CanSkipUsingGems{"can_skip_using_gems"};
inline constexpr ConfigKey<bool> CanSkipUsingRV{"can_skip_using_rv"};
inline constexpr ConfigKey<int> GemCostValueForSkip{"gem_cost_value_for_skip"};
inline constexpr ConfigKey<int> RVCostValueForSkip{"rv_cost_value_for_skip"};
// A tap on the card takes the reward, without the list of missions. Only "True" counts.
inline constexpr const char* DIRECT_HUD_CLAIM = "direct_hud_claim";
}  // namespace ConfigKeys

struct ConfigReward {
  std::string rewardType;
  // The first one is the amount.
  std::vector<std::string> arguments;
  OverrideData overrideData;
  void VisitFields(FieldVisitor& visitor) {
    VisitField(visitor, "reward_type", rewardType);
    VisitField(visitor, "arguments", arguments);
    VisitField(visitor, "override_data", overrideData);
  }
};

struct ConfigMission {
  std::string missionPatternId, localId;
  double target = 0;
  OverrideData overrideData;
  std::optional<ConfigReward> rewards;
  void VisitFields(FieldVisitor& visitor) {
    VisitField(visitor, "mission_pattern_id", missionPatternId);
    VisitField(visitor, "local_id", localId);
    VisitField(visitor, "target", target);
    VisitField(visitor, "override_data", overrideData);
    VisitField(visitor, "rewards", rewards);
  }
};

struct ConfigMissionsList {
  std::vector<ConfigMission> missions;
  FIELDS(missions)
};

struct ConfigMissionsBunchPack {
  // Local ids, in the order in which the player sees them.
  std::vector<std::string> missions;
  std::vector<ConfigReward> rewards;
  FIELDS(missions, rewards)
};

struct ConfigPrestigePack {
  std::vector<ConfigMissionsBunchPack> packs;
  FIELDS(packs)
};

// A kind of mission, such as "raise Joe's house": all but how far, and for what reward.
struct PredefineMissionPattern {
  std::string uniqueId;
  // Other ids under which missions may ask for it.
  std::vector<std::string> mappingIDs;
  TaskType taskType = TaskType::None;
  // The id of the upgrade line that it is about, if it is about one.
  std::string dataProvider;
  // It counts levels or trucks bought from now on, not all there are.
  bool isMoreTypeMission = false;
  // It asks for what the line is worth, such as 20 MW, and not for its level.
  bool asksForValue = false;
  // The building, truck or house that the mission is about, if it is about one.
  MissionUnlockType factoryName = MissionUnlockType::None;
  TruckModel truckType = TruckModel::None;
  TownBuildingType townBuildingType = TownBuildingType::None;
  P4_NewTownBuildingEnum newTownBuildingType = P4_NewTownBuildingEnum::None;
  PlantType plantType = PlantType::None;
  std::string icon;
  // Its title in the table "missions": {0} is how much, {1} the name of the house or truck.
  std::string text;
  FIELDS(uniqueId, mappingIDs, taskType, dataProvider, isMoreTypeMission, asksForValue, factoryName, truckType,
         townBuildingType, newTownBuildingType, plantType, icon, text)
};

// All kinds of mission, from content/missions/patterns.json.
struct PredefineMissionsData {
  std::vector<PredefineMissionPattern> patterns;
  FIELDS(patterns)

  static const PredefineMissionsData& Get();
  // The first that answers to this id, or null.
  const PredefineMissionPattern* GetMissionTaskModel(const std::string& id) const;
};

}  // namespace Missions
