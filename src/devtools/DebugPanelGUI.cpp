#include "devtools/DebugPanelGUI.h"

#include <unistd.h>

#include <fstream>

#include "devtools/Actions.h"
#include "engine/Preferences.h"
#include "engine/Screen.h"

static constexpr float width = 640, headHeight = 64, rowHeight = 66;
static constexpr const char* scaleKey = "debug_ui_scale";
static Ref<DebugPanelGUI> panel;

static const bool isBuiltIn = (DebugAction::onDebugModeChanged = DebugPanelGUI::Show, true);
static const Actions view{
    "View", {{"Zoom +", [] { DebugPanelGUI::Zoom(0.1f); }}, {"Zoom -", [] { DebugPanelGUI::Zoom(-0.1f); }}}};

void DebugPanelGUI::Show(bool isOn) {
  if (panel) panel->Destroy();
  if (isOn) panel = Ui::ProcessRoot().Create<DebugPanelGUI>();
}

float DebugPanelGUI::Scale() { return std::clamp(float(Preferences::Get().GetNumber(scaleKey, 1)), 0.3f, 2.0f); }

void DebugPanelGUI::Zoom(float change) {
  Preferences::Get().Set(scaleKey, double(std::clamp(Scale() + change, 0.3f, 2.0f)));
}

DebugPanelGUI::DebugPanelGUI() : Surface(Theme::Get("panel"), 24) { Solid().Shadow(); }

void DebugPanelGUI::OnCreate() {
  figures = Create<Text>("", 30);
  figures->Bold().At({0, 0}, {24, 0}, {width - 48, headHeight});
  SetOpen(false);
}

void DebugPanelGUI::OnFrame() {
  ++frames;
  const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - countedFrom;
  if (passed.count() > 0.5) {
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    figures->Set(fmt::format("{:.0f} FPS   {} MB", frames / passed.count(), resident * getpagesize() >> 20));
    frames = 0;
    countedFrom = std::chrono::steady_clock::now();
    Refresh();
  }
  // When its size changes, the panel's upper left corner stays where it is.
  const float scale = Scale();
  object->SetLocalScale({scale, scale, 1});
  object->SetLocalPosition({place.x + (scale - 1) * Size().x / 2, place.y + (scale - 1) * Size().y / 2, 0});
}

void DebugPanelGUI::OnTouch(const Touch& touch) {
  place += touch.delta / Screen::Unit();
  const bool isTap =
      touch.phase == Touch::Phase::Ended && (touch.position - touch.start).Length() < 14 * Screen::Unit();
  if (isTap) SetOpen(!isOpen);
}

void DebugPanelGUI::SetOpen(bool open) {
  isOpen = open;
  const float height = 0.75f * float(Screen::Height()) / Screen::Unit();
  At({0, 0}, {20, 200}, {width, isOpen ? height : headHeight});
  capture.reset();
  states.clear();
  if (pages) pages->Destroy();
  if (!isOpen) return;
  pages = Create<Widget>();
  pages->Fill(16, headHeight, 16, 16);
  std::set<std::string> groups{"Log"};
  for (const DebugAction& action : DebugAction::All()) groups.insert(action.group);
  constexpr int columns = 4;
  const float gridHeight = std::ceil(float(groups.size()) / columns) * rowHeight;
  grid = pages->Create<Grid>(columns, Vec2{146, rowHeight - 8}, Vec2{8, 8});
  grid->At({0, 0}, {}, {width - 32, gridHeight});
  for (const std::string& group : groups) {
    const Ref<Button> button = grid->Create<Button>("blue", 16.0f);
    button->object->name = group;
    button->AddLabel(group, 26);
    button->onClick.Add(this, [this, group] { group == "Log" ? ShowLog() : ShowGroup(group); });
  }
  const Ref<Scroll> list = pages->Create<Scroll>();
  list->Fill(0, gridHeight + 8, 0, 0);
  content = list->Create<Column>(8);
  content->Stretch();
  ShowGroup("Money");
}

void DebugPanelGUI::Clear(const std::string& page) {
  capture.reset();
  states.clear();
  content->object->DestroyChildren();
  for (const Object* tab : grid->object->Children()) tab->Find<Button>()->Paint(tab->name == page ? "orange" : "blue");
}

void DebugPanelGUI::ShowGroup(const std::string& name) {
  Clear(name);
  for (const DebugAction& action : DebugAction::All()) {
    if (action.group != name) continue;
    const bool isStatus = !action.action;
    const Ref<Button> button = content->Create<Button>(isStatus ? "panel" : "green", 16.0f);
    button->SetSize({width - 32, rowHeight - 8});
    button->object->name = action.label;
    if (!isStatus) {
      button->onClick.Add(this, [this, run = action.action] {
        run();
        Refresh();
      });
    }
    const Color ink = Theme::Get(isStatus ? "text" : "text light");
    button->Create<Text>(action.label, 28, ink)->Bold().Fill(20, 0, 20, 0);
    if (!action.state) continue;
    const Ref<Text> state = button->Create<Text>("", 28, ink);
    state->Align(1).Fill(20, 0, 20, 0);
    states.emplace_back(state, action.state);
  }
  Refresh();
}

void DebugPanelGUI::ShowLog() {
  Clear("Log");
  log = content->Create<Text>("", 24);
  log->Wrap().Align(0, 0).SetSize({width - 32, 0});
  capture.emplace();
  Refresh();
}

void DebugPanelGUI::Refresh() {
  for (const auto& [text, state] : states)
    Guard(this, "a state", [&text = text, &state = state] { text->Set(state()); });
  if (!capture) return;
  constexpr size_t most = 60;
  for (const LogCapture::Line& line : TakeLines(*capture)) {
    const char* color = line.level == LogLevel::Error ? "red" : line.level == LogLevel::Warning ? "#D5873A" : "";
    lines.push_front(*color ? fmt::format("<color={}>{}</color>", color, line.text) : line.text);
  }
  if (lines.size() > most) lines.resize(most);
  log->Set(fmt::format("{}", fmt::join(lines, "\n")));
}
