#pragma once

#include "engine/NumberMarks.h"

// While one lives all texts are English: for reports, which the makers read and not the player. Nobody is told.
class InEnglish {
 public:
  InEnglish();
  ~InEnglish();
  InEnglish(const InEnglish&) = delete;

 private:
  const size_t selected;
  const NumberMarks numbers;
};
