#include "match_ui/GameSyncScreen.h"

#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"

COMPONENT(GameSyncScreen);

void GameSyncScreen::OnEnable() {
  if (ScreenFlow::Instance()) Close();
}

Routine GameSyncScreen::Close() {
  constexpr double kStays = 2;
  co_await Seconds(kStays);
  // Another screen may lie over this one by now.
  co_await Until([] { return ScreenFlow::Instance()->IsOn(EGameScreens::GAMESYNC_SCREEN); });
  ScreenFlow::Instance()->ShowPrevScreen();
}
