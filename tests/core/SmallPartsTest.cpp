#include <gtest/gtest.h>

#include "core/MultiSystemLockMechanism.h"
#include "core/SendMailCrossPlatform.h"
#include "core/SpriteDatabase.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "toolbox/ChainAddValueCalculation.h"
#include "toolbox/SpareEvents.h"

TEST(EventButton, APressIsAMessage) {
  Engine engine{{}};
  Object& scene = engine.Scene();
  int heard = 0;
  scene.Create<MyEventSystemCallback>("open", [&] { ++heard; });
  scene.Create<EventButton>("open")->Click();
  scene.Create<EventButton>("")->Click();
  EXPECT_EQ(heard, 1);
}

TEST(ChainValueCalculation, PutsItsHandlersTogether) {
  LogCapture log;
  ChainMultiplierValueCalculationSystem earning("Dumpyard->Earning", 1);
  auto& offer = earning.GetHandlerExistingOrNew("offer");
  EXPECT_EQ(earning.GetValue(), 1);
  offer.value = 0.5f;
  offer.UpdateValue();
  EXPECT_EQ(earning.GetValue(), 0.5f);
  auto& event = earning.GetHandlerExistingOrNew("event");
  event.value = 4;
  event.UpdateValue();
  EXPECT_EQ(&offer, &earning.GetHandlerExistingOrNew("offer"));
  EXPECT_EQ(earning.GetValue(), 2);
  EXPECT_TRUE(earning.RemoveHandlerIfExist("offer"));
  EXPECT_FALSE(earning.RemoveHandlerIfExist("offer"));
  EXPECT_EQ(earning.GetValue(), 4);
  earning.RemoveAllLocks();
  EXPECT_EQ(earning.GetValue(), 1);

  ChainAddValueCalculationSystem capacity;
  capacity.GetHandlerExistingOrNew("a").value = 2;
  auto& b = capacity.GetHandlerExistingOrNew("b");
  b.value = 3;
  b.UpdateValue();
  EXPECT_EQ(capacity.GetValue(), 5);
}

TEST(MultiSystemLockMechanism, IsOnWhileAllWantIt) {
  LogCapture log;
  MultiSystemLockMechanism pan;
  const auto a = pan.GetLock("a");
  a->lockEnable = true;
  EXPECT_EQ(pan.GetDebugText(), "Lock Active: a - True");
  const auto b = pan.GetLock("b");
  a->UpdateLock();
  EXPECT_FALSE(pan.IsLockActive());
  b->lockEnable = true;
  b->UpdateLock();
  EXPECT_TRUE(pan.IsLockActive());
  EXPECT_EQ(pan.GetDebugText(), "Locks Active: a, b - True");
  pan.RemoveLock(a);
  EXPECT_FALSE(pan.RemoveLock(a));
  EXPECT_TRUE(pan.IsLockActive());
  pan.RemoveAllLocks();
  EXPECT_FALSE(pan.IsLockActive());
}

TEST(SpriteDatabase, GivesTheFirstIconOfAnId) {
  LogCapture log;
  SpriteDatabase icons;
  EXPECT_FALSE(icons.GetSpriteById("prestige_icon_4").empty());
  icons.InitializeDictionary({{"a", "leaf"}, {"a", "star"}});
  EXPECT_EQ(icons.GetSpriteById("a"), "leaf");
  EXPECT_EQ(icons.GetSpriteById("b"), "");
  EXPECT_TRUE(log.Has("Duplicate sprite ID found: a"));
  EXPECT_TRUE(log.Has("Sprite with ID 'b' not found."));
}

TEST(SendMailCrossPlatform, EscapesWhatWouldChangeTheLink) {
  EXPECT_EQ(SendMailCrossPlatform::MyEscapeURL("a b+c&d=é?"), "a%20b%2Bc%26d%3D%C3%A9%3F");
}
