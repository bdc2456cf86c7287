#pragma once

#include "engine/Model.h"
#include "engine/Record.h"

// A heap of litter on the ground. It belongs to the worker who takes it until it is clean.
class TrashPatch : public Component {
 public:
  explicit TrashPatch(int look) : look(look), size(1.5f + 0.12f * float(look % 4)) {}
  void OnCreate() override;
  // Shrinks away within so many seconds. It counts as clean at once, also after a restart.
  void Clean(float seconds);
  // What is left of it lies there until somebody goes on.
  void StopCleaning() { change.Stop(); }
  // The litter lies there again.
  void HardResetPatch();

  bool inUse = false, markAsClean = false;

 private:
  const int look;
  const float size;
  // It shrinks or grows.
  Tween change;
};

// All litter of a chapter that one kind of worker fetches: cleaners in the streets, aircraft on open ground. When
// everything is clean something lies about again.
class TrashPatches : public Component {
 public:
  // `by` is who fetches the litter, as the map of the town says; `key` is the name under which it is stored.
  TrashPatches(std::string by, std::string key) : by(std::move(by)), key(std::move(key)) {}
  void OnCreate() override;
  // Takes a patch by chance that nobody else has; empty when all are taken.
  Ref<TrashPatch> GetTrashPatch();
  // Takes the nearest one, which gets dirty again if it was clean.
  Ref<TrashPatch> GetPatchNear(Vec3 place);
  void CleanAllPatch();
  static int GetTrashReappearTime();
  void Save() const;

  std::vector<Ref<TrashPatch>> patches;

 private:
  Ref<TrashPatch> Pick(bool clean) const;
  static Ref<TrashPatch> Take(const Ref<TrashPatch>& patch);
  const std::string by, key;
};
