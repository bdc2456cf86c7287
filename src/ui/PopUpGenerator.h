#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Component.h"

// What rises from a thing of the world: texts that tell what it has earned, and bursts that tell that it has become
// better.
struct PopUpGenerator {
  static void Popup(const Ref<Component>& where, IdleCurrency cash) { Popup(where, cash.ToShortString()); }
  static void Popup(const Ref<Component>& where, const std::string& cash);
  static void Popup_BizCash(const Ref<Component>& where, const std::string& biz);
  // These two show just the text that they are given. A hint is small, as it is a whole sentence.
  static void PopupFromSuperClener(const Ref<Component>& where, const std::string& text);
  static void PopupHint(const Ref<Component>& where, const std::string& text);
  // Tells how many people have moved in.
  static void ShowCitizenParticle(const Ref<Component>& where, const std::string& people);

  // A ring, stars and confetti. The scale 1 fits a house.
  static void ShowHouseUpgradeParticle(const Ref<Component>& where, Vec3 offset = {}, float scale = 1);
  // A smaller burst without confetti, for a bin or a pile.
  static void ShowTrashUpgradeParticle(const Ref<Component>& where);
};
