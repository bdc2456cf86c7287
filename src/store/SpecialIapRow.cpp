#include "store/SpecialIapRow.h"

#include "core/GameChapter.h"
#include "core/GameManager.h"
#include "core/ScriptableObjectProvider.h"
#include "economy/OfflineBaseData.h"
#include "engine/Texts.h"
#include "store/PurchaseReports.h"
#include "ui/PromoPopupGate.h"
#include "ui/ShowWhenIdle.h"
#include "widgets/SmallWidgets.h"

static Ref<StoreLogicAndController> Store() { return StoreLogicAndController::Instance(); }

// The night shift's text names the hours with it and without.
static std::string Describe(const std::string& text) {
  const OfflineBaseData& away = ScriptableObjectProvider::Get<OfflineBaseData>("offline");
  return Tr("Store", text + "_text", away.Longest(true) / 60, away.Longest(false) / 60);
}

SpecialIapRow::SpecialIapRow(SpecialIap index, std::string icon, const std::string& text, Place place)
    : QuietRow(std::move(icon), Tr("Store", text), Describe(text)), index(index), place(place) {}

void SpecialIapRow::OnCreate() {
  QuietRow::OnCreate();
  button = actions->Create<Button>("yellow");
  button->object->name = "Buy " + Store()->Special(index).id;
  button->SetSize({230, 100});
  price = button->AddLabel("", 38, Theme::Get("text"));
  button->onClick.Add(this, [this] { Store()->DoIap(index, offer); });
  Store()->onIapDone.Add(this, [this](const std::string&) { Refresh(); });
  onUnfolded.Add(this, &SpecialIapRow::ReportAsSeen);
  // A panel isn't filled anew, so the row looks by itself whether the player's first hour is over.
  if (place == Place::Panel) Every(Clock::Real, 60, 60, [this] { Refresh(); });
  Refresh();
  OnEnable();
}

void SpecialIapRow::OnEnable() {
  if (!price) return;
  Unfold(place != Place::Panel);
  if (IsUnfolded()) ReportAsSeen();
}

// What was bought while the panel was open is gone when it opens again.
void SpecialIapRow::OnDisable() {
  if (price) Refresh();
}

void SpecialIapRow::Refresh() {
  const bool isOwned = Store()->IsOwned(index);
  price->Set(isOwned ? Tr("Store", "text_purchased") : Store()->Special(index).defaultPrice());
  button->SetActive(!isOwned);
  button->SetShown(isOwned || Store()->Sells(index));
  // Any purchase has switched adverts off already.
  if (index == SPECIAL_IAP_REMOVE_ADS && !isOwned && GameManager::Instance()->isAnyIapDone)
    text->Set(Tr("Store", "no_ads_already"));
  if (place == Place::Panel)
    ShowNextTime(*this, !isOwned && GameChapter::CurrentPrestigeLevel() > 0 && !PromoPopupGate::IsPlayerNew());
}

void SpecialIapRow::ReportAsSeen() {
  if (place == Place::Store || !IsVisible() || Store()->IsOwned(index)) return;
  const Source source = place == Place::Panel ? Source::upgrade_page
                        : place == Place::Hub ? Source::hub
                                              : Source::pop_up;
  offer = PurchaseReports::ShowOffer(index, source,
                                     place == Place::PopUp ? "offer_popup_removead_using_iap_" : "offer_popup_iap_");
}

// --- No more adverts

void RemoveAdView::AnswerTheGame() {
  GameManager::Instance()->showRemoveAdView = [](const PriorityQueuePipeline::Item& asked) {
    if (PromoPopupGate::IsPlayerNew() || Store()->IsOwned(SPECIAL_IAP_REMOVE_ADS)) return asked->End();
    Store()->Start(ShowWhenIdle<RemoveAdView>(asked, [] { return !Store()->IsOwned(SPECIAL_IAP_REMOVE_ADS); }));
  };
}

void RemoveAdView::Fill() {
  window->SetTitle(Tr("Store", "no_ads"));
  window->content->Create<SpecialIapRow>(SPECIAL_IAP_REMOVE_ADS, "no_ads", "no_ads", SpecialIapRow::Place::PopUp);
  Store()->onIapDone.Add(this, [this](const std::string&) { HideAndDestroy(); });
}
