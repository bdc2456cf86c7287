// Makes the data directory of a player who has just arrived in a chapter, 2 to 4: tools/arrive 3 DIR
// With --almost at the end the player still stands before the switch, and the last chapter's end is on the screen.
#include "Arrival.h"

int main(int count, char** words) {
  const bool isAlmost = count == 4 && words[3] == std::string("--almost");
  const int chapter = count == 3 || isAlmost ? std::atoi(words[1]) : 0;
  if (chapter < 2 || chapter > 4) {
    fmt::print(stderr, "usage: tools/arrive CHAPTER DIR [--almost], with a chapter from 2 to 4\n");
    return 1;
  }
  try {
    Arrive(chapter, words[2], isAlmost);
    return 0;
  } catch (const std::exception& problem) {
    fmt::print(stderr, "arrive: {}\n", problem.what());
    return 1;
  }
}
