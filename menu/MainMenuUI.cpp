/*
 * Keeps the frame around the menu's screens in step with the navigator. OnInstance wires the
 * buttons once; OnEnable and OnDisable add and remove the same listeners, so those two lists must
 * match. Screen changes reach OnScreen, which sets footer, arrow and header by the screen's index.
 * Footer taps and events from elsewhere meet in SelectFooterButton, which goes through MayOpen
 * where a connection is needed. The mask runs on two timers of its own, and while it is up the
 * back key is refused.
 */
#include "menu/MainMenuUI.h"

#include <algorithm>

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GenericEconomyHeaderController.h"
#include "app/PlayerPictures.h"
#include "app/RefuseBackKey.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/Settings.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "engine/template/Templates.h"
#include "menu/MenuTap.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

COMPONENT(MainMenuUI);

namespace {

// Both count from the moment the mask goes up: the loader shows after 1 second and the mask falls
// at 4, so the loader is seen for about 3 at most.
constexpr double kIsLong = 1, kPatience = 4;  // seconds of the mask
// Indexes 0 to 4 are the footer's places, and the same number picks the name in kTaps, so the two
// must stay in the same order.
constexpr int kPlaces = 5;
constexpr const char* kTaps[kPlaces] = {"home", "friends", "ranking", "inventory", "store"};

// Screens that have nothing to do with what the player owns.
constexpr EMenuScreens kBare[] = {EMenuScreens::LOGIN, EMenuScreens::AUTOLOGOUT,
                                  EMenuScreens::RESUME_GAME_LOADING};

bool IsPlace(const Ref<ScreenLinker>& screen) {
  auto info = screen ? screen->Get<ScreenInfo>() : nullptr;
  return info && info->index < kPlaces;
}

}  // namespace

void MainMenuUI::OnInstance() {
  Btnprofile->onClick += Handler(this, &MainMenuUI::OnProfileClick);
  btnBack->onClick += {this, [] { Of<Input>().Back(); }};
  for (auto& button : footerBtn)
    button->OnClick() += {this, [this, tab = button->index] { SelectFooterButton(tab, false); }};
  // The menu asks for the profile as it opens.
  setMenuMask(InternetReachability::Instance()->IsOnline());
}

void MainMenuUI::setMenuMask(bool shown) {
  // Timers of an earlier mask go first. Raised at 0 and again at 3 seconds, the mask would
  // otherwise fall at 4 instead of 7.
  CancelCalls(&MainMenuUI::ShowMaskLoader);
  CancelCalls(&MainMenuUI::setMenuMask);
  menuUiMask->SetShown(shown);
  maskLoader->Hide();
  if (!shown) return;
  CallLater(kIsLong, &MainMenuUI::ShowMaskLoader);
  CallLater(kPatience, &MainMenuUI::setMenuMask, false);
}

void MainMenuUI::OnEnable() {
  auto events = EventManager::Instance();
  events->RegisterEvent(EMenuUI::SELECTFOOTERBUTTON, Handler(this, &MainMenuUI::SelectFooterButton));
  events->RegisterEvent(EMenuUI::SHOWFOOTER, Handler(this, &MainMenuUI::ShowFooter));
  events->RegisterEvent(EClientEvent::BADGE_NOTIFICATION,
                        Handler(this, &MainMenuUI::ShowFriendNotificationBAdge));
  ScreenFlow::Instance()->onChangeScreenEvent += Handler(this, &MainMenuUI::OnScreen);
  // Sets the frame for home without waiting for the navigator to announce a change.
  OnScreen(int(EMenuScreens::MAINMENU));
  OnFrame();  // the first picture shows its player, too
}

// Whatever still sounds of a match or the city ends here.
void MainMenuUI::OnStart() {
  SoundManager::Instance()->StopAllSfx();
  Settings::PlayMusic();
}

void MainMenuUI::OnDisable() {
  // At shutdown the other singletons may be gone before this one, so each is tested before use.
  if (auto sounds = SoundManager::Instance()) sounds->StopBackgroundMusic();
  if (auto flow = ScreenFlow::Instance()) flow->onChangeScreenEvent -= Handler(this, &MainMenuUI::OnScreen);
  auto events = EventManager::Instance();
  if (!events) return;
  events->UnRegisterEvent(EMenuUI::SELECTFOOTERBUTTON, Handler(this, &MainMenuUI::SelectFooterButton));
  events->UnRegisterEvent(EMenuUI::SHOWFOOTER, Handler(this, &MainMenuUI::ShowFooter));
  events->UnRegisterEvent(EClientEvent::BADGE_NOTIFICATION,
                          Handler(this, &MainMenuUI::ShowFriendNotificationBAdge));
}

