#pragma once

#include "start/LoadingPicture.h"

// Orvo greets the new mayor in what is left of the town, letter by letter.
class IntroScene : public Component {
 public:
  void OnCreate() override;
  void OnFirstFrame() override { SpeechActive1(); }
  void SpeechActive1();
  void SpeechActive2();
  void HideSpeech() { speechBubble->Hide(); }
  void OnCompleteIntro();
  void OnTapOnTapToContinueButton();

 private:
  void InitText(const std::string& key);
  Routine Type(std::string text);

  Ref<Surface> speechBubble;
  Ref<Text> speechText;
  Ref<Button> tapToContinue, skipButton;
};

void BuildIntroScene(Object& scene);
