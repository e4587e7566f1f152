/*
 * Turns the clients' calls about friends into operations on Friends, and tells the other side over
 * the live connection. Ask and Answer check the limits, let Friends change the tables and then
 * push the outcome; the lists are built by Rows from the accounts that Friends finds. When a
 * player comes online, TellFriends informs friends from the table and from Facebook alike.
 */
#include <algorithm>

#include "server/Friends.h"
#include "server/GameServer.h"
#include "social/FriendRecords.h"

// Friends: who they are, asking somebody to become one, and hearing when they come.

namespace {

constexpr int kRecent = 20, kAccept = 1;
constexpr const char* kRemove = "0";

// Who is online comes first.
template <class Row>
std::vector<Row> Rows(GameServer& server, const std::vector<PlayerAccount>& players) {
  std::vector<Row> rows;
  for (auto& player : players) {
    rows.push_back(SeenByOthers<Row>(player));
    rows.back().isOnline = server.live.IsOnline(player.id);
  }
  // Stable, so the order given by the caller survives within both groups: A offline, B online, C
  // online becomes B, C, A.
  std::ranges::stable_partition(rows, &Row::isOnline);
  return rows;
}

Json List(Call& call) {
  return ToTree(Rows<Request>(call.server, Friends(call.server, call.player).All()));
}

Json Recent(Call& call) {
  auto met = Friends(call.server, call.player).Met();
  // Met gives the latest first, so the cut drops those met longest ago.
  if (met.size() > kRecent) met.resize(kRecent);
  return ToTree(Rows<Request>(call.server, met));
}

Json OnFacebook(Call& call) {
  Friends friends(call.server, call.player);
  // The names must be stored before OnFacebook is asked, as it reads the stored list. A named
  // player shows up once both have named each other, or if they are friends anyway.
  friends.NameOnFacebook(call.Body<FacebookIdListData>().fbIdArray);
  return ToTree(Rows<FaceBookUserIdData>(call.server, friends.OnFacebook()));
}

// By the player's number too, as others read it out.
std::optional<PlayerAccount> Named(GameServer& server, const std::string& id) {
  // An id wins over a number. A deleted player is treated like one who doesn't exist.
  auto found = server.players.Find(id);
  if (!found) found = server.players.FindByNumber(id);
  return found && found->state != ACCOUNT_STATE::DELETED ? found : std::nullopt;
}

void TellAnswer(GameServer& server, const std::string& asker, const PlayerAccount& asked, int actionType) {
  auto told = SeenByOthers<ResponceFriendId>(asked);
  told.friendId = asked.id;
  told.actionType = actionType;
  server.live.Push(asker, ESocketCallType::AddFriendRequestAcknowledge, told);
}

Json Ask(Call& call) {
  std::string id = call.Body<AddFriendId>().friendId;
  auto& server = call.server;
  FriedRequestSentData answer{.timeStamp_uts = server.Now()};
  Friends friends(server, call.player);
  // Such a player is known by the seat kept in met. The call ends here with a plain answer: no
  // request is stored and nobody is told.
  if (friends.MetStranger(id)) return ToTree(answer);  // who never says yes
  auto other = Named(server, id);
  if (!other) throw Refusal("there is no such player", 404);
  if (other->id == call.player.id) throw Refusal("nobody is their own friend");
  constexpr int kFriends = 409;
  if (friends.IsFriend(other->id)) throw Refusal("they are friends already", kFriends);
  // Both lists need room, because asking somebody who has already asked makes them friends right
  // away.
  if (friends.IsFull() || Friends(server, *other).IsFull()) {
    answer.friendLimitReached = true;
    answer.message = friends.IsFull() ? "friends.full" : "friends.other-full";
    return ToTree(answer);
  }
  // Must be read before friends.Ask, which accepts a waiting request and deletes it; afterwards
  // HasAsked would say no and the wrong messages would go out.
  answer.areFriends = Friends(server, *other).HasAsked(call.player.id);
  // Friendship was ruled out above, so false means that the same request is still waiting.
  if (!friends.Ask(other->id)) throw Refusal("that player was asked before");
  // When the two requests met, both players hear of an acceptance; otherwise the other one hears
  // of a new request.
  if (answer.areFriends) {
    TellAnswer(server, other->id, call.player, kAccept);
    TellAnswer(server, call.player.id, *other, kAccept);
  } else {
    auto told = SeenByOthers<AddFriendId>(call.player);
    told.friendId = call.player.id;
    server.live.Push(other->id, ESocketCallType::AddFriendResponse, told);
  }
  return ToTree(answer);
}

Json Answer(Call& call) {
  auto wish = call.Body<ResponceFriendId>();
  auto& server = call.server;
  FriedRequestSentData answer{.timeStamp_uts = server.Now()};
  Friends friends(server, call.player);
  auto asker = server.players.Find(wish.friendId);
  bool isAccepted = wish.actionType == kAccept;
  // The request is gone after the first acceptance, so without this a repeated one would be
  // refused with 404.
  if (isAccepted && asker && friends.IsFriend(asker->id)) return ToTree(answer);  // the first answer was lost
  // The limit matters just for accepting; a player with a full list can still decline. The request
  // stays, so it can be accepted once there is room.
  if (isAccepted && (friends.IsFull() || (asker && Friends(server, *asker).IsFull()))) {
    answer.friendLimitReached = true;
    answer.message = friends.IsFull() ? "friends.full" : "friends.other-full";
    return ToTree(answer);
  }
  // Answer deletes the request and, if accepted, joins the two; false means there was none.
  if (!asker || !friends.Answer(asker->id, isAccepted)) throw Refusal("that player doesn't ask", 404);
  TellAnswer(server, asker->id, call.player, wish.actionType);
  return ToTree(answer);
}

Json Remove(Call& call) {
  auto wish = call.Body<CAckData>();
  if (wish.actionType != kRemove) throw Refusal("friends can only be removed");
  // Ends it for both sides. Removing somebody who isn't a friend changes nothing and is no error.
  Friends(call.server, call.player).Remove(wish.friendId);
  return {};
}

void TellFriends(GameServer& server, const std::string& id) {
  auto player = server.players.Find(id);
  if (!player) return;
  auto told = SeenByOthers<PlayerOnlineResponceData>(*player);
  told._id = player->id;
  told._fbid = player->profile.bindAccount.facebookId;
  Friends friends(server, *player);
  auto hear = friends.All();
  // Someone can be a friend in both ways, so those already in the list are skipped and hear of it
  // once.
  for (auto& other : friends.OnFacebook())
    if (std::ranges::find(hear, other.id, &PlayerAccount::id) == hear.end()) hear.push_back(other);
  for (auto& other : hear) server.live.Push(other.id, ESocketCallType::FriendOnline, told);
}

}  // namespace

Feature FriendFeature(GameServer& server) {
  using enum ESocketCallType;
  return {{
              {"GET", NetworkConstant::gameFriendList, List},
              {"POST", NetworkConstant::acknowledgeRequest, Remove},
          },
          {
              {AddFriend, Ask},
              {AddFriendRequestResponce, Answer},
              {GetRecentFriendList, Recent},
              {GetFacebookFriendUserid, OnFacebook},
          },
          [&server](const std::string& player, bool isOnline) {
            // Going offline isn't announced. The server is held by reference and has to outlive
            // the feature.
            if (isOnline) TellFriends(server, player);
          }};
}
