#include "store/SpecialIapRow.h"

#include "core/GameManager.h"
#include "engine/Texts.h"
#include "progression/PrestigeHandler.h"
#include "services/AnalyticsTimer.h"
#include "ui/UIManager.h"

static Ref<StoreLogicAndController> Store() { return StoreLogicAndController::Instance(); }

SpecialIapRow::SpecialIapRow(SpecialIap index, std::string icon, const std::string& text, Place place)
    : InfoRow(std::move(icon), Tr("Store", text), Tr("Store", text + "_text")), index(index), place(place) {}

void SpecialIapRow::OnCreate() {
  InfoRow::OnCreate();
  button = actions->Create<Button>("yellow");
  button->object->name = "Buy " + Store()->Special(index).id;
  button->SetSize({230, 100});
  price = button->AddLabel("", 38, Theme::Get("text"));
  button->onClick.Add(this, [this] { Store()->DoIap(index, Describe()); });
  Store()->onIapDone.Add(this, [this](const std::string&) { Refresh(); });
  Refresh();
}

void SpecialIapRow::Refresh() {
  const bool isOwned = Store()->IsOwned(index);
  price->Set(isOwned ? Tr("Store", "text_purchased") : Store()->Special(index).defaultPrice());
  button->SetActive(!isOwned);
  if (place == Place::Panel) SetShown(!isOwned && PrestigeHandler::CurrentPrestigeLevel() > 0);
}

PromotionView SpecialIapRow::Describe() const {
  PromotionView offer;
  offer.triggered_by = TriggeredBy::direct_widget;
  offer.source = place == Place::Store ? Source::shop : Source::upgrade_page;
  offer.item_type = "iap_special";
  offer.offer_type = "single_one_time";
  offer.offer_name = "offer_popup_iap_" + Store()->Special(index).id;
  offer.store_SKU = Store()->Special(index).productId;
  offer.payment_currency = GameUpgradeCostSource::REAL_MONEY;
  return offer;
}

// --- No more adverts

std::string RemoveAdView::screenTitle() const { return Tr("Store", "no_ads"); }

void RemoveAdView::AnswerTheGame() {
  GameManager::Instance()->showRemoveAdView = [](const PriorityQueuePipeline::Item& item) {
    // Who has just begun is left alone.
    if (AnalyticsTimer::TotalMinutes() < 10) return item->End();
    const Ref<RemoveAdView> view = UIManager::GetScreen<RemoveAdView>();
    view->onScreenHide = [item](BaseScreen&) { item->End(); };
    view->Display();
  };
}

void RemoveAdView::Fill() {
  window->content->Create<SpecialIapRow>(SPECIAL_IAP_REMOVE_ADS, "no_ads", "no_ads", SpecialIapRow::Place::Store);
  Store()->onIapDone.Add(this, [this](const std::string&) { HideAndDestroy(); });
}
