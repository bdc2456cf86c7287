#pragma once

#include "platform/Device.h"
#include "ui/IsometricCameraTouchControl.h"

// The camera can't be dragged while this is shown.
class LockComponent : public Component {
 public:
  void OnEnable() override {
    MultiSystemLockMechanism& lock = IsometricCameraTouchControl::Instance()->lock;
    cameraLock = lock.GetLock(Device::NewId());
    cameraLock->lockEnable = true;
    cameraLock->UpdateLock();
  }
  void OnDisable() override {
    if (const auto camera = IsometricCameraTouchControl::Instance()) camera->lock.RemoveLock(cameraLock);
  }

 private:
  MultiSystemLockMechanism::Lock cameraLock;
};
