#include "town/TownLife.h"

#include "town/Person.h"
#include "town/TownMap.h"
#include "town/TownScenery.h"
#include "town/TrainFollowSpline.h"
#include "town/TrashPileData.h"

void TownLife::OnCreate() {
  const SceneryRecord record = SceneryRecord::Load(town);
  const RoadMap& roads = TownMap::Instance()->roads;
  const auto toWorld = [&](const std::vector<SceneryRecord::Place>& line) {
    std::vector<Vec3> points;
    for (const auto& [x, z] : line) points.push_back(roads.FromGrid({x, z}));
    return points;
  };
  for (const auto& walk : record.walks) walks.emplace_back(toWorld(walk), 2.0f);
  if (!record.railway.empty()) {
    const Ref<TrainFollowSpline> train = Create<TrainFollowSpline>(Spline(toWorld(record.railway), 60), 5);
    train->speed = 16;
    train->wagonDistance = 13;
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
