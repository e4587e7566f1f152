#pragma once

#include "app/Singleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "match/rules/Position.h"

// For testers of offline matches: another value for the last roll, and tokens that walk as far as they type,
// past all rules.
class TesterPanel : public Singleton<TesterPanel> {
 public:
  // Whether a tap on a token means this panel, not the match.
  bool TakesTap(TokenRef token);
  TEMPLATE_FIELDS(inputDiceValue, inputTokenMoveValue, DiceBtn, tokenActivate)

 private:
  void OnInstance() override;
  void ChangeDice();
  void TokenActivate(bool on);
  Routine TokenCheatMove(TokenRef token, int steps);

  Ref<InputField> inputDiceValue, inputTokenMoveValue;
  Ref<Button> DiceBtn;
  Ref<Toggle> tokenActivate;
};
