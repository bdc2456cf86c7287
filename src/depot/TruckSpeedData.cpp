#include "depot/TruckSpeedData.h"

#include "economy/Tuning.h"
#include "engine/Misspelt.h"
#include "save/ScopeExtensions.h"

namespace {
struct SpeedTuning {
  float truck_baseSpeed = 0, maxSpeed = 0;
  int TotalMaxLevel = 1;
  BaseUpgradeCost truck_baseUpgradeCost;
  void Check() const {
    if (truck_baseSpeed <= 0 || TotalMaxLevel <= 0) throw WrongValue("trucks must drive, and have a level of speed");
  }
  FIELDS(truck_baseSpeed, maxSpeed, TotalMaxLevel, truck_baseUpgradeCost)
};
}  // namespace

static constexpr const char* extraSpeedKey = "TruckExtraSpeed";

// Nothing raises the level: it is 1 at every start. What grows during play is the extra speed.
void TruckSpeedData::Init() {
  SpeedTuning tuning;
  LoadAllOf(tuning, "tuning/truck_speed");
  line.SetLevel(1);
  line.SetUp({}, {.value =
                      [tuning](int level) {
                        return tuning.truck_baseSpeed +
                               (tuning.maxSpeed - tuning.truck_baseSpeed) / float(tuning.TotalMaxLevel) * float(level);
                      },
                  .price = tuning.truck_baseUpgradeCost,
                  .cap = tuning.TotalMaxLevel,
                  .pattern = "0.0##"});
  line.SetExtra(PersistentExtension::GetPersistentValue<float>(extraSpeedKey, 0));
}

void TruckSpeedData::AddExtraSpeed(float speed) {
  line.SetExtra(line.Extra() + speed);
  PersistentExtension::SetPersistentValue(extraSpeedKey, float(line.Extra()));
}
