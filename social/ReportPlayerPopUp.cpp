/*
 * Shows the player a warning about complaints, and registers it with the popup order under the
 * condition that makes it due. The count comes from `OfPlayer<Reports>()`. Creating the popup
 * takes the count out of there and deletes the copy on the device, so the warning is no longer due
 * afterwards. The player can close it or go straight on to editing the profile.
 */
#include <fmt/format.h>

#include "account/PlayerSession.h"
#include "app/OfPlayer.h"
#include "app/PlayerPictures.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ScreenLinker.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "menu/PopupOrderManager.h"
#include "net/PlayerProfile.h"
#include "social/Reports.h"

// Warns a player whom others have complained of.
class ReportPlayerPopUpScripts : public Component {
 public:
  TEMPLATE_FIELDS(userProfile, UserName, WarningIndex, ignoreBtn, editProfileBtn)

 private:
  void OnCreate() override;
  void Edit();

  Ref<Image> userProfile;
  Ref<::Text> UserName, WarningIndex;
  Ref<Button> ignoreBtn, editProfileBtn;
};
COMPONENT(ReportPlayerPopUpScripts);

namespace {

constexpr int kWarnings = 5;  // then the account is blocked

const InPopupOrder warning{{.kind = POPUPORDER::ReportPlayer,
                            .popup = EPopup::REPORT_PLAYER,
                            .isDue =
                                [](const PopupData&) {
                                  // A count of 0 means there is nothing to tell. A blocked player
                                  // is not warned any more.
                                  return OfPlayer<Reports>().reportedPlayerData.data.popUpSeen > 0 &&
                                         !ThePlayer().IsBlocked();
                                },
                            .room = PopupKind::Room::Always}};

}  // namespace

void ReportPlayerPopUpScripts::OnCreate() {
  ignoreBtn->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose);
  editProfileBtn->onClick += Handler(this, &ReportPlayerPopUpScripts::Edit);
  SetPlayerProfilePic(*userProfile);
  UserName->Set(ThePlayer().Name.Get());
  // Each warning is shown once.
  auto told = std::exchange(OfPlayer<Reports>().reportedPlayerData, {});
  // `SocialRequests` reads this copy back at each profile, so leaving it would make the same
  // warning due again.
  Of<Device>().Protected().Delete(kUnreadWarning);
  // The count is read from `told`, because the shared record is already empty here. A second
  // warning reads "2/5".
  WarningIndex->Set(fmt::format("{}/{}", told.data.popUpSeen, kWarnings));
}

void ReportPlayerPopUpScripts::Edit() {
  Get<PopupLinker>()->PopupClose();
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::EDITPROFILE);
}
