#include "buildings/IncidentSign.h"

#include "ui/HudCorners.h"
#include "ui/UIHandler.h"

IncidentSign::IncidentSign(DistractionType type, const Ref<Component>& above, float height, std::function<void()> onTap)
    : Pin(above, {0, height, 0}), type(type), onTap(std::move(onTap)) {}

void IncidentSign::OnCreate() {
  SetSize({130, 150});
  button = Create<Button>("panel", 56);
  button->Thick(7).Shadow(14).Fill();
  button->object->name = "Help";
  button->Create<Image>(HudCorners::IconOf(type))->At({0.5f, 0.4f}, {}, {84, 84});
  button->onClick.Add(this, [this] { onTap(); });
  // The bar isn't part of the button, which turns pale while somebody helps.
  bar = Create<Gauge>();
  bar->At({0.5f, 1}, {0, -14}, {104, 24});
  bar->Hide();
  MoveLocal(button, {0, -12, 0}, 0.6f).Ease(Ease::InOutSine).Repeat(-1, true);
  UIHandler::Instance()->corners->SetDistractionIcon(type, true);
}

void IncidentSign::OnDestroy() {
  if (const Ref<UIHandler> hub = UIHandler::Instance(); hub && hub->corners)
    hub->corners->SetDistractionIcon(type, false);
}

void IncidentSign::ShowBar() {
  button->SetActive(false);
  // The sign moves behind all others: it needs no tap any more, and mustn't hide the numbers that rise there.
  object->SetIndex(0);
  bar->Show();
  UIHandler::Instance()->corners->SetDistractionIcon(type, false);
}

void IncidentSign::ShowProgress(float seconds) {
  ShowBar();
  Animate(bar, 0, 1, seconds, [bar = bar](float part) { bar->Set(part); }).Ease(Ease::Linear);
}

void IncidentSign::ShowApproach(const Ref<Component>& helper, const Ref<Component>& destination) {
  ShowBar();
  const auto distance = [=] { return (helper->Position() - destination->Position()).Length(); };
  Every(Clock::Game, 0, 0.1f, [bar = bar, helper, distance, farthest = distance()] {
    if (helper) bar->Set(Clamp01(1 - distance() / farthest));
  });
}
