/*
 * Drives the social side of a running server through simulated phones: friend requests, chat, room
 * invitations, reports, leaderboards and referrals. Three players are logged in and connected at
 * the start, and the later fixtures build on that state: first a friendship with a private room,
 * then a match started in it. A request goes out through Emit or Ask, and its outcome is read from
 * the returned JSON, from the phone's status, or from what the server pushed to another phone. As
 * status belongs to the latest call, a check of it has to follow directly on the call it is about.
 */
#include "server/Friends.h"

#include "match/PrivateRoomPayloads.h"
#include "server/Referrals.h"
#include "social/FriendRecords.h"
#include "social/Leaderboard.h"
#include "social/ReferAndEarnData.h"
#include "social/ReportRecords.h"
#include "tests/server/Phone.h"

namespace {

using enum ESocketCallType;
using testing::ElementsAre;
using testing::HasSubstr;

struct FriendsAtTheServer : ServerTest {
  FriendsAtTheServer() : ServerTest(Who::Settled) {
    // The ids are read after this loop because a profile has its user id only once the phone has
    // logged in.
    for (auto [phone, name] : {std::pair(&ann, "Ann"), {&ben, "Ben"}, {&cem, "Cem"}}) {
      CPlayerLoginData login;
      login.name = name;
      phone->Login(login);
      phone->Connect();
    }
    annId = ann.Profile()._userId;
    benId = ben.Profile()._userId;
    cemId = cem.Profile()._userId;
  }
  // The friend may be named by user id or by the playerId shown to players. The answer is
  // returned, while success or refusal stays in who.status.
  FriedRequestSentData Ask(Phone& who, const std::string& whom) {
    return FromJson<FriedRequestSentData>(who.Emit(AddFriend, ToTree(AddFriendId{.friendId = whom})));
  }
  // Here whom is the player who asked, not the one who answers. An action of 1 accepts.
  FriedRequestSentData Answer(Phone& who, const std::string& whom, int action) {
    return FromJson<FriedRequestSentData>(
        who.Emit(AddFriendRequestResponce, ToTree(ResponceFriendId{.friendId = whom, .actionType = action})));
  }
  void BecomeFriends() {
    Ask(ann, benId);
    Answer(ben, annId, 1);
  }
  // Works for both lists because their rows carry a "name". The server's order is kept and
  // duplicates stay in, so ElementsAre also notices a friend who is listed twice.
  std::vector<std::string> Names(Phone& phone, const char* path) {
    std::vector<std::string> names;
    Json rows = phone.Ask("GET", path);
    for (auto& row : rows.Items()) names.push_back(row["name"].Text());
    return names;
  }
  std::vector<std::string> FriendsOf(Phone& phone) { return Names(phone, NetworkConstant::gameFriendList); }
  std::vector<std::string> WaitingFor(Phone& phone) { return Names(phone, NetworkConstant::friendRequest); }

