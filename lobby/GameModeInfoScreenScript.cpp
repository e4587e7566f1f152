/*
 * Switches one screen between two pages of rules. Open leaves the wanted rules in ChosenRules, and
 * OnEnable picks them up once the screen appears; during a match the match's own rules count
 * instead.
 */
#include "lobby/GameModeInfoScreenScript.h"

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "engine/template/Templates.h"
#include "match/TheMatch.h"

COMPONENT(GameModeInfoScreenScript);

namespace {
struct ChosenRules {
  EModeType mode = EModeType::CLASSIC;
};
}  // namespace

void GameModeInfoScreenScript::Open(EModeType mode) {
  // Must be set before the screen is shown, since OnEnable reads it.
  Of<ChosenRules>().mode = mode;
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::GAMEMODEINFO);
}

void GameModeInfoScreenScript::OnCreate() {
  closeBtn->onClick += {this, [] { ScreenFlow::Instance()->ShowPrevScreen(); }};
  ClassicBtn->onClick += {this, [this] { Choose(EModeType::CLASSIC); }};
  QuickBtn->onClick += {this, [this] { Choose(EModeType::QUICK); }};
}

// Opens on the rules of the match, or on those that are chosen behind it.
void GameModeInfoScreenScript::OnEnable() {
  Show(IsIn(EScene::Ludo) ? TheMatch().playerTap.SubModeType : Of<ChosenRules>().mode);
}

void GameModeInfoScreenScript::Choose(EModeType mode) {
  // The visible page itself tells which rules are chosen. A tap on the same button ends here,
  // before the sound.
  if ((mode == EModeType::QUICK) == quickModeInfo->IsShown()) return;
  SoundManager::Instance()->PlaySfxForBtn();
  Show(mode);
}

void GameModeInfoScreenScript::Show(EModeType mode) {
  // Whatever isn't QUICK is shown as classic.
  bool isQuick = mode == EModeType::QUICK;
  classicModeInfo->SetShown(!isQuick);
  quickModeInfo->SetShown(isQuick);
  ClassicBtn->Object().FindBelow("chosen")->SetShown(!isQuick);
  QuickBtn->Object().FindBelow("chosen")->SetShown(isQuick);
}
