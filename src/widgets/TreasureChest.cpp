#include "widgets/TreasureChest.h"

#include "ui/SoundController.h"

void TreasureChest::OnCreate() {
  Fill();
  // Darker than other shades, as a window full of words may lie beneath.
  Color shade = Theme::Get("shade");
  shade.a = 230;
  Create<Surface>(shade, 0)->Solid().CoverScreen();
  page = Create<Button>(Color{0, 0, 0, 0}, Color{0, 0, 0, 0}, 0);
  page->Thick(0).CoverScreen();
  page->object->name = "Chest";
  page->SetActive(false);
  page->onClick.Add(this, [this] {
    page->SetActive(false);
    hint->Hide();
    OnTap();
  });
  glow = Create<Surface>(Theme::Get("yellow"), 260);
  glow->At({0.5f, 0.5f}, {0, 60}, {520, 520}).SetAlpha(0);
  chest = Create<Image>("chest");
  chest->At({0.5f, 0.5f}, {0, 60}, {420, 420});
  hint = Create<Text>("", 46, Theme::Get("text light"));
  hint->Bold().Align(0.5f).At({0.5f, 0.5f}, {0, 380}, {900, 70});
  hint->Hide();
}

void TreasureChest::OnDestroy() { SoundController::StopSound(SoundController::Treasure_top_to_open_jump_loop); }

void TreasureChest::AskForTap(float seconds, const std::string& words) {
  After(Clock::Game, seconds, [this, words] {
    hint->Set(words);
    hint->Show();
    page->SetActive(true);
  });
}

void TreasureChest::JumpIn() {
  SoundController::PlaySound(SoundController::Treasure_entry);
  chest->object->SetLocalPosition({0, -1400, 0});
  MoveLocal(chest, {0, 0, 0}, 0.9f).Ease(Ease::OutBounce).Then([this] {
    SoundController::PlaySound(SoundController::Treasure_top_to_open_jump_loop);
    MoveLocal(chest, {0, -36, 0}, 0.225f).Repeat(-1, true);
  });
}

void TreasureChest::Open() {
  SoundController::StopSound(SoundController::Treasure_top_to_open_jump_loop);
  SoundController::PlaySound(SoundController::Treasure_open);
  StopTweens(chest);
  chest->object->SetLocalPosition({0, 0, 0});
  chest->SetIcon("chest_open");
  Scale(chest, 1.15f, 0.12f).Repeat(2, true);
  Animate(glow, 0, 0.35f, 0.5f, [glow = glow](float alpha) { glow->SetAlpha(alpha); });
}

Ref<Surface> TreasureChest::JumpOut(Vec2 place, Vec2 size, float delay) {
  const Ref<Surface> card = Create<Surface>(Theme::Get("panel"), 44);
  card->Shadow().At({0.5f, 0.5f}, place, size);
  card->object->SetLocalPosition({0, 10 - place.y, 0});
  card->object->SetLocalScale({0, 0, 1});
  Scale(card, 1, 0.5f).Ease(Ease::OutBack).Delay(delay);
  MoveLocal(card, {0, 0, 0}, 0.5f).Ease(Ease::OutBack).Delay(delay);
  return card;
}
