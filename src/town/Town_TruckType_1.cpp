#include "town/Town_TruckType_1.h"

#include "economy/DataStructure.h"
#include "economy/GlobalMultiplier.h"
#include "hubs/Data_HUB.h"
#include "town/Controller_Housing.h"
#include "town/Data_DumpYard.h"
#include "town/DumpYard.h"
#include "town/IndiHousingData.h"
#include "town/Person.h"
#include "town/TownMap.h"
#include "town/TrashPileData.h"
#include "town/TruckSpeedBreaker.h"
#include "town/View_IndiHousing.h"
#include "ui/PopUpGenerator.h"

using Leg = TrashPilePathData;

Town_TruckType_1::Town_TruckType_1(TruckModel model, int index) : BaseTruck(fmt::format("truck{}", 1 + int(model))), truckModel(model) {
  truckIndex = index;
}

void Town_TruckType_1::OnCreate() {
  BaseTruck::OnCreate();
  Add<TruckSpeedBreakerForTownTruck>(this);
  Data().loadingSpeed.onLevelUp.Add(this, [this] { PlayParticleOnSpeedUpgrade(); });
}

TruckInfoScriptableObject& Town_TruckType_1::Data() const { return *NewTruckHandler::Instance()->GetData(truckModel); }

float Town_TruckType_1::GetTruckSpeed_ByUpgrade() const { return NewTruckHandler::Instance()->truckSpeedData.truck_currentSpeed(); }

// --- Beginning a trip

void Town_TruckType_1::StartTrip(int plotId, TruckType type, float tons) {
  const TrashPilePathData& ways = Controller_Housing::Instance()->townSplineProvider.GetPathData(plotId);
  listOfPath = ways.listOfPath;
  if (std::exchange(thisTruckInWait, false)) {
    listOfPath[Leg::ToPickUp] = ways.fromWaiting;
    NewTruckHandler::Instance()->truckInWaiting = false;
  }
  houseUniqueId = plotId;
  truckType = type;
  truckState = TruckState::TruckInstantiateToTown;
  truckSpeed = Data().tuning.movingSpeedValue;
  capacity = float(Data().tuning.capacity);
  capacityToPick = std::min(capacity, tons);
  isStartedFor_HUB = false;
  currentPath = 0;
  ShowLoad(false);
  SetOut(true);
  SetNextPathAndStart();
}

void Town_TruckType_1::SetTrashBinDataAndStart(Ref<IndiHousingData> house) {
  trashFiller = house;
  StartTrip(house->uniqueId, TruckType::Truck_TrashBin, house->currentTrash());
}

void Town_TruckType_1::GetPileDataAndStart(Ref<TrashPileScript> pile) {
  targetedTrashPile = pile;
  StartTrip(pile->uniqueId, TruckType::Truck_TrashPile, pile->GetRemaingTrash());
  pile->IncreaseTrcuckStarted(capacityToPick);
}

void Town_TruckType_1::GoAndWait() {
  thisTruckInWait = true;
  NewTruckHandler::Instance()->truckInWaiting = true;
  listOfPath = {Controller_Housing::Instance()->townSplineProvider.waitingPath()};
  truckSpeed = Data().tuning.movingSpeedValue;
  currentPath = 0;
  ShowLoad(false);
  SetOut(true);
  SetNextPathAndStart();
}

void Town_TruckType_1::DisableAndAddToQueue() {
  listOfPath.clear();
  houseUniqueId = -1;
  truckState = TruckState::None;
  SetOut(false);
  NewTruckHandler::Instance()->EnqueueHousingTruck(this);
}

// --- The trip

void Town_TruckType_1::OnReacheAtDestination() {
  switch (currentPath) {
    case Leg::Onward:
      truckState = TruckState::Loading;
      Start(truckType == TruckType::Truck_TrashBin ? LoadFromBin() : LoadFromPile());
      break;
    case Leg::ToGate:
      if (Data_HUB::CanTruckStartForHUB()) {
        truckState = TruckState::GoingToHUB;
        isStartedFor_HUB = true;
        currentPath = Leg::ToHub;
      }
      SetNextPathAndStart();
      break;
    case Leg::ToUnload: Start(WaitAtGate()); break;
    case Leg::Home:
      truckState = TruckState::Unloading;
      Start(Unload());
      break;
    case Leg::ToHub: OnReacheAtFinalDestination(); break;
    case Leg::HubHome: Start(UnloadAtHub()); break;
  }
}

void Town_TruckType_1::OnReacheAtFinalDestination() {
  if (thisTruckInWait) return;
  NewTruckHandler::Instance()->AddTruckEarning(truckModel);
  DisableAndAddToQueue();
}

void Town_TruckType_1::Pay(const Ref<Component>& where, IdleCurrency amount, GameCurrencyChangeId id) {
  const IdleCurrency pay = amount * GlobalMultiplier::Instance()->globalMultiplier();
  PopUpGenerator::Popup(where, pay);
  DataStructure::Instance()->UpdateGameCurrency(GameCurrencyChangeArgs::GetNewArgs(id, pay, CurrencyOperation::Add));
}

void Town_TruckType_1::ShowLoad(bool isLoaded) { body->Part("load").SetShown(isLoaded); }

// What follows only shows it: a game that ends now goes on with a loaded truck.
void Town_TruckType_1::TakeLoad(const Ref<IndiHousingData>& house) {
  truckState = TruckState::TownToDumpyard;
  currentPathForSave = currentPath;
  DataStructure::Instance()->UpdateTotalTrashCollected(capacityToPick);
  Pay(Controller_Housing::Instance()->GetHousingView(house->uniqueId)->arrowOnHome(), house->EarningPerTon() * capacityToPick,
      GameCurrencyChangeId::OldTown);
}

