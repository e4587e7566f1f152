#pragma once

#include <vector>

#include "engine/core/Singleton.h"
#include "engine/ui/Image.h"
#include "match/Board.h"
#include "match/board/GameBoardVFXController.h"
#include "match/board/PlayerHolder.h"
#include "match/board/TokenDiceAccumulationHolder.h"
#include "match/board/TokenHolder.h"
#include "match/board/TokenStack.h"

// The board on the screen: it shows what the board's model says and what the states of the match let happen
// there.
class BoardController : public Singleton<BoardController> {
 public:
  Board board;

  // Builds cells, bases and tokens for the seats of the model, turned so that the local player's colour lies
  // at the lower left, and binds the panels.
  void SetUp(EColor nearest);
  PlayerHolder& HolderOf(int seat) { return *playerHolder[size_t(seat)]; }
  PlayerHolder& HolderInTurn() { return HolderOf(board.CurrTurn()); }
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
  Routine ShowKill(TokenRef killer);
  void ShowHome(TokenRef token);

  GameBoardVFXController& Effects() { return *effects; }

  // The tokens of the seat in turn that can be chosen.
  void EnableTouch(const std::vector<int>& movable);
  void EnableAllTouch();
  void DisableTouch();
  Event<TokenRef> onTokenTap;

  // The match runs: the others at the table can be given something.
  void AllowGifts();
  void RemovePlayer(int seat);
  void UpdateTurnIndicator();
  void UpdatePathLocks();
  void UpdateBricks();
  // The match opens: the board comes up, the panels slide in beside it, and the marks of the cells where
  // nobody can be killed spring up, from the middle outwards.
  void Appear();

  Ref<TokenDiceAccumulationHolder> picker;
  int giftReceiverPlayer = 0;  // the seat that the gift screen is open for
  TEMPLATE_FIELDS(boardFrame, path, tokenParent, effects, players, picker, yard)

 private:
  void OnInstance() override;
  Vec2 OnScreen(std::pair<float, float> place) const;
  // How those on one cell stand, from the board's middle.
  std::vector<TokenStack::Slot> SlotsOf(const std::vector<TokenHolder*>& here) const;
  Image& Put(const std::string& name, const std::string& art, std::pair<float, float> place, float size);
  // A cell gives way under the token that lands there.
  void PressCell(int cell);
  void BuildCells();
  void BuildTokens();

  // Where a colour's column and home lie: 0 below, then with the clock. Its panel stands at that corner.
  int SideOf(EColor color) const { return (int(color) + 5 - turns) % 4; }

  Ref<SceneObject> boardFrame, path, tokenParent;
  Ref<GameBoardVFXController> effects;
  Ref<Image> yard;  // glows around the yard of the seat in turn
  Tween yardGlow;
  std::vector<Ref<PlayerHolder>> players;       // by corner: lower left, then with the clock
  std::vector<Ref<PlayerHolder>> playerHolder;  // by seat
  std::vector<std::vector<Ref<TokenHolder>>> tokens;
  int turns = 0;  // quarters, against the clock
};

inline Board& TheBoard() {
  return BoardController::Instance()->board;
}
