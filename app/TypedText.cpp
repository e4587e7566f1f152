/*
 * Reveals a text letter by letter, counting in OnFrame until the text is complete or a pointer is
 * lifted. Begin starts over.
 */
#include "app/TypedText.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/input/Input.h"
#include "engine/template/Templates.h"
#include "engine/ui/Text.h"

COMPONENT(TypedText);

void TypedText::Begin() {
  auto& text = *Get<::Text>();
  said = text.Shown();
  letters = 0;
  isSaid = false;
  text.SetTyped(0);
}

void TypedText::OnFrame() {
  constexpr double kPerSecond = 40;
  auto& text = *Get<::Text>();
  // New words set on the text restart the typing without a call to Begin.
  if (text.Shown() != said) Begin();
  if (isSaid) return;
  bool isHurried = std::ranges::any_of(Of<Input>().Pointers(),
                                       [](auto& pointer) { return pointer.phase == Pointer::Phase::Ended; });
  // Fractions add up across frames: 0.0125 seconds add half a letter.
  letters += kPerSecond * Of<Stage>().Delta();
  isSaid = isHurried || letters >= text.CharacterCount();
  text.SetTyped(isSaid ? -1 : int(letters));
}
