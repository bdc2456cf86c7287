#include "core/LanguageHandler.h"
#include "engine/Texts.h"
#include "toolbox/LocalizeStringStateController.h"
#include "toolbox/SpareStoreWidgets.h"
#include "toolbox/SpareWidgets.h"
#include "ui/HudTest.h"

namespace {

struct SpareWidgetsTest : HudTest {};

TEST_F(SpareWidgetsTest, ATextKeepsWhatFillsItsGapsInEveryLanguage) {
  const Ref<Text> label = Ui::Root(Layer::Hud).Create<Text>();
  const Ref<LocalizeStringStateController> level =
      label->Add<LocalizeStringStateController>(TextKey{"common", "level"});
  CustomLocalizeTextWithOneParameter plain("common", "level");
  for (int value : {5, 6}) {
    level->UpdateValue(std::to_string(value));
    EXPECT_EQ(label->Get(), plain.SetIntValue(value));
  }
  EXPECT_EQ(label->Get(), "Level 6");
  LanguageHandler::SetLocal("de");
  EXPECT_EQ(label->Get(), "Stufe 6");
  EXPECT_EQ(plain.outputString(), "Stufe 6");
  label->Add<LocalizationBasedOnPrestige>(GamePrestigeLevel::Prestige_3, false, TextKey{"common", "town"});
  EXPECT_EQ(label->Get(), "Stadt");
  LanguageHandler::SetLocal("en");
}

TEST_F(SpareWidgetsTest, PartsOfARowStandByTheirPriority) {
  const Ref<Row> row = Ui::Root(Layer::Hud).Create<Row>();
  row->Add<PriorityHandler>();
  std::vector<Ref<StackPriority>> parts;
  for (int priority : {3, -1, 3, 0}) parts.push_back(row->Create<Widget>()->Add<StackPriority>(priority));
  const auto order = [&] {
    std::vector<int> places;
    for (const Ref<StackPriority>& part : parts) places.push_back(part->object->Index());
    return places;
  };
  EXPECT_EQ(order(), (std::vector{2, 0, 3, 1}));
  parts[0]->UpdatePriorityValue(-2);
  EXPECT_EQ(order(), (std::vector{0, 1, 3, 2}));

  StateChangeUtility states;
  std::string ran;
  states.Add("rich", [&] { ran += "r"; });
  states.Add("poor", [&] { ran += "p"; });
  for (const char* state : {"rich", "rich", "poor", "unknown", "poor"}) states.DoEffect(state);
  EXPECT_EQ(ran, "rpp");
}

TEST_F(SpareWidgetsTest, AChestTellsForFiveSecondsWhatIsInIt) {
  PrestigeHandler::SetCurrentPrestigeLevel(2);
  const Ref<Button> chest = Ui::Root(Layer::Hud).Create<Button>();
  const Ref<ChestInfoView> info = Ui::Root(Layer::Hud)
                                      .Create<ChestInfoView>(std::vector<ChestInfoView::Chest>{
                                          {chest, {}, {"10 gems", "20 gems", "30 gems", "40 gems"}}});
  EXPECT_FALSE(info->IsShown());
  for (int tap = 0; tap < 2; ++tap) {
    chest->Click();
    engine.RunFor(4.9f);
    EXPECT_TRUE(info->IsShown());
  }
  EXPECT_EQ(info->object->FindBelow<Text>()->Get(), "30 gems");
  engine.RunFor(0.2f);
  EXPECT_FALSE(info->IsShown());
  EXPECT_EQ(info->GetText(1), "");
}

}  // namespace
