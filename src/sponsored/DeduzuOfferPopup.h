#pragma once

#include "sponsored/DeduzuApi.h"
#include "widgets/TreasureChest.h"

// The chest before a partner's card, where the moment brings none of its own.
class DeduzuChestIntro : public TreasureChest {
 public:
  void OnCreate() override;
  Event<> onOpened, onSkipped;

 protected:
  void OnTap() override;

 private:
  Ref<Button> cross;
};

// A partner's offer on a card, plainly called sponsored: the player takes it, and its page opens, or he doesn't.
class DeduzuOfferPopup : public Widget {
 public:
  explicit DeduzuOfferPopup(std::shared_ptr<const DeduzuOffer> offer) : offer(std::move(offer)) {}
  void OnCreate() override;
  // All of the screen is taken: neither a window nor a lesson may come over it.
  bool TakesTouch() const override { return true; }
  // onShown comes when the card is there, and then one of the others, once.
  Event<> onShown, onClaim, onDismiss;

 private:
  void AddWords(const std::string& words, size_t most, float size, std::string_view color, bool isBold = false);
  void AddLogo();
  void AddButtons();
  void Close(const Event<>& decision);

  const std::shared_ptr<const DeduzuOffer> offer;
  Ref<Column> column;
  bool isOpen = false;
};
