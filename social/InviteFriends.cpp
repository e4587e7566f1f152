#include "social/InviteFriends.h"

#include "menu/CurrencyWays.h"
#include "menu/MenuTap.h"
#include "net/PlayerProfile.h"

void InviteFriends() {
  if (!MayOpen(Needs::Connection, "referandearn")) return;
  if (ThePlayer().LoginType == ELoginType::GUEST) return OpenMenuPopup(EPopup::REFE_RAND_EARN_LOGIN);
  if (IsIn(EScene::Menu)) return OpenMenuScreen(EMenuScreens::REFERANDEARN);
  CurrencyWays::GoToMenu({.openInvitations = true});
}
