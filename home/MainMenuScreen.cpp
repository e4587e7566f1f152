/*
 * Opens the home screen's ways into a match and to the city, follows up what other scenes left for
 * it, and keeps the badges up to date. OnStart checks the session and then takes up what the last
 * match left in TheLastMatch. OnEnable starts the badge refresh and a routine that waits for a
 * quiet moment to carry out MenuPlans. Both records are emptied as they are read, so an
 * instruction is followed once. AskForNews requests fresh data after a pause or a new socket
 * connection, and does nothing without a session token.
 */
#include "home/MainMenuScreen.h"

#include <algorithm>

#include "account/AthenticationFailerHandler.h"
#include "account/LoginCalendar.h"
#include "account/LoginManager.h"
#include "account/LoginScreen.h"
#include "account/PlayerSession.h"
#include "app/ConfigLoader.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/FtueFSM.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/TutorialProgress.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/ShieldManagement.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "lobby/LobbieConfigManager.h"
#include "match/XpAndLevelManager.h"
#include "match/rules/Earnings.h"
#include "menu/LastMatch.h"
#include "menu/MainMenuUI.h"
#include "menu/MenuPlans.h"
#include "menu/MenuTap.h"
#include "menu/PopupOrderManager.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "rewards/RewardRequests.h"
#include "social/FriendOnlineNotificationManager.h"
#include "social/GameInviteManager.h"
#include "social/InviteFriends.h"
#include "tutorial/FTUEManager.h"

COMPONENT(MainMenuScreen);

namespace {

constexpr double kLooksEvery = 1, kIntroducesAfter = 0.5;
constexpr const char* kOnlinePlayers = "onlinePlayers";

// An empty list reads as 0, since front() on an empty vector is undefined. Other values are cut
// down to a whole number.
template <class T>
int First(const std::vector<T>& list) {
  return list.empty() ? 0 : int(list.front());
}

// True from the moment IntroduceNewChanges is scheduled until its screen has closed, retries
// included. The home screen is looked up at each call because this object lives as long as the
// program, while the screen may not exist.
const KeepsPopupsBack whatsNew{[] {
  auto home = MainMenuScreen::Instance();
  return (home && home->IsCallDue(&MainMenuScreen::IntroduceNewChanges)) ||
         ScreenFlow::Instance()->IsOn(EMenuScreens::IntroduceNewChanges);
}};

const KeepsPopupsBack sentOn{[] {
  auto home = MainMenuScreen::Instance();
  return home && home->IsSentOn();
}};

}  // namespace

void MainMenuScreen::OnInstance() {
  btnOnline2P->onClick += Handler(this, &MainMenuScreen::OnClickOnline2P);
  btnOnline4P->onClick += Handler(this, &MainMenuScreen::OnClickOnline4P);
  btnPrivate->onClick += Handler(this, &MainMenuScreen::OnClickPrivate);
  btnComputer->onClick += Handler(this, &MainMenuScreen::OnClickComputer);
  // The tap is counted here and not in OnClickPNPMode, because ComeBackToMode calls that method
  // too and no one has tapped then.
  btnPNP->onClick += {this, [this] {
                        CountTap("pnp");
                        OnClickPNPMode();
                      }};
  btnBrassmoor->onClick += Handler(this, &MainMenuScreen::OpenMetaCityFromPromotionPopup);
  // A plan made while this screen is already up can be carried out through this event. It goes
  // straight to OpenPlanned, without the waits of checkForScreensToOpen.
  EventManager::Instance()->RegisterEvent(EMenuUI::OPENPLANNED, Handler(this, &MainMenuScreen::OpenPlanned));
  PlayerShields->onClick += {this, [] {
                               if (MayOpen(Needs::Connection, "sheild"))
                                 ScreenFlow::Instance()->ShowPopup(EPopup::POLICEHIRE_POPUP);
                             }};

  // There may be other rules since the start, an update, or work on the servers.
  ConfigLoader::Instance()->LoadOnlineConfig();
  // A match may have changed what the player owns. The rest comes with the connection.
  InternetReachability::Instance()->IsLive() ? AskForNews() : LoginManager::Instance()->GetUserProfile();
  if (OfPlayer<TutorialProgress>().isNewFtueMig) AwaitLanguage();
}

