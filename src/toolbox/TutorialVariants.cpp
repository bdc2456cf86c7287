/*
 * Builds the steps of several tutorials and ties their start and end to the game. The small
 * functions at the top each make one FTUE_Data, a bundle of callbacks: prepare sets the scene,
 * light finds what to tap, onTap reacts and isOver tells when a step without a tap has ended. The
 * Fill methods string these into lists once, from the constructor, and change single entries
 * afterwards. The callbacks look up panels and buildings when they run, so those needn't exist
 * while the lists are built.
 */
#include "toolbox/TutorialVariants.h"

#include "core/App.h"
#include "depot/NewTruckHandler.h"
#include "depot/TruckUIPanel.h"
#include "map/TownMap.h"
#include "missions/MissionScreen.h"
#include "plants/Data_DumpYard.h"
#include "plants/Data_incinerator.h"
#include "plants/DumpyardUpgradePanel.h"
#include "plants/IncineratorUpgradePanel.h"
#include "town/Controller_Housing.h"
#include "town/HousingUpgradePanel.h"
#include "town/IndiHousingData.h"
#include "town/TownBoardHandler.h"
#include "town/TrashPileData.h"
#include "tutorials/FTUE_MayorCertificate.h"
#include "tutorials/TutorialEntries.h"
#include "ui/IsometricCameraTouchControl.h"
#include "ui/ProductionIndicationManager.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"

using E = TutorialEntries;
using Expression = TypeOfExpression;

static void ClosePanels() { UIHandler::Instance()->CloseAllPanel(); }
static std::function<void()> To(const char* building) {
  // The lambda keeps the bare pointer, not a copy of the text, so pass string literals or
  // something that lives as long as the step.
  return [building] {
    ClosePanels();
    E::LookAtBuilding(building);
  };
}
static void ToFirstHouse() {
  ClosePanels();
  E::LookAt(TownMap::Instance()->Plot(0).position, 70);
}
// This and the three below are handed to the steps as functions, so that the line is looked up
// when it is needed and not while the lists are built.
static UpgradeLine& SmallTrucks() { return NewTruckHandler::Instance()->GetData(TruckModel::Type1)->hire; }
static UpgradeLine& YardCapacity() { return Data_DumpYard::Instance()->currentDumpyardData.capacity; }
static UpgradeLine& HouseEarning() { return Controller_Housing::Instance()->GetHousingData(0)->currentData.earning; }
static UpgradeLine& IncineratorTrucks() { return Data_incinerator::Instance()->currentIncin_data.hire; }

// Shows a popup; the tutorial goes on when it is closed.
template <class T, class... Args>
static FTUE_Data Ask(Args... args) {
  // Both callbacks share this slot. It is empty until prepare has shown the popup, so the step
  // can't count as over before that; afterwards it is over as soon as the reference no longer
  // finds the popup.
  const auto popup = std::make_shared<std::optional<Ref<T>>>();
  return {.prepare = [popup, args...] { *popup = UIHandler::DisplayPopup<T>(args...); },
          .delayTime = 0.3f,
          .isOver = [popup] { return popup->has_value() && !**popup; }};
}

