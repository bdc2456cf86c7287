#pragma once

#include "economy/UnlockGate.h"
#include "engine/Model.h"
#include "engine/Widget.h"

// The lock over a building. As long as the building can't be had it is a padlock; then a card tells the building's name
// and its price, or that it is free, and a tap on it opens the building.
class UnlockObject : public Pin {
 public:
  UnlockObject(const Ref<Model>& building, float height, UnlockGate& gate, TextKey factoryName);
  void OnCreate() override;
  void OnClickUnlock();
  bool IsOpen() const { return gate.IsUnlocked(); }
  // It shrinks away first.
  void DestroyWithAnimation();
  const UnlockGate& Gate() const { return gate; }

  // What a tap on the mere padlock does.
  std::function<void()> onTapLocked;
  Ref<Button> unlockButton;
  Ref<Text> factoryNameText, unlockText;

 private:
  void Refresh();
  void ShowPrice();
  void AddPriceBelow();

  UnlockGate& gate;
  const TextKey factoryName;
  const std::string buttonName;
  Ref<Surface> price;
};

// Shows at a building how far its gate is: a building site under a lock, and the real building that drops into its
// place when it is opened.
//   lock = Add<UnlockFunctionality>(gate, building, TextKey{"incinerator", "title"});
class UnlockFunctionality : public Component {
 public:
  // The site is as large as most buildings' ground, unless told otherwise.
  UnlockFunctionality(UnlockGate& gate, const Ref<Model>& building, TextKey factoryName, float height = 20,
                      float siteSize = 1);
  void OnCreate() override;
  void SetLockedTapAction(std::function<void()> onTapLocked);
  // A tap on the site does the same as one on its lock.
  void OnClickUnlock();
  // Leads the player to the lock.
  void PointOut();
  // Moves the site and its lock, for buildings whose middle isn't the middle of their ground.
  void MoveSite(Vec3 offset);
  UnlockGate& Gate() const { return gate; }
  // What the building is called.
  std::string Name() const { return factoryName.Find(); }

  // The building that was opened has just landed. What depends on it must be booked before: onUnlocked of the gate is
  // the moment for that.
  Event<> onLanded;
  // Begins what works there: now if the building is open, or else when it has landed.
  void WhenOpen(std::function<void()> begin);
  // Empty once the building is open.
  Ref<UnlockObject> lockedObject;

 private:
  void TellWhatComesFirst();

  UnlockGate& gate;
  const Ref<Model> building;
  Ref<Model> site;
  const TextKey factoryName;
  const float height, siteSize;
};
