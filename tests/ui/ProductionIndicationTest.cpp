#include "engine/Input.h"
#include "engine/Script.h"
#include "town/TownTest.h"
#include "ui/ProductionIndicationManager.h"

using Type = ProductionIndicationType;

TEST_F(TownTest, TroublesGatherBehindOneBadgeThatLeadsToTheRemedy) {
  const Ref<ProductionIndicationManager> troubles = ProductionIndicationManager::Instance();
  std::string led;
  troubles->Add(Type::Composter_capacity, "leaf", [&] { led += "composter "; });
  troubles->Add(Type::Farmland_capacity, "food", [&] { led += "fields "; });
  troubles->Set(Type::Composter_capacity, true);
  troubles->StartIndicationSingleTime();
  Script player(engine);
  player.Wait(1);
  player.Tap("Troubles");
  EXPECT_EQ(led, "composter ") << "there is only one";

  troubles->Set(Type::Farmland_capacity, true);
  troubles->Set(Type::Farmland_capacity, true);
  EXPECT_FALSE(troubles->GetIndicationButton(Type::Farmland_capacity));
  player.Tap("Troubles");
  player.Wait(1);
  player.Tap("Farmland_capacity");
  EXPECT_EQ(led, "composter fields ");
  EXPECT_FALSE(player.Sees("Composter_capacity")) << "it folds up";
  player.Tap("Troubles");
  player.Wait(1);
  Input::PressKey("Escape");
  player.Wait(0.1f);
  EXPECT_FALSE(player.Sees("Composter_capacity"));

  troubles->Set(Type::Composter_capacity, false);
  troubles->Set(Type::Farmland_capacity, false);
  player.Wait(0.1f);
  EXPECT_FALSE(player.Sees("Troubles"));
}
