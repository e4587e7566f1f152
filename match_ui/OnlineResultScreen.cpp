/*
 * Runs the end of an online match: it opens the stage with the rows, hands out the prizes in timed
 * steps and offers the ways out. News comes in by events: RESULT refreshes rows and buttons,
 * RESULT_CHAT and the Rematch component let a row speak. While a rematch is being waited for, the
 * other buttons and the back key are blocked. Leaving for the menu passes through GoToMenu, where
 * isLeaving lets only the first call through; what the menu should do next must be written to
 * TheLastMatch() before that.
 */
#include "match_ui/OnlineResultScreen.h"

#include "ads/facade/AdsManager.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/FtueFSM.h"
#include "app/GenericEconomyHeaderController.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/LocalizationManager.h"
#include "app/NoInternetPopup.h"
#include "app/PreferenceKeys.h"
#include "app/RefuseBackKey.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "chests/ChestRequests.h"
#include "city/City.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/MatchChat.h"
#include "match/TheMatch.h"
#include "match/board/MatchRewards.h"
#include "match/online/MatchReports.h"
#include "match_ui/GameUI.h"
#include "match_ui/PlayerResultUi.h"
#include "match_ui/ResultChat.h"
#include "menu/LastMatch.h"
#include "net/InternetReachability.h"
#include "net/SocketController.h"

COMPONENT(OnlineResultScreen);

namespace {

constexpr double kPrizesFly = 1.2, kLevelUpComes = 2.2;

bool HasLanded() {
  return !ItemCollectAnimationManager::Instance()->itemAnimating();
}

}  // namespace

void OnlineResultScreen::OnCreate() {
  // Fetched first, because its two events are hooked up right below. Rematch only reports through
  // them and leaves the rows and the other buttons to this screen.
  rematch = Get<Rematch>();
  rematch->onWaiting += Handler(this, &OnlineResultScreen::SetOtherButtonsIntractable);
  rematch->onSaid += Handler(this, &OnlineResultScreen::ShowWish);
  Menu_Btn->onClick += Handler(this, &OnlineResultScreen::OnClickBack);
  btnNextGame->onClick += Handler(this, &OnlineResultScreen::NextGameHandlerNew);
  WatchGameBtn->onClick += Handler(this, &OnlineResultScreen::WatchGame);
  btnBuild->onClick += Handler(this, &OnlineResultScreen::OnBuildClicked);
  Share_Btn->onClick += Handler(this, &OnlineResultScreen::OnShare);
}

void OnlineResultScreen::OnEnable() {
  if (!LudoController::Instance()) return;  // looked at alone
  header->SetHUD(VisiblityType::NoStarAndNoSetting);
  header->ToggleBuyBtns(false);
  auto events = EventManager::Instance();
  events->RegisterEvent(EClientEvent::RESULT, Handler(this, &OnlineResultScreen::UpdateData));
  events->RegisterEvent(EClientEvent::RESULT_CHAT,
                        Handler(this, &OnlineResultScreen::ShowResultChatResponse));
  TheLastMatch().hasSeenResult = true;
  if (auto ads = AdsManager::Instance()) ads->Hidebanner(Placements_BannerAd::InGame);
  // The bank's panel needs all three: a match that isn't private, a bank in the city, and a
  // tutorial state in which the police is known already.
  Panel_Shield->SetShown(!TheMatch().Is(EGameType::PRIVATE) && City::HasBank() &&
                         KnowsPolice(FtueFSM::CurrentState()));
  MatchReports::NewcomersMatch(FTUE_PARAMETERS::ftue_first_game_complete);
  // The stage is opened before the rest, as HandOut later takes the places of the prizes from its
  // rows.
  stage->Open();
  ShowButtons();
  TellOfChest();
  HandOut();
}

void OnlineResultScreen::OnDisable() {
  auto events = EventManager::Instance();
  // The manager may be gone by now, and then there is nothing left to take the handlers off from.
  if (!events) return;
  events->UnRegisterEvent(EClientEvent::RESULT, Handler(this, &OnlineResultScreen::UpdateData));
  events->UnRegisterEvent(EClientEvent::RESULT_CHAT,
                          Handler(this, &OnlineResultScreen::ShowResultChatResponse));
}