void MainMenuScreen::OnEnable() {
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &MainMenuScreen::OnSocket);
  FriendOnlineNotificationManager::Instance()->CheckForCurrentPage(CurrentPages::Menu);
  // Starts out false at each visit; ComeBackToMode sets it anew from the last match.
  TheLastMatch().ledToLobby = false;
  // The player is back, so the popups that IsSentOn held off may come again.
  isSentOn = false;
  ShowBadges();
  // The direct call above fills the badges at once, so that they don't show old values until the
  // first repeat.
  CallEvery(kLooksEvery, kLooksEvery, &MainMenuScreen::ShowBadges);
  checkForScreensToOpen();
}

void MainMenuScreen::OnDisable() {
  buildBtnLoader->Hide();
  // Pairs with the CallEvery in OnEnable. Without it each visit could add another repeating call.
  CancelCalls(&MainMenuScreen::ShowBadges);
  // The two managers are checked for null on the way out, so that leaving the screen also works
  // when one of them no longer exists.
  if (auto friends = FriendOnlineNotificationManager::Instance())
    friends->CheckForCurrentPage(CurrentPages::None);
  if (auto socket = CSocketHandler::Instance())
    socket->SocketConnectionActions -= Handler(this, &MainMenuScreen::OnSocket);
}

void MainMenuScreen::OnStart() {
  // Whoever lost the session on the way here logs in again.
  bool hasSession =
      OfPlayer<PlayerSession>().isOfflineLogin || !CBestHttpNetworkManager::Instance()->m_AuthToken.empty();
  // An offline login counts as a session even without a token. Returning here also leaves
  // TheLastMatch unread, so the next step it holds isn't used up before the player has logged in.
  if (!hasSession) return LoginScreen::Open();
  AthenticationFailerHandler::Instance()->CheckforAutoLogOut();
  ComeBackToMode();
}

void MainMenuScreen::OnPause(bool paused) {
  if (!paused) AskForNews();
}

void MainMenuScreen::OnSocket(SOCKET_STATE state) {
  if (state == SOCKET_STATE::Connected) AskForNews();
}

void MainMenuScreen::AskForNews() {
  // The requests below belong to a signed-in player. Offline logins without a token stop here as
  // well.
  if (CBestHttpNetworkManager::Instance()->m_AuthToken.empty()) return;
  // The mask goes up only while this screen is active. OpenPlanned takes it down again for a
  // player who is sent on at once.
  if (auto frame = MainMenuUI::Instance(); frame && IsActive()) frame->setMenuMask(true);
  LoginManager::Instance()->GetUserProfile();
  OfPlayer<XpAndLevelManager>().xpGain = 0;
  MapAPIController::Instance()->FetchPlayersCity();
  RaidRequests::Instance()->GetLastRaidSummary();
  for (auto& feature : Object().AllBelow<HomeFeature>()) feature->AskForNews();
}

// --- Matches ---

void MainMenuScreen::PlayOnline(int players, const char* tap) {
  if (!MayOpen(Needs::Server, tap)) return;
  // Both numbers are stored before the event goes out, so its listeners already find the new
  // choice. ComeBackToMode reads the first one later to tell a game for two from one for four.
  auto& store = Of<Device>().Protected();
  store.Set(kOnlinePlayers, players);
  store.Set(NameOf(EKey::ONLINE_DEFAULT_NO_PLAYER), players);
  EventManager::Instance()->ExecuteEvent(EMenuUI::SELECTONLINEGAME);
}

void MainMenuScreen::OnClickPrivate() {
  if (MayOpen(Needs::Server, "pwf")) EventManager::Instance()->ExecuteEvent(EMenuUI::SELECTPRIVATEGAME);
}

void MainMenuScreen::OnClickPNPMode() {
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::PASS_N_PLAY);
}

void MainMenuScreen::OnClickComputer() {
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::VS_COMPUTER);
}

