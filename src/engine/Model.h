#pragma once

#include "engine/Component.h"
#include "engine/SolidModel.h"
#include "engine/World.h"

class Model;

// A named part of a standing model, for code and clips.
class ModelPart {
 public:
  ModelPart() = default;
  ModelPart(Ref<Model> model, int index) : model(model), index(index) {}
  // Offset, turn and scale come on top of where the file puts the part.
  void SetOffset(Vec3 offset);
  void SetTurn(Vec3 degrees);
  void SetScale(Vec3 scale);
  void SetShown(bool shown);
  void SetColor(std::optional<Color> color);
  const ModelLook::PartLook& Look() const;
  // Where it is in the world: smoke rises here, a load hangs there.
  Vec3 Position() const;
  // How much room it takes in the world, without its shadow. Part 0 is the whole model.
  Box Bounds() const;
  bool Exists() const { return model && index >= 0; }

 private:
  template <class T>
  void Set(T ModelLook::PartLook::*what, T value);
  Ref<Model> model;
  int index = -1;
};

// A thing of the world that can be seen. What doesn't move costs nothing but its drawing.
class Model : public Component {
 public:
  explicit Model(std::string name);

  void OnEnable() override;
  void OnDisable() override;

  const std::string& Name() const { return solid->name; }
  // Takes another shape in the same place; parts keep their look by name.
  void SetModel(const std::string& name);
  // A name without such a part gives one that ignores everything; that is logged once.
  ModelPart Part(std::string_view name);
  // Shows the first so many of the parts "box1", "box2" and so on, and hides the others.
  void ShowFirst(const std::string& part, int count);
  // Where all parts of that name are, in the model's own measure.
  std::vector<Vec3> Places(std::string_view part) const;
  // Replaces a colour of the file: "wall", "roof".
  void SetPaint(std::string_view paint, Color color);
  void SetAlpha(float alpha);
  void SetTint(Color tint);
  // For those who change the look for a moment and put it back.
  const ModelLook& Look() const { return look; }
  void SetLook(ModelLook next) { look = std::move(next), Changed(); }

  // The faces at their place, made anew after changes.
  const FaceList& Faces();
  // The faces of one part or of all, without a shadow. They aren't kept, for somebody who asks only once.
  FaceList Shape(int part = 0) const;
  Box Bounds() { return Faces().bounds; }
  // False only when neither it nor its shadow can be in the picture.
  bool MayBeIn(const View& view) const { return ::MayBeIn(view, *solid, object->World()); }

 private:
  friend class ModelPart;
  friend class World;
  void Changed() { isStale = true; }
  void ChangedPart(size_t part);
  bool NeedsBuilding() const { return isStale || !staleParts.empty() || object->PoseVersion() != seenPose; }

  const SolidModel* solid;
  ModelLook look;
  FaceList faces;
  uint32_t seenPose = 0;
  // Whether the whole model must be made anew, or else which parts of it; none while the list is empty.
  bool isStale = true;
  std::vector<char> staleParts;
  Pace pace;
};
