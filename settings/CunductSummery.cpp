/*
 * Shows the player's own name and picture in a popup, whose buttons close it or lead on to the
 * profile editor.
 */
#include "app/PlayerPictures.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ScreenLinker.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "net/PlayerProfile.h"

// Reminds a player of playing fair.
class CunductSummery : public Component {
 public:
  TEMPLATE_FIELDS(menuBtn, EditProfile, closeBtn, ProfileImage, ProfileName)

 private:
  void OnCreate() override {
    menuBtn->onClick += Handler(this, &CunductSummery::Close);
    closeBtn->onClick += Handler(this, &CunductSummery::Close);
    EditProfile->onClick += Handler(this, &CunductSummery::GotoEditProfile);
    SetPlayerProfilePic(*ProfileImage);
    // Read once, when the popup is made; a name that changes while it is open isn't followed here.
    ProfileName->Set(ThePlayer().Name.Get());
  }
  void Close() { Get<PopupLinker>()->CurrentPopupClose(Object()); }
  // Closes first, so that the popup isn't left open when the editor comes.
  void GotoEditProfile() {
    Close();
    ScreenFlow::Instance()->ShowScreen(EMenuScreens::EDITPROFILE);
  }

  Ref<Button> menuBtn, EditProfile, closeBtn;
  Ref<Image> ProfileImage;
  Ref<::Text> ProfileName;
};
COMPONENT(CunductSummery);
