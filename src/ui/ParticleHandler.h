#pragma once

#include "economy/GameCurrencyChangeArgs.h"
#include "engine/Widget.h"

ENUM(CollectEffectType, Cash, Gems, BizCash, Moonstone)

// Icons that burst out of a place and fly to where they are kept: coins to their counter, a key to its chest. What they
// stand for was booked before. The place may be a widget or a thing of the world; without one it is the middle of the
// screen.
struct ParticleHandler {
  using Place = Ref<Component>;
  // A whole pile, from the middle of the screen.
  static void DisplayCollectionEffect(CollectEffectType type);
  static void PlayCashCollectparticle(const Place& from, std::function<void()> callback = {});
  // As many as the player gets.
  static void PlayGemsCollectparticle(const Place& from, int count);
  // What a thing of the town has earned rises as a text, and from there a few coins go to their counter.
  static void PlayEarnedCash(const Place& text);
  static void PlayTrashCollectparticle(const Place& from);
  static void PlayMissionKeyCollectParticle(const Place& from, const Ref<Widget>& target, std::function<void()> action);
  // The callback runs when the moonstone arrives.
  static void PlayMoonStoneCollectparticle(const Place& from, std::function<void()> callback);
  // What was paid jumps out of the button.
  static void InstantiateparticleOnUpgrade(const Ref<Widget>& button, Currency paid = Currency::Money);
};

struct CoinFlyEffectUI {
  // Ten coins into the piggy bank, once no panel hides it.
  static void PlayEffect(const Ref<Widget>& target);
};
