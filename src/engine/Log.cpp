#include "engine/LogTail.h"

static LogCapture* capture = nullptr;
static std::string lastShown;
// Saving and web requests log from their own threads.
static std::mutex mutex;

void LogLine(LogLevel level, std::string_view text) {
  const std::lock_guard lock(mutex);
  if (capture) {
    capture->lines.push_back({level, std::string(text)});
  } else if (level >= LogLevel::Warning && text != lastShown) {
    // What goes wrong again and again is said once.
    lastShown = text;
    // On a full disk the line is lost, and the game goes on.
    const std::string line = fmt::format("{}: {}\n", level == LogLevel::Error ? "error" : "warning", text);
    std::fwrite(line.data(), 1, line.size(), stderr);
  }
}

LogCapture::LogCapture() : outer(std::exchange(capture, this)) {}
LogCapture::~LogCapture() { capture = outer; }

bool LogCapture::Has(std::string_view part) const {
  return std::any_of(lines.begin(), lines.end(),
                     [&](const Line& line) { return line.text.find(part) != line.text.npos; });
}

std::vector<LogCapture::Line> TakeLines(LogCapture& from) {
  const std::lock_guard lock(mutex);
  return std::exchange(from.lines, {});
}

int LogCapture::Count(LogLevel level) const {
  return int(std::count_if(lines.begin(), lines.end(), [&](const Line& line) { return line.level == level; }));
}
