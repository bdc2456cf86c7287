#include "ui/SettingPanel.h"

#include "core/GameChapter.h"
#include "core/GameVersionInfoManager.h"
#include "core/LanguageHandler.h"
#include "core/SendMailCrossPlatform.h"
#include "economy/DataStructure.h"
#include "engine/Json.h"
#include "engine/Texts.h"
#include "missions/MissionHandler.h"
#include "platform/Device.h"
#include "platform/Publisher.h"
#include "platform/SocialLogin.h"
#include "save/ScopeExtensions.h"
#include "services/QuillmarshSetup.h"
#include "services/ZorrimAGSEventsHandler.h"
#include "ui/NotificationContentData.h"
#include "widgets/TownPicture.h"

static constexpr const char* settingDataKeyForSave = "setting_data";
static constexpr const char* helpPage = "https://vellumtide.example/help";
static constexpr const char* feedbackAddress = "mayor@vellumtide.example";

// Half way along the slider it sounds half as loud.
static float ToPart(float decibels) { return decibels <= -80 ? 0 : std::pow(10.0f, decibels / 40); }
static float ToDecibels(float part) { return part <= 0.01f ? -80 : 40 * std::log10(part); }

// How loud effects are now, in decibels. It isn't stored yet while the player moves the slider.
static PerGame<std::optional<float>> effects;

bool SettingPanel::IsSoundOn() { return effects->value_or(Stored().SFXValue) > -75; }

SettingData SettingPanel::Stored() { return SettingExtension::GetSettingObject<SettingData>(settingDataKeyForSave); }

void SettingPanel::ApplyStored() { Apply(Stored()); }

void SettingPanel::Apply(const SettingData& data) {
  const auto loudness = [](float decibels) { return ToPart(decibels) * ToPart(decibels); };
  *effects = data.SFXValue;
  Sound::SetGroupVolume(SoundGroup::Music, data.musicValue);
  Sound::SetGroupVolume(SoundGroup::Effects, loudness(data.SFXValue));
  Sound::SetGroupVolume(SoundGroup::Ambience, loudness(data.ambienceValue));
  SettingExtension::SetSettingValue("Haptic", int(data.isHapticOn));
}

void SettingPanel::Save() const { SettingExtension::SetSettingObject(settingDataKeyForSave, settingData); }

void SettingPanel::OnCreate() {
  BaseScreen::OnCreate();
  settingData = Stored();
}

void SettingPanel::Fill() {
  window->SetTitle(Tr("SettingsPanel", isChoosingLanguage ? "language" : "title"));
  window->Create<TownPicture>("municipality", 260.0f);
  if (isChoosingLanguage) return FillLanguages();
  AddVolume("music", "music", settingData.musicValue, [this](float part) { settingData.musicValue = part; });
  AddVolume("sound", "sounds", ToPart(settingData.SFXValue),
            [this](float part) { settingData.SFXValue = ToDecibels(part); });
  AddVolume("leaf", "ambience", ToPart(settingData.ambienceValue),
            [this](float part) { settingData.ambienceValue = ToDecibels(part); });
  AddSwitch("tap", "flash", settingData.isHapticOn, [this](bool on) {
    settingData.isHapticOn = on;
    Apply(settingData);
    Save();
  });
  // Shown from the moment when the game itself asks about reminders.
  if (NotificationContentData::IsNotificationEnable)
    AddSwitch("bell", "reminders", Notifications::IsPermissionGranted(), &Notifications::SetPermission);
  const auto addRow = [this] {
    const Ref<Row> row = window->content->Create<Row>(16);
    row->Stretch().SetSize({900, 116});
    return row;
  };
  if (*onAccount) {
    const bool isConnected = LoginDataScopeSwapper::IsFBLoginEnabled();
    if (isConnected && SocialLogin::IsLoggedIn()) {
      const Ref<InfoRow> row = window->content->Create<InfoRow>("people", SocialLogin::Name(), accountState.Get()());
      row->Every(Clock::Real, 1, 1, [row] { row->text->Set(accountState.Get()()); });
    }
    const char* text = isConnected ? "text_disconnect_facebook" : "text_connect_facebook";
    const Ref<Button> account = AddButton(addRow(), "<icon=cloud> " + Tr("SettingsPanel", text),
                                          isConnected ? "quiet" : "green", [this] { OnClickFBButton(); });
    account->Grow();
    account->object->name = "account";
  }
  const Ref<Row> first = addRow(), second = addRow();
  AddButton(first, "<icon=language> " + LanguageHandler::GetCurrentLocalName(), "quiet", [this] {
    isChoosingLanguage = true;
    FillAnew();
  })->Grow();
  AddButton(first, "<icon=lock> " + Tr("SettingsPanel", "privacy"), "quiet", [] { Publisher::ShowPrivacy(); })->Grow();
  foot = window->content->Create<SpecialDebugModeToggleButtonView>();
  foot->object->name = "Version";
  foot->Align(0.5f);
  // Says what opens. An address that was set from outside is shown itself: players can write it down if nothing opens.
  const auto tell = [foot = foot](const std::string& address) {
    foot->SetColor(Theme::Get("text")).Set(address);
    constexpr float untilWrittenDown = 15;
    foot->After(Clock::Real, untilWrittenDown, [foot] { foot->ShowVersion(); });
  };
  AddButton(second, "<icon=help> " + Tr("SettingsPanel", "help"), "quiet", [tell] {
    const std::string page = PersistentExtension::GetPersistentValue<std::string>("support_url", helpPage);
    Device::Open(page);
    tell(page == helpPage ? Tr("SettingsPanel", "help_opens") : page);
  })->Grow();
  AddButton(second, "<icon=mail> " + Tr("SettingsPanel", "feedback"), "quiet", [tell] {
    const std::string address = OnFeedbackButtonPressed();
    tell(address == feedbackAddress ? Tr("SettingsPanel", "feedback_opens") : address);
  })->Grow();
}

