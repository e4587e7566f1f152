#pragma once

#include "app/ScreenFlow.h"
#include "engine/core/Stage.h"
#include "match/BoardController.h"
#include "tests/driver/Driver.h"

// Plays for every person at the device, until the condition holds.
inline bool PlayUntil(Driver& game, const std::function<bool()>& condition, double patience = 3600) {
  for (double end = game.TheLoop().Now() + patience; game.TheLoop().Now() < end; game.Play(0.1)) {
    if (game.In([&] { return BoardController::Instance() && !TheBoard().player.empty() && condition(); }))
      return true;
    std::string next = game.In([]() -> std::string {
      auto table = BoardController::Instance();
      if (!table || TheBoard().player.empty()) return "";
      if (table->picker->IsOpen()) return "picker";
      auto& dice = *table->HolderInTurn().dice;
      if (dice.IsTouchable()) return "dice";
      // The foremost: of two on one cell it covers the other.
      std::string foremost;
      for (auto& token : Of<Stage>().All<TokenHolder>())
        if (token->IsTouchable()) foremost = token->Object().Name();
      return foremost;
    });
    if (next == "dice")
      game.In([] { BoardController::Instance()->HolderInTurn().dice->onClick(); });
    else if (next == "picker")  // it may be closing: then nothing happens
      game.In([] {
        BoardController::Instance()->picker->Object().FindBelow("dice")->GetBelow<Button>()->onClick();
      });
    else if (!next.empty())
      game.Tap(next);
  }
  return false;
}

// From the result, past the news of a new level.
inline void LeaveResult(Driver& game) {
  game.In([] { ScreenFlow::Instance()->RemoveAllActivePopups(); });
  game.Tap("Menu_Btn");
}
