#pragma once

#include "core/Module.h"
#include "core/MultiSystemLockMechanism.h"
#include "core/Singleton.h"
#include "engine/Camera.h"
#include "engine/Record.h"

// What the camera may show in each chapter: content/tuning/camera.json. More of the town opens with its buildings.
struct CameraDataScriptable {
  struct CameraRangeData {
    // The one-time trigger that opens this range; the first range needs none.
    std::string triggerId;
    std::array<float, 2> cameraRangeForX{}, cameraRangeForZ{}, cameraZoomRange{};
    float defaultZoom = 0;
    FIELDS(triggerId, cameraRangeForX, cameraRangeForZ, cameraZoomRange, defaultZoom)
  };
  struct CameraData {
    std::array<float, 2> defaultPosition{};
    std::vector<CameraRangeData> cameraRangeDatas{CameraRangeData()};
    FIELDS(defaultPosition, cameraRangeDatas)
  };
  // By chapter.
  std::vector<CameraData> cameraDatas{CameraData()};
  FIELDS(cameraDatas)
};

// The player's hand on the camera: a finger drags the town, two fingers or the wheel zoom, and buildings call it to
// themselves. Its place is given by the point of the ground in the middle of the picture.
class IsometricCameraTouchControl : public SingletonBaseController<IsometricCameraTouchControl> {
 public:
  void OnCreate() override;
  void OnFrame() override;

  // Glides to a place. Under an open panel the place stands in the free upper part of the screen.
  void LerpWithTween(Vec3 target, float seconds, std::function<void()> done = {});
  // Glides to a place at an even pace.
  void LerpWithTween_FTUE(Vec3 target, float seconds, std::function<void()> done = {});
  void KillTween() { glide.Stop(); }
  // Half the height of the picture in metres. ResetZoom goes back to the size that the player has chosen.
  void ZoomToFov(float size, float seconds = 1);
  // Shows a building, as near as it needs to be seen.
  void FocusOn(Vec3 place, float size) { LerpWithTween(place, 1), ZoomToFov(size); }
  // Back to where the chapter begins.
  void GoHome() { FocusOn(Home(), Limits().defaultZoom), ownSize = Limits().defaultZoom; }
  void ZoomToFov_FTUE(float size, float seconds);
  void ResetZoom();
  // Zooms to a sleeping driver, and back unless the camera has been led elsewhere since.
  void ZoomToFov_FocusSleepingDriver(float size);
  void ResetZoom_FocusSleepingDriver();
  float CurrentFOVValue() const { return size; }
  // 0 as near as can be, 1 as far.
  float GetCurrentFOV_Percentage() const;
  void FollowCameraToTarget(Ref<Component> target) { followed = target; }
  void StopFollowingTarget() { followed = {}; }

  // Panels hold the camera; while a tutorial plays only the tutorial does.
  void EnablePanning();
  void DisablePanning();
  void EnablePanning_DuringFTUE() { allowCameraMovement = true; }
  void DisablePanning_DuringFTUE() { allowCameraMovement = false; }
  // For scenes with a camera of their own.
  void DisableMainGameVirtualCamera() { camera->SetEnabled(false); }
  void EnableMainGameVirtualCamera() { camera->SetEnabled(true); }
  // So much of the screen is covered, from the right and from below.
  void SetCovered(Vec2 part);
  // The player can't move the camera while all locks that were taken here are on.
  MultiSystemLockMechanism lock;

  Ref<Camera> camera;

 private:
  const CameraDataScriptable::CameraData& Chapter() const;
  const CameraDataScriptable::CameraRangeData& Limits() const;
  Vec3 Home() const { return {Chapter().defaultPosition[0], 0, Chapter().defaultPosition[1]}; }
  Tween& GlideTo(Vec3 target, float seconds, std::function<void()> done);
  Tween& ZoomTo(float wanted, float seconds);
  void UpdateRange();
  void Pan();
  void LetGo();
  void Zoom(float factor, Vec2 around);
  void Place();
  Vec3 Inside(Vec3 point) const;

  CameraDataScriptable data;
  size_t range = 0;
  Vec3 focus;
  Vec3 speed;
  // The game may look nearer or farther for a while: only the player's hand changes his own size.
  float size = 80, ownSize = 80;
  bool isAtDriver = false;
  Vec2 covered;
  bool allowCameraMovement = true;
  Ref<Component> followed;
  // True until all fingers are lifted: what is left of a pinch doesn't drag the town.
  bool isPinching = false;
  // Steps of the mouse wheel that the zoom hasn't followed yet: they add up, and are gone through smoothly.
  float wheel = 0;
  Tween glide, zooming, uncovering;
};
