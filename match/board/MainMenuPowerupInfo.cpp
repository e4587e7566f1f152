/*
 * Switches between two pages of power-up help, with both header buttons and the opening of the
 * screen going through OnClickHeaderTab().
 */
#include "match/board/MainMenuPowerupInfo.h"

#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "match/TheMatch.h"

COMPONENT(MainMenuPowerupInfo);

void MainMenuPowerupInfo::OnCreate() {
  btnBack->onClick += Handler(this, &MainMenuPowerupInfo::OnClickBack);
  btnVIPMode->onClick += HandlerOf<>(this, [this] { OnClickHeaderTab(Modeselected::VIPPowerupInfo); });
  btnVsComputerMode->onClick +=
      HandlerOf<>(this, [this] { OnClickHeaderTab(Modeselected::vsComputerPowerupInfo); });
}

// The page is chosen anew whenever this is enabled, so a tab picked earlier isn't kept.
void MainMenuPowerupInfo::OnEnable() {
  OnClickHeaderTab(TheMatch().IsOnline() ? Modeselected::VIPPowerupInfo
                                         : Modeselected::vsComputerPowerupInfo);
}

// One flag sets both pages and both tints, so exactly one page shows and the other page's button
// is greyed.
void MainMenuPowerupInfo::OnClickHeaderTab(Modeselected mode) {
  constexpr Color kIdle{150 / 255.f, 150 / 255.f, 150 / 255.f, 1};
  bool isComputer = mode == Modeselected::vsComputerPowerupInfo;
  objVsComputerPowerupInfo->SetShown(isComputer);
  objVIPModePowerupInfo->SetShown(!isComputer);
  btnVsComputerMode->Get<Image>()->SetTint(isComputer ? Color() : kIdle);
  btnVIPMode->Get<Image>()->SetTint(isComputer ? kIdle : Color());
}

void MainMenuPowerupInfo::OnClickBack() {
  ScreenFlow::Instance()->ShowPrevScreen();
}
