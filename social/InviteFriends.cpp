#include "social/InviteFriends.h"

#include "menu/MenuTap.h"
#include "net/PlayerProfile.h"

void InviteFriends() {
  if (!MayOpen(Needs::Connection, "referandearn")) return;
  if (ThePlayer().LoginType == ELoginType::GUEST)
    OpenMenuPopup(EPopup::REFE_RAND_EARN_LOGIN);
  else
    OpenMenuScreen(EMenuScreens::REFERANDEARN);
}
