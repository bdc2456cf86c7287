#pragma once

#include "start/LoadingPicture.h"

// What all loading screens look like: the town that comes alive, the game's name, a tip and the bar. The bar goes on
// from where the last such screen left it.
class LoadingSceneReferenceHolder : public Widget {
 public:
  // What the text shows while the player waits: dots after a word, or how many percent are done.
  enum class Waiting { Dots, Percent };
  explicit LoadingSceneReferenceHolder(Waiting waiting = Waiting::Dots) : waiting(waiting) {}
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

  // From 0 to 1; the bar follows smoothly.
  void UpdateProgresBar(float progress) { goal = Clamp01(progress); }
  // Uncovers what lies beneath, and then destroys this screen.
  void Leave();

 private:
  Routine ShowTips();
  void ShowProgress();

  const Waiting waiting;
  float goal = 0, sinceDots = 0;
  int m_loadingTextIndex = 0;
  Ref<LoadingPicture> picture;
  Ref<Text> titleText, descriptionText, loadingText;
  Ref<Gauge> bar;
};
