#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/Loop.h"

// One open WebSocket, whichever end opened it. Texts come in order; after onClose nothing comes any more.
class WebSocket {
 public:
  virtual ~WebSocket() = default;
  std::function<void(const std::string&)> onText;
  std::function<void(const std::string& why)> onClose;
  virtual void Send(std::string text) = 0;
  virtual void Close() = 0;

  // Opens one to a ws:// or wss:// address, whose certificate is checked. The reply to a refused request
  // comes with its status and body.
  struct Refusal {
    int status = 0;
    std::string body, problem;
  };
  using Opened = std::function<void(std::shared_ptr<WebSocket>, const Refusal&)>;
  // Letting go of the attempt gives it up.
  static std::shared_ptr<void> Open(Loop& loop, const std::string& url,
                                    std::vector<std::pair<std::string, std::string>> headers, double seconds,
                                    Opened opened);
};
