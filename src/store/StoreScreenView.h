#pragma once

#include "store/StoreLogicAndController.h"
#include "ui/BaseScreen.h"
#include "widgets/Shelf.h"

// The store: today's gifts, what works for ever, and packs of every currency.
class StoreScreenView : public BaseScreen {
 public:
  StoreScreenView();
  std::string screenTitle() const override { return "Store Panel"; }
  void OnIapPurchased(const std::string& localID) override;

 protected:
  void Fill() override;
  void PrepareForInAnimation() override { SetPromotionViewData(); }
  void OnClickClose() override;

 private:
  // In a wide window sections stand side by side, each below its own title.
  void AddSection();
  void AddTitle(const std::string& title);
  Ref<Widget> AddCards(int columns = 3, float height = 350);
  void AddGifts();
  void AddSubscription();
  void AddSpecials();
  void AddSpecial(SpecialIap index, const char* icon, const std::string& text);
  void AddPacks(const std::string& title, const char* icon, const std::vector<StoreBaseData::DiamondsData>& packs,
                std::optional<Currency> currency);
  void AddTimeTravel();
  void AddTickets();
  // Tells analytics what the player is shown.
  void SetPromotionViewData();

  Ref<Shelf> shelf;
  Ref<Column> section;
};
