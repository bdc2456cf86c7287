#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Enum.h"
#include "engine/Record.h"

// How the panel lets a whole family in.
ENUM(PopulationCostType, Free, Gems, RV)

// The families that ask to move in during one chapter, as designers set them, in the order in which they come:
// content/tuning/prestige_N_population_data.json. The numbers here are those of a new family.
struct PopulationBaseData {
  struct PopulationLevelData {
    std::string familyId;
    // They ask when so many tons of trash are gone.
    int m_targetedTrashCountToReachThisLevel = 0;
    // A family has three members, as in CitizenManager::family: more don't come.
    int m_citizensOnFree = 1, m_citizensOnRV_Inter = 3, m_citizensOnDiamond = 3;
    // Of each member, in a minute.
    float m_earningPerCitizens = 20;
    int m_gemsCostToAcceptFamily = 50;
    PopulationCostType m_costType = PopulationCostType::Free;
    FIELDS(familyId, m_targetedTrashCountToReachThisLevel, m_citizensOnFree, m_citizensOnRV_Inter, m_citizensOnDiamond,
           m_earningPerCitizens, m_gemsCostToAcceptFamily, m_costType)

    // Of the whole family.
    IdleCurrency GetTotalEarning_RV() const { return int(m_earningPerCitizens * float(m_citizensOnRV_Inter)); }
  };
  std::vector<PopulationLevelData> populationData;
  // Applies a remote value such as "prestige_1_population", which changes single families.
  void ApplyRemoteConfig(const std::string& key);
  FIELDS(populationData)
};
using Family = PopulationBaseData::PopulationLevelData;
