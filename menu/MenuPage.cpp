/*
 * Hands a back press to OnBack while this page is, or lies within, the current screen and no popup
 * is active.
 */
#include "menu/MenuPage.h"

#include "app/ScreenFlow.h"

void MenuPage::OnFrame() {
  auto flow = ScreenFlow::Instance();
  if (!flow || flow->IsPopActive() || !flow->CurrScreen()) return;
  auto& screen = flow->CurrScreen()->Object();
  bool isShown = &screen == &Object() || Object().IsBelow(screen);
  // The test for being shown comes first, so a hidden page doesn't use up the press.
  if (isShown && Of<Input>().TakeBack()) OnBack();
}

void MenuPage::OnBack() {
  ScreenFlow::Instance()->ShowPrevScreen();
}
