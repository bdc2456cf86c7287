#include "municipality/TrashPatches.h"

#include "core/GameChapter.h"
#include "core/ScriptableObjectProvider.h"
#include "engine/Engine.h"
#include "engine/Preferences.h"
#include "map/TownMap.h"
#include "map/WalkMap.h"
#include "municipality/MunicipalityData.h"
#include "save/AppStatic.h"

using Saved = AppStatic::PersistentPrefsWrapper;

void TrashPatch::OnCreate() {
  static constexpr const char* models[] = {"patch1", "bags", "patch2"};
  Add<Model>(models[look % 3]);
  object->SetLocalScale(size);
  object->SetLocalTurn({0, float(look * 67), 0});
}

void TrashPatch::Clean(float seconds) {
  markAsClean = true;
  change.Stop();
  change = Scale(this, 0.01f, seconds).Ease(Ease::Linear).Then([this] {
    Hide();
    inUse = false;
  });
}

void TrashPatch::HardResetPatch() {
  markAsClean = false;
  object->SetLocalScale(0.01f);
  Show();
  change.Stop();
  change = Scale(this, size, 2);
}

// A 1 for each clean patch and a 0 for each other, in their order. Older saves have a record for each patch instead,
// and keep those of aircraft and cleaners in one text.
static std::string ReadClean(const std::string& key, bool isForAircraft) {
  // Earlier versions kept it among the preferences.
  const auto read = [](const std::string& key) { return Saved::GetString(key, Preferences::Get().GetText(key)); };
  const std::string own = read(key), both = isForAircraft && own.empty() ? read("MunicipalityTrashPatch") : own;
  if (!both.starts_with('{')) return own;
  struct Patch {
    bool isClean = false;
    LOCAL_FIELDS(isClean)
  };
  struct List {
    std::vector<Patch> municipalityTrashPatchDatas;
    LOCAL_FIELDS(municipalityTrashPatchDatas)
  };
  struct {
    List municipalityTrashList, droneAndHeliTrashList;
    LOCAL_FIELDS(municipalityTrashList, droneAndHeliTrashList)
  } saved;
  FromJsonText(saved, both, key);
  std::string clean;
  const List& list = isForAircraft ? saved.droneAndHeliTrashList : saved.municipalityTrashList;
  for (const Patch& patch : list.municipalityTrashPatchDatas) clean += patch.isClean ? '1' : '0';
  return clean;
}

void TrashPatches::OnCreate() {
  static constexpr float spacing = 13;
  const int chapter = GameChapter::CurrentPrestigeLevel() + 1;
  Random chance(uint64_t(7));
  for (const TownMap::Litter& place : TownMap::Instance()->litter) {
    if (place.by != by || place.chapter > chapter) continue;
    for (float x = -place.area.half.x + 4; x < place.area.half.x - 2; x += spacing) {
      for (float z = -place.area.half.y + 4; z < place.area.half.y - 2; z += spacing) {
        const Vec3 spot = place.area.center + place.area.right * (x + chance.Float(-3, 3)) +
                          place.area.forward * (z + chance.Float(-3, 3));
        // No litter lies where nobody can walk, such as in a pond.
        if (!WalkMap::Instance()->IsOpen(spot)) continue;
        const Ref<TrashPatch> patch = Create<TrashPatch>(int(patches.size()));
        patch->SetPosition(spot);
        patches.push_back(patch);
      }
    }
  }
  const std::string clean = ReadClean(key, by == "aircraft");
  for (size_t i = 0; i < std::min(clean.size(), patches.size()); ++i) {
    if (clean[i] != '1') continue;
    patches[i]->markAsClean = true;
    patches[i]->Hide();
  }
  AppStatic::OnPreSave().Add(this, [this] { Save(); });
}

void TrashPatches::Save() const {
  std::string clean;
  for (const Ref<TrashPatch>& patch : patches) clean += patch->markAsClean ? '1' : '0';
  Saved::SetString(key, clean);
}

Ref<TrashPatch> TrashPatches::Pick(bool clean) const {
  std::vector<Ref<TrashPatch>> found;
  for (const Ref<TrashPatch>& patch : patches) {
    if (!patch->inUse && patch->markAsClean == clean) found.push_back(patch);
  }
  return found.empty() ? Ref<TrashPatch>() : Engine::Get().random.Pick(found);
}

Ref<TrashPatch> TrashPatches::Take(const Ref<TrashPatch>& patch) {
  if (!patch) return {};
  if (patch->markAsClean) patch->HardResetPatch();
  patch->inUse = true;
  return patch;
}

Ref<TrashPatch> TrashPatches::GetTrashPatch() {
  const Ref<TrashPatch> dirty = Pick(false);
  return Take(dirty ? dirty : Pick(true));
}

Ref<TrashPatch> TrashPatches::GetPatchNear(Vec3 place) {
  Ref<TrashPatch> nearest;
  const auto distance = [place](const Ref<TrashPatch>& patch) { return (patch->Position() - place).Length(); };
  for (const Ref<TrashPatch>& patch : patches) {
    if (!patch->inUse && (!nearest || distance(patch) < distance(nearest))) nearest = patch;
  }
  return Take(nearest);
}

int TrashPatches::GetTrashReappearTime() {
  return ScriptableObjectProvider::Get<TrashPatchBaseData>("municipality_trash_patch_data")
      .GetTrashReappearTime(GameChapter::CurrentPrestigeLevel());
}

void TrashPatches::CleanAllPatch() {
  for (const Ref<TrashPatch>& patch : patches) {
    patch->markAsClean = true;
    patch->Hide();
  }
}
