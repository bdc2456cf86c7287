#include "farm/FarmLandUIScreen.h"

#include "economy/PersistentTimerHandler.h"
#include "engine/Texts.h"
#include "farm/FarmHubLogicController.h"
#include "farm/FarmLandLogicController.h"
#include "farm/FarmWarehouseLogicController.h"
#include "farm/FarmerMarketLogicController.h"
#include "ui/UIHandler.h"
#include "widgets/SmallWidgets.h"

// Why the farm hub's order brings no soil. Empty when it does, or when there is no order: then soil comes with the
// next.
static std::optional<HubDescription::Obstacle> TroubleAtComposter() {
  const Ref<OrderHub> hub = FarmHubLogicController::Instance()->orders;
  return hub->Is(OrderStatus::OrderInProgress) ? hub->rules.obstacle() : std::nullopt;
}

// While the warehouse is full, ripe crops stay on the fields.
static bool IsWarehouseFull() {
  return FarmWarehouseLogicController::Instance()->currentFarmWarehousedata.IsStorageFull();
}

static bool LacksSoil() { return FarmLandLogicController::Instance()->HasBarePatches(); }

void FarmLandUIScreen::Fill() {
  CurrentFarmLandData& data = FarmLandLogicController::Instance()->currentFarmLandData;
  SetHeaderColor(Theme::Get("green"));
  ShowPicture("field_tomato");
  growth = rows->Create<InfoRow>("leaf");
  next = rows->Create<InfoRow>("people");
  next->leastLines = 2;
  AddShowMe(next, "Show what is next", [this] {
    HideScreen();
    if (!LacksSoil()) return FarmerMarketLogicController::Instance()->OpenOrders();
    const std::optional<HubDescription::Obstacle> trouble = TroubleAtComposter();
    trouble && trouble->lead ? trouble->lead() : FarmHubLogicController::Instance()->OpenOrders();
  });
  AddRow(data.capacity, "corn", {"farmland", "patches"});
  AddRow(data.growTime, "clock", {"farmland", "grow"});
  AddRow(data.earning, "earning", {"farmland", "earning"});
  AddNextStep("people", "farmers_market", FarmerMarketLogicController::Instance());
}

void FarmLandUIScreen::Refresh() {
  SetTitle(Tr("farmland", "title"));
  TellGrowth();
  ShowNextTime(*next, LacksSoil() || FarmerMarketLogicController::Instance()->orders->IsOpen());
  LacksSoil() ? TellOfSoil() : TellOfMarket();
}

// Says how many crops grow and when the next one is ripe or, if none grows, what the ripe ones wait for.
void FarmLandUIScreen::TellGrowth() {
  const Ref<FarmLandLogicController> fields = FarmLandLogicController::Instance();
  const std::vector<double> seconds = fields->SecondsToRipen();
  const bool grows = !seconds.empty(),
             isBare = LacksSoil() || !fields->GetCropHolder(CropHolderStage::WaitingToHarvest);
  growth->title->Set(grows || isBare ? Tr("farmland", "growing", seconds.size(),
                                          fields->currentFarmLandData.GetFinalCapacityOfManager())
                                     : Tr("farmland", "all_ripe"));
  growth->text->Set(grows    ? Tr("farmland", "next_ripe", TimerDetails::FormatTimer(std::ranges::min(seconds)))
                    : isBare ? ""
                             : Tr("farmland", IsWarehouseFull() ? "no_room" : "new_crops"));
}

void FarmLandUIScreen::TellOfSoil() {
  const bool isAll = FarmLandLogicController::Instance()->NeedsSoil();
  next->image->SetIcon("warning");
  next->title->Set(isAll ? Tr("farmers_market", "obstacle") : Tr("farmland", "bare"));
  next->text->Set(TroubleAtComposter() ? Tr("farmland", "no_compost") : Tr("farmers_market", "no_soil"));
}

void FarmLandUIScreen::TellOfMarket() {
  const OrderHub& market = *FarmerMarketLogicController::Instance()->orders;
  const bool isFull = IsWarehouseFull();
  next->image->SetIcon(isFull ? "warning" : "people");
  next->title->Set(Tr("farmers_market", "title"));
  if (market.Is(OrderStatus::OrderInProgress)) {
    next->text->Set(Tr("farmland", "market_order", market.order.GetTotalDelivered(), market.order.Client().GetTotal()));
  } else if (market.Is(OrderStatus::OrderWaitTimer)) {
    next->text->Set(isFull ? Tr("farmland", "clients_to_come")
                           : Tr("farmers_market", "waiting", std::lround(market.order.remainingTimerForNextOrder)));
  } else {
    next->text->Set(Tr("farmland", market.Is(OrderStatus::OrderToClim) ? "market_pay"
                                   : isFull                            ? "warehouse_full"
                                                                       : "no_market_order"));
  }
}

void FarmLandUIScreen::PointToHarvest() {
  if (!IsScreenVisible()) DisplayScreen();
  if (next->IsShown() && (LacksSoil() || IsWarehouseFull()))
    return UIHandler::Instance()->PlayHighlightAnim(next->object->FindBelow<Button>());
  const CurrentFarmLandData& data = FarmLandLogicController::Instance()->currentFarmLandData;
  PlayHighLight(data.capacity.IsAtMaximum() ? data.growTime : data.capacity);
}

Ref<TownBuilding> FarmLandUIScreen::Home() const { return FarmLandLogicController::Instance(); }
