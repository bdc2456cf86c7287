#include "services/AnalyticsTimer.h"

#include "core/Singleton.h"
#include "engine/Format.h"
#include "save/ScopeExtensions.h"

static constexpr const char* key = "AnalyticsTimerContext_";

class AnalyticsTimerContext : public Singleton<AnalyticsTimerContext> {
 public:
  void OnCreate() override {
    Load();
    LogInfo("It is {}, and the first start was at {}", DateText(Time::Utc()), data.installDateTime);
    LogInfo("AnalyticsTimer ::: currentDayRelativeToInstallDate : {}", dayAtStart);
    ++data.gameBootCount;
    LogInfo("AnalyticsData ::{}", ToJsonText(data));
    StartSession();
    Save();
    AppStatic::OnPreSave().Add(this, &AnalyticsTimerContext::Save);
    // When another save is loaded, its own times count.
    AppStatic::DataSystem().OnSystemLoaded.Add(this, &AnalyticsTimerContext::Load);
  }

  void OnFrame() override {
    // The first frame after a pause isn't counted.
    if (std::exchange(skipFrame, false)) return;
    second += Time::Frame(Clock::Game);
    minute += Time::Frame(Clock::Real);
    if (second >= 1) {
      ++data.totalSeconds;
      --second;
    }
    if (minute >= 60) {
      ++data.timeInMinutes;
      minute = 0;
    }
  }

  void OnPause(bool paused) override {
    if (paused) {
      data.isGameKilled = true;
      ++data.sessionEndNum;
      data.lastSessionLength = float(Time::Now(Clock::Real) - sessionStart);
      Save();
    } else {
      skipFrame = true;
      StartSession();
    }
  }

  void OnDestroy() override { Save(); }

  AnalyticsTimer::AnalyticsData data;
  int dayAtStart = 0;

 private:
  void Load() {
    LogInfo("AnalyticsTimer ::: Data Load");
    data = GlobalExtension::GetGlobalObject<AnalyticsTimer::AnalyticsData>(key);
    // There is no date at the first start, or when the record can't be read.
    if (!ParseDate(data.installDateTime)) data.installDateTime = DateText(Time::Utc());
    dayAtStart = int((Time::Utc() - *ParseDate(data.installDateTime)) / 86400);
  }
  void StartSession() {
    data.isGameKilled = false;
    sessionStart = Time::Now(Clock::Real);
  }
  void Save() { GlobalExtension::SetGlobalObject(key, data); }

  double sessionStart = 0;
  float second = 0, minute = 0;
  bool skipFrame = false;
};

void AnalyticsTimer::Init() {
  if (!AnalyticsTimerContext::Instance()) Engine::Get().Process().Create<AnalyticsTimerContext>();
}

void AnalyticsTimer::AddMinutes(int minutes) { AnalyticsTimerContext::Instance()->data.timeInMinutes += minutes; }

AnalyticsTimer::AnalyticsData AnalyticsTimer::GetData() {
  const Ref<AnalyticsTimerContext> context = AnalyticsTimerContext::Instance();
  if (context) return context->data;
  LogError("AnalyticsTimer ::: AnalyticsTimer is not initialized");
  return {};
}

int AnalyticsTimer::currentDayRelativeToInstallDate() {
  const Ref<AnalyticsTimerContext> context = AnalyticsTimerContext::Instance();
  return context ? context->dayAtStart : 0;
}
