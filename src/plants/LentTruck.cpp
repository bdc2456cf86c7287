#include "plants/LentTruck.h"

static constexpr float longest = 1800;

void LentTruck::Start(const Ref<Fleet>& fleet, float seconds) {
  timer.onTimerComplet = [fleet] { fleet->DeleteTruck(); };
  timer.remainTime = seconds;
  GlobalTimerHandler::Instance()->AddTimer(timer);
}

void LentTruck::Restore(const Ref<Fleet>& fleet) {
  if (saved > 0) Start(fleet, std::min(float(saved), longest));
}

void LentTruck::Lend(const Ref<Fleet>& fleet) {
  if (IsThere()) return;
  Start(fleet, longest);
  fleet->InstantiateTruck();
}
