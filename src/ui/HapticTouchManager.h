#pragma once

// What a touch feels like. A desktop can't vibrate, so the rim of the screen lights up for a moment instead, the
// brighter the harder the blow; players switch it off in the settings.
struct HapticTouchManager {
  static void LightHapticTouch() { Play(0.12f); }
  static void MediumHapticTouch() { Play(0.22f); }
  static void HeavyHapticTouch() { Play(0.4f); }

 private:
  friend struct NiceVibrationManager;
  static void Play(float strength);
  static void Shake(float strength);
};
