#pragma once

#include "core/Module.h"
#include "core/Singleton.h"
#include "engine/Enum.h"

ENUM(RawMaterialType, CrushedWaterBottle, CrushedSodaCan, BrokenBottle, CrushedBox)

// So much of one material is wanted.
struct RawMaterialOrder {
  RawMaterialType MaterialType;
  int RequiredQuantity = 0, CollectedQuantity = 0;
  bool IsCollected() const { return CollectedQuantity >= RequiredQuantity; }
  void AddQuantity(int amount);
};

// An order for all four materials.
struct WorkshopOrder {
  WorkshopOrder();
  void AddMaterial(RawMaterialType type, int amount);
  bool IsCompleted() const;
  std::vector<RawMaterialOrder> MaterialOrders;
};

// The workshop keeps one order for raw recyclables and tells when all of it is there. Nobody brings it any yet, so it
// has no house in town.
class WorkshopLogicController : public SingletonBaseController<WorkshopLogicController>, public IDataInitialize {
 public:
  void Init() override { CreateNewOrder(); }
  void CreateNewOrder();
  void CollectMaterial(RawMaterialType type, int quantity);
  Event<> OnOrderCompleted;
  WorkshopOrder currentOrder;
};
