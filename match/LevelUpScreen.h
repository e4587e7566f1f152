#pragma once

#include "app/BalanceCounter.h"
#include "app/ScreenLinker.h"
#include "engine/ui/Button.h"

struct levelUpReward;

// A match has brought a new level, and the level a reward. It opens by itself when the player comes home;
// whoever wants to show it before, over a result, opens it while it is waiting:
//
//   if (TheLastMatch().isLevelUp) ScreenFlow::Instance()->ShowPopup(EPopup::LEVEL_UP);
class LevelUpScreen : public Component {
 public:
  // What a result says of it. The same level counts once, however often it is told. The purse holds the
  // reward until it is collected; `isInBalance` where the last profile has it already.
  static void Take(int level, const levelUpReward& reward, bool isInBalance);
  TEMPLATE_FIELDS(txtlevel, reached, RewardIcon, RewardText, coins, gems, energies, btnCollect)

 private:
  void OnCreate() override;
  void OnDestroy() override;
  void onClollect();

  Ref<::Text> txtlevel, reached, RewardText;
  Ref<Image> RewardIcon;
  Ref<BalanceCounter> coins, gems, energies;  // where no header shows them
  Ref<Button> btnCollect;
};
