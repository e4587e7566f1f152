/*
 * Sends requests to the game server and hands the outcome to a success or a failure handler. A
 * path gets the selected server's address in front, then the headers and the wrapped body are put
 * together and the request joins the running ones. Its reply is deciphered, checked for damage
 * and, where the session token was used, asked for once more if it was lost. A shared player
 * number decides whether anybody still hears it. Pictures take a shorter way, without deciphering,
 * repeat or player number.
 */
#include "net/RestAPI.h"

#include <list>

#include "base/Cipher.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Engine.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/ProfileChanges.h"

namespace {

constexpr double kPatience = 5;
constexpr size_t kLargestReply = 8 << 20;

// The requests under way; they end with the run.
struct Calls {
  // Declared before the running calls, so that they are destroyed before the client they came
  // from.
  HttpClient client{TheLoop()};
  std::list<HttpClient::Call> running;
  int player = 0;  // who asks: another number after each player

  void Send(HttpRequest request, std::function<void(const HttpReply&)> done) {
    running.remove_if([](auto& call) { return call.IsDone(); });
    running.push_back(
        client.Send(std::move(request), [run = &::Run::Current(), done](const HttpReply& reply) {
          run->Guard("a reply", nullptr, [&] { done(reply); });
        }));
  }
};

// A reply's text as features read it.
struct Opened {
  std::string text;
  bool isDamaged = false;  // it was sealed, but nobody can read it
};

// A query can carry a key, which is nothing for a log.
std::string WithoutQuery(const std::string& address) {
  return address.substr(0, address.find('?'));
}

Opened Open(const std::string& address, const std::string& body) {
  auto network = CBestHttpNetworkManager::Instance();
  auto& config = network->ConfigServer();
  // Every address starts with an empty text, so without the first test an unset config server
  // would match them all. Here the whole body is sealed, not just its "data".
  if (!config.empty() && address.starts_with(config)) return {network->Cipher().DecryptStr(body, false)};
  auto json = Json::Parse(body);
  if (!json) return {body, !Trim(body).empty()};
  const Json& data = (*json)["data"];
  std::string sealed = data.IsText() ? data.Text() : "";
  if (sealed.empty()) return {body};
  std::string plain = network->Cipher().DecryptStr(sealed);
  // Damaged means that the cipher gave the text back unchanged and that it isn't JSON either. A
  // "data" of "12" that comes back as "12" is still valid JSON and passes.
  return {"{\"data\":" + AsJsonValue(plain) + "}", plain == sealed && !Json::Parse(plain)};
}

CRestErrorResponse ToError(const HttpReply& reply, const std::string& text) {
  if (reply.status >= 400)
    return {reply.status, text, Trim(reply.body).empty(), "status " + std::to_string(reply.status)};
  // An answer with status 200 that can't be read also ends up as status 0, and the code that
  // reports doubt relies on that.
  return {0, "No response data.", !reply.IsAnswered(),
          reply.IsAnswered() ? "the answer can't be read" : reply.problem};
}

}  // namespace

void RestAPI::Send(const std::string& path, const char* method, const std::string& body, EAuthType auth,
                   Success success, Failure failure) {
  auto server = CBestHttpNetworkManager::Instance()->CurrentSelectedServer();
  // The failure handler runs at once here, before the caller's own call has returned.
  if (!server) return failure({0, "No response data.", true, "no server is selected"});
  CallWithFinalPath(server->GetBaseURL() + path, method, body, auth, std::move(success), std::move(failure),
                    true);
}

