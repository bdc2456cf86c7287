#include "engine/Model.h"

#include "engine/Camera.h"
#include "engine/Log.h"
#include "engine/Parallel.h"
#include "engine/Stage.h"

static std::vector<Model*> models;
static std::vector<WorldPainter*> painters;

// Who stays as he is needn't be drawn anew.
template <class T>
void ModelPart::Set(T ModelLook::PartLook::*what, T value) {
  if (!Exists() || Look().*what == value) return;
  std::vector<ModelLook::PartLook>& parts = model->look.parts;
  if (size_t(index) >= parts.size()) parts.resize(model->solid->parts.size());
  parts[size_t(index)].*what = value;
  model->Changed();
}

void ModelPart::SetOffset(Vec3 offset) { Set(&ModelLook::PartLook::offset, offset); }
void ModelPart::SetTurn(Vec3 degrees) { Set(&ModelLook::PartLook::turn, degrees); }
void ModelPart::SetScale(Vec3 scale) { Set(&ModelLook::PartLook::scale, scale); }
void ModelPart::SetShown(bool shown) { Set(&ModelLook::PartLook::isShown, shown); }
void ModelPart::SetColor(std::optional<Color> color) { Set(&ModelLook::PartLook::color, color); }

const ModelLook::PartLook& ModelPart::Look() const {
  static const ModelLook::PartLook untouched;
  if (!Exists() || size_t(index) >= model->look.parts.size()) return untouched;
  return model->look.parts[size_t(index)];
}

Vec3 ModelPart::Position() const {
  if (!Exists()) return model ? model->Position() : Vec3();
  return PartPose(*model->solid, model->look, model->object->World(), index).origin;
}

Box ModelPart::Bounds() const {
  if (!Exists()) return {Position(), Position()};
  const FaceList shape = model->Shape(index);
  return shape.faces.empty() ? Box{Position(), Position()} : shape.bounds;
}

Model::Model(std::string name) : solid(&SolidModel::Find(name)) {}

void Model::OnEnable() { models.push_back(this); }
void Model::OnDisable() { std::erase(models, this); }

void Model::SetModel(const std::string& name) {
  const SolidModel& next = SolidModel::Find(name);
  if (&next == solid) return;
  ModelLook changed = look;
  changed.parts.assign(next.parts.size(), {});
  changed.paints.assign(next.paints.size(), {});
  for (size_t i = 1; i < look.parts.size(); ++i) {
    const int same = next.FindPart(solid->parts[i].name);
    if (same > 0) changed.parts[size_t(same)] = look.parts[i];
  }
  for (size_t i = 0; i < look.paints.size(); ++i) {
    for (size_t j = 0; j < next.paints.size(); ++j) {
      if (next.paints[j].name == solid->paints[i].name) changed.paints[j] = look.paints[i];
    }
  }
  solid = &next;
  look = std::move(changed);
  Changed();
}

ModelPart Model::Part(std::string_view name) {
  const int index = solid->FindPart(name);
  if (index <= 0) {
    static std::set<std::string> told;
    if (told.insert(solid->name + "/" + std::string(name)).second)
      LogWarning("model {} has no part {}", solid->name, name);
    return {};
  }
  return {this, index};
}

void Model::ShowFirst(const std::string& part, int count) {
  for (int i = 1; solid->FindPart(part + std::to_string(i)) > 0; ++i) {
    Part(part + std::to_string(i)).SetShown(i <= count);
  }
}

std::vector<Vec3> Model::Places(std::string_view name) const {
  std::vector<Vec3> places;
  for (size_t i = 0; i < solid->parts.size(); ++i) {
    if (solid->parts[i].name == name) places.push_back(PartPose(*solid, {}, {}, int(i)).origin);
  }
  return places;
}

void Model::SetPaint(std::string_view paint, Color color) {
  for (size_t i = 0; i < solid->paints.size(); ++i) {
    if (solid->paints[i].name != paint) continue;
    look.paints.resize(solid->paints.size());
    look.paints[i] = color;
    Changed();
  }
}

void Model::SetAlpha(float alpha) {
  if (look.alpha != alpha) look.alpha = alpha, Changed();
}
void Model::SetTint(Color tint) {
  if (look.tint != tint) look.tint = tint, Changed();
}

const FaceList& Model::Faces() {
  const uint32_t version = object->PoseVersion();
  if (isStale || version != seenPose) {
    isStale = false;
    seenPose = version;
    faces.Clear();
    BuildFaces(*solid, look, object->World(), faces);
  }
  return faces;
}

FaceList Model::Shape(int part) const {
  ModelLook plain = look;
  plain.hasShadow = false;
  FaceList shape;
  BuildFaces(*solid, plain, object->World(), shape, part);
  return shape;
}

void WorldPainter::OnEnable() { painters.push_back(this); }
void WorldPainter::OnDisable() { std::erase(painters, this); }

void DrawWorld(Picture& into) {
  if (const Ref<Camera> camera = Camera::Active()) DrawWorld(into, camera->CurrentView(), camera->background);
}

void DrawWorld(Picture& into, const View& view, Color background) {
  Stage::Get().Seen();
  static Raster raster;
  raster.Begin(view);
  // What moves beyond the picture isn't even built, and the rest on all cores.
  static std::vector<Model*> seen;
  seen.clear();
  for (Model* model : models) {
    if (model->MayBeIn(view)) seen.push_back(model);
  }
  constexpr int atOnce = 16;
  const int count = int(seen.size());
  static std::vector<const FaceList*> lists;
  lists.resize(seen.size());
  ParallelFor((count + atOnce - 1) / atOnce, [&](int part) {
    for (int i = part * atOnce; i < std::min(count, (part + 1) * atOnce); ++i)
      lists[size_t(i)] = &seen[size_t(i)]->Faces();
  });
  raster.Add(lists);
  for (WorldPainter* painter : painters) Guard(painter, "painting", [&] { painter->Paint(raster); });
  raster.End(into, background);
}

Ref<Model> ModelAt(Vec2 pixel, const std::function<bool(Model&)>& counts) {
  const Ref<Camera> camera = Camera::Active();
  if (!camera) return {};
  const View view = camera->CurrentView();
  Ref<Model> nearest;
  float depth = 1e30f;
  for (Model* model : models) {
    if (!counts(*model)) continue;
    const FaceList& list = model->Faces();
    for (const Face& face : list.faces) {
      if (face.kind == Face::Kind::Shadow) continue;
      bool isInside = false;
      Vec3 before = view.ToScreen(list.points[face.firstPoint + face.pointCount - 1u]);
      float nearestCorner = 1e30f;
      for (uint32_t i = 0; i < face.pointCount; ++i) {
        const Vec3 corner = view.ToScreen(list.points[face.firstPoint + i]);
        if ((corner.y > pixel.y) != (before.y > pixel.y) &&
            pixel.x < (before.x - corner.x) * (pixel.y - corner.y) / (before.y - corner.y) + corner.x) {
          isInside = !isInside;
        }
        nearestCorner = std::min(nearestCorner, corner.z);
        before = corner;
      }
      if (isInside && nearestCorner < depth) depth = nearestCorner, nearest = model;
    }
  }
  return nearest;
}
