#include <gtest/gtest.h>
#include <unistd.h>

#include "engine/Log.h"

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>
#endif

namespace {

// Keeps what the game logs during a test, and shows it only when that test fails or takes the whole run with it.
class KeptLog : public testing::EmptyTestEventListener {
 public:
  KeptLog() {
#ifdef __SANITIZE_ADDRESS__
    __sanitizer_set_death_callback(Show);
#endif
  }
  void OnTestStart(const testing::TestInfo&) override { log.emplace(); }
  void OnTestEnd(const testing::TestInfo& test) override {
    if (test.result()->Failed()) Show();
    log.reset();
  }

 private:
  static void Show() {
    if (!log) return;
    for (const LogCapture::Line& line : log->lines) {
      if (line.level != LogLevel::Info)
        fmt::print(stderr, "{}: {}\n", line.level == LogLevel::Error ? "error" : "warning", line.text);
    }
  }
  static inline std::optional<LogCapture> log;
};

}  // namespace

// The last line counts the tests, in words that any tool can read.
int main(int count, char** words) {
  testing::InitGoogleTest(&count, words);
  testing::UnitTest& all = *testing::UnitTest::GetInstance();
  all.listeners().Append(new KeptLog);
  // Two runs at once stay out of each other's files.
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("vellumtide{}", getpid());
  std::filesystem::create_directories(folder);
  setenv("TEST_TMPDIR", folder.c_str(), 1);
  const int result = RUN_ALL_TESTS();
  std::filesystem::remove_all(folder);
  fmt::print("{} passed, {} failed\n", all.successful_test_count(), all.failed_test_count());
  return result;
}
