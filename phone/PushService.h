#pragma once

#include <string>

#include "engine/core/Operation.h"

// The phone's push service: it knows an installation by a token, to which the game server can address
// messages. Here it only issues the token; nobody sends.
class PushService {
 public:
  void RequestToken();
  Event<std::string> onToken;    // a first one, or a new one
  Event<std::string> onMessage;  // from whom
};
