#include "town/TownLife.h"

#include "engine/Content.h"
#include "town/Person.h"
#include "town/TownMap.h"
#include "town/TrashPileData.h"

void TownLife::OnCreate() {
  struct Record {
    std::vector<std::vector<std::array<float, 2>>> walks;
    FIELDS(walks)
  } record;
  Content::Load(record, "towns/" + town + "_scenery");
  for (const auto& walk : record.walks) {
    std::vector<Vec3> points;
    for (const auto& [x, z] : walk) points.push_back(TownMap::Instance()->roads.FromGrid({x, z}));
    walks.emplace_back(points, 2.0f);
  }
  if (!walks.empty()) Every(Clock::Game, 2, 2, [this] { Refresh(); });
}

void TownLife::Refresh() {
  const size_t wanted = std::min(size_t(TrashPileData::Instance()->currentTrashPile) * 3, size_t(24));
  if (strollers.size() < wanted) AddStroller();
}

// Up and down the same walk for ever, each at a pace of their own.
void TownLife::AddStroller() {
  const int number = int(strollers.size());
  const Ref<Person> person = Create<Person>(number * 3 + 1);
  strollers.push_back(person);
  person->follower->speed = 2.4f + float(number % 4) * 0.35f;
  const Ref<Follower> follower = person->follower;
  follower->onEnd.Add(this, [follower] { follower->Go(follower->Path().Reversed()); });
  follower->Go(walks[size_t(number) % walks.size()].Beside(number % 2 == 0 ? 0.5f : -0.5f));
}
