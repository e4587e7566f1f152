#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <string>

#include "base/Cipher.h"

// The path of a new folder that no other test has, however many run at once. It goes with the test. It lies
// in memory where it can, since the game waits for the disk wherever a power cut may cost a player something.
struct TestFolder : std::string {
  TestFolder() : std::string(Place() + "varnel-" + RandomId(10)) {
    std::filesystem::create_directories(c_str());
  }
  TestFolder(const TestFolder&) = delete;
  ~TestFolder() { std::filesystem::remove_all(c_str()); }

 private:
  static std::string Place() { return access("/dev/shm", W_OK) == 0 ? "/dev/shm/" : testing::TempDir(); }
};
