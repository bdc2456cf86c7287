#pragma once

#include "engine/NumberMarks.h"

// While an object of this class lives, all texts are English: for reports, which the game's makers read. What is on the
// screen doesn't hear of the change.
class InEnglish {
 public:
  InEnglish();
  ~InEnglish();
  InEnglish(const InEnglish&) = delete;

 private:
  const size_t selected;
  const NumberMarks numbers;
};
