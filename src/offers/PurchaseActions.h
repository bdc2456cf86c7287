#pragma once

#include "offers/GenericOffers.h"

// The three ways to pay for an offer.

class Free_PurchaseAction : public IPurchaseAction {
 public:
  void Spend(const std::string& amount, const std::string& note, Success onSuccess, Failure onFailure) const override;
  std::string GetDisplayText(const std::string& amount) const override;
};

// An advert at this placement; as everywhere, who has a ticket needs no advert.
class RV_PurchaseAction : public IPurchaseAction {
 public:
  bool CanSpend(const std::string& amount) const override;
  void Spend(const std::string& amount, const std::string& note, Success onSuccess, Failure onFailure) const override;
  std::string GetDisplayText(const std::string& amount) const override;
};

// A product for real money. The store hears of the payment and hands the note back, perhaps after a restart.
class IAP_PurchaseAction : public IPurchaseAction {
 public:
  static constexpr const char* sellerName = "generic_offer";
  void Spend(const std::string& amount, const std::string& note, Success onSuccess, Failure onFailure) const override;
  std::string GetDisplayText(const std::string& amount) const override;
};
