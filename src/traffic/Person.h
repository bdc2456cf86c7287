#pragma once

#include "engine/Follower.h"
#include "engine/Model.h"

// A walking figure: citizens, drivers, cleaners. Everybody looks a little different, and the same number always looks
// the same.
class Person : public Component {
 public:
  explicit Person(int look, std::string modelName = "person") : look(look), modelName(std::move(modelName)) {}
  void OnCreate() override;
  void OnSeen() override;
  void SetBag(bool carries);
  // Swings the bag up and into what stands in front, within a second.
  void ThrowBag();
  // Holds both arms forward by so many degrees, for those who push or carry something.
  void HoldArms(float forward);
  void FreeArms() { heldArms.reset(); }
  // Swings both arms over the head.
  void Wave();

  Ref<Model> model;
  Ref<Follower> follower;

 private:
  void SetArms(float forward, float aside);
  // Takes a simpler figure while the camera is so far away that nobody sees a face.
  void ChooseDetail();
  void FindLimbs();

  int look;
  const std::string modelName;
  // Left and right.
  std::array<ModelPart, 2> arms, legs;
  Vec3 lastPosition;
  // How far its legs have swung; 0 stands.
  float stride = 0;
  // While the arms throw or wave, they don't swing.
  Tween gesture;
  bool isFar = false, hasBag = false;
  std::optional<float> heldArms;
};
