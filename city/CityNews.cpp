/*
 * Leads the player from a greeting through a row of pages and on to the city. Show is the one
 * place that changes the page, so arrows, texts and buttons stay in step with _PageIndex. The news
 * counts as read once ContinueToCityOnTap has run.
 */
#include "city/CityNews.h"

#include <algorithm>

#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TutorialProgress.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"

COMPONENT(MigrationMapChanges);
COMPONENT(MigrationMapPages);

void MigrationMapChanges::OnCreate() {
  tapToskipTextBtn->onClick += {this, [] {
                                  auto flow = ScreenFlow::Instance();
                                  flow->ShowPrevScreen();
                                  flow->ShowScreen(MapScreens::MigrationMapPages);
                                }};
}

void MigrationMapPages::OnCreate() {
  btnLeftArrow->onClick += {this, [this] { Show(_PageIndex - 1); }};
  btnRightArrow->onClick += {this, [this] { Show(_PageIndex + 1); }};
  btnTapToContinue->onClick += Handler(this, &MigrationMapPages::TapToContinueOnTap);
  btnContinueToCity->onClick += Handler(this, &MigrationMapPages::ContinueToCityOnTap);
}

void MigrationMapPages::Show(int page) {
  int last = int(listPages.size()) - 1;
  // The arrow handlers pass the neighbouring index unchecked, and it is limited here. clamp needs
  // at least one page, or its upper bound would be -1.
  _PageIndex = std::clamp(page, 0, last);
  for (int i = 0; i <= last; ++i) listPages[size_t(i)]->SetShown(i == _PageIndex);
  // Counted from 0 inside and from 1 for the player: index 0 of 4 pages is shown as 1 and 4.
  TextPage->SetTerm("news.page", {_PageIndex + 1, last + 1});
  btnLeftArrow->Object().SetShown(_PageIndex > 0);
  btnRightArrow->Object().SetShown(_PageIndex < last);
  textTapToContinue->SetShown(_PageIndex < last);
  btnContinueToCity->Object().SetShown(_PageIndex == last);
}

void MigrationMapPages::TapToContinueOnTap() {
  if (_PageIndex + 1 < int(listPages.size()))
    Show(_PageIndex + 1);
  else
    ContinueToCityOnTap();
}

void MigrationMapPages::ContinueToCityOnTap() {
  OfPlayer<TutorialProgress>().isNewFtueMig = false;
  // The field above covers the current run, this entry the later ones.
  Of<Device>().Protected().Set(MyGamePrefs::NewFTUEMig, "false");
  ScreenFlow::Instance()->ShowPrevScreen();
}