// Somebody else has finished meanwhile.
void OnlineResultScreen::UpdateData() {
  stage->UpdateRows();
  ShowButtons();
}

// The new one is greeted at home.
void OnlineResultScreen::TellOfChest() {
  TheLastMatch().isDisplayedResultScreen = true;
  // Below zero means that no chest was won, so neither the effect at home is ordered nor the slots
  // fetched again.
  if (TheBoard().Own().chestType < 0) return;
  Of<Device>().Protected().Set(kShowChestAppearVfx, true);
  ChestRequests::Instance()->FetchSlotData();
}

// Runs on over several waits while the screen stays usable. The own row is therefore asked for
// again after them and checked each time, and CheckForLevelUp looks at the end whether the player
// is still here.
Routine OnlineResultScreen::HandOut() {
  co_await Seconds(kPrizesFly);
  auto rewards = MatchRewards::Instance();
  if (auto own = stage->OwnRow()) rewards->HandOutPrize(own->BricksPlace(), own->EnergiesPlace());
  // Kept for later: the sound for a new shield comes only after the next waits, and only if no
  // spare bricks were handed out, since TellOfFullBank then plays its own sound instead.
  bool hasShield = rewards->HandOutShield(stage->HeroPlace(), MiddleOf(*Panel_Shield));
  co_await Seconds(kLevelUpComes - kPrizesFly);
  co_await Until(HasLanded);
  if (rewards->HandOutSpareBricks(MiddleOf(*Panel_Shield)))
    TellOfFullBank();
  else if (hasShield)
    SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX2, EGameSfx::POLICE_HIRE);
  // Spare bricks may just have started to fly, so the wait from above is needed a second time.
  co_await Until(HasLanded);
  // Not before: it would lie over the counters.
  if (auto own = stage->OwnRow(); own && own->HasNoRoom())
    ToastManager::Instance()->ShowToast(LocalizationManager::Instance()->GetTerm("chests.full"));
  CheckForLevelUp();
}

void OnlineResultScreen::TellOfFullBank() {
  constexpr double kIsRead = 2;
  shieldDiscard_Hud->Show();
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX2, EGameSfx::ENERGY_DISCARD);
  // The note goes by itself after two seconds; nothing in HandOut waits for it.
  CallLater(kIsRead, &OnlineResultScreen::HideFullBank);
}

// If it can't open now it comes at home.
void OnlineResultScreen::CheckForLevelUp() {
  auto flow = ScreenFlow::Instance();
  // By now seconds have passed: the player may be on the way out, have another popup open or be on
  // another screen. In each of these cases isLevelUp is left as it is.
  bool isFree = !isLeaving && !flow->IsPopActive() && flow->IsOn(EGameScreens::ONLINE_RESULT);
  if (TheLastMatch().isLevelUp && isFree) flow->ShowPopup(EPopup::LEVEL_UP);
}

// --- What can be done ---

void OnlineResultScreen::ShowButtons() {
  bool isOver = TheBoard().position.IsOver();
  WatchGameBtn->Object().SetShown(!isOver);
  // No next game after a private match, even when it is over: there a rematch is the way to play
  // on.
  btnNextGame->Object().SetShown(isOver && !TheMatch().Is(EGameType::PRIVATE));
  // Called on opening and after each RESULT event. Rematch sorts out by itself whether its clock
  // has to start, so calling it repeatedly does no harm to a running one.
  rematch->OnStanding();
}

void OnlineResultScreen::SetOtherButtonsIntractable(bool isWaiting) {
  for (auto& button : {btnNextGame, WatchGameBtn, Menu_Btn, Share_Btn, btnBuild})
    button->SetUsable(!isWaiting);
  // The cheering stops with the first wait and isn't taken up again here when the waiting ends.
  if (isWaiting) stage->StopCheering();
}

void OnlineResultScreen::ShowWish(const std::string& who, const std::string& term) {
  // An empty term is passed on too: it takes the lasting bubble away. A sender without a row is
  // passed over.
  if (auto said = stage->RowOf(who)) said->Say(term);
}

