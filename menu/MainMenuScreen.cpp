/*
 * Runs the home screen: it wires the buttons, asks the server for news, and redraws the badges
 * every second from what is stored about the player. Requests and drawing don't wait for each
 * other; an answer shows at the next redraw. OnInstance connects the buttons once, OnEnable starts
 * the redraw and the socket listener, and OnDisable stops both. OnStart checks the session and
 * then goes on to the mode the last match asked for, while a routine waits for popups to clear
 * before it opens what another scene planned. Most taps pass MayOpen first.
 */
#include "menu/MainMenuScreen.h"

#include <algorithm>

#include "account/LoginScreen.h"
#include "app/AppManager.h"
#include "app/ConfigLoader.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/ScreenFlow.h"
#include "app/TimerUtility.h"
#include "app/Unbuilt.h"
#include "chests/ChestRequests.h"
#include "chests/TreasureOffer.h"
#include "city/CityRequests.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/StarMilestones.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "lobby/LobbieConfigManager.h"
#include "match/LastMatch.h"
#include "menu/ButtonUIEffect.h"
#include "menu/MainMenuUI.h"
#include "menu/MenuPlans.h"
#include "menu/MenuTap.h"
#include "menu/PopupOrderManager.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"
#include "net/PlayerSession.h"
#include "rewards/Goals.h"
#include "rewards/LoginCalendar.h"
#include "rewards/RewardRequests.h"
#include "rewards/RewardVideos.h"
#include "rewards/SpinWheelManager.h"
#include "social/GameInviteManager.h"
#include "social/Invitations.h"
#include "social/SocialRequests.h"
#include "tutorial/FTUEManager.h"
#include "tutorial/TutorialProgress.h"

COMPONENT(MainMenuScreen);

namespace {

// In seconds: the pause between badge redraws, the longest wait for the socket, and the delay
// before each try to introduce the changes.
constexpr double kLooksEvery = 1, kWaitsForSocket = 10, kIntroducesAfter = 0.5;
constexpr int kSpinsFromMatch = 2;  // the wheel shows from then on
constexpr const char* kOnlinePlayers = "onlinePlayers";

PlayerProfile& Profile() {
  return *AppManager::Instance()->playerProfile;
}

// The cheapest place that is open to the player.
const LobbiesModelData* CheapestLobby() {
  auto& lobbies = Of<LobbieConfigManager>().CurrentLobbies.PUBLIC.CLASSIC;
  // The list may not be there yet; ShowPrizes then hides the prizes and looks again at the next
  // redraw.
  if (!lobbies) return nullptr;
  // LockCoins is an upper limit, with 0 for none: 500 coins pass over a lobby locked at 300 and
  // take one locked at 1000. The first match is returned, so the list has to run from cheap to
  // dear.
  for (auto& lobby : *lobbies)
    if (lobby.LockCoins == 0 || Profile().coins <= lobby.LockCoins) return &lobby;
  return nullptr;
}

// Without a connection nobody knows.
void ShowNothingToTake(FeatureButton& feature) {
  // The badge and the label go together, or an old countdown would stand there as if it still ran.
  feature.SetBadge(0);
  feature.ResetLabel();
}

template <class T>
int First(const std::vector<T>& list) {
  // An empty list gives 0, so the prize labels always have a number to show.
  return list.empty() ? 0 : int(list.front());
}

}  // namespace

