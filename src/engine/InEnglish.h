#pragma once

// While one lives all texts are English: for reports, which the makers read and not the player. Nobody is told.
class InEnglish {
 public:
  InEnglish();
  ~InEnglish();
  InEnglish(const InEnglish&) = delete;

 private:
  size_t selected;
};