Routine Town_TruckType_1::LoadFromBin() {
  capacityToPick = std::min(capacity, trashFiller->currentTrash());
  trashFiller->OnPickUpTrashFromTrashBin(capacityToPick);
  TakeLoad(trashFiller);
  co_await GameSeconds(0.9f);
  ShowLoad(true);
  co_await GameSeconds(1.4f);
  SetNextPathAndStart();
}

// The driver walks to the pile and back with a bag. The better the model loads, the faster he is.
Routine Town_TruckType_1::LoadFromPile() {
  const float pace = Data().loadingSpeed.Amount();
  const Vec3 beside = object->World().Point({1.8f, 0, 0.4f});
  const Vec3 toPile = targetedTrashPile->Position() - beside;
  const Spline way(std::array{beside, beside + toPile * std::max(0.2f, 1 - 6 / std::max(1.0f, toPile.Length()))});
  const Ref<Person> driver = object->Parent()->Create<Person>(truckIndex * 5 + int(truckModel));
  driver->follower->Go(way, 3 / pace);
  co_await Until([&] { return !driver || driver->follower->IsAtEnd(); });
  co_await GameSeconds(0.05f);
  targetedTrashPile->DecreasePile(capacityToPick);
  TakeLoad(Controller_Housing::Instance()->GetHousingData(targetedTrashPile->uniqueId));
  driver->SetBag(true);
  driver->follower->Go(way.Reversed(), 3 / pace);
  co_await Until([&] { return !driver || driver->follower->IsAtEnd(); });
  ShowLoad(true);
  driver->Destroy();
  co_await GameSeconds(2.5f);
  SetNextPathAndStart();
}

Routine Town_TruckType_1::WaitAtGate() {
  const Ref<Data_DumpYard> yard = Data_DumpYard::Instance();
  yard->currentTruckTrashAtDumpyardGate = capacityToPick;
  DumpYard::Instance()->UpdateDumpYardgate();
  co_await NextFrame();
  co_await Until([&] { return yard->CanTruckDumpInDumpYard(capacityToPick); });
  yard->currentTruckTrashAtDumpyardGate = 0;
  DumpYard::Instance()->IncreaseTownTruck_StartedForDump(capacityToPick);
  SetNextPathAndStart();
}

Routine Town_TruckType_1::Unload() {
  const Ref<Data_DumpYard> yard = Data_DumpYard::Instance();
  yard->PlayCraneAnimation();
  ModelPart bed = body->Part("bed");
  Animate(this, 0, -38, 1, [bed](float degrees) mutable { bed.SetTurn({degrees, 0, 0}); });
  co_await GameSeconds(1.5f);
  DumpYard::Instance()->IncreaseDumpYardTon(capacityToPick);
  Pay(yard->Arrow(), yard->EarningPerTon() * capacityToPick, GameCurrencyChangeId::DumpYard);
  truckState = TruckState::DumpyardToToTruckInstantiate;
  currentPathForSave = currentPath;
  ShowLoad(false);
  Animate(this, -38, 0, 0.8f, [bed](float degrees) mutable { bed.SetTurn({degrees, 0, 0}); });
  co_await GameSeconds(0.8f);
  SetNextPathAndStart();
}

Routine Town_TruckType_1::UnloadAtHub() {
  co_await GameSeconds(0.85f);
  ShowLoad(false);
  Data_HUB::UpdateHubTrash(std::max(1, int(std::ceil(capacityToPick))));
  co_await GameSeconds(0.9f);
  SetNextPathAndStart();
}

// --- Saving

TruckDataForSave Town_TruckType_1::SaveTruckPositionData() const {
  return {thisTruckInWait ? -1 : houseUniqueId, currentPathForSave, ProgressForSave(), truckType, truckState, capacityToPick, truckModel, truckIndex};
}

bool Town_TruckType_1::Restore(const TruckDataForSave& saved) {
  const bool canGoOn = saved.truckState == TruckState::TruckInstantiateToTown || saved.truckState == TruckState::TownToDumpyard ||
                       saved.truckState == TruckState::DumpyardToToTruckInstantiate;
  if (!canGoOn || saved.houseId < 0 || saved.houseId >= TownMap::plotCount || saved.currentPathForTruck < 0 ||
      saved.currentPathForTruck > Leg::Home) {
    return false;
  }
  trashFiller = Controller_Housing::Instance()->GetHousingData(saved.houseId);
  targetedTrashPile = TrashPileData::Instance()->GetTrashPileData(saved.houseId);
  StartTrip(saved.houseId, saved.truckType, saved.capacityToPick);
  truckState = saved.truckState;
  currentPath = saved.currentPathForTruck;
  // What was promised to it before counts again.
  if (truckType == TruckType::Truck_TrashPile && currentPath == Leg::ToPickUp) targetedTrashPile->IncreaseTrcuckStarted(capacityToPick);
  if (currentPath == Leg::ToUnload) DumpYard::Instance()->IncreaseTownTruck_StartedForDump(capacityToPick);
  ShowLoad(truckState == TruckState::TownToDumpyard);
  SetNextPathAndStart();
  // Just before the end, so that it is reached again.
  follower->SetPart(std::clamp(float(saved.truckMoveProgress), 0.0f, 0.9999f));
  return true;
}
