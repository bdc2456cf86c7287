/*
 * Resets the switches to their defaults on each load and then reads the remote values over them,
 * so a missing key leaves the defaults in force.
 */
#include "services/GeneralConfigManager.h"

#include "engine/Log.h"
#include "engine/PerGame.h"
#include "platform/RemoteValues.h"

static constexpr const char* key = "general_values";
static PerGame<GeneralConfigManager::Configuration> config;

void GeneralConfigManager::Load() {
  config = Configuration();
  if (!RemoteValues::Has(key)) return LogInfo("Remote config missing key: {}", key);
  RemoteValues::Read(config.Get(), key);
}

const GeneralConfigManager::Configuration& GeneralConfigManager::GetConfig() { return config; }
