#include "newtown/NewTownHubOrderDetails.h"

#include "core/GameChapter.h"
#include "materials/WareHouseLogicController.h"
#include "newtown/NewTownBuildingManager.h"
#include "ui/UI_Assets_Resources.h"

static const Ref<OrderHub>& Orders() { return WareHouseLogicController::Instance()->orders; }

void NewTownHubOrderDetails::OnCreate() {
  SetSize({400, 200});
  alert = Create<Button>("panel", 44);
  alert->object->name = "Materials hub orders";
  alert->Thick(7).Shadow(14).At({0.5f, 0}, {}, {130, 130});
  alert->onClick.Add(this, [] { WareHouseLogicController::Instance()->OpenOrders(); });
  alertText = alert->Create<Text>("", 76);
  alertText->Align(0.5f).Fill(10, 4, 10, 12);
  townHubOrderCountObj = Create<Surface>(Theme::Get("panel"), 26);
  townHubOrderCountObj->Shadow(10);
  counts = townHubOrderCountObj->Create<Text>("", 32);
  counts->Bold().Align(0.5f).Fill();
  Every(Clock::Real, 0, 0.3f, [this] { Refresh(); });
}

std::string NewTownHubOrderDetails::DescribeMaterials() const {
  const bool isLastChapter = GameChapter::IsLastChapter();
  if (!isLastChapter && !Orders()->Is(OrderStatus::OrderInProgress)) return "";
  std::string text;
  for (const WareHouseTruckTypeEnum material : BuildingMaterials()) {
    const size_t kind = size_t(material);
    const int stock = NewTownBuildingManager::Instance()->Stock(material);
    if (isLastChapter ? stock == 0 : Orders()->order.Client().orderTarget[kind] == 0) continue;
    text += fmt::format("{}<icon={}> {}", text.empty() ? "" : "  ", UI_Assets_Resources::GetMaterialSprite(material),
                        isLastChapter ? std::to_string(stock)
                                      : fmt::format("{}/{}", Orders()->order.delivered[kind],
                                                    Orders()->order.Client().orderTarget[kind]));
  }
  return text;
}

void NewTownHubOrderDetails::Refresh() {
  const bool isWaiting = Orders()->Is(OrderStatus::OrderToAccept);
  alert->SetShown(isWaiting || Orders()->Is(OrderStatus::OrderToClim));
  alertText->Set(isWaiting ? "<icon=people>" : "<icon=cash>");
  counts->Set(DescribeMaterials());
  townHubOrderCountObj->SetShown(!counts->Get().empty());
  townHubOrderCountObj->At({0.5f, 1}, {}, {counts->Wanted().x + 40, 56});
}
