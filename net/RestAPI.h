#pragma once

#include <string>

#include "base/HttpClient.h"
#include "base/Record.h"
#include "engine/core/Operation.h"
#include "engine/draw/Texture.h"
#include "net/LoginTypes.h"
#include "net/NetworkConstant.h"

// A request that was answered with a status below 400. `Data` is the reply after deciphering, in the form
// {"data": ...}; other replies stay as they came.
struct CRestResponse {
  int Status = 0;
  std::string Data;
  std::string AuthToken;  // the new session token after a login
  // As its callers expect it: true when the reply holds a text.
  bool IsResponseNull = false;
  std::shared_ptr<Texture> DataAsTexture2D;

  // The record that stands under "data".
  template <class T>
  T As() const {
    auto reply = Json::Parse(Data);
    return reply ? FromJson<T>((*reply)["data"]) : T();
  }
};

// Any other request: refused, unanswered, or out of time.
struct CRestErrorResponse {
  int Status = 0;  // 0 when no answer came
  std::string Data;
  bool IsResponseNull = true;  // true when no body came
  std::string Problem;         // in plain words
};

// Asks the game server. Handlers belong to a component and are dropped with it:
//
//   RestAPI::Call(NetworkConstant::getUser, "GET", Handler(this, &Profile::OnReply), Handler(this,
//   &Profile::OnError));
class RestAPI {
 public:
  using Success = HandlerOf<const CRestResponse&>;
  using Failure = HandlerOf<const CRestErrorResponse&>;
  static constexpr double kRecovery = 10;  // so many seconds a server in trouble is left alone

  static void Call(const std::string& path, const char* method, Success success, Failure failure) {
    Send(path, method, {}, EAuthType::AuthToken, std::move(success), std::move(failure));
  }
  static void Call(const std::string& path, const char* method, EAuthType auth, Success success,
                   Failure failure) {
    Send(path, method, {}, auth, std::move(success), std::move(failure));
  }
  template <class Body>
  static void Call(const std::string& path, const char* method, const Body& body, Success success,
                   Failure failure) {
    Send(path, method, ToJson(body), EAuthType::AuthToken, std::move(success), std::move(failure));
  }
  template <class Body>
  static void Call(const std::string& path, const char* method, const Body& body, EAuthType auth,
                   Success success, Failure failure) {
    Send(path, method, ToJson(body), auth, std::move(success), std::move(failure));
  }
  // To a full address, with a body that is JSON already or empty.
  static void CallWithFinalPath(const std::string& address, const char* method, const std::string& body,
                                EAuthType auth, Success success, Failure failure, bool printDebug);
  // The player leaves the account: what was asked for it is answered to nobody any more. Requests without
  // the session's token go on.
  static void DropReplies();
  // A picture from a full address.
  static void Download(const std::string& address, Success success, Failure failure);

 private:
  static void Send(const std::string& path, const char* method, const std::string& body, EAuthType auth,
                   Success success, Failure failure);
};
