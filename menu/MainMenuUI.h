#pragma once

#include "engine/core/Singleton.h"
#include "menu/ButtonUIEffect.h"

enum class StoreScreenTabs;

// What stands around the menu's screens: the player's picture, the economy header, the way back, and the
// footer with its five places. It follows the navigator by itself.
class MainMenuUI : public Singleton<MainMenuUI> {
 public:
  // Covers the menu while everything of the player is fetched anew: taps do nothing then. If that takes long,
  // its loader shows, and the menu can soon be used all the same.
  void setMenuMask(bool shown);
  bool IsMasked() const { return menuUiMask->IsShown(); }
  void OpenStore(StoreScreenTabs tab);
  // For a page that can't be left for a moment.
  void ShowBack(bool shown) { btnBack->Object().SetShown(shown); }

  TEMPLATE_FIELDS(Btnprofile, profileImage, level, btnBack, FooterPanel, footerBtn, menuUiMask, maskLoader,
                  friendNotificationBadge)

 private:
  void OnInstance() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnScreen(int index);
  void ShowMaskLoader() { maskLoader->Show(); }
  void ShowFooter(bool shown) { FooterPanel->SetShown(shown); }
  void SelectFooterButton(int tab, bool click);
  void OnProfileClick();
  void ShowFriendNotificationBAdge(bool shown) { friendNotificationBadge->SetShown(shown); }

  Ref<Button> Btnprofile, btnBack;
  Ref<Image> profileImage;
  Ref<::Text> level;
  Ref<SceneObject> FooterPanel, menuUiMask, maskLoader, friendNotificationBadge;
  std::vector<Ref<ButtonUIEffect>> footerBtn;
  std::string shownPicture;
};
