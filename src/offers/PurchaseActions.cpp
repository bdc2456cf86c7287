#include "offers/PurchaseActions.h"

#include "economy/DataStructure.h"
#include "engine/Engine.h"
#include "engine/Texts.h"
#include "platform/Adverts.h"
#include "store/StoreLogicAndController.h"

void Free_PurchaseAction::Spend(const std::string&, const std::string&, Success onSuccess, Failure) const {
  onSuccess();
}
std::string Free_PurchaseAction::GetDisplayText(const std::string&) const { return Tr("common", "common_text_free"); }

// --- For an advert

namespace {
// The one that is being watched. It ends as it's closed: rewarded before that, or not at all.
struct Watched {
  Watched() {
    Adverts::Get().onRewarded.Add(&Engine::Get().Process(), [this](const std::string& seen) {
      if (seen == placement) End(onSuccess);
    });
    Adverts::Get().onClosed.Add(&Engine::Get().Process(), [this](AdvertUnit unit) {
      if (unit == AdvertUnit::Rewarded)
        End([failure = onFailure] {
          if (failure) failure("advert_closed");
        });
    });
  }
  void End(std::function<void()> outcome) {
    const bool isWatched = bool(onSuccess);
    onSuccess = {};
    onFailure = {};
    if (isWatched) outcome();
  }
  std::string placement;
  std::function<void()> onSuccess;
  std::function<void(const std::string&)> onFailure;
};
PerGame<Watched> watched;
}  // namespace

bool RV_PurchaseAction::CanSpend(const std::string&) const {
  return DataStructure::Instance()->IsTicketAvailable() || Adverts::Get().HasRewarded();
}

void RV_PurchaseAction::Spend(const std::string& amount, const std::string&, Success onSuccess,
                              Failure onFailure) const {
  if (DataStructure::Instance()->IsTicketAvailable()) {
    DataStructure::Instance()->AddTicket(-1);
    return onSuccess();
  }
  if (!Adverts::Get().HasRewarded()) return onFailure("video_not_available");
  watched->placement = amount;
  watched->onSuccess = std::move(onSuccess);
  watched->onFailure = std::move(onFailure);
  Adverts::Get().ShowRewarded(amount);
}

std::string RV_PurchaseAction::GetDisplayText(const std::string&) const {
  return DataStructure::Instance()->IsTicketAvailable() ? Tr("Offers", "price_ticket") : Tr("Offers", "price_advert");
}

// --- For money

void IAP_PurchaseAction::Spend(const std::string& amount, const std::string& note, Success, Failure onFailure) const {
  StoreLogicAndController::PurchaseInitiateArgs purchase{
      .productId = amount, .rewardInfoId = sellerName, .seller = sellerName, .note = note};
  purchase.failureCallback = [onFailure = std::move(onFailure)](PurchaseFailure reason) {
    onFailure(EnumName(reason));
  };
  StoreLogicAndController::Instance()->DoIap(std::move(purchase));
}

std::string IAP_PurchaseAction::GetDisplayText(const std::string& amount) const { return Shop::PriceText(amount); }
