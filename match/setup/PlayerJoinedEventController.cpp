/*
 * Listens to three pushes about the player's table and keeps what they bring in TheMatch(),
 * TheLastMatch() and startGameData. PlayerJoined notes whether the table plays again, and the next
 * StartGame uses that note up. A rematch on an open online board begins a new match at once, a
 * start that finds the player in the menu goes to WayBack, and otherwise startGameData waits for
 * whoever has the board open.
 */
#include "match/setup/PlayerJoinedEventController.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/CSocketRegisterEventListener.h"
#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/Settings.h"
#include "app/ToastManager.h"
#include "app/TutorialProgress.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "match/TheMatch.h"
#include "match/setup/MatchOrder.h"
#include "match/setup/ServerMatch.h"
#include "match/setup/WayBack.h"
#include "menu/LastMatch.h"

COMPONENT(PlayerJoinedEventController);

namespace {
constexpr double kToastIsSeen = 0.5, kFirstRoll = 2;
constexpr int kTutorialOver = 5;
}  // namespace

void PlayerJoinedEventController::OnInstance() {
  auto pushes = CSocketRegisterEventListener::Instance();
  auto take = [&](ESocketCallType event, void (PlayerJoinedEventController::*handle)(const std::string&)) {
    pushes->Register(PushReceiver::PlayerJoinedEventController, event, SocketCallback(this, handle));
  };
  take(ESocketCallType::PlayerJoinedOmp, &PlayerJoinedEventController::PlayerJoinedOne);
  take(ESocketCallType::OmpPlayersJoin, &PlayerJoinedEventController::PlayerJoined);
  take(ESocketCallType::StartGame, &PlayerJoinedEventController::StartGameReciever);
}

void PlayerJoinedEventController::PlayerJoinedOne(const std::string& push) {
  auto joined = FromJson<OnPlayerJoinedOmp>(push);
  // The seats of a rematch are taken from its StartGame push, so the list and onSeats are left
  // alone here.
  if (joined.isRematchGame) return;
  SetPlayerJoidData(joined.players);
  onSeats();
}

void PlayerJoinedEventController::PlayerJoined(const std::string& push) {
  auto& last = TheLastMatch();
  auto& match = TheMatch();
  auto joined = FromJson<OnPlayerJoinedOmp>(push);
  match.BotsCountInGame = int(std::ranges::count(joined.players, true, &PlayerJoinedData::isBot));
  last.isRematchGame = joined.isRematchGame;
  if (match.Is(EGameType::PRIVATE) && joined.pwfRoomExpired) {
    ToastManager::Instance()->ShowToast(joined.hasTooFewCoins
                                            ? LocalizationManager::Instance()->GetTerm("ui.match.no-coins")
                                            : "Room Expired!");
    // The change of scene waits so that the toast can be read; the rest of this method runs on
    // meanwhile.
    CallLater(kToastIsSeen, &PlayerJoinedEventController::GoToMenu);
  }
  if (OfPlayer<TutorialProgress>().ftueLevel >= kTutorialOver) ++last.onlineGamesPlayedCount;
}

bool PlayerJoinedEventController::IsStartFresh() const {
  // A start at 10 is fresh at 11.9 and no longer at 12, since the comparison is strict.
  return TheLoop().Now() - startedAt < kFirstRoll;
}

void PlayerJoinedEventController::GoToMenu() {
  SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::None);
}

void PlayerJoinedEventController::BeginRematch() {
  // startGameData must hold a start here. It isn't emptied, so that the new board can still take
  // it.
  auto& start = *startGameData;
  // As a public match begins on its board the phone shakes anyway.
  if (Of<Settings>().vibOn && TheMatch().Is(EGameType::PRIVATE)) Of<Device>().Vibrate();
  FirebaseAnalyticEvents::LogEvent(
      ANALYTIC_EVENTS::result_screen,
      NameOf(REULT_PARAMETERS::rematch_successfull_) +
          fmt::format("{}_{}p", start.mode == EModeType::QUICK ? "quick" : "classic", start.players.size()));
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_type,
                                   start.players.size() == 2 ? "2p_online" : "4p_online");
  MatchOrder::Again(start).Begin();
}

void PlayerJoinedEventController::StartGameReciever(const std::string& push) {
  // Stored together with its time before anything else, because BeginRematch reads the one and
  // IsStartFresh the other.
  startGameData = FromJson<StartGameData>(push);
  startedAt = TheLoop().Now();
  // Wherever the player is: the coming result is a new one.
  TheLastMatch().hasSeenResult = false;
  // The server has the bet now.
  LoginManager::Instance()->GetUserProfile();
  // Read and cleared in one step, so that a later start isn't taken for a rematch too. It is
  // cleared even where the player is elsewhere and no rematch begins.
  bool isRematch = std::exchange(TheLastMatch().isRematchGame, false);
  if (isRematch && IsIn(EScene::Ludo) && TheMatch().IsOnline()) return BeginRematch();
  // The player left the search or the result, but not the table: the match has begun and costs the bet either
  // way.
  if (!IsIn(EScene::Menu)) return;
  // In the menu no board is there to take the start; if it were kept, the board of a later match
  // could find it.
  startGameData.reset();
  WayBack::Go();
}
