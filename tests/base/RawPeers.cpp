/*
 * Sets HttpClient, HttpServer and SocketIoClient against peers whose bytes the tests write
 * themselves: whole, cut short or damaged. Talk reads what arrives, lets `speak` make the next
 * bytes, writes them and reads again, until the stream fails or `closes` is set. RawPeers accepts
 * connections and gives each a Talk of its own, and RawSockets adds the WebSocket handshake and
 * frames. Each connection copies `speak` when it is accepted, so a test has to set it first. All
 * this runs in the driven Loop and moves only when that is advanced.
 */
#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <openssl/sha.h>
#include <openssl/x509v3.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/write.hpp>
#include <random>
#include <thread>

#include "base/HttpClient.h"
#include "base/HttpServer.h"
#include "base/Io.h"
#include "base/Log.h"
#include "base/SocketIo.h"
#include "base/Text.h"
#include "tests/TestFolder.h"

namespace asio = boost::asio;
using asio::ip::tcp;

namespace {

// The other end by hand, byte for byte: it answers what it hears as the test says.
struct Line {
  // Grows from read to read, since a request may come in pieces; it is up to `speak` to empty it.
  std::string heard;
  bool closes = false;  // after what it says next
};
using Speak = std::function<std::string(Line&)>;

// Has to be held by a shared_ptr, as Listen takes one to itself. The pending handlers own the
// Talk: when none is left, it goes and its stream closes with it.
template <class Stream>
struct Talk : std::enable_shared_from_this<Talk<Stream>> {
  Talk(Stream stream, Speak speak) : stream(std::move(stream)), speak(std::move(speak)) {}
  void Listen() {
    stream.async_read_some(asio::buffer(room), [me = this->shared_from_this()](auto error, size_t count) {
      if (error) return;
      me->line.heard.append(me->room, count);
      // Kept in a member because async_write doesn't copy its buffer, which must live until the
      // write is done. An empty string sends nothing and the Talk listens on.
      me->says = me->speak(me->line);
      asio::async_write(me->stream, asio::buffer(me->says), [me](auto e, size_t) {
        // With `closes` set no new read starts, so the last owner goes here and the connection
        // ends.
        if (!e && !me->line.closes) me->Listen();
      });
    });
  }
  Stream stream;
  Speak speak;
  Line line;
  std::string says;
  char room[65536];
};

class RawPeers : public testing::Test {
 protected:
  RawPeers() { Accept(); }
  void Accept() {
    acceptor.async_accept([this](auto error, tcp::socket socket) {
      if (error) return;
      // Looked at anew for each connection, so a test can switch to TLS or to another certificate
      // between two of them.
      if (!certificate) {
        std::make_shared<Talk<tcp::socket>>(std::move(socket), speak)->Listen();
      } else {
        using Secure = asio::ssl::stream<tcp::socket>;
        auto talk = std::make_shared<Talk<Secure>>(Secure(std::move(socket), *certificate), speak);
        talk->stream.async_handshake(asio::ssl::stream_base::server, [talk](auto e) {
          if (!e) talk->Listen();
        });
      }
      // One async_accept takes one connection, so the next has to be asked for here.
      Accept();
    });
  }
  std::string Url(const std::string& scheme) {
    return scheme + "://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()) + "/";
  }
  HttpReply Ask(const std::string& scheme = "http") {
    HttpReply got;
    bool done = false;
    auto call = client.Send({"GET", Url(scheme)}, [&](const HttpReply& r) {
      got = r;
      done = true;
    });
    for (int i = 0; i < 1000 && !done; ++i) loop.Advance(1 / 30.);
    EXPECT_TRUE(done);
    return got;
  }
  void Play(double seconds) {
    for (double t = 0; t < seconds; t += 1 / 30.) loop.Advance(1 / 30.);
  }

