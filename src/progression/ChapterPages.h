#pragma once

#include "progression/QuarterOutlook.h"
#include "save/StoredValue.h"
#include "ui/ChapterPage.h"

// A new chapter begins: its name, and its quarter as it still sleeps under the clouds.
class ChapterStart : public ChapterPage {
 public:
  void StartAllAnimation(std::function<void()> callbackOnTapToContinue);
  void DrawOutlook(Canvas& canvas, const Rect& area) override;

 private:
  Routine Enter(std::function<void()> callback);
  std::optional<QuarterOutlook> outlook;
};

// The chapter is done: a cup, the quarter that it has brought back to life, and on the next page what comes next.
class CommonTransitionSpineAnimation : public ChapterPage {
 public:
  void OnCreate() override;
  // While it's shown, it has music of its own.
  void OnEnable() override;
  void OnDisable() override;
  // Begins with a cup that fills, or with the first page if the player had put the next chapter off. Does nothing while
  // the screen is open.
  void ShowPrestigeScreen();
  void OnClick_Expand();
  void OnClick_StartNewChapter();
  void OnClickNotNow();
  // The player has put the next chapter off. A button in the corner leads back here, also after a restart.
  static inline const StoredFlag isPutOff{"persistent", "IsPrestigePutOff"};

 private:
  Routine ShowProgress();
  Routine ShowFirstScreen();
  Routine ShowTheQuarter();
  void AddFacts();
  void TellWhatComesAlong(int next);
  void TellWhatBeginsAnew();
  Ref<Button> AddButton(Widget& page, float fromBottom, const char* color, const std::string& text,
                        void (CommonTransitionSpineAnimation::*onClick)());

  // The two pages, and the cup before them.
  Ref<Widget> progressRoot, root, root_2;
  Ref<Widget> all_UI_Elements;
  bool isProgressShown = false, isSceneSwitching = false;
};

// A chest that greets the new town's mayor: one tap opens it, the next one closes it.
class TreasureReward : public ChapterPage {
 public:
  void StartAllAnimation(std::function<void()> callbackOnTapToContinue);

 private:
  Routine Enter(std::function<void()> callback);
  Routine Open(std::function<void()> callback);
  Ref<ModelView> chest;
  Ref<Text> titleText;
};
