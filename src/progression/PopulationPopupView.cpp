#include "progression/PopulationPopupView.h"

#include "progression/CitizenManager.h"
#include "progression/FamilyWidgets.h"
#include "progression/PopulationLogicController.h"
#include "widgets/TownPicture.h"

static constexpr const char* texts = "Population";

void PopulationPopupView::Fill() {
  window->SetTitle(FamilyName(dataArgs.familyId));
  // They stand before the town and look where they could live.
  const Ref<TownPicture> picture = window->Create<TownPicture>(FamilyHome(), 620.0f);
  const Ref<ModelView> family = picture->Create<ModelView>("family_" + dataArgs.familyId, Vec2{400, 400}, 172.0f);
  family->At({0.5f, 1}, {0, -150}, {400, 400});
  family->SetFocus("family");
  picture->AddBubble()->Set(Tr(texts, "asks", dataArgs.m_targetedTrashCountToReachThisLevel));
  const Ref<Button> one = window->content->Create<Button>("green");
  one->object->name = "accept one";
  one->SetSize({900, 130});
  one->AddLabel(fmt::format("{}   <icon=cash> {}", Tr(texts, "welcome_one"), FamilyPay(dataArgs, 1)));
  one->onClick.Add(this, [this] {
    PopulationLogicController::Instance()->AcceptPopulation(false, dataArgs);
    ReportFreeFamily(dataArgs);
    Hide();
  });
  window->content
      ->Create<Text>(
          fmt::format("{}   <icon=cash> {}", Tr(texts, "or_all"), FamilyPay(dataArgs, CitizenManager::familySize)),
          Theme::Size("body"), Theme::Get("text soft"))
      ->Align(0.5f);
  const Ref<Row> row = window->content->Create<Row>(16);
  row->Stretch().SetSize({900, 130});
  for (const PopulationCostType payment : {PopulationCostType::RV, PopulationCostType::Gems})
    AddFamilyButton(*row, dataArgs, payment, [this] { Hide(); })->Grow();
}
