#include "widgets/Transition.h"

#include "engine/Screen.h"

void Transition::In(const Ref<Widget>& window, const Ref<Widget>& shade, std::function<void()> done) const {
  Run(window, shade, true, std::move(done));
}

void Transition::Out(const Ref<Widget>& window, const Ref<Widget>& shade, std::function<void()> done) const {
  Run(window, shade, false, [window, done = std::move(done)] {
    window->object->SetLocalPosition({});
    window->object->SetLocalScale({1, 1, 1});
    window->SetAlpha(1);
    done();
  });
}

void Transition::Run(const Ref<Widget>& window, const Ref<Widget>& shade, bool isComing,
                     std::function<void()> done) const {
  StopTweens(window);
  StopTweens(shade);
  if (way == Way::AtOnce) {
    shade->SetAlpha(isComing);
    return done();
  }
  const float seconds = isComing ? inTime : outTime;
  const Ease ease = isComing ? inEaseType : outEaseType;
  Animate(shade, isComing ? 0 : shade->Alpha(), isComing, seconds, [shade](float alpha) {
    shade->SetAlpha(alpha);
  }).On(clock);
  if (way == Way::Grow) {
    const Vec3 small{minScale, minScale, minScale};
    if (isComing) window->object->SetLocalScale(small);
    Scale(window, isComing ? Vec3{1, 1, 1} : small, seconds).Ease(ease).On(clock).Then(std::move(done));
    return;
  }
  // Past the right edge of the widest window.
  const Vec3 outside{float(Screen::Width()) / Screen::Unit() + 100, 0, 0};
  if (isComing) window->object->SetLocalPosition(outside);
  if (way == Way::SlideWithFade) {
    Animate(window, isComing ? 0 : 1, isComing, seconds, [window](float alpha) { window->SetAlpha(alpha); }).On(clock);
  }
  MoveLocal(window, isComing ? Vec3{} : outside, seconds).Ease(ease).On(clock).Then(std::move(done));
}
