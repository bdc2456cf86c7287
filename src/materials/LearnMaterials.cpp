#include "materials/LearnMaterials.h"

#include "hubs/LearnOrders.h"
#include "materials/WareHouseLogicController.h"
#include "materials/WareHouseUIScreen.h"
#include "progression/PrestigeHandler.h"
#include "tutorials/FTUE_Handler.h"
#include "tutorials/TutorialEntries.h"
#include "ui/UIHandler.h"

using E = TutorialEntries;
using Expression = TypeOfExpression;

std::vector<FTUE_Data> LearnMaterials(std::function<void()> closeOrders) {
  const Ref<WareHouseLogicController> warehouse = WareHouseLogicController::Instance();
  const auto site = [] {
    const Ref<Object> assets = PrestigeHandler::Instance()->wareHouse_Construction_Assets;
    return assets ? assets->Find<Component>() : Ref<Component>();
  };
  const auto lookThere = [warehouse] { warehouse->FocusOnThisArea(); };
  const auto openPanel = [] {
    if (!UIHandler::Instance()->IsAnyBottomPanelOpen()) UIHandler::Open<WareHouseUIScreen>();
  };
  const auto isSent = [warehouse] {
    return !warehouse->IsNeedToDispatchToCompleteTarget(WareHouseTruckTypeEnum::Brick);
  };
  std::vector<FTUE_Data> entries{{.localizedString = "warehouse_unlock",
                                  .typeOfExpression = Expression::Excited,
                                  .prepare = lookThere,
                                  .delayTime = 1.5f,
                                  .light = site,
                                  .onTap = [] { FTUE_Handler::Instance()->OpenWarehouse(); },
                                  .isOver = [site] { return !site(); }}};
  for (FTUE_Data& entry : LearnOrders(warehouse->orders, "warehouse", {2, 0, 0}, std::move(closeOrders)))
    entries.push_back(std::move(entry));
  entries.push_back({.localizedString = "warehouse_open",
                     .typeOfExpression = Expression::Happy,
                     .prepare = lookThere,
                     .light = [warehouse] { return Ref<Component>(warehouse->worldButton); },
                     .isOver = isSent});
  entries.push_back(E::Buy(
      "warehouse_hire", [warehouse]() -> UpgradeLine& { return warehouse->wareHouseModel.truckHire; }, 1, openPanel));
  entries.push_back({.localizedString = "warehouse_send",
                     .typeOfExpression = Expression::Excited,
                     .prepare = openPanel,
                     .delayTime = 0.5f,
                     .light = [] { return E::FindNamed("Send Brick"); },
                     .isOver = isSent});
  entries.push_back(E::Say("warehouse_end", Expression::Happy, [lookThere] {
    UIHandler::Instance()->CloseAllPanel();
    lookThere();
  }));
  return entries;
}
