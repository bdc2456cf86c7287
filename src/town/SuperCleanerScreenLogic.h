#pragma once

#include "core/Singleton.h"
#include "town/SuperCleaner.h"

// The dump yard's cleaner.
class SuperCleanerScreenLogic : public SingletonBaseController<SuperCleanerScreenLogic, SuperCleaner> {
 public:
  void OnFirstFrame() override;
};
