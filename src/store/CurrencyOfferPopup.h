#pragma once

#include "store/StoreLogicAndController.h"
#include "ui/AbstractPopup.h"

class StoreCard;

// Sells the currency that the player has just run short of. Any purchase closes it.
class CurrencyOfferPopup : public AbstractPopup {
 public:
 protected:
  struct Kind {
    // Texts, icon, and what analytics call it: the item, and a name with a place for the amount.
    const char *key, *icon, *item, *uiName;
    std::optional<IdleCurrency> PromotionView::*amount;
    Currency currency;
  };
  explicit CurrencyOfferPopup(const Kind& kind) : kind(kind) {}
  void Fill() override;
  virtual void AddOffers() = 0;
  void AddPack(const StoreBaseData::DiamondsData& pack, float richness);
  void AddAdvert(int amount, const char* placement);
  // Gives the player what an advert or gems have paid for.
  void Give(int amount, PromotionView sold);
  PromotionView Describe(int amount, const std::string& way) const;
  Ref<StoreCard> AddCard(int amount, float richness);

  const Kind kind;
  Ref<Widget> shelf;
};

// Offers packs of gems, and every second time gems for an advert.
class GemOfferPopup : public CurrencyOfferPopup {
 public:
  explicit GemOfferPopup(bool displayGemAdOffer);
  void AddOffers() override;

 private:
  const bool displayGemAdOffer;
};

// Offers business cash for an advert, for gems, and as a pack for real money: each time another one of three.
class BizCashOfferPopup : public CurrencyOfferPopup {
 public:
  explicit BizCashOfferPopup(size_t iapIndex);
  void AddOffers() override;

 private:
  const size_t iapIndex;
};

class MoonStoneOfferPopup : public CurrencyOfferPopup {
 public:
  MoonStoneOfferPopup();
  void AddOffers() override;
};

// Opens these popups when the player can't pay for something.
class GemOfferPopupLogic : public Component {
 public:
  void OnCreate() override;

 private:
  bool displayGemAdOffer = false;
  size_t iapIndex = 0;
};
