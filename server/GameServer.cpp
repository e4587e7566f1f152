/*
 * Turns HTTP requests and Socket.IO events into calls to the features' handlers, and seals what
 * comes back. A request is matched by Find, its player by Recognise, its body is decrypted by
 * Open, and Handle runs the handler; an event takes the same road with the session of its
 * connection. Handle stores the answer in the handler's transaction, so that a repeated request
 * gets the same one. Timers on the same loop push notices, delete accounts and copy the store, and
 * arm themselves again.
 */
#include "server/GameServer.h"

#include <chrono>
#include <filesystem>

#include "base/Files.h"
#include "base/Log.h"
#include "base/Milliseconds.h"
#include "base/Text.h"
#include "server/SharePage.h"

namespace {

// Bytes, 1,048,576 of them, for both HTTP servers.
constexpr size_t kLargestBody = 1 << 20;
constexpr double kSecondsBetweenLooks = 1, kSecondsBetweenDeletions = 3600;
// A young store is copied soon; a large one so seldom that nobody feels it.
constexpr double kFirstCopy = 15, kNextCopy = 300, kShareOfCopies = 0.001;
constexpr int64_t kRemembers = Milliseconds::kMinute;        // an answer, for whoever asks once more
constexpr int64_t kDeletionTakes = 30 * Milliseconds::kDay;  // a player can revoke it as long

// A missing file is logged and gives a default T, so construction goes on with empty values.
template <class T>
T ReadFile(const std::string& path) {
  auto text = Files::Read(path);
  if (!text) Log::Error("the server needs {}", path);
  return text ? FromJson<T>(*text) : T();
}

// "/a/{0}" fits "/a/b", and b is its place.
bool Fits(const std::string& pattern, const std::string& path, std::vector<std::string>& places) {
  // Without a placeholder the whole path must be equal, and places is left as it was.
  if (pattern.find('{') == pattern.npos) return pattern == path;
  auto wanted = Split(pattern, '/'), given = Split(path, '/');
  // A placeholder stands for exactly one segment: "/a/{0}" doesn't fit "/a/b/c".
  if (wanted.size() != given.size()) return false;
  std::vector<std::string> found;
  for (size_t i = 0; i < wanted.size(); ++i) {
    // The number in the braces isn't read; places follow the order in the path. "/a/{1}/{0}" on
    // "/a/x/y" gives x, then y.
    if (wanted[i].starts_with('{'))
      found.push_back(given[i]);
    else if (wanted[i] != given[i])
      return false;
  }
  // Written after the whole path has fitted, so a pattern that fails halfway leaves nothing behind
  // for the next one.
  places = std::move(found);
  return true;
}

// An empty id means that nobody was recognised. Asker::Blocked lets in any recognised player, even
// a blocked or deleted one. Developer requests pass here without a player, because Find has
// already withheld them from a server that isn't a developer's.
bool MayAsk(const PlayerAccount& player, Asker asker) {
  bool isWelcome = player.state != ACCOUNT_STATE::BLOCKED && player.state != ACCOUNT_STATE::DELETED;
  if (asker == Asker::Anyone || asker == Asker::Developer) return true;
  return !player.id.empty() && (asker == Asker::Blocked || isWelcome);
}

}  // namespace

// Members are set up in the order of their declaration, not of this list. options comes after most
// of them, hence the use of given here; the clock handed to players and sessions reads options too
// and can't be relied on before that is set.
GameServer::GameServer(Loop& loop, const Options& given)
    : loop(loop),
      database(DatabaseFile(given.data)),
      players(database, [this] { return Now(); }),
      sessions(database, [this] { return Now(); }),
      configuration(database, given.assets + "/config"),
      secrets(ReadFile<SharedSecrets>(given.assets + "/config/secrets.json")),
      cipher(secrets.keys, secrets.ivs),
      live(cipher),
      store(std::filesystem::path(given.assets)
                .replace_filename("store")),  // which the build draws beside them
      options(given),
      seeds(given.seed),
      servers(ReadFile<ServerList>(given.assets + "/config/servers.json")),
      http(loop),
      configurationHttp(loop),
      sockets(loop) {
  // Find and OnEvent take the first match in this order, so a feature further ahead wins over a
  // later one with the same request.
  for (auto make :
       {AccountFeature, ProfileFeature, TableFeature, CityFeature, RewardFeature, SpinFeature, VideoFeature,
        GoalFeature, LeagueFeature, GiftFeature, FriendFeature, FriendChatFeature, StarBoardFeature,
        ReferralFeature, SupportFeature, ChestFeature, ItemFeature, StoreFeature, TreasureFeature})
    features.push_back(make(*this));
  // The entry of type Local gives the paths that this server answers to; with several of them, the
  // last would count.
  for (auto& server : servers.m_listOfServer)
    if (server.m_ServerType == ServerType::Local) {
      requestPath = server.m_RestEndPoint + server.m_RestVer;
      socketPath = server.m_SocketVer + server.m_SocketEndPoint + "/";
    }
  // Accounts whose time is over go before the first request can arrive. This call also starts the
  // hourly timer.
  DeleteAccounts();

  // The handlers are in place before a port opens.
  Connect();
  Listen(http, "port", options.port);
  // A fixed port of 8000 puts the configuration on 8001; with 0 both look for a port of their own.
  Listen(configurationHttp, "configuration port", options.port ? options.port + 1 : 0);
  // The file names both ports, so it is written when both are known.
  if (IsListening()) WriteServers();
  LookForNotices();
  CopyStore(kFirstCopy);
}

