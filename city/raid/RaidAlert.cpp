#include "city/raid/RaidAlert.h"

#include "app/FtueFSM.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "city/PlayersCity.h"
#include "city/raid/RaidRequests.h"
#include "city/raid/Raids.h"
#include "city/raid/ShieldManagement.h"
#include "city/raid/ShieldPopup.h"
#include "engine/template/Templates.h"

COMPONENT(RaidAlert);

bool RaidAlert::IsDue() {
  auto& bank = OfPlayer<PlayersCity>().bankData;
  auto& raids = OfPlayer<Raids>().RaidData.data.userRaidLogs;
  bool isRobbed = !raids.empty() && raids.front().isRaidWin && RaidRequests::Instance()->AreNews();
  // Newcomers are told by the lion, who shows them the repair as soon as the profile knows of the damage.
  bool isNewcomer = FtueFSM::CurrentState() <= eFTUEState::BankRepairState;
  return isRobbed && !isNewcomer && bank && bank->currentShield == 0;
}

void RaidAlert::OnCreate() {
  alertOneAccept->onClick += {this, [this] { ShowStep(true); }};
  AlertTwoAccept->onClick += Handler(this, &RaidAlert::LeadToPolice);
}

void RaidAlert::OnEnable() {
  ShowStep(false);
  auto& raids = OfPlayer<Raids>().RaidData.data.userRaidLogs;
  if (raids.empty()) return;
  auto& who = raids.front().userProfile;
  raider->Show(who.name, who.pImg, who.equippedItem.frameId);
  raidCoins->Set(NumberText(-raids.front().raidCoins));
  RaidRequests::Instance()->HaveReadAll();
}

void RaidAlert::ShowStep(bool isSecond) {
  alertOne->SetShown(!isSecond);
  alertTwo->SetShown(isSecond);
}

// Whoever can't go there now has been told why, and may try again.
void RaidAlert::LeadToPolice() {
  auto flow = ScreenFlow::Instance();
  ShieldManagement::OpenPolicePopup();
  auto police = flow->Find(EPopup::POLICEHIRE_POPUP);
  if (!police) return;
  police->Get<ShieldPopup>()->PointAtHiring();
  flow->ShowPrevScreen();
}
