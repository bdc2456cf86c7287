#include "town/TownLife.h"

#include "engine/Particles.h"
#include "map/TownMap.h"
#include "town/Gulls.h"
#include "town/Herd.h"
#include "town/TrashPileData.h"
#include "traffic/Person.h"
#include "traffic/TrainFollowSpline.h"
#include "traffic/Wake.h"
#include "widgets/SmallBehaviours.h"

static constexpr size_t firstStrollers = 8;

void TownLife::OnCreate() {
  for (const auto& walk : record.walks) walks.emplace_back(SceneryRecord::ToWorld(walk), 2.0f);
  if (record.railway.size() > 1) {
    const Ref<TrainFollowSpline> train = Create<TrainFollowSpline>(record.Track(), 5);
    train->speed = 16;
    train->wagonDistance = 13;
  }
  // Where there is trash, there are gulls.
  Create<Gulls>(5, 46.0f)->SetPosition(TownMap::Instance()->Plot(0).position);
  // When the player first sees the town, some people are in the middle of their walk already.
  while (!walks.empty() && strollers.size() < firstStrollers) {
    AddStroller();
    strollers.back()->follower->SetPart(0.23f * float(1 + strollers.size() % 4));
  }
  Every(Clock::Game, 0, 2, [this] { Refresh(); });
}

void TownLife::Refresh() {
  const int cleared = TrashPileData::Instance()->currentTrashPile;
  if (!walks.empty() && strollers.size() < std::min(firstStrollers + 3 * size_t(cleared), size_t(30))) AddStroller();
  for (const SceneryRecord::Mover& mover : record.movers) {
    if (mover.At(cleared) && added.insert(&mover).second) AddMover(mover);
  }
  const RoadMap& roads = TownMap::Instance()->roads;
  for (const SceneryRecord::Herd& herd : record.herds) {
    if (!herd.At(cleared) || !added.insert(&herd).second) continue;
    Create<Herd>(herd.model, herd.count,
                 GroundBox::From(roads.FromGrid({herd.at[0], herd.at[1]}), {herd.size[0], herd.size[1]}, -roads.turn));
  }
  for (const SceneryRecord::Things& things : record.things) {
    const bool isFountain = things.model == "fountain", isMill = things.model == "windmill";
    if ((!isFountain && !isMill) || !things.At(cleared) || !added.insert(&things).second) continue;
    for (const auto& [x, z, turn] : things.at) {
      const Vec3 foot = roads.FromGrid({x, z});
      if (isFountain) Create<Particles>("splash")->SetPosition(foot + Vec3{0, 2.6f, 0});
      if (isMill) AddSails(foot, turn - roads.turn, things.scale * TownMap::houseScale);
    }
  }
}

void TownLife::AddSails(Vec3 foot, float turn, float scale) {
  const Ref<Model> sails = Create<Model>("windmill_sails");
  sails->SetPosition(Pose::From(foot, {0, turn, 0}, Vec3{1, 1, 1} * scale).Point({0, 4.9f, 1.1f}));
  sails->object->SetLocalTurn({0, turn, 0});
  sails->object->SetLocalScale(scale);
  sails->Add<ConstantRotation>(24.0f);
}

// Moves on for ever, there and back.
static void Shuttle(const Ref<Follower>& follower, const Spline& way) {
  follower->movesUnseen = false;
  follower->onEnd.Add(follower.Get(), [follower] { follower->Go(follower->Path().Reversed()); });
  follower->Go(way);
}

namespace {
// A boat is out of sight while it passes below a bridge.
struct BridgePassage : Component {
  explicit BridgePassage(const Ref<Model>& boat) : boat(boat) {}
  void OnSeen() override {
    constexpr float fadeWay = 3;
    boat->SetAlpha(Clamp01(Wake::WayToBridge(Position()) / fadeWay));
  }
  const Ref<Model> boat;
};
}  // namespace

void TownLife::AddMover(const SceneryRecord::Mover& mover) {
  const Ref<Follower> follower = Create<Follower>(mover.speed);
  const Ref<Model> model = follower->Create<Model>(mover.model);
  model->object->SetLocalScale(mover.scale * TownMap::houseScale);
  // A boat rocks a little on the waves, a balloon more in the wind.
  model->Add<FloatingObject>(mover.height > 0 ? 1.5f : 0.15f);
  Shuttle(follower, Spline(SceneryRecord::ToWorld(mover.line, mover.height), 40));
  // The boat or balloon appears in the middle of its way, as if it had always been there.
  follower->SetPart(0.5f);
  if (mover.height > 0) return;
  follower->Add<Wake>(follower, 3.6f, 4.0f);
  follower->Add<BridgePassage>(model);
}

// Up and down the same walk for ever, each at a pace of their own.
void TownLife::AddStroller() {
  const int number = int(strollers.size());
  const Ref<Person> person = Create<Person>(number * 3 + 1);
  strollers.push_back(person);
  person->follower->speed = 2.4f + float(number % 4) * 0.35f;
  Shuttle(person->follower, walks[size_t(number) % walks.size()].Beside(number % 2 == 0 ? 0.5f : -0.5f));
}
