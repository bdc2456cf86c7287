#include <gtest/gtest.h>

#include "core/TriggerPointsManager.h"
#include "economy/DataStructure.h"
#include "ui/UIHandler.h"
#include "widgets/NewParticleHandlerFactory.h"
#include "widgets/NotEnoughCashParticle.h"
#include "widgets/ObjectParticleEffectHandler.h"
#include "widgets/SmallBehaviours.h"

struct EffectsTest : testing::Test {
  Engine engine{{}};
  Ref<DataStructure> wallet = engine.Scene().Create<DataStructure>();
  Ref<UIHandler> hub = engine.Scene().Create<UIHandler>();
};

TEST_F(EffectsTest, ARefusalSaysWhatIsMissingAndGoes) {
  std::string fired;
  TriggerPointsManager::AddListener(hub.Get(), [&](const std::string& id) { fired += id + ","; });
  const Ref<Button> button = Ui::Root(Layer::Hud).Create<Button>();
  const auto notes = [] {
    std::string all;
    for (const Ref<Text>& text : Ui::Root(Layer::Popups).FindAllBelow<Text>()) all += text->Get() + ",";
    return all;
  };
  for (const auto& [currency, note] :
       std::vector<std::pair<Currency, std::string>>{{Currency::Money, "Not enough cash,"},
                                                     {Currency::Gems, "Not enough gems,"},
                                                     {Currency::BizCash, "Not enough business cash,"},
                                                     {Currency::MoonStone, "Not enough moonstones,"}}) {
    NotEnoughCashParticle::Show(button, currency);
    EXPECT_EQ(notes(), note);
  }
  NotEnoughCashParticle::ShowMaxUpgradeParticle(button);
  NotEnoughCashParticle::ShowNoAdEffectParticle(button);
  EXPECT_EQ(notes(), "No advert right now,");
  EXPECT_EQ(fired, "nr_cash,");
  engine.RunFor(2);
  EXPECT_EQ(notes(), "");
  EXPECT_EQ(button->object->LocalPosition().x, 0);
}

TEST_F(EffectsTest, ABuildingKeepsItsParticlesForTenSeconds) {
  const Ref<NewParticleHandlerFactory> building = engine.Scene().Create<Component>()->Add<NewParticleHandlerFactory>();
  building->ParticleHandle(true, StageType::None);
  EXPECT_FALSE(building->IsParticleAvailable());
  building->ParticleHandle(true, StageType::Incinerator);
  for (int i = 0; i < 2; ++i) {
    building->ParticleHandle(false, StageType::Incinerator);
    engine.RunFor(9);
    building->ParticleHandle(true, StageType::Incinerator);
  }
  engine.RunFor(11);
  EXPECT_TRUE(building->IsParticleAvailable());
  building->ParticleHandle(false, StageType::Incinerator);
  engine.RunFor(11);
  EXPECT_FALSE(building->IsParticleAvailable());
}

TEST_F(EffectsTest, WhatFloatsStaysAboutItsPlaceOnAHill) {
  const Ref<Component> hill = engine.Scene().Create<Component>();
  hill->SetPosition({0, 50, 0});
  const Ref<FloatingObject> balloon = hill->Create<FloatingObject>(0.5f, 2.0f);
  balloon->object->SetLocalPosition({0, 3, 0});
  float least = 100, most = 0;
  for (int i = 0; i < 200; ++i) {
    engine.RunFor(0.02f);
    least = std::min(least, balloon->object->LocalPosition().y);
    most = std::max(most, balloon->object->LocalPosition().y);
  }
  EXPECT_NEAR(least, 2.5f, 0.01f);
  EXPECT_NEAR(most, 3.5f, 0.01f);
}

TEST_F(EffectsTest, ABurstIsWhereTheBuildingWillLand) {
  const Ref<Model> house = engine.Scene().Create<Model>("house1_2");
  house->SetPosition({100, 0, 50});
  const auto standing = ObjectParticleEffectHandler::AnchorOf(house);
  house->SetPosition({100, 60, 50});
  const auto falling = ObjectParticleEffectHandler::AnchorOf(house);
  EXPECT_LT((standing.place - Vec3{100, 0, 50}).Length(), 2);
  EXPECT_NEAR(falling.place.x, standing.place.x, 0.01f);
  EXPECT_NEAR(falling.scale, standing.scale, 0.01f);
}
