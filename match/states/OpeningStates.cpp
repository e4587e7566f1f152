/*
 * Leads a match from the appearing board to its first turn or back into a saved one. Offline,
 * SetPlayerDataState chooses between the start announcement and the point where a saved match
 * stood. Online, it fires nothing and waits. Control passes on through fired events, so a state
 * does its work before it fires.
 */
#include "match/states/OpeningStates.h"

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "base/Log.h"
#include "match/TheMatch.h"
#include "match/board/GratifyMessages.h"
#include "match/board/ModeInfo.h"
#include "match/online/BotInteraction.h"
#include "match/setup/SeatPlayers.h"

void LoadState::Enter(const std::any&) {
  Ludo().Run(LoadGameData());
}

Routine LoadState::LoadGameData() {
  // The frame in between keeps the event from being fired while Enter is still running.
  co_await NextFrame();
  Fire(LudoEvent::SetPlayerData);
  Table().Appear();
}

void SetPlayerDataState::Enter(const std::any&) {
  if (TheMatch().playerJoined.empty()) {
    Log::Error("a match can't begin without players");
    return Ludo().GoToMainMenu();
  }
  // Seating comes before the branches, so new, resumed and waiting matches alike have their
  // players at the board.
  SeatPlayers();
  if (Ludo().IsOnline()) {
    // Others are still to come, or the server tells how the match stands.
    TheMatch().isGameResumed = !TheMatch().isNewGame;
    if (!TheMatch().isNewGame) return;
    bool isPrivate = TheMatch().Is(EGameType::PRIVATE);
    return ScreenFlow::Instance()->ShowScreen(isPrivate ? EGameScreens::PRIVATE_SEARCHING
                                                        : EGameScreens::ONLINE_SEARCHING);
  }
  if (TheMatch().isNewGame) return Fire(LudoEvent::StartGame);
  // A resumed match skips StartGameState, which sets this otherwise.
  Ludo().gameStarted = true;
  Fire(TheBoard().next == Next::Roll ? LudoEvent::OnResumeGame : LudoEvent::FindValidTokenMovesOnLoadGame);
}

void StartGameState::Enter(const std::any&) {
  PlaySound(EGameSfx::START_GAME);
  BotInteraction::Instance()->SetBotInteractionChanceValues();
  Table().AllowGifts();
  GratifyMessages::Instance()->Show(
      EGratifyMsg::START_GAME, [this] { Begin(); }, 0.5);
}

void StartGameState::Begin() {
  auto& match = TheMatch();
  // Cleared before the event goes out: from now on, entering SetPlayerDataState again takes the
  // way of a resumed match.
  match.isNewGame = false;
  match.playerTap.cnt = 0;
  Ludo().gameStarted = true;
  Fire(LudoEvent::OnStartedGame);
  if (match.Is(EGameType::ONLINE)) ModeInfo::ShowOnce(match.playerTap.SubModeType == EModeType::QUICK);
}
