#include <execinfo.h>

#include <fstream>
#include <numeric>

#include "core/GameVersionInfoManager.h"
#include "devtools/Actions.h"
#include "devtools/DebugPanelController.h"
#include "devtools/ProgressFiles.h"
#include "economy/DataStructure.h"
#include "economy/PersistentTimerHandler.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Engine.h"
#include "engine/Screen.h"
#include "hubs/RandomOrderGenerator.h"
#include "missions/MissionConfig.h"
#include "offers/CoffeeBreak.h"
#include "platform/Adverts.h"
#include "platform/RemoteValues.h"
#include "save/ScopeExtensions.h"
#include "services/ZorrimAGSEventsHandler.h"
#include "traffic/BaseTruck.h"

static Random& Chance() { return Engine::Get().random; }

// --- Over the town

namespace {

// Lines over the ground, ten metres apart, to read places off the screen.
class GridDebug : public Widget {
 public:
  GridDebug() { CoverScreen(); }
  void Draw(Canvas& canvas) override {
    const Ref<Camera> camera = Camera::Active();
    if (!camera) return;
    const Vec3 focus = camera->Focus();
    const float cell = 10, reach = std::ceil(camera->CurrentView().size * 2 / cell) * cell;
    const float left = std::round(focus.x / cell) * cell, near = std::round(focus.z / cell) * cell;
    for (float at = -reach; at <= reach; at += cell) {
      DrawLine(canvas, camera->ToScreen({left + at, 0, near - reach}), camera->ToScreen({left + at, 0, near + reach}));
      DrawLine(canvas, camera->ToScreen({left - reach, 0, near + at}), camera->ToScreen({left + reach, 0, near + at}));
    }
  }

 private:
  void DrawLine(Canvas& canvas, Vec2 from, Vec2 to) const {
    const float length = (to - from).Length();
    for (float done = 0; done < length; done += 12) {
      const Vec2 point = from + (to - from) * (done / length);
      if (point.x >= 0 && point.y >= 0 && point.x < float(Screen::Width()) && point.y < float(Screen::Height()))
        canvas.FillCircle(point, 2, gridColor);
    }
  }
  const Color gridColor = Theme::Get("purple");
};

// A word that stays over a thing of the world.
struct DebugWorldToUI : Pin {
  DebugWorldToUI(const Ref<Component>& target, std::string text) : Pin(target, Vec3{0, 8, 0}), text(std::move(text)) {
    SetSize({400, 76});
  }
  void OnCreate() override { Create<Text>(text, 60, Theme::Get("purple"))->Bold().Align(0.5f).Fill(); }
  const std::string text;
};

}  // namespace

static void ToggleGrid() {
  const Ref<GridDebug> grid = Ui::Root(Layer::Pins).FindBelow<GridDebug>();
  if (grid) {
    grid->Destroy();
  } else {
    Ui::Root(Layer::Pins).Create<GridDebug>();
  }
}

static void ToggleTruckLabels() {
  const std::vector<Ref<DebugWorldToUI>> labels = Ui::Root(Layer::Pins).FindAllBelow<DebugWorldToUI>();
  for (const Ref<DebugWorldToUI>& label : labels) label->Destroy();
  if (!labels.empty()) return;
  for (const Ref<BaseTruck>& truck : Engine::Get().Scene().FindAllBelow<BaseTruck>())
    Ui::Root(Layer::Pins).Create<DebugWorldToUI>(truck, truck->object->name);
}

// Puts a button for the grid at the edge of the screen, or takes it away.
static void ToggleGridButton() {
  if (DebugPanelController::GetButton("Grid")) return DebugPanelController::RemoveButton("Grid");
  const Ref<Widget> button = DebugPanelController::AddButton("Grid").buttonOrPanel;
  button->Find<Button>()->onClick.Add(button.Get(), &ToggleGrid);
}

static void BreakForCoffee() {
  Adverts::Get().OfferInterstitials(true);
  Engine::Get().Scene().FindBelow<CoffeeBreak>()->StartCoffeeBreak();
}

static const Actions view{"View",
                          {{"Grid on the ground", ToggleGrid},
                           {"Button for the grid", ToggleGridButton},
                           {"Names over the trucks", ToggleTruckLabels},
                           {"Coffee break in a minute", BreakForCoffee}}};

// --- What only writes to the log

// Shows that a listener that fails doesn't keep the others from being called.
static void RaiseBrokenEvent() {
  Event<> event;
  const Entity* const owner = &Engine::Get().Scene();
  event.Add(owner, [] { LogWarning("Log 1"); });
  event.Add(owner, [] { LogWarning("Log 2"); });
  event.Add(owner, [] { throw std::runtime_error("error start"); });
  event.Add(owner, [] { LogWarning("Log 3"); });
  event.Raise();
}

static void LogAmounts() {
  const IdleCurrency source(Chance().Int(0, 10000), Chance().Int(2, 10)), target = source;
  LogWarning("Source : {}  =>  Target : {}", source.ToShortString(), target.ToShortString());
  LogWarning("Source : {}  =>  Target : {}", source.ToShortString(), target.ToShortStringIntRound(false, "#.##"));
  const IdleCurrency cash = DataStructure::Instance()->gameCurrency();
  LogWarning("{} => {}", cash.ToShortString(), WriteJson(ZorrimAGSEventsHandler::IdleCurrencyToAGSFormat(cash)));
}

