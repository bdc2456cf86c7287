#pragma once

enum class LogLevel { Info, Warning, Error };

// Lines of the game's own log. Players' builds show warnings and errors only; info lines reach captures in any case.
void LogLine(LogLevel level, std::string_view text);

template <class... Args>
void LogInfo(fmt::format_string<Args...> text, Args&&... args) {
  LogLine(LogLevel::Info, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void LogWarning(fmt::format_string<Args...> text, Args&&... args) {
  LogLine(LogLevel::Warning, fmt::format(text, std::forward<Args>(args)...));
}
template <class... Args>
void LogError(fmt::format_string<Args...> text, Args&&... args) {
  LogLine(LogLevel::Error, fmt::format(text, std::forward<Args>(args)...));
}

// Keeps what is logged while it lives, in place of showing it.
class LogCapture {
 public:
  LogCapture();
  ~LogCapture();
  LogCapture(const LogCapture&) = delete;

  struct Line {
    LogLevel level;
    std::string text;
  };
  bool Has(std::string_view part) const;
  int Count(LogLevel level) const;
  std::vector<Line> lines;

 private:
  LogCapture* outer;
};
