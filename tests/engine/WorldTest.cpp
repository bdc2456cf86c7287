#include "engine/Camera.h"
#include "engine/Engine.h"
#include "engine/KeptPicture.h"
#include "engine/Model.h"
#include "engine/Particles.h"

namespace {

// A street on which everything happens that can change a picture.
struct WorldTest : testing::Test {
  Engine engine{{.width = 300, .height = 400}};
  Ref<Camera> camera = engine.Scene().Create<Camera>();
  Ref<Model> house = engine.Scene().Create<Model>("house1_4"), truck = engine.Scene().Create<Model>("truck1"),
             plant = engine.Scene().Create<Model>("incinerator");
  Ref<Particles> smoke = engine.Scene().Create<Particles>("smoke");
  Ref<Surface> panel = Ui::Root(Layer::Panels).Create<Surface>();
  Ref<Text> text = panel->Create<Text>("0", 60);

  WorldTest() {
    camera->size = 30;
    Look({0, 0, 0});
    house->SetPosition({-8, 0, 0});
    plant->SetPosition({12, 0, 10});
    panel->Shadow().At({0.5f, 1}, {0, 300}, {700, 300});
    text->Outline(6, {0, 0, 0, 255}).Align(0.5f).Fill();
  }
  void Look(Vec3 focus) {
    camera->SetPosition({0, 100, 0});
    camera->SetPosition(camera->StandFor(focus));
  }
};

TEST_F(WorldTest, TheKeptPictureIsTheOneThatIsDrawnAnew) {
  const std::vector<std::pair<std::string, std::function<void(int)>>> happenings{
      {"nothing happens", [](int) {}},
      {"a truck drives",
       [&](int i) {
         truck->SetPosition({float(i) * 0.7f - 10, 0, -3});
       }},
      {"a part turns",
       [&](int i) {
         truck->Part("bed").SetTurn({float(-i), 0, 0});
       }},
      {"a house fades", [&](int i) { house->SetAlpha(1 - float(i) / 40); }},
      {"one looks around",
       [&](int i) {
         Look({float(i) * 0.37f, 0, float(i) * -0.21f});
       }},
      {"one looks far away",
       [&](int i) {
         Look({float(i) * 30, 0, 0});
       }},
      {"one comes back",
       [&](int) {
         Look({0, 0, 0});
       }},
      {"one comes nearer", [&](int i) { camera->size = 30 - float(i); }},
      {"a panel comes up",
       [&](int i) {
         panel->object->SetLocalPosition({0, float(-i) * 47.3f, 0});
       }},
      {"it fades, with a number that counts",
       [&](int i) {
         panel->SetAlpha(1 - float(i) / 30);
         text->Set(std::to_string(i * 7));
       }},
      {"a house goes and another thing comes",
       [&](int i) {
         if (i == 3) house->object->Destroy();
         if (i == 5) truck->SetModel("tree");
         if (i == 7) engine.Scene().Create<Model>("bush")->SetPosition({-8, 0, 0});
       }},
      {"the window gets another size", [&](int i) { Screen::Resize(301 + i, 400 - i); }},
  };
  for (const auto& [what, happen] : happenings) {
    for (int i = 0; i < 12; ++i) {
      happen(i);
      engine.RunFor(1.0f / 60);
      if (i % 5 == 4) {
        CheckKeptPicture(what);
      } else {
        Screen::Draw();
      }
    }
  }
}

// Each tile that is drawn costs the player's battery.
TEST_F(WorldTest, OnlyWhatChangedIsShownAnew) {
  smoke->object->Destroy();
  engine.RunFor(0.1f);
  Screen::Draw();
  Screen::TakeChanges();
  Screen::Draw();
  EXPECT_TRUE(Screen::TakeChanges().empty());
  truck->SetPosition({0.5f, 0, -3});
  engine.RunFor(1.0f / 60);
  Screen::Draw();
  float pixels = 0;
  for (const Rect& area : Screen::TakeChanges()) pixels += area.width * area.height;
  EXPECT_GT(pixels, 100);
  EXPECT_LT(pixels, 300 * 400 / 4);
}

TEST_F(WorldTest, WhatMovesBeneathAPanelIsDrawnWhenItCloses) {
  smoke->object->Destroy();
  panel->Fill();
  engine.RunFor(0.1f);
  Screen::Draw();
  Screen::TakeChanges();
  truck->SetPosition({0.5f, 0, -3});
  engine.RunFor(0.1f);
  Screen::Draw();
  EXPECT_TRUE(Screen::TakeChanges().empty());
  panel->object->Destroy();
  engine.RunFor(1.0f / 60);
  CheckKeptPicture("a panel has closed");
}

}  // namespace
