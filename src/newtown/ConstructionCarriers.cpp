#include "newtown/ConstructionCarriers.h"

#include "core/ScriptableObjectProvider.h"
#include "map/TownMap.h"
#include "materials/MaterialsData.h"
#include "newtown/NewTownBuildingManager.h"
#include "traffic/Flight.h"
#include "ui/UI_Assets_Resources.h"

using Material = WareHouseTruckTypeEnum;

static NewTownBuildingManager& Town() { return *NewTownBuildingManager::Instance(); }
static Vec3 Pile(Material material) {
  return TownMap::Instance()->PlaceAt(NewTownBuildingManager::hubSite, "goods", int(material));
}

static float UnitsWaiting() {
  int units = 0;
  for (const Material material : BuildingMaterials()) units += Town().Stock(material);
  return float(units);
}

// --- The forklift

BuildForkLiftController::BuildForkLiftController() : Forklift(NewTownBuildingManager::hubSite) {}

void BuildForkLiftController::OnCreate() {
  Forklift::OnCreate();
  Start(Work());
}

float BuildForkLiftController::Pace() const { return 16 + std::min(24.0f, 0.8f * UnitsWaiting()); }

Routine BuildForkLiftController::Work() {
  const std::vector<Vec3>& way = TownMap::Instance()->Way("construction forklift");
  const Vec3 yard = way[0], street = way[1], along = (way[2] - street).Normalized();
  for (;;) {
    std::optional<Material> next;
    co_await Until([&] { return (next = Town().GetNextTrip()).has_value(); });
    const Vec3 pile = Pile(*next), before = yard + aside * Dot(pile - yard, aside);
    std::vector<Vec3> points{yard, before, pile + front * 6};
    co_await Drive(points);
    ShowLoad(*next, true);
    co_await GameSeconds(1);
    Town().PickUp(*next);
    points = {before, before + aside * 5};
    co_await Drive(points, true);
    const Vec3 drop = Town().currentBuilding->DropPlace() + front * 3,
               turn = street + along * Dot(drop - street, along);
    points = {yard, home, street, turn, drop};
    co_await Drive(points);
    ShowLoad(Material::None);
    Town().OrderRecivedAtBuilding(*next);
    co_await GameSeconds(1);
    points = {turn, turn + along * 5};
    co_await Drive(points, true);
    points = {street, home};
    co_await Drive(points);
  }
}

// --- The drones

// How high a drone hovers over a load, in metres.
static constexpr float liftHeight = 12;

const CarrierDroneTuning& CarrierDroneTuning::Get() {
  return ScriptableObjectProvider::Get<CarrierDroneTuning>("carrier_drones");
}

void CarrierDrone::OnCreate() {
  object->SetLocalScale(2);
  flight = Add<Flight>("drone_construction", false, Altitude());
}

Routine CarrierDrone::FlyTo(Vec3 place, float height) {
  const float pace = Pace(), climb = pace * 2 / 3;
  flight->SetFlying(true);
  const float level = Altitude() - 3.0f * float(number);
  const Vec3 over{place.x, level, place.z}, there{place.x, height, place.z};
  for (const auto& [next, speed] :
       {std::pair{Vec3{Position().x, level, Position().z}, climb}, std::pair{over, pace}, std::pair{there, climb}}) {
    const Tween leg = Move(this, next, 0.5f + (next - Position()).Length() / speed).Ease(Ease::InOutSine);
    co_await leg;
  }
}

Vec3 CarrierDrone::CornerOf(Vec3 place) const {
  constexpr float aside = 3.2f;
  return place + Vec3{(number + 1) / 2 % 2 ? aside : -aside, 0, number / 2 % 2 ? aside : -aside};
}

Routine CarrierDrone::LowerClaw(float metres) {
  const Tween lowering = flight->LowerClaw(metres, 1);
  co_await lowering;
}

void CarrierDrone::Show(const std::string& load) {
  const Ref<Model> body = Find<Model>();
  for (const char* part : {"built_brick", "built_wood", "built_glass", "built_steel", "built_cement", "panel"})
    body->Part(part).SetShown(part == load);
  flight->ShowLoad(1, 0.3f, false);
  body->Part("load").SetShown(!load.empty());
}

void CarrierDrone::Rest() { flight->SetFlying(false); }

void NewTownDroneController::OnCreate() {
  CarrierDrone::OnCreate();
  Start(Work());
}

float NewTownDroneController::Pace() const {
  const float usual = CarrierDroneTuning::Get().construction;
  return usual + std::min(usual, 0.3f * UnitsWaiting());
}

Routine NewTownDroneController::Work() {
  constexpr float roof = 6.4f;
  const Vec3 home = TownMap::Instance()->PlaceAt(NewTownBuildingManager::hubSite, "construction drones", number);
  SetPosition(home + Vec3{0, roof, 0});
  // They don't all take off at once.
  co_await GameSeconds(3 * float(number));
  for (;;) {
    std::optional<Material> next;
    co_await Until([&] { return (next = Town().GetNextTrip()).has_value(); });
    for (; next; next = Town().GetNextTrip()) {
      co_await FlyTo(CornerOf(Pile(*next)), liftHeight);
      co_await LowerClaw(liftHeight - 3);
      Town().PickUp(*next);
      Show(std::string("built_") + UI_Assets_Resources::GetMaterialSprite(*next));
      co_await LowerClaw(2);
      if (Town().currentBuilding) co_await FlyTo(CornerOf(Town().currentBuilding->DropPlace()), liftHeight);
      co_await LowerClaw(liftHeight - 3);
      Show("");
      Town().OrderRecivedAtBuilding(*next);
      co_await LowerClaw(0);
    }
    co_await FlyTo(home, roof);
    Rest();
  }
}
