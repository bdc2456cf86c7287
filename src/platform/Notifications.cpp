#include "platform/Notifications.h"

#include "engine/Engine.h"
#include "engine/PerGame.h"
#include "platform/Device.h"

// The user's own timers outlive the game.
static constexpr const char* timer = "vellumtide-reminder-";

static PerGame<std::map<int, Notifications::Notification>> scheduled;

static void StopTimers(const std::string& which) {
  if (Engine::Get().options.headless) return;
  Device::Run({"systemctl", "--user", "--quiet", "stop", timer + which + ".timer"});
}

int Notifications::Schedule(const Notification& notification) {
  const int number = scheduled->empty() ? 1 : scheduled->rbegin()->first + 1;
  scheduled->emplace(number, notification);
  if (Engine::Get().options.headless) return number;
  // A dollar sign would name a variable there.
  const auto plain = [](std::string text) {
    for (size_t at = 0; (at = text.find('$', at)) != text.npos; at += 2) text.insert(at, 1, '$');
    return text;
  };
  Device::Run({"systemd-run", "--user", "--quiet", "--collect", fmt::format("--unit={}{}", timer, number),
               fmt::format("--on-active={:.0f}s", notification.seconds), "notify-send", "--app-name=Vellumtide", "--",
               plain(notification.title), plain(notification.text)});
  return number;
}

void Notifications::Cancel(int number) {
  if (scheduled->erase(number)) StopTimers(std::to_string(number));
}

void Notifications::CancelAll() {
  scheduled->clear();
  StopTimers("*");
}

const std::map<int, Notifications::Notification>& Notifications::Scheduled() { return scheduled; }