  Loop loop{Loop::Time::Driven};
  // Uses the loop's own context, so it is built after the loop and its handlers run while the loop
  // advances.
  tcp::acceptor acceptor{loop.SocketIo().context, {asio::ip::address_v4::loopback(), 0}};
  std::unique_ptr<asio::ssl::context> certificate;
  Speak speak;
  HttpClient client{loop};
};

TEST_F(RawPeers, ABadReplyIsAFailureAndNeverHalfAReply) {
  // The first two differ only in whether the peer hangs up: with 9 of 100 promised bytes, the
  // client must fail at the closing and also when nothing more comes. The last leads back to
  // itself and mustn't be followed for ever.
  struct {
    const char* reply;
    bool closes;
  } cases[] = {
      {"HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this", true},
      {"HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nonly this", false},
      {"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n5\r\nhel", true},
      {"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\nzz\r\n", true},
      {"", true},
      {"\x16\x03nonsense\r\n\r\n", true},
      {"HTTP/1.1 302 Found\r\nLocation: file:///etc/hostname\r\nContent-Length: 0\r\n\r\n", false},
      {"HTTP/1.1 302 Found\r\nLocation: /\r\nContent-Length: 0\r\n\r\n", false},
  };
  for (auto& [reply, closes] : cases) {
    speak = [&](Line& line) {
      line.closes = closes;
      return std::string(reply);
    };
    HttpReply got = Ask();
    EXPECT_FALSE(got.IsAnswered()) << reply;
    EXPECT_NE(got.problem, "") << reply;
  }
}

TEST_F(RawPeers, TheServerOutlivesWhateverIsSentToIt) {
  Log::SetLevel(Log::Level::None);
  HttpServer server(loop);
  // Play(2.2) below is just longer than this, so by then the server must have let go of any peer
  // that is still waiting, also of those whose request gets no answer.
  server.patience = 2;
  server.largestBody = 1000;
  server.onRequest = [](auto& request, auto respond) {
    if (request.path != "/forgotten") respond({200, "fine", {}, {}});
  };
  ASSERT_TRUE(server.Listen("127.0.0.1", 0));
  std::vector<std::string> sent = {"",
                                   "GET / HT",
                                   "GET /forgotten HTTP/1.1\r\n\r\n",
                                   "POST / HTTP/1.1\r\nContent-Length: 50\r\n\r\nless",
                                   "POST / HTTP/1.1\r\nContent-Length: 99999999999\r\n\r\n",
                                   "GET / HTTP/1.1\r\nA: " + std::string(100000, 'a'),
                                   "GET /%zz%?&&=&%=% HTTP/1.1\r\nConnection: close\r\n\r\n"};
  std::mt19937 random(7);
  for (int i = 0; i < 100; ++i) {
    std::string bytes = "GET /a?b=c HTTP/1.1\r\nHost: a\r\nContent-Length: 3\r\n\r\nabc";
    // Up to three bytes become any value, also zero or a line break, so the damage can hit the
    // request line, a header, the length or the body.
    for (int k = 0; k < 3; ++k) bytes[random() % bytes.size()] = char(random());
    sent.push_back(bytes);
  }
  for (auto& bytes : sent) {
    tcp::socket peer(loop.SocketIo().context);
    // This blocks although the loop stands still: the system completes the connection for a
    // listening socket before anyone accepts it.
    peer.connect({asio::ip::address_v4::loopback(), uint16_t(server.Port())});
    boost::system::error_code error;
    asio::write(peer, asio::buffer(bytes), error);
    Play(2.2);
    // From here a read that finds nothing returns at once. The loop below drains any reply and
    // ends with would_block if the server still holds the connection, or with another error if it
    // is gone.
    peer.non_blocking(true);
    char room[4096];
    while (!error) peer.read_some(asio::buffer(room), error);
    EXPECT_NE(error, asio::error::would_block) << "still held: " << bytes.substr(0, 60);
  }
  Log::SetLevel(Log::Level::Info);
}

std::string Accepted(const std::string& request) {
  // "Sec-WebSocket-Key: " has 19 characters, so `at` is where the key begins; it ends before the
  // line break. The client expects the SHA-1 of the key and this fixed text, in Base64.
  size_t at = request.find("Sec-WebSocket-Key: ") + 19;
  std::string key = request.substr(at, request.find('\r', at) - at) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
  unsigned char hash[SHA_DIGEST_LENGTH];
  SHA1(reinterpret_cast<const unsigned char*>(key.data()), key.size(), hash);
  return "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
         "Sec-WebSocket-Accept: " +
         ToBase64({reinterpret_cast<char*>(hash), sizeof hash}) + "\r\n\r\n";
}

// A frame of up to 125 bytes: its first byte says the kind, and 0x80 that it is the last of its message.
std::string Frame(int first, const std::string& bytes) {
  // A length of 126 or 127 would announce a longer length field instead. Frames from a server
  // carry no mask, so the bytes follow as they are.
  return std::string{char(first), char(bytes.size())} + bytes;
}
// One text in several frames starts with kTextBegins, continues with any number of kGoesOn and
// finishes with kEnds.
enum { kText = 0x81, kTextBegins = 0x01, kGoesOn = 0x00, kEnds = 0x80, kBinary = 0x82, kPingFrame = 0x89 };

// 25000 and 20000 ms: a client that hears no ping gives up after 45 s, which is why a test below
// plays 46.
const std::string kOpening =
    Frame(kText, R"(0{"sid":"a","upgrades":[],"pingInterval":25000,"pingTimeout":20000})");

class RawSockets : public RawPeers {
 protected:
  RawSockets() {
    socket->onConnect = [this] { told += "connect "; };
    socket->onDisconnect = [this](const std::string&) { told += "disconnect "; };
    socket->onError = [this](auto& e) { told += "error " + std::to_string(e.code) + " "; };
    socket->On("say", [this](const Json& arguments, SocketAck) {
      told += arguments[0].Text() + " ";
      if (arguments[0].Text() == "fail") throw std::runtime_error("on purpose");
    });
  }
  // Opens the WebSocket and then sends these frames.
  void Hear(const std::string& frames, const std::string& scheme = "ws", double seconds = 1) {
    told.clear();
    // The frames are copied because `speak` is still called after Hear has returned.
    speak = [frames](Line& line) {
      if (!line.heard.ends_with("\r\n\r\n")) return std::string();
      // Emptying `heard` keeps the handshake from being matched again when the client's frames
      // arrive after it.
      return Accepted(std::exchange(line.heard, "")) + frames;
    };
    socket->Connect({Url(scheme), {}, {{"Origin", "varnel"}}, {}, 10});
    Play(seconds);
  }
  // With time that really passes: a busy machine may take long over certificates.
  void HearSecurely(const std::string& frames) {
    Hear(frames, "wss", 0);
    // Sleep and loop time move together by 1 ms, for 9 s of loop time at most, and the wait ends
    // as soon as the client reports anything.
    for (int i = 0; i < 9000 && told.empty(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      loop.Advance(0.001);
    }
  }
  std::shared_ptr<SocketIoClient> socket = std::make_shared<SocketIoClient>(loop);
  std::string told;
};

TEST_F(RawSockets, MessagesComeInAnyFrames) {
  std::string connected = kOpening + Frame(kText, R"(40{"sid":"b"})");
  // The pieces join to 42["say","pieces"]. The ping between them is allowed by the protocol and
  // must not end up in the text.
  Hear(connected + Frame(kTextBegins, "42[\"sa") + Frame(kPingFrame, "x") + Frame(kGoesOn, "y\",\"pie") +
       Frame(kEnds, "ces\"]"));
  EXPECT_EQ(told, "connect pieces ");
  // The binary frame holds a well-formed event and is still passed over, since only text frames
  // count as packets here.
  Hear(connected + Frame(kBinary, R"(42["say","binary"])") + Frame(kText, R"(42["say","text"])"));
  EXPECT_EQ(told, "connect text ");
  Hear(connected + Frame(kText, R"(42["say","fail"])") + Frame(kText, R"(42["say","still here"])"));
  EXPECT_EQ(told, "connect fail still here ") << "a handler that fails doesn't make it deaf";
}

TEST_F(RawSockets, ABadPeerIsLostAndToldOnce) {
  std::string connected = kOpening + Frame(kText, "40{}");
  // In order: a length of 2^63 - 1 bytes, a reserved kind, an end without a beginning, reserved
  // bits set, text that isn't UTF-8, and a plain close.
  for (std::string bad :
       {std::string("\x81\x7f\x7f\xff\xff\xff\xff\xff\xff\xff", 10), Frame(0x83, "no kind"),
        Frame(kEnds, "goes on from nothing"), Frame(0xf1, "x"), Frame(kText, "\xff\xfe"), Frame(0x88, "")}) {
    Hear(connected + bad, "ws", 46);  // one that doesn't hang up either is lost at the next missing ping
    EXPECT_EQ(told, "connect disconnect ") << ToHex(bad);
  }
  // The WebSocket opens, but the 40 that lets the client in never comes. This counts as a failed
  // connection, so "disconnect" must not be told.
  Hear(kOpening, "ws", 11);
  EXPECT_EQ(told, "error 5 ") << "it was never let in";
  Hear("", "ws", 11);
  EXPECT_EQ(told, "error 5 ");
}

TEST_F(RawSockets, RandomFramesHarmNobody) {
  Log::SetLevel(Log::Level::None);
  std::mt19937 random(5);
  std::string good = kOpening + Frame(kText, "40{}") + Frame(kText, R"(421["say",{"a":[1]}])");
  for (int i = 0; i < 200; ++i) {
    std::string bytes = good;
    for (int k = 0; k < 4; ++k) bytes[random() % bytes.size()] = char(random());
    Hear(bytes, "ws", 0.1);
  }
  Log::SetLevel(Log::Level::Info);
  // The same client must still connect properly after all the damaged rounds.
  Hear(good);
  EXPECT_TRUE(socket->IsConnected());
}

// A certificate for 127.0.0.1 that nobody but itself vouches for, stored in that file.
std::unique_ptr<asio::ssl::context> MakeCertificate(const std::string& file) {
  EVP_PKEY* key = EVP_EC_gen("P-256");
  X509* made = X509_new();
  // Versions count from 0, so 2 means version 3, the first that may carry extensions.
  X509_set_version(made, 2);
  ASN1_INTEGER_set(X509_get_serialNumber(made), 1);
  // Valid from an hour ago until an hour from now, so a small difference between clocks doesn't
  // matter.
  X509_gmtime_adj(X509_getm_notBefore(made), -3600);
  X509_gmtime_adj(X509_getm_notAfter(made), 3600);
  X509_set_pubkey(made, key);
  auto name = reinterpret_cast<const unsigned char*>("test");
  X509_NAME_add_entry_by_txt(X509_get_subject_name(made), "CN", MBSTRING_ASC, name, -1, -1, 0);
  X509_set_issuer_name(made, X509_get_subject_name(made));
  // A client that connects to an address looks for it here and not in the common name "test".
  X509_EXTENSION* place = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
  X509_add_ext(made, place, -1);
  X509_sign(made, key, EVP_sha256());
  auto context = std::make_unique<asio::ssl::context>(asio::ssl::context::tls_server);
  // The context takes references of its own to certificate and key, so both can be freed below
  // while it lives on.
  SSL_CTX_use_certificate(context->native_handle(), made);
  SSL_CTX_use_PrivateKey(context->native_handle(), key);
  BIO* out = BIO_new_file(file.c_str(), "w");
  PEM_write_bio_X509(out, made);
  BIO_free(out);
  X509_EXTENSION_free(place);
  X509_free(made);
  EVP_PKEY_free(key);
  return context;
}

TEST_F(RawSockets, OnlyTrustedCertificatesAreTaken) {
  TestFolder folder;
  std::string trusted = folder + "/trusted", other = folder + "/other";
  // Both are made the same way for the same address, so the second can be refused only for want of
  // trust.
  auto good = MakeCertificate(trusted), bad = MakeCertificate(other);
  setenv("SSL_CERT_FILE", trusted.c_str(), 1);  // read once, at the first secure connection
  std::string connected = kOpening + Frame(kText, "40{}");
  certificate = std::move(good);
  HearSecurely(connected);
  EXPECT_EQ(told, "connect ");
  certificate = std::move(bad);
  HearSecurely(connected);
  EXPECT_EQ(told, "error 5 ");
  // The HTTP client has to refuse the untrusted certificate as well, not just the socket.
  EXPECT_FALSE(Ask("https").IsAnswered());
  unsetenv("SSL_CERT_FILE");
}

}  // namespace
