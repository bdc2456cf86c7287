#pragma once

#include "engine/Follower.h"
#include "engine/Model.h"

// A walking figure: citizens, drivers, cleaners. Everybody looks a little different, and the same number always looks
// the same.
class Person : public Component {
 public:
  explicit Person(int look) : look(look) {}
  void OnCreate() override;
  void OnFrame() override;
  void SetBag(bool carries) { model->Part("bag").SetShown(carries); }
  // Swings the bag up and into what stands in front, within a second.
  void ThrowBag();
  // Swings both arms over the head.
  void Wave();

  Ref<Model> model;
  Ref<Follower> follower;

 private:
  void SetArms(float forward, float aside);

  int look;
  // Left and right.
  std::array<ModelPart, 2> arms, legs;
  Vec3 lastPosition;
  float stride = 0;
};
