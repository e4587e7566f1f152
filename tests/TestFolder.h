#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <string>

#include "base/Cipher.h"

// The path of a new folder that no other test has, however many run at once. It goes with the test.
struct TestFolder : std::string {
  TestFolder() : std::string(testing::TempDir() + "varnel-" + RandomId(10)) {
    std::filesystem::create_directories(c_str());
  }
  TestFolder(const TestFolder&) = delete;
  ~TestFolder() { std::filesystem::remove_all(c_str()); }
};
