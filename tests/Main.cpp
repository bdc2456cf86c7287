#include <gtest/gtest.h>
#include <unistd.h>

// The last line counts the tests, in words that any tool can read.
int main(int count, char** words) {
  testing::InitGoogleTest(&count, words);
  // Two runs at once stay out of each other's files.
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("vellumtide{}", getpid());
  std::filesystem::create_directories(folder);
  setenv("TEST_TMPDIR", folder.c_str(), 1);
  const int result = RUN_ALL_TESTS();
  std::filesystem::remove_all(folder);
  const testing::UnitTest& all = *testing::UnitTest::GetInstance();
  fmt::print("{} passed, {} failed\n", all.successful_test_count(), all.failed_test_count());
  return result;
}
