#pragma once

#include "widgets/SpendButton.h"

// One thing on a shelf of the store: its picture, how much it is, and a button beneath it.
class StoreCard : public Surface {
 public:
  // The picture is a pile: small for a richness of 0, large for 1.
  StoreCard(std::string icon, std::string amount, float richness = 0.5f);
  void OnCreate() override;
  // Adds a button that sells it for real money.
  Ref<Button> AddPrice(const std::string& price);
  template <class T, class... Args>
  Ref<T> AddButton(Args&&... args) {
    const Ref<T> button = Create<T>(std::forward<Args>(args)...);
    button->At({0.5f, 1}, {0, -18}, {244, 96});
    return button;
  }

  Ref<Text> amount, note;

 private:
  const std::string icon, firstAmount;
  const float richness;
};
