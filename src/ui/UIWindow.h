#pragma once

#include "ui/UIScreenController.h"
#include "widgets/Transition.h"
#include "widgets/WindowFrame.h"

// What full screens and popups share: a window before a shade, which covers all beneath it. It is filled when it is
// first shown, and the registry of screens knows whether it is open.
class UIWindow : public Component, public IGameScreen {
 public:
  explicit UIWindow(const Transition& transition) : transition(transition) {}
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

  std::string screenId() const override { return ClassName(*this); }
  bool IsScreenVisible() const override { return IsShown(); }
  bool IsScreenTransitionRunning() const { return isComing || isLeaving; }
  bool IsLeaving() const { return isLeaving; }

  // The window has a cross, which closes it, and a title. A subclass may change both.
  Ref<WindowFrame> window;

 protected:
  // Makes what stands in the window.
  virtual void Fill() = 0;
  // What the cross does.
  virtual void OnClickClose() = 0;

  // Once, before it is first shown.
  void Build();
  // For Fill(): a tap beside the window no longer closes it, only the cross does.
  void StayAtTapsBeside();
  // Makes the content anew, for example after a change of the language.
  void FillAnew();
  void Come(std::function<void()> done);
  // False when it is leaving already.
  bool Leave(std::function<void()> done);

  Transition transition;

 private:
  Ref<Surface> shade;
  bool isComing = false, isLeaving = false;
};
