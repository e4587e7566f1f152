#pragma once

#include "base/Record.h"

// How an event that was sent was answered. What else a status can mean is each event's own affair.
struct SocketStatus {
  static constexpr int NoAnswer = 0, Done = 200, Refused = 400;
  static constexpr bool IsMaintenance(int status) { return status == 503 || status == 1503; }
};

template <class Data>
struct SocketReply {
  int status = 0;
  Data data;
  RECORD(status, data)
};
