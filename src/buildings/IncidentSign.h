#pragma once

#include "engine/Widget.h"
#include "names/DistractionType.h"

// A sign over somebody who needs the mayor's help, until the player taps it. If that person is off the screen, the
// badge in the lower left corner leads there.
class IncidentSign : public Pin {
 public:
  IncidentSign(DistractionType type, const Ref<Component>& above, float height, std::function<void()> onTap);
  void OnCreate() override;
  void OnDestroy() override;
  // After the player's tap: the sign can't be tapped any more, and a bar shows how far the help is.
  void ShowBar();
  // Help takes so many seconds, during which the bar fills.
  void ShowProgress(float seconds);
  // The bar fills as the helper comes nearer to its destination.
  void ShowApproach(const Ref<Component>& helper, const Ref<Component>& destination);

  const DistractionType type;

 private:
  const std::function<void()> onTap;
  Ref<Button> button;
  Ref<Gauge> bar;
};
