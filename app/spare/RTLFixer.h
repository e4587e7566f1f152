#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/ui/Text.h"

// Texts stand in reading order in every language, and the text widget shapes, orders and wraps them by
// itself; rows turn round by themselves too. So whoever asks for it by these names gets what is there
// already.
struct RTLFixer {
  static void FixMultiline(Text& /*text*/, SceneObject& /*parentRect*/, const std::string& /*key*/) {}
  static std::string ReverseText(const std::string& text) { return text; }
};
class FixUIText : public Component {};
class TextMeshAutoWrap : public Component {};
class ChangeAlignmentForUrdu : public Component {};
