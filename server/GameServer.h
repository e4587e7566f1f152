#pragma once

#include <string>

#include "base/AssetShelf.h"
#include "base/HttpServer.h"
#include "base/Random.h"
#include "net/ServerTypes.h"
#include "server/Configuration.h"
#include "server/Feature.h"
#include "server/Live.h"
#include "server/Names.h"

// The local game server: requests, live connections and the configuration, all on the loop that it is given.
// Its players live in its data folder, where it also writes `servers.json`, the file by which a game finds
// it.
class GameServer {
 public:
  struct Options {
    std::string data;    // the folder of its players
    std::string assets;  // the game's, whose configuration it shares
    std::string address = "127.0.0.1";
    int port = 0;            // 0 takes a free one and keeps it over a restart
    int64_t clockAhead = 0;  // milliseconds by which the server's clock differs from the loop's
    bool developer = false;  // answers "/admin/..." too, and games show their tools
    // Where new accounts begin in the tutorials; 21 is behind them all.
    int firstLevel = 0;
    bool loginRewards = true;  // false: no day's first login brings anything
    uint64_t seed = 0;         // of all that chance decides, so that it can be repeated; 0: of real chance
    std::string language = SystemLanguage();  // of the machine, "de_AT.UTF-8": tells the players' country
  };
  GameServer(Loop& loop, const Options& options);
  ~GameServer();
  GameServer(const GameServer&) = delete;

  // One more, which is asked before those that are there.
  void Add(Feature feature) { features.insert(features.begin(), std::move(feature)); }

  bool IsListening() const { return http.Port() && configurationHttp.Port(); }
  static std::string DatabaseFile(const std::string& data) { return data + "/players.db"; }
  static std::string ServersFile(const std::string& data) { return data + "/servers.json"; }

  // What the features share.

  Loop& loop;
  Database database;
  Players players;
  Sessions sessions;
  Configuration configuration;
  SharedSecrets secrets;
  EncryptionDecryptionManager cipher;
  Live live;

  int64_t Now() const { return loop.UtcMilliseconds() + options.clockAhead; }
  bool LetsCheat() const { return options.developer; }
  // For whatever is left to chance here.
  Random Chance() { return options.seed ? Random(seeds.Next()) : Random(); }
  int FirstLevel() const { return options.firstLevel; }
  bool HasLoginRewards() const { return options.loginRewards; }
  // Whatever happens to players happens in here, wholly or not at all, and they hear of it once it is stored.
  // The handlers of requests and of most events run in one already; a timer begins its own.
  void InTransaction(const std::function<void()>& work);
  // Something has happened that no player would like to lose to a damaged file: the store is copied next, as
  // long as copies take little of the time.
  void CopySoon();

 private:
  AssetShelf store;  // what the game fetches when it needs it

  struct Outcome {
    int status = 200;
    Json data;
    std::string newToken;
  };
  void Connect();
  void Guard(const std::function<void()>& entry);
  void Listen(HttpServer& server, const char* kept, int port);
  void WriteServers();
  const Feature::Request* Find(const HttpServer::Request& request, std::vector<std::string>& places) const;
  void Recognise(const std::string& token, Call& call);
  void Answer(const HttpServer::Request& request, const HttpServer::Respond& respond);
  void AnswerConfiguration(const HttpServer::Request& request, const HttpServer::Respond& respond);
  static Outcome Refused(const std::string& why, int status);
  Outcome Handle(const CallHandler& handler, Call& call, bool isTransaction = true);
  std::optional<Outcome> AnsweredBefore(const Call& call);
  void Remember(const Call& call, const Json& answer);
  std::optional<Json> Open(const Json& envelope) const;
  Json Seal(const Json& data) const;

  SocketIoServer::Decision LetIn(const HttpServer::Request& request);
  void OnConnect(const Live::Client& client);
  void OnDisconnect(const Live::Client& client);
  void OnEvent(const Live::Client& client, const std::string& event, const Json& arguments,
               const SocketAck& answer);
  void LookForNotices();
  void DeleteAccounts();
  void CopyStore(double seconds);

  Options options;
  Random seeds;
  ServerList servers;
  std::string requestPath, socketPath;  // of the protocol, before the features' own
  std::vector<Feature> features;
  HttpServer http, configurationHttp;
  SocketIoServer sockets;
  Loop::Timer nextLook, nextCopy, nextDeletion;
  double copyRests = 0;  // no copy is made before this time
  int64_t seenChanges = 0;
};