// Where the result of the last match said that the player goes on.
void MainMenuScreen::ComeBackToMode() {
  // Reading swaps both fields for NONE, so a later start of this screen doesn't send the player on
  // again. With no next state and mode ONLINE, a stored count of 2 leads to the game for two, and
  // any other count to the one for four. If both fields are NONE the player stays on the home
  // screen.
  auto& last = TheLastMatch();
  auto next = std::exchange(last.nextGameState, NextGameState::NONE);
  last.ledToLobby = next != NextGameState::NONE;
  auto mode = std::exchange(last.GotoMenuMode, EGameType::NONE);
  bool forTwo = Of<Device>().Protected().GetInt(kOnlinePlayers) == 2;
  if (next == NextGameState::GOTOONLINE2P || (mode == EGameType::ONLINE && forTwo))
    OnClickOnline2P();
  else if (next == NextGameState::GOTOONLINE4P || mode == EGameType::ONLINE)
    OnClickOnline4P();
  else if (next == NextGameState::GOTOPWF || mode == EGameType::PRIVATE)
    OnClickPrivate();
  else if (mode == EGameType::PASSNPLAY)
    OnClickPNPMode();
  else if (mode == EGameType::COMPUTER)
    OnClickComputer();
}

void MainMenuScreen::OpenMetaCityFromPromotionPopup() {
  if (!MayOpen(Needs::Server, "build")) return;
  // The routine only shows and hides the loader. It doesn't open the city once the connection is
  // back, so the player has to tap again.
  if (TellIfOffline()) return void(WaitForGlobalConnect());
  MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::Cloud);
}

// The button shows as long as the live connection is on its way back.
Routine MainMenuScreen::WaitForGlobalConnect() {
  auto internet = InternetReachability::Instance();
  // Nothing to wait for without a network or when the connection is live already. A visible loader
  // also marks a wait in progress, so a second tap doesn't start another.
  if (!internet->IsReachable() || internet->IsLive() || buildBtnLoader->IsShown()) co_return;
  buildBtnLoader->Show();
  co_await internet->UntilLive();
  buildBtnLoader->Hide();
}

// A signed-in player who still has to choose one is asked for that first.
void MainMenuScreen::AwaitLanguage() {
  // Checks again every half second until a language is chosen. Guests don't wait for it and go on
  // to IntroduceNewChanges after one such delay.
  bool isAsked =
      !Of<Device>().Protected().GetBool(kLanguageSelected) && ThePlayer().LoginType != ELoginType::GUEST;
  CallLater(kIntroducesAfter,
            isAsked ? &MainMenuScreen::AwaitLanguage : &MainMenuScreen::IntroduceNewChanges);
}

void MainMenuScreen::IntroduceNewChanges() {
  auto flow = ScreenFlow::Instance();
  // Tries again later instead of covering an open popup. As the call stays due meanwhile, whatsNew
  // goes on holding other popups back.
  if (flow->IsPopActive()) return CallLater(kIntroducesAfter, &MainMenuScreen::IntroduceNewChanges);
  // Whoever has gone on already is told at the next visit.
  if (flow->IsOn(EMenuScreens::MAINMENU)) flow->ShowScreen(EMenuScreens::IntroduceNewChanges);
}

// What another scene sent the player here for, once nothing else wants to be seen.
Routine MainMenuScreen::checkForScreensToOpen() {
  co_await Seconds(0.2);
  // A plan marked isAtOnce ends the wait whatever else is open. Otherwise the queue must exist,
  // have its profile and be empty, and no popup may be up; a queue that doesn't exist yet counts
  // as not ready.
  co_await Until([] {
    auto queue = PopupOrderManager::Instance();
    if (OfPlayer<MenuPlans>().isAtOnce) return true;
    return queue && !queue->AwaitsProfile() && !queue->Head() && !ScreenFlow::Instance()->IsPopActive();
  });
  OpenPlanned();
}

