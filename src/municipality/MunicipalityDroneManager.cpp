#include "municipality/MunicipalityDroneManager.h"

#include "economy/DataStructure.h"
#include "map/TownMap.h"
#include "municipality/MunicipalityManager.h"
#include "municipality/TrashPatches.h"
#include "ui/SoundController.h"

static MunicipalityType TypeOf(DroneHandler::Kind kind) {
  return kind == DroneHandler::Kind::Drone ? MunicipalityType::Drone : MunicipalityType::Heli;
}

float MunicipalityAircraft::airCraftMoveSpeed() const {
  return MunicipalityManager::Instance()->GetData(TypeOf(kind)).speed.Amount();
}
float MunicipalityAircraft::airCarftTrashLoadTime() const { return MunicipalityManager::Instance()->CleaningTime(); }

static std::vector<AirCraftTarget> GetTrashPatches(const DroneHandler& aircraft) {
  std::vector<AirCraftTarget> targets;
  for (int free = int(aircraft.Room()); free > 0; --free) {
    const Ref<TrashPatch> patch = MunicipalityManager::Instance()->dronePatches->GetTrashPatch();
    if (!patch) break;
    targets.push_back({patch->Position() + Vec3{0, 1, 0}, [patch](float seconds) {
                         patch->Clean(seconds);
                         DataStructure::Instance()->UpdateTotalTrashCollected(1);
                       }});
  }
  return targets;
}

void MunicipalityDroneManager::OnCreate() {
  static constexpr const char* site = "municipality landing field";
  const TownMap::Ground& ground = TownMap::Instance()->Site(site);
  const Vec3 dump = ground.places.at("aircraft dump")[0];
  const Ref<Model> skip = Create<Model>("skip");
  skip->SetPosition(dump);
  skip->object->SetLocalScale(TownMap::houseScale);
  skip->object->SetLocalTurn({0, TownMap::Instance()->roads.turn, 0});
  field =
      Create<LandingField>(LandingField::Rules{.site = site,
                                               .dump = dump,
                                               .hover = ground.places.at("aircraft hover"),
                                               .gap = 4,
                                               .findWork = GetTrashPatches,
                                               .onDumped =
                                                   [](DroneHandler::Kind kind, const Ref<Component>& where) {
                                                     MunicipalityManager::Instance()->GiveEarning(where, TypeOf(kind));
                                                   },
                                               .scope = "municipality"});
}

void MunicipalityDroneManager::Init() {
  const Ref<MunicipalityManager> municipality = MunicipalityManager::Instance();
  UpgradeLine &drones = municipality->GetData(MunicipalityType::Drone).hire,
              &helicopters = municipality->GetData(MunicipalityType::Heli).hire;
  SpawnDrone(drones.Level());
  SpawnHelicopter(helicopters.Level());
  drones.onLevelUp.Add(this, [this] {
    SpawnDrone(1);
    SoundController::PlaySound(SoundController::drone);
  });
  helicopters.onLevelUp.Add(this, [this] {
    SpawnHelicopter(1);
    SoundController::PlaySound(SoundController::helicopter);
  });
  field->Init();
}
