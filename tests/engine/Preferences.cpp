/*
 * Checks that settings outlive the process that wrote them and that an installation keeps its
 * player through damaged files and a blocked folder. A restart is played by ending one Preferences
 * or Device, or entering another Run, and opening the same folder again. Two tests provoke
 * failures on purpose, so they turn the log off first and back to Info at the end.
 */
#include "engine/Preferences.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "tests/TestFolder.h"

TEST(Preferences, SurviveARestartAndADamagedFile) {
  TestFolder folder;
  std::string path = folder + "/protected";
  std::string key = Preferences::KeyIn(folder + "/key");
  // A later start can only read the file with the key it was written with, so asking twice must
  // give the same one.
  EXPECT_EQ(Preferences::KeyIn(folder + "/key"), key);
  {
    Preferences prefs(path, key);
    prefs.Set("coins", 12);
    prefs.Set("name", "Ada");
    prefs.Set("gone", true);
    prefs.Delete("gone");
  }
  EXPECT_EQ(Files::Read(path)->find("Ada"), std::string::npos) << "it isn't stored in the clear";
  {
    Preferences prefs(path, key);
    EXPECT_EQ(prefs.GetInt("coins"), 12);
    EXPECT_EQ(prefs.GetText("name"), "Ada");
    EXPECT_FALSE(prefs.Has("gone"));
  }
  // With the copy spoiled too, no good version is left: coins falls back to the default passed in.
  for (std::string place : {path, path + ".copy"}) Files::Write(place, "nonsense");
  Preferences prefs(path, key);
  EXPECT_EQ(prefs.GetInt("coins", 5), 5);
  EXPECT_TRUE(Files::Has(path + ".damaged"));
}

// One bad byte anywhere in any file of an installation, and the player is still who they were.
TEST(Preferences, NoByteIsWorthAnAccount) {
  Log::SetLevel(Log::Level::None);
  TestFolder folder;
  std::string player;
  {
    Device device;
    device.SetDataFolder(folder);
    player = device.Identifier();
    device.Protected().Set("match", "saved");
    device.Plain().Set("volume", 7);
    device.SavePreferences();
  }
  for (auto& name : Files::List(folder)) {
    std::string path = folder + "/" + name;
    const std::string good = *Files::Read(path);
    for (size_t i = 0; i < good.size(); ++i) {
      std::string bad = good;
      // Odd positions get their lowest bit flipped, so 'a' (0x61) becomes 0x60; even ones become
      // 0xFF. Each round starts from good, so the damage within a file doesn't add up.
      bad[i] = char(i % 2 ? bad[i] ^ 1 : 0xFF);
      Files::Write(path, bad);
      Device device;
      device.SetDataFolder(folder);
      ASSERT_EQ(device.Identifier(), player) << name << " at " << i;
      ASSERT_EQ(device.Protected().GetText("match"), "saved") << name << " at " << i;
      ASSERT_EQ(device.Plain().GetInt("volume"), 7) << name << " at " << i;
    }
  }
  // A file put aside under another name would raise this count.
  EXPECT_EQ(Files::List(folder).size(), 8u) << "nothing had to be put aside";
  Log::SetLevel(Log::Level::Info);
}

TEST(Preferences, AnOldInstallationStaysWhoItWas) {
  TestFolder folder;
  std::string player(32, 'a');
  Files::Write(folder + "/device", player);
  Device device;
  device.SetDataFolder(folder);
  EXPECT_EQ(device.Identifier(), player);
}

TEST(Preferences, ThePlayerIsToldOnceWhenNothingCanBeSaved) {
  Log::SetLevel(Log::Level::None);
  TestFolder folder;
  std::string data = folder + "/phone";
  Device device;
  device.SetDataFolder(data);
  int told = 0;
  device.onNotSaved = [&] { ++told; };
  std::filesystem::remove_all(data);
  // A plain file at the folder's path makes each of the three saves fail.
  Files::Write(data, "a file where the folder was");
  for (int i = 0; i < 3; ++i) {
    device.Plain().Set("coins", i);
    device.SavePreferences();
  }
  EXPECT_EQ(told, 1);
  std::filesystem::remove(data);
  device.SavePreferences();
  // The loop's last value was 2, and it gets through without another Set.
  EXPECT_EQ(Preferences(data + "/preferences.json").GetInt("coins"), 2) << "it is saved as soon as it can be";
  Log::SetLevel(Log::Level::Info);
}

TEST(Preferences, AreWrittenWhenTheGameIsPutToSleep) {
  TestFolder folder;
  ::Run sleeping, restarted;
  ::Run::Entry entry{sleeping};
  Of<Device>().SetDataFolder(folder);
  Of<Device>().Plain().Set("coins", 12);
  // Nothing else here saves, and the first run lives on to the end of the test, so the write can't
  // come from a destructor.
  Of<Stage>().Pause(true);
  ::Run::Entry later{restarted};
  Of<Device>().SetDataFolder(folder);
  EXPECT_EQ(Of<Device>().Plain().GetInt("coins"), 12);
}
