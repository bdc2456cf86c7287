#pragma once

#include "engine/ModelView.h"

// What stands between two chapters: a page over the whole game, with pictures that move by themselves. The player goes
// on by taps, and a tap counts only once it can be seen what it is for.
class ChapterPage : public Widget {
 public:
  void OnCreate() override;
  // Hides the town's bars and signs as long as the page is shown.
  void OnEnable() override;
  void OnDisable() override;
  bool TakesTouch() const override { return true; }
  // Fills the screen with the chapter's colour, except for the window.
  void Draw(Canvas& canvas) override;

  // What a chapter brings, on one piece of land.
  static void ShowQuarter(Widget& room, int level);

 protected:
  // Asks for a tap anywhere, at the foot of the page.
  void AskForTap(const std::string& key, std::function<void()> onTap);
  Ref<Text> AddText(float fromTop, float size, std::string text = {});
  static void PopUp(const Ref<Widget>& widget, float delay = 0);
  // Rays of light behind what matters.
  static void AddGlow(Widget& room, Vec2 offset, float size);
  // A cup of the chapter; grey until it is earned.
  static Ref<ModelView> AddCup(Widget& room, int level, Vec2 size);
  // A window opens in the page, through which one sees the town itself. It leaves so much room above and below.
  Widget& OpenWindow(Widget& room, float above, float below);
  void CloseWindow() { opening = 0; }
  // What can be seen through that window in place of the town.
  virtual void DrawOutlook(Canvas&, const Rect& /*area*/) {}

 private:
  Ref<Button> tapToContinueButton;
  Ref<Widget> window;
  float opening = 0;
};
