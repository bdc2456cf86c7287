#include "materials/ConversionFactoriesUIScreen.h"

#include "engine/Texts.h"
#include "materials/ConversionFactoryLogicController.h"
#include "materials/WareHouseLogicController.h"
#include "widgets/SmallWidgets.h"

static const auto& Works() { return ConversionFactoryLogicController::Instance()->works; }

void ConversionFactoriesUIScreen::OnCreate() {
  BuildingPanel::OnCreate();
  for (const auto& works : Works()) {
    UpgradeLine& speed = *works->Lines()[0];
    speed.onLevelUp.Add(this, [this, &speed] { TurnTo(speed); });
  }
}

void ConversionFactoriesUIScreen::OpenAt(const Ref<ConversionProcessingLogicController>& works) {
  home = works;
  DisplayScreen();
}

void ConversionFactoriesUIScreen::TurnTo(const UpgradeLine& line) {
  for (const auto& works : Works()) {
    if (works->Lines()[0] != &line || home == works) continue;
    home = works;
    if (IsScreenVisible()) home->FocusOnThisArea();
  }
}

void ConversionFactoriesUIScreen::Fill() {
  SetHeaderColor(Theme::Get("orange"));
  ShowPicture("factory");
  // The panel may reach so high that the rows of five works fit in, with one line above them.
  panel->topRoom = 490;
  news = rows->Create<InfoRow>("crane");
  for (const auto& works : Works()) {
    const std::string material = works->Name();
    AddRow(*works->Lines()[0], material, {"new_town", material + "_speed"});
  }
}

void ConversionFactoriesUIScreen::Refresh() {
  SetTitle(Tr("new_town", "works"));
  const std::string queues = NamesOfQueues(), order = CountOrder();
  const bool isDone = WareHouseLogicController::Instance()->orders->Is(OrderStatus::OrderToClim);
  // Only one line fits in above five works: the news gives way to what the works need.
  ShowNextTime(*news, !need->IsShown() && !(queues + order).empty());
  news->image->SetIcon(queues.empty() ? "crane" : "truck");
  news->title->Set(!queues.empty()  ? Tr("new_town", "queue")
                   : !order.empty() ? Tr("new_town", "order")
                                    : Tr("new_town_hub", isDone ? "ordercomplete_title_capital" : "no_order"));
  news->text->Set(queues.empty() ? order : queues);
}

std::string ConversionFactoriesUIScreen::CountOrder() {
  const OrderHub& orders = *WareHouseLogicController::Instance()->orders;
  if (!orders.Is(OrderStatus::OrderInProgress)) return {};
  std::string counts;
  for (const auto& works : Works()) {
    const size_t kind = size_t(works->processingFactoryType);
    const int ordered = orders.order.Client().orderTarget[kind];
    if (ordered > 0) counts += fmt::format("<icon={}> {}/{}   ", works->Name(), orders.order.delivered[kind], ordered);
  }
  return counts;
}

std::string ConversionFactoriesUIScreen::NamesOfQueues() {
  std::string names;
  for (const auto& works : Works()) {
    if (works->HasQueue()) names += fmt::format("<size=150%><icon={}></size> ", works->Name());
  }
  return names;
}

Ref<TownBuilding> ConversionFactoriesUIScreen::Home() const { return home ? home : Works()[0]; }
