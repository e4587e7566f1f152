/*
 * Runs the real server program as a child process and checks that a data folder has one server at
 * a time. A second one must give up without touching the file of servers, and a killed one must
 * not block its successor. Orders for a folder without a server must fail and leave no folder
 * behind.
 */
#include <gmock/gmock.h>
#include <signal.h>

#include <cstdio>
#include <filesystem>

#include "base/Files.h"
#include "server/OwnServer.h"
#include "tests/TestFolder.h"

TEST(Program, OneServerRunsForAFolderAndAfterACrashTheNextOne) {
  TestFolder folder;
  std::string build = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  auto run = [&](const std::string& how) {
    return popen((how + " \"" + build + "/varnel-server\" --data " + folder + " 2>&1").c_str(), "r");
  };
  // At the end of the output this gives an empty string, whereas a blank line still has its
  // newline.
  auto line = [](FILE* from) {
    char text[1000] = "";
    return std::string(fgets(text, sizeof text, from) ? text : "");
  };
  auto known = [&] { return Files::Read(GameServer::ServersFile(folder)); };
  auto expectRefusal = [&] {
    auto before = known();
    // Were it not refused, timeout would end it with 124 instead of 2, and the test wouldn't hang.
    FILE* second = run("timeout 10");
    EXPECT_THAT(line(second), testing::StartsWith("A server already runs for this folder."));
    for (std::string rest = "?"; !rest.empty();) rest = line(second);  // else it may die of a closed pipe
    EXPECT_EQ(WEXITSTATUS(pclose(second)), 2);
    EXPECT_EQ(known(), before);
  };
  Loop loop;
  GameServer::Options ofGame{.data = folder, .assets = build + "/assets"};
  for (const char* when : {"at first", "after a crash"}) {
    SCOPED_TRACE(when);
    // The shell prints its process number and then becomes the server under that same number, so
    // the kill below hits the server itself.
    FILE* first = run("echo $$; exec");
    int process = std::stoi(line(first));
    EXPECT_THAT(line(first), testing::StartsWith("Play against this server"));
    expectRefusal();
    auto before = known();
    OwnServer game(loop, ofGame);
    EXPECT_EQ(known(), before) << "the game plays on the one that runs";
    kill(process, SIGKILL);
    pclose(first);
  }
  // No other server is left, so this one starts its own and holds the folder.
  OwnServer game(loop, ofGame);
  expectRefusal();
}

TEST(Program, AnOrderForAFolderWithoutAServerIsRefused) {
  TestFolder folder;
  std::string build = std::filesystem::read_symlink("/proc/self/exe").parent_path();
  std::string order = "\"" + build + "/varnel-server\" --data " + folder + "/typo maintenance on 2>/dev/null";
  EXPECT_EQ(WEXITSTATUS(std::system(order.c_str())), 2);
  EXPECT_FALSE(std::filesystem::exists(folder + "/typo"));
}
