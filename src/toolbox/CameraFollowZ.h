/*
 * Remembers the distance to the truck when following begins and from then on sets its own z by it
 * late in the frame; x and y stay untouched.
 */
#pragma once

#include "engine/Component.h"

// Keeps its distance from a truck along z, or only ever goes towards lower z.
class CameraFollowZ : public Component {
 public:
  CameraFollowZ(Ref<Component> truck, bool wantToStopNegative) : truck(truck), wantToStopNegative(wantToStopNegative) {}
  void UpdateOffsetAtStarting() { shouldCameraStartFollow = false; }
  void UpdateOffset_AfterTruckReachAtCenter() {
    zOffset = Position().z - truck->Position().z;
    shouldCameraStartFollow = true;
  }
  void OnLateFrame() override {
    if (!shouldCameraStartFollow || !truck) return;
    Vec3 place = Position();
    const float wanted = truck->Position().z + zOffset;
    // With an offset of 5, a truck at 3 wants 8: from 10 this goes down to 8, but from 6 it stays.
    if (wantToStopNegative && place.z <= wanted) return;
    place.z = wanted;
    SetPosition(place);
  }

 private:
  Ref<Component> truck;
  const bool wantToStopNegative;
  float zOffset = 0;
  bool shouldCameraStartFollow = false;
};
