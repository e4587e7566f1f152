/*
 * Sends guests to a login popup, players in the menu to the invitation screen, and others to the
 * menu with the wish noted; offline, nobody gets further.
 */
#include "social/InviteFriends.h"

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "menu/CurrencyWays.h"
#include "menu/MenuTap.h"
#include "net/PlayerProfile.h"

void InviteFriends() {
  if (!MayOpen(Needs::Connection, "referandearn")) return;
  if (ThePlayer().LoginType == ELoginType::GUEST)
    ScreenFlow::Instance()->ShowPopup(EPopup::REFE_RAND_EARN_LOGIN);
  else if (IsIn(EScene::Menu))
    ScreenFlow::Instance()->ShowScreen(EMenuScreens::REFERANDEARN);
  else
    CurrencyWays::GoToMenu({.openInvitations = true});
}
