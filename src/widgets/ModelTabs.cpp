#include "widgets/ModelTabs.h"

#include "core/GameChapter.h"
#include "engine/Texts.h"
#include "widgets/SmallWidgets.h"

bool ModelTab::IsAvailable() const { return GameChapter::CurrentPrestigeLevel() >= chapter; }

ModelTabs::ModelTabs(std::vector<ModelTab> tabs, std::function<void(size_t)> choose)
    : tabs(std::move(tabs)), choose(std::move(choose)) {
  Stretch();
}

void ModelTabs::OnCreate() {
  const Ref<Row> row = Create<Row>(12);
  row->Stretch().SetSize({0, 124});
  for (const ModelTab& tab : tabs) {
    const Ref<Button> button = row->Create<Button>();
    button->object->name = tab.name;
    button->Grow();
    const Ref<ModelView> picture = button->Create<ModelView>(tab.model);
    picture->At({0.5f, 0.4f}, {}, {108, 108});
    picture->SetLocked(!tab.IsAvailable());
    if (!tab.IsAvailable()) button->Create<Image>("lock")->At({1, 1}, {-6, -14}, {46, 46});
    button->onClick.Add(this, [this, number = buttons.size()] { choose(number); });
    buttons.push_back(button);
  }
  locked = Create<Surface>(Theme::Get("row"), 34);
  lockedModel = locked->Create<ModelView>(tabs.back().model);
  lockedModel->At({0.5f, 0}, {0, 50}, {380, 380});
  lockedText = locked->Create<Text>("", 40);
  lockedText->Bold().Align(0.5f).At({0.5f, 1}, {0, -44}, {860, 56});
  rows = Create<Column>(16);
  rows->Stretch();
}

void ModelTabs::Show(size_t chosen, const char* table) {
  const ModelTab& tab = tabs[chosen];
  for (size_t i = 0; i < buttons.size(); ++i) MarkAsChosen(*buttons[i], i == chosen);
  rows->SetShown(tab.IsAvailable());
  locked->SetShown(!tab.IsAvailable());
  // As tall as the rows in whose place it stands.
  locked->SetSize({0, rows->Wanted().y});
  lockedModel->SetModel(tab.model);
  lockedText->Set(fmt::format("<icon=cup_{}> ", tab.chapter + 1) + Tr(table, "locked", tab.chapter + 1));
}
