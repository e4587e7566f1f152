/*
 * Maps league requests and socket events to small handlers, each of which builds a Leagues for the
 * calling player and leaves the work to it. Building one already reads the player's seasons and
 * may store ranks that have become final; nothing is kept here between calls. Answers go out as
 * JSON trees, and a false or empty result can become a Refusal.
 */
#include <algorithm>

#include "server/GameServer.h"
#include "server/Leagues.h"

// Leagues, and what a season has brought.

namespace {

Json Assign(Call& call) {
  if (!Leagues(call.server, call.player).Join()) throw Refusal("no league now");
  return {};
}

// The server has counted the match itself; what the game says of it changes nothing.
Json UpdateScore(Call& call) {
  if (!Leagues(call.server, call.player).IsIn()) throw Refusal("not in a league");
  return {};
}

Json ScoreForDebug(Call& call) {
  if (call.player.id.empty()) throw Refusal("authentication_failed", 401);
  constexpr int kMost = 10'000;
  Leagues league(call.server, call.player);
  // Text without a number gives 0, and 25000 gives 10000. Count ignores 0 and otherwise joins a
  // league itself, so IsIn is asked only afterwards.
  league.Count(std::clamp(std::atoi(call.Body<LeagueScore>().score.c_str()), 0, kMost));
  if (!league.IsIn()) throw Refusal("no league now");
  return {};
}

Json OwnLeague(Call& call) {
  // Looking may write too: Tell enters a player of an earlier season into the running one.
  return ToTree(Leagues(call.server, call.player).Tell(false));
}

Json Group(Call& call) {
  return ToTree(Leagues(call.server, call.player).Tell(true));
}

Json Prizes(Call& call) {
  return ToTree(Leagues(call.server, call.player).Prizes());
}

Json Rewards(Call& call, std::vector<LeagueRewards> rewards) {
  return ToTree(PlayerLeagueReward{"true", std::move(rewards), call.server.Now()});
}

Json Unclaimed(Call& call) {
  return Rewards(call, Leagues(call.server, call.player).Unclaimed());
}

Json Claim(Call& call) {
  // Unknown ids are passed over, so the refusal comes only when none match.
  auto claimed = Leagues(call.server, call.player).Claim(call.Body<LeagueClaim>().leagueRewardsArray);
  if (claimed.empty()) throw Refusal("no such reward");
  return Rewards(call, std::move(claimed));
}

}  // namespace

Feature LeagueFeature(GameServer&) {
  return {{
              {"POST", LeagueConstants::assignLeague, Assign},
              {"POST", LeagueConstants::updateScore, UpdateScore},
              {"POST", LeagueConstants::scoreForDebug, ScoreForDebug, Asker::Developer},
              {"GET", LeagueConstants::GetPlayerLeagueDetail, OwnLeague},
              {"GET", LeagueConstants::playerList, Group},
              {"GET", LeagueConstants::leagueRewards, Prizes},
          },
          {
              {ESocketCallType::LeagueRewards, Unclaimed},
              {ESocketCallType::ClaimLeagueRewards, Claim},
          },
          {}};
}