void OnlineResultScreen::ShowResultChatResponse(InGameChatResponse chat) {
  auto said = stage->RowOf(chat.sender);
  if (!said) return;
  bool isEmoji =
      chat.type == EChatMsgType::TWO_P_RESULT_EMOJI || chat.type == EChatMsgType::FOUR_P_RESULT_EMOJI;
  // The index comes from another player's message, so it is checked before it becomes part of a
  // picture's name. Whatever isn't a valid emoji is looked up as text, and if that gives nothing,
  // the row stays silent.
  if (isEmoji && chat.index >= 0 && chat.index < kResultEmojis)
    said->SayForAWhile("", "emojis/" + std::to_string(chat.index));
  else if (std::string words = ResultText(chat.type, chat.index); !words.empty())
    said->SayForAWhile(words, "");
}

// --- The ways out ---

void OnlineResultScreen::OnClickBack() {
  // The back key undoes one thing at a time: an open chat is closed first, and only the next press
  // leaves.
  if (auto chat = Get<ResultChat>(); chat->IsOpen()) return chat->Close();
  // The button is unusable while waiting, but the device's key still gets here and has to be
  // refused.
  if (rematch->IsWaiting()) return RefuseBackKey();
  TheLastMatch().nextGameState = NextGameState::NONE;
  GoToMenu();
}

void OnlineResultScreen::NextGameHandlerNew() {
  // GoToMenu has such a check as well, but without this one a second tap would send the report
  // twice.
  if (isLeaving) return;
  auto& next = TheLastMatch().nextGameState;
  int players = TheMatch().playerTap.NoOfPlayers;
  if (players == 2) next = NextGameState::GOTOONLINE2P;
  if (players == 4) next = NextGameState::GOTOONLINE4P;
  MatchReports::Result(REULT_PARAMETERS::next_game_start_);
  GoToMenu();
}

void OnlineResultScreen::GoToMenu() {
  // The flag is set in the same step as it is read, so a second call ends here and the page is
  // shown and the table left only once.
  if (std::exchange(isLeaving, true)) return;
  GameUI::ShowPageBetween("post");
  // Others still play: the match itself is left.
  if (!TheBoard().position.IsOver()) return LudoController::Instance()->BackClicked();
  LeaveTable();
  LudoController::Instance()->GoToMainMenu();
}

// The others needn't wait for this player.
void OnlineResultScreen::LeaveTable() {
  // Sent without waiting for an answer. GoToMenu and OnBuildClicked call it before they change the
  // scene.
  SocketController::Emit(ESocketCallType::LeaveOnResult, TableIdOnly{TheMatch().roomTableId.tableId}, {});
}

void OnlineResultScreen::WatchGame() {
  if (TellIfOffline()) return;
  LudoController::Instance()->WatchGame();
}

void OnlineResultScreen::OnBuildClicked() {
  if (isLeaving) return;
  auto internet = InternetReachability::Instance();
  if (!internet->IsReachable()) return NoInternetPopup::Show(NoInternetPopup::NoBuilding);
  if (TellIfOffline()) return;
  auto map = MapAPIController::Instance();
  if (map->areAllBusinessesFinished())
    return ToastManager::Instance()->ShowToast(LocalizationManager::Instance()->GetTerm("942"));
  TheLastMatch().nextGameState = NextGameState::NONE;
  MatchReports::Result(REULT_PARAMETERS::build_business_click_);
  // Stops the clock and calls off a start that is being waited for. Otherwise OnNoStart could
  // still ask for a game sync while the city is loading.
  rematch->Close();
  LeaveTable();
  // Newcomers are shown around their city before they build by themselves.
  if (FtueFSM::CurrentState() <= eFTUEState::BuildFirstBuilding)
    MapDownloadController::Instance()->LoadMapScene(SceneTransitionType::Cloud);
  else
    MapDownloadController::Instance()->LoadBusinessScene();
}

void OnlineResultScreen::OnShare() {
  // Only a share that the stage confirms is reported.
  if (stage->Share()) MatchReports::Result(REULT_PARAMETERS::share_result_);
}
