#pragma once

#include <vector>

#include "engine/core/Singleton.h"
#include "engine/ui/Image.h"
#include "match/Board.h"
#include "match/board/BoardCells.h"
#include "match/board/BoardTokens.h"
#include "match/board/GameBoardVFXController.h"
#include "match/board/PlayerHolder.h"
#include "match/board/TokenDiceAccumulationHolder.h"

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
  Routine ShowKill(TokenRef killer);
  void ShowHome(TokenRef token);

  GameBoardVFXController& Effects() { return *effects; }

  // The match runs: the others at the table can be given something.
  void AllowGifts();
  void RemovePlayer(int seat);
  void UpdateTurnIndicator();
  void UpdatePathLocks();
  void UpdateBricks();
  // The match opens: the board comes up, the panels slide in beside it, and the marks of the cells where
  // nobody can be killed spring up, from the middle outwards.
  void Appear();

  Ref<BoardTokens> tokens;
  Ref<TokenDiceAccumulationHolder> picker;
  int giftReceiverPlayer = 0;  // the seat that the gift screen is open for
  TEMPLATE_FIELDS(boardFrame, path, tokens, effects, players, picker, yard)

 private:
  void OnInstance() override;
  Vec2 OnScreen(std::pair<float, float> place) const;
  Image& Put(const std::string& name, const std::string& art, std::pair<float, float> place, float size);
  void BuildCells();
  // At the corner where its column begins.
  PlayerHolder& PanelOf(EColor color) { return *players[size_t(BoardCells::SideOf(color, turns))]; }

  Ref<SceneObject> boardFrame, path;
  Ref<GameBoardVFXController> effects;
  Ref<Image> yard;  // glows around the yard of the seat in turn
  Tween yardGlow;
  std::vector<Ref<PlayerHolder>> players;       // by corner: lower left, then with the clock
  std::vector<Ref<PlayerHolder>> playerHolder;  // by seat
  int turns = 0;                                // quarters, against the clock
};

inline Board& TheBoard() {
  return BoardController::Instance()->board;
}
