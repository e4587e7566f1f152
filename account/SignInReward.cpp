#include "account/SignInReward.h"

#include "app/GameConfig.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

const SignInReward& SignInReward::Of(int type) {
  static constexpr SignInReward kRewards[] = {{"icons/coin", "accounts.get-coins"},
                                              {"icons/brick", "accounts.get-bricks"},
                                              {"icons/gem", "accounts.get-gems"},
                                              {"icons/energy", "accounts.get-energy"}};
  constexpr int kGems = 2;
  return kRewards[type >= 0 && type < 4 ? type : kGems];
}

void SignInReward::Show(Text& words, Image& icon, const char* term) {
  auto& start = TheConfig().start;
  const SignInReward& reward = Of(start.fbrewardtype);
  words.SetTerm(term ? term : reward.offer, {start.fbreward});
  icon.SetArt(reward.art);
}
