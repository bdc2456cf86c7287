/*
 * Sets up a red, shadowed surface and, on creation, puts one bold, wrapped and translated text
 * into it.
 */
#include "save/SavingNotice.h"

#include "engine/Texts.h"

SavingNotice::SavingNotice() : Surface(Theme::Get("red")) {}

void SavingNotice::OnCreate() {
  Thick(Theme::Get("red dark")).Shadow().At({0.5f, 0}, {0, 230}, {900, 130});
  Create<Text>(Tr("save", "trouble"), Theme::Size("body"), Theme::Get("text light"))
      ->Bold()
      .Wrap()
      .Align(0.5f)
      .Fill(24, 8, 24, 18);
}
