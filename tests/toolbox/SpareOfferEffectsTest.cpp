#include <gtest/gtest.h>

#include "toolbox/SpareOfferEffects.h"

using namespace Offers;

TEST(OfferEffects, ThingsTakeTurnsAndKeepTheirPlaces) {
  Engine engine{{}};
  Object& root = Ui::Root(Layer::Hud);
  const auto thing = [&] { return Ref<Component>(root.Create<Image>("star").Id()); };
  const std::vector<Ref<Component>> things{thing(), thing(), thing()};
  const auto shown = [&] {
    std::string all;
    for (const Ref<Component>& one : things) all += one->IsShown() ? '1' : '0';
    return all;
  };
  const Ref<Widget> switcher = root.Create<Widget>();
  switcher->Add<MultiObjectSwitcher>(std::vector<MultiObjectSwitcher::Pack>{{things[0]}, {things[1]}, {things[2]}},
                                     1.0f);
  std::string seen;
  for (int second = 0; second < 4; ++second) {
    engine.RunFor(0.5f);
    seen += shown() + " ";
    engine.RunFor(0.5f);
  }
  EXPECT_EQ(seen, "100 010 001 100 ");
  switcher->Destroy();
  root.Create<Widget>()->Add<ObjectSwitcher>(MultiObjectSwitcher::Pack{things[0]}, MultiObjectSwitcher::Pack{things[1]},
                                             1.0f);
  EXPECT_EQ(shown().substr(0, 2), "01");

  const Ref<Widget> top = root.Create<Widget>(), bottom = root.Create<Widget>(), plus = root.Create<Widget>();
  plus->Add<RewardPlusView>(top, bottom);
  top->Create<Widget>();
  engine.RunFor(0.1f);
  EXPECT_EQ(plus->object->LocalScale().x, 0);
  bottom->Create<Widget>();
  engine.RunFor(0.1f);
  EXPECT_EQ(plus->object->LocalScale().x, 1);

  const Ref<CoordLayout> places = root.Create<CoordLayout>(std::vector<Vec2>{{10, 20}, {30, 40}});
  places->At({0, 0}, {}, {500, 500});
  const Ref<Widget> first = places->Create<Widget>(), second = places->Create<Widget>();
  const Ref<ContentSizeFitterEx> fitter = root.Create<ContentSizeFitterEx>(Vec2{200, 0}, Vec2{300, 1080});
  fitter->Create<Widget>()->SetSize({900, 50});
  const Ref<Widget> room = root.Create<Widget>();
  room->At({0.5f, 0.5f}, {}, {400, 400});
  const Ref<OfferInteractableBall> ball =
      room->Create<OfferInteractableBall>("star", Vec2{900, -1500}, Vec2{1200, -1200}, true);
  ball->At({0.5f, 0.5f}, {}, {64, 64});
  for (int i = 0; i < 100; ++i) {
    engine.RunFor(0.05f);
    EXPECT_LE(std::abs(ball->object->LocalPosition().x), 168);
    EXPECT_LE(std::abs(ball->object->LocalPosition().y), 168);
  }
  Ui::Layout();
  EXPECT_NEAR((second->Area().x - first->Area().x) / places->Zoom(), 20, 0.1f);
  EXPECT_EQ(fitter->Size(), (Vec2{300, 50}));
}

TEST(OfferEffects, ABubbleClosesWithTheNextTouch) {
  Engine engine{{}};
  const Ref<Button> button = Ui::Root(Layer::Hud).Create<Button>();
  const Ref<Widget> bubble = Ui::Root(Layer::Hud).Create<Widget>();
  button->Add<InfoButton>(button, bubble);
  button->Click();
  engine.RunFor(0.5f);
  EXPECT_EQ(bubble->object->LocalScale().x, 1);
  Input::TouchDown(0, {5, 5});
  engine.RunFor(0.5f);
  EXPECT_EQ(bubble->object->LocalScale().x, 0);
}

TEST(OfferEffects, PartsComeAndLeaveOneAfterTheOther) {
  Engine engine{{}};
  const Ref<Row> row = Ui::Root(Layer::Hud).Create<Row>();
  const Ref<Widget> first = row->Create<Widget>(), second = row->Create<Widget>();
  first->SetSize({100, 100});
  const auto scales = [&] { return std::pair(first->object->LocalScale().x, second->object->LocalScale().x); };
  const Ref<AnimatedOfferWindowView> window =
      row->Add<AnimatedOfferWindowView>(std::vector<Ref<Widget>>{first, second}, 1.0f);
  int closed = 0;
  window->onCloseAnimationFinished.Add(row.Get(), [&] { ++closed; });
  window->OnOpen();
  engine.RunFor(1.5f);
  EXPECT_EQ(scales().first, 1);
  EXPECT_GT(scales().second, 1) << "it swings past its size";
  window->OnClose();
  engine.RunFor(2);
  EXPECT_EQ(scales(), std::pair(0.0f, 0.0f));
  EXPECT_EQ(closed, 1);

  const Ref<RollingAnimation> cards = row->Add<RollingAnimation>();
  engine.RunFor(0.1f);
  EXPECT_GT(scales().first, 0);
  EXPECT_EQ(scales().second, 0);
  cards->Remove(first);
  engine.RunFor(0.5f);
  EXPECT_FALSE(first);
  EXPECT_TRUE(second);
}
