#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/Loop.h"

struct HttpRequest {
  std::string method = "GET", url;
  std::vector<std::pair<std::string, std::string>> headers;
  std::string body;
  double seconds = 5;                           // until it counts as failed; 0 for no limit
  size_t largest = 64 << 20;                    // of the reply, in bytes
  std::function<void(double part)> onProgress;  // from 0 to 1, when the length is known
};

struct HttpReply {
  int status = 0;       // 0 when no reply came
  std::string problem;  // why not, in plain words
  std::string body;
  std::vector<std::pair<std::string, std::string>> headers;
  bool IsAnswered() const { return status > 0; }
  std::string Header(std::string_view name) const;  // empty when it isn't there
};

// Sends requests over the loop. Only http and https are spoken, certificates are checked, and every request
// ends: with a reply, a failure, or its time limit.
class HttpClient {
 public:
  // With more requests to one server than that, the others wait for their turn while their time limits run;
  // 0 for no such limit.
  explicit HttpClient(Loop& loop, int mostConnections = 0);
  ~HttpClient();
  HttpClient(const HttpClient&) = delete;

  // A request under way. Letting go of it cancels it, and then nobody is called.
  class Call {
   public:
    void Cancel() { state.reset(); }
    bool IsDone() const;

   private:
    friend class HttpClient;
    struct State;
    std::shared_ptr<State> state;
  };
  [[nodiscard]] Call Send(HttpRequest request, std::function<void(const HttpReply&)> done);

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};