void MainMenuScreen::OpenPlanned() {
  // The plans are reset before anything opens, so that this method, reached by the routine and by
  // the event, carries them out once. The reset clears isAtOnce too, which is why the next line
  // keeps it in isSentOn.
  auto plans = std::exchange(OfPlayer<MenuPlans>(), {});
  isSentOn = plans.isAtOnce;
  if (auto frame = MainMenuUI::Instance(); frame && isSentOn) frame->setMenuMask(false);
  // Just the first plan that matches is opened and the rest are dropped. With both openDailyGoals
  // and openStore set, for example, the goals open and the store does not.
  if (plans.openStarMilestones)
    Btn_StarMilestone->Open();
  else if (plans.openDailyGoals)
    btnDailyGoals->Open();
  else if (plans.openFreerewards)
    Btn_FreeRewards->Open();
  else if (plans.openSpinWheel)
    btnSpinWheel->Open();
  else if (plans.openInvitations)
    InviteFriends();
  else if (plans.openStarBoard)
    ScreenFlow::Instance()->ShowPopup(EPopup::LEADERBOARD_POPUP);
  else if (plans.openProfileEditor)
    ScreenFlow::Instance()->ShowScreen(EMenuScreens::EDITPROFILE);
  else if (plans.openCity)
    OpenMetaCityFromPromotionPopup();
  else if (plans.openFriends)
    EventManager::Instance()->ExecuteEvent(EMenuUI::SELECTFOOTERBUTTON, int(EMenuScreens::FRIENDS), false);
  else if (plans.lobby == EMenuUI::GOTOONLINE2P)
    OnClickOnline2P();
  else if (plans.lobby == EMenuUI::GOTOONLINE4P)
    OnClickOnline4P();
  else if (plans.lobby == EMenuUI::GOTOPWF)
    OnClickPrivate();
  else if (plans.openStore)
    MainMenuUI::Instance()->OpenStore(*plans.openStore);
  else if (!plans.challenge.empty())
    GameInviteManager::Instance()->Challenge(plans.challenge);
}

bool MainMenuScreen::IsSentOn() const {
  // Covers two stretches: while an urgent plan still waits to be opened, and afterwards as long as
  // this screen is inactive. OnEnable ends the second one.
  return OfPlayer<MenuPlans>().isAtOnce || (isSentOn && !IsActive());
}

// --- Badges ---

void MainMenuScreen::ShowBadges() {
  // It brings a login reward as well, and new videos.
  if (OfPlayer<LoginCalendar>().IsNewDay()) {
    // ShowBadges runs once a second, so a menu left open into a new day gets its updates without
    // being entered again.
    FTUEManager::Instance()->UpdateFtueLevel();
    RewardRequests::Instance()->GetFreeRewards();
  }
  auto& bank = OfPlayer<PlayersCity>().bankData;
  // The order matters: bank has to be present before isBuilt can be read from it.
  bool isTold = bank && bank->isBuilt && InternetReachability::Instance()->IsOnline();
  // The shield button also stays hidden until the tutorial has reached a state that knows the
  // police.
  PlayerShields->Object().SetShown(isTold && KnowsPolice(FtueFSM::CurrentState()));
  // Reads like "2/3". Without bank data the old text stays, but the button is hidden then.
  if (bank) shieldCount->Set(std::to_string(bank->currentShield) + "/" + std::to_string(bank->maxShield));
  int hireable = ShieldManagement::Hireable();
  shieldNotification->SetShown(hireable > 0);
  shieldNotificationText->Set(std::to_string(hireable));

  // Asked again at each look, so a place that becomes known after the screen has opened shows its
  // prizes about a second later.
  ShowPrizes(*prizes2P, 2);
  ShowPrizes(*prizes4P, 4);
}

// What the winner gets at the place to which that button leads.
void MainMenuScreen::ShowPrizes(SceneObject& prizes, int players) {
  // Without a first place the prizes are hidden and their texts left alone. Keep this local until
  // the end of the method, as the rewards below are picked out of it.
  auto place = LobbieConfigManager::FirstPlace();
  prizes.SetShown(place.has_value());
  if (!place) return;
  auto& rewards = PricesFor(place->rewards, players);
  prizes.FindBelow("bricks")->Get<::Text>()->Set(std::to_string(First(rewards.bricks)));
  prizes.FindBelow("energy")->Get<::Text>()->Set(std::to_string(First(rewards.energies)));
}