void MainMenuScreen::OnInstance() {
  if (!AppManager::Instance()) return;  // a designer looks at it alone
  btnOnline2P->onClick += Handler(this, &MainMenuScreen::OnClickOnline2P);
  btnOnline4P->onClick += Handler(this, &MainMenuScreen::OnClickOnline4P);
  btnPrivate->onClick += Handler(this, &MainMenuScreen::OnClickPrivate);
  btnComputer->onClick += Handler(this, &MainMenuScreen::OnClickComputer);
  btnPNP->onClick += Handler(this, &MainMenuScreen::OnClickPNPMode);
  btnBrassmoor->onClick += Handler(this, &MainMenuScreen::OpenMetaCityFromPromotionPopup);
  PlayerShields->onClick += {this, [] {
                               if (MayOpen(Needs::Connection, "sheild"))
                                 OpenMenuPopup(EPopup::POLICEHIRE_POPUP);
                             }};
  btnSpinWheel->OnClick() += Handler(this, &MainMenuScreen::OnClickSpinWheel);
  Btn_FreeRewards->OnClick() += Handler(this, &MainMenuScreen::OnClick_FreeRewards);
  Btn_StarMilestone->OnClick() += Handler(this, &MainMenuScreen::OnClick_StarMilestone);
  btnDailyGoals->OnClick() += Handler(this, &MainMenuScreen::OnClickDailygoal);
  Btn_IAPEvent->OnClick() += Handler(this, &MainMenuScreen::OnClick_IAPEvent);
  Btn_ReferAndEarn->OnClick() += Handler(this, &MainMenuScreen::OnClick_ReferAndEarn);
  Btn_FeedbackForm->OnClick() += Handler(this, &MainMenuScreen::OnClick_FeedbackForm);
  Btn_Leaderboard->OnClick() += Handler(this, &MainMenuScreen::OnClickLeaderboard);

  // Whoever started without a connection plays by the rules of last time until now.
  if (!AppManager::Instance()->isServerConfigFetched) ConfigLoader::Instance()->LoadOnlineConfig();
  // A match may have changed what the player owns. The rest comes with the connection.
  LoginManager::Instance()->GetUserProfile();
  // Without a connection this is left to OnSocket, which asks as soon as the socket reports
  // Connected.
  if (CBestHttpNetworkManager::Instance()->IsConnected()) AskForNews();
  // A signed-in player who still has to choose a language hears it after that.
  bool isAsked =
      !Of<Device>().Protected().GetBool(kLanguageSelected) && Profile().LoginType != ELoginType::GUEST;
  if (OfPlayer<TutorialProgress>().isNewFtueMig && !isAsked)
    CallLater(kIntroducesAfter, &MainMenuScreen::IntroduceNewChanges);
}

void MainMenuScreen::OnEnable() {
  if (!AppManager::Instance()) return;
  // Added on each enable and taken off in OnDisable with an equal handler, so a hidden screen
  // doesn't ask for news.
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &MainMenuScreen::OnSocket);
  // The timer first fires after a second, so this call fills the badges at once.
  ShowBadges();
  CallEvery(kLooksEvery, kLooksEvery, &MainMenuScreen::ShowBadges);
  checkForScreensToOpen();
}

void MainMenuScreen::OnDisable() {
  // WaitForGlobalConnect won't start while the loader shows; one left on would block every later
  // wait.
  buildBtnLoader->Hide();
  CancelCalls(&MainMenuScreen::ShowBadges);
  // The handler may have gone before this screen, so it is looked up again and tested.
  if (auto socket = CSocketHandler::Instance())
    socket->SocketConnectionActions -= Handler(this, &MainMenuScreen::OnSocket);
}

void MainMenuScreen::OnStart() {
  if (!AppManager::Instance()) return;
  // Whoever lost the session on the way here logs in again.
  bool hasSession =
      OfPlayer<PlayerSession>().isOfflineLogin || !CBestHttpNetworkManager::Instance()->m_AuthToken.empty();
  // Leaving here keeps nextGameState and GotoMenuMode untouched, so they still hold when the menu
  // starts after the login. An offline login counts as a session although it has no token.
  if (!hasSession) return LoginScreen::Open();
  if (auto invites = GameInviteManager::Instance()) invites->CheckforAutoLogOut();
  ComeBackToMode();
}

void MainMenuScreen::OnPause(bool paused) {
  // Time away may have changed goals, rewards or the city, so coming back asks again.
  if (!paused) AskForNews();
}

void MainMenuScreen::OnSocket(SOCKET_STATE state) {
  if (state == SOCKET_STATE::Connected) AskForNews();
}

void MainMenuScreen::AskForNews() {
  // An offline login has no token and so asks for nothing here.
  if (CBestHttpNetworkManager::Instance()->m_AuthToken.empty()) return;
  LoginManager::Instance()->GetUserProfile();
  CityRequests::Instance()->GetStarMilestoneData(true);
  RewardRequests::Instance()->GetCurrentGoals();
  RewardRequests::Instance()->GetFreeRewards();
  RewardRequests::Instance()->FetchFreeRewardAvailability();
  ChestRequests::Instance()->GetTreasureIAPData();
  MapAPIController::Instance()->FetchPlayersCity();
  // Asked for only when the configuration turns the feature on.
  if (AppManager::Instance()->GameConfigRef().start.showReferAndEarn)
    SocialRequests::Instance()->GetReferANdEarnMilestoneData();
}

// --- Matches ---