void MainMenuUI::OnFrame() {
  auto& profile = ThePlayer();
  level->SetTerm("home.level", {profile.level});
  std::string picture = profile.ProfileImageData();
  // The exchange stores the new picture and hands back the old one, so the image is set again only
  // when they differ, though this runs every frame.
  if (std::exchange(shownPicture, picture) != picture) SetPlayerProfilePic(*profileImage);
}

// The back key, where no popup and no screen has taken it.
void MainMenuUI::OnLateFrame() {
  auto flow = ScreenFlow::Instance();
  // TakeBack stands last because it uses up the press: while a popup is active it isn't called,
  // and the press is left alone.
  if (!flow || flow->IsPopActive() || !Of<Input>().TakeBack()) return;
  if (menuUiMask->IsShown()) return RefuseBackKey();
  // From one of the footer's places to the next is no way deeper in.
  auto screen = flow->CurrScreen();
  // After going from friends to ranking, back leads home and not to friends. IsPlace(screen) comes
  // before prevScreen is read, since there may be no current screen.
  bool isBeside = !flow->IsOn(EMenuScreens::MAINMENU) && IsPlace(screen) && IsPlace(screen->prevScreen);
  isBeside ? flow->ShowScreen(EMenuScreens::MAINMENU) : flow->ShowPrevScreen();
}

void MainMenuUI::OnScreen(int index) {
  // A page lies under the frame. A dialog lies over it and leaves it as it is.
  auto screen = ScreenFlow::Instance()->CurrScreen();
  auto info = screen ? screen->Get<ScreenInfo>() : nullptr;
  if (info && info->kind == EScreenType::OVERLAP) {
    info->Object().SetLast();
    // The dialog itself has just come up, so the frame stays. With another index a page has
    // changed beneath the dialog, and the frame follows that page.
    if (info->index == index) return;
  }
  bool isPlace = index < kPlaces, isHome = index == int(EMenuScreens::MAINMENU);
  bool isBare = std::ranges::find(kBare, EMenuScreens(index)) != std::end(kBare);
  for (auto& button : footerBtn) button->SetSelected(button->index == index);
  FooterPanel->SetShown(isPlace);
  Btnprofile->Object().SetShown(isHome);
  btnBack->Object().SetShown(!isPlace && !isBare);
  auto header = Object().GetBelow<GenericEconomyHeaderController>();
  header->SetHUD(isHome ? VisiblityType::All : VisiblityType::NoSetting);
  bool isBeside = isPlace && !isHome;
  // The store gets a small header in the middle, with energy; home gets a full one, and the login
  // none.
  header->SetHeaderType(isBare ? HeaderType::None : isBeside ? HeaderType::Small : HeaderType::Full);
  header->SetTopHudSmall(index == int(EMenuScreens::STORE) ? SmallVisibilityType::Energy
                                                           : SmallVisibilityType::Bricks);
  header->StandInMiddle(isBeside);
}

void MainMenuUI::SelectFooterButton(int tab, bool click) {
  if (click) SoundManager::Instance()->PlaySfxForBtn();
  auto flow = ScreenFlow::Instance();
  // Returns before MayOpen, so a tap on the place that is already open isn't counted.
  if (flow->curScreenId == tab) return;
  // Home needs no connection and skips the check. The store is checked in OpenStore; a check here
  // as well would count its tap twice.
  if (tab == int(EMenuScreens::MAINMENU)) return flow->ShowScreen(tab);
  if (tab == int(EMenuScreens::STORE)) return OpenStore(StoreScreenTabs::Coins);
  if (MayOpen(Needs::Connection, kTaps[tab])) flow->ShowScreen(tab);
}

void MainMenuUI::OpenStore(StoreScreenTabs tab) {
  if (!MayOpen(Needs::Connection, "store")) return;
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::STORE);
  EventManager::Instance()->ExecuteEvent(IapTab::DefaultIndex, int(tab));
}

void MainMenuUI::OnProfileClick() {
  // Where TellIfOffline says yes, MayOpen isn't asked, so that tap isn't counted and brings no
  // second notice.
  if (!TellIfOffline() && MayOpen(Needs::Connection, "profile"))
    ScreenFlow::Instance()->ShowScreen(EMenuScreens::PLAYERPROFILE);
}
