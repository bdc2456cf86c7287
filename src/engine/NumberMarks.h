#pragma once

// How the player's language writes numbers: "1,234.5" or "1.234,5".
struct NumberMarks {
  char decimal = '.', group = ',';
  // Those of the selected language, which Format uses.
  static NumberMarks shown;
};

// The same as Format, for what is stored or sent: alike in every country.
std::string PlainFormat(double value, std::string_view pattern);
// The whole text as such a number, spaces around it aside. Throws when it is none.
double ParsePlain(std::string_view text);
