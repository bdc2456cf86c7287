#pragma once

#include "engine/Model.h"
#include "engine/Tween.h"
#include "engine/Widget.h"

// What one sees of an aircraft: its rotors turn, it leans into its way and sways in the air, and trash hangs on its
// cable.
class Flight : public Component {
 public:
  // Who is seen from above looks smaller on the ground.
  Flight(std::string model, bool shrinks, float altitude)
      : model(std::move(model)), shrinks(shrinks), altitude(altitude) {}
  void OnCreate() override;
  void OnFrame() override;
  void OnSeen() override;

  void SetFlying(bool flies) { isFlying = flies; }
  // The claw hangs so many metres below.
  Tween LowerClaw(float metres, float seconds);
  // It grows to such a part of a full load.
  void ShowLoad(float part, float seconds, bool isInNet);
  // It falls to the ground.
  void DropLoad();

 private:
  void PlaceClaw(float metres);
  float Size() const;

  const std::string model;
  const bool shrinks;
  const float altitude;
  Ref<Model> body;
  std::vector<ModelPart> rotors;
  ModelPart whole, tailRotor, cable, claw, load;
  // How a helicopter holds it.
  ModelPart net, hold;
  bool isFlying = false;
  // How fast the rotors turn, of 1, and where they are.
  float power = 0, angle = 0;
  float clawDepth = 0, loaded = 0;
  // They don't all sway alike.
  float phase = 0;
  Vec3 lastPosition, velocity;
};
