#pragma once

#include <vector>

#include "match/board/GameBoardVFXController.h"
#include "match/board/TokenHolder.h"
#include "match/board/TokenStack.h"

// The tokens on the board: where they stand, how they walk, and which of them can be chosen.
class BoardTokens : public Component {
 public:
  // Those of the model's seats, on a board that is turned by so many quarters.
  void Build(int turns);
  TokenHolder& Holder(TokenRef token) { return *tokens[size_t(token.seat)][size_t(token.token)]; }
  // Where a token stands at that index of its path, from the board's middle.
  Vec2 PlaceOf(TokenRef token, int index) const;

  // Puts every token that doesn't move where it belongs, those on one cell beside each other.
  void UpdateTokenStacks();
  // Forgets what moves and shows the model as it is: after the server has told how the match stands.
  void ShowPosition();

  // Walks a token along these indices of its path, one leap a cell.
  Routine Walk(TokenRef token, std::vector<int> way);
  // Sends killed tokens back to their bases, one after another, cell by cell.
  // Those that nobody struck vanish with a puff first.
  Routine WalkBack(std::vector<TokenRef> killed, bool wereStruck);
  // No token is on its way.
  bool IsStill() const;

  // Those of the seat in turn that can be chosen.
  void EnableTouch(const std::vector<int>& movable);
  void EnableAllTouch();
  void DisableTouch();
  Event<TokenRef> onTap;
  TEMPLATE_FIELDS(path, effects)

 private:
  // How those on one cell stand, from the board's middle.
  std::vector<TokenStack::Slot> SlotsOf(const std::vector<TokenHolder*>& here) const;
  // A cell gives way under the token that lands there.
  void PressCell(int cell);

  std::vector<std::vector<Ref<TokenHolder>>> tokens;
  int turns = 0;
  Ref<SceneObject> path;
  Ref<GameBoardVFXController> effects;
};
