#include "menu/MainMenuScreen.h"

#include "account/AppNotices.h"
#include "account/LoginScreen.h"
#include "app/AbbrevationUtility.h"
#include "app/AppManager.h"
#include "app/ConfigLoader.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "match/setup/MatchOrder.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "net/PlayerSession.h"
#include "social/GameInviteManager.h"

COMPONENT(MainMenuScreen);

void MainMenuScreen::OnCreate() {
  btnOnline->onClick += Handler(this, &MainMenuScreen::OnOnline);
  btnComputer->onClick += Handler(this, &MainMenuScreen::OnComputer);
  btnPassAndPlay->onClick += Handler(this, &MainMenuScreen::OnPassAndPlay);
  // Whoever started without a connection plays by the rules of last time until now.
  if (!AppManager::Instance()->isServerConfigFetched) ConfigLoader::Instance()->LoadOnlineConfig();
  // A match may have changed what the player owns.
  if (auto login = LoginManager::Instance()) login->GetUserProfile();
}

void MainMenuScreen::OnStart() {
  auto app = AppManager::Instance();
  // Whoever lost the session on the way here logs in again.
  bool hasSession = !app || OfPlayer<PlayerSession>().isOfflineLogin ||
                    !CBestHttpNetworkManager::Instance()->m_AuthToken.empty();
  if (!hasSession) return LoginScreen::Open();
  if (auto invites = GameInviteManager::Instance()) invites->CheckforAutoLogOut();
}

void MainMenuScreen::OnFrame() {
  auto app = AppManager::Instance();
  if (!app || !app->playerProfile) return;
  PlayerProfile& profile = *app->playerProfile;
  std::string picture = profile.ProfileImageData();
  if (std::exchange(shownPicture, picture) != picture) app->SetPlayerProfilePic(*profilePic);
  playerName->Set(profile.Name.Get());
  coins->Set(AbbrevationUtility::AbbreviateNumber(profile.coins));
  gems->Set(AbbrevationUtility::AbbreviateNumber(profile.gems));
  bricks->Set(AbbrevationUtility::AbbreviateNumber(profile.bricks));
  energy->Set(AbbrevationUtility::AbbreviateNumber(profile.energies));
  btnOnline->SetUsable(!OfPlayer<PlayerSession>().isOfflineLogin);
}

void MainMenuScreen::OnOnline() {
  if (Of<AppNotices>().appUnderMaintenanceData.Is_UnderMaintainance)
    return void(ScreenFlow::Instance()->ShowPopup(EPopup::UNDERMANTAINCE));
  MatchOrder{.type = EGameType::ONLINE}.Begin();
}
void MainMenuScreen::OnComputer() {
  MatchOrder{.type = EGameType::COMPUTER, .players = 4, .computer = EAIMode::EASY}.Begin();
}
void MainMenuScreen::OnPassAndPlay() {
  MatchOrder{.type = EGameType::PASSNPLAY}.Begin();
}