void SettingPanel::AddVolume(const std::string& icon, const std::string& key, float part,
                             std::function<void(float part)> set) {
  const Ref<InfoRow> row = window->content->Create<InfoRow>(icon, Tr("SettingsPanel", key));
  const Ref<Slider> slider = row->actions->Create<Slider>(0.0f, 1.0f);
  slider->object->name = key;
  slider->SetSize({470, 64});
  slider->SetQuietly(part);
  const auto showWhetherOff = [icon = row->image](float value) { icon->SetAlpha(value > 0.01f ? 1 : 0.3f); };
  showWhetherOff(part);
  slider->onChanged.Add(this, [this, showWhetherOff, set = std::move(set)](float value) {
    showWhetherOff(value);
    set(value);
    Apply(settingData);
  });
}

void SettingPanel::AddSwitch(const std::string& icon, const std::string& key, bool isOn,
                             std::function<void(bool isOn)> set) {
  const Ref<InfoRow> row = window->content->Create<InfoRow>(icon, Tr("SettingsPanel", key));
  const Ref<Toggle> toggle = row->actions->Create<Toggle>(isOn);
  toggle->object->name = key;
  toggle->onChanged.Add(this, std::move(set));
}

Ref<Button> SettingPanel::AddButton(const Ref<Component>& list, const std::string& text, const char* color,
                                    std::function<void()> click) {
  const Ref<Button> button = list->Create<Button>(color);
  button->AddLabel(text, 42);
  button->onClick.Add(this, std::move(click));
  return button;
}

void SettingPanel::OnClickFBButton() {
  onAccount.Get()([self = Ref<SettingPanel>(this)] {
    if (self && self->IsShown() && !self->isChoosingLanguage) self->FillAnew();
  });
}

void SettingPanel::FillLanguages() {
  for (const Language& language : Texts::Languages()) {
    const bool isSelected = language.code == Texts::Selected().code;
    const Ref<Button> button = AddButton(window->content, (isSelected ? "<icon=check> " : "") + language.name,
                                         isSelected ? "green" : "quiet", [this, code = language.code] {
                                           LanguageHandler::SetLocal(code);
                                           isChoosingLanguage = false;
                                           FillAnew();
                                         });
    button->object->name = language.englishName;
    button->SetSize({900, 116});
  }
}

// The cross leads back from the languages.
void SettingPanel::OnClickClose() {
  if (std::exchange(isChoosingLanguage, false)) return FillAnew();
  Hide();
  QuillmarshSetup::DisplayInterstitial("ExitSettings");
}

// The foot may still show an address from the last visit.
void SettingPanel::PrepareForInAnimation() {
  if (foot) foot->ShowVersion();
}

// However the window is closed.
void SettingPanel::PrepareForOutAnimation() { Save(); }

// --- Mail to the makers

std::string SettingPanel::GetGameData() {
  const GameVersionInfoManager::GameVersionInfo& version = GameVersionInfoManager::versionInfo();
  const Ref<DataStructure> wallet = DataStructure::Instance();
  return fmt::format(
      "Please do not change below information\nversion: v{}\nbuild: {}\nprestige: {}\nmissions: {}\nlanguage: "
      "{}\nplatform: Linux\ndevice: {}\n"
      "Trash: {}\nCash: {}\nGems: {}\nBizCash: {}\nAGS ID: {}\nFB linked: {}\n{}\n\n",
      version.version, version.build, GameChapter::CurrentPrestigeLevel() + 1,
      MissionHandler::Instance()->totalMission_Completed(), Device::Language(), Device::Model(),
      wallet->totalTrashTonCollected().ToString(), wallet->gameCurrency().ToString(), wallet->gems().ToString(),
      wallet->biz().ToString(), ZorrimAGSEventsHandler::playerId.Get(),
      LoginDataScopeSwapper::IsFBLoginEnabled() ? "True" : "False", *onNewTown ? (*onNewTown)() : "");
}

// Where mail goes may be set from outside: {"support_mails": "…", "title": "…"}.
std::string SettingPanel::OnFeedbackButtonPressed() {
  std::string address = feedbackAddress, subject = "Vellumtide - Feedback";
  const std::string config = PersistentExtension::GetPersistentValue<std::string>("support_mail_config", "#");
  boost::json::value json;
  if (config != "#" && TryParseJson(json, config, "support_mail_config") && json.is_object()) {
    const boost::json::value *mails = json.as_object().if_contains("support_mails"),
                             *title = json.as_object().if_contains("title");
    if (mails && title && mails->is_string() && title->is_string()) {
      address = std::string(mails->as_string());
      subject = std::string(title->as_string());
    }
  }
  SendMailCrossPlatform::SendEmail(address, subject, GetGameData());
  return address;
}
