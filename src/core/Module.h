#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

class Distraction;

// How modules come up when the game scene starts, in the order of the chapter's list: each is prepared and awaited,
// then each is initialised. What fails costs only this module.
struct IDataInitialize {
  virtual ~IDataInitialize() = default;
  // Reads what is stored; other modules of the list may not be ready yet.
  virtual void PreInit() {}
  // Only a module that goes on preparing after PreInit has to say when it is done.
  virtual bool IsInitDone() { return true; }
  // All modules are prepared now.
  virtual void Init() {}
};

// For what may wait until a second after the game was declared ready.
struct IDelayDataInitialize {
  virtual ~IDelayDataInitialize() = default;
  virtual void DelayInit() = 0;
};

// Something that has levels, for others that follow them.
struct IUpgradeLevel {
  virtual ~IUpgradeLevel() = default;
  virtual int GetCurrentLevel() = 0;
  virtual int GetMaxUpgradeLevel() = 0;
  virtual void RegistarUpgradeListner(const Entity* owner, std::function<void(int level)> listener) = 0;
};

struct IDistraction {
  virtual ~IDistraction() = default;
  // Begins a distraction and calls back when it is over.
  virtual void DistractionMethod(std::function<void(Distraction&)> done) = 0;
};
