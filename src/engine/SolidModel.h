#pragma once

#include "engine/Raster.h"

// A model as designers write it: a short list of coloured solids in content/models/NAME.model, one a line.
//
//   box wall 6 4 5 at 0 0 0          width, height, depth; "at" is the middle of its underside
//   gable roof 6.8 2.4 5.8 at 0 4 0 ends wall
//   saddle roof 7 2.4 6 at 0 4 0     a gable roof of two slabs, its ends .35 and its eaves .45 before the walls
//   hip, wedge                       like gable: a roof sloping to all sides, a ramp that rises towards the back
//   cylinder metal .5 2 [sides 8]    radius, height
//   cone leaf 1.5 .4 3               radius below, radius above, height
//   ball leaf 3 3 3                  width, height, depth
//   wheel tyre .5 .4 at 1 .5 2       radius, width; "at" is its middle
//   heap dirt 8 3 6 40               a mound of width, height, depth with 40 pieces of junk on it
//   plate road 4 6 at 0 .02 0        a flat piece of ground: width, depth
//   pane glass 1 1.2 at 0 1 2.6      a flat upright piece that faces forward: width, height
//   group bed at 0 1 -1 … end        a part with a name, which code and clips can show, colour, move, turn and scale
//   use tree at 4 0 3                another model inside this one
//   paint wall #F2C9A1               what the colour "wall" means in this file and all that it uses
//
// Each line may end with: turn x y z, scale f, soft r (a box with cut edges), times n dx dy dz (a row of n), noshadow,
// bright (lamps and lit windows, the same from all sides); for "use" also: paint wall cream, hide PART. Colours are
// names of palette.json or #RRGGBB.
struct SolidModel {
  struct Part {
    std::string name;
    int parent;
    Vec3 at, turn;
    float scale;
  };
  struct Surface {
    Vec3 normal;
    uint16_t color;
    uint8_t cornerCount;
  };
  // What one line makes, in the space of its part: a box, a roof. Its surfaces share its points.
  struct Solid {
    uint16_t part;
    uint8_t pointCount, surfaceCount;
    bool isBright, hasShadow;
    uint32_t firstPoint, firstSurface, firstCorner;
  };
  struct Shape {
    std::vector<Solid> solids;
    std::vector<Surface> surfaces;
    // Numbers of the solid's points.
    std::vector<uint8_t> corners;
    std::vector<Vec3> points;
  };
  // Models that use another one share its shapes.
  struct Piece {
    std::shared_ptr<const Shape> shape;
    // What the shape's parts and colours are in this model; a part that is left out is -1.
    std::vector<int> parts, paints;
    bool hasShadow = true;
    std::span<const Vec3> PointsOf(const Solid& solid) const {
      return std::span(shape->points).subspan(solid.firstPoint, solid.pointCount);
    }
  };
  struct Paint {
    std::string name;
    Color color;
  };

  // A missing or broken one is logged once and shown as a plain box.
  static const SolidModel& Find(const std::string& name);
  static SolidModel Parse(std::string_view text, const std::string& what);
  static Color PaletteColor(const std::string& name);
  int FindPart(std::string_view name) const;

  std::string name;
  std::vector<Part> parts;
  std::vector<Piece> pieces;
  std::vector<Paint> paints;
  // How far the model's farthest point lies from its origin, with all parts at rest.
  float reach = 0;
};

// How one standing model differs from its file.
struct ModelLook {
  struct PartLook {
    Vec3 offset{0, 0, 0}, turn{0, 0, 0}, scale{1, 1, 1};
    bool isShown = true;
    std::optional<Color> color;
  };
  std::vector<PartLook> parts;
  std::vector<std::optional<Color>> paints;
  float alpha = 1;
  // Mixed into all colours, as far as its own alpha says: flashes and greyed-out things.
  Color tint{255, 255, 255, 0};
  bool hasShadow = true;
};

// Puts the shaded faces of a model into the list, at its place in the world; what looks away from the viewer is left
// out. Of one part and what is inside it, or of all.
void BuildFaces(const SolidModel& model, const ModelLook& look, const Pose& pose, FaceList& into, int onlyPart = 0);
// The same for a model of which only these parts, and what is inside them, have changed since it was built.
void RebuildParts(const SolidModel& model, const ModelLook& look, const Pose& pose, const FaceList& before,
                  std::span<const char> changed, FaceList& into);
// False only when neither a model in that place nor its shadow can be in the picture.
bool MayBeIn(const View& view, const SolidModel& model, const Pose& pose);
// Where a part of the standing model is now.
Pose PartPose(const SolidModel& model, const ModelLook& look, const Pose& pose, int part);
