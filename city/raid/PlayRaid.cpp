/*
 * Runs a raid from the wait before the shot to its result. The first controller shows the
 * opponent; firing sends one request, and its answer is written into the player's raid record,
 * booked and reported before the animation of a win or a loss plays. Then the popup opens, reads
 * the same record, lets the coins and a star fly, and returns to the map by itself, except in the
 * tutorial. fireButtonClicked guards this path: it is set before the request and cleared only when
 * no answer came.
 */
#include "city/raid/PlayRaid.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/Brag.h"
#include "app/FailedRequest.h"
#include "app/FtueFSM.h"
#include "app/GenericEconomyHeaderController.h"
#include "app/NoInternetPopup.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/RefuseBackKey.h"
#include "app/SceneTransition.h"
#include "app/ScreenFlow.h"
#include "app/Settings.h"
#include "app/SoundManager.h"
#include "city/City.h"
#include "city/MapDownloadController.h"
#include "city/raid/RaidPlayer.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/Raids.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "menu/Promotion.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

COMPONENT(PlayRaidScreenController);
COMPONENT(RaidResultPopUpController);

namespace {

constexpr float kAbove = 250;    // where the opponent waits
constexpr double kSlides = 0.4;  // seconds
constexpr double COIN_ANIMATION_DELAY = 0.3, RESULT_SCREEN_DISPLAY_TIME = 2, kTimeToShare = 6;

RaidData& Current() {
  // A reference into the player's own record: what the raid screen writes through it, the popup
  // reads later.
  return OfPlayer<Raids>().userRaidData.data;
}
bool IsRevenge() {
  // Any value other than 1 counts as a revenge, 0 included.
  return Current().isRandom != 1;
}

void GoToBrassmoorMap() {
  MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::Cloud);
}

void Report(const RaidLauchData& result) {
  using enum GameEconomyKeyEvents;
  const char* kind = IsRevenge() ? "revenge" : "raid";
  // With 4 raids on record this one is reported as number 5, while a revenge takes its count from
  // the answer as it is.
  int count = IsRevenge() ? result.revengeCount : ThePlayer().analytics.raid_done + 1;
  FirebaseAnalyticEvents::LogEvent(
      ANALYTIC_EVENTS::pirate_metagame,
      fmt::format("{}_done_{}_{}_{}", kind, City::GetBankLevel(), result.raidType, count), result.raidCoins);
  OfPlayer<Promotion>().SendOnTapFollowUpEvent(std::string(kind) + "_done");
  FirebaseAnalyticEvents::GameEconomyTrackingEvent(ANALYTIC_EVENTS::energy_spend,
                                                   IsRevenge() ? revenge : raid, 1);
  FirebaseAnalyticEvents::GameEconomyTrackingEvent(
      ANALYTIC_EVENTS::coins_earned, IsRevenge() ? revenge_collect : raid_collect, result.raidCoins);
}

}  // namespace

void PlayRaidScreenController::OnInstance() {
  fireButton->Get<Button>()->onClick += {this, &PlayRaidScreenController::OnClickFireButton};
  Btn_Revenge->onClick += {this, &PlayRaidScreenController::BtnAct_RevengeList};
  // Its events name what their moment sounds like.
  animator->onEvent += {this, [this](std::string sound, float) {
                          // An event named "splash" would play the clip "splash-0". The setting is
                          // read at each event, so switching effects off works at once.
                          if (Of<Settings>().sfxOn) audioSource.PlayOneShot(Of<Mixer>().Clip(sound + "-0"));
                        }};
}

void PlayRaidScreenController::OnStart() {
  // Kept from the start, so later steps go by this value even if the tutorial has moved on to
  // another state.
  isTutorial = FtueFSM::IsCurrentState(eFTUEState::RaidFTUEState);
  auto& opponent = OfPlayer<Raids>().raidOpponentData.data;
  if (!opponent) return;  // a designer looks at it alone
  ShowOpponentProfileData(opponent->name, opponent->pImg, opponent->equippedItem.frameId,
                          opponent->bankBalance);
  Run(PlayWaitingSounds());
  RaidRequests::Instance()->GetRevengeList(Handler(this, &PlayRaidScreenController::ShowRevengeCount));
}

