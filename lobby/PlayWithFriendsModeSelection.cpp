#include "lobby/PlayWithFriendsModeSelection.h"

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameUIHandler.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "match/TablePayloads.h"
#include "match/setup/WayBack.h"
#include "net/InternetReachability.h"
#include "net/SocketController.h"

COMPONENT(PlayWithFriendsModeSelection);

namespace {
constexpr double kPatience = 5;
}

void PlayWithFriendsModeSelection::OnEnable() {
  if (auto events = EventManager::Instance())
    events->RegisterEvent(EMenuUI::SELECTPRIVATEGAME, Handler(this, &PlayWithFriendsModeSelection::OnSelect));
}

void PlayWithFriendsModeSelection::OnDisable() {
  if (auto events = EventManager::Instance())
    events->UnRegisterEvent(EMenuUI::SELECTPRIVATEGAME,
                            Handler(this, &PlayWithFriendsModeSelection::OnSelect));
}

void PlayWithFriendsModeSelection::OnSelect() {
  if (!InternetReachability::Instance()->IsLive()) return ToastManager::Instance()->ShowConnectionToast();
  GameUIHandler::Instance()->ShowSimpleLoading("an open table");
  SocketController::Emit(ESocketCallType::RunningGame,
                         SocketCallback(this, &PlayWithFriendsModeSelection::OnRunningGame), kPatience);
}

void PlayWithFriendsModeSelection::OnRunningGame(const std::string& answer) {
  GameUIHandler::Instance()->HideSimpleLoading("an open table");
  if (ScreenFlow::Instance()->curScreenId != int(EMenuScreens::MAINMENU)) return;  // gone elsewhere meanwhile
  auto reply = FromJson<CheckResumeGame>(answer);
  if (reply.status == 0) return ToastManager::Instance()->ShowToast("Something Went Wrong");
  if (WayBack::IsOpen(reply.data)) return OfPlayer<WayBack>().Ask(reply.data);
  OpenLobby();
}

void PlayWithFriendsModeSelection::OpenLobby() {
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::PRIVATE_MODE);
}
