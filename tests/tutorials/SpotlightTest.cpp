#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "engine/Screen.h"
#include "tutorials/Spotlight.h"

TEST(Spotlight, OnlyWhatIsLitCanBeTouched) {
  Engine engine{{}};
  Screen::Resize(1080, 1920);
  int hired = 0, sold = 0, steps = 0;
  std::vector<std::string> order;
  const auto makeButton = [&](float y, int& count, const char* name) {
    const Ref<Button> button = Ui::Root(Layer::Hud).Create<Button>();
    button->At({0.5f, 0}, {0, y}, {300, 120});
    button->onClick.Add(button.Get(), [&count, &order, name] { ++count, order.push_back(name); });
    return button;
  };
  const Ref<Button> hire = makeButton(300, hired, "hire"), sell = makeButton(900, sold, "sell");
  const auto tap = [&](const Ref<Button>& button) {
    Input::TouchDown(0, button->Area().Center());
    engine.RunFor(0.05f);
    Input::TouchUp(0, button->Area().Center());
    engine.RunFor(0.05f);
  };
  const Ref<Spotlight> light = Ui::Root(Layer::Tutorial).Create<Spotlight>(hire, "Hire a truck!", 1.0f);
  light->onTap.Add(&engine.Scene(), [&] { ++steps, order.push_back("step"); });
  engine.RunFor(0.6f);
  tap(hire);
  EXPECT_EQ(hired, 0) << "the player must have time to read";
  engine.RunFor(1);
  tap(sell);
  tap(hire);
  EXPECT_EQ(order, (std::vector<std::string>{"hire", "step"}));
  light->Aim({});
  engine.RunFor(2);
  tap(sell);
  EXPECT_EQ((std::array{hired, sold, steps}), (std::array{1, 0, 2}));
  for (const char* key : {"Left", "Space", "Return"}) {
    Input::PressKey(key);
    engine.RunFor(0.05f);
  }
  EXPECT_EQ(steps, 4) << "a page without a light is turned by keys, too";
  light->Destroy();
  engine.RunFor(0.5f);
  tap(sell);
  EXPECT_EQ((std::array{hired, sold, steps}), (std::array{1, 1, 4}));
}
