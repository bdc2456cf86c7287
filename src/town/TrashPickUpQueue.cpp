#include "town/TrashPickUpQueue.h"

#include "core/GameChapter.h"
#include "town/IndiHousingData.h"

void TrashPickUpQueue::EnqueueTrashBin(Ref<IndiHousingData> house) {
  auto& zone = zones[size_t(house->zoneType()) - 1];
  if (std::find(zone.begin(), zone.end(), house) == zone.end()) zone.push_back(house);
}

Ref<IndiHousingData> TrashPickUpQueue::DequeueTrashBin() {
  const int chapter = GameChapter::CurrentPrestigeLevel();
  int zone = 0;
  if (chapter > 0) {
    turn = (turn + 1) % 100;
    zone = chapter == 1 ? turn % 2 : (turn + chapter) % (chapter + 1);
  }
  auto& bins = zones[size_t(zone)];
  if (bins.empty()) return {};
  const Ref<IndiHousingData> house = bins.front();
  bins.pop_front();
  return house;
}

void TrashPickUpQueue::RemoveTrashBin(Ref<IndiHousingData> house) {
  for (auto& zone : zones) std::erase(zone, house);
}

bool TrashPickUpQueue::IsBinQueuIsEmpty() const {
  const int last = GameChapter::CurrentPrestigeLevel();
  return std::all_of(zones.begin(), zones.begin() + last + 1, [](const auto& zone) { return zone.empty(); });
}
