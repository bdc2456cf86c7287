#pragma once

#include "engine/Widget.h"
#include "tutorials/FTUE_Data.h"

class ModelView;

// Shows the player one thing at a time: all else is dim and can't be touched. What it lights is a button, which works
// as always, or a thing of the world; without either a tap anywhere counts. The guide says what it is about.
//   light = Ui::Root(Layer::Tutorial).Create<Spotlight>(hireButton, Tr("FTUE_Localization", "text_hire"));
//   light->onTap.Add(this, &DepotTutorial::GoOn);
// Where a finger goes on stands a widget of the name "light", as soon as it takes a tap: robots and scripts tap that.
class Spotlight : public Widget {
 public:
  // For `delay` seconds it takes no tap.
  explicit Spotlight(Ref<Component> target = {}, std::string text = {}, float delay = 0.3f);
  void OnCreate() override;

  // Another thing, or other words, for the next step.
  void Aim(const Ref<Component>& target);
  void Say(const std::string& text, TypeOfExpression expression = TypeOfExpression::Talk);
  // Until the next `Aim` nothing is lit and nothing can be touched: the camera is on its way.
  void Rest();
  // Raised after the lit button has done its work. The light stays until its owner destroys it.
  Event<> onTap;

  bool TakesTouch() const override { return true; }
  bool Covers(Vec2 pixel) const override;
  void OnTouch(const Touch& touch) override;
  void OnFrame() override;
  void Draw(Canvas& canvas) override;

  // The place of the target on the screen, in pixels, with some room around it. Empty without a target.
  Rect Hole() const;
  // All that is lit: the target and, if that is a sign that calls for help, also whoever needs that help.
  Rect Light() const;
  // Whether a finger can reach what is lit.
  bool IsInSight() const;

 private:
  void ShowExpression(TypeOfExpression expression);
  // Where the middle of the bubble's upper edge lies, seen from the middle of the screen's upper edge.
  Vec2 PlaceOfSpeech(const Rect& hole) const;

  Ref<Component> target;
  Ref<Button> button;
  Subscription click;
  std::string firstText;
  float delay;
  Tween getReady;
  // How much larger the hole still is, and how dim all else.
  float opening = 0, dimness = 0;
  bool isReady = false, isResting = false;
  Ref<Widget> speech;
  Ref<Surface> bubble;
  Ref<ModelView> guide;
  Ref<Text> words, hint;
  Ref<Image> hand;
  Ref<Widget> mark;
};
