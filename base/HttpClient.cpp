#include "base/HttpClient.h"

#include <curl/curl.h>
#include <fcntl.h>
#include <unistd.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <map>

#include "base/Io.h"
#include "base/Text.h"

using boost::asio::ip::tcp;

std::string HttpReply::Header(std::string_view name) const {
  for (auto& [n, value] : headers)
    if (SameIgnoringCase(n, name)) return value;
  return {};
}

// Connects curl's sockets and timer with the loop. It lives as long as anything of it is still under way
// there.
struct HttpClient::Inside {
  Inside(Loop& loop, int mostConnections);
  ~Inside();
  void Act(curl_socket_t socket, int events);
  void Wait(curl_socket_t socket, int event);
  void Finish();
  static curl_socket_t OpenSocket(void* self, curlsocktype, curl_sockaddr* address);
  static int CloseSocket(void* self, curl_socket_t socket);

  Loop& loop;
  CURLM* multi = curl_multi_init();
  boost::asio::steady_timer timer;
  std::map<curl_socket_t, std::shared_ptr<tcp::socket>> sockets;
  std::map<curl_socket_t, int> wanted;
  std::map<CURL*, std::weak_ptr<Call::State>> calls;
  std::shared_ptr<bool> alive = std::make_shared<bool>(true);
};

struct HttpClient::Call::State {
  HttpRequest request;
  HttpReply reply;
  std::function<void(const HttpReply&)> done;
  CURL* easy = nullptr;
  curl_slist* headers = nullptr;
  Loop::Timer limit;
  Inside* client = nullptr;
  std::weak_ptr<bool> clientAlive;
  bool tooLarge = false;
  double part = 0;
  Loop::Timer progress;

  // As curl brings it, with `to` for the state.
  static size_t TakeBody(char* data, size_t size, size_t count, void* to);
  static size_t TakeHeader(char* data, size_t size, size_t count, void* to);
  static int TakeProgress(void* to, curl_off_t total, curl_off_t now, curl_off_t, curl_off_t);

  void Release() {
    if (!easy) return;
    if (!clientAlive.expired()) {
      client->calls.erase(easy);
      curl_multi_remove_handle(client->multi, easy);
    }
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
    easy = nullptr;
  }
  ~State() { Release(); }
  void End(std::string problem) {
    reply.problem = std::move(problem);
    if (!reply.problem.empty()) reply.status = 0;
    Release();
    limit.Cancel();
    if (auto call = std::exchange(done, nullptr)) call(reply);
  }
};

bool HttpClient::Call::IsDone() const {
  return !state || !state->done;
}

HttpClient::Inside::Inside(Loop& loop, int mostConnections) : loop(loop), timer(loop.SocketIo().context) {
  auto set = [this](CURLMoption option, auto value) { curl_multi_setopt(multi, option, value); };
  set(CURLMOPT_MAX_HOST_CONNECTIONS, long(mostConnections));
  set(CURLMOPT_SOCKETDATA, this);
  set(
      CURLMOPT_SOCKETFUNCTION, +[](CURL*, curl_socket_t socket, int what, void* self, void*) {
        auto& in = *static_cast<Inside*>(self);
        int now = what == CURL_POLL_REMOVE ? 0 : what, before = std::exchange(in.wanted[socket], now);
        for (int event : {CURL_POLL_IN, CURL_POLL_OUT})
          if ((now & event) && !(before & event)) in.Wait(socket, event);
        return 0;
      });
  set(CURLMOPT_TIMERDATA, this);
  set(
      CURLMOPT_TIMERFUNCTION, +[](CURLM*, long milliseconds, void* self) {
        auto& in = *static_cast<Inside*>(self);
        in.timer.cancel();
        if (milliseconds < 0) return 0;
        auto act = [&in, alive = std::weak_ptr(in.alive)] {
          if (!alive.expired()) in.Act(CURL_SOCKET_TIMEOUT, 0);
        };
        if (milliseconds == 0) {
          boost::asio::post(in.loop.SocketIo().context, act);
          return 0;
        }
        in.timer.expires_after(std::chrono::milliseconds(milliseconds));
        in.timer.async_wait([act](auto error) {
          if (!error) act();
        });
        return 0;
      });
}