  // Members are built after the ServerTest base and before the constructor's body, so the phones
  // can take the fixture here and log in there.
  Phone ann{*this}, ben{*this}, cem{*this};
  std::string annId, benId, cemId;
};

TEST_F(FriendsAtTheServer, OneAsksTheOtherSaysYesAndBothAreFriendsUntilOneEndsIt) {
  Ask(ann, ben.Profile().playerId);
  EXPECT_EQ(ann.status, 200) << "by the number that players read out";
  EXPECT_EQ(FromJson<AddFriendId>(ben.pushed).name, "Ann");
  EXPECT_THAT(WaitingFor(ben), ElementsAre("Ann"));
  // The same person is now named by user id instead of playerId, and the server must still see
  // that the request exists.
  Ask(ann, benId);
  EXPECT_EQ(ann.status, 400) << "asked before";
  Answer(cem, annId, 1);
  EXPECT_EQ(cem.status, 404) << "nobody asked Cem";

  Answer(ben, annId, 1);
  EXPECT_EQ(FromJson<ResponceFriendId>(ann.pushed).actionType, 1);
  // A repeated yes has to succeed without adding a second row, which the two lists below would
  // show.
  Answer(ben, annId, 1);
  EXPECT_EQ(ben.status, 200) << "the first answer was lost";
  EXPECT_THAT(FriendsOf(ann), ElementsAre("Ben"));
  EXPECT_THAT(FriendsOf(ben), ElementsAre("Ann"));
  EXPECT_TRUE(WaitingFor(ben).empty());

  // Ben alone ends the friendship, and it must vanish from Ann's list as well.
  ben.Ask("POST", NetworkConstant::acknowledgeRequest, ToTree(CAckData{annId, "0"}));
  EXPECT_TRUE(FriendsOf(ann).empty());
  EXPECT_TRUE(FriendsOf(ben).empty());
}

TEST_F(FriendsAtTheServer, WhoeverAsksBackAcceptsAndNobodyKnowsAStranger) {
  Ask(ann, benId);
  // Two requests that cross count as one request and its acceptance, so neither is left waiting.
  Ask(ben, annId);
  EXPECT_THAT(FriendsOf(ann), ElementsAre("Ben"));
  EXPECT_TRUE(WaitingFor(ben).empty());
  // An id that belongs to no player gives 404, while one's own id is a known player and a wrong
  // wish, hence 400.
  Ask(ann, "12");
  EXPECT_EQ(ann.status, 404);
  Ask(ann, annId);
  EXPECT_EQ(ann.status, 400);
}

TEST_F(FriendsAtTheServer, FriendsFromFacebookBecomeFriendsHereAsWell) {
  // The account is saved before the Facebook names are matched. In Ann's round no account has been
  // saved as fb-ben yet; by Ben's round both ids are stored.
  for (auto [id, own, other] : {std::tuple(annId, "fb-ann", "fb-ben"), {benId, "fb-ben", "fb-ann"}}) {
    auto player = *server->players.Find(id);
    player.profile.bindAccount.facebookId = own;
    server->players.Save(player);
    Friends(*server, player).NameOnFacebook({other});
  }
  // Asking and accepting on top of the friendship from Facebook must not list Ann twice or leave
  // her request open.
  BecomeFriends();
  EXPECT_THAT(FriendsOf(ben), ElementsAre("Ann"));
  EXPECT_TRUE(WaitingFor(ben).empty()) << "the request is answered";
}

TEST_F(FriendsAtTheServer, FullListsTakeNobodyMore) {
  // Cem has to ask while Ben's list still has room, so that a request is there to be accepted when
  // it is full.
  Ask(cem, benId);
  // The rows go straight into the table under ids without an account, as just their number
  // matters: kMost of them fill Ben's list.
  for (int i = 0; i < Friends::kMost; ++i)
    server->database.Change("INSERT INTO friends VALUES(?, ?)", {benId, "friend " + std::to_string(i)});
  EXPECT_TRUE(Ask(ann, benId).friendLimitReached);
  EXPECT_TRUE(Answer(ben, cemId, 1).friendLimitReached);
  // The refused acceptance doesn't use up the request; Ben can still answer it once he has room.
  EXPECT_THAT(WaitingFor(ben), ElementsAre("Cem"));
}

TEST_F(FriendsAtTheServer, FriendsHearWhoComes) {
  BecomeFriends();
  ann.socket->Disconnect();
  // Lets the server notice that Ann has gone, or her return might not count as coming online.
  Play(0.2);
  // Told hands over what has arrived and forgets it. Emptying both phones here means that the
  // checks below see just what Ann's return has caused.
  ben.Told();
  cem.Told();
  ann.Connect();
  EXPECT_THAT(ben.Told(), HasSubstr("FriendOnline"));
  EXPECT_EQ(FromJson<PlayerOnlineResponceData>(ben.pushed).name, "Ann");
  EXPECT_EQ(cem.Told(), "");
}

TEST_F(FriendsAtTheServer, OnlyFriendsWriteAndNothingWrittenGetsLost) {
  // The sender is false on purpose: Ann sends this letter in Cem's name, and the server must put
  // in her own id.
  ChatSendingData letter{.msg = "Hello", .sender = cemId, .receiverId = benId};
  ann.Emit(PersonalChat, ToTree(letter));
  EXPECT_EQ(ann.status, 400);
  BecomeFriends();
  ben.socket->Disconnect();
  Play(0.2);
  auto sent = FromJson<InGameChatResponse>(ann.Emit(PersonalChat, ToTree(letter)));
  EXPECT_EQ(sent.sender, annId) << "whatever the phone says";
  // With the id from the first answer the letter counts as the same one, so sending it again must
  // not store a second copy.
  letter.id = sent.id;
  ann.Emit(PersonalChat, ToTree(letter));  // the first receipt got lost
  ben.Connect();
  // Sends Ben's id whoever asks. Reading doesn't remove a letter, so this can be called
  // repeatedly.
  auto kept = [&](Phone& phone) { return phone.Emit(GetPersonalMessages, ToTree(GetPersonalId{benId})); };
  EXPECT_EQ(kept(ben)[0]["msg"].Text(), "Hello");
  EXPECT_EQ(kept(ben).Size(), 1u);
  EXPECT_EQ(kept(cem).Size(), 0u) << "whatever id is sent";
  // Knowing the id of a letter isn't enough to remove it: Cem's call leaves it in place, and Ben's
  // own call takes it away.
  cem.Emit(RemoveChatMessages, ToTree(RemovePersonalData{{sent.id}}));
  EXPECT_EQ(kept(ben).Size(), 1u);
  ben.Emit(RemoveChatMessages, ToTree(RemovePersonalData{{sent.id}}));
  EXPECT_EQ(kept(ben).Size(), 0u);
}

TEST_F(FriendsAtTheServer, ASharedLinkLeadsToAPageWithItsSender) {
  // The name holds markup, which must reach the page as text: "<b>Ann" has to appear as
  // "&lt;b&gt;Ann".
  ann.Ask("POST", NetworkConstant::updateProfile, ToTree(CPlayerProfileData{.name = "<b>Ann"}));
  auto page = ann.Send({"GET", ann.Server().GetBaseURL() + "/misc/fbshare/" + annId + "/2"});
  EXPECT_EQ(page.status, 200);
  EXPECT_THAT(page.body, HasSubstr("&lt;b&gt;Ann invites you"));
  EXPECT_THAT(page.body, HasSubstr("?code=" + ann.Profile().playerId));
}

// Ann sits in a private room and Ben is her friend, while Cem is a friend of neither.
struct InvitedByFriends : FriendsAtTheServer {
  InvitedByFriends() {
    BecomeFriends();
    ServerGameInit wish;
    // The lobby is taken from the server's own configuration, so the fixture doesn't depend on a
    // fixed id.
    wish.lobbyId = server->configuration.Values().classicLobbies->PRIVATE.CLASSIC->at(0).lobbyId;
    room = FromJson<RoomData>(ann.Emit(CreateRoom, ToTree(wish)));
  }
  // Table and code are made up. The server has to replace them with those of the room the inviter
  // is really in.
  Json Invite(Phone& phone, const std::string& whom) {
    GameInviteData wish{.tableId = "another", .receiverId = whom, .type = 1, .privateCode = "000000"};
    return phone.Emit(GameInvite, ToTree(wish));
  }
  // Names Ann's table whoever replies, so that a reply from someone uninvited can be tried too.
  void Reply(Phone& phone, InviteAnswer answer) {
    phone.Emit(ResponseGameInvite, ToTree(GameInviteResponceData{room.tableId, int(answer)}));
  }
  RoomData room;
};

TEST_F(InvitedByFriends, TheInvitationWaitsUntilItIsAnsweredAndSaysWhatTheRoomIs) {
  EXPECT_EQ(Invite(ann, benId)["name"].Text(), "Ben");
  auto invitation = FromJson<GameInviteNotifyData>(ben.pushed);
  EXPECT_EQ(invitation.privateCode, room.privateCode) << "whatever the phone says";
  EXPECT_EQ(invitation.lobbyId, room.lobbyId);
  // Invitations share the list with friend requests. The two are friends already, so this entry
  // can only be the invitation.
  EXPECT_THAT(WaitingFor(ben), ElementsAre("Ann"));

  Reply(ben, InviteAnswer::Wait);
  EXPECT_THAT(WaitingFor(ben), ElementsAre("Ann"));
  Reply(cem, InviteAnswer::Accept);
  EXPECT_EQ(cem.status, 404) << "nobody invited Cem";
  Reply(ben, InviteAnswer::Accept);
  EXPECT_EQ(FromJson<GameInviteAckData>(ann.pushed).status, int(InviteAnswer::Accept));
  EXPECT_TRUE(WaitingFor(ben).empty());
}

TEST_F(InvitedByFriends, OnlyFriendsAndOnlyIntoARoomThatWaits) {
  Invite(ann, cemId);
  EXPECT_EQ(ann.status, 400);
  Invite(ben, annId);
  EXPECT_EQ(ben.status, 400) << "Ben has no room";
  Invite(ann, benId);
  // Leaving the room withdraws its invitations: the list is empty and a late yes finds nothing to
  // accept.
  ann.Emit(LeaveRoom);
  EXPECT_TRUE(WaitingFor(ben).empty());
  Reply(ben, InviteAnswer::Accept);
  EXPECT_EQ(ben.status, 404);
}

// Ann and Ben play a match, which Ben gives up.
struct AfterAMatch : InvitedByFriends {
  // Ben joins by the private code before Ann starts, so that two players are at the table.
  AfterAMatch() {
    ServerJoinRoom wish;
    wish.privateCode = room.privateCode;
    ben.Emit(JoinRoom, ToTree(wish));
    ann.Emit(StartGame, ToTree(PrivateGameStartEmit{room.tableId, room.privateCode}));
  }
};

TEST_F(AfterAMatch, PlayersHaveMetAndCanReportEachOtherOnce) {
  EXPECT_EQ(ann.Emit(GetRecentFriendList)[0]["name"].Text(), "Ben");
  auto report = [&](Phone& phone, const std::string& whom) {
    phone.Ask("POST", NetworkConstant::reportPlayer, ToTree(ReportData{whom, 1, 0, 0}));
    return phone.status;
  };
  EXPECT_EQ(report(cem, benId), 400) << "they never met";
  EXPECT_EQ(ben.Profile().reportedStatus, 0);
  EXPECT_EQ(report(ann, benId), 200);
  // A second report is accepted but not counted, so reportedStatus stays at 1.
  EXPECT_EQ(report(ann, benId), 200);
  EXPECT_EQ(ben.Profile().reportedStatus, 1);
  EXPECT_EQ(ben.Ask("GET", NetworkConstant::report_popup)["popUpSeen"].Int(), 1);
}

TEST_F(FriendsAtTheServer, TheBoardsRankByStarsAndHoldWhoAsks) {
  BecomeFriends();
  auto player = *server->players.Find(benId);
  // Seven stars put Ben ahead of Ann, who is on the list too because she asks.
  server->players.Book(player, {.stars = 7}, "test");
  auto ask = [&](const char* path) {
    return FromJson<Leaderboard::Data>(
        ann.Ask("POST", path, Json::MakeObject({{"fbIdArray", Json::MakeArray()}})));
  };
  auto friends = ask(NetworkConstant::FriendsLeaderboardList);
  ASSERT_EQ(friends.friendLBList.size(), 2u);
  EXPECT_EQ(friends.friendLBList[0].name, "Ben");
  EXPECT_TRUE(friends.globalLBList.empty());
  auto world = ask(NetworkConstant::GlobalLeaderboardList).globalLBList;
  EXPECT_EQ(world.back()._userId, annId);
  // Ann closes the list even if her true place is far below the row above. With 3 rows her rank
  // must be at least 3, and it may be 500.
  EXPECT_GT(world.back().rank, int(world.size()) - 1);
  EXPECT_TRUE(std::ranges::is_sorted(world, {}, &Leaderboard::LeaderboardDataRoot::rank));
}

TEST_F(FriendsAtTheServer, WithAsManyStarsReadTheSamePlaceOnBothPhones) {
  BecomeFriends();
  Json nobodyElse = Json::MakeObject({{"fbIdArray", Json::MakeArray()}});
  for (Phone* phone : {&ann, &ben}) {
    Json board = phone->Ask("POST", NetworkConstant::FriendsLeaderboardList, nobodyElse);
    // Equal stars share a place, so both rows say 1 rather than 1 and 2, whichever phone asks.
    for (auto& row : FromJson<Leaderboard::Data>(board).friendLBList) EXPECT_EQ(row.rank, 1) << row.name;
  }
}

TEST_F(FriendsAtTheServer, AnInvitedNewcomerPaysBothOnceTheyHavePlayed) {
  Phone newcomer(*this);
  CPlayerLoginData login;
  login.RC = ann.Profile().playerId;
  newcomer.Login(login);
  EXPECT_EQ(ann.Ask("GET", NetworkConstant::referrals_list).Size(), 0u);
  auto player = *server->players.FindBy(Account::device, newcomer.device);
  // Counted directly instead of through a match, and twice, since a second match must not make a
  // second entry.
  CountReferral(*server, player);
  CountReferral(*server, player);
  auto list = ann.Ask("GET", NetworkConstant::referrals_list);
  ASSERT_EQ(list.Size(), 1u);
  for (Phone* phone : {&ann, &newcomer}) {
    int64_t coins = phone->Profile().coins;
    Json claim = ToTree(CClaimReferReward{list[0]["RID"].Text()});
    Json first = phone->Ask("POST", NetworkConstant::claim_referral_reward, claim);
    // The repeat gets the same answer as the first claim, and the balance read beforehand shows
    // that the coins came once.
    EXPECT_EQ(phone->Ask("POST", NetworkConstant::claim_referral_reward, claim), first);
    EXPECT_EQ(phone->Profile().coins, coins + first["R"]["coins"].Int());
    EXPECT_GT(first["R"]["coins"].Int(), 0);
  }
  // The reward exists, but Ben is neither the one who invited nor the newcomer.
  ben.Ask("POST", NetworkConstant::claim_referral_reward, ToTree(CClaimReferReward{list[0]["RID"].Text()}));
  EXPECT_EQ(ben.status, 404);
}

}  // namespace
