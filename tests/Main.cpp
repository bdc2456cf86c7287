#include <gtest/gtest.h>

// The last line counts the tests, in words that any tool can read.
int main(int count, char** words) {
  testing::InitGoogleTest(&count, words);
  const int result = RUN_ALL_TESTS();
  const testing::UnitTest& all = *testing::UnitTest::GetInstance();
  fmt::print("{} passed, {} failed\n", all.successful_test_count(), all.failed_test_count());
  return result;
}
