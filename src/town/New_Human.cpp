#include "town/New_Human.h"

void New_Human::OnCreate() {
  person = Add<Person>(look);
  Start(Walk());
}

Routine New_Human::Walk() {
  const Spline there(way, 0.4f);
  person->SetBag(true);
  co_await person->follower->Run(there);
  person->ThrowBag();
  co_await GameSeconds(1);
  onReachAtTrash.Raise();
  co_await GameSeconds(1);
  co_await person->follower->Run(there.Reversed());
  onComeBack.Raise();
  Destroy();
}
