/*
 * Rewards both sides when an invited player joins in. CountReferral writes one row that ties the
 * newcomer to the inviter, with the inviter's count and both bets as they were at that moment.
 * List and Claim read these rows through Of and work out the rewards from them, so later growth of
 * a city doesn't change a reward. What has been collected isn't marked in the row: the ledger
 * knows it, by the text that Once makes.
 */
#include "server/City.h"
#include "server/GameServer.h"
#include "server/Items.h"
#include "server/Referrals.h"
#include "server/Rewards.h"
#include "social/ReferAndEarnData.h"

// What inviting others into the game brings.

namespace {

struct Referral {
  std::string newcomer, inviter;
  int place;  // among all whom the inviter has brought, from 0
  int64_t inviterBet, newcomerBet;
};

// Finds the rows on either side: those of the friends whom the player brought and the one by which
// they came themselves, in the order in which they were added.
std::vector<Referral> Of(GameServer& server, const PlayerAccount& player) {
  std::vector<Referral> found;
  for (auto& row : server.database.Ask("SELECT newcomer, inviter, place, inviterBet, newcomerBet "
                                       "FROM referrals WHERE inviter = ?1 OR newcomer = ?1 ORDER BY rowid",
                                       {player.id}))
    found.push_back({row[0].Text(), row[1].Text(), int(row[2].Int()), row[3].Int(), row[4].Int()});
  return found;
}

const std::vector<Economy::Referrals::Milestone>& Milestones(const GameServer& server) {
  return server.configuration.Prices().referrals.friends;
}

// Nothing for the friends beyond the last milestone.
ReferReward InvitersReward(const GameServer& server, int place, int64_t bet) {
  // The place is an index: the first friend has place 0 and brings the first milestone. With 5
  // milestones, place 5 is already beyond them and gives an empty reward.
  auto& milestones = Milestones(server);
  if (place >= int(milestones.size())) return {};
  auto& milestone = milestones[size_t(place)];
  Balances worth = Configuration::Worth(milestone, bet, 1);
  return {int(worth.gems), int(worth.coins), int(worth.energies), milestone.frame, -1};
}

// The frame is -1, which Claim takes as none.
ReferReward NewcomersReward(const GameServer& server, int64_t bet) {
  Balances worth = Configuration::Worth(server.configuration.Prices().referrals.newcomer, bet, 1);
  return {int(worth.gems), int(worth.coins), int(worth.energies), -1, -1};
}

// Both sides share this text. That works because the ledger is searched by player too, so one
// side's claim doesn't use up the other's.
std::string Once(const Referral& referral) {
  return "referral " + referral.newcomer;
}

int64_t BetOf(GameServer& server, PlayerAccount& player) {
  return server.configuration.Bet(City(server, player, City::Visitor::Raider).BankLevel());
}

Json MilestonesOf(Call& call) {
  auto& server = call.server;
  // A preview with the bet of today; what a friend really brings follows from the bet stored in
  // the row.
  int64_t bet = BetOf(server, call.player);
  int brought = int(
      server.database.Ask("SELECT count(*) FROM referrals WHERE inviter = ?", {call.player.id})[0][0].Int());
  int all = int(Milestones(server).size());
  ReferMilestoneData answer;
  // Friends beyond the last milestone don't count here: 7 brought with 5 milestones shows 5 of 5.
  answer.inviteProgress = {std::min(brought, all), all};
  // Each entry has its number from 1 and the next one's; with 5 milestones the first has 1 and 2,
  // the last 5 and 5.
  for (int i = 0; i < all; ++i)
    answer.userMilestones.push_back({i + 1, InvitersReward(server, i, bet), std::min(i + 2, all)});
  if (brought >= all) answer.error = "user claimed all milestones slots";  // the game looks for these words
  return ToTree(answer);
}

// Those that this player hasn't collected yet.
Json List(Call& call) {
  auto& server = call.server;
  std::vector<ReferNEReferalListData> list;
  for (auto& referral : Of(server, call.player)) {
    bool isInviter = referral.inviter == call.player.id;
    // Holds for the inviter alone: a newcomer still gets their own reward, however many came
    // before them.
    if (isInviter && referral.place >= int(Milestones(server).size())) continue;
    if (server.players.WasBooked(call.player, Once(referral))) continue;
    // The last value says whether the energy is more than that player has room for: 5 against room
    // for 3 is true. If the account isn't found, the reward and the id have to do.
    auto side = [&](const std::string& id, const ReferReward& reward) {
      auto player = server.players.Find(id);
      if (!player) return referalPlayerData{reward, id};
      return referalPlayerData{reward, id, player->name, reward.energies > RoomForEnergy(server, *player)};
    };
    // Both sides are shown, whichever of them asks. The newcomer's id at the end is what Claim
    // looks for as RID.
    list.push_back({side(referral.inviter, InvitersReward(server, referral.place, referral.inviterBet)),
                    side(referral.newcomer, NewcomersReward(server, referral.newcomerBet)),
                    referral.newcomer});
  }
  return ToTree(list);
}

// A claim that comes again is answered as before.
Json Claim(Call& call) {
  auto& server = call.server;
  std::string wanted = call.Body<CClaimReferReward>().RID;
  for (auto& referral : Of(server, call.player)) {
    if (referral.newcomer != wanted) continue;
    bool isInviter = referral.inviter == call.player.id;
    // Worked out from the stored place and bet even for a repeated claim, so that the answer can
    // be given again without booking anything.
    ReferReward reward = isInviter ? InvitersReward(server, referral.place, referral.inviterBet)
                                   : NewcomersReward(server, referral.newcomerBet);
    bool isNew =
        Give(server, call.player, {.coins = reward.coins, .gems = reward.gems, .energies = reward.energies},
             "referral", Once(referral));
    // The cards aren't covered by the booking's `once`, so they must hang on isNew, or a repeated
    // claim would give them again.
    if (isNew && reward.frame >= 0) {
      Items items(server, call.player);
      // As many cards as the frame requires, given in one go.
      int cards = items.Find(EquipmentItemType::FRAME, reward.frame).cardRequired;
      items.GiveCards(EquipmentItemType::FRAME, reward.frame, cards, referral.inviterBet);
    }
    return Json::MakeObject({{"RID", wanted}, {"R", ToTree(reward)}});
  }
  throw Refusal("there is no such invitation", 404);
}

}  // namespace

void CountReferral(GameServer& server, PlayerAccount& newcomer) {
  // Without an invitation the code is empty, and FindByNumber finds nobody for that. Those who
  // enter their own number bring nothing either.
  auto inviter =
      server.players.FindByNumber(server.players.Load<Invitation>(newcomer.id, Invitation::kept).code);
  if (!inviter || inviter->id == newcomer.id || inviter->state == ACCOUNT_STATE::DELETED) return;
  // The place is the number of rows the inviter has before this one, so the third friend gets 2. A
  // row that exists already is kept with its place and bets, which makes later calls harmless.
  server.database.Change(
      "INSERT OR IGNORE INTO referrals "
      "VALUES(?1, ?2, (SELECT count(*) FROM referrals WHERE inviter = ?2), ?3, ?4)",
      {newcomer.id, inviter->id, BetOf(server, *inviter), BetOf(server, newcomer)});
}

Feature ReferralFeature(GameServer&) {
  return {{
              {"GET", NetworkConstant::referral_milestones, MilestonesOf},
              {"GET", NetworkConstant::referrals_list, List},
              {"POST", NetworkConstant::claim_referral_reward, Claim},
          },
          {},
          {}};
}
