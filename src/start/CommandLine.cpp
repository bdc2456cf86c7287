#include "start/CommandLine.h"

CommandLine CommandLine::Read(std::span<const char* const> words) {
  CommandLine line;
  for (size_t i = 0; i < words.size(); ++i) {
    const std::string option = words[i];
    const auto next = [&]() -> std::string {
      if (i + 1 >= words.size() || !*words[i + 1]) throw std::invalid_argument(option + " needs a value");
      return words[++i];
    };
    if (option == "--data") {
      line.data = next();
    } else if (option == "--headless") {
      line.isHeadless = true;
    } else if (option == "--do") {
      line.script = next();
    } else if (option == "--speed") {
      const std::string value = next();
      char* end = nullptr;
      line.speed = std::strtod(value.c_str(), &end);
      if (*end || !(line.speed > 0) || !std::isfinite(line.speed)) {
        throw std::invalid_argument("--speed needs a number above 0, not \"" + value + '"');
      }
    } else if (option == "--size") {
      const std::string value = next();
      int length = 0;
      if (std::sscanf(value.c_str(), "%dx%d%n", &line.width, &line.height, &length) != 2 || value[size_t(length)] ||
          std::min(line.width, line.height) < 160 || std::max(line.width, line.height) > 8192) {
        throw std::invalid_argument("--size needs a size such as 1125x2436, not \"" + value + '"');
      }
    } else {
      throw std::invalid_argument("unknown option " + option +
                                  "; there are --data DIR, --headless, --do FILE, --speed N and --size WIDTHxHEIGHT");
    }
  }
  return line;
}
