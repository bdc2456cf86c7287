#pragma once

#include "engine/Follower.h"
#include "engine/Model.h"

// A walking figure: citizens, drivers, cleaners. Everybody looks a little different, and the same number always looks the same.
class Person : public Component {
 public:
  explicit Person(int look) : look(look) {}
  void OnCreate() override;
  void OnFrame() override;
  void SetBag(bool carries) { model->Part("bag").SetShown(carries); }

  Ref<Model> model;
  Ref<Follower> follower;

 private:
  int look;
  Vec3 lastPosition;
  float stride = 0;
};
