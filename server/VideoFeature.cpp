#include "base/Milliseconds.h"
#include "rewards/FreeRewards.h"
#include "server/City.h"
#include "server/DailyGoals.h"
#include "server/GameServer.h"
#include "server/Rewards.h"
#include "server/SetRight.h"

// A gift every few hours, and each day a chain of rewards for watched videos.

namespace {

using Milliseconds::kSecond, Milliseconds::kMinute, Milliseconds::kHour;
constexpr int64_t kAsGoodAsOver = kSecond;  // the game lets a video begin in a cooldown's last second

struct WatchedVideos {
  std::string day, dayBefore;
  std::vector<CReward> claimed;  // that day's, as they were given
  std::vector<CReward> before;   // those of the last day before it
  int64_t lastVideo = 0, lastGift = 0;
  std::vector<int64_t> later;  // moments that the clock hasn't reached yet
  RECORD(day, dayBefore, claimed, before, lastVideo, lastGift, later)
  static constexpr const char* kept = "videos";
};

class VideoRewards {
 public:
  explicit VideoRewards(Call& call)
      : server(call.server),
        player(call.player),
        videos(server.players.Load<WatchedVideos>(player.id, WatchedVideos::kept)),
        bankLevel(City(server, player).BankLevel()) {
    if (videos.day != Today(server)) BeginDay();
    if (SetRight(server.Now(), videos.later, videos.lastVideo, videos.lastGift)) Keep();
  }

  Json Told() const {
    FreeRewards_Data told;
    auto& [gift, watchTz, chain, untilVideo, day] = told.videoReward;
    day = videos.day;
    gift = {UntilGift() > 0, videos.lastGift, Shown(Prices().gift), UntilGift()};
    watchTz = videos.lastVideo;
    untilVideo = UntilVideo();
    for (size_t i = 0; i < Prices().chain.size(); ++i) {
      bool isClaimed = i < videos.claimed.size();
      chain.push_back({int(i), isClaimed, isClaimed ? videos.claimed[i] : Shown(Prices().chain[i])});
    }
    return ToTree(told);
  }

  void ClaimGift() {
    if (UntilGift() > 0) throw Refusal("the next gift isn't ready");
    videos.lastGift = server.Now();
    Pay(Prices().gift, "gift");
  }

  // One that was claimed before is answered again: the answer may have got lost.
  void ClaimVideo(int link, const std::string& day) {
    auto& claimed = ChainOf(day);
    int next = int(claimed.size());
    if (link >= 0 && link < next) return;
    if (link != next || link >= int(Prices().chain.size())) throw Refusal("another video comes first");
    if (UntilVideo() >= kAsGoodAsOver) throw Refusal("the next video isn't ready");
    videos.lastVideo = server.Now();
    claimed.push_back(Pay(Prices().chain[size_t(link)], "video"));
    CountForGoals(server, player, GoalType::Video);
  }

  void Keep() { server.players.Store(player.id, WatchedVideos::kept, videos); }

 private:
  // The day before comes back where the clock was wrong.
  void BeginDay() {
    std::swap(videos.day, videos.dayBefore);
    std::swap(videos.claimed, videos.before);
    if (videos.day != Today(server)) videos.claimed.clear();
    videos.day = Today(server);
    videos.lastVideo = 0;
  }
  // What was watched before midnight counts for its own day, although its claim comes later.
  std::vector<CReward>& ChainOf(const std::string& day) {
    return !day.empty() && day == videos.dayBefore ? videos.before : videos.claimed;
  }
  const Economy::Videos& Prices() const { return server.configuration.Prices().videos; }
  int64_t UntilGift() const {
    return std::max<int64_t>(0, videos.lastGift + Prices().hoursBetweenGifts * kHour - server.Now());
  }
  // After the last one the next day's chain is waited for.
  int64_t UntilVideo() const {
    if (videos.claimed.size() >= Prices().chain.size()) return UntilTomorrow(server);
    return std::max<int64_t>(0, videos.lastVideo + Prices().minutesBetween * kMinute - server.Now());
  }

  CReward Shown(const Economy::Reward& reward) const {
    using enum GACHA::CurrencyType;
    Balances worth = server.configuration.Worth(reward, bankLevel);
    for (auto [currency, amount] :
         {std::pair(COIN, worth.coins), {GEMS, worth.gems}, {BRICKS, worth.bricks}, {ENERGY, worth.energies}})
      if (amount > 0) return {int(currency), int(amount), false};
    return {};
  }
  CReward Pay(const Economy::Reward& reward, const std::string& reason) {
    CReward paid = Shown(reward);
    Give(server, player, AmountOf(paid.type, paid.value), reason, {}, &paid.discard);
    return paid;
  }

  GameServer& server;
  PlayerAccount& player;
  WatchedVideos videos;
  int bankLevel;
};

Json Claim(Call& call) {
  auto claim = call.Body<CFreeReward>();
  VideoRewards rewards(call);
  if (claim.type == "freeReward")
    rewards.ClaimGift();
  else if (claim.type == "watchReward")
    rewards.ClaimVideo(claim.index, claim.day);
  else
    throw Refusal("there is no such reward");
  rewards.Keep();
  return rewards.Told();
}

}  // namespace

Feature VideoFeature(GameServer&) {
  return {{{"GET", NetworkConstant::FreeRewards, [](Call& call) { return VideoRewards(call).Told(); }},
           {"POST", NetworkConstant::ClaimFreeReward, Claim}},
          {},
          {}};
}
