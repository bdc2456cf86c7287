#pragma once

#include <gtest/gtest.h>

#include "economy/DataStructure.h"
#include "save/AppStatic.h"
#include "services/AdsManager.h"
#include "ui/UIHandler.h"
#include "ui/UIManager.h"

// The flat side of the game without a town behind it.
struct HudTest : testing::Test {
  Engine engine{{}};
  Ref<DataStructure> wallet = engine.Scene().Create<DataStructure>();
  Ref<UIHandler> hub = engine.Scene().Create<UIHandler>();
  Ref<UIManager> manager = engine.Scene().Create<UIManager>();
  Ref<AdsManager> adverts = engine.Scene().Create<AdsManager>();
  HudTest() {
    AppStatic::DataSystem().ClearAll();
    engine.RunFor(0.1f);
  }
};
