#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "match/rules/Position.h"

// For testers of offline matches: another value for the last roll, tokens that walk as far as they type, past
// all rules, and what the dice of the seat in turn go by.
class TesterPanel : public Singleton<TesterPanel> {
 public:
  // Whether a tap on a token means this panel, not the match.
  bool TakesTap(TokenRef token);
  TEMPLATE_FIELDS(inputDiceValue, inputTokenMoveValue, DiceBtn, tokenActivate, StateInfo)

 private:
  void OnInstance() override;
  void OnFrame() override;
  void ChangeDice();
  void TokenActivate(bool on);
  Routine TokenCheatMove(TokenRef token, int steps);

  Ref<InputField> inputDiceValue, inputTokenMoveValue;
  Ref<Button> DiceBtn;
  Ref<Toggle> tokenActivate;
  Ref<::Text> StateInfo;
};
