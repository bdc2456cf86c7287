#include "toolbox/TutorialVariants.h"

#include "plants/Data_incinerator.h"
#include "plants/IncineratorUpgradePanel.h"
#include "town/Controller_Housing.h"
#include "town/Data_DumpYard.h"
#include "town/DumpyardUpgradePanel.h"
#include "town/HousingUpgradePanel.h"
#include "town/IndiHousingData.h"
#include "town/NewTruckHandler.h"
#include "town/TownBoardHandler.h"
#include "town/TownMap.h"
#include "town/TruckUIPanel.h"
#include "tutorials/FTUE_MayorCertificate.h"
#include "tutorials/TutorialEntries.h"
#include "ui/ProductionIndicationManager.h"
#include "ui/UIHandler.h"

using E = TutorialEntries;
using Expression = TypeOfExpression;

static void ClosePanels() { UIHandler::Instance()->CloseAllPanel(); }
static std::function<void()> To(const char* building) {
  return [building] {
    ClosePanels();
    E::LookAtBuilding(building);
  };
}
static void ToFirstHouse() {
  ClosePanels();
  E::LookAt(TownMap::Instance()->Plot(0).position, 70);
}
static UpgradeLine& SmallTrucks() { return NewTruckHandler::Instance()->GetData(TruckModel::Type1)->hire; }
static UpgradeLine& YardCapacity() { return Data_DumpYard::Instance()->currentDumpyardData.capacity; }
static UpgradeLine& HouseEarning() { return Controller_Housing::Instance()->GetHousingData(0)->currentData.earning; }
static UpgradeLine& FireTrucks() { return Data_incinerator::Instance()->currentIncin_data.hire; }

// A popup has its say; then the tutorial goes on.
template <class T, class... Args>
static FTUE_Data Ask(Args... args) {
  const auto popup = std::make_shared<std::optional<Ref<T>>>();
  return {.prepare = [popup, args...] { *popup = UIHandler::DisplayPopup<T>(args...); },
          .delayTime = 0.3f,
          .isOver = [popup] { return popup->has_value() && !**popup; }};
}

TutorialVariants::TutorialVariants() {
  const FTUE_Data reward = E::Point("mission_claim", "Mission", &ClosePanels);
  fTUE_Main.tutorialList = {
      E::Say("depot_1", Expression::Hi, To("truck_depot")),
      E::Point("bar_depot", "depot"),
      E::Buy("depot_2", &SmallTrucks, 3, [] { UIHandler::Open<TruckUIPanel>(); }),
      E::Say("depot_3", Expression::Excited, &ClosePanels),
      reward,
  };
  fTUE_AppointMayor.tutorialList = {
      E::Say("tour_depot", Expression::Hi, To("truck_depot")),
      E::Say("tour_house", Expression::Talk, &ToFirstHouse),
      E::Say("tour_yard", Expression::Worried, To("dumpyard")),
      Ask<FTUE_MayorCertificate>(1000),
      Ask<FTUE_CityNamePrefab>(),
      E::Say("mayor_2", Expression::Happy),
  };
  fTUE_MissionScreenIntroduction.tutorialList = {
      E::Say("mission_1", Expression::Talk, &ToFirstHouse),
      E::Say("mission_list", Expression::Thinking),
      E::Point("mission_bar", "missions", &ClosePanels),
      E::Say("mission_rewards", Expression::Happy),
      reward,
  };
  fTUE_2_DumpYardUnlock.tutorialList = {
      E::Say("yard_1", Expression::Talk, &ToFirstHouse),
      E::Say("tour_yard", Expression::Worried, To("dumpyard")),
      E::Say("yard_2", Expression::Happy),
      reward,
  };
  fTUE_DumpYardUpgrade.tutorialList = {
      E::Say("yard_3", Expression::Worried, To("dumpyard")),
      E::Buy("yard_buy", &YardCapacity, 10, [] { UIHandler::Open<DumpyardUpgradePanel>(); }),
      E::Say("yard_4", Expression::Happy, To("dumpyard")),
      reward,
  };
  fTUE_HouseUpgrade.tutorialList = {
      E::Say("mission_3", Expression::Happy, &ToFirstHouse),
      E::Point("bar_town", "town"),
  };
  fTUE_OrvosHouseUpgrade.tutorialList = fTUE_HouseUpgrade.tutorialList;
  for (const FTUE_Data& entry :
       {E::Buy("house_buy", &HouseEarning, 10, [] { HousingUpgradePanel::OpenHousePanel(0); }),
        E::Say("house_end", Expression::Happy, &ToFirstHouse), reward}) {
    fTUE_OrvosHouseUpgrade.tutorialList.push_back(entry);
  }
  fTUE_IncineratorTruckHire.tutorialList = {
      E::Say("incinerator_info", Expression::Talk, To("incinerator")),
      E::Buy("fire_buy", &FireTrucks, 2, [] { UIHandler::Open<IncineratorUpgradePanel>(); }),
      E::Say("incinerator_end", Expression::Happy, To("dumpyard")),
  };
  fTUE_PipeLine.tutorialList = {
      E::Say("jam_1", Expression::Worried, &ToFirstHouse),
      {.localizedString = "jam_2",
       .prepare = [] { ProductionIndicationManager::Instance()->StartIndicationSingleTime(); },
       .light =
           [] {
             return Ref<Component>(ProductionIndicationManager::Instance()->GetIndicationButton(
                 ProductionIndicationType::DumpYard_capacity));
           }},
  };
}

std::string FTUE_CityNamePrefab::screenTitle() const { return Tr("FTUE_Localization", "town_name"); }

void FTUE_CityNamePrefab::Fill() {
  window->closeButton->Hide();
  tMP_InputField = window->content->Create<Field>("Marrowby");
  tMP_InputField->SetSize({900, 120});
  const Ref<Button> button = window->content->Create<Button>();
  button->object->name = "Name the town";
  button->SetSize({900, 120});
  button->Create<Text>(Tr("common", "ok"), Theme::Size("label"), Theme::Get("text light"))->Bold().Align(0.5f).Fill();
  button->onClick.Add(this, [this] {
    // What the player types is no mark for colours or icons.
    std::string name = tMP_InputField->Get();
    std::erase_if(name, [](char letter) { return letter == '<' || letter == '>'; });
    const Ref<TownBoardHandler> board = Engine::Get().Scene().Create<TownBoardHandler>();
    board->SetPosition(TownMap::From(TownMap::Instance()->Plot(0), {12, 0, 12}));
    board->UpdateTownName(name.empty() ? "Marrowby" : name);
    Hide();
  });
}
