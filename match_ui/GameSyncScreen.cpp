#include "match_ui/GameSyncScreen.h"

#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"

COMPONENT(GameSyncScreen);

void GameSyncScreen::OnEnable() {
  constexpr double kStays = 2;
  CancelCalls(&GameSyncScreen::Close);
  CallLater(kStays, &GameSyncScreen::Close);
}

void GameSyncScreen::Close() {
  auto flow = ScreenFlow::Instance();
  if (flow && flow->CurrentActiveScreen() == "GameSyncScreen") flow->ShowPrevScreen();
}
