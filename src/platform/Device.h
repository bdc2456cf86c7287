#pragma once

// What the game asks of the computer it runs on.
struct Device {
  // A clock that goes on while the computer sleeps and can't be set by the player; together with the number of the boot
  // it shows whether the calendar was turned. Without a window both follow the game's own calendar.
  static double SecondsSinceBoot();
  static int BootNumber();

  // The same as long as the system is installed. It doesn't reveal the system's own id, from which it is made.
  static std::string Id();
  static std::string Name();
  static std::string Model();
  // The system's language, "fr_FR", whether the game speaks it or not.
  static std::string Language();
  // 36 characters that no other computer will ever make.
  static std::string NewId();

  // In the browser or the mail program. Only https and mailto addresses; false when nothing opens.
  static bool Open(const std::string& address);
  // A page that somebody else named: https or http alone. Its address may tell who the player is, so it isn't logged.
  static bool OpenForeignPage(const std::string& address);
  // Runs another program to its end; false when it isn't there or fails.
  static bool Run(std::vector<std::string> words);
};
