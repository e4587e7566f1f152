#include "social/profile/PlayerProfilePopUp.h"

#include "app/Scenes.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/MenuTap.h"
#include "net/InternetReachability.h"
#include "net/SocketController.h"
#include "social/profile/ProfilePanel.h"

COMPONENT(PlayerProfilePopUp);

namespace {
constexpr double kPatience = 8;
constexpr int kDone = 200;
}  // namespace

void PlayerProfilePopUp::OnCreate() {
  profile->btnEdit->onClick += {this, [] {
                                  if (InternetReachability::Instance()->IsConnectionAvailable(true))
                                    OpenMenuScreen(EMenuScreens::EDITPROFILE);
                                }};
  btnInventory->onClick += {this, [] {
                              if (MayOpen(Needs::Connection, "inventory"))
                                OpenMenuScreen(EMenuScreens::INVENTORY);
                            }};
}

// What the game knows shows at once; the server may know better.
void PlayerProfilePopUp::OnEnable() {
  std::string version = Of<Device>().version;
  appVersion->SetTerm("359", {"v" + version.substr(0, version.find('_'))});
  profile->Show(ProfilePanel::OwnProfile());
  SocketController::Emit(ESocketCallType::GetUserProfile, Handler(this, &PlayerProfilePopUp::GetUserResponce),
                         kPatience);
}

void PlayerProfilePopUp::GetUserResponce(const std::string& answer) {
  GetUserProfile reply;
  if (ReadJson(answer, reply) && reply.status == kDone) profile->Show(reply.data);
}