void GameServer::Connect() {
  http.largestBody = configurationHttp.largestBody = kLargestBody;
  http.onRequest = [this](auto& request, auto respond) { Answer(request, respond); };
  configurationHttp.onRequest = [this](auto& request, auto respond) {
    AnswerConfiguration(request, respond);
  };
  http.onWebSocket = [this](const HttpServer::Request& request,
                            HttpServer::Reply& refusal) -> std::function<void(std::shared_ptr<WebSocket>)> {
    // Returning nullptr refuses the connection with whatever refusal holds: 404 for a wrong path,
    // and below it 400 for a client that doesn't speak version 4 of the protocol.
    refusal = {404, "", {}, {}};
    if (request.path != socketPath) return nullptr;
    if (auto version = request.query.find("EIO"); version == request.query.end() || version->second != "4") {
      refusal = {400, R"({"code":5,"message":"Unsupported protocol version"})"};
      return nullptr;
    }
    // The request is copied, since this function is called after the one that makes it has ended.
    return [this, request](auto socket) { sockets.Take(socket, request); };
  };
  // LetIn guards itself, as it owes a decision even when something throws; the others have nothing
  // to return.
  sockets.onConnecting = [this](auto& request, auto&) { return LetIn(request); };
  sockets.onConnect = [this](auto client) { Guard([&] { OnConnect(client); }); };
  sockets.onDisconnect = [this](auto client) { Guard([&] { OnDisconnect(client); }); };
  sockets.onEvent = [this](auto client, auto& event, auto& arguments, auto answer) {
    Guard([&] { OnEvent(client, event, arguments, answer); });
  };
}

// The handlers capture this, so both servers stop while the other members still exist.
GameServer::~GameServer() {
  http.Stop();
  configurationHttp.Stop();
}

void GameServer::Listen(HttpServer& server, const char* kept, int port) {
  // kept is the name under which the port is stored. It is tried when no port was asked for.
  auto rows = database.Ask("SELECT value FROM settings WHERE name = ?", {kept});
  // Where phones know it, unless another program has taken that port meanwhile.
  if (!port && !rows.empty() && server.Listen(options.address, int(rows[0][0].Int()))) return;
  // Failure is logged, not thrown: the object still comes into being, and IsListening() tells
  // whether it can be reached.
  if (!server.Listen(options.address, port)) return Log::Error("the server can't be reached: it has no port");
  // Where name is a unique key, OR IGNORE preserves the first number. If 5000 is stored but taken
  // today, the server runs on a free port and tries 5000 again at its next start.
  database.Change("INSERT OR IGNORE INTO settings VALUES(?, ?)", {kept, std::to_string(server.Port())});
}

void GameServer::WriteServers() {
  std::string host =
      options.address.find(':') == std::string::npos ? options.address : "[" + options.address + "]";
  auto address = [&](const HttpServer& server) {
    return "http://" + host + ":" + std::to_string(server.Port());
  };
  servers.configServer = address(configurationHttp);
  for (auto& server : servers.m_listOfServer) {
    // An entry that already has an address keeps it, and its socket address as well.
    if (server.m_ApiBaseURL.empty()) server.m_ApiBaseURL = server.m_SocketBaseURL = address(http);
    if (options.developer) server.activeCheat = server.activeToastMessage = server.activeReporter = true;
  }
  // An unchanged file isn't written again. When writing fails the exception leaves the
  // constructor, as a server that can't be found is of no use.
  std::string file = ServersFile(options.data), text = ToJson(servers, 2);
  if (Files::Read(file) != text && !Files::Write(file, text))
    throw std::runtime_error("no game would find it without " + file);
}

