#include "ui/NotificationContentData.h"

#include "core/ScriptableObjectProvider.h"
#include "economy/OfflineBaseData.h"
#include "engine/Engine.h"
#include "engine/Texts.h"
#include "ui/UIHandler.h"

static std::string Translate(const std::string& text, double hours) {
  return Texts::Has("Notifications", text) ? Tr("Notifications", text, hours) : text;
}

std::vector<Notifications::Notification> NotificationBuilder::BuildFinalNotifications(
    const NotificationConfig& config) {
  std::vector<Notifications::Notification> all;
  for (const NotificationConfig::NotificationBehaviour& behaviour : config.behaviour) {
    const auto group = std::ranges::find(config.groups, behaviour.groupId, &NotificationConfig::NotificationGroup::id);
    if (!behaviour.enable || group == config.groups.end() || group->entries.empty()) continue;
    std::vector<NotificationConfig::NotificationEntry> entries = group->entries;
    const bool isRandom = behaviour.selectionMode == SelectionMode::Random;
    if (isRandom) Engine::Get().random.Shuffle(entries);
    // A sequence begins anew after its last entry, up to a number that nobody would exceed. A random choice takes each
    // entry only once.
    constexpr int most = 20;
    const int count = std::min(behaviour.maxCap, isRandom ? int(entries.size()) : most);
    for (int i = 0; i < count; ++i) {
      const NotificationConfig::NotificationEntry& entry = entries[size_t(i) % entries.size()];
      const float minutes = behaviour.startInMinute + float(i) * behaviour.repeatInMinute;
      all.push_back(
          {Translate(entry.title, minutes / 60), Translate(entry.subtitle, minutes / 60), double(minutes) * 60});
    }
  }
  return all;
}

void NotificationContentData::OnFirstFrame() {
  Notifications::CancelAll();
  Start(AskPermission());
}

Routine NotificationContentData::AskPermission() {
  co_await Until([this] { return bool(IsNotificationEnable); });
  co_await UIHandler::WaitUntilIdle(3);
  Notifications::AskPermission();
}

void NotificationContentData::OnPause(bool paused) {
  Notifications::CancelAll();
  if (!paused || !IsNotificationEnable) return;
  auto config = ScriptableObjectProvider::Get<NotificationConfig>("local_notification_config");
  // Players who have hired the night shift get its reminders in place of the usual ones.
  const bool hasNightShift = BoolProperty("OfflineManagerHire");
  const std::string_view others = hasNightShift ? "pay" : "night_shift";
  std::erase_if(config.behaviour, [&](const auto& behaviour) { return behaviour.groupId == others; });
  const float workIsOver = ScriptableObjectProvider::Get<OfflineBaseData>("offline").Longest(hasNightShift);
  for (NotificationConfig::NotificationBehaviour& behaviour : config.behaviour) {
    if (behaviour.startInMinute <= 0) behaviour.startInMinute = workIsOver;
  }
  for (const Notifications::Notification& one : NotificationBuilder::BuildFinalNotifications(config))
    Notifications::Schedule(one);
}