static void StartTimers() {
  for (const auto& [id, seconds] : {std::pair{"timer1", 10}, std::pair{"timer2", 20}}) {
    const PersistentTimers::Timer timer = PersistentTimerHandler::Instance()->Begin(id, seconds);
    timer->onTimerCompleted.Add(&Engine::Get().Scene(), [](const std::string& id) {
      LogWarning("{} is over", id);
      PersistentTimerHandler::Instance()->RemoveTimerByID(id);
    });
  }
}

static void DrawOrder() {
  const RandomOrderGenerator::Order order = RandomOrderGenerator(9, 16).GetRandomCombo(33, 33, 34);
  LogWarning("{} => Total {}", fmt::join(order, ", "), std::accumulate(order.begin(), order.end(), 0));
}

// What kind of value stands in a JSON text.
struct JObjectTypeHelper {
  static std::string GetValueType(const boost::json::value& token) {
    if (token.is_object() || token.is_array()) return "json";
    return token.is_null()     ? "null"
           : token.is_bool()   ? "bool"
           : token.is_double() ? "float"
           : token.is_string() ? "string"
                               : "int";
  }
};

// Keeps lines in a file of its own, with their time and the calls that led to them.
class DebugLogsInFile {
 public:
  explicit DebugLogsInFile(const Path& path) : textWriter(path, std::ios::app) {}
  void Log(const std::string& text) { Write("Log", text); }
  void Error(const std::string& text) { Write("Error", text); }
  void Dispose() { textWriter.close(); }

 private:
  void Write(const char* kind, const std::string& text) {
    textWriter << kind << " time " << DateText(Time::Utc()) << ' ' << text << '\n';
    std::array<void*, 32> calls;
    const int count = backtrace(calls.data(), int(calls.size()));
    const std::unique_ptr<char*, void (*)(void*)> names(backtrace_symbols(calls.data(), count), std::free);
    for (int i = 0; names && i < count; ++i) textWriter << names.get()[i] << '\n';
    textWriter << "\n\n\n" << std::flush;
    if (!textWriter) Dispose();
  }
  std::ofstream textWriter;
};

static void LogCallsIntoFile() {
  const Path path = Engine::Get().options.data / "debug_log.txt";
  DebugLogsInFile(path).Log("A developer asked for it");
  LogWarning("Written to {}", path.string());
}

static void LogRemoteValues() {
  for (const std::string& key : RemoteValues::Keys()) {
    boost::system::error_code isPlainText;
    const boost::json::value value = boost::json::parse(RemoteValues::Json(key), isPlainText);
    LogWarning("{} is a {}", key, isPlainText ? "string" : JObjectTypeHelper::GetValueType(value));
  }
  LogWarning("Version = {}", GameVersionInfoManager::versionInfo().ToString());
  LogWarning("Env = {}", RemoteValues::Environment());
  LogWarning("[RemoteConfig] rc_override_check_key = {}",
             RemoteValues::Text("rc_override_check_key", "Default Device Local Value"));
  LogWarning("AGS_RC :: setup_test_key -> HasKey {}, value : {}", RemoteValues::Has("setup_test_key"),
             RemoteValues::Int("setup_test_key", -1));
}

// Values that the cloud carries along: set here and read on another machine.
static constexpr const char* syncKeys[] = {"PlayerName", "PlayerScore", "PlayerLevel"};
static void SetSyncValues() {
  for (const char* key : syncKeys) {
    const std::string value = fmt::format("{} {}", key, Chance().Int(0, 1000));
    PersistentExtension::SetPersistentValue(key, value);
    LogWarning("Set {} to {}", key, value);
  }
  AppStatic::DataSystem().SaveSystem(false);
}
static void LogSyncValues() {
  for (const char* key : syncKeys)
    LogWarning("{} = {}", key, PersistentExtension::GetPersistentValue<std::string>(key, key));
}

// --- Missions for remote values

static std::vector<Missions::ConfigReward> DrawRewards() {
  const std::string few = std::to_string(Chance().Int(1, 10));
  std::vector<Missions::ConfigReward> rewards{{"cash-rate", {std::to_string(Chance().Int(100, 200))}}};
  for (const char* type : {"gems", "adTickets", "bizcash", "moonstone"}) rewards.push_back({type, {few}});
  Chance().Shuffle(rewards);
  rewards.resize(size_t(Chance().Int(1, 6)));
  return rewards;
}

// The missions of each remote list in packs of ten, with rewards drawn for them.
static void ExportPacks() {
  for (int chapter = 1; chapter <= 4; ++chapter) {
    Missions::ConfigMissionsList list;
    RemoteValues::Read(list, fmt::format("mission_data_prestige_{}", chapter));
    Missions::ConfigPrestigePack packs;
    for (size_t from = 0; from + 10 <= list.missions.size(); from += 10) {
      Missions::ConfigMissionsBunchPack& pack = packs.packs.emplace_back();
      for (size_t i = from; i < from + 10; ++i) pack.missions.push_back(list.missions[i].localId);
      pack.rewards = DrawRewards();
    }
    if (!packs.packs.empty()) ProgressFiles::Export(fmt::format("packs P{}.json", chapter), ToJsonText(packs));
  }
}

static const Actions trials{"Trials",
                            {{"Raise an event that fails", RaiseBrokenEvent},
                             {"Log amounts", LogAmounts},
                             {"Start two timers", StartTimers},
                             {"Draw an order", DrawOrder},
                             {"Log remote values", LogRemoteValues},
                             {"Log the calls into a file", LogCallsIntoFile},
                             {"Set values for the cloud", SetSyncValues},
                             {"Log values of the cloud", LogSyncValues},
                             {"Export packs of remote missions", ExportPacks}}};