void GameServer::InTransaction(const std::function<void()>& work) {
  // The hold surrounds the transaction, so what work pushes goes out after the commit. If work
  // throws, the database undoes its changes and Forget drops the pushes that told of them; the
  // caller still gets the exception.
  Live::Hold hold(live);
  try {
    database.InTransaction(work);
  } catch (...) {
    hold.Forget();
    throw;
  }
}

// What the database can't do now fails alone; the server goes on.
void GameServer::Guard(const std::function<void()>& entry) {
  try {
    entry();
  } catch (const std::exception& error) {
    Log::Error("the server couldn't do something: {}", error.what());
  }
}

// Goes through Refusal for its data, so that a refusal returned here looks to the game like one
// thrown by a handler.
GameServer::Outcome GameServer::Refused(const std::string& why, int status) {
  return {status, Refusal(why).data, {}};
}

// The handler's changes and the remembered answer are stored together or not at all. A refusal or
// failure isn't remembered, so asking again runs the handler anew.
GameServer::Outcome GameServer::Handle(const CallHandler& handler, Call& call, bool isTransaction) {
  Outcome outcome;
  try {
    if (auto before = AnsweredBefore(call)) return *before;
    auto answer = [&] {
      outcome.data = handler(call);
      Remember(call, outcome.data);
    };
    // Without a transaction here the handler begins its own, as features with beginsTransactions
    // do.
    isTransaction ? InTransaction(answer) : answer();
    // Reached after the commit, so no token goes out for a session that was rolled back.
    outcome.newToken = call.newToken;
  } catch (const Refusal& refusal) {
    outcome = {refusal.status, refusal.data, {}};
  } catch (const std::exception& error) {
    // The reason goes to the log; the game learns just the status.
    Log::Error("a call failed: {}", error.what());
    outcome = {500, {}, {}};
  }
  return outcome;
}

// The answer may have got lost, and the game asks once more.
std::optional<GameServer::Outcome> GameServer::AnsweredBefore(const Call& call) {
  // Without a number or a player, a repeat can't be told from a new call. Events carry no number
  // and so run each time.
  if (call.number.empty() || call.player.id.empty()) return std::nullopt;
  auto rows = database.Ask("SELECT answer FROM answers WHERE player = ? AND request = ?",
                           {call.player.id, call.number});
  if (rows.empty()) return std::nullopt;
  Json before = Json::Parse(rows[0][0].Text()).value_or(Json());
  Outcome outcome{200, before["data"], {}};
  // Nobody but the phone knows the token that was sent with it: this one gets a session of its own.
  if (auto opened = sessions.Find(before["session"].Text()))
    outcome.newToken = sessions.Begin(opened->player, opened->device, call.session.id);
  return outcome;
}

void GameServer::Remember(const Call& call, const Json& answer) {
  if (call.number.empty() || call.player.id.empty()) return;
  // Old answers go when this player's next one is stored, not by a timer, so one may still be
  // found after more than a minute.
  database.Note("DELETE FROM answers WHERE player = ? AND at < ?", {call.player.id, Now() - kRemembers});
  auto opened = sessions.FindByToken(call.newToken);
  Json kept = Json::MakeObject({{"data", answer}, {"session", opened ? opened->id : ""}});
  database.Note("INSERT INTO answers VALUES(?, ?, ?, ?)", {call.player.id, call.number, Now(), kept.Dump()});
}

// --- Requests ---

// None when it holds something that can't be read; null when there is nothing.
std::optional<Json> GameServer::Open(const Json& envelope) const {
  std::string token = envelope["data"].Text();
  return token.empty() ? Json() : Json::Parse(cipher.DecryptStr(token));
}

// Nothing stays nothing, so that the game can tell it from an empty record.
Json GameServer::Seal(const Json& data) const {
  return data.IsNull() ? Json() : Json(cipher.EncryptStr(data.Dump()));
}

