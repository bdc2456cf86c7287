#pragma once

#include "engine/Animator.h"
#include "engine/Follower.h"

// The dump yard's small loader: it lifts trash off a heap and drops it beside the truck that waits for it. Who calls it
// while it works calls in vain.
class TruckLoader : public Component {
 public:
  enum class LoaderState { Free, InWork };
  // To the heap, from there to the truck, and back to its place.
  explicit TruckLoader(std::array<Spline, 3> paths) : currentPath(std::move(paths)) {}
  void OnCreate() override;
  void Init();

  Event<> onReachAtTrash, trashPlaced;
  LoaderState loaderState = LoaderState::Free;
  // Seconds for each way.
  float path1Time = 1.6f, path2Time = 1.2f, path3Time = 1.4f;

 private:
  Routine Work();
  const std::array<Spline, 3> currentPath;
  Ref<Follower> follower;
  Ref<Animator> anim;
};
