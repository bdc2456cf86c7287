#pragma once

#include <gtest/gtest.h>

#include "engine/Preferences.h"

// A folder for one test, which goes with it.
struct TestFolder : Path {
  TestFolder() : Path(Path(testing::TempDir()) / "folder") { CreateFolder(*this); }
  ~TestFolder() {
    Preferences::Get().Open({});
    std::filesystem::remove_all(*this);
  }
  TestFolder(const TestFolder&) = delete;
};
