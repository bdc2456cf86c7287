#pragma once

#include "engine/Widget.h"

// A red spot with a number at the corner of a button: so many things wait behind it. Hidden while there are none.
//   missionsButton->Create<Badge>()->Set(3);
class Badge : public Surface {
 public:
  Badge();
  void OnCreate() override;
  void Set(int count);

 private:
  Ref<Text> number;
};
