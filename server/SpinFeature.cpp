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

struct SpinVideos {
  std::string day;
  int watched = 0;
  RECORD(day, watched)
};

SpinVideos VideosToday(GameServer& server, const PlayerAccount& player) {
  auto videos = server.players.Load<SpinVideos>(player.id, "spin videos");
  std::string today = Today(server);
  return videos.day == today ? videos : SpinVideos{today, 0};
}

const REWARD& PrizesFor(const SpinWheelConfigNew& wheel, int bankLevel) {
  for (auto& set : wheel.REWARDS)
    if (set.blevel.min <= bankLevel && bankLevel <= set.blevel.max && !set.rvalues.empty()) return set;
  throw Refusal("the wheel has no prizes", 404);
}

Json Spin(Call& call) {
  GameServer& server = call.server;
  PlayerAccount& player = call.player;
  auto kind = TypeOfSpins(call.Body<CSpinWheelData>().spinType);
  TellSpins(server, player);
  auto& profile = player.profile;
  if (kind == TypeOfSpins::FREE) {
    if (profile.remSpinTime > 0) throw Refusal("no free spin yet");
    profile.lastSpin = double(server.Now());
  } else {
    if (kind != TypeOfSpins::RV || profile.swCapAds < 1) throw Refusal("no spin left today");
    auto videos = VideosToday(server, player);
    ++videos.watched;
    server.players.Store(player.id, "spin videos", videos);
  }
  server.players.Save(player);
  TellSpins(server, player);

  auto& prizes =
      PrizesFor(server.configuration.Values().spinWheelConfigNew, City(server, player).BankLevel());
  SpinData answer;
  answer.index = Random().Below(int(prizes.rvalues.size()));
  answer.reward = prizes.rvalues[size_t(answer.index)];
  auto& won = answer.reward;
  Give(server, player, {won.coins, won.gems, won.bricks, won.energies}, "wheel", {}, &answer.discardEnergy);
  CountForGoals(server, player, GoalType::Spin);
  if (kind == TypeOfSpins::RV) CountForGoals(server, player, GoalType::Video);
  answer.lastSpin = int64_t(profile.lastSpin);
  answer.remSpinTime = profile.remSpinTime;
  answer.swCapAds = profile.swCapAds;
  return ToTree(answer);
}

}  // namespace

void TellSpins(GameServer& server, PlayerAccount& player) {
  auto& profile = player.profile;
  if (SetRight(server.Now(), profile.lastSpin)) server.players.Save(player);
  int64_t next =
      int64_t(profile.lastSpin) + server.configuration.Values().spinWheelConfigNew.nextSpin * kMinute;
  profile.remSpinTime = std::max<int64_t>(0, next - server.Now());
  profile.swCapAds =
      std::max(0, server.configuration.Prices().spinVideos - VideosToday(server, player).watched);
}

Feature SpinFeature(GameServer&) {
  return {{{"POST", NetworkConstant::spinWheel, Spin}}, {}, {}};
}
