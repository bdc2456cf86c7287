#pragma once

#include "engine/Enum.h"
#include "engine/Widget.h"

ENUM(CollectEffectType, Cash, Gems, BizCash, Moonstone)

// Icons that burst out of a place and fly to where they are kept: coins to their counter, a key to its chest. What they stand for was booked
// before. The place may be a widget or a thing of the world; without one it is the middle of the screen.
struct ParticleHandler {
  using Place = Ref<Component>;
  static void DisplayCollectionEffect(CollectEffectType type, const Place& from = {}, std::function<void()> callback = {});
  static void PlayCashCollectparticle(const Place& from, std::function<void()> callback = {});
  static void PlayGemsCollectparticle(const Place& from = {}) { DisplayCollectionEffect(CollectEffectType::Gems, from); }
  static void PlayTrashCollectparticle(const Place& from);
  static void PlayMissionKeyCollectParticle(const Place& from, const Ref<Widget>& target, std::function<void()> action);
  // Ten coins into the piggy bank, once no panel hides it.
  static void PlayPiggyBankEffect(const Ref<Widget>& target);

  // So many icons of one kind to any target; the callback runs once, when the first arrives.
  static void Fly(const std::string& icon, int count, const Place& from, const Ref<Widget>& target, std::function<void()> callback = {});
};