// Nothing to tap: the panel closes by itself.
static FTUE_Data ClosePanel() {
  // There is neither text nor light here; the step ends once no bottom panel is open.
  return {.prepare = &ClosePanels, .isOver = [] { return !UIHandler::Instance()->IsAnyBottomPanelOpen(); }};
}
// The player taps the thing itself.
static FTUE_Data TapBuilding(std::string text, StageType building, std::function<void()> onTap = {}) {
  return {.localizedString = std::move(text),
          .prepare =
              [building] {
                ClosePanels();
                // The camera goes to the building first, since the button to tap is the one in the
                // world and not one on a panel.
                TownBuilding::Of(building)->FocusOnThisArea();
              },
          .light = [building] { return Ref<Component>(TownBuilding::Of(building)->worldButton); },
          .onTap = std::move(onTap)};
}
// Lights up a part of the mission's card. A tap there doesn't open the card, it only goes on with the tutorial.
static FTUE_Data ShowOnCard(std::string text, size_t part) {
  // The part is the position among the card's texts, counted from 0. The card is searched for each
  // time the light is asked for, and while there is none the result is null. A number beyond the
  // last text throws.
  return {.localizedString = std::move(text), .prepare = &ClosePanels, .light = [part] {
            const Ref<Component> card = E::FindNamed("Mission");
            return card ? Ref<Component>(card->object->FindAllBelow<Text>().at(part)) : card;
          }};
}
// Points to the mission's card, where its reward can be claimed. Analytics are told which one the guide has promised.
static FTUE_Data Claim(boost::json::object reward) {
  // The amount is only noted in the step's click details; nothing here pays it out.
  FTUE_Data entry = E::Point("mission_claim", "Mission", &ClosePanels);
  entry.clickDetails = std::move(reward);
  return entry;
}
// The trucks' page of the incinerator: a tap on their row brings one for nothing.
static FTUE_Data HireIncineratorTruck() {
  return {.localizedString = "incinerator_buy",
          .typeOfExpression = Expression::Happy,
          .prepare = [] { App::GetModule<IncineratorUpgradePanel>()->PlayHighLight(IncineratorTrucks()); },
          .delayTime = 0.5f,
          .light =
              [] {
                // The search finds the button, but the whole row around it is lit. While the
                // button isn't there, null is passed on.
                const Ref<Component> button = E::FindButton(IncineratorTrucks());
                return button ? Ref<Component>(button->object->FindAbove<UpgradeRow>()) : button;
              },
          .onTap = [] { Data_incinerator::Instance()->DoOnPermanantHire_DuringFTUE(); }};
}

// FTUE_Handler must exist by now, because the Fill methods register their listeners in its name at
// once. FillHouses() builds one list from another, but the methods don't depend on each other's
// order.
TutorialVariants::TutorialVariants() {
  FillBeginning();
  FillMissions();
  FillDumpYard();
  FillHouses();
  FillIncinerator();
  FillJam();
}

static Ref<FTUE_Handler> Guide() { return FTUE_Handler::Instance(); }
static void ShowTroubles() { ProductionIndicationManager::Instance()->StartIndicationSingleTime(); }

void TutorialVariants::FillBeginning() {
  // The tap on the depot unlocks it, and then the player opens its panel and hires. The entries
  // are changed through front() and back() below, so a new first or last step would receive those
  // changes instead.
  fTUE_Main.tutorialList = {
      TapBuilding("depot_1", StageType::TruckInstantiate, [] { NewTruckHandler::Instance()->DoOnUnlockTruckDepot(); }),
      E::Point("bar_depot", "depot", &ClosePanels),
      E::Buy("depot_2", &SmallTrucks, 3, [] { UIHandler::Open<TruckUIPanel>(); }),
      ClosePanel(),
      Claim({{"soft_A_v", "200"}}),
  };
  fTUE_Main.tutorialList.front().clickDetails = {{"soft_A_v", "600"}};
  // The trucks wait for the first reward.
  fTUE_Main.tutorialList.back().prepare = [] {
    // This replaces the prepare that Claim() has set, so the panels must be closed here again.
    ClosePanels();
    NewTruckHandler::Instance()->StopAlltruck();
  };
  // What follows the game's own lesson about hiring trucks must follow this one, too.
  fTUE_Main.onDone.Add(Guide().Get(), [] {
    // Counterpart of StopAlltruck() in the last step; without it the trucks would go on waiting
    // after the reward.
    NewTruckHandler::Instance()->StartAlltruck();
    Guide()->fTUE_DepotTruckHire.onDone.Raise();
  });
  // After three looks around the town come two popups, the certificate and then the town's name.
  // Each holds the tutorial until it is closed, so "mayor_2" is said only when the town has been
  // named.
  fTUE_AppointMayor.tutorialList = {
      E::Say("tour_depot", Expression::Hi, To("truck_depot")),
      E::Say("tour_house", Expression::Talk, &ToFirstHouse),
      E::Say("tour_yard", Expression::Worried, To("dumpyard")),
      Ask<FTUE_MayorCertificate>(1000),
      Ask<FTUE_CityNamePrefab>(),
      E::Say("mayor_2", Expression::Happy),
  };
}

