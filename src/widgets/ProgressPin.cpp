#include "widgets/ProgressPin.h"

#include "widgets/WorldButton.h"

// Seen from farther away they would only be in the way.
static constexpr float farthest = 110;

void ProgressPin::Run(const std::string& icon, float seconds, float from) {
  End();
  pin = Ui::Root(Layer::Pins).Create<Pin>(this, Vec3{0, height, 0}, farthest);
  pin->SetSize({158, 56});
  pin->Create<Surface>(Theme::Get("panel"), 26)->Shadow(10).Fill();
  pin->Create<Image>(icon)->At({0, 0.5f}, {8, 0}, {38, 38});
  const Ref<Gauge> gauge = pin->Create<Gauge>();
  gauge->At({1, 0.5f}, {-12, 0}, {94, 34});
  const Ref<Text> left = gauge->Create<Text>("", 26);
  left->Bold().Align(0.5f).Fill();
  const float whole = from < 1 ? seconds / (1 - from) : seconds;
  Animate(pin, from, 1, seconds,
          [=, shown = -1L](float part) mutable {
            gauge->Set(part);
            const long now = std::lround((1 - part) * whole);
            if (std::exchange(shown, now) != now) left->Set(fmt::format("{} s", now));
          })
      .Ease(Ease::Linear)
      .Then([shown = pin] { shown->Destroy(); });
}

void ProgressPin::End() {
  if (pin) pin->Destroy();
}

void StockPin::OnCreate() {
  pin = Ui::Root(Layer::Pins).Create<Pin>(this, Vec3{0, height, 0}, farthest);
  pin->SetSize({170, 64});
  panel = pin->Create<Surface>(Theme::Get("panel"), 30);
  panel->Shadow(10).Fill();
  WorldTaps::TapThrough(pin, this);
  pin->Create<Image>(icon)->At({0, 0.5f}, {12, 0}, {44, 44});
  text = pin->Create<Text>("", 40);
  text->Bold().Align(0.5f).Fill(60, 0, 12, 0);
}

void StockPin::Set(const std::string& stock, bool isFull) {
  text->Set(stock);
  pin->SetSize({std::max(170.0f, text->Wanted().x + 78), 64});
  panel->SetColor(Theme::Get(isFull ? "yellow" : "panel"));
}
