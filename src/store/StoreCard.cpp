#include "store/StoreCard.h"

StoreCard::StoreCard(std::string icon, std::string amount, float richness)
    : Surface(Theme::Get("row"), 30), icon(std::move(icon)), firstAmount(std::move(amount)), richness(richness) {
  SetSize({280, 350});
}

void StoreCard::OnCreate() {
  // A pile that grows, so that no two packs of a shelf look alike.
  static constexpr Vec2 places[] = {{0, 14}, {-52, 14}, {52, 14}, {-26, -14}, {26, -14}, {0, -42}};
  const int count = 1 + int(std::lround(richness * float(std::size(places) - 1)));
  const float size = count == 1 ? 104.0f : 88.0f, beside = count == 2 ? 26.0f : 0.0f;
  for (int i = count - 1; i >= 0; --i) Create<Image>(icon)->At({0.5f, 0}, places[i] + Vec2{beside, 42}, {size, size});
  amount = Create<Text>(firstAmount, 44);
  amount->Bold().Align(0.5f).At({0.5f, 0}, {0, 150}, {264, 56});
  note = Create<Text>("", 28, Theme::Get("text soft"));
  note->Align(0.5f).At({0.5f, 0}, {0, 203}, {264, 36});
}

Ref<Button> StoreCard::AddPrice(const std::string& price) {
  const Ref<Button> button = AddButton<Button>("yellow");
  button->AddLabel(price, 40, Theme::Get("text"));
  return button;
}