void TutorialVariants::FillMissions() {
  // The entry with the index 6, "mission_go", gets another light below. A step put in before it
  // moves that index.
  fTUE_MissionScreenIntroduction.tutorialList = {
      E::Say("mission_1", Expression::Talk, &ToFirstHouse),
      E::Say("mission_list", Expression::Thinking),
      ShowOnCard("mission_card", 0),
      ShowOnCard("mission_pay", 2),
      E::Point("mission_bar", "missions", &ClosePanels),
      E::Say("mission_rewards", Expression::Happy),
      E::Point("mission_go", "GoNow"),
      E::Say("mission_there", Expression::Happy),
      E::Say("mission_end", Expression::Talk, &ClosePanels),
  };
  // Points to the button of the first mission in the list.
  fTUE_MissionScreenIntroduction.tutorialList[6].light = [] {
    // Searches only below the mission screen, so an object of the same name elsewhere can't be
    // lit. Without a button the light is null.
    const Ref<Object> button = UIManager::GetScreen<MissionScreen>()->object->FindNamed("GoNow");
    return button ? button->Find<Component>() : Ref<Component>();
  };
  fTUE_MissionIntro_2.tutorialList = {ShowOnCard("mission_claim", 0)};
  // A tap on what ShowOnCard() lights doesn't reach the card, so this step opens the mission
  // screen itself.
  fTUE_MissionIntro_2.tutorialList[0].onTap = &MissionScreen::Open;
}

void TutorialVariants::FillDumpYard() {
  // The third entry, the tap on the yard, is changed by its index below; keep that in step when
  // you add entries before it.
  fTUE_2_DumpYardUnlock.tutorialList = {
      E::Say("yard_1", Expression::Talk, &ToFirstHouse),
      // A look at the truck on its way.
      {.prepare =
           [] {
             // The truck is read from the guide when the step begins, so it must have been set by
             // then. The step has no text and no light and goes by its delay alone.
             IsometricCameraTouchControl::Instance()->FollowCameraToTarget(FTUE_Handler::Instance()->truckToFollow);
           },
       .delayTime = 2},
      TapBuilding("yard_tap", StageType::DumpYard, [] { NewTruckHandler::Instance()->StartAlltruck(); }),
      E::Say("yard_2", Expression::Happy, To("dumpyard")),
      Claim({{"soft_A_v", "200"}}),
      E::Say("yard_5", Expression::Happy, To("dumpyard")),
  };
  // From here on trucks hurry, until there is a mayor.
  fTUE_2_DumpYardUnlock.tutorialList[2].prepare = [look = fTUE_2_DumpYardUnlock.tutorialList[2].prepare] {
    Guide()->ftueSpeed_DumpYardUnlock = 3;
    // This is the prepare that TapBuilding() made. The capture copies it before the assignment
    // replaces it, so the panels still close, the camera still turns to the yard and the new
    // function doesn't call itself.
    look();
  };
  fTUE_2_DumpYardUnlock.onDone.Add(Guide().Get(), [] { TrashPileData::Instance()->SetTrashPileToCollectAtA_Time(); });
  // Here the tap on the yard has no action of its own, unlike in the unlocking above; the step
  // after it names the panel to buy in.
  fTUE_DumpYardUpgrade.tutorialList = {
      E::Say("yard_3", Expression::Worried, To("dumpyard")),
      TapBuilding("yard_tap", StageType::DumpYard),
      E::Buy("yard_buy", &YardCapacity, 10, [] { UIHandler::Open<DumpyardUpgradePanel>(); }),
      ClosePanel(),
      E::Say("yard_4", Expression::Happy, To("dumpyard")),
      Claim({{"soft_B", 10}}),
  };
}

