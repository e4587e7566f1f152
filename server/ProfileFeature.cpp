#include "base/Text.h"
#include "server/GameServer.h"
#include "server/Names.h"

// The player's own profile and what the game changes in it.

namespace {

constexpr size_t kLongestText = 400;  // of a picture's address

Json Profile(Call& call) {
  return ToTree(call.player.profile);
}

Json UpdateProfile(Call& call) {
  auto update = call.Body<CPlayerProfileData>();
  if (update.logRewPopUp) return {};  // the daily reward was seen; it was granted at the login
  auto& profile = call.player.profile;
  if (auto name = CleanName(update.name); !name.empty()) call.player.name = name;
  if (update.pImg.size() <= kLongestText) profile.pImg = update.pImg;
  profile.image = std::atoi(update.image.c_str());
  profile.currentFrame = update.currentFrame;
  profile.country = CleanCountry(update.country);
  call.server.players.Save(call.player);
  return {};
}

Json UpdateCountry(Call& call) {
  call.player.profile.country = CleanCountry(call.Body<CPlayerCountryData>().country);
  call.server.players.Save(call.player);
  return {};
}

Json Time(Call& call) {
  return Json::MakeObject({{"uts", call.server.Now()}});
}

Json ProfileOfOther(Call& call) {
  auto other = call.server.players.Find(call.Body<ProfileDataToGet>()._userId);
  if (!other || other->state == ACCOUNT_STATE::DELETED) throw Refusal("there is no such player");
  // The members of both records that have the same name say the same.
  GetUserProfile::Data seen;
  ReadJson(ToTree(other->profile), seen);
  seen.name = other->name;
  seen.currentWinStreak = other->profile.winStreak;
  return ToTree(seen);
}

}  // namespace

Feature ProfileFeature(GameServer&) {
  return {{
              {"GET", NetworkConstant::getUser, Profile, Asker::Blocked},
              {"POST", NetworkConstant::updateProfile, UpdateProfile},
              {"POST", NetworkConstant::UPDATE_COUNTRY, UpdateCountry, Asker::Blocked},
              {"GET", NetworkConstant::utcTime, Time, Asker::Anyone},
          },
          {
              {ESocketCallType::GetUserProfile, ProfileOfOther},
              {ESocketCallType::ServerTimeStamp, Time},
          },
          {}};
}
