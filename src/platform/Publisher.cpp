#include "platform/Publisher.h"

#include "engine/Engine.h"
#include "engine/Format.h"
#include "engine/PerGame.h"
#include "engine/Preferences.h"
#include "engine/Texts.h"
#include "platform/Adverts.h"
#include "platform/Device.h"
#include "platform/Journal.h"
#include "platform/ServiceDialog.h"
#include "platform/Shop.h"

Publisher& Publisher::Get() {
  static PerGame<Publisher> publisher;
  return publisher;
}

void Publisher::Initialize() {
  if (std::exchange(wasStarted, true)) return;
  Tweens::After(&Engine::Get().Process(), Clock::Real, 0.1f, [this] {
    isReady = true;
    Adverts::Get().SetAvailable(true);
    Shop::Get().SetAvailable(true);
    onReady.Raise();
  });
}

void Publisher::Send(const std::string& name, boost::json::object details) {
  Journal::Add("publisher", name, std::move(details));
}

// A value that is made when it is first asked for, and kept from then on.
static std::string Kept(const char* key, const std::function<std::string()>& make) {
  Preferences& preferences = Preferences::Get();
  if (!preferences.Has(key)) {
    preferences.Set(key, boost::json::string(make()));
    preferences.Flush();
  }
  return preferences.GetText(key);
}

std::string Publisher::UserId() { return Kept("publisher_user_id", Device::NewId); }

std::string Publisher::InstallDate() {
  return Kept("publisher_install_date", [] { return DateText(Time::Utc()); });
}

void Publisher::ShowPrivacy() {
  ServiceDialog::Ask(
      {"info", Tr("services", "privacy_title"), Tr("services", "privacy_text"), {Tr("services", "close")}}, {});
}
