#pragma once

#include "engine/Widget.h"

// Stands below the top bar as long as the game can't be saved. The game goes on meanwhile.
class SavingNotice : public Surface {
 public:
  SavingNotice();
  void OnCreate() override;
};
