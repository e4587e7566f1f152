/*
 * Takes a tap on an online button through the checks that come before the lobby. Without a network
 * a popup says so; with a network but no live connection the buttons wait until it is back.
 * Otherwise WayBack is asked, and OnChecked opens the lobby if the player is free. SetLoading
 * locks and frees the buttons on all these ways.
 */
#include "lobby/GameModeTypeSelection.h"

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameUIHandler.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "app/TutorialProgress.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "match/setup/WayBack.h"
#include "menu/LastMatch.h"
#include "menu/PopupOrderManager.h"
#include "net/InternetReachability.h"

COMPONENT(GameModeTypeSelection);

namespace {
constexpr double kUnnoticed = 0.5;
constexpr int kKnowsTheLobby = 6;  // the step of the tutorial from which that is noted

const KeepsPopupsBack lobbyOpens{[] {
  auto lobby = GameModeTypeSelection::Instance();
  return lobby && lobby->IsAsking();
}};

// Between the home screen and a match, also when the last result has sent the player there.
const KeepsPopupsBack onTheWay{[] {
  using enum EMenuScreens;
  auto& last = TheLastMatch();
  return last.nextGameState != NextGameState::NONE || last.GotoMenuMode != EGameType::NONE ||
         GameUIHandler::Instance()->IsShowingLoader() ||
         ScreenFlow::Instance()->IsOn(ONLINE_LOBBY, PRIVATE_MODE, VS_COMPUTER, PASS_N_PLAY, GAMEMODEINFO,
                                      LOAD_SAVED_GAME, RESUME_GAME_LOADING);
}};
}  // namespace

void GameModeTypeSelection::OnEnable() {
  // A question left open when this was last disabled would otherwise make OnClickOnlineMode ignore
  // further taps.
  isAsking = false;
  SetLoading(false);
  EventManager::Instance()->RegisterEvent(EMenuUI::SELECTONLINEGAME,
                                          Handler(this, &GameModeTypeSelection::OnClickOnlineMode));
}

void GameModeTypeSelection::OnDisable() {
  // The manager may be gone already when the scene is taken down.
  if (auto events = EventManager::Instance())
    events->UnRegisterEvent(EMenuUI::SELECTONLINEGAME,
                            Handler(this, &GameModeTypeSelection::OnClickOnlineMode));
}

void GameModeTypeSelection::OnClickOnlineMode() {
  auto internet = InternetReachability::Instance();
  if (!internet->IsReachable()) return void(ScreenFlow::Instance()->ShowPopup(EPopup::NOINTERNET));
  if (!internet->IsLive()) {
    ToastManager::Instance()->ShowConnectionToast();
    // An earlier wait is ended first, so that repeated taps don't leave several running.
    waiting.Stop();
    waiting = WaitForSocket();
    return;
  }
  // The exchange marks the question as asked and returns the old value, so a second tap before the
  // answer stops here.
  if (std::exchange(isAsking, true)) return;
  // The loader comes only after half a second. An answer after 0.2 seconds cancels this call
  // through SetLoading, and no loader flashes up.
  CallLater(kUnnoticed, &GameModeTypeSelection::SetLoading, true);
  WayBack::Check(Handler(this, &GameModeTypeSelection::OnChecked));
}

// The player taps again once it is back.
Routine GameModeTypeSelection::WaitForSocket() {
  SetLoading(true);
  co_await InternetReachability::Instance()->UntilLive();
  SetLoading(false);
}

void GameModeTypeSelection::SetLoading(bool to) {
  CancelCalls(&GameModeTypeSelection::SetLoading);
  // The stored number of players picks the loader: 4 takes loader4P, another number the plain one.
  // Both are hidden when loading ends.
  bool isForFour = Of<Device>().Protected().GetInt(NameOf(EKey::ONLINE_DEFAULT_NO_PLAYER)) == 4;
  loader->SetShown(to && !isForFour);
  loader4P->SetShown(to && isForFour);
  btnOnline2P->SetUsable(!to);
  btnOnline4P->SetUsable(!to);
}

void GameModeTypeSelection::OnChecked(bool isFree) {
  isAsking = false;
  SetLoading(false);
  if (isFree) OpenLobby();
}

void GameModeTypeSelection::OpenLobby() {
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::ONLINE_LOBBY);
  if (OfPlayer<TutorialProgress>().ftueLevel >= kKnowsTheLobby)
    Of<Device>().Protected().Set(MyGamePrefs::OnlineLobbyClicked, "true");
}
