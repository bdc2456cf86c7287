#include "offers/PurchaseActions.h"

#include "economy/DataStructure.h"
#include "engine/Texts.h"
#include "services/AdsManager.h"
#include "store/StoreLogicAndController.h"

void Free_PurchaseAction::Spend(const std::string&, const std::string&, Success onSuccess, Failure) const {
  onSuccess();
}
std::string Free_PurchaseAction::GetDisplayText(const std::string&) const { return Tr("common", "common_text_free"); }

// --- For an advert

bool RV_PurchaseAction::CanSpend(const std::string&) const {
  return DataStructure::Instance()->IsTicketAvailable() || AdsManager::Instance()->HasRewardAdAvailable();
}

void RV_PurchaseAction::Spend(const std::string& amount, const std::string&, Success onSuccess,
                              Failure onFailure) const {
  if (DataStructure::Instance()->IsTicketAvailable()) {
    DataStructure::Instance()->AddTicket(-1);
    return onSuccess();
  }
  if (!AdsManager::Instance()->HasRewardAdAvailable()) return onFailure("video_not_available");
  AdsManager::Instance()->DisplayRewardAd(amount, std::move(onSuccess),
                                          [onFailure = std::move(onFailure)] { onFailure("advert_closed"); });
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
