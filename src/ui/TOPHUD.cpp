#include "ui/TOPHUD.h"

#include "economy/DataStructure.h"
#include "ui/SettingPanel.h"
#include "ui/UIManager.h"

void TOPHUD::OnCreate() {
  bar = Ui::Root(Layer::Hud).Create<Row>(18);
  bar->At({0.5f, 0}, {0, 30}, {1020, 86});
  const Ref<DataStructure> wallet = DataStructure::Instance();
  cashTarget = AddBalance("cash", "Cash", wallet->cashText, 330);
  gemTarget = AddBalance("gem", "Gems", wallet->gemsText, 250);
  AddBalance("trash", "Trash", wallet->trashText, 290);
  const Ref<Button> settings = bar->Create<Button>(Theme::Get("panel"), Theme::Get("panel edge"), 43);
  settings->object->name = "Settings";
  settings->Thick(Theme::Get("panel edge"), 6).Shadow(12).SetSize({86, 86});
  settings->Create<Image>("settings")->At({0.5f, 0.44f}, {}, {58, 58});
  settings->onClick.Add(this, [] { UIManager::GetScreen<SettingPanel>()->Display(); });
}

Ref<Widget> TOPHUD::AddBalance(const std::string& icon, const std::string& name, Observable<std::string>& text, float width) {
  const Ref<Surface> pill = bar->Create<Surface>(Theme::Get("panel"), 43);
  pill->object->name = name;
  pill->Shadow(12).Thick(Theme::Get("panel edge"), 6).SetSize({width, 86});
  const Ref<Image> image = pill->Create<Image>(icon);
  image->At({0, 0.5f}, {10, -3}, {68, 68});
  const Ref<Text> label = pill->Create<Text>("", 42);
  label->Bold().Align(1).Fill(84, 0, 30, 6);
  text.Subscribe(this, [label, image](const std::string& value) {
    label->Set(value);
    if (HasTweens(image)) return;
    Scale(image, 1.14f, 0.09f).On(Clock::Real).Repeat(2, true);
  });
  return image;
}
