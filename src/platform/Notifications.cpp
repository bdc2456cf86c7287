#include "platform/Notifications.h"

#include "engine/Content.h"
#include "engine/Engine.h"
#include "engine/PerGame.h"
#include "engine/Preferences.h"
#include "engine/Texts.h"
#include "platform/Device.h"
#include "platform/ServiceDialog.h"

// Reminders are timers of the user's system: they outlive the game.
static constexpr const char *timer = "vellumtide-reminder-", *permission = "notifications_allowed";

static PerGame<std::map<int, Notifications::Notification>> scheduled;

void Notifications::AskPermission() {
  if (Engine::Get().options.headless || Preferences::Get().Has(permission)) return;
  ServiceDialog::Ask({"bell",
                      Tr("services", "reminders_title"),
                      Tr("services", "reminders_text"),
                      {Tr("services", "yes_please"), Tr("services", "no_thanks")}},
                     [](int choice, const std::string&) { SetPermission(choice == 0); });
}

void Notifications::SetPermission(bool isGranted) {
  Preferences::Get().Set(permission, int(isGranted));
  Preferences::Get().Flush();
}

bool Notifications::IsPermissionGranted() { return Preferences::Get().GetInt(permission) == 1; }

static bool CanReachDesktop() { return !Engine::Get().options.headless && Notifications::IsPermissionGranted(); }

static void StopTimers(const std::string& which) {
  if (CanReachDesktop()) Device::Run({"systemctl", "--user", "--quiet", "stop", timer + which + ".timer"});
}

static std::string Replace(std::string text, std::string_view what, std::string_view with) {
  for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size()) text.replace(at, what.size(), with);
  return text;
}

// A timer of the system calls the desktop's own service. It goes by the calendar, as other clocks stand still while the
// computer sleeps.
int Notifications::Schedule(const Notification& notification) {
  const int number = scheduled->empty() ? 1 : scheduled->rbegin()->first + 1;
  scheduled->emplace(number, notification);
  if (!CanReachDesktop()) return number;
  // The system would take a dollar sign for a variable, and the desktop an & or < in the text for markup.
  const std::string title = Replace(notification.title, "$", "$$");
  const std::string text = Replace(Replace(Replace(notification.text, "$", "$$"), "&", "&amp;"), "<", "&lt;");
  const std::string icon = Replace(std::filesystem::absolute(Content::Folder() / "icons/town_hall.svg"), "$", "$$");
  Device::Run({"systemd-run",
               "--user",
               "--quiet",
               "--collect",
               fmt::format("--unit={}{}", timer, number),
               fmt::format("--on-calendar=@{:.0f}", Time::Utc() + notification.seconds),
               "busctl",
               "--user",
               "--",
               "call",
               "org.freedesktop.Notifications",
               "/org/freedesktop/Notifications",
               "org.freedesktop.Notifications",
               "Notify",
               "susssasa{sv}i",
               "Vellumtide",
               "0",
               icon,
               title,
               text,
               "0",
               "0",
               "-1"});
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
