/*
 * Runs the prize wheel. Spin brings the player's limits up to date, grants a free turn or one for
 * a video, and brings them up to date again for the answer. Free turns depend on the time of the
 * last one, in the profile; turns for videos on a daily count in a SpinVideos record of its own.
 * Both end in Turn, which picks a place, books the prize and counts towards the goals.
 */
#include "base/Milliseconds.h"
#include "base/Random.h"
#include "rewards/SpinRecords.h"
#include "server/City.h"
#include "server/DailyGoals.h"
#include "server/GameServer.h"
#include "server/Rewards.h"
#include "server/SetRight.h"

// The wheel: a free spin every few hours, and a few a day for watched videos.

namespace {

using Milliseconds::kMinute;
constexpr size_t kRemembered = 4;  // turns for videos

struct SpinVideo {
  std::string number;
  SpinData turn;
  RECORD(number, turn)
};

struct SpinVideos {
  std::string day;
  int watched = 0;
  std::vector<SpinVideo> last;  // also of the day before
  std::vector<int64_t> later;   // moments that the clock hasn't reached yet
  RECORD(day, watched, last, later)
  static constexpr const char* kept = "spin videos";
};

SpinVideos VideosToday(GameServer& server, const PlayerAccount& player) {
  auto videos = server.players.Load<SpinVideos>(player.id, SpinVideos::kept);
  std::string today = Today(server);
  // A new day resets only the count. The last turns stay, so that a request repeated after
  // midnight is still recognised, and `later` stays because storing the record would otherwise
  // lose it.
  return videos.day == today ? videos : SpinVideos{today, 0, videos.last, videos.later};
}

void SetLastSpinRight(GameServer& server, PlayerAccount& player) {
  auto videos = server.players.Load<SpinVideos>(player.id, SpinVideos::kept);
  // With now at 300, a lastSpin of 500 becomes 300 and `later` keeps the 500; once now reaches
  // 500, lastSpin is 500 again. Both records change together, so both are stored.
  if (!SetRight(server.Now(), videos.later, player.profile.lastSpin)) return;
  server.players.Save(player);
  server.players.Store(player.id, SpinVideos::kept, videos);
}

// Both bounds belong to the range, and the first set that fits wins. Empty sets are passed over,
// since Turn reads a prize from whatever is returned.
const REWARD& PrizesFor(const SpinWheelConfigNew& wheel, int bankLevel) {
  for (auto& set : wheel.REWARDS)
    if (set.blevel.min <= bankLevel && bankLevel <= set.blevel.max && !set.rvalues.empty()) return set;
  throw Refusal("the wheel has no prizes", 404);
}

// On energy only where there is room for it.
int WhereItStops(GameServer& server, const PlayerAccount& player, const REWARD& prizes) {
  std::vector<int> places;
  for (int i = 0; i < int(prizes.rvalues.size()); ++i)
    if (prizes.rvalues[size_t(i)].energies <= RoomForEnergy(server, player)) places.push_back(i);
  // When each prize holds more energy than there is room for, the wheel stops at the first place;
  // Give then trims that energy and sets discardEnergy.
  return places.empty() ? 0 : places[size_t(server.Chance().Below(int(places.size())))];
}

SpinData Turn(GameServer& server, PlayerAccount& player) {
  auto& prizes =
      PrizesFor(server.configuration.Values().spinWheelConfigNew, City(server, player).BankLevel());
  SpinData turn;
  turn.index = WhereItStops(server, player, prizes);
  turn.reward = prizes.rvalues[size_t(turn.index)];
  auto& won = turn.reward;
  Give(server, player, {won.coins, won.gems, won.bricks, won.energies}, "wheel", {}, &turn.discardEnergy);
  CountForGoals(server, player, GoalType::Spin);
  return turn;
}

SpinData FreeTurn(GameServer& server, PlayerAccount& player) {
  // Relies on TellSpins having just worked out remSpinTime.
  if (player.profile.remSpinTime > 0) throw Refusal("no free spin yet");
  // The time is saved before the prize is booked, so the wait for the next spin begins even if the
  // turn then fails.
  player.profile.lastSpin = double(server.Now());
  server.players.Save(player);
  return Turn(server, player);
}

// One that was granted before is answered again: the answer may have got lost.
SpinData TurnForVideo(GameServer& server, PlayerAccount& player, const std::string& number) {
  auto videos = VideosToday(server, player);
  auto known = std::ranges::find(videos.last, number, &SpinVideo::number);
  // Looked up before the limit is checked: the turn being repeated may have been the last one of
  // the day.
  if (known != videos.last.end()) return known->turn;
  if (player.profile.swCapAds < 1) throw Refusal("no spin left today");
  ++videos.watched;
  SpinData turn = Turn(server, player);
  if (!number.empty()) videos.last.push_back({number, turn});
  // At most one turn was added, so removing the oldest, at the front, is enough to keep to the
  // limit.
  if (videos.last.size() > kRemembered) videos.last.erase(videos.last.begin());
  server.players.Store(player.id, SpinVideos::kept, videos);
  CountForGoals(server, player, GoalType::Video);
  return turn;
}

Json Spin(Call& call) {
  GameServer& server = call.server;
  PlayerAccount& player = call.player;
  auto wish = call.Body<CSpinWheelData>();
  auto kind = TypeOfSpins(wish.spinType);
  if (kind != TypeOfSpins::FREE && kind != TypeOfSpins::RV) throw Refusal("there is no such spin");
  TellSpins(server, player);
  SpinData answer =
      kind == TypeOfSpins::FREE ? FreeTurn(server, player) : TurnForVideo(server, player, wish.video);
  // The turn has changed lastSpin or the count of videos, so the answer needs the times and limits
  // worked out anew.
  TellSpins(server, player);
  answer.lastSpin = int64_t(player.profile.lastSpin);
  answer.remSpinTime = player.profile.remSpinTime;
  answer.swCapAds = player.profile.swCapAds;
  return ToTree(answer);
}

}  // namespace

void TellSpins(GameServer& server, PlayerAccount& player) {
  auto& profile = player.profile;
  SetLastSpinRight(server, player);
  // nextSpin is in minutes. At 240, an hour after the last spin, 180 minutes remain, told as
  // 10800000 milliseconds.
  int64_t next =
      int64_t(profile.lastSpin) + server.configuration.Values().spinWheelConfigNew.nextSpin * kMinute;
  profile.remSpinTime = std::max<int64_t>(0, next - server.Now());
  // Stays at 0 when the configured number falls below what was already watched today.
  profile.swCapAds =
      std::max(0, server.configuration.Prices().spinVideos - VideosToday(server, player).watched);
}

Feature SpinFeature(GameServer&) {
  return {{{"POST", NetworkConstant::spinWheel, Spin}}, {}, {}};
}
