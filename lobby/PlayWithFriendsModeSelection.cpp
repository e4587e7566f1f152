/*
 * Takes a tap on the way to friends' rooms through two checks before anything opens. OnSelect
 * first wants a live connection, then asks WayBack whether the player is free. The answer arrives
 * later in OnChecked, which opens the private mode screen if the player is free.
 */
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
  SetLoading(false);
  if (auto events = EventManager::Instance())
    events->RegisterEvent(EMenuUI::SELECTPRIVATEGAME, Handler(this, &PlayWithFriendsModeSelection::OnSelect));
}

void PlayWithFriendsModeSelection::OnDisable() {
  // The event manager may be gone already when the scene is torn down, so it is looked up again
  // and tested here.
  if (auto events = EventManager::Instance())
    events->UnRegisterEvent(EMenuUI::SELECTPRIVATEGAME,
                            Handler(this, &PlayWithFriendsModeSelection::OnSelect));
}

void PlayWithFriendsModeSelection::OnSelect() {
  if (!InternetReachability::Instance()->IsLive()) {
    ToastManager::Instance()->ShowConnectionToast();
    WaitForSocket();
    return;
  }
  GameUIHandler::Instance()->ShowSimpleLoading("an open table");
  // The loading note stays up until the answer comes. OnChecked has to hide it under the same text
  // before it looks at the result.
  WayBack::Check(Handler(this, &PlayWithFriendsModeSelection::OnChecked));
}

// The player taps again once it is back.
Routine PlayWithFriendsModeSelection::WaitForSocket() {
  SetLoading(true);
  co_await InternetReachability::Instance()->UntilLive();
  SetLoading(false);
}

// The loader and the button are opposites: while the loader shows, the button takes no taps.
void PlayWithFriendsModeSelection::SetLoading(bool to) {
  loaderPrivate->SetShown(to);
  Get<Button>()->SetUsable(!to);
}

void PlayWithFriendsModeSelection::OnChecked(bool isFree) {
  GameUIHandler::Instance()->HideSimpleLoading("an open table");
  if (!isFree) return;
  OfPlayer<PrivateRoom>().receiverId.clear();  // nobody in particular is challenged
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::PRIVATE_MODE);
}
