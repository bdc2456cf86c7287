#include "farm/FarmLandUIScreen.h"

#include "economy/PersistentTimerHandler.h"
#include "engine/Texts.h"
#include "farm/FarmHubLogicController.h"
#include "farm/FarmLandLogicController.h"
#include "farm/FarmWarehouseLogicController.h"
#include "farm/FarmerMarketLogicController.h"
#include "ui/UIHandler.h"
#include "widgets/SmallWidgets.h"

// Otherwise soil comes with the farm hub's next order.
static std::optional<HubDescription::Obstacle> TroubleAtComposter() {
  const Ref<OrderHub> hub = FarmHubLogicController::Instance()->orders;
  return hub->Is(OrderStatus::OrderInProgress) ? hub->rules.obstacle() : std::nullopt;
}

// Then ripe crops stay on the fields.
static bool IsWarehouseFull() {
  return FarmWarehouseLogicController::Instance()->currentFarmWarehousedata.IsStorageFull();
}

void FarmLandUIScreen::Fill() {
  CurrentFarmLandData& data = FarmLandLogicController::Instance()->currentFarmLandData;
  SetHeaderColor(Theme::Get("green"));
  ShowPicture("field_tomato");
  growth = rows->Create<InfoRow>("leaf");
  soil = rows->Create<InfoRow>("warning", Tr("farmers_market", "obstacle"));
  AddShowMe(soil, "help", [this] {
    HideScreen();
    const std::optional<HubDescription::Obstacle> found = TroubleAtComposter();
    found && found->lead ? found->lead() : FarmHubLogicController::Instance()->OpenOrders();
  });
  marketOrder = rows->Create<InfoRow>("people", Tr("farmers_market", "title"));
  AddShowMe(marketOrder, "market", [this] {
    HideScreen();
    FarmerMarketLogicController::Instance()->OpenOrders();
  });
  AddRow(data.capacity, "corn", {"farmland", "patches"});
  AddRow(data.growTime, "clock", {"farmland", "grow"});
  AddRow(data.earning, "earning", {"farmland", "earning"});
  AddNextStep("people", "farmers_market", FarmerMarketLogicController::Instance());
}

void FarmLandUIScreen::Refresh() {
  SetTitle(Tr("farmland", "title"));
  const Ref<OrderHub> market = FarmerMarketLogicController::Instance()->orders;
  const bool isRunning = market->Is(OrderStatus::OrderInProgress) || market->Is(OrderStatus::OrderToClim);
  const Ref<FarmLandLogicController> fields = FarmLandLogicController::Instance();
  soil->SetShown(fields->HasBarePatches());
  soil->title->Set(fields->NeedsSoil() ? Tr("farmers_market", "obstacle") : Tr("farmland", "bare"));
  soil->text->Set(TroubleAtComposter() ? Tr("farmland", "no_compost") : Tr("farmers_market", "no_soil"));
  TellGrowth();
  const bool isJammed = IsWarehouseFull() && market->Is(OrderStatus::OrderWaitTimer);
  marketOrder->SetShown((isRunning || isJammed || market->Is(OrderStatus::OrderToAccept)) && !soil->IsShown());
  const char* const clients = market->Is(OrderStatus::OrderToClim) ? "market_pay"
                              : isJammed                           ? "clients_to_come"
                              : IsWarehouseFull()                  ? "warehouse_full"
                                                                   : "no_market_order";
  marketOrder->image->SetIcon(IsWarehouseFull() ? "warning" : "people");
  marketOrder->text->Set(
      market->Is(OrderStatus::OrderInProgress)
          ? Tr("farmland", "market_order", market->order.GetTotalDelivered(), market->order.Client().GetTotal())
          : Tr("farmland", clients));
}

// Nobody should wait before ripe beds for what he was asked to grow.
void FarmLandUIScreen::TellGrowth() {
  const Ref<FarmLandLogicController> fields = FarmLandLogicController::Instance();
  const std::vector<double> seconds = fields->SecondsToRipen();
  const bool grows = !seconds.empty();
  growth->SetShown(grows || !soil->IsShown());
  growth->title->Set(
      grows ? Tr("farmland", "growing", seconds.size(), fields->currentFarmLandData.GetFinalCapacityOfManager())
            : Tr("farmland", "all_ripe"));
  growth->text->Set(grows ? Tr("farmland", "next_ripe", TimerDetails::FormatTimer(std::ranges::min(seconds)))
                          : Tr("farmland", IsWarehouseFull() ? "no_room" : "new_crops"));
}

void FarmLandUIScreen::PointToHarvest() {
  if (!IsScreenVisible()) DisplayScreen();
  const Ref<InfoRow> trouble = soil->IsShown() ? soil : IsWarehouseFull() ? marketOrder : nullptr;
  if (trouble && trouble->IsShown()) {
    return UIHandler::Instance()->PlayHighlightAnim(trouble->object->FindBelow<Button>());
  }
  const CurrentFarmLandData& data = FarmLandLogicController::Instance()->currentFarmLandData;
  PlayHighLight(data.capacity.IsAtMaximum() ? data.growTime : data.capacity);
}

Ref<TownBuilding> FarmLandUIScreen::Home() const { return FarmLandLogicController::Instance(); }
