#include "lobby/PlayWithFriendsModeSelection.h"

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameUIHandler.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "match/setup/PrivateRoom.h"
#include "match/setup/WayBack.h"
#include "net/InternetReachability.h"

COMPONENT(PlayWithFriendsModeSelection);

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
  WayBack::Check(Handler(this, &PlayWithFriendsModeSelection::OnChecked));
}

void PlayWithFriendsModeSelection::OnChecked(bool isFree) {
  GameUIHandler::Instance()->HideSimpleLoading("an open table");
  if (!isFree) return;
  OfPlayer<PrivateRoom>().receiverId.clear();  // nobody in particular is challenged
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::PRIVATE_MODE);
}
