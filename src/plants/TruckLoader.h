#pragma once

#include "engine/Animator.h"
#include "engine/Follower.h"

// A yard's small loader: it lifts trash off a heap and drops it beside the truck that waits for it. Calling it while it
// works does nothing.
class TruckLoader : public Component {
 public:
  enum class LoaderState { Free, InWork };
  // Its place, and where it stands at the heap and at the truck, all seen from the yard.
  TruckLoader(const Pose& yard, Vec3 home, Vec3 heap, Vec3 truck);
  void OnCreate() override;
  void Init();

  Event<> onReachAtTrash, trashPlaced;
  LoaderState loaderState = LoaderState::Free;
  // Seconds for each way.
  float path1Time = 1.6f, path2Time = 1.2f, path3Time = 1.4f;
  // From its start until it drops the trash.
  float SecondsToDrop() const { return path1Time + liftTime + path2Time; }

 private:
  static constexpr float liftTime = 0.7f;
  Routine Work();
  const std::array<Spline, 3> currentPath;
  Ref<Follower> follower;
  Ref<Animator> anim;
};
