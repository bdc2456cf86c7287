#include "hubs/BoatWorker.h"

#include "hubs/Data_HUB_Animation.h"

void BoatWorker::OnCreate() {
  person = Create<Person>(2);
  person->model->SetPaint("shirt", Color{244, 163, 85});
  person->SetPosition(points.office);
  trashQueb = person->Create<Model>("bale");
  trashQueb->object->SetLocalPosition({0, 0.75f, 0.75f});
  trashQueb->object->SetLocalScale(0.75f);
  trashQueb->Hide();
  Start(StartWork());
}

Routine BoatWorker::StartWork() {
  for (;;) {
    if (!dock->ClaimBox()) {
      const Spline home(person->Position(), points.office);
      if (home.Length() > 1) co_await person->follower->Run(home);
      co_await Until([&] { return dock->ClaimBox(); });
    }
    const Spline toStorage(person->Position(), points.storage);
    co_await person->follower->Run(toStorage);
    dock->DecreaseBoxFororder();
    trashQueb->Show();
    const Spline toBoat(points.storage, points.boat);
    co_await person->follower->Run(toBoat);
    trashQueb->Hide();
    dock->IncreaseBoxInBoat();
  }
}
