#include <gmock/gmock.h>
#include <signal.h>

#include <cstdio>
#include <filesystem>

#include "base/Files.h"
#include "server/GameServer.h"
#include "tests/TestFolder.h"

TEST(Program, OneServerRunsForAFolderAndAfterACrashTheNextOne) {
  TestFolder folder;
  std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("varnel-server");
  auto run = [&](const std::string& how) {
    return popen((how + " " + program + " --data " + folder + " 2>&1").c_str(), "r");
  };
  auto line = [](FILE* from) {
    char text[1000] = "";
    return std::string(fgets(text, sizeof text, from) ? text : "");
  };
  for (const char* when : {"at first", "after a crash"}) {
    SCOPED_TRACE(when);
    FILE* first = run("echo $$; exec");
    int process = std::stoi(line(first));
    EXPECT_THAT(line(first), testing::StartsWith("Play against this server"));
    auto known = Files::Read(GameServer::ServersFile(folder));

    FILE* second = run("timeout 10");
    EXPECT_THAT(line(second), testing::StartsWith("A server already runs for this folder."));
    EXPECT_EQ(WEXITSTATUS(pclose(second)), 2);
    EXPECT_EQ(Files::Read(GameServer::ServersFile(folder)), known);
    kill(process, SIGKILL);
    pclose(first);
  }
}
