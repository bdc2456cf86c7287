#include "town/TruckUIPanel.h"

#include "engine/Texts.h"
#include "town/NewTruckHandler.h"

void TruckUIPanel::Fill() {
  SetHeaderColor(Theme::Get("blue"));
  TruckInfoScriptableObject& data = *NewTruckHandler::Instance()->GetData(model);
  hire = AddRow(data.hire, "truck", Tr("truck_depo", "hire"));
  hire->onBought.Add(this, [this] { NewTruckHandler::Instance()->HireTruck(model, false); });
  loading = AddRow(data.loadingSpeed, "speed", Tr("truck_depo", "loading"));
  earning = AddRow(data.earning, "earning", Tr("truck_depo", "earning"));
}

void TruckUIPanel::Refresh() {
  hire->ShowModel(model == TruckModel::Drone ? "drone" : model == TruckModel::HeliCopter ? "helicopter" : fmt::format("truck{}", 1 + int(model)));
  const TruckInfoScriptableObject& data = *NewTruckHandler::Instance()->GetData(model);
  SetTitle(Tr("truck_depo", EnumName(model)), Tr("truck_depo", "owned", data.truckCurrentQuantity(), data.hire.Cap()));
}

void TruckUIPanel::FocusOnBuilding() { NewTruckHandler::Instance()->FocusOnThisArea(); }
void TruckUIPanel::OnClosed() { NewTruckHandler::Instance()->worldButton->DisableBriefly(); }

TruckModel TruckUIPanel::Next(int step) const {
  for (int i = int(model) + step; i >= 0; i += step) {
    const TruckInfoScriptableObject* data = NewTruckHandler::Instance()->GetData(TruckModel(i));
    if (!data) break;
    if (data->hire.Cap() > 0) return TruckModel(i);
  }
  return TruckModel::None;
}

void TruckUIPanel::Go(bool toTheRight) {
  model = Next(toTheRight ? 1 : -1);
  TruckInfoScriptableObject& data = *NewTruckHandler::Instance()->GetData(model);
  hire->SetLine(data.hire);
  loading->SetLine(data.loadingSpeed);
  earning->SetLine(data.earning);
  RefreshAll();
}