void PlayRaidScreenController::OnDestroy() {
  auto sounds = SoundManager::Instance();
  // The sound manager may already be gone when this screen is destroyed.
  if (!sounds) return;
  // Both loops are ended here, for a player may leave without having fired, and the ship's loop
  // also goes on through a shot.
  sounds->StopSfxLoop(EAudioSource::AUDIO_SOURCE_SFX, EGameSfx::SHIP_STATIONARY_IDLE_STATE);
  sounds->StopSfxLoop(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::PIGGY_SCARED_BEFORE_FIRE);
}

void PlayRaidScreenController::OnFrame() {
  auto flow = ScreenFlow::Instance();
  // TakeBack comes last, so the key isn't taken while a popup is open.
  if (!flow || flow->IsPopActive() || !Of<Input>().TakeBack()) return;
  if (flow->IsOn(ScreenName::RevengeList)) return flow->CloseCurrentscreen();
  RefuseBackKey();
}

// They begin when the picture of the journey has gone.
Routine PlayRaidScreenController::PlayWaitingSounds() {
  co_await Until([] { return !SceneTransition::Instance()->raidWallpaper->IsActive(); });
  // The wait may last longer than the player's patience: once the shot is fired, the scared piggy
  // must not begin.
  if (!Of<Settings>().sfxOn || fireButtonClicked) co_return;
  auto sounds = SoundManager::Instance();
  sounds->PlaySfxLoop(EAudioSource::AUDIO_SOURCE_SFX, EGameSfx::SHIP_STATIONARY_IDLE_STATE);
  sounds->PlaySfxLoop(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::PIGGY_SCARED_BEFORE_FIRE);
}

// --- Whom the shot goes to ---

void PlayRaidScreenController::ShowOpponentProfileData(const std::string& name, const std::string& pImg,
                                                       int frameId, int balance) {
  opponentPlayerPanel->Show(name, pImg, frameId);
  opponentPlayerCoin->Set(NumberText(balance));
  SceneObject& panel = opponentPlayerPanel->Object();
  // From() turns the move round: the panel starts 250 above its place and ends where it stands
  // now.
  MoveTo(panel, panel.Position() + Vec2{0, kAbove}, kSlides).From();
}

void PlayRaidScreenController::UpdateOpponentProfileData(const RaidRevengeData& revenge) {
  auto& who = revenge.userProfile;
  ShowOpponentProfileData(who.name, who.pImg, who.equippedItem.frameId, revenge.bankBalance);
  // Changing the panel alone would not turn the shot. The fire button takes the target's id from
  // this record, and isRandom decides whether a raid or a revenge is sent.
  auto& target = Current().raidUserProfile;
  target._id = revenge._id;
  target.name = who.name;
  target.balance = revenge.bankBalance;
  Current().isRandom = revenge.isRandom;
}

// How many have raided the player and got away with it.
void PlayRaidScreenController::ShowRevengeCount() {
  auto isOwed = [](auto& entry) { return entry.isRandom != 1; };
  auto count = std::ranges::count_if(OfPlayer<Raids>().revenges.data, isOwed);
  // The parent is hidden, not just the number, so that nothing of the badge is left at zero.
  revengeCount->Object().Parent()->SetShown(count > 0);
  revengeCount->Set(std::to_string(count));
}

bool PlayRaidScreenController::IsConnected(EConEnums placement, HandlerOf<> again) {
  auto connection = InternetReachability::Instance();
  if (connection->IsOnline()) return true;
  // Three cases: online goes on; a network without a working connection gets the popup for that,
  // and the repeat is dropped; with no network the other popup receives the handler for another
  // try.
  if (connection->IsReachable())
    ScreenFlow::Instance()->ShowPopup(EPopup::SOCKET_DISCONNECTED);
  else
    NoInternetPopup::Show(placement, std::move(again));
  return false;
}

