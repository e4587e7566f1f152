#pragma once

#include "base/Record.h"

// What answers an event that was sent: 200 is done, 400 a refusal, 503 and 1503 maintenance.
template <class Data>
struct SocketReply {
  int status = 0;
  Data data;
  RECORD(status, data)
};
