#include "tutorials/FTUE_MayorCertificate.h"

#include "economy/DataStructure.h"
#include "engine/ModelView.h"
#include "services/PromotionView.h"
#include "ui/ParticleHandler.h"
#include "ui/SoundController.h"

static constexpr const char* texts = "FTUE_Localization";

void FTUE_MayorCertificate::Fill() {
  window->SetTitle(Tr(texts, "certificate_title"));
  window->closeButton->Hide();
  const Ref<Surface> paper = window->content->Create<Surface>(Theme::Get("row"), 34);
  paper->Border(6, Theme::Get("yellow")).SetSize({900, 620});
  const Ref<ModelView> portrait = paper->Create<ModelView>("mayor", Vec2{320, 320}, 158.0f);
  portrait->At({0.5f, 0}, {0, 26}, {320, 320});
  portrait->SetFocus("body");
  for (const char* leg : {"leg_left", "leg_right"}) portrait->ShowPart(leg, false);
  paper->Create<Text>(Tr(texts, "certificate"), Theme::Size("label"))
      ->Wrap()
      .Align(0.5f)
      .At({0.5f, 0}, {0, 350}, {780, 110});
  const Ref<Surface> line = paper->Create<Surface>(Theme::Get("text soft"), 2);
  line->At({0.5f, 1}, {0, -56}, {460, 4});
  signature = paper->Create<Text>(Tr(texts, "certificate_signature"), 60, Theme::Get("blue dark"));
  signature->Bold().Align(0.5f).At({0.5f, 1}, {0, -62}, {560, 80}).Hide();
  seal = paper->Create<Surface>(Theme::Get("red"), 70);
  seal->Border(8, Theme::Get("red dark")).At({1, 1}, {-40, -40}, {140, 140}).Hide();
  seal->Create<Image>("star")->Fill(30, 28, 30, 32);
  _button = window->content->Create<Button>();
  _button->object->name = "Sign";
  _button->SetSize({900, 120});
  _button->AddLabel(Tr(texts, "certificate_sign", reward));
  _button->onClick.Add(this, &FTUE_MayorCertificate::OnClickTapToSign);
  SendUnlockEvent("impression", TriggeredBy::tap_to_continue, "Sign Certificate", 5, "9_ftue_appoint_mayor");
}

void FTUE_MayorCertificate::OnClickTapToSign() {
  if (signature->IsShown()) return;
  _button->SetActive(false);
  SendUnlockEvent("click", TriggeredBy::button, "On Click Sign Certificate", 6, "3_ftue_appoint_mayor");
  DataStructure::Instance()->Receive(Currency::Money, reward, GameCurrencyChangeId::FTUE);
  OnCompleteSign.Raise();
  SoundController::PlaySound(SoundController::confettie);
  ParticleHandler::PlayCashCollectparticle(_button);
  const auto stamp = [](const Ref<Widget>& what, float delay) {
    what->object->SetLocalScale(1.6f);
    what->SetAlpha(0).Show();
    Animate(what, 0, 1, 0.2f, [what](float alpha) { what->SetAlpha(alpha); }).Delay(delay).On(Clock::Real);
    Scale(what, 1, 0.25f).Ease(Ease::OutBounce).Delay(delay).On(Clock::Real);
  };
  stamp(signature, 0);
  stamp(seal, 0.5f);
  After(Clock::Real, 2.2f, [this] { Hide(); });
}
