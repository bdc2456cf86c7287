#pragma once

#include "engine/Event.h"

// Milestones: an id is fired once for the life of a game scene, its listeners hear of it once and are dropped. While
// modules start up, they add the ids of what their saved state says has happened.
struct OneTimeTriggerPointsManager {
  using Listener = std::function<void(const std::string& id)>;

  static void FireTrigger(const std::string& id);
  // Hears of the next firing only: ask Contains() first.
  static Subscription AddListener(const std::string& id, const Entity* owner, Listener listener);
  static void RemoveListener(const std::string& id, Subscription listener);
  static bool Contains(const std::string& id);
  // These change what counts as fired and tell nobody.
  static void AddTriggeredKey(const std::string& id);
  static void AddTriggeredKeys(const std::vector<std::string>& ids);
  static void RemoveTriggeredKey(const std::string& id);
  static void Reset();

  struct TriggerIDs {
    static constexpr const char* UNLOCKED_TRASH_HUB = "unlocked_trash_hub";
    static constexpr const char* UNLOCKED_INCINERATOR = "unlocked_incinerator";
    static constexpr const char* UNLOCKED_DUMPYARD = "unlocked_dumpyard";
    static constexpr const char* UNLOCKED_WATER_MUNICIPALITY = "unlocked_water_municipality";
    static constexpr const char* UNLOCKED_CLEANER_MUNICIPALITY = "unlocked_cleaner_municipality";
    static constexpr const char* MANUAL_UNLOCK_UI_POWER_PLANT = "manual_unlock_ui_power_plant";
    static constexpr const char* FORCED_UNLOCK_UI_POWER_PLANT = "forced_unlock_ui_power_plant";
    static constexpr const char* MANUAL_UNLOCK_UI_TRASH_HUB = "manual_unlock_ui_trash_hub";
    static constexpr const char* FORCED_UNLOCK_UI_TRASH_HUB = "forced_unlock_ui_trash_hub";
    static constexpr const char* MANUAL_UNLOCK_UI_MUNICIPALITY = "manual_unlock_ui_municipality";
    static constexpr const char* FORCED_UNLOCK_UI_MUNICIPALITY = "forced_unlock_ui_municipality";
    static constexpr const char* MANUAL_UNLOCK_UI_SEPARATION = "manual_unlock_ui_separation";
    static constexpr const char* FORCED_UNLOCK_UI_SEPARATION = "forced_unlock_ui_separation";
    static constexpr const char* MANUAL_UNLOCK_UI_RECYCLING = "manual_unlock_ui_recycling";
    static constexpr const char* FORCED_UNLOCK_UI_RECYCLING = "forced_unlock_ui_recycling";
    static constexpr const char* MANUAL_UNLOCK_UI_WATER_MUNICIPALITY = "manual_unlock_ui_water_municipality";
    static constexpr const char* FORCED_UNLOCK_UI_WATER_MUNICIPALITY = "forced_unlock_ui_water_municipality";
    static constexpr const char* MANUAL_UNLOCK_UI_COMPOSTER = "manual_unlock_ui_composter";
    static constexpr const char* FORCED_UNLOCK_UI_COMPOSTER = "forced_unlock_ui_composter";
    static constexpr const char* MANUAL_UNLOCK_UI_FARMLAND = "manual_unlock_ui_farmland";
    static constexpr const char* FORCED_UNLOCK_UI_FARMLAND = "forced_unlock_ui_farmland";
    static constexpr const char* p1_default_camera_range = "default_camera_range";
    static constexpr const char* p1_first_five_house_camera_range = "first_five_house_camera_range";
    static constexpr const char* p1_incinerator_camera_range = "incinerator_camera_range";
    static constexpr const char* p1_power_plant_camera_range = "power_plant_camera_range";

    static std::string GetMissionChestId(int packIndex) { return fmt::format("mission_chest_claimed_{}", packIndex); }
    static std::string GetPrestigeId(int prestigeLevel) { return fmt::format("prestige_level_{}", prestigeLevel); }
  };

  struct Extensions {
    static bool IsTriggerExecuted(const std::vector<std::string>& ids);
    static void AddIfNotContains(const std::string& id);
    static void RemoveIfContains(const std::string& id);
    static void UpdateKey(const std::string& id, bool state);
  };

  // Waits until a whole group of ids has fired.
  class MultiTriggerListener {
   public:
    MultiTriggerListener(const Entity* owner, std::vector<std::string> ids, std::function<void()> callback);
    ~MultiTriggerListener() { StopListen(); }
    MultiTriggerListener(const MultiTriggerListener&) = delete;
    void StartListen();
    void StopListen();

   private:
    void TriggerExecuted();

    EntityId owner;
    std::vector<std::string> ids;
    std::function<void()> callback;
    std::vector<std::pair<std::string, Subscription>> subscriptions;
  };
};
