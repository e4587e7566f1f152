/*
 * Answers the friend and referral routes the same way for every caller: the three lists are empty
 * arrays, while milestones and claims throw a Refusal. No state is read or changed.
 */
#include "server/GameServer.h"

// Friends and invited players.

namespace {

Json Nobody(Call&) {
  return Json::MakeArray();
}

Json NoProgramme(Call&) {
  throw Refusal("there are no rewards for invitations yet");
}

}  // namespace

Feature SocialFeature(GameServer&) {
  return {{
              {"GET", NetworkConstant::gameFriendList, Nobody},
              {"GET", NetworkConstant::friendRequest, Nobody},
              {"GET", NetworkConstant::referrals_list, Nobody},
              {"GET", NetworkConstant::referral_milestones, NoProgramme},
              {"POST", NetworkConstant::claim_referral_reward, NoProgramme},
          },
          {},
          {}};
}
