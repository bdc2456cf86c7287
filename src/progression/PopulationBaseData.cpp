#include "progression/PopulationBaseData.h"

#include "engine/Log.h"
#include "platform/RemoteValues.h"

namespace {

struct RemoteFamily {
  Family family;
  void VisitFields(FieldVisitor& visitor) {
    visitor("Id", family.familyId);
    visitor("trashTargetValue", family.m_targetedTrashCountToReachThisLevel);
    visitor("gemsValue", family.m_gemsCostToAcceptFamily);
    visitor("earningValue", family.m_earningPerCitizens);
  }
};

struct RemoteFamilies {
  std::vector<RemoteFamily> data;
  FIELDS(data)
};

}  // namespace

void PopulationBaseData::ApplyRemoteConfig(const std::string& key) {
  RemoteFamilies remote;
  RemoteValues::Read(remote, key.substr(0, key.rfind("_data")));
  for (const auto& [changed] : remote.data) {
    const auto family = std::ranges::find(populationData, changed.familyId, &Family::familyId);
    if (family == populationData.end()) continue;
    if (changed.m_targetedTrashCountToReachThisLevel <= 0 || changed.m_gemsCostToAcceptFamily < 0 ||
        changed.m_earningPerCitizens < 0) {
      LogError("remote.json: {}: the family {} can't want nothing, or less", key, changed.familyId);
      continue;
    }
    family->m_targetedTrashCountToReachThisLevel = changed.m_targetedTrashCountToReachThisLevel;
    family->m_gemsCostToAcceptFamily = changed.m_gemsCostToAcceptFamily;
    family->m_earningPerCitizens = changed.m_earningPerCitizens;
  }
}
