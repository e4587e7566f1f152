#include "match_ui/LudoScreenUI.h"

#include "app/AbbrevationUtility.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameUIHandler.h"
#include "app/ItemArt.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "engine/input/Input.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/board/GratifyMessages.h"
#include "match/board/PowerUpHolder.h"
#include "match/setup/LocalLook.h"
#include "match_ui/OnlineResultScreen.h"
#include "store/InGameStorePopup.h"

COMPONENT(LudoScreenUI);

// Out of sight, but at work: what is in it is asked for already while the board loads.
static void Show(Fader& part, bool on) {
  part.SetOpacity(on);
  part.touchable = on;
}

void LudoScreenUI::OnCreate() {
  auto opens = [this](Ref<Button>& button, EGameScreens screen) {
    button->onClick += {this, [screen] { ScreenFlow::Instance()->ShowScreen(screen); }};
  };
  opens(btnExit, EGameScreens::EXIT);
  opens(btnSetting, EGameScreens::GAMEPLAYSETTING);
  opens(btnInfo, EGameScreens::INFO);
  btnGems->onClick += Handler(this, &LudoScreenUI::OnGemsClicked);
  bool quick = TheMatch().playerTap.SubModeType == EModeType::QUICK;
  modeName->SetTerm(TheMatch().ISFtueMode ? "practice.title" : quick ? "ui.quick" : "ui.classic");
  ShowUIPanel();
  SetInventoryTheme();
  if (LudoController::Instance()) ShowBars();
  UpdatePollAmount();
  auto events = EventManager::Instance();
  if (!events) return;
  // In a friends' room the prize depends on how many have come.
  events->RegisterEvent(EGameUI::UpdatePollAmount, Handler(this, &LudoScreenUI::UpdatePollAmount));
}

void LudoScreenUI::OnGemsClicked() {
  if (!TellIfOffline()) InGameStorePopup::Show(GACHA::CurrencyType::GEMS);
}

// Against the computer only gems are spent, and between people at one device nothing.
void LudoScreenUI::ShowUIPanel() {
  ResourceUI->SetShown(!TheMatch().Is(EGameType::PASSNPLAY));
  for (auto& counter : {coinUI, brickUI}) counter->SetShown(TheMatch().IsOnline());
}

void LudoScreenUI::SetInventoryTheme() {
  int theme = LookOfMatch().themeId;
  for (std::string part : {"night", "motif"})
    imgBg->FindBelow(part)->Get<Image>()->SetArt(ThemeArt("back/" + part, theme));
}

// The winner's bricks stand where a match on this device has its name.
void LudoScreenUI::UpdatePollAmount() {
  auto bricks = TheMatch().IsOnline() ? TheMatch().SelectedLobbyReward().bricks : std::vector<int>();
  bool isForPrize = !bricks.empty();
  GameAmountUI->SetShown(isForPrize);
  modeName->Object().SetShown(!isForPrize);
  if (isForPrize) gameRoomAmount->Set(AbbrevationUtility::AbbreviateNumber(bricks.front()));
}

void LudoScreenUI::OnClickBack() {
  auto flow = ScreenFlow::Instance();
  auto stage = flow->CurrScreen()->Object().GetBelow<ResultStage>();
  bool waits = flow->IsOn(EGameScreens::NO_INTERNET_UI) || GratifyMessages::Instance()->IsShowing() ||
               GameUIHandler::Instance()->isLoadOn || (stage && stage->IsOpening());
  if (waits) return;
  if (auto result = flow->CurrScreen()->Object().GetBelow<OnlineResultScreen>()) return result->OnClickBack();
  if (LudoController::Instance()->IsAtResult()) return LudoController::Instance()->BackClicked();
  if (auto picker = BoardController::Instance()->picker; picker->IsOpen()) return picker->HideAccumulation();
  if (auto close = flow->CurrScreen()->Object().FindBelow("btnClose", Look::Shown))
    return close->Get<Button>()->Click();
  if (flow->IsOn(EGameScreens::GAME) && PowerUpHolder::Instance()->CloseOptions()) return;
  // From the board itself it leads to the question whether to leave.
  flow->ShowPrevScreen();
}

void LudoScreenUI::OnFrame() {
  auto flow = ScreenFlow::Instance();
  // The screen that waits for other players has its own answer to the back key.
  bool isBackOurs = !flow->IsPopActive() && !flow->IsOn(EGameScreens::ONLINE_SEARCHING);
  if (isBackOurs && Of<Input>().TakeBack()) OnClickBack();
  ShowBars();
  ShowHint();
}

// Friends who wait for each other have a bar of their own at the top.
void LudoScreenUI::ShowBars() {
  auto ludo = LudoController::Instance();
  bool isBeforeStart =
      !ludo->Machine().CurrentState() || ludo->Machine().Is(LudoStateType::LoadState) || ludo->IsWaiting();
  bool isWaitingRoom = TheMatch().Is(EGameType::PRIVATE) && isBeforeStart;
  Show(*topBar, !isWaitingRoom);
  Show(*rollPlace, !isBeforeStart);
}

void LudoScreenUI::ShowHint() {
  auto ludo = LudoController::Instance();
  Board& board = TheBoard();
  bool isOurs = !board.player.empty() && ludo->IsRealPlayer(board.CurrTurn());
  bool rolls = isOurs && ludo->Machine().Is(LudoStateType::DiceInputState);
  bool moves = isOurs && ludo->Machine().Is(LudoStateType::TokenInputState);
  bool isStuck =
      isOurs && ludo->Machine().Is(LudoStateType::TokenValidMoveState) && !board.position.held.IsEmpty();
  hintBar->SetShown((rolls || moves || isStuck) && !TheMatch().ISFtueMode);
  if (!hintBar->IsShown()) return;
  std::string term = rolls ? "ui.match.roll" : moves ? "ui.match.move" : "ui.match.stuck";
  if (hint->Term() != term) hint->SetTerm(term);
}
