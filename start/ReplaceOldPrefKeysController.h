#pragma once

#include "engine/core/Component.h"

// Earlier versions kept their preferences as enciphered-looking texts. Turns those into plain values, once
// for each installation and before anybody reads them.
class ReplaceOldPrefKeysController : public Component {
 private:
  void OnCreate() override { ReplaceValueOfAllOldPrefKeys(); }
  void ReplaceValueOfAllOldPrefKeys();
};
