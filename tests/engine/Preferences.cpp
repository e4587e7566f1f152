#include "engine/Preferences.h"

#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/Device.h"
#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "tests/TestFolder.h"

TEST(Preferences, SurviveARestartAndADamagedFile) {
  TestFolder folder;
  std::string path = folder + "/protected";
  std::string key = Preferences::KeyIn(folder + "/key");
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
  Files::Write(path, "nonsense");
  Preferences prefs(path, key);
  EXPECT_EQ(prefs.GetInt("coins", 5), 5);
  EXPECT_TRUE(Files::Has(path + ".damaged"));
}

TEST(Preferences, AreWrittenWhenTheGameIsPutToSleep) {
  TestFolder folder;
  ::Run sleeping, restarted;
  ::Run::Entry entry{sleeping};
  Of<Device>().SetDataFolder(folder);
  Of<Device>().Plain().Set("coins", 12);
  Of<Stage>().Pause(true);
  ::Run::Entry later{restarted};
  Of<Device>().SetDataFolder(folder);
  EXPECT_EQ(Of<Device>().Plain().GetInt("coins"), 12);
}
