#pragma once

// Older kinds of vibration with a switch of their own, the stored "hapticvalue": nothing is felt until somebody sets
// it.
struct NiceVibrationManager {
  static void TriggerDefault() { Play(0.22f); }
  static void TriggerVibrate() { Play(0.22f); }
  static void TriggerSelection() { Play(0.08f); }
  static void TriggerSuccess() { Play(0.22f); }
  static void TriggerWarning() { Play(0.3f); }
  static void TriggerFailure() { Play(0.4f); }
  static void TriggerLightImpact() { Play(0.12f); }
  static void TriggerMediumImpact() { Play(0.22f); }
  static void TriggerHeavyImpact() { Play(0.4f); }

 private:
  static void Play(float strength);
};