void RestAPI::CallWithFinalPath(const std::string& address, const char* method, const std::string& body,
                                EAuthType auth, Success success, Failure failure, bool printDebug) {
  auto network = CBestHttpNetworkManager::Instance();
  auto& secrets = network->Secrets();
  HttpRequest request{method, address};
  request.seconds = kPatience;
  request.largest = kLargestReply;
  if (auth != EAuthType::None) request.headers.emplace_back("Content-Type", "application/json");
  if (auth == EAuthType::AuthToken) request.headers.emplace_back("Authorization", network->m_AuthToken);
  if (auth == EAuthType::Client)
    request.headers.emplace_back("Authorization",
                                 "Basic " + ToBase64(secrets.m_ClientId + ":" + secrets.m_ClientSecret));
  if (auth == EAuthType::Bearer)
    request.headers.emplace_back("Authorization", "Bearer " + secrets.m_BearerToken);
  if (auto server = network->CurrentSelectedServer(); server && server->m_useOrigin)
    request.headers.emplace_back("Origin", server->GetBaseURL());
  if (!body.empty() && request.method != "GET") request.body = network->Cipher().Envelope(body).Dump();

  // What changes something carries a number, and the server answers one that it knows as it did before
  // instead of doing the thing again. Two things are claimed by a GET.
  bool changes = request.method != "GET" || address.ends_with(NetworkConstant::killReward) ||
                 address.ends_with(NetworkConstant::report_popup);
  bool isCounted = auth == EAuthType::AuthToken && changes;
  // Set before the request is copied for the repeat, so both sendings carry the same number and
  // the server can recognise the second.
  if (isCounted) request.headers.emplace_back("Request", RandomId(20));

  int player = Of<Calls>().player;
  auto take = [=, sent = TheLoop().Now()](const HttpReply& reply, const std::function<void()>& askAgain) {
    // If the request went out as player 3 and DropReplies has made it 4, neither handler is
    // called. Requests without the session token skip this test.
    if (auth == EAuthType::AuthToken && player != Of<Calls>().player)
      return Log::Info("Rest API : the player has left, so nobody hears the answer of {}",
                       WithoutQuery(address));
    Opened opened = Open(address, reply.body);
    // A damaged answer is none: read as an empty record it would overwrite what the player has.
    bool isDamaged = opened.isDamaged && auth != EAuthType::None;
    // A status such as 404 is a clear answer and isn't asked for again. The repeat comes in with
    // an empty askAgain, so there is never a third sending.
    if (askAgain && (!reply.IsAnswered() || reply.status >= 500 || isDamaged)) return askAgain();
    if (auto socket = CSocketHandler::Instance())
      socket->UpdateLastPingTime(int((TheLoop().Now() - sent) * 1000), WithoutQuery(address));
    if (!reply.IsAnswered() || reply.status >= 400 || isDamaged) {
      CRestErrorResponse error = ToError(reply, opened.text);
      if (printDebug) Log::Info("Rest API Error In: {}. Error: {}", address, error.Problem);
      bool isInTrouble = error.Status >= 500;
      // A report of the connection says nothing of the player.
      bool isReport = address.ends_with(NetworkConstant::LOG_DETAIL);
      // The server may have done the thing although no usable answer came, so the player's data is
      // in doubt. A lost answer passes 0 seconds, a status of 500 or more passes kRecovery, which
      // is 10. A status such as 400 is a plain no and raises no doubt.
      if (isCounted && !isReport && (!error.Status || isInTrouble))
        Of<ProfileChanges>().onDoubt(isInTrouble ? kRecovery : 0);
      return failure(error);
    }
    if (printDebug) Log::Info("Rest API Success In: {}", address);
    success({reply.status, opened.text, reply.Header("Authorization"), !Trim(reply.body).empty(), nullptr});
  };
  // One answer that gets lost is asked for once more here, so that no feature has to.
  auto askAgain = [=] { Of<Calls>().Send(request, [=](const HttpReply& reply) { take(reply, {}); }); };
  Of<Calls>().Send(request, [=](const HttpReply& reply) {
    auth == EAuthType::AuthToken ? take(reply, askAgain) : take(reply, {});
  });
}

void RestAPI::DropReplies() {
  // The calls themselves aren't stopped; their replies still arrive and are then found to carry an
  // old number.
  ++Of<Calls>().player;
}

void RestAPI::Download(const std::string& address, Success success, Failure failure) {
  HttpRequest request{"GET", address};
  request.seconds = 60;
  request.largest = 16 << 20;
  Of<Calls>().Send(std::move(request), [=](const HttpReply& reply) {
    auto picture =
        reply.IsAnswered() && reply.status < 400 ? Texture::FromBytes(reply.body, address) : nullptr;
    Log::Info("Rest API {} in Download: {}", picture ? "Success" : "Error", address);
    // Bytes that don't make a picture are a failure even with status 200, and ToError then reports
    // status 0.
    if (!picture) return failure(ToError(reply, reply.body));
    success({reply.status, reply.body, "", true, picture});
  });
}
