#pragma once

#include "engine/Component.h"

// Each has its own loudness.
enum class SoundGroup : uint8_t { Music, Effects, Ambience };

// Plays content/sounds/NAME.sound. Without a sound device it is silent, but knows all the same when it would be over.
class Sound : public Component {
 public:
  explicit Sound(std::string name, SoundGroup group = SoundGroup::Effects);

  // From its beginning, even when it is playing.
  void Play();
  void Stop();
  bool IsPlaying() const;
  // From 0, which is silent, to 1, as loud as its group is.
  void SetVolume(float part);
  void SetMuted(bool muted) { SetVolume(muted ? 0 : 1); }

  void OnPause(bool paused) override;
  void OnDestroy() override { Stop(); }

  static void SetGroupVolume(SoundGroup group, float part);

  // For the game's start and end: without the device nothing is heard.
  static void OpenDevice();
  static void CloseDevice();

 private:
  struct Clip;
  friend struct SoundDevice;

  void Begin();

  std::shared_ptr<Clip> clip;
  SoundGroup group;
  float volume = 1;
  // When it began, in real time; empty before it is played and after it is stopped.
  std::optional<double> begin;
};
