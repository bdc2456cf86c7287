#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "plants/TruckLoader.h"

TEST(TruckLoader, DoesOneThingAfterTheOther) {
  Engine engine{{}};
  const Vec3 home{0, 0, 0}, heap{10, 0, 0}, truck{0, 0, 10};
  const Ref<TruckLoader> loader = engine.Scene().Create<TruckLoader>(Pose(), home, heap, truck);
  std::string told;
  loader->onReachAtTrash.Add(loader.Get(), [&] { told += "lifts "; });
  loader->trashPlaced.Add(loader.Get(), [&] { told += "drops "; });
  engine.RunFor(0.1f);
  loader->Init();
  engine.RunFor(3);
  loader->Init();
  engine.RunFor(10);
  EXPECT_EQ(told, "lifts drops ");
  EXPECT_EQ(loader->Position(), home);
  loader->Init();
  engine.RunFor(10);
  EXPECT_EQ(told, "lifts drops lifts drops ");
}
