/*
 * Opens WebSockets as a client. The address is split, then an Attempt resolves the host, connects,
 * does the TLS handshake if the address is secure, and asks for the upgrade. Success hands the
 * stream to an OpenWebSocket, while an error or the time limit ends in Fail. Both take the
 * callback out before calling it, so it is told once. Pending steps hold the attempt weakly, so it
 * lives as long as the pointer that Open returned.
 */
#include <boost/asio/connect.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include "base/Io.h"
#include "base/WebSocketStream.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;

namespace {

using Plain = beast::websocket::stream<tcp::socket>;
using Secure = beast::websocket::stream<asio::ssl::stream<tcp::socket>>;

struct Address {
  bool secure = false;
  std::string host, port, target;

  static std::optional<Address> Read(const std::string& url) {
    Address a;
    a.secure = url.starts_with("wss://") || url.starts_with("https://");
    size_t scheme = url.find("://");
    if (scheme == url.npos || (!a.secure && !url.starts_with("ws://") && !url.starts_with("http://")))
      return std::nullopt;
    std::string rest = url.substr(scheme + 3);
    size_t slash = std::min(rest.find_first_of("/?"), rest.size());
    a.target = rest.substr(slash);
    if (!a.target.starts_with('/')) a.target = "/" + a.target;
    a.host = rest.substr(0, slash);
    a.port = a.secure ? "443" : "80";
    // A colon with a "]" after it belongs to an IPv6 address such as "[::1]" and starts no port.
    if (size_t colon = a.host.rfind(':'); colon != a.host.npos && a.host.find(']', colon) == a.host.npos) {
      a.port = a.host.substr(colon + 1);
      a.host.resize(colon);
    }
    return a;
  }
};

// One attempt; it is over when opened has been called, or nobody holds it any more.
template <class Stream>
struct Attempt : std::enable_shared_from_this<Attempt<Stream>> {
  using Self = std::shared_ptr<Attempt>;
  template <class... A>
  Attempt(Loop& loop, Address address, std::vector<std::pair<std::string, std::string>> headers,
          WebSocket::Opened opened, A&&... a)
      : address(std::move(address)),
        headers(std::move(headers)),
        opened(std::move(opened)),
        resolver(loop.SocketIo().context),
        stream(std::make_unique<Stream>(loop.SocketIo().context, std::forward<A>(a)...)) {}

  void Begin() {
    boost::system::error_code isName;
    auto number = asio::ip::make_address(address.host, isName);
    // A numeric address needs no look-up and connects at once.
    if (!isName) {
      tcp::endpoint place(number, uint16_t(std::atoi(address.port.c_str())));
      return beast::get_lowest_layer(*stream).async_connect(place, Next(&Attempt::Connected));
    }
    resolver.async_resolve(
        address.host, address.port, [weak = this->weak_from_this()](auto error, auto places) {
          auto me = weak.lock();
          if (!me) return;
          if (error) return me->Fail(error.message());
          asio::async_connect(beast::get_lowest_layer(*me->stream), places, [weak](auto e, auto&&) {
            if (auto self = weak.lock()) e ? self->Fail(e.message()) : self->Connected();
          });
        });
  }
  // Wraps a step as a completion handler: an error goes to Fail, success to the step, and nothing
  // happens when the attempt has been let go.
  auto Next(void (Attempt::*step)()) {
    return [weak = this->weak_from_this(), step](auto error) {
      if (auto me = weak.lock()) error ? me->Fail(error.message()) : ((*me).*step)();
    };
  }
  void Connected() {
    if constexpr (std::is_same_v<Stream, Secure>) {
      // Both must be set before the handshake: the name tells the server which certificate to
      // present, and the callback checks that the certificate was issued for this host.
      SSL_set_tlsext_host_name(stream->next_layer().native_handle(), address.host.c_str());
      stream->next_layer().set_verify_callback(asio::ssl::host_name_verification(address.host));
      stream->next_layer().async_handshake(asio::ssl::stream_base::client, Next(&Attempt::Shake));
    } else {
      Shake();
    }
  }
  void Shake() {
    // Must be in place before async_handshake builds the request. set replaces a field of the same
    // name, so of two equal names the later one is sent.
    stream->set_option(beast::websocket::stream_base::decorator(
        [headers = headers](beast::websocket::request_type& request) {
          for (auto& [name, value] : headers) request.set(name, value);
        }));
    // The Host field names the port only when it isn't the scheme's own: "host" for wss on 443,
    // "host:8443" for 8443.
    bool usual = address.port == (address.secure ? "443" : "80");
    stream->async_handshake(reply, address.host + (usual ? "" : ":" + address.port), address.target,
                            [weak = this->weak_from_this()](auto error) {
                              auto me = weak.lock();
                              if (!me) return;
                              if (error) return me->Fail(error.message());
                              auto open = std::make_shared<OpenWebSocket<Stream>>(std::move(*me->stream));
                              // Emptied here, so that the time limit finds nobody left to tell if
                              // it runs out later.
                              auto tell = std::exchange(me->opened, nullptr);
                              if (tell) tell(open, {});
                              // Reading starts after the callback, which can thus set onText and
                              // onClose before the first text arrives.
                              open->Read();
                            });
  }
  void Fail(const std::string& why) {
    WebSocket::Refusal refusal{int(reply.result_int()), reply.body(), why};
    // The status counts only when the server answered and declined, which is recognised by the
    // library's message, letter for letter. A timeout or a failed connection reports 0.
    if (why != "The WebSocket handshake was declined by the remote peer") refusal.status = 0;
    if (auto tell = std::exchange(opened, nullptr)) tell(nullptr, refusal);
  }

  Address address;
  std::vector<std::pair<std::string, std::string>> headers;
  WebSocket::Opened opened;
  tcp::resolver resolver;
  std::unique_ptr<Stream> stream;
  beast::websocket::response_type reply;
  Loop::Timer limit;
};

template <class Made>
std::shared_ptr<void> Start(Loop& loop, double seconds, const std::shared_ptr<Made>& attempt) {
  // A strong pointer here would keep the attempt alive after its holder let go. The limit covers
  // every step together, from the look-up to the upgrade.
  attempt->limit = loop.After(seconds, [weak = std::weak_ptr(attempt)] {
    if (auto me = weak.lock()) me->Fail("no answer in time");
  });
  attempt->Begin();
  return attempt;
}

asio::ssl::context& Certificates() {
  // Built at the first secure attempt and shared by the later ones, so the system's certificates
  // are set up once.
  static asio::ssl::context context = [] {
    asio::ssl::context made(asio::ssl::context::tls_client);
    made.set_default_verify_paths();
    made.set_verify_mode(asio::ssl::verify_peer);
    return made;
  }();
  return context;
}

}  // namespace

std::shared_ptr<void> WebSocket::Open(Loop& loop, const std::string& url,
                                      std::vector<std::pair<std::string, std::string>> headers,
                                      double seconds, Opened opened) {
  auto address = Address::Read(url);
  if (!address) {
    // The refusal goes through the loop instead of being called from within Open. There is no
    // attempt to hold, hence the null.
    loop.Post([opened] { opened(nullptr, {0, "", "this is no address of a WebSocket"}); });
    return nullptr;
  }
  if (address->secure)
    return Start(loop, seconds,
                 std::make_shared<Attempt<Secure>>(loop, *address, std::move(headers), std::move(opened),
                                                   Certificates()));
  return Start(loop, seconds,
               std::make_shared<Attempt<Plain>>(loop, *address, std::move(headers), std::move(opened)));
}
