#pragma once

// Reads a whole JSON text; a broken one throws a message that names what it is and the line.
boost::json::value ParseJson(std::string_view text, std::string_view what);

// The same, but a broken text is logged and answered with false.
bool TryParseJson(boost::json::value& into, std::string_view text, std::string_view what);

// On which line of a text, which must be one that can be read, a value stands: {"prices", "[1]", "from"}. Where a step
// leads nowhere, the one before it counts.
int FindLine(std::string_view text, const std::vector<std::string>& steps);

struct JsonStyle {
  // 0 writes one line.
  int indent = 0;
  // Writes everything beyond ASCII as \u escapes.
  bool ascii = false;
};
// Members keep their order; numbers take the shortest form that reads back, whole doubles with ".0". Broken UTF-8
// becomes U+FFFD, and a number that isn't finite becomes null, so that one bad value never spoils a whole save.
std::string WriteJson(const boost::json::value& value, JsonStyle style = {});

// The shortest text that reads back as the same number; "2.0" stays a double.
std::string NumberText(double value);
// The double with the same shortest text as the float: 0.1 rather than 0.10000000149.
double ShortDouble(float value);
