#pragma once

#include "engine/core/Component.h"

// On a text that somebody says: it appears letter by letter, and all at once after a tap.
class TypedText : public Component {
 public:
  // Anew, also when the words are the same.
  void Begin();

 private:
  void OnEnable() override { Begin(); }
  void OnFrame() override;

  std::string said;
  double letters = 0;
  bool isSaid = false;
};