const Feature::Request* GameServer::Find(const HttpServer::Request& request,
                                         std::vector<std::string>& places) const {
  if (!request.path.starts_with(requestPath)) return nullptr;
  std::string path = request.path.substr(requestPath.size());
  // A developer's request on another server ends the search with nullptr, and the game gets the
  // same 404 as for an unknown path.
  for (auto& feature : features)
    for (auto& known : feature.requests)
      if (request.method == known.method && Fits(known.path, path, places))
        return known.asker == Asker::Developer && !options.developer ? nullptr : &known;
  return nullptr;
}

// Sets session and player together or neither. With an unknown token call.player.id stays empty,
// which MayAsk and Answer take as not logged in.
void GameServer::Recognise(const std::string& token, Call& call) {
  auto session = sessions.FindByToken(token);
  auto player = session ? players.Find(session->player) : std::nullopt;
  if (!player) return;
  call.session = *session;
  call.player = *player;
}

void GameServer::Answer(const HttpServer::Request& request, const HttpServer::Respond& respond) {
  // The paths up to the share page need no login and are answered outside the sealed envelope,
  // before any feature is asked.
  if (request.path == "/health") return respond({request.method == "GET" ? 200 : 404, "", {}, {}});
  if (request.method == "GET" && request.path == "/country")
    return respond({200, ToJson(IPCountryData{CountryOf(options.language)})});
  constexpr std::string_view kStore = "/store";
  // The test includes the last slash but the cut doesn't, so the shelf gets "/a" for "/store/a".
  if (request.method == "GET" && request.path.starts_with("/store/"))
    return respond(store.Answer(std::string_view(request.path).substr(kStore.size())));
  if (std::string shared = requestPath + SharePage::path;
      request.method == "GET" && request.path.starts_with(shared))
    return respond(SharePage::Of(*this, request.path.substr(shared.size())));
  Live::Hold hold(live);  // until it is answered
  Call call{*this};
  call.peer = request.peer;
  // The checks go from cheap to costly: the path (404), the player (401 or 403), then decrypting
  // the body (400). Being a lambda, each can return early and still have its outcome sealed below.
  auto handle = [&]() -> Outcome {
    const Feature::Request* known = Find(request, call.places);
    if (!known) return Refused("there is no such request", 404);
    Recognise(request.Header("Authorization"), call);
    if (!MayAsk(call.player, known->asker))
      return call.player.id.empty() ? Refused("authentication_failed", 401)
                                    : Refused("this account is blocked", 403);
    // An empty body isn't an error: it becomes a null body, which the handler receives.
    auto envelope = request.body.empty() ? Json() : Json::Parse(request.body);
    auto body = envelope ? Open(*envelope) : std::nullopt;
    if (!body) return Refused("the request can't be read", 400);
    call.body = std::move(*body);
    call.number = request.Header("Request");
    return Handle(known->handler, call);
  };
  Outcome outcome = handle();
  HttpServer::Reply reply{outcome.status, Json::MakeObject({{"data", Seal(outcome.data)}}).Dump()};
  // A new token travels in the header, beside the sealed data.
  if (!outcome.newToken.empty()) reply.headers["Authorization"] = outcome.newToken;
  respond(reply);
}

// Needs no login, and ignores what follows "LB/" in the path. The document goes out as bare
// encrypted text, without the JSON envelope of other answers.
void GameServer::AnswerConfiguration(const HttpServer::Request& request, const HttpServer::Respond& respond) {
  if (request.method != "GET" || !request.path.starts_with("/api/v2/json/get/LB/"))
    return respond({404, "", {}, {}});
  respond({200, cipher.EncryptWithoutIndex(configuration.Document()), "text/plain", {}});
}

// --- Live connections ---

SocketIoServer::Decision GameServer::LetIn(const HttpServer::Request& request) {
  // This stands if the lookup throws, so that trouble with the database asks the game to try again
  // instead of telling it that its login is void.
  SocketIoServer::Decision decision{"", "try again", {}};
  Guard([&] {
    auto token = request.query.find("token");
    auto session = token == request.query.end() ? std::nullopt : sessions.FindByToken(token->second);
    auto player = session ? players.Find(session->player) : std::nullopt;
    // A blocked player may connect; OnEvent refuses what they then send.
    bool isKnown = player && player->state != ACCOUNT_STATE::DELETED;
    decision = {isKnown ? session->id : "", isKnown ? "" : "authentication_failed", {}};
  });
  return decision;
}

