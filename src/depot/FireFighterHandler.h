#pragma once

#include "buildings/Distraction.h"
#include "core/Singleton.h"
#include "town/View_IndiHousing.h"
#include "traffic/BaseTruck.h"

class IncidentSign;
class TruckSpeedBreaker;

// The fire brigade: it drives to the burning house, puts the fire out and goes home past the trash hub.
class FireFighterTruck : public BaseTruck {
 public:
  explicit FireFighterTruck(const Ref<View_IndiHousing>& house) : BaseTruck("truck_fire"), house(house) {}
  void OnCreate() override;
  void OnFrame() override;

 protected:
  void OnReacheAtDestination() override;
  void OnReacheAtFinalDestination() override;
  float GetTruckSpeed_ByUpgrade() const override;

 private:
  Routine PlayLoadAnimation();
  void ClearTheWay();
  const Ref<View_IndiHousing> house;
  Ref<TruckSpeedBreaker> breaker;
  // For how many seconds the truck has stood behind others.
  float waited = 0;
  // The trucks that have moved aside for it.
  std::vector<Ref<BaseTruck>> aside;
};

// Now and then a house catches fire. It earns nothing until the player has sent the fire brigade, which costs nothing.
class FireFighterHandler : public SingletonBaseController<FireFighterHandler>, public IDistraction {
 public:
  void OnCreate() override;
  void OnFirstFrame() override;
  void DistractionMethod(std::function<void(Distraction&)> done) override;
  // The player sends the truck.
  void HireFireFighter();
  // Lets the flames get smaller during so many seconds.
  void Quench(float seconds);
  // The fire is out.
  void OnComplete();

  Ref<View_IndiHousing> view_IndiHousing1;
  // Where the roof burns.
  Vec3 firePlace;
  Ref<FireFighterTruck> fireFighterTruck;
  // The player has sent the fire engine, but it hasn't left the depot yet: other trucks let it go first.
  bool IsLeaving() const { return view_IndiHousing1 && !isFireFighterCallAvailable && !fireFighterTruck; }

 private:
  Routine SendTruck();
  void LightFire();
  std::function<void(Distraction&)> distractionCompleteAction;
  Ref<Distraction> distraction;
  Ref<IncidentSign> alarm;
  bool isFireFighterCallAvailable = false;
  std::vector<Ref<Particles>> fireObj;
};
