#pragma once

#include "engine/Widget.h"

// Shows the player one thing at a time: all else is dim and can't be touched. What it lights is a button, which works
// through it as always, or a thing of the world; without either a tap anywhere counts. The guide says what it is about.
//   light = Ui::Root(Layer::Tutorial).Create<Spotlight>(hireButton, Tr("FTUE_Localization", "text_hire"));
//   light->onTap.Add(this, &DepotTutorial::GoOn);
class Spotlight : public Widget {
 public:
  // So many seconds pass before it takes a tap.
  explicit Spotlight(Ref<Component> target = {}, std::string text = {}, float delay = 0.3f);
  void OnCreate() override;

  // Another thing, or other words, for the next step. The size is that of a thing of the world, in units.
  void Aim(const Ref<Component>& target, Vec2 worldSize = {320, 320});
  void Say(const std::string& text);
  // After what the lit button does. The light stays until its owner destroys it.
  Event<> onTap;

  bool TakesTouch() const override { return true; }
  bool Covers(Vec2 pixel) const override;
  void OnTouch(const Touch& touch) override;
  void OnFrame() override;
  void Draw(Canvas& canvas) override;

  // What is lit, in pixels; as good as nothing without a target.
  Rect Hole() const;

 private:
  Ref<Component> target;
  Ref<Button> button;
  Subscription click;
  Vec2 worldSize;
  std::string firstText;
  float delay;
  // How much larger the hole still is.
  float opening = 0;
  bool isReady = false;
  Ref<Surface> bubble;
  Ref<Text> words, hint;
  Ref<Image> hand;
};
