#include "match_ui/LudoScreenUI.h"

#include "app/AbbrevationUtility.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameUIHandler.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/input/Input.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/board/GratifyMessages.h"
#include "match/online/MatchRequests.h"

COMPONENT(LudoScreenUI);

void LudoScreenUI::OnCreate() {
  btnExit->onClick += Handler(this, &LudoScreenUI::OnClickExit);
  btnDisableAutoBot->onClick += Handler(this, &LudoScreenUI::OnClickDisableBot);
  bool quick = TheMatch().playerTap.SubModeType == EModeType::QUICK;
  modeName->SetTerm(quick ? "ui.quick" : "ui.classic");
  UpdatePollAmount();
  // In a friends' room the prize depends on how many have come.
  if (auto events = EventManager::Instance())
    events->RegisterEvent(EGameUI::UpdatePollAmount, Handler(this, &LudoScreenUI::UpdatePollAmount));
}

// The winner's bricks stand where a match on this device has its name.
void LudoScreenUI::UpdatePollAmount() {
  auto bricks = TheMatch().IsOnline() ? TheMatch().SelectedLobbyReward().bricks : std::vector<int>();
  bool isForPrize = !bricks.empty();
  GameAmountUI->SetShown(isForPrize);
  modeName->Object().SetShown(!isForPrize);
  if (isForPrize) gameRoomAmount->Set(AbbrevationUtility::AbbreviateNumber(bricks.front()));
}

void LudoScreenUI::OnClickExit() {
  ScreenFlow::Instance()->ShowScreen(EGameScreens::EXIT);
}

void LudoScreenUI::OnClickBack() {
  auto flow = ScreenFlow::Instance();
  std::string current = flow->CurrentActiveScreen();
  bool waits = current == "NoInternetUiScreen" || GratifyMessages::Instance()->IsShowing() ||
               GameUIHandler::Instance()->isLoadOn;
  if (waits) return;
  if (current.ends_with("ResultScreen")) return LudoController::Instance()->BackClicked();
  if (auto picker = BoardController::Instance()->picker; picker->IsOpen()) return picker->HideAccumulation();
  if (auto close = flow->CurrScreen()->Object().FindBelow("btnClose", Look::Shown))
    return close->Get<Button>()->Click();
  // From the board itself it leads to the question whether to leave.
  flow->ShowPrevScreen();
}

void LudoScreenUI::OnClickDisableBot() {
  MatchRequests::Instance()->AutoDisable();
}

void LudoScreenUI::OnFrame() {
  auto flow = ScreenFlow::Instance();
  // The screen that waits for other players has its own answer to the back key.
  bool isBackOurs = !flow->IsPopActive() && flow->CurrentActiveScreen() != "IngameOnlineSearchingScreen";
  if (isBackOurs && Of<Input>().TakeBack()) OnClickBack();
  auto ludo = LudoController::Instance();
  Board& board = BoardController::Instance()->board;
  bool isOurs = !board.player.empty() && ludo->IsRealPlayer(board.CurrTurn());
  bool rolls = isOurs && ludo->Machine().Is(LudoStateType::DiceInputState);
  bool moves = isOurs && ludo->Machine().Is(LudoStateType::TokenInputState);
  hintBar->SetShown(rolls || moves);
  // It can be switched off while others play: the own turn is being played already.
  autoPlay->SetShown(ludo->IsOnline() && !board.player.empty() &&
                     board.player[size_t(ludo->SelfId)].data.isBot && !ludo->IsSelf(board.CurrTurn()));
  if (!rolls && !moves) return;
  std::string term = rolls ? "ui.match.roll" : "ui.match.move";
  if (hint->Term() != term) hint->SetTerm(term);
}
