#include "materials/WorkshopLogicController.h"

#include "engine/Engine.h"
#include "engine/Log.h"

void RawMaterialOrder::AddQuantity(int amount) {
  CollectedQuantity = std::min(CollectedQuantity + std::max(0, amount), RequiredQuantity);
}

WorkshopOrder::WorkshopOrder() {
  static constexpr std::pair<int, int> materialRanges[] = {{10, 15}, {10, 20}, {10, 30}, {20, 30}};
  for (size_t type = 0; type < std::size(materialRanges); ++type) {
    const auto& [least, most] = materialRanges[type];
    MaterialOrders.push_back({RawMaterialType(type), Engine::Get().random.Int(least, most + 1)});
  }
}

void WorkshopOrder::AddMaterial(RawMaterialType type, int amount) {
  const auto line = std::ranges::find(MaterialOrders, type, &RawMaterialOrder::MaterialType);
  if (line != MaterialOrders.end()) line->AddQuantity(amount);
}

bool WorkshopOrder::IsCompleted() const { return std::ranges::all_of(MaterialOrders, &RawMaterialOrder::IsCollected); }

void WorkshopLogicController::CreateNewOrder() {
  currentOrder = {};
  LogInfo("New Workshop Order Started");
}

void WorkshopLogicController::CollectMaterial(RawMaterialType type, int quantity) {
  currentOrder.AddMaterial(type, quantity);
  LogInfo("{}x {} collected", quantity, EnumName(type));
  if (!currentOrder.IsCompleted()) return;
  LogInfo("Workshop Order Completed!");
  OnOrderCompleted.Raise();
}
