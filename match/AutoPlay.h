#pragma once

#include "base/Record.h"

// Whether the server plays for a seat; the part that some payloads share.
struct AutoPlay {
  int isAuto = 0;
  RECORD_NAMED("auto", isAuto)
};