void MainMenuScreen::PlayOnline(int players, const char* tap) {
  if (!MayOpen(Needs::Server, tap)) return;
  auto& store = Of<Device>().Protected();
  // ComeBackToMode reads this number to tell a table of two from one of four. Both values are
  // stored before the event, so whoever handles it finds the new choice.
  store.Set(kOnlinePlayers, players);
  store.Set(NameOf(EKey::ONLINE_DEFAULT_NO_PLAYER), players);
  EventManager::Instance()->ExecuteEvent(EMenuUI::SELECTONLINEGAME);
}

void MainMenuScreen::OnClickPrivate() {
  if (MayOpen(Needs::Server, "pwf")) EventManager::Instance()->ExecuteEvent(EMenuUI::SELECTPRIVATEGAME);
}

void MainMenuScreen::OnClickPNPMode() {
  OpenMenuScreen(EMenuScreens::PASS_N_PLAY);
}

void MainMenuScreen::OnClickComputer() {
  OpenMenuScreen(EMenuScreens::VS_COMPUTER);
}

// Where the result of the last match said that the player goes on.
void MainMenuScreen::ComeBackToMode() {
  auto& last = TheLastMatch();
  // Both wishes are taken out as they are read, so the next visit to the menu doesn't jump into
  // the same mode again.
  auto next = std::exchange(last.nextGameState, NextGameState::NONE);
  auto mode = std::exchange(last.GotoMenuMode, EGameType::NONE);
  bool forTwo = Of<Device>().Protected().GetInt(kOnlinePlayers) == 2;
  // GotoMenuMode only says ONLINE, and the stored number decides the rest: 2 leads to the table of
  // two, anything else to the table of four. With neither wish set, no branch runs and the player
  // stays on the menu.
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
  // The wait only shows the loader; it doesn't load the map afterwards, so the player taps again
  // once the connection is back.
  if (!InternetReachability::Instance()->IsConnectionAvailable(true)) return void(WaitForGlobalConnect());
  MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::Cloud);
}

// The button shows as long as the live connection is on its way back.
Routine MainMenuScreen::WaitForGlobalConnect() {
  auto internet = InternetReachability::Instance();
  // There is nothing to wait for without internet or with the socket already up. A loader in sight
  // means that another wait runs, so more taps don't start a second one.
  if (!internet->IsAvailable() || internet->IsSocket() || buildBtnLoader->IsShown()) co_return;
  buildBtnLoader->Show();
  // A fixed moment rather than a count: the wait ends at the socket or after 10 seconds, whichever
  // comes first, and the loader is hidden either way.
  double until = Of<Stage>().Time() + kWaitsForSocket;
  co_await Until(
      [until] { return InternetReachability::Instance()->IsSocket() || Of<Stage>().Time() >= until; });
  buildBtnLoader->Hide();
}

void MainMenuScreen::IntroduceNewChanges() {
  auto flow = ScreenFlow::Instance();
  // An open popup puts this off by another half second, as often as needed, so the news doesn't
  // cover it.
  if (flow->IsPopActive()) return CallLater(kIntroducesAfter, &MainMenuScreen::IntroduceNewChanges);
  // Whoever has gone on already is told at the next visit.
  if (flow->curScreenId == int(EMenuScreens::MAINMENU)) OpenMenuScreen(EMenuScreens::IntroduceNewChanges);
}

// --- Features ---

void MainMenuScreen::OnClickSpinWheel() {
  if (MayOpen(Needs::Connection, "spinwheel")) OpenMenuScreen(EMenuScreens::SPIN_WHEEL);
}

void MainMenuScreen::OnClick_FreeRewards() {
  if (!MayOpen(Needs::Connection, "rewardedvideo")) return;
  // The screen opens without waiting for the answer, so it may first show what was known before.
  RewardRequests::Instance()->GetFreeRewards();
  OpenMenuScreen(EMenuScreens::FREEREWARDS);
}

void MainMenuScreen::OnClick_StarMilestone() {
  if (!MayOpen(Needs::Connection, "startmilestone")) return;
  CityRequests::Instance()->GetStarMilestoneData();
  OpenMenuScreen(EMenuScreens::STARMILESTONE);
}

void MainMenuScreen::OnClickDailygoal() {
  if (!MayOpen(Needs::Connection, "dailygoals")) return;
  OpenMenuScreen(EMenuScreens::DAILYGOALS);
}

