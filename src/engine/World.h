#pragma once

#include "engine/Component.h"
#include "engine/Raster.h"

class Model;

// Nobody sees half a pixel, so what moves slowly needn't be looked at in every frame; what moves fast is.
class Pace {
 public:
  // Whether it may stay as it was drawn, on a screen with so many pixels to a unit.
  bool MayWait(float scale) const;
  // The thing was drawn anew, and has moved so far since the last time.
  void Moved(float distance);

 private:
  uint64_t lastFrame = 0;
  // How far it moves in a frame.
  float speed = 1e9f;
};

// Everything that draws itself into the world without being a model: particles, roads, spray.
class WorldPainter : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;
  // Paints what is there now, for each picture anew.
  virtual void Paint(FaceList& /*into*/) {}
  // Adds what stays as it is, such as streets and woods: it is drawn from these lists, which must stay where they are.
  // Who changes them tells the world to Forget().
  virtual void Lay(const View&, std::vector<const FaceList*>& /*lists*/) {}

 private:
  friend class World;
  FaceList painted;
  Pace pace;
  bool hasLaid = false;
};

// All that can be seen, and its picture through the active camera. The picture is kept: whatever changes marks the
// small tiles in which it looks different, only those are drawn anew, and when the camera moves, the picture moves with
// it.
class World {
 public:
  // The picture as it is now. Marks where it has changed since the last call.
  static const Picture& Draw(Tiles& changed);
  // Has this room of the plane that the eye sees drawn anew.
  static void Mark(const Extent& room);
  // Has everything drawn anew.
  static void Forget();
  // The next picture shows every movement. Otherwise small ones wait until one could see them.
  static void CatchUp();

 private:
  friend class Model;
  friend class WorldPainter;
  friend void DrawWorld(Picture&, const View&, Color);
  friend Ref<Model> ModelAt(Vec2, const std::function<bool(Model&)>&);
  // All that may be in this view, in the order in which it is drawn.
  static const std::vector<const FaceList*>& Gather(const View& view, bool isExact);
  static void Scroll(int x, int y);

  static std::vector<Model*> models;
  static std::vector<WorldPainter*> painters;
};

// Draws all that is shown through the active camera, every pixel anew.
void DrawWorld(Picture& into);
// The same from anywhere, such as for a photograph; the picture is as large as the view.
void DrawWorld(Picture& into, const View& view, Color background);
// The nearest model under a pixel, null when there is only ground.
Ref<Model> ModelAt(Vec2 pixel, const std::function<bool(Model&)>& counts);
