/*
 * Runs a game server for several players, or carries out one command on a server's folder and
 * ends. main first reads all its words: known options fill the GameServer options, and the rest
 * are gathered as a command. A command goes to Operator, and no server is started. Otherwise the
 * address and the folder are checked before the loop and the server are built, and main then waits
 * in the loop. The exit status is 2 for a refusal, a failed command or an exception, and 1 if the
 * server doesn't listen.
 */
#include <boost/asio/ip/address.hpp>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <limits>

#include "base/Files.h"
#include "server/GameServer.h"
#include "server/Operator.h"
#include "server/ServedFolder.h"

namespace {

constexpr const char* kHelp = R"(varnel-server                  a server for several players
  --data FOLDER          where its players are kept; by default, with those of the game's own server
  --address A --port N   where it listens; by default, 127.0.0.1 and a free port, the same each time
  --developer            also answer developers' requests

It writes FOLDER/servers.json. Everyone who wants to play together starts the game with that file:
  ./play --servers FOLDER/servers.json
  ./play --servers FOLDER/servers.json --data ANOTHER_FOLDER    a second player on the same computer
  ./play                                                        enough where the server runs without --data

To let other computers join, set A to this computer's address in your network, such as 192.168.1.20, copy the
file to them once, and open ports N and N+1 in the firewall.

varnel-server [--data FOLDER] COMMAND    changes what players get from the server with that folder, running or
                                         not, including the one inside the game:
)";

// 65535 is the highest port there is, so the port that is asked for must stop one short of it.
constexpr int kLastPort = 65534;  // the next one is needed, too

int Refuse(const std::string& why) {
  std::fprintf(stderr, "%s\n", why.c_str());
  return 2;
}

}  // namespace

int main(int count, char** words) try {
  GameServer::Options options;
  options.data = Files::OfThisUser();
  // The assets lie beside the program itself, wherever it was started from:
  // /opt/game/varnel-server reads /opt/game/assets.
  options.assets = std::filesystem::read_symlink("/proc/self/exe").parent_path().string() + "/assets";
  std::vector<std::string> order;
  for (int i = 1; i < count; ++i) {
    std::string word = words[i];
    // Moves i on, so that the loop doesn't take the value for a word of its own. After the last
    // word it gives an empty string, which --port turns into 0 and refuses.
    auto next = [&] { return i + 1 < count ? std::string(words[++i]) : std::string(); };
    if (word == "--data")
      options.data = next();
    else if (word == "--address")
      options.address = next();
    else if (word == "--port") {
      options.port = std::atoi(next().c_str());
      if (options.port < 1 || options.port > kLastPort) return Refuse("A port is a number from 1 to 65534.");
    } else if (word == "--developer")
      options.developer = true;
    else if (word == "--help")
      return std::printf("%s%s", kHelp, Operator::Help().c_str()) < 0;
    else
      order.push_back(word);
  }
  if (!order.empty()) {
    if (!std::filesystem::exists(GameServer::ServersFile(options.data)))
      return Refuse("No server has run with the folder " + options.data + " yet.");
    std::string answer;
    bool done = Operator(options.data, options.assets).Do(order, answer);
    std::fputs(answer.c_str(), done ? stdout : stderr);
    return done ? 0 : 2;
  }
  // Players are told this address.
  boost::system::error_code wrong;
  if (boost::asio::ip::make_address(options.address, wrong).is_unspecified())
    return Refuse(
        "Name this computer's own address in numbers: 127.0.0.1, or such as 192.168.1.20 for others.");
  std::string file = GameServer::ServersFile(options.data);
  ServedFolder folder(options.data, ServedFolder::Server::ForAll);
  if (folder.IsTaken())
    return Refuse("A server already runs for this folder. Play against it with: ./play --servers " + file +
                  "\nIf it belongs to an open game, other computers can't reach it: close the game first.");
  // Declared before the server, which is given a reference to it: locals go in reverse order, so
  // the loop outlives the server.
  Loop loop;
  GameServer server(loop, options);
  if (!server.IsListening()) return 1;
  std::printf("Play against this server with: ./play --servers %s\n", file.c_str());
  // Output into a pipe or a file is held back in a buffer, and the wait below has no end, so
  // without this a reader there wouldn't see the line.
  std::fflush(stdout);
  loop.WaitUntil(std::numeric_limits<double>::infinity());
} catch (const std::exception& error) {
  return Refuse(std::string("The server can't work with this folder: ") + error.what());
}
