#pragma once

#include "engine/ui/InputField.h"
#include "match/InitTokenPositions.h"

// In the lobbies of developers: where their tokens start in the next match.
class TokenPlacement : public Component {
 public:
  // A field that holds no number changes nothing.
  InitTokenPositions Positions() const;
  TEMPLATE_FIELDS(CheatObj_TokenIF)

 private:
  void OnCreate() override;
  std::vector<Ref<InputField>> CheatObj_TokenIF;
};
