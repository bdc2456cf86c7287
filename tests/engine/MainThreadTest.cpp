#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/MainThread.h"

TEST(MainThread, ResultsOfAWorkerComeBackInOrder) {
  Engine engine{{}};
  std::string order;
  LogCapture log;
  Worker worker;
  for (const char name : {'a', 'b', 'c'}) {
    worker.Do([&order, name] {
      MainThread::Post([&order, name] { order += name; });
      if (name == 'b') throw std::runtime_error("b is broken");
    });
  }
  worker.Finish();
  EXPECT_EQ(order, "");
  engine.Frame(1.0f / 60);
  EXPECT_EQ(order, "abc");
  EXPECT_TRUE(log.Has("b is broken"));
}