void MainMenuScreen::OnClick_IAPEvent() {
  if (MayOpen(Needs::Connection, "treasure")) OpenMenuPopup(EPopup::IAP_TREASURE_POPUP);
}

void MainMenuScreen::OnClick_ReferAndEarn() {
  if (!MayOpen(Needs::Connection, "referandearn")) return;
  // A guest is asked to log in first; other accounts go straight to the screen.
  if (Profile().LoginType == ELoginType::GUEST)
    OpenMenuPopup(EPopup::REFE_RAND_EARN_LOGIN);
  else
    OpenMenuScreen(EMenuScreens::REFERANDEARN);
}

void MainMenuScreen::OnClick_FeedbackForm() {
  if (MayOpen(Needs::Connection, "feedback")) OpenMenuPopup(EPopup::FEEDBACKPOPUP);
}

void MainMenuScreen::OnClickLeaderboard() {
  if (MayOpen(Needs::Connection, "leaderboard")) OpenMenuPopup(EPopup::LEADERBOARD_POPUP);
}

// What another scene sent the player here for, once nothing else wants to be seen.
Routine MainMenuScreen::checkForScreensToOpen() {
  // Popups that are filed just after the menu appears get a moment to arrive before the first
  // look.
  co_await Seconds(0.2);
  // All three must hold at once: no popups still being added, none at the head of the queue, and
  // none on screen. A missing queue counts as empty.
  co_await Until([] {
    auto queue = PopupOrderManager::Instance();
    return !OfPlayer<PlayerSession>().addPopupsToList && !(queue && queue->Head()) &&
           !ScreenFlow::Instance()->IsPopActive();
  });
  OpenPlanned();
}

void MainMenuScreen::OpenPlanned() {
  // The plans are emptied before any is followed, so they work once. Only the first that is set is
  // followed: with openDailyGoals and openStore both set, the goals open and the store is dropped.
  auto plans = std::exchange(OfPlayer<MenuPlans>(), {});
  if (plans.openStarMilestones)
    OnClick_StarMilestone();
  else if (plans.openDailyGoals)
    OnClickDailygoal();
  else if (plans.openFreerewards)
    OnClick_FreeRewards();
  else if (plans.openSpinWheel)
    OnClickSpinWheel();
  else if (plans.lobby == EMenuUI::GOTOONLINE2P)
    OnClickOnline2P();
  else if (plans.lobby == EMenuUI::GOTOONLINE4P)
    OnClickOnline4P();
  else if (plans.lobby == EMenuUI::GOTOPWF)
    OnClickPrivate();
  else if (plans.openStore)
    MainMenuUI::Instance()->OpenStore(*plans.openStore);
}

// --- Badges ---

int64_t MainMenuScreen::Countdown::Left(int64_t told) {
  double now = Of<Stage>().Time();
  // The same number told again leaves the start alone; only a new one restarts the count. As last
  // begins at -1, a first value of 0 or more sets the start.
  if (std::exchange(last, told) != told) since = now;
  // Stage time is in seconds, told in milliseconds: 90000 told at 10 s gives 87500 at 12.5 s. Past
  // the end it stays at 0.
  return std::max<int64_t>(0, told - int64_t((now - since) * 1000));
}

void MainMenuScreen::ShowBadges() {
  // It brings a login reward as well.
  if (OfPlayer<LoginCalendar>().IsNewDay()) FTUEManager::Instance()->UpdateFtueLevel();
  auto& config = AppManager::Instance()->GameConfigRef();
  // These run every second, so each must cope with data that hasn't come yet and set its button
  // anew both ways, shown and hidden.
  ShowSpinWheel();
  ShowStarMilestone();
  ShowTreasure();
  ShowFreeRewards();

  btnDailyGoals->SetBadge(OfPlayer<Goals>().CompletedDailyGoals());

  Btn_ReferAndEarn->Object().SetShown(OfPlayer<Invitations>().showReferEarnButton);
  Btn_Leaderboard->Object().SetShown(config.start.showLeaderBoard);
  // The form goes away for good on this device once the flag is stored, even if the configuration
  // still offers it.
  bool wasSent = Of<Device>().Protected().GetBool("feedBackSubmitted");
  Btn_FeedbackForm->Object().SetShown(config.feedbackFormData.m_show && !wasSent);

  auto& bank = OfPlayer<PlayersCity>().bankData;
  // The city's bank is empty until the city has been fetched, and the shields stay hidden until
  // then. With 2 of 3 shields the label reads "2/3".
  PlayerShields->Object().SetShown(bank.has_value());
  if (bank) shieldCount->Set(std::to_string(bank->currentShield) + "/" + std::to_string(bank->maxShield));

  ShowPrizes(*prizes2P, 2);
  ShowPrizes(*prizes4P, 4);
}

