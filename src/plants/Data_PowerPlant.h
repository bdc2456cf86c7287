#pragma once

#include "core/Singleton.h"

// What the power plant produces. It isn't open yet.
class Data_PowerPlant : public SingletonBaseController<Data_PowerPlant> {
 public:
  void UpdateTotalProdutionWithExpand() {}
};