void GameServer::OnConnect(const Live::Client& client) {
  auto session = sessions.Find(client->identity);
  // The identity is the session id from LetIn; the session may have ended since.
  if (!session) return client->Disconnect();
  // Asked before Add, after which it would be true in any case. A second device of a player who is
  // online thus causes no presence call.
  bool wasOnline = live.IsOnline(session->player);
  live.Add(client, *session);
  // Dropped after the new one was added, so the player doesn't count as offline in between.
  live.Drop(*session, client);  // an earlier connection of the same device
  if (session->isReplaced) live.PushTo(*session, ESocketCallType::UserMultipleLogin, Json::MakeObject());
  if (wasOnline) return;
  for (auto& feature : features)
    if (feature.onPresence) feature.onPresence(session->player, true);
}

void GameServer::OnDisconnect(const Live::Client& client) {
  // Removed first, so that IsOnline speaks of the connections that remain: features hear of a
  // departure when the last one ends.
  auto session = live.Remove(client);
  if (!session || live.IsOnline(session->player)) return;
  for (auto& feature : features)
    if (feature.onPresence) feature.onPresence(session->player, false);
}

void GameServer::OnEvent(const Live::Client& client, const std::string& event, const Json& arguments,
                         const SocketAck& answer) {
  // Sends something only if the client asked for an acknowledgement; otherwise the outcome, even a
  // refusal, is dropped.
  auto reply = [&](const Outcome& outcome) {
    if (answer)
      answer(Json::MakeArray({Json::MakeObject({{"status", outcome.status}, {"data", Seal(outcome.data)}})}));
  };
  Live::Hold hold(live);
  const CallHandler* found = nullptr;
  bool isTransaction = true;
  // Events are named by their number as text: the value 7 arrives as "7". Testing found keeps the
  // first match, as the loops run on.
  for (auto& feature : features)
    for (auto& known : feature.events)
      if (!found && std::to_string(int(known.event)) == event) {
        found = &known.handler;
        isTransaction = !feature.beginsTransactions;
      }
  // Session and player are looked up again for each event, so a logout or a block also reaches a
  // connection that is already open.
  const Session* connected = live.SessionOf(client);
  auto session = connected ? sessions.Find(connected->id) : std::nullopt;
  auto player = session ? players.Find(session->player) : std::nullopt;
  if (!player) return client->Disconnect();  // it was logged out; coming back, it is told so
  auto body = Open(arguments[0]);
  if (!found || !body || !MayAsk(*player, Asker::Player)) return reply(Refused("this can't be done", 400));
  Call call{*this, std::move(*body), {}, *player, *session, {}, client->handshake.peer};
  reply(Handle(*found, call, isTransaction));
}

// Notices that a person ordered with the server's program reach their players from here.
void GameServer::LookForNotices() {
  // Armed before the work, so an exception below doesn't end the looks.
  nextLook = loop.After(kSecondsBetweenLooks, [this] { Guard([this] { LookForNotices(); }); });
  // exchange stores the new count and returns the old. When they are equal no other program has
  // written, and the query is spared.
  if (int64_t changes = database.ChangesByOthers(); std::exchange(seenChanges, changes) == changes) return;
  // Reads and removes in one statement, so a notice isn't pushed twice.
  for (auto& row : database.Ask("DELETE FROM notices RETURNING player, event"))
    live.Push(row[0].Text(), ESocketCallType(row[1].Int()), Json::MakeObject());
}

void GameServer::DeleteAccounts() {
  // Armed first, as in LookForNotices, so that a failed round is followed by another in an hour.
  nextDeletion = loop.After(kSecondsBetweenDeletions, [this] { Guard([this] { DeleteAccounts(); }); });
  players.DeleteRequested(kDeletionTakes);
}

void GameServer::CopyStore(double seconds) {
  nextCopy = loop.After(seconds, [this] {
    auto begun = std::chrono::steady_clock::now();
    Guard([&] { database.MakeCopy(); });
    std::chrono::duration<double> took = std::chrono::steady_clock::now() - begun;
    // A copy that took 0.1 seconds rests for 100, one that took 2 seconds for 2000. The regular
    // copy waits at least 300 seconds; CopySoon has to respect just the rest.
    double rest = took.count() / kShareOfCopies;
    copyRests = loop.Now() + rest;
    // Outside the Guard, so a failed copy is tried again too.
    CopyStore(std::max(kNextCopy, rest));
  });
}

void GameServer::CopySoon() {
  // With the rest over, the difference is negative and the delay becomes 0.
  CopyStore(std::max(0., copyRests - loop.Now()));
}