void MainMenuScreen::ShowSpinWheel() {
  bool isOn = AppManager::Instance()->GameConfigRef().start.isSpinWheel;
  // Shown or hidden before the connection is looked at, so the wheel stays in place offline and
  // only loses its badge and countdown.
  btnSpinWheel->Object().SetShown(isOn && Profile().totalMatches >= kSpinsFromMatch);
  if (!InternetReachability::Instance()->IsGlobalConnect()) return ShowNothingToTake(*btnSpinWheel);
  int64_t left = SpinWheelManager::UntilFreeSpin();
  btnSpinWheel->SetBadge(left < 1);
  auto& store = Of<Device>().Protected();
  // A free spin that is ready clears the mark of a seen ad. It is read first so that the store
  // isn't written every second.
  if (left < 1 && store.GetBool(NameOf(EKey::ADS_SEEN))) store.Set(NameOf(EKey::ADS_SEEN), false);
  // Under a millisecond counts as ready and brings back the plain label; 125000 left is passed on
  // as 125 seconds.
  if (left < 1)
    btnSpinWheel->ResetLabel();
  else
    btnSpinWheel->SetLabel(TimerUtility::GetTimeWithoutIndiacator(left / 1000));
}

// The gift, or the time until the first of what comes next.
void MainMenuScreen::ShowFreeRewards() {
  auto& rewards = OfPlayer<RewardVideos>();
  if (!rewards.AreKnown() || !InternetReachability::Instance()->IsGlobalConnect())
    return ShowNothingToTake(*Btn_FreeRewards);
  // Both are in milliseconds, and a gift at 0 can be taken now.
  int64_t gift = rewards.UntilGift(), video = rewards.UntilVideo();
  Btn_FreeRewards->SetBadge(gift == 0);
  if (gift == 0 && rewards.IsVideoReady()) return Btn_FreeRewards->ResetLabel();
  // With the gift ready only the video is left to wait for. Otherwise the nearer one counts: gift
  // 600000 and video 90000 show 90 seconds, but a video at 0 is no wait, so the gift's 600 show.
  bool isVideoFirst = gift == 0 || (video > 0 && video <= gift);
  Btn_FreeRewards->SetLabel(TimerUtility::GetFormattedTime((isVideoFirst ? video : gift) / 1000));
}

void MainMenuScreen::ShowStarMilestone() {
  Btn_StarMilestone->Object().SetShown(Profile().stars > 1);
  if (!InternetReachability::Instance()->IsGlobalConnect()) return ShowNothingToTake(*Btn_StarMilestone);
  auto& milestones = OfPlayer<StarMilestones>();
  Btn_StarMilestone->SetBadge(milestones.Waiting());
  // Until the milestones have come the label stays as it is, since there is no next one to measure
  // the way to.
  if (!milestones.StarMilestone.data.empty()) Btn_StarMilestone->SetLabel(milestones.WayToNext());
}

void MainMenuScreen::ShowTreasure() {
  auto& offer = OfPlayer<TreasureOffer>();
  // The stored number doesn't shrink by itself between answers, so the countdown takes off the
  // time since it was first seen.
  int64_t left = treasure.Left(offer.treasureIAPData.data.EET);
  // The offer goes as soon as the time is up, without waiting for the server to end it.
  Btn_IAPEvent->Object().SetShown(offer.iapTreasureIsActive && left > 0);
  Btn_IAPEvent->SetLabel(TimerUtility::GetFormattedTimeForIapEvent(left / 1000));
}

// What the winner of that match gets.
void MainMenuScreen::ShowPrizes(SceneObject& prizes, int players) {
  auto lobby = CheapestLobby();
  prizes.SetShown(lobby != nullptr);
  if (!lobby) return;
  // Any number but 2 takes the rewards for four. Each list is ordered by place, and its first
  // entry is the winner's.
  auto& rewards = players == 2 ? lobby->rewards.twoPlayers : lobby->rewards.fourPlayers;
  prizes.FindBelow("bricks")->Get<::Text>()->Set(std::to_string(First(rewards.bricks)));
  prizes.FindBelow("energy")->Get<::Text>()->Set(std::to_string(First(rewards.energies)));
}
