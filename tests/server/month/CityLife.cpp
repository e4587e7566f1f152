/*
 * Looks after a resident's city once: the bank, then raids, building and the rewards for stars.
 * The order settles who gets what: the bank is served before raids use up energy, and milestones
 * come last so that they are measured by the stars there are after building. State is fetched from
 * the server again between steps, and requests carry the level or shield that was seen.
 */
#include "app/eFTUEState.h"
#include "base/Text.h"
#include "city/MapRecords.h"
#include "city/StarMilestoneClaim.h"
#include "city/raid/RaidRecords.h"
#include "tests/server/month/Resident.h"

// The bank and its energy, raids, and what the bricks become.

namespace {

// The answer must hold a bank even before it is built, since MindBank asks first and builds
// afterwards.
BankData BankOf(Resident& who) {
  Json all = who.Offered("POST", MapPaths::FETCH_SPECIAL_BUSINESS_DATA_API, {});
  return *FromJson<AllSpecialBusinessData>(all).bankData;
}

bool IsLedTo(const PlayerProfileData& own, eFTUEState step) {
  return own.ftueLevel == int(step);
}

// The step to which the tutorials lead is free.
bool CanPayEnergy(Resident& who, eFTUEState step, int kept = 0) {
  // With kept at 0 one energy will do; with 1 it takes two.
  auto own = who.Profile();
  return own.energies > kept || IsLedTo(own, step);
}

void MindBank(Resident& who) {
  BankData bank = BankOf(who);
  if (!bank.isBuilt) {
    who.Post(MapPaths::BUILD_SPECIAL_BUSINESS_API, SpecialBusinessSlug{"bank"});
    // Read again, so that the steps below work with the built bank's figures.
    bank = BankOf(who);
  }
  if (bank.damagePercentage && bank.repairCoin <= who.Profile().coins)
    who.Put(NetworkConstant::metaRepairBank);
  // Worth it from more than half of what the bank can hold after its loss: with a capacity of 1000
  // and 200 lost, from 401 on.
  bool isWorthIt = bank.balance * 2 > bank.capacity - bank.Lost();
  if (isWorthIt && CanPayEnergy(who, eFTUEState::BankCollectState))
    who.Put(NetworkConstant::metaBankClaimCoins);
  // Collecting may have cost energy, so the profile is read anew. Outside the tutorial the police
  // are hired only when no shield is left and one energy remains besides.
  auto own = who.Profile();
  if (IsLedTo(own, eFTUEState::PoliceHireState) || (bank.currentShield == 0 && own.energies > 1))
    who.Put(NetworkConstant::metaUpgradePoliceShield, ToTree(BankSeen{bank.currentShield}));
}

// The last energy is the bank's.
void GoRaiding(Resident& who) {
  if (who.Profile().ftueLevel < int(eFTUEState::RaidFTUEState)) return;
  while (CanPayEnergy(who, eFTUEState::RaidFTUEState, 1)) {
    auto offer = who.See<RaidOpponentProfile>(NetworkConstant::raidfetch);
    Json list = who.Offered("GET", NetworkConstant::raidrevengelist, {});
    auto culprit = FromJson<RaidRevengeData>(*list.Items().begin());
    // Revenge is taken only on a culprit whose bank holds more than the offered opponent's: 500
    // against 400 is revenge, 400 against 400 isn't.
    if (culprit.isRevenge == 1 && culprit.bankBalance > offer.bankBalance)
      who.Put(NetworkConstant::raidrevenge, ToTree(RaidRevenge{culprit._id}));
    else
      who.Put(NetworkConstant::raidlaunch, ToTree(RaidLaunch{offer._id}));
    // After a refusal the energy might stay as it was, and the loop would never end.
    if (who.status != 200) return;
  }
}

// The cheapest level first, as long as there are bricks.
void Build(Resident& who) {
  // Each turn fetches the map again, as an upgrade changes levels and prices. It ends when no
  // business is left, the bricks don't suffice, or the server refuses.
  for (;;) {
    auto map = who.See<MapUserData>(MapPaths::FETCH_MAP_USER_DATA_API);
    auto business = map.FindBusinessUserData(map.curBusinessSequence);
    if (!business || !business->GetTotalUpgradebleUnit(who.Profile().bricks)) return;
    // Finished buildings count as the dearest of all, so one is never chosen while another can
    // still grow.
    auto price = [](auto& building) {
      return building.curLevel < kTopLevel ? building.bricksRequired : INT_MAX;
    };
    auto& cheapest = *std::ranges::min_element(business->allBuildingUserData, {}, price);
    who.Put(Fill(MapPaths::UPGRADE_BUILDING_API, cheapest._id), ToTree(BuildingSeen{cheapest.curLevel}));
    if (who.status != 200) return;
  }
}

std::vector<StarMilestoneData> Milestones(Resident& who, const char* path) {
  return FromJson<std::vector<StarMilestoneData>>(who.Offered("GET", path, {}));
}

// Energy waits until there is room for it.
void CollectForStars(Resident& who) {
  auto reached = who.Profile().stars;
  for (auto& milestone : Milestones(who, NetworkConstant::StarMilestone))
    for (size_t i = 0; i < milestone.rewards.size() && milestone.starLevel <= reached; ++i) {
      // With room for 10 and 8 energies at hand, a reward of 2 is taken and one of 3 waits. The
      // profile is read for each energy reward, so those claimed just before count.
      auto& reward = milestone.rewards[i];
      bool isWaiting =
          reward.type == "energy" && who.Profile().energies + reward.count > who.config.start.maxenergy;
      if (!reward.claimed && !isWaiting)
        who.Post(NetworkConstant::ClaimStarRewards,
                 CCliamStarData{std::to_string(milestone.starLevel), std::to_string(i), ""});
    }
}

// All of a business comes at once.
void CollectForBusinesses(Resident& who) {
  auto reached = who.Profile().bStars;
  // The first reward's mark stands for the whole milestone; the claim sends -1 in place of a
  // reward's position.
  for (auto& milestone : Milestones(who, NetworkConstant::businessstarmilestonedata))
    if (milestone.starLevel <= reached && !milestone.rewards.at(0).claimed)
      who.Post(NetworkConstant::ClaimStarRewards,
               CCliamStarData{std::to_string(milestone.starLevel), "-1", "1"});
}

}  // namespace

void LookAfterCity(Resident& who) {
  MindBank(who);
  GoRaiding(who);
  Build(who);
  CollectForStars(who);
  CollectForBusinesses(who);
}