void PlayRaidScreenController::BtnAct_RevengeList() {
  if (!IsConnected(EConEnums::OnClickRevengeList,
                   Handler(this, &PlayRaidScreenController::BtnAct_RevengeList)))
    return;
  // Unusable until either answer comes, so that a second tap can't ask for the list again
  // meanwhile.
  Btn_Revenge->SetUsable(false);
  auto found = [this] {
    // The player may have fired while the list was on its way. Then the button stays unusable and
    // the list doesn't open over the shot.
    Btn_Revenge->SetUsable(!fireButtonClicked);
    ShowRevengeCount();
    if (!fireButtonClicked) ScreenFlow::Instance()->ShowScreen(ScreenName::RevengeList);
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::pirate_metagame,
                                     RAIDREVENGE_PARAMETERS::revengelist_buttonclick);
  };
  auto failed = [this](const CRestErrorResponse& reply) {
    Btn_Revenge->SetUsable(!fireButtonClicked);
    TellWhy(reply);
  };
  RaidRequests::Instance()->GetRevengeList({this, found}, {this, failed});
}

// --- The shot ---

void PlayRaidScreenController::OnClickFireButton() {
  auto again = Handler(this, &PlayRaidScreenController::OnClickFireButton);
  // After a lost answer a popup about the connection is opened under its own placement, apart from
  // a first try.
  auto placement = isAnswerLost ? EConEnums::OnLostRaidFire : EConEnums::OnClickRaidFire;
  if (fireButtonClicked || !IsConnected(placement, again)) return;
  // Set before the call: from here on another tap, a late revenge list and the waiting sounds all
  // find the shot already fired.
  fireButtonClicked = true;
  fireButton->SetWaiting(true);
  Btn_Revenge->SetUsable(false);
  // Ends the scared piggy's loop, which runs on this source.
  SoundManager::Instance()->stopSfxPlaying(EAudioSource::AUDIO_SOURCE_SFX1, true);
  RestAPI::Success fired(this, &PlayRaidScreenController::OnResponseRaidLaunchSucess);
  RestAPI::Failure failed(this, &PlayRaidScreenController::OnResponseRaidLaunchFail);
  const std::string& target = Current().raidUserProfile._id;
  if (IsRevenge())
    RestAPI::Call(NetworkConstant::raidrevenge, "PUT", RaidRevenge{target}, fired, failed);
  else
    RestAPI::Call(NetworkConstant::raidlaunch, "PUT", RaidLaunch{target}, fired, failed);
}

void PlayRaidScreenController::OnResponseRaidLaunchSucess(const CRestResponse& reply) {
  auto result = reply.As<RaidLauchData>();
  RaidData& raid = Current();
  // The outcome goes into the shared record first, because the popup gets no arguments and reads
  // it from there.
  raid.isRaidWin = result.isRaidWin;
  raid.raidType = result.raidType;
  raid.raidCoins = result.raidCoins;
  // The tutorial's raid costs no energy.
  if (!isTutorial) Of<Purse>().Book({.energies = -1}, "raid");
  // Booked under the same key that the popup's coin flight names, so the two have to match.
  Of<Purse>().BookAndHold(RaidRequests::kLoot, {.coins = raid.raidCoins});
  Report(result);
  Run(PlayRaid(raid.isRaidWin ? "raidSuccess" : "raidFailed"));
}

