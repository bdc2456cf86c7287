#pragma once

#include "core/Singleton.h"
#include "plants/SuperCleaner.h"

// The dump yard's cleaner.
class SuperCleanerScreenLogic : public SingletonBaseController<SuperCleanerScreenLogic, SuperCleaner> {
 public:
  void OnFirstFrame() override;
};
