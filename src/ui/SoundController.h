#pragma once

#include "engine/Sound.h"

// All sounds of the game scene, for everyone: SoundController::PlaySound(SoundController::levelUp).
class SoundController : public Component {
 public:
  void OnCreate() override;

  // Nothing begins before the bars and panels are there, nor while the player has effects switched off.
  static void PlaySound(const Ref<Sound>& sound, float volume = 1);
  static void PlayCowSound_WithoutTap(const Ref<Sound>& sound) { PlaySound(sound); }
  static void StopSound(const Ref<Sound>& sound);
  static bool isplaying(const Ref<Sound>& sound) { return sound && sound->IsPlaying(); }

  static inline Ref<Sound> BgPlay, TapSound, levelUp, confettie, skipTime, dialogue, cashcollection, speech_1, speech_2,
      truckStart, helicopter, drone, managerAudioSource, meteorClip, moonStoneCollectAudioSource, Chapter_loop,
      Trash_Chapter_start, Treasure_entry, Treasure_open, Treasure_top_to_open_jump_loop, Trophy_Entry, TownLife;
};