void TutorialVariants::FillHouses() {
  fTUE_HouseUpgrade.tutorialList = {
      E::Say("mission_3", Expression::Happy, &ToFirstHouse),
      E::Point("bar_town", "town"),
  };
  // A copy of the two steps above, so that list must be filled first, and what is added below
  // doesn't reach it.
  fTUE_OrvosHouseUpgrade.tutorialList = fTUE_HouseUpgrade.tutorialList;
  // The longer variant goes on with buying, closing, a word of praise and the reward, which makes
  // six steps.
  for (const FTUE_Data& entry :
       {E::Buy("house_buy", &HouseEarning, 10, [] { HousingUpgradePanel::OpenHousePanel(0); }), ClosePanel(),
        E::Say("house_end", Expression::Happy, &ToFirstHouse), Claim({{"soft_A_v", "300"}})}) {
    fTUE_OrvosHouseUpgrade.tutorialList.push_back(entry);
  }
  // Whichever of the two is played, its end brings up the indications.
  for (StepTutorial* house : {&fTUE_HouseUpgrade, &fTUE_OrvosHouseUpgrade})
    house->onDone.Add(Guide().Get(), &ShowTroubles);
}

void TutorialVariants::FillIncinerator() {
  // The hiring step stands here twice, so the player taps the row two times and gets two trucks.
  fTUE_IncineratorTruckHire.tutorialList = {
      E::Say("incinerator_info", Expression::Talk, To("incinerator")),
      E::Say("incinerator_more", Expression::Thinking),
      // The button leads to the plant that was looked at last.
      E::Point("bar_plants", "plants",
               [] { UIHandler::Instance()->UpdateCurrentSelectedPanel("IncineratorUpgradePanel"); }),
      HireIncineratorTruck(),
      HireIncineratorTruck(),
      E::Point("incinerator_close", "Close"),
      E::Say("incinerator_end", Expression::Happy, To("dumpyard")),
  };
  // The incinerator's trucks hurry during this tutorial.
  fTUE_IncineratorTruckHire.onStart.Add(Guide().Get(), [] { Data_incinerator::Instance()->SetTruckSpeedForFTUE(); });
  // Must stay paired with the listener above; otherwise the trucks would keep the tutorial's speed
  // after it.
  fTUE_IncineratorTruckHire.onDone.Add(Guide().Get(), [] { Data_incinerator::Instance()->ResetTruckSpeedForFTUE(); });
}

void TutorialVariants::FillJam() {
  // This is a function because the badge is looked up when the last step lights it, after the step
  // before has started the indications.
  const auto fullYard = [] {
    return Ref<Component>(
        ProductionIndicationManager::Instance()->GetIndicationButton(ProductionIndicationType::DumpYard_capacity));
  };
  fTUE_PipeLine.tutorialList = {
      E::Say("jam_1", Expression::Worried, &ToFirstHouse),
      {.prepare = &ShowTroubles},
      {.localizedString = "jam_2", .light = fullYard},
  };
  // Without a truck at its gate a yard that is full to the brim doesn't count as full. This little bit of waiting trash
  // brings up its badge all the same.
  fTUE_PipeLine.onStart.Add(Guide().Get(), [] { Data_DumpYard::Instance()->currentTruckTrashAtDumpyardGate = 0.1f; });
}

void FTUE_CityNamePrefab::Fill() {
  window->SetTitle(Tr("FTUE_Localization", "town_name"));
  // Leaves the button below as the way out, so that the popup doesn't close without a name being
  // handed to the board.
  window->closeButton->Hide();
  tMP_InputField = window->content->Create<Field>("Marrowby");
  tMP_InputField->SetSize({900, 120});
  const Ref<Button> button = window->content->Create<Button>();
  button->object->name = "Name the town";
  button->SetSize({900, 120});
  button->Create<Text>(Tr("common", "ok"), Theme::Size("label"), Theme::Get("text light"))->Bold().Align(0.5f).Fill();
  button->onClick.Add(this, [this] {
    // The board is put up before its handler is asked to change the name.
    TownBoardHandler::PutUp();
    TownBoardHandler::Instance()->UpdateTownName(tMP_InputField->Get());
    // The step made by Ask() waits for this popup to go, so hiding it is what lets the tutorial
    // continue.
    Hide();
  });
}
