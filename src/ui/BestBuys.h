#pragma once

#include "engine/Component.h"

// Of all arrows in sight those over the three best buys are large: first what missions ask for, then what costs least.
class BestBuys : public Component {
 public:
  void OnSeen() override;

 private:
  double next = 0;
};
