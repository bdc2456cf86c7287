#include "town/DumpYard.h"

#include "core/App.h"
#include "core/GameManager.h"
#include "engine/Format.h"
#include "missions/MissionEventHandler.h"
#include "save/ScopeExtensions.h"
#include "town/Data_DumpYard.h"
#include "town/TownMap.h"
#include "tutorials/FTUE_Handler.h"

static constexpr const char* stockKey = "TotalDumpCollected";

void DumpYard::OnCreate() {
  const TownMap::Place& site = TownMap::Instance()->Site("dumpyard");
  object->SetLocalPosition(TownMap::From(site, {4, 0, -10}));
  object->SetLocalTurn({0, site.turn, 0});
  heap = Add<Model>("dumpheap");
  sign = Ui::Root(Layer::Pins).Create<Pin>(this, Vec3{0, 15, 0}, 150);
  sign->SetSize({190, 62});
  sign->Create<Surface>(Theme::Get("panel"), 28)->Shadow(14).Fill();
  collectionText = sign->Create<Text>("", 34);
  collectionText->Bold().Align(0.5f).Fill(12, 0, 12, 0);
  App::KeepSaved(this, [this] { SaveData(); });
}

void DumpYard::PreInit() {
  totalDumpCollected = std::max(0.0f, DumpYardExtension::GetDumpYardValue<float>(stockKey, 0));
  DumpYardExtension::SetDumpYardValue("IsDumpYardUnlock", 1.0f);
  previousDumpCollected = totalDumpCollected;
  isInitDone = true;
}

void DumpYard::Init() { Refresh(); }

void DumpYard::IncreaseDumpYardTon(float tons) {
  totalTownTruckStartedForDumpYard = std::max(0.0f, totalTownTruckStartedForDumpYard - tons);
  totalDumpCollected += tons;
  MissionEventHandler::Instance()->TriggerOnDumpTrashInDumpYard(tons);
  const Ref<Data_DumpYard> data = Data_DumpYard::Instance();
  if (!data->isDumpYardUnlimited) totalDumpCollected = std::min(totalDumpCollected, data->currentDumpyardData.GetFinalCapacityOfManager());
  Refresh();
}

void DumpYard::DecreaseDumpYardTon(float tons) {
  totalIncineratorTruckStartedForDumpYard = std::max(0, totalIncineratorTruckStartedForDumpYard - 1);
  TakeTons(tons);
}

void DumpYard::TakeTons(float tons) {
  totalDumpCollected = std::max(0.0f, totalDumpCollected - tons);
  Refresh();
}

void DumpYard::Refresh() {
  const Ref<Data_DumpYard> data = Data_DumpYard::Instance();
  const bool isEndless = data->isDumpYardUnlimited && FTUE_Handler::Instance()->fTUE_NewDataToSave.isIncineratorUnlockCompleted;
  const std::string capacity = isEndless ? "∞" : Format(data->currentDumpyardData.GetFinalCapacityOfManager(), "0.0");
  collectionText->Set(Format(totalDumpCollected, "0.0") + " / " + capacity + " t");
}

// The heap grows and sinks by a ton a second until it shows the truth.
void DumpYard::OnFrame() {
  const float shown = MoveTowards(previousDumpCollected, totalDumpCollected, Time::Frame());
  if (shown == previousDumpCollected && heap->object->LocalScale().y != 1) return;
  previousDumpCollected = shown;
  const float size = std::min(1.6f, std::sqrt(shown / 22));
  heap->SetEnabled(shown > 0.05f);
  heap->object->SetLocalScale(Vec3{0.5f + 0.6f * size, 0.2f + size, 0.5f + 0.6f * size} * TownMap::houseScale);
}

void DumpYard::SaveData() {
  DumpYardExtension::SetDumpYardValue(stockKey, totalDumpCollected);
}
