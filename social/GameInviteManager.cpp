/*
 * Carries invitations to private rooms and friend requests between the socket and the player.
 * Going out, Challenge finds the way to a room and SendInvitation sends and notes when the friend
 * may be invited again. Coming in, a push waits in arrived until the list of requests has been
 * fetched; OnList then hands on those still listed, and AskPlayer puts the question as a popup or
 * a banner. The player's choice goes through Answer, and a yes through Join as well, to Tell,
 * which informs the server and enters the room. The lists in FriendLists are shared with the
 * screens.
 */
#include "social/GameInviteManager.h"

#include <cmath>

#include "ads/mediation/AdController.h"
#include "app/CSocketRegisterEventListener.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/Settings.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/setup/AskingForSeat.h"
#include "match/setup/Bet.h"
#include "match/setup/PrivateRoomRequest.h"
#include "menu/CurrencyWays.h"
#include "menu/MenuTap.h"
#include "net/SocketController.h"
#include "net/SocketReply.h"
#include "social/FriendBanner.h"
#include "social/FriendRequests.h"
#include "social/GameChallengeNotification.h"
#include "social/InvitedMatch.h"

COMPONENT(GameInviteManager);

namespace {

// The first two go out as the type of an invitation. kGone is a reply status that Tell treats like
// success: the request leaves the list.
constexpr int kGameFriend = 1, kFacebookFriend = 2, kGone = 404;
// kLocked is added to the loop's clock when an invitation is sent: a friend invited at 100 can be
// invited again at 160.
constexpr double kPatience = 8, kLocked = 60;
constexpr double kArrives = 1, kAsks = 15;  // an invitation, and for how long
constexpr const char* kYes = "icons/check-badge";

void Say(const char* message) {
  ToastManager::Instance()->ShowToast(message);
}

// Somebody on both lists counts as a game friend, and so does somebody on neither. They are then
// invited by their user id, which needs no entry in the lists.
int KindOf(const std::string& userId) {
  auto& lists = OfPlayer<FriendLists>();
  return lists.IsFacebookFriend(userId) && !lists.IsGameFriend(userId) ? kFacebookFriend : kGameFriend;
}

}  // namespace

void GameInviteManager::OnStart() {
  using enum ESocketCallType;
  // Each push of this manager is registered under the same receiver and told apart by its event.
  auto take = [](ESocketCallType event, SocketCallback handler) {
    CSocketRegisterEventListener::Instance()->Register(PushReceiver::GameInviteManager, event, handler);
  };
  take(GameInvite, {this, &GameInviteManager::GameInviteNotify});
  take(ResponseGameInvite, {this, &GameInviteManager::GameInviteAck});
  take(AddFriendResponse, {this, &GameInviteManager::AddFriendRequestResponse});
  take(AddFriendRequestAcknowledge, {this, &GameInviteManager::AddFriendResponceResult});
  // The event has to carry code, table, friend and kind in the order of SendInvitation's
  // parameters.
  EventManager::Instance()->RegisterEvent(EInivte::SetInviteData,
                                          Handler(this, &GameInviteManager::SendInvitation));
  // GameInviteNotify merely stores an invitation and fetches. Without this handler nobody would be
  // asked.
  FriendRequests::Instance()->onList += Handler(this, &GameInviteManager::OnList);
}

// --- Inviting ---

void GameInviteManager::Challenge(const std::string& userId) {
  if (TellIfOffline()) return;
  auto& room = TheMatch().roomTableId;
  // In a private room the code and the table are at hand, so the invitation goes out at once,
  // without a change of screen.
  if (IsIn(EScene::Ludo) && !room.privateCode.empty())
    return SendInvitation(room.privateCode, room.tableId, userId, KindOf(userId));
  // From other scenes the friend's id travels along to the menu, where the challenge can go on.
  if (!IsIn(EScene::Menu)) return CurrencyWays::GoToMenu({.challenge = userId});
  ScreenFlow::Instance()->checkForPopupClose();
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::PRIVATE_MODE);
  EventManager::Instance()->ExecuteEvent(EInivte::SendInvite, userId, KindOf(userId));
}

// Rounds up, so 0.2 seconds left still count as 1, and 0 means that the wait is really over.
// Entries whose time has passed stay in the map and would give negative numbers, hence the lower
// bound. Whoever was not invited gives 0.
int GameInviteManager::SecondsUntilNextInvitation(const std::string& userId) const {
  auto& invited = OfPlayer<FriendLists>().gfInviteList;
  auto found = invited.find(userId);
  return found == invited.end() ? 0 : std::max(0, int(std::ceil(found->second - TheLoop().Now())));
}

