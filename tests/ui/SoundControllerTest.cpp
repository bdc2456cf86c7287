#include <gtest/gtest.h>

#include "core/App.h"
#include "economy/DataStructure.h"
#include "engine/Engine.h"
#include "save/ScopeExtensions.h"
#include "ui/SettingPanel.h"
#include "ui/SoundController.h"
#include "ui/UIHandler.h"

TEST(SoundController, TheHubAndTheSettingDecideWhatBegins) {
  Engine engine{{}};
  engine.Scene().Add<App>();
  const Ref<SoundController> early = engine.Scene().Create<SoundController>();
  SoundController::PlaySound(SoundController::levelUp);
  EXPECT_FALSE(SoundController::isplaying(SoundController::levelUp));
  SoundController::PlaySound(nullptr);
  early->Destroy();

  engine.Scene().Create<DataStructure>();
  engine.Scene().Create<UIHandler>();
  SoundController::PlaySound(SoundController::levelUp);
  EXPECT_TRUE(SoundController::isplaying(SoundController::levelUp));

  SettingExtension::SetSettingObject("setting_data", SettingData{.SFXValue = -76});
  SoundController::PlaySound(SoundController::drone);
  EXPECT_FALSE(SoundController::isplaying(SoundController::drone));
  SoundController::StopSound(SoundController::levelUp);
  EXPECT_FALSE(SoundController::isplaying(SoundController::levelUp));
}
