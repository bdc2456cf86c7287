#pragma once

#include "engine/Model.h"
#include "engine/Tween.h"
#include "engine/Widget.h"

// What one sees of an aircraft: its rotors turn, it leans into its way and sways in the air, and trash hangs on its
// cable.
class Flight : public Component {
 public:
  // An aircraft that shrinks looks smaller near the ground than high above it.
  Flight(std::string model, bool shrinks, float altitude)
      : model(std::move(model)), shrinks(shrinks), altitude(altitude) {}
  void OnCreate() override;
  void OnFrame() override;
  void OnSeen() override;

  void SetFlying(bool flies) {
    // Where it was put while it stood is no way that it has flown.
    if (power <= 0) lastPosition = Position();
    isFlying = flies;
  }
  // The claw hangs so many metres below.
  Tween LowerClaw(float metres, float seconds);
  // The load on the cable grows to this part of a full one.
  void ShowLoad(float part, float seconds, bool isInNet);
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
  // What holds a helicopter's load: a net, or a grip for what lies in a bin.
  ModelPart net, hold;
  bool isFlying = false;
  // How fast the rotors turn, from 0 to 1, and their angle in degrees.
  float power = 0, angle = 0;
  float clawDepth = 0, loaded = 0;
  // Differs between aircraft, so that they don't all sway alike.
  float phase = 0;
  Vec3 lastPosition, velocity;
};