HttpClient::Inside::~Inside() {
  alive.reset();
  for (auto& [easy, call] : std::map(calls)) {
    curl_multi_remove_handle(multi, easy);
    if (auto state = call.lock()) state->done = nullptr;
  }
  curl_multi_cleanup(multi);
}

void HttpClient::Inside::Wait(curl_socket_t socket, int event) {
  auto found = sockets.find(socket);
  if (found == sockets.end()) return;
  auto kind = event == CURL_POLL_IN ? tcp::socket::wait_read : tcp::socket::wait_write;
  std::weak_ptr<tcp::socket> own = found->second;
  found->second->async_wait(kind, [this, own, socket, event, alive = std::weak_ptr(alive)](auto error) {
    // The number may belong to another socket by now.
    if (error || alive.expired() || own.expired() || !(wanted[socket] & event)) return;
    Act(socket, event == CURL_POLL_IN ? CURL_CSELECT_IN : CURL_CSELECT_OUT);
    if (!alive.expired() && !own.expired() && (wanted[socket] & event)) Wait(socket, event);
  });
}

void HttpClient::Inside::Act(curl_socket_t socket, int events) {
  int running = 0;
  curl_multi_socket_action(multi, socket, events, &running);
  Finish();
}

void HttpClient::Inside::Finish() {
  std::vector<std::pair<std::shared_ptr<Call::State>, CURLcode>> ended;
  int left = 0;
  while (CURLMsg* message = curl_multi_info_read(multi, &left))
    if (message->msg == CURLMSG_DONE)
      if (auto state = calls[message->easy_handle].lock()) ended.emplace_back(state, message->data.result);
  for (auto& [state, result] : ended) {
    if (!state->easy) continue;
    long status = 0;
    curl_easy_getinfo(state->easy, CURLINFO_RESPONSE_CODE, &status);
    state->reply.status = int(status);
    state->End(result == CURLE_OK ? ""
               : state->tooLarge  ? "the reply is too large"
                                  : curl_easy_strerror(result));
  }
}

HttpClient::HttpClient(Loop& loop, int mostConnections)
    : inside(std::make_unique<Inside>(loop, mostConnections)) {}
HttpClient::~HttpClient() = default;

size_t HttpClient::Call::State::TakeBody(char* data, size_t size, size_t count, void* to) {
  auto& s = *static_cast<State*>(to);
  s.tooLarge = s.reply.body.size() + size * count > s.request.largest;
  if (s.tooLarge) return 0;
  s.reply.body.append(data, size * count);
  return size * count;
}

size_t HttpClient::Call::State::TakeHeader(char* data, size_t size, size_t count, void* to) {
  auto& headers = static_cast<State*>(to)->reply.headers;
  std::string_view line = Trim({data, size * count});
  if (line.starts_with("HTTP/")) headers.clear();  // of the reply before a redirection
  if (size_t colon = line.find(':'); colon != line.npos)
    headers.emplace_back(Trim(line.substr(0, colon)), Trim(line.substr(colon + 1)));
  return size * count;
}

int HttpClient::Call::State::TakeProgress(void* to, curl_off_t total, curl_off_t now, curl_off_t,
                                          curl_off_t) {
  auto& s = *static_cast<State*>(to);
  if (total <= 0 || !s.done) return 0;
  s.part = double(now) / double(total);
  // Not from here, where curl allows no request to be sent or cancelled.
  if (!s.progress.IsDue())
    s.progress = s.client->loop.After(0, [weak = s.client->calls[s.easy]] {
      if (auto call = weak.lock(); call && call->done) call->request.onProgress(call->part);
    });
  return 0;
}

