#include "traffic/TruckDriver.h"

#include "traffic/BaseTruck.h"
#include "traffic/Person.h"

void TruckDriver::OnCreate() {
  person = Add<Person>(look);
  SetPosition(currentPath[0].At(0));
  Start(Walk());
}

Routine TruckDriver::Walk() {
  const float speed = pace * BaseTruck::TutorialSpeed();
  co_await person->follower->Run(currentPath[0], basePath1Time / speed);
  co_await GameSeconds(0.05f);
  person->SetBag(true);
  onReachAtTrash.Raise();
  co_await person->follower->Run(currentPath[1], basePath2Time / speed);
  co_await GameSeconds(0.5f);
  person->SetBag(false);
  trashPlaced.Raise();
  co_await person->follower->Run(currentPath[2], basePath3Time / speed);
  onComeBack.Raise();
  Destroy();
}
