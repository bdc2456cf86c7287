#include "start/IntroScene.h"

#include "engine/Engine.h"
#include "engine/ModelView.h"
#include "engine/Texts.h"

static constexpr float characterDelay = 0.03f;

void BuildIntroScene(Object& scene) { scene.Create<IntroScene>(); }

void IntroScene::OnCreate() {
  Object& screen = Ui::Root(Layer::Panels);
  screen.Create<LoadingPicture>()->CoverScreen();
  screen.Create<ModelView>("person3", Vec2{560, 560}, 155)->At({0, 1}, {40, -640}, {560, 560});
  speechBubble = screen.Create<Surface>(Theme::Get("panel"), Theme::Size("panel corner"));
  speechBubble->Shadow().At({0.5f, 1}, {0, -320}, {960, 360});
  speechText = speechBubble->Create<Text>("", Theme::Size("label"));
  speechText->Wrap().Align(0.5f).Fill(50, 40, 50, 40);
  const auto addButton = [&](void (IntroScene::*onClick)()) {
    const Ref<Button> button = screen.Create<Button>();
    button->At({0.5f, 1}, {0, -130}, {620, 130});
    button->Create<Text>(Tr("intro", "continue"), Theme::Size("label"), Theme::Get("text light"))
        ->Bold()
        .Align(0.5f)
        .Fill();
    button->onClick.Add(this, onClick);
    return button;
  };
  skipButton = addButton(&IntroScene::SpeechActive2);
  tapToContinue = addButton(&IntroScene::OnTapOnTapToContinueButton);
  tapToContinue->Hide();
}

void IntroScene::SpeechActive1() { InitText("speech_1"); }

void IntroScene::SpeechActive2() {
  InitText("speech_2");
  OnCompleteIntro();
}

void IntroScene::OnCompleteIntro() {
  skipButton->Hide();
  tapToContinue->Show();
}

void IntroScene::OnTapOnTapToContinueButton() { Engine::Get().LoadScene("MainGame_Latest"); }

void IntroScene::InitText(const std::string& key) {
  speechBubble->Show();
  StopRoutines();
  Start(Type(Tr("intro", key)));
}

Routine IntroScene::Type(std::string text) {
  for (size_t end = 0; end < text.size();) {
    // Never in the middle of a letter that takes more than one byte.
    do ++end;
    while (end < text.size() && (uint8_t(text[end]) & 0xC0) == 0x80);
    speechText->Set(text.substr(0, end));
    co_await GameSeconds(characterDelay);
  }
}
