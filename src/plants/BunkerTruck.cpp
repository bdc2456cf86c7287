#include "plants/BunkerTruck.h"

#include "map/TownMap.h"
#include "plants/Data_incinerator.h"

namespace {
// A point so many metres beside one of the places at the bunker, and so many before the building.
Vec3 AtBunker(int place, float aside, float before) {
  return TownMap::From(TownMap::Instance()->Site("incinerator"), {-19.6f + 6.1f * float(place) + aside, 0, before});
}
constexpr float tipping = 18, driving = 30;
}  // namespace

int Bunker::FreePlace() const {
  const auto free = std::find(places.begin(), places.end(), Ref<BunkerTruck>());
  return free == places.end() ? -1 : int(free - places.begin());
}

BunkerTruck::BunkerTruck(std::string model)
    : FleetTruck(std::move(model), &Data_incinerator::Instance()->currentIncin_data.truckSpeed) {}

float BunkerTruck::GetIndividualTruckSpeed() const { return Data_incinerator::Instance()->truckSpeedInFTUE; }

Tween BunkerTruck::Manoeuvre(std::span<const Vec3> points, bool isBackwards) {
  const Spline way(points, 7);
  constexpr float pace = 12;
  return Animate(this, 0, way.Length(), way.Length() / pace, [this, way, isBackwards](float distance) {
    SetPosition(way.At(distance));
    object->LookAlong(way.DirectionAt(distance) * (isBackwards ? -1.0f : 1.0f));
  });
}

Tween BunkerTruck::Pass(int place) { return Manoeuvre(std::array{Position(), AtBunker(place, 8, driving)}, false); }

Tween BunkerTruck::BackInto(int place) {
  return Manoeuvre(std::array{Position(), AtBunker(place, 0, driving), AtBunker(place, 0, tipping)}, true);
}

Tween BunkerTruck::Leave(int place) {
  return Manoeuvre(std::array{Position(), AtBunker(place, 0, driving), listOfPath.back().At(0)}, false);
}

Routine BunkerTruck::Unload() {
  const Ref<Data_incinerator> data = Data_incinerator::Instance();
  Bunker& bunker = data->bunker;
  int place = 0;
  co_await Until([&] { return !bunker.manoeuvring && (place = bunker.FreePlace()) >= 0; });
  bunker.manoeuvring = bunker.places[size_t(place)] = this;
  const Tween pass = Pass(place);
  co_await pass;
  const Tween back = BackInto(place);
  co_await back;
  bunker.manoeuvring = {};
  const float seconds = data->GetTruckUnloadingTime();
  data->SetBurning(true);
  TurnBed(0, -42, 0.5f);
  FillBed(1, 0.1f, seconds).Ease(Ease::Linear);
  co_await GameSeconds(seconds);
  data->SetBurning(false);
  ShowLoad(false);
  TurnBed(-42, 0, 0.5f);
  data->UpdateIncomeToCollect(capacityToPick);
  OnBurnt();
  co_await Until([&] { return !bunker.manoeuvring; });
  bunker.manoeuvring = this;
  const Tween leave = Leave(place);
  co_await leave;
  bunker.manoeuvring = bunker.places[size_t(place)] = {};
}
