#include "net/RestAPI.h"

#include <list>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/Engine.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"

namespace {

constexpr double kPatience = 5;

// The requests under way; they end with the run.
struct Calls {
  HttpClient client{TheLoop()};
  std::list<HttpClient::Call> running;

  void Send(HttpRequest request, std::function<void(const HttpReply&)> done) {
    running.remove_if([](auto& call) { return call.IsDone(); });
    running.push_back(
        client.Send(std::move(request), [run = &::Run::Current(), done](const HttpReply& reply) {
          run->Guard("a reply", nullptr, [&] { done(reply); });
        }));
  }
};

std::string Decipher(const std::string& address, const std::string& body) {
  auto network = CBestHttpNetworkManager::Instance();
  auto& config = network->ConfigServer();
  if (!config.empty() && address.starts_with(config)) return network->Cipher().DecryptStr(body, false);
  auto json = Json::Parse(body);
  if (!json || !(*json)["data"].IsText() || (*json)["data"].Text().empty()) return body;
  return "{\"data\":" + AsJsonValue(network->Cipher().DecryptStr((*json)["data"].Text())) + "}";
}

CRestErrorResponse ToError(const std::string& address, const HttpReply& reply) {
  if (!reply.IsAnswered()) return {0, "No response data.", true, reply.problem};
  return {reply.status, Decipher(address, reply.body), Trim(reply.body).empty(),
          "status " + std::to_string(reply.status)};
}

}  // namespace

void RestAPI::Send(const std::string& path, const char* method, const std::string& body, EAuthType auth,
                   Success success, Failure failure) {
  auto server = CBestHttpNetworkManager::Instance()->CurrentSelectedServer();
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

  Of<Calls>().Send(std::move(request), [=, sent = TheLoop().Now()](const HttpReply& reply) {
    if (auto socket = CSocketHandler::Instance())
      socket->UpdateLastPingTime(int((TheLoop().Now() - sent) * 1000), address);
    if (!reply.IsAnswered() || reply.status >= 400) {
      CRestErrorResponse error = ToError(address, reply);
      if (printDebug) Log::Info("Rest API Error In: {}. Error: {}", address, error.Problem);
      return failure(error);
    }
    if (printDebug) Log::Info("Rest API Success In: {}", address);
    success({reply.status, Decipher(address, reply.body), reply.Header("Authorization"),
             !Trim(reply.body).empty(), nullptr});
  });
}

void RestAPI::Download(const std::string& address, Success success, Failure failure) {
  HttpRequest request{"GET", address};
  request.seconds = 60;
  request.largest = 16 << 20;
  Of<Calls>().Send(std::move(request), [=](const HttpReply& reply) {
    auto picture =
        reply.IsAnswered() && reply.status < 400 ? Texture::FromBytes(reply.body, address) : nullptr;
    Log::Info("Rest API {} in Download: {}", picture ? "Success" : "Error", address);
    if (!picture) return failure(ToError(address, reply));
    success({reply.status, reply.body, "", true, picture});
  });
}
