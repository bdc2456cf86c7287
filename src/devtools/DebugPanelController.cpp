#include "devtools/DebugPanelController.h"

#include "engine/Log.h"
#include "engine/PerGame.h"

using Data = DebugPanelController::DebugObjectData;
using Registry = std::map<std::string, Data>;
static PerGame<Registry> debugButtons, debugPanel;
static PerGame<Ref<Column>> place;

static const Data* Find(const Registry& all, const std::string& key) {
  const auto found = all.find(key);
  return found == all.end() ? nullptr : &found->second;
}

// Adds a button or panel beneath the others, at the right edge of the screen.
static const Data& AddTo(Registry& all, const std::string& key, const std::function<Ref<Widget>(Column&)>& make) {
  if (const Data* const known = Find(all, key)) {
    LogError("{} is there already", key);
    return *known;
  }
  if (!*place) {
    *place = Ui::ProcessRoot().Create<Column>(8);
    (*place)->Fit().At({1, 0.3f}, {-20, 0}, {300, 0});
  }
  const Ref<Widget> made = make(**place);
  made->object->name = key;
  return all[key] = {key, made};
}

static void RemoveFrom(Registry& all, const std::string& key) {
  if (const auto entry = all.extract(key); entry && entry.mapped().buttonOrPanel)
    entry.mapped().buttonOrPanel->Destroy();
}

const Data* DebugPanelController::GetButton(const std::string& key) { return Find(*debugButtons, key); }
const Data* DebugPanelController::GetPanel(const std::string& key) { return Find(*debugPanel, key); }

const Data& DebugPanelController::AddButton(const std::string& key) {
  return AddTo(*debugButtons, key, [&](Column& column) {
    const Ref<Button> button = column.Create<Button>("blue", 16.0f);
    button->SetSize({300, 66});
    button->AddLabel(key, 26);
    return Ref<Widget>(button);
  });
}

const Data& DebugPanelController::AddPanel(const std::string& key) {
  return AddTo(*debugPanel, key, [](Column& column) {
    const Ref<Surface> panel = column.Create<Surface>(Theme::Get("panel"), 16);
    panel->Shadow().SetSize({300, 200});
    return Ref<Widget>(panel);
  });
}

void DebugPanelController::RemoveButton(const std::string& key) { RemoveFrom(*debugButtons, key); }
void DebugPanelController::RemovePanel(const std::string& key) { RemoveFrom(*debugPanel, key); }
