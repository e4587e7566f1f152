/*
 * Answers the game's questions about profiles and takes in what players change in theirs. Handlers
 * get a Call, read its body as a typed record and work on call.player; changes of name, pictures
 * or country then go to Players::Save, balances to Players::Book. A look at somebody else ends in
 * one of two ways: a real account is reduced to what others may see, a made-up player gets
 * invented figures. The tables at the end tie the handlers to HTTP paths and socket calls.
 */
#include <algorithm>

#include "match/PlayerJoinedData.h"
#include "match/rules/Experience.h"
#include "net/UpdateUserData.h"
#include "rewards/LeagueRecords.h"
#include "server/Friends.h"
#include "server/GameServer.h"
#include "server/Items.h"
#include "server/Leagues.h"
#include "server/Names.h"
#include "server/Rewards.h"

// The player's own profile and what the game changes in it.

namespace {

constexpr int kLastAvatar = 999;  // numbers above stand for pictures that came with a sign-in
constexpr int kLevelsOfBadge = 8;

Json Profile(Call& call) {
  // Has to run before the profile is turned into the answer, which would otherwise still show the
  // lent things.
  Items(call.server, call.player);  // takes off what was lent until now
  call.player.profile.name = call.player.name;
  call.player.profile.badges = Leagues(call.server, call.player).BadgeNow();
  call.player.profile.claimFreeEnergy = HasFreeEnergy(call.server, call.player);
  TellSpins(call.server, call.player);
  TellStoreOffer(call.server, call.player);
  return ToTree(call.player.profile);
}

// Each field is checked by itself: one that fails keeps its old value, while the others are still
// taken and no error is sent. A body with logRewPopUp marks the daily login as seen and changes
// nothing else.
Json UpdateProfile(Call& call) {
  auto update = call.Body<CPlayerProfileData>();
  if (update.logRewPopUp) {
    SeeDailyLogin(call.server, call.player);
    return {};
  }
  auto& profile = call.player.profile;
  if (auto name = CleanName(update.name); !name.empty()) call.player.name = name;
  Items items(call.server, call.player);
  // A picture has to pass IsOwnPicture in any case. Text no longer than kLongestAvatar is also
  // read as the number of an avatar, which the player must have.
  auto mayShow = [&](const std::string& picture) {
    return IsOwnPicture(picture, profile.bindAccount.facebookId) &&
           (picture.size() > kLongestAvatar ||
            items.Has(EquipmentItemType::AVATAR, std::atoi(picture.c_str())));
  };
  if (mayShow(update.pImg)) profile.pImg = update.pImg;
  int image = std::atoi(update.image.c_str());
  // 1000 is taken without a look at the items, 999 only if the player has that avatar. Text
  // without a number counts as 0.
  if (image > kLastAvatar || items.Has(EquipmentItemType::AVATAR, image)) profile.image = image;
  if (items.Has(EquipmentItemType::FRAME, update.currentFrame)) profile.currentFrame = update.currentFrame;
  if (auto country = CleanCountry(update.country); country != "null") profile.country = country;
  call.server.players.Save(call.player);
  return {};
}

Json UpdateCountry(Call& call) {
  // Unlike UpdateProfile, this stores the result even when it is "null".
  call.player.profile.country = CleanCountry(call.Body<CPlayerCountryData>().country);
  call.server.players.Save(call.player);
  return {};
}

Json Time(Call& call) {
  return Json::MakeObject({{"uts", call.server.Now()}});
}

// One of the server's own players has a past that goes with their level, always the same.
GetUserProfile::Data Imagine(const PlayerJoinedData& seat) {
  GetUserProfile::Data seen;
  ReadJson(ToTree(seat), seen);
  // The figures hang on the order of the draws: one added or moved changes all that come after it.
  Random random(std::hash<std::string>()(seat._userId));
  int experience = 0;
  // Adds up what the levels already passed have cost; level 4 sums levels 1 to 3.
  for (int level = 1; level < seat.level; ++level) experience += ExperienceOf(level);
  seen.totalMatches = experience / (30 + 2 * seat.level + random.Below(20));
  // Between 30 and 59 percent are won. Of 100 matches, a draw of 10 makes 40 wins; a draw of 20 in
  // the next line makes 8 of them won4p and leaves 32 for won2p.
  int won = seen.totalMatches * (30 + random.Below(30)) / 100;
  seen.won4p = won * random.Below(50) / 100;
  seen.won2p = won - seen.won4p;
  // A streak can't be longer than all the wins together.
  seen.bestWinStreak = std::min(won, 2 + random.Below(6));
  seen.winStreak = seen.currentWinStreak = random.Below(seen.bestWinStreak);
  seen.kills = seen.totalMatches * 2 + random.Below(seen.totalMatches);
  seen.totalWonBricks = won * (6 + random.Below(6));
  seen.stars = seat.level * (3 + random.Below(3));
  // One badge higher for every 8 levels, up to LEGEND: 17 levels above kLeagueLevel give 17 / 8 =
  // 2.
  if (seat.level < kLeagueLevel)
    seen.badges = -1;
  else
    seen.badges = std::min((seat.level - kLeagueLevel) / kLevelsOfBadge, int(LeagueBadge::LEGEND));
  seen.xp = random.Below(ExperienceOf(seat.level));
  seen.xpData = {seat.level, seen.xp, ExperienceOf(seat.level)};
  return seen;
}

// The own profile, or that of somebody else.
Json ShownProfile(Call& call) {
  auto wish = call.Body<ProfileDataToGet>();
  Friends friends(call.server, call.player);
  // The raw body is asked, so an empty id means the player's own profile.
  bool isOwn = call.body["_userId"].Text().empty() || wish._userId == call.player.id;
  // Comes before the search in the database, where a made-up player has no account.
  if (auto stranger = friends.MetStranger(wish._userId); stranger && !isOwn)
    return ToTree(Imagine(*stranger));
  auto other = isOwn ? std::optional(call.player) : call.server.players.Find(wish._userId);
  if (!other || other->state == ACCOUNT_STATE::DELETED) throw Refusal("there is no such player", 404);
  auto seen = SeenByOthers<GetUserProfile::Data>(*other);
  seen.currentWinStreak = other->profile.winStreak;
  seen.badges = Leagues(call.server, *other).BadgeNow();
  seen.isFriendReqSent = !isOwn && friends.HasAsked(other->id);
  return ToTree(seen);
}

// A developer's tool: what isn't a number stays as it is, and nobody can make anybody else poor or rich.
Json SetBalances(Call& call) {
  // Has to come first: an empty id in the body would equal the empty id of a call without a
  // player.
  if (call.player.id.empty()) throw Refusal("authentication_failed", 401);
  if (call.Body<UpdateUserData>()._userId != call.player.id) throw Refusal("only the own balances");
  auto& profile = call.player.profile;
  // The body is read over a copy of the present balances, so a field left out gives a difference
  // of 0. With 500 coins and a wish for 200, the change booked is -300.
  Balances now{profile.coins, profile.gems, profile.bricks, profile.energies, 0, 0}, change = now;
  ReadJson(call.body, change);
  change.coins -= now.coins;
  change.gems -= now.gems;
  change.bricks -= now.bricks;
  change.energies -= now.energies;
  // Stars in the body are dropped here; this tool leaves them alone.
  change.stars = change.bStars = 0;
  if (!call.server.players.Book(call.player, change, "a developer's wish"))
    throw Refusal("no balance can be below zero");
  return ToTree(profile);
}

}  // namespace

Feature ProfileFeature(GameServer&) {
  return {{
              {"GET", NetworkConstant::getUser, Profile, Asker::Blocked},
              {"POST", NetworkConstant::updateProfile, UpdateProfile},
              {"POST", NetworkConstant::UPDATE_COUNTRY, UpdateCountry, Asker::Blocked},
              {"GET", NetworkConstant::utcTime, Time, Asker::Anyone},
              {"POST", NetworkConstant::updateUser, SetBalances, Asker::Developer},
          },
          {
              {ESocketCallType::GetUserProfile, ShownProfile},
              {ESocketCallType::ServerTimeStamp, Time},
          },
          {}};
}