curl_socket_t HttpClient::Inside::OpenSocket(void* self, curlsocktype, curl_sockaddr* address) {
  auto& in = *static_cast<Inside*>(self);
  auto socket = std::make_shared<tcp::socket>(in.loop.SocketIo().context);
  boost::system::error_code error;
  socket->open(address->family == AF_INET ? tcp::v4() : tcp::v6(), error);
  if (error) return CURL_SOCKET_BAD;
  // Curl has a number of its own for it, which it may close without a word: when a request is given up while
  // it connects. The next file that is opened gets that number, and we would close it instead.
  curl_socket_t number = fcntl(socket->native_handle(), F_DUPFD_CLOEXEC, 0);
  if (number < 0) return CURL_SOCKET_BAD;
  in.sockets[number] = std::move(socket);
  // Then curl may also take it for the one before, and not say again what it waits for.
  for (int event : {CURL_POLL_IN, CURL_POLL_OUT})
    if (in.wanted[number] & event) in.Wait(number, event);
  return number;
}

int HttpClient::Inside::CloseSocket(void* self, curl_socket_t socket) {
  auto& in = *static_cast<Inside*>(self);
  in.wanted.erase(socket);
  in.sockets.erase(socket);
  return ::close(socket);
}

namespace {

// Nothing is sent but what the caller says: no guess at a content type, no waiting for a go-ahead.
curl_slist* HeadersOf(const HttpRequest& request) {
  curl_slist* headers = curl_slist_append(nullptr, "Expect:");
  bool hasType = false;
  for (auto& [name, value] : request.headers) {
    if (value.find_first_of("\r\n") != value.npos) continue;
    hasType = hasType || SameIgnoringCase(name, "Content-Type");
    headers = curl_slist_append(headers, (name + ": " + value).c_str());
  }
  return hasType ? headers : curl_slist_append(headers, "Content-Type:");
}

}  // namespace

HttpClient::Call HttpClient::Send(HttpRequest request, std::function<void(const HttpReply&)> done) {
  Call call;
  call.state = std::make_shared<Call::State>();
  auto& state = *call.state;
  state.request = std::move(request);
  state.done = std::move(done);
  state.client = inside.get();
  state.clientAlive = inside->alive;
  CURL* easy = state.easy = curl_easy_init();
  inside->calls[easy] = call.state;
  auto set = [easy](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };

  set(CURLOPT_URL, state.request.url.c_str());
  set(CURLOPT_PROTOCOLS_STR, "http,https");
  set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  set(CURLOPT_FOLLOWLOCATION, 1L);
  set(CURLOPT_MAXREDIRS, 5L);
  set(CURLOPT_NOPROXY, "localhost,127.0.0.1,::1");
  set(CURLOPT_NOSIGNAL, 1L);
  set(CURLOPT_CUSTOMREQUEST, state.request.method.c_str());
  if (!state.request.body.empty() || state.request.method == "POST" || state.request.method == "PUT") {
    set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(state.request.body.size()));
    set(CURLOPT_POSTFIELDS, state.request.body.c_str());
  }
  state.headers = HeadersOf(state.request);
  set(CURLOPT_HTTPHEADER, state.headers);

  set(CURLOPT_WRITEDATA, &state);
  set(CURLOPT_WRITEFUNCTION, &Call::State::TakeBody);
  set(CURLOPT_HEADERDATA, &state);
  set(CURLOPT_HEADERFUNCTION, &Call::State::TakeHeader);
  if (state.request.onProgress) {
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFODATA, &state);
    set(CURLOPT_XFERINFOFUNCTION, &Call::State::TakeProgress);
  }
  set(CURLOPT_OPENSOCKETDATA, inside.get());
  set(CURLOPT_OPENSOCKETFUNCTION, &Inside::OpenSocket);
  set(CURLOPT_CLOSESOCKETDATA, inside.get());
  set(CURLOPT_CLOSESOCKETFUNCTION, &Inside::CloseSocket);
  if (state.request.seconds > 0)
    state.limit = inside->loop.After(state.request.seconds, [weak = std::weak_ptr(call.state)] {
      if (auto s = weak.lock()) s->End("no answer in time");
    });
  curl_multi_add_handle(inside->multi, easy);
  return call;
}