void GameInviteManager::SendInvitation(std::string privateCode, std::string tableId, std::string userId,
                                       int kind) {
  auto answered = [this, userId](const std::string& answer) {
    auto reply = FromJson<GameInviteSentData>(answer);
    if (reply.status == SocketStatus::Done) {
      FriendBanner::Show({.who = Person::Of(reply.data), .term = "513", .mark = kYes});
      return;
    }
    // A failed invitation lifts the lock, so the player can try again without waiting for the
    // minute to end.
    OfPlayer<FriendLists>().gfInviteList.erase(userId);
    Say("Something Went Wrong");
    FriendRequests::Instance()->Fetch(ListType::GameFriend);  // perhaps they are none any more
  };
  // Locked before sending, so that a failure, however soon it is told, finds the entry to erase.
  // The other way round it could leave the friend locked.
  OfPlayer<FriendLists>().gfInviteList[userId] = TheLoop().Now() + kLocked;
  auto& match = TheMatch();
  auto who = OfPlayer<FriendLists>().Friend(userId);
  // A Facebook friend is addressed by their Facebook id if the lists know them, else by user id.
  // The lobby is added further down only if one is selected.
  GameInviteData invitation{.tableId = tableId,
                            .receiverId = kind == kFacebookFriend && who ? who->facebookId : userId,
                            .type = kind,
                            .mode = std::to_string(int(match.playerTap.SubModeType)),
                            .privateCode = privateCode};
  if (auto& lobby = match.selectedLobbyData) invitation.lobbyId = std::to_string(lobby->lobbyId);
  SocketController::Emit(ESocketCallType::GameInvite, invitation, SocketCallback(this, answered), kPatience);
}

// The status here is the friend's InviteAnswer, not the success of a call. A number that is not in
// the table shows no banner.
void GameInviteManager::GameInviteAck(const std::string& push) {
  constexpr struct {
    InviteAnswer answer;
    const char *term, *mark;
  } kNews[] = {{InviteAnswer::Wait, "891", "icons/clock"},
               {InviteAnswer::Accept, "892", kYes},
               {InviteAnswer::Reject, "893", nullptr}};
  auto reply = FromJson<GameInviteAckData>(push);
  for (auto& [answer, term, mark] : kNews)
    if (int(answer) == reply.status)
      FriendBanner::Show({.who = Person::Of(reply), .term = term, .mark = mark});
}

// --- Being invited ---

void GameInviteManager::GameInviteNotify(const std::string& push) {
  // Kept twice: in arrived for the question, and in the requests so that the player can find it
  // there at once. Should the fetch leave the list as it is, this entry lets the invitation pass
  // OnList.
  arrived.push_back(FromJson<RequestResponceData>(push));
  OfPlayer<FriendLists>().requests.push_back(arrived.back());
  FriendRequests::Instance()->Fetch(ListType::Request);
}

// A phone that was asleep hears of rooms that have closed since.
void GameInviteManager::OnList(ListType list, bool) {
  if (list != ListType::Request) return;
  auto& open = OfPlayer<FriendLists>().requests;
  // The exchange empties arrived before the walk, so a later list event can't ask about the same
  // invitation again. Those whose table is no longer listed are dropped here.
  for (auto& one : std::exchange(arrived, {}))
    if (std::ranges::count(open, one.tableId, &RequestResponceData::tableId) > 0)
      CallLater(kArrives, &GameInviteManager::AskPlayer, one);
}

// Over a board that is played on, a popup would keep everybody waiting. Whoever is in a city finds it later,
// among the requests.
void GameInviteManager::AskPlayer(RequestResponceData invitation) {
  // Checked again on each try: behind an ad this method calls itself every second, and meanwhile
  // the switch or the scene may have changed. With the switch off nothing is asked, and the
  // request stays in the list.
  if (!Of<Settings>().notifOn) return;
  // Under an ad the time to answer would pass unseen.
  if (AdController::CoversScreen()) return CallLater(kArrives, &GameInviteManager::AskPlayer, invitation);
  if (IsIn(EScene::Menu)) return GameChallengeNotification::Ask(invitation);
  if (!IsIn(EScene::Ludo)) return;
  // The handlers keep copies of the invitation, since they run long after this call has ended.
  auto answers = [&](InviteAnswer answer) {
    return HandlerOf<>(this, [this, invitation, answer] { Answer(invitation, answer); });
  };
  FriendBanner::Show({.who = Person::Of(invitation),
                      .term = "invite.wants",
                      .bet = BetOf(invitation),
                      .accept = answers(InviteAnswer::Accept),
                      .wait = answers(InviteAnswer::Wait),
                      .reject = answers(InviteAnswer::Reject),
                      .stays = kAsks});
}

