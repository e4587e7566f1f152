/*
 * Plays a simulated person's visits against the test server: log in, shop, take whatever is on
 * offer, play the matches, take what those brought, and disconnect. Whatever goes through Offered
 * has to come back with status 200, or the test fails. Enter must come before the other steps,
 * because it connects the phone and, on the first visit, fills the ids, the config and the
 * catalogue.
 */
#include "tests/server/month/Resident.h"

#include "app/eFTUEState.h"
#include "base/Milliseconds.h"
#include "tutorial/FTUEReward.h"

Resident::Resident(ServerTest& test, Habit given)
    : Phone(test, "phone of " + given.name), habit(std::move(given)), test(test) {}

Json Resident::Offered(const std::string& method, const std::string& path, const Json& body) {
  // A GET goes out with an empty number, except that of killReward; everything else gets a fresh
  // random one. It's cleared after the answer so that no later request inherits it.
  bool isCounted = method != "GET" || path == NetworkConstant::killReward;
  number = isCounted ? RandomId(20) : "";
  Json answer = Ask(method, path, body);
  number.clear();
  EXPECT_EQ(status, 200) << habit.name << ": " << method << " " << path << " " << body.Dump()
                         << " was refused: " << answer.Dump();
  return answer;
}

void Resident::Enter() {
  CPlayerLoginData login;
  login.name = habit.name;
  if (invitedBy) login.RC = invitedBy->playerId;
  bool hasReward = Login(login).bonusStreak >= 0;
  EXPECT_EQ(status, 200) << habit.name << " can't log in";
  if (hasReward) Post(NetworkConstant::updateProfile, CPlayerProfileData{.logRewPopUp = true});
  Connect();
  PlayerProfileData own = Profile();
  // The id is empty only until the first visit, so later visits keep the config and catalogue read
  // then.
  if (id.empty()) {
    id = own._userId;
    playerId = own.playerId;
    HttpReply reply = Send({"GET", servers.configServer + "/api/v2/json/get/LB/1.0/2?conf_ver=1"});
    config = FromJson<GameConfig>(cipher.DecryptStr(reply.body, false));
    catalogue = See<EquipmentData>(NetworkConstant::GetInventory);
    catalogue.TakeGroups();
  }
  // The scripted first match runs on the phone alone.
  if (own.ftueLevel < int(eFTUEState::BuildBankState))
    Post(NetworkConstant::updateFtueFlag,
         CFtueData{std::to_string(int(eFTUEState::BuildBankState)), "true", 1, "bricks"});
}

void Resident::Leave() {
  socket->Disconnect();
  Wait(1);
}

void Resident::DoAllThereIs() {
  TakeGifts(*this);
  OpenChests(*this);
  UseItems(*this);
  LookAfterCity(*this);
  CollectGoals(*this);
}

void Resident::Look() {
  Enter();
  // Stores this week and hands back the one of the look before, so a second look within the same
  // week shops with false.
  int64_t last = std::exchange(week, test.server->Now() / Milliseconds::kWeek);
  GoShopping(*this, week != last);
  DoAllThereIs();
  for (int match = 0; match < habit.matches; ++match) {
    PlayMatch(*this);
    OpenChests(*this);
  }
  DoAllThereIs();
  Leave();
}
