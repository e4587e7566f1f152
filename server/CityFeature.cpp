#include "city/RaidRecords.h"
#include "server/GameServer.h"

// The city, its bank and the raids.

namespace {

Json NoRaids(Call&) {
  return ToTree(UserRaidLogData());
}

Json NoMilestones(Call&) {
  return Json::MakeArray();
}

Json NothingBuilt(Call&) {
  throw Refusal("the city has no bank yet");
}

Json Nothing(Call&) {
  return {};
}

Json SeeRaids(Call& call) {
  call.player.profile.raidPopup = false;
  call.server.players.Save(call.player);
  return {};
}

}  // namespace

Feature CityFeature(GameServer&) {
  return {{
              {"GET", NetworkConstant::metaRaidLog, NoRaids},
              {"GET", NetworkConstant::raidrevengelist, NoRaids},
              {"GET", NetworkConstant::metaLastRaidSummary, Nothing},
              {"POST", NetworkConstant::metaReadRaidSummary, Nothing},
              {"GET", NetworkConstant::metaRaidLogPopUp, SeeRaids},
              {"GET", NetworkConstant::raidfetch, NothingBuilt},
              {"PUT", NetworkConstant::raidlaunch, NothingBuilt},
              {"PUT", NetworkConstant::raidrevenge, NothingBuilt},
              {"PUT", NetworkConstant::metaBankClaimCoins, NothingBuilt},
              {"PUT", NetworkConstant::metaRepairBank, NothingBuilt},
              {"PUT", NetworkConstant::metaUpgradePoliceShield, NothingBuilt},
              {"PUT", NetworkConstant::metaUpgradeMaxPoliceShield, NothingBuilt},
              {"GET", NetworkConstant::StarMilestone, NoMilestones},
              {"GET", NetworkConstant::businessstarmilestonedata, NoMilestones},
              {"POST", NetworkConstant::ClaimStarRewards, NothingBuilt},
          },
          {},
          {}};
}