// Wait and Reject go straight to Tell. A yes must first pass account and bet, so that nobody is
// asked to leave a match for a room they couldn't enter. A match at its result has nothing left to
// lose and needs no question.
void GameInviteManager::Answer(const RequestResponceData& invitation, InviteAnswer answer) {
  if (TellIfOffline()) return;
  if (answer != InviteAnswer::Accept) return Tell(invitation, answer);
  if (!MayOpen(Needs::Account) || !CanBet(BetOf(invitation))) return;
  auto match = LudoController::Instance();
  if (match && !match->IsAtResult()) return GameSceneInvite::Ask(invitation);
  Join(invitation);
}

// Whoever is on the way begins nothing else, or they would be taken out of that.
void GameInviteManager::Join(const RequestResponceData& invitation) {
  auto& seat = OfPlayer<AskingForSeat>();
  // A second yes while the first is on its way ends here without a word. Begin comes before Tell,
  // because Tell's handler ends it.
  if (seat.IsOn()) return;
  seat.Begin();
  Tell(invitation, InviteAnswer::Accept);
}

void GameInviteManager::Tell(const RequestResponceData& invitation, InviteAnswer answer) {
  // Copies the invitation, as the caller's may be gone by the time of the reply.
  auto answered = [=, this](const std::string& reply) {
    // Whatever came of it: the friend may have heard yes, and where it is too late, the room itself says why.
    if (answer == InviteAnswer::Accept) {
      // Ended before the status is looked at: were it left on after a failure, Join would turn
      // down later invitations.
      OfPlayer<AskingForSeat>().End();
      PrivateRoomRequest::Instance()->JoinRoomCall(invitation.privateCode, {}, {}, invitation._userId);
    }
    int status = FromJson<SocketReply<Json>>(reply).status;
    if (status != SocketStatus::Done && status != kGone) {
      if (answer != InviteAnswer::Accept) Say("Something Went Wrong");
      return;
    }
    // A request that is to wait stays in the list, so nothing has changed for it.
    if (answer == InviteAnswer::Wait) return;
    std::erase_if(OfPlayer<FriendLists>().requests,
                  [&](auto& one) { return one.tableId == invitation.tableId; });
    // Raised by hand, so open lists are drawn anew without asking the server.
    FriendRequests::Instance()->onList(ListType::Request, true);
  };
  SocketController::Emit(ESocketCallType::ResponseGameInvite,
                         GameInviteResponceData{invitation.tableId, int(answer)},
                         SocketCallback(this, answered), kPatience);
}

// --- Becoming friends ---

void GameInviteManager::AddFriendRequestResponse(const std::string& push) {
  auto who = FromJson<AddFriendId>(push);
  // Entered before the server's list comes, so the question below already has a request to go with
  // it.
  OfPlayer<FriendLists>().requests.push_back({.type = kFriendRequest,
                                              .name = who.name,
                                              .pImg = who.pImg,
                                              ._userId = who.friendId,
                                              .equippedItem = who.equippedItem});
  FriendRequests::Instance()->Fetch(ListType::Request);
  // In these two scenes no banner is shown; the request waits in the list.
  if (IsIn(EScene::Map) || IsIn(EScene::Business)) return;
  auto answers = [&](bool isAccepted) {
    return HandlerOf<>(
        this, [id = who.friendId, isAccepted] { FriendRequests::Instance()->Answer(id, isAccepted); });
  };
  auto question = FriendBanner::Show({.who = Person::Of(who),
                                      .term = "invite.befriends",
                                      .accept = answers(true),
                                      .reject = answers(false)});
  // Show can return nothing, and then there is nothing to close later.
  if (!question) return;
  auto closeIfSettled = [question, id = who.friendId](ListType, bool) {
    if (!OfPlayer<FriendLists>().IsAskedBy(id)) question->Close();
  };
  // Tied to the banner, not to this manager. It closes once the person no longer waits for an
  // answer, for instance when they got one in the list of requests.
  FriendRequests::Instance()->onList += {question.get(), closeIfSettled};
}

void GameInviteManager::AddFriendResponceResult(const std::string& push) {
  auto answer = FromJson<ResponceFriendId>(push);
  // Action 1 is a yes, and anything else counts as a no. Either way the request is no longer
  // pending, so it leaves the sent ones.
  bool isFriend = answer.actionType == 1;
  std::erase(OfPlayer<FriendLists>().friendRequestSendList, answer.friendId);
  for (ListType list : {ListType::GameFriend, ListType::Request}) FriendRequests::Instance()->Fetch(list);
  EventManager::Instance()->ExecuteEvent(EClientEvent::FRIEND_REQUEST, answer);
  FriendBanner::Show(
      {.who = Person::Of(answer), .term = isFriend ? "888" : "889", .mark = isFriend ? kYes : nullptr});
}
