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
  // Nothing is sent, and nobody is called, without a connection.
  static void Emit(ESocketCallType event, const std::string& data, SocketCallback acknowledged);
  static void Emit(ESocketCallType event, SocketCallback acknowledged) {
    Emit(event, std::string(), std::move(acknowledged));
  }
  template <IsRecord T>
  static void Emit(ESocketCallType event, const T& data, SocketCallback acknowledged) {
    Emit(event, ToJson(data), std::move(acknowledged));
  }
};
