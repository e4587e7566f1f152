#include "match/states/OpeningStates.h"

#include "app/AppManager.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "base/Log.h"
#include "match/board/GratifyMessages.h"
#include "match/setup/SeatPlayers.h"

void LoadState::Enter(const std::any&) {
  Ludo().Run(LoadGameData());
}

Routine LoadState::LoadGameData() {
  co_await NextFrame();
  Fire(LudoEvent::SetPlayerData);
}

void SetPlayerDataState::Enter(const std::any&) {
  auto app = AppManager::Instance();
  if (Ludo().IsOnline() && app->isNewGame)
    return ScreenFlow::Instance()->ShowScreen(EGameScreens::ONLINE_SEARCHING);
  if (app->playerJoined.empty() && !Ludo().IsOnline()) {
    Log::Error("a match can't begin without players");
    return Ludo().GoToMainMenu();
  }
  SeatPlayers();
  if (Ludo().IsOnline()) return;  // the server tells how the match stands
  if (app->isNewGame) return Fire(LudoEvent::StartGame);
  // A match that was saved after a roll goes on with what is left to play.
  bool rolls =
      TheBoard().position.held.IsEmpty() || TheBoard().position.held[TheBoard().position.held.count - 1] == 6;
  Fire(rolls ? LudoEvent::OnResumeGame : LudoEvent::FindValidTokenMovesOnLoadGame);
}

void StartGameState::Enter(const std::any&) {
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX, EGameSfx::START_GAME);
  auto begin = [this] {
    auto app = AppManager::Instance();
    app->isNewGame = false;
    TheBoard().turnCounter = app->playerTap->cnt = 0;
    Ludo().gameStarted = true;
    Fire(LudoEvent::OnStartedGame);
  };
  GratifyMessages::Instance()->Show(EGratifyMsg::START_GAME, begin, 0.5);
}
