#pragma once

#include "ui/ChapterPage.h"

// What missions are good for: a mission pays, a pack of them brings a chest, all of them end the chapter with its cup.
class MissionPageInfoView : public ChapterPage {
 public:
  static void Open();
  void OnCreate() override;

 private:
  Routine startAnim();
};
