/*
 * Turns an upgraded stream into a WebSocket for client or server. Read starts itself again after
 * each message, and Send queues texts that Write sends one by one. An error in either goes to End,
 * which closes and tells onClose once. The pending handlers own the object, so it outlives its
 * last outside holder while the connection lasts.
 */
#pragma once

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>

#include "base/WebSocket.h"

// What both ends do with an open socket. Included only by the files that open them.
template <class Stream>
class OpenWebSocket : public WebSocket, public std::enable_shared_from_this<OpenWebSocket<Stream>> {
 public:
  explicit OpenWebSocket(Stream stream, size_t largest = 8 << 20) : stream(std::move(stream)) {
    // A larger message, by default above 8,388,608 bytes, fails the read and so ends the
    // connection.
    this->stream.read_message_max(largest);
    this->stream.text(true);
    // Small packets go out at once instead of waiting for the answer to the last.
    boost::system::error_code ignored;
    boost::beast::get_lowest_layer(this->stream).set_option(boost::asio::ip::tcp::no_delay(true), ignored);
  }
  ~OpenWebSocket() override = default;

  void Read() {
    stream.async_read(buffer, [me = this->shared_from_this()](auto error, size_t) {
      if (error) return me->End(error.message());
      std::string text = boost::beast::buffers_to_string(me->buffer.data());
      me->buffer.consume(me->buffer.size());
      if (me->closed) return;
      // Asked before the next Read, which may change the answer. Messages that aren't text are
      // dropped.
      bool isText = me->stream.got_text();
      me->Read();  // first, so that a handler that fails doesn't make it deaf
      // Called through a copy, since the handler may call Close, which clears onText.
      if (auto heard = me->onText; heard && isText) heard(text);
    });
  }
  void Send(std::string text) override {
    if (closed) return;
    waiting.push_back(std::move(text));
    if (waiting.size() > kMostWaiting) return End("the other end doesn't read");
    // One write may run at a time. With more than one text waiting, a write is already under way
    // and its handler goes on with the rest.
    if (waiting.size() == 1) Write();
  }
  void Close() override {
    // Closing from this side isn't reported to onClose, and texts still waiting are dropped.
    if (std::exchange(closed, true)) return;
    onText = nullptr;
    onClose = nullptr;
    boost::system::error_code ignored;
    boost::beast::get_lowest_layer(stream).close(ignored);
  }

 private:
  static constexpr size_t kMostWaiting = 1000;

  void Write() {
    stream.async_write(boost::asio::buffer(waiting.front()),
                       [me = this->shared_from_this()](auto error, size_t) {
                         if (error) return me->End(error.message());
                         // Removed only now, because the write reads straight from the front
                         // string.
                         me->waiting.pop_front();
                         if (!me->waiting.empty() && !me->closed) me->Write();
                       });
  }
  void End(const std::string& why) {
    if (closed) return;
    // Copied first, as Close clears it.
    auto tell = onClose;
    Close();
    if (tell) tell(why);
  }

  Stream stream;
  boost::beast::flat_buffer buffer;
  std::deque<std::string> waiting;
  bool closed = false;
};
