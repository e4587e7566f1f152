/*
 * Shows the player's own profile twice over: at once from what the game knows, then again from the
 * server's answer. OnEnable draws the first, subscribes to item changes and sends the request; an
 * item change draws the known profile again. The drawing is ProfilePanel's, while this class joins
 * its buttons to the screens behind them.
 */
#include "social/profile/PlayerProfilePopUp.h"

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "items/ItemRequests.h"
#include "menu/MenuTap.h"
#include "net/PlayerProfile.h"
#include "net/SocketController.h"
#include "net/SocketReply.h"
#include "social/profile/ProfilePanel.h"
#include "social/profile/RankingResultPage.h"

COMPONENT(PlayerProfilePopUp);

namespace {
constexpr double kPatience = 8;
}  // namespace

void PlayerProfilePopUp::OnCreate() {
  profile->btnEdit->onClick += {this, [] {
                                  if (!TellIfOffline())
                                    ScreenFlow::Instance()->ShowScreen(EMenuScreens::EDITPROFILE);
                                }};
  profile->btnBadge->onClick += Handler(this, &PlayerProfilePopUp::ShowStanding);
  btnInventory->onClick += {this, [] {
                              if (MayOpen(Needs::Connection, "inventory"))
                                ScreenFlow::Instance()->ShowScreen(EMenuScreens::INVENTORY);
                            }};
}

// What the game knows shows at once; the server may know better.
void PlayerProfilePopUp::OnEnable() {
  standing->Object().Hide();                        // the screen may have been left from there
  if (!ItemRequests::Instance()) return ShowOwn();  // a designer looks at it alone
  std::string version = Of<Device>().version;
  // Only what stands before the first underscore is shown: 1.4_27 becomes v1.4. Without one, find
  // gives npos and substr keeps the whole version.
  appVersion->SetTerm("359", {"v" + version.substr(0, version.find('_'))});
  ShowOwn();
  ItemRequests::Instance()->onItems += Handler(this, &PlayerProfilePopUp::ShowOwn);
  SocketController::Emit(ESocketCallType::GetUserProfile, Handler(this, &PlayerProfilePopUp::GetUserResponce),
                         kPatience);
}

void PlayerProfilePopUp::OnDisable() {
  if (auto items = ItemRequests::Instance()) items->onItems -= Handler(this, &PlayerProfilePopUp::ShowOwn);
}

// Also when something has been put on.
void PlayerProfilePopUp::ShowOwn() {
  profile->Show(ProfilePanel::OwnProfile());
}

// The ranking tells how to come into a league.
void PlayerProfilePopUp::ShowStanding() {
  if (!MayOpen(Needs::Connection, "ranking")) return;
  // Below zero means no league, so there is no standing to open.
  ThePlayer().badges < 0 ? ScreenFlow::Instance()->ShowScreen(EMenuScreens::RANKING) : standing->Open();
}

// An unreadable answer or any status but Done changes nothing, so the profile drawn by ShowOwn
// stays.
void PlayerProfilePopUp::GetUserResponce(const std::string& answer) {
  GetUserProfile reply;
  if (ReadJson(answer, reply) && reply.status == SocketStatus::Done) profile->Show(reply.data);
}