void PlayRaidScreenController::OnResponseRaidLaunchFail(const CRestErrorResponse& reply) {
  if (reply.Status != 0) GoToBrassmoorMap();
  // Else perhaps only the answer was lost: it comes once more when the player fires again.
  isAnswerLost = reply.Status == 0;
  // Status 0 means that no answer came: the flag falls and the player can fire again. With any
  // other status, say 500, the flag and the waiting button stay as they are while the map loads.
  fireButtonClicked = !isAnswerLost;
  fireButton->SetWaiting(fireButtonClicked);
  auto again = Handler(this, &PlayRaidScreenController::OnClickFireButton);
  // After a lost answer IsConnected opens its own popup if the connection is down, so the general
  // message is kept for a refusal or for a loss while online.
  if (fireButtonClicked || IsConnected(EConEnums::OnLostRaidFire, again)) SayWentWrong(reply);
}

Routine PlayRaidScreenController::PlayRaid(std::string animation) {
  animator->Play(animation);
  // At 1 the animation has run through once; the popup would cover it if it came sooner.
  co_await Until([this] { return animator->NormalizedTime() >= 1; });
  SceneObject& panel = opponentPlayerPanel->Object();
  MoveTo(panel, panel.Position() + Vec2{0, kAbove}, kSlides);
  ScreenFlow::Instance()->ShowScreen(ScreenName::RaidResultPopUp);
}

// --- What it has brought ---

void RaidResultPopUpController::OnCreate() {
  constexpr char kRaid = '3';
  // The label is read at the tap, because OnEnable fills it in.
  BtnShare->onClick += {this, [this] { Brag("raid.shared", raidedCoinsLabel->Shown(), kRaid); }};
  for (auto& button : {touch, btnMap}) button->onClick += Handler(this, &RaidResultPopUpController::GoOn);
}

void RaidResultPopUpController::OnEnable() {
  const RaidData& raid = Current();
  resultTitle->SetTerm(raid.isRaidWin ? "raid.won" : "raid.lost");
  pig->SetArt(raid.isRaidWin ? "bank/pig-dizzy" : "bank/pig-laughing");
  confetti->SetShown(raid.isRaidWin);
  auto raidScreen = PlayRaidScreenController::Instance();
  // The popup may be open without the raid screen, which then counts as no tutorial. Only a win
  // outside the tutorial can be shared.
  bool isTutorial = raidScreen && raidScreen->IsTutorial(), canShare = raid.isRaidWin && !isTutorial;
  BtnShare->Object().SetShown(canShare);
  // In the tutorial a tap on the screen can't skip the result; btnMap is shown at the end instead.
  touch->Object().SetShown(!isTutorial);
  raidedCoinsLabel->Set(NumberText(std::max(0, raid.raidCoins)));
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::COIN_ANIM_COMMINGIN);
  // With something to share the result stays 6 seconds, otherwise 2.
  Run(ShowResult(raid.raidCoins, canShare ? kTimeToShare : RESULT_SCREEN_DISPLAY_TIME, isTutorial));
}

void RaidResultPopUpController::OnStart() {
  GenericEconomyHeaderController::Instance()->ShowBalancesOnly();
}

void RaidResultPopUpController::GoOn() {
  // Stops ShowResult first, which would otherwise load the map a second time when its wait is
  // over.
  StopRoutines();
  GoToBrassmoorMap();
}

Routine RaidResultPopUpController::ShowResult(int coins, double lasts, bool isTutorial) {
  RaidRequests::Instance()->HaveRead({});
  co_await Seconds(COIN_ANIMATION_DELAY);
  auto flights = ItemCollectAnimationManager::Instance();
  flights->ItemCollectionAnimation(RaidRequests::kLoot, {.coins = coins}, raidedCoinsIcon->WorldPosition());
  flights->ItemCollectionAnimation(
      {.type = EItemCollectAnimation::Stars, .amount = 1, .origin = raidedStarIcon->WorldPosition()});
  // The delay already waited is taken off, so the whole lasts as long as asked: 2 - 0.3 leaves 1.7
  // seconds, and 6 - 0.3 leaves 5.7.
  co_await Seconds(lasts - COIN_ANIMATION_DELAY);
  // After the first one the captain has something to say.
  if (!isTutorial) co_return GoToBrassmoorMap();
  btnMap->Object().Show();
}
