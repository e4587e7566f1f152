#pragma once

#include <string>

#include "base/Record.h"

// How bodies, replies and events travel: everything in one enciphered text.
struct CipherEnvelope {
  std::string data;
  RECORD(data)
};
