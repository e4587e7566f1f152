#include "match_ui/GamePlayExitPopUp.h"

#include "ads/facade/AdsManager.h"
#include "ads/mediation/AdController.h"
#include "app/FtueFSM.h"
#include "app/GameConfig.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "match/LastMatch.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/online/MatchReports.h"
#include "match_ui/GameUI.h"
#include "net/InternetReachability.h"

COMPONENT(GamePlayExitPopUp);

namespace {

constexpr Vec2 kSizeWithAd{960, 1210};
constexpr double kPanelSprings = 0.25;

}  // namespace

void GamePlayExitPopUp::OnCreate() {
  size = panel->Size();
  btnStay->onClick += Handler(this, &GamePlayExitPopUp::OnClickNo);
  btnLeave->onClick += Handler(this, &GamePlayExitPopUp::OnClickYes);
}

void GamePlayExitPopUp::OnEnable() {
  SetUIText();
  MakeRoomForAd();
}

// Where the match has ended there is nothing to leave, and its result comes. A popup that opens over the
// question would lie under the ad.
void GamePlayExitPopUp::OnFrame() {
  auto flow = ScreenFlow::Instance();
  auto ludo = LudoController::Instance();
  if (ludo && ludo->IsOver() && flow->IsOn(EGameScreens::EXIT)) return OnClickNo();
  bool wasCovered = std::exchange(isCovered, flow && flow->IsPopActive());
  if (isCovered && !wasCovered) AdsManager::Instance()->Hidebanner(Placements_BannerAd::QuitGame);
  if (wasCovered && !isCovered) MakeRoomForAd();
}

void GamePlayExitPopUp::SetUIText() {
  auto ludo = LudoController::Instance();
  if (!ludo) {
    title->SetTerm("458");
    question->SetTerm("456");
    return;
  }
  bool isKept = TheMatch().Is(EGameType::PASSNPLAY);
  title->SetTerm(ludo->isPlayerWatching ? "454" : "453");
  question->SetTerm(ludo->isPlayerWatching  ? "455"
                    : isKept                ? "ui.match.leave-keeps"
                    : TheMatch().ISFtueMode ? "practice.leave"
                                            : "457");
}

void GamePlayExitPopUp::MakeRoomForAd() {
  auto ads = AdsManager::Instance();
  ads->Hidebanner(Placements_BannerAd::InGame);
  bool hasAd = TheConfig().ad.rect.exitrectangle && !TheMatch().ISFtueMode && ads->Is_OnAds() &&
               AdController::Instance()->IsAdAvailable(AdType::RECTANGLE);
  panel->SetSize(hasAd ? kSizeWithAd : size);
  if (hasAd) ShowAd();
}

// The phone lays it over the game, so it comes when the panel stands.
Routine GamePlayExitPopUp::ShowAd() {
  co_await Seconds(kPanelSprings);
  if (isCovered) co_return;
  AdsManager::Instance()->ShowBannerRect(Placements_BannerAd::QuitGame);
  if (LudoController::Instance()) MatchReports::Ad(ANALYTIC_EVENTS::banner_ads, "ingame_exitscreen");
}

void GamePlayExitPopUp::OnDisable() {
  if (auto ads = AdsManager::Instance()) ads->Hidebanner(Placements_BannerAd::QuitGame);
  GameUI::CheckForAds();
}

void GamePlayExitPopUp::OnClickNo() {
  ScreenFlow::Instance()->ShowPrevScreen();
}

void GamePlayExitPopUp::OnClickYes() {
  auto ludo = LudoController::Instance();
  if (!ludo) return Of<Device>().Quit();
  EGameType type = TheMatch().playerTap.MainGameType;
  if (type == EGameType::PASSNPLAY) {  // it can be kept
    OnClickNo();
    MatchReports::PassAndPlayExit();
    return ScreenFlow::Instance()->ShowScreen(EGameScreens::SAVE_GAME);
  }
  ludo->GiveUp();
  bool isLive = type == EGameType::ONLINE && InternetReachability::Instance()->IsOnline();
  if (isLive) MatchReports::NewcomersMatch(FTUE_PARAMETERS::ftue_first_game_exit);
  ludo->backFrom_exitScreen = true;
  ludo->BackClicked();
  if (!isLive || FtueFSM::CurrentState() < eFTUEState::RaidFTUEState) return;
  GameUI::ShowPageBetween("exitgame");
  TheLastMatch().firstGameInSession = true;
}
