#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

// Explains the rules of a match to whoever plays by them online for the first time: over its title, so dice
// and board stay free. It goes by itself, or with the first screen that opens over the board.
class ModeInfo : public Component {
 public:
  static void ShowOnce(bool isQuick);
  TEMPLATE_FIELDS(words, Btn_Close)

 private:
  void OnCreate() override;
  void OnFrame() override;

  Ref<::Text> words;
  Ref<Button> Btn_Close;
};
