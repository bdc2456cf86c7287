#include "services/CommonDataModelForRemoteConfig.h"

#include "save/ScopeExtensions.h"

static constexpr const char* key = "rc_setup_data_v1";

CommonDataModelForRemoteConfig::CommonDataModelForRemoteConfig() : data(GlobalExtension::GetGlobalObject<Data>(key)) {}

void CommonDataModelForRemoteConfig::SaveData() const { GlobalExtension::SetGlobalObject(key, data); }
