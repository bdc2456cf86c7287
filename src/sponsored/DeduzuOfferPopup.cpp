/*
 * Leads the player to a partner's offer with a chest to tap or skip, and a card with the partner's
 * words, logo and two buttons. The two widgets don't call each other: each raises events and then
 * goes away. The card is built from top to bottom in a column, measured, and only then given its
 * size. What the partner wrote passes through Plain() before it is drawn. A choice counts only
 * once the card has finished opening.
 */
#include "sponsored/DeduzuOfferPopup.h"

static constexpr const char* texts = "Offers";
static constexpr float cardWidth = 920, innerWidth = 800, largestHeight = 1500;

void DeduzuChestIntro::OnCreate() {
  TreasureChest::OnCreate();
  cross = Create<Button>(Theme::Get("veil"), Color(), 48);
  cross->object->name = "Close";
  cross->Thick(0).At({1, 0}, {-40, 150}, {96, 96});
  cross->Create<Image>("close")->At({0.5f, 0.5f}, {}, {50, 50});
  cross->onClick.Add(this, [this] {
    onSkipped.Raise();
    Destroy();
  });
  JumpIn();
  AskForTap(1.05f, Tr("missions", "open_chest"));
}

void DeduzuChestIntro::OnTap() {
  // The cross goes first, so that a chest already opening can't be skipped as well: either
  // onOpened or onSkipped comes, not both.
  cross->Hide();
  Open();
  JumpOut({0, -330}, {220, 200}, 0.1f)->Create<Image>("gift")->At({0.5f, 0.5f}, {}, {130, 130});
  After(Clock::Real, 0.75f, [this] {
    onOpened.Raise();
    FadeAway(this, 0.3f);
  });
}

// What others wrote, without our marks for icons and colours, and no longer than the card has room for.
static std::string Plain(const std::string& text, size_t most) {
  // The limit counts bytes, and a cut falls only before a new letter, so none is split. With most
  // = 3, "aéé" has 3 bytes after its first "é" and becomes "aé…".
  std::string plain;
  for (const char c : text) {
    const bool isNewLetter = (uint8_t(c) & 0xC0) != 0x80;
    if (isNewLetter && plain.size() >= most) return plain + "…";
    // Control characters, line breaks among them, become spaces. The cast matters: where char is
    // signed, the bytes of letters beyond ASCII are negative and would count as control characters
    // too.
    plain += c == '<' ? std::string("‹") : std::string(1, uint8_t(c) < ' ' ? ' ' : c);
  }
  return plain;
}

void DeduzuOfferPopup::OnCreate() {
  Fill();
  Create<Surface>(Theme::Get("shade"), 0)->Solid().CoverScreen();
  const Ref<Surface> card = Create<Surface>(Theme::Get("panel"), Theme::Size("panel corner"));
  column = card->Create<Column>(24, Vec2{60, 0});
  column->Fill(0, 96, 0, 40);
  AddWords(Tr(texts, "deduzu_sponsored"), 60, 30, "text soft");
  AddWords(offer->creative.offer_text, 90, 58, "text", true);
  if (offer->logo) AddLogo();
  AddWords(offer->creative.description_text, 220, 36, "text");
  AddButtons();
  // Must come after the last row was added, as the column is measured here. The 136 are the 96 and
  // 40 that Fill() left free.
  const float height = column->Wanted().y + 136;
  card->Shadow().Solid().At({0.5f, 0.5f}, {0, 30}, {cardWidth, height});

  const Ref<Surface> ribbon = card->Create<Surface>(Theme::Get("red"), 40);
  ribbon->Paint("red").At({0.5f, 0}, {0, -56}, {640, 116});
  ribbon->Create<Text>(Tr(texts, "deduzu_title"), 54, Theme::Get("text light"))->Bold().Align(0.5f).Fill(40, 4, 40, 14);

  // Shrinks a card that is too tall but never enlarges one: a height of 2000 gives 0.75.
  const float whole = std::min(1.0f, largestHeight / height);
  card->object->SetLocalScale({0.3f, 0.3f, 1});
  Animate(card, 0, 1, 0.14f, [card](float alpha) { card->SetAlpha(alpha); }).On(Clock::Real);
  Scale(card, whole, 0.35f).On(Clock::Real).Ease(Ease::OutBack).Then([this] {
    // Until the card has grown to its full size, Close() ignores the buttons, so a tap meant for
    // what was there before decides nothing.
    isOpen = true;
    onShown.Raise();
  });
}

void DeduzuOfferPopup::AddWords(const std::string& words, size_t most, float size, std::string_view color,
                                bool isBold) {
  if (words.empty()) return;
  const Ref<Text> text = column->Create<Text>(Plain(words, most), size, Theme::Get(color));
  text->Align(0.5f).Wrap().SetSize({innerWidth, 0});
  if (isBold) text->Bold();
}

void DeduzuOfferPopup::AddLogo() {
  const std::string& color = offer->creative.logo_background_color;
  const Ref<Surface> frame = column->Create<Surface>(
      Color::Parse(color.starts_with('#') ? color : "#" + color).value_or(Color{255, 255, 255, 255}));
  frame->Border(6, Theme::Get("panel edge")).SetSize({640, 287});
  const Vec2 size{float(offer->logo->width), float(offer->logo->height)};
  // The tighter side decides, and the proportions stay: 600 by 300 gives min(0.95, 0.72) and is
  // drawn 430 by 215. Small logos are enlarged the same way.
  const float zoom = std::min(568 / size.x, 215 / size.y);
  const Ref<Image> logo = frame->Create<Image>();
  logo->SetPicture(offer->logo);
  logo->At({0.5f, 0.5f}, {}, {size.x * zoom, size.y * zoom});
}

void DeduzuOfferPopup::AddButtons() {
  const auto wordsOr = [](const std::string& words, const char* otherwise) {
    return words.empty() ? Tr(texts, otherwise) : Plain(words, 80);
  };
  const Ref<Button> claim = column->Create<Button>("green");
  claim->object->name = "Claim";
  claim->SetSize({600, 140});
  claim->AddLabel(wordsOr(offer->creative.button_text, "deduzu_claim"), 54);
  claim->onClick.Add(this, [this] { Close(onClaim); });
  AddWords(offer->creative.disclaimer_text, 300, 26, "text soft");
  // The Escape key looks for a button of this name.
  const Ref<Button> exit = column->Create<Button>(Color{0, 0, 0, 0});
  exit->object->name = "Close";
  exit->Thick(0).SetSize({innerWidth, 84});
  const std::string words = wordsOr(offer->creative.exit_text, "deduzu_not_now");
  exit->AddLabel(words, 34, Theme::Get("text soft"));
  exit->Create<Surface>(Theme::Get("text soft"), 0)
      ->At({0.5f, 0.5f}, {0, 18}, {std::min(innerWidth - 16, TextWidth(words, 34, true)), 3});
  exit->onClick.Add(this, [this] { Close(onDismiss); });
}

void DeduzuOfferPopup::Close(const Event<>& decision) {
  // Reads and clears the flag in one step, so a second tap during the fade can't raise another
  // decision.
  if (!std::exchange(isOpen, false)) return;
  FadeAway(this, 0.2f);
  decision.Raise();
}
