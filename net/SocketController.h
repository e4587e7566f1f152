#pragma once

#include <map>
#include <string>

#include "base/Record.h"
#include "engine/core/Operation.h"
#include "net/ESocketCallType.h"

// Takes the deciphered JSON text of a pushed event, or {"status":"200","data":...} of an acknowledgement.
using SocketCallback = HandlerOf<const std::string&>;

// What is said over the live connection: events by their number, with enciphered payloads. The table of
// handlers outlives every connection.
class SocketController {
 public:
  static void AddRegisterEvent(ESocketCallType event, SocketCallback handler);
  static void RegisterAllEvents();
  // Nothing is sent without a connection. Only with a time limit, in seconds, the handler is sure to be
  // called: with the status 0 when there is no connection, or no answer by then. One that comes later is
  // dropped, but the server may have done what it was asked for.
  static void Emit(ESocketCallType event, const std::string& data, SocketCallback acknowledged,
                   double limit = 0);
  static void Emit(ESocketCallType event, SocketCallback acknowledged, double limit = 0) {
    Emit(event, std::string(), std::move(acknowledged), limit);
  }
  template <IsRecord T>
  static void Emit(ESocketCallType event, const T& data, SocketCallback acknowledged, double limit = 0) {
    Emit(event, ToJson(data), std::move(acknowledged), limit);
  }
  // The player leaves the account: what was asked for it is answered to nobody any more.
  static void DropReplies();
};
