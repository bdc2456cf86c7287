#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "map/TownMap.h"
#include "traffic/BaseTruck.h"
#include "traffic/TruckSpeedBreaker.h"

namespace {

class TestTruck : public BaseTruck {
 public:
  TestTruck() : BaseTruck("truck1") {}
  void OnCreate() override {
    BaseTruck::OnCreate();
    Add<TruckSpeedBreakerForTownTruck>(this);
  }
  void Drive(Vec3 from, Vec3 to) { Drive(Spline(from, to)); }
  void Drive(Spline way) {
    listOfPath = {std::move(way)};
    SetNextPathAndStart();
  }

 protected:
  void OnReacheAtDestination() override {}
  void OnReacheAtFinalDestination() override {}
  float GetTruckSpeed_ByUpgrade() const override { return 1; }
};

class TruckSpeedBreakerTest : public testing::Test {
 protected:
  TruckSpeedBreakerTest() {
    engine.Scene().Create<TrucksController>();
    engine.RunFor(0.1f);
  }
  Ref<TestTruck> AddTruck(Vec3 from, Vec3 to) {
    const Ref<TestTruck> truck = engine.Scene().Create<TestTruck>();
    truck->Drive(from, to);
    return truck;
  }
  Engine engine{{}};
};

TEST_F(TruckSpeedBreakerTest, TrucksQueueAndGetUpSpeedAgain) {
  const Ref<TestTruck> first = AddTruck({0, 0, 60}, {0, 0, 300}), second = AddTruck({0, 0, 0}, {0, 0, 300});
  first->isSleeping = true;
  engine.RunFor(15);
  EXPECT_TRUE(second->isStop);
  const float stands = second->Position().z;
  EXPECT_GT(stands, 40);
  EXPECT_LT(stands, 60 - 9) << "a truck is nine long";

  first->isSleeping = false;
  engine.RunFor(2.2f);
  EXPECT_FALSE(second->isStop);
  EXPECT_EQ(second->truckPickUpSpeed, 1);
  EXPECT_GT(second->Position().z, stands);
}

TEST_F(TruckSpeedBreakerTest, TrucksThatWaitForEachOtherGetPast) {
  const Ref<TestTruck> one = AddTruck({0, 0, 0}, {0, 0, 60}), other = AddTruck({0, 0, 60}, {0, 0, 0});
  engine.RunFor(60);
  EXPECT_GT(one->Position().z, other->Position().z);
}

TEST_F(TruckSpeedBreakerTest, WhoStandsInAnotherOneLetsHimGetAway) {
  for (const float lead : {3, 0}) {
    const Ref<TestTruck> one = AddTruck({0, 0, 0}, {0, 0, 300}), other = AddTruck({0, 0, lead}, {0, 0, 300});
    engine.RunFor(8);
    EXPECT_GT(std::abs(other->Position().z - one->Position().z), 9) << lead << " m before him";
    EXPECT_GT(std::min(one->Position().z, other->Position().z), 20);
    one->Destroy();
    other->Destroy();
  }
}

TEST_F(TruckSpeedBreakerTest, WhoPulledOverComesBackOnceTheLaneIsFree) {
  const Ref<TestTruck> halted = AddTruck({0, 0, 60}, {0, 0, 300}), other = AddTruck({0, 0, 0}, {0, 0, 60});
  halted->PullOver();
  engine.RunFor(20);
  EXPECT_EQ(other->Position().z, 60) << "it stops beside the other one";
  halted->Start(halted->PullOut());
  engine.RunFor(2);
  EXPECT_TRUE(halted->isSleeping);
  other->Drive({0, 0, 60}, {0, 0, 300});
  engine.RunFor(6);
  EXPECT_FALSE(halted->isSleeping);
  EXPECT_GT(halted->Position().z, 60);
}

TEST_F(TruckSpeedBreakerTest, WhoWaitsInAQueueHoldsNobodyUp) {
  AddTruck({0, 0, 7}, {0, 0, 60})->isSleeping = true;
  const Ref<TestTruck> waits = AddTruck({0, 0, -30}, {0, 0, 60}), passes = AddTruck({-50, 0, 0}, {50, 0, 0});
  engine.RunFor(30);
  EXPECT_TRUE(waits->isStop);
  EXPECT_TRUE(passes->follower->IsAtEnd()) << "before the one who waits";
}

TEST_F(TruckSpeedBreakerTest, AQueueLetsSomebodyOutOfAGate) {
  const Ref<TestTruck> first = AddTruck({0, 0, 60}, {0, 0, 400});
  Ref<TestTruck> last;
  for (float place = 45; place > -100; place -= 15) last = AddTruck({0, 0, place}, {0, 0, 400});
  const Ref<TestTruck> leaves = AddTruck({-20, 0, 9}, {0, 0, 400});
  leaves->Drive(Spline(std::array<Vec3, 4>{{{-20, 0, 9}, {-4, 0, 25}, {0, 0, 29}, {0, 0, 400}}}));
  for (int halts = 0; halts < 30; ++halts) {
    first->isSleeping = true;
    engine.RunFor(4);
    first->isSleeping = false;
    engine.RunFor(2.5f);
  }
  EXPECT_GT(leaves->Position().z, last->Position().z);
}

// Trucks around the crossing in the middle of the old town, whose places are given in the streets' own measure.
struct CrossingTest : TruckSpeedBreakerTest {
  Ref<TestTruck> AddTruck(Vec2 from, Vec2 to) {
    return SendTruck(from, map->roads.NearestStop(map->roads.FromGrid(to)));
  }
  Ref<TestTruck> SendTruck(Vec2 from, RoadMap::Stop to) {
    const RoadMap& roads = map->roads;
    const Ref<TestTruck> truck = engine.Scene().Create<TestTruck>();
    truck->truckSpeed = 15;
    truck->Drive(roads.Route(roads.NearestStop(roads.FromGrid(from)), to));
    return truck;
  }
  const Ref<TownMap> map = engine.Scene().Create<TownMap>();
  const Vec3 middle = map->roads.FromGrid({-40, -120});
};

TEST_F(CrossingTest, NobodyDrivesIntoTheOtherWhoTurns) {
  for (float later = 0; later < 24; later += 2) {
    const std::array trucks{AddTruck({-40, -80}, {0, -120}), AddTruck({-40, -170 - later}, {-80, -120}),
                            AddTruck({-90 - later, -120}, {-40, -70})};
    for (int step = 0; step < 200; ++step) {
      engine.RunFor(0.1f);
      for (size_t one = 0; one < trucks.size(); ++one) {
        for (size_t other = 0; other < one; ++other)
          ASSERT_FALSE(trucks[one]->collider->Box().Touches(trucks[other]->collider->Box())) << later << " m later";
      }
    }
    for (const Ref<TestTruck>& truck : trucks) {
      EXPECT_TRUE(truck->follower->IsAtEnd());
      truck->Destroy();
    }
  }
}

TEST_F(CrossingTest, ItStaysClearWhenTheStreetBehindItIsFull) {
  const Ref<TestTruck> stands = AddTruck({-30, -120}, {-20, -120}), waits = AddTruck({-90, -120}, {10, -120}),
                       passes = AddTruck({-40, -70}, {-40, -160});
  engine.RunFor(10);
  EXPECT_TRUE(waits->isStop);
  EXPECT_GT((waits->Position() - middle).Length(), 12);
  EXPECT_TRUE(passes->follower->IsAtEnd());
  stands->collider->SetEnabled(false);
  engine.RunFor(10);
  EXPECT_TRUE(waits->follower->IsAtEnd());
}

TEST_F(CrossingTest, WhoComesOffItIsLetIntoTheYardFirst) {
  const Vec3 beforeYard = map->roads.FromGrid({-140, -176});
  const RoadMap::Stop gate = map->roads.NamedStop("dumpyard gate");
  for (float from = -60; from <= -40; from += 2) {
    const Ref<TestTruck> truck = SendTruck({-140, -120}, gate), oncoming = SendTruck({from, -176}, gate);
    for (int step = 0; step < 80; ++step) {
      engine.RunFor(0.1f);
      ASSERT_FALSE(truck->isStop && (truck->Position() - beforeYard).Length() < 9) << "the other one from " << from;
    }
    truck->Destroy();
    oncoming->Destroy();
  }
}

TEST_F(TruckSpeedBreakerTest, ACleanerWithTrashIsLetPast) {
  const Ref<TestTruck> truck = AddTruck({0, 0, 0}, {0, 0, 100});
  const Ref<Collider> cleaner =
      engine.Scene().Create<Collider>(Vec2{1, 1}, "", TruckSpeedBreakerForTownTruck::layerMask);
  cleaner->SetPosition({0, 0, 50});
  engine.RunFor(15);
  EXPECT_LT(truck->Position().z, 46);
  cleaner->SetEnabled(false);
  engine.RunFor(15);
  EXPECT_EQ(truck->Position().z, 100);
}

}  // namespace
