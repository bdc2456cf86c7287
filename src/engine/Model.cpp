#include "engine/Model.h"

#include "engine/Log.h"

// A part that stays as it is needn't be drawn anew.
template <class T>
void ModelPart::Set(T ModelLook::PartLook::*what, T value) {
  if (!Exists() || Look().*what == value) return;
  std::vector<ModelLook::PartLook>& parts = model->look.parts;
  if (size_t(index) >= parts.size()) parts.resize(model->solid->parts.size());
  parts[size_t(index)].*what = value;
  model->ChangedPart(size_t(index));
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

// Where each model stood when its faces were made. Only a game that is drawn needs this.
static std::unordered_map<const Model*, Pose> seenPoses;
static std::mutex comparing;

// How far the model has gone since the last call, if it neither turned nor rose.
static std::optional<Vec3> StraightWay(const Model* model, const Pose& now) {
  const std::lock_guard lock(comparing);
  const auto [place, isNew] = seenPoses.try_emplace(model, now);
  const Pose before = std::exchange(place->second, now);
  const bool isStraight =
      !isNew && now.x == before.x && now.y == before.y && now.z == before.z && now.origin.y == before.origin.y;
  return isStraight ? std::optional(now.origin - before.origin) : std::nullopt;
}

void Model::OnEnable() {
  World::models.push_back(this);
  World::Mark(faces.room);
}

void Model::OnDisable() {
  std::erase(World::models, this);
  seenPoses.erase(this);
  World::Mark(faces.room);
}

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

void Model::ChangedPart(size_t part) {
  staleParts.resize(solid->parts.size());
  staleParts[part] = true;
}

// Moves the faces over the ground, with all that was calculated from them.
static void MoveFaces(FaceList& list, Vec3 distance) {
  const float x = Dot(distance, View::Eye().x), y = -Dot(distance, View::Eye().y), z = Dot(distance, View::Eye().z);
  const auto moved = [=](const Extent& room) {
    return Extent{room.left + x, room.top + y, room.right + x, room.bottom + y};
  };
  for (Vec3& point : list.points) point += distance;
  if (!list.points.empty()) list.bounds = {list.bounds.min + distance, list.bounds.max + distance};
  for (Outline& outline : list.outlines) {
    outline.left += x, outline.right += x, outline.top += y, outline.bottom += y;
    outline.base += z - x * outline.dx - y * outline.dy;
  }
  for (Outline::Edge& edge : list.edges) edge.x += x, edge.y += y;
  for (Extent& group : list.groups) group = moved(group);
  list.room = moved(list.room);
}

// Only what has changed is made anew, as what moves in a building is a small part of it.
const FaceList& Model::Faces() {
  if (!NeedsBuilding()) return faces;
  static thread_local FaceList next, moved;
  next.Clear();
  const bool hasMoved = std::exchange(seenPose, object->PoseVersion()) != object->PoseVersion();
  const std::optional<Vec3> way = StraightWay(this, object->World());
  if (std::exchange(isStale, false) || !way) {
    BuildFaces(*solid, look, object->World(), next);
  } else {
    // A model that has only gone straight on looks the same, so its faces are just moved.
    if (hasMoved) moved = faces, MoveFaces(moved, *way);
    if (staleParts.empty()) {
      std::swap(next, moved);
    } else {
      RebuildParts(*solid, look, object->World(), hasMoved ? moved : faces, staleParts, next);
    }
  }
  staleParts.clear();
  float distance = next.FindChanges(faces, World::Mark);
  // The eye follows the body of a thing that drives or flies, and not its wheels and rotors. The body's points come
  // first in the model.
  if (hasMoved && !faces.points.empty() && !next.points.empty())
    distance = (next.points.front() - faces.points.front()).Length();
  pace.Moved(distance);
  faces = next;
  return faces;
}

FaceList Model::Shape(int part) const {
  ModelLook plain = look;
  plain.hasShadow = false;
  FaceList shape;
  BuildFaces(*solid, plain, object->World(), shape, part);
  return shape;
}
