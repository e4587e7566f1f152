/*
 * Subscribes to the pushes in kPushes and passes each to the handlers registered for it, in the
 * order of PushReceiver. Receive first removes dead handlers, then stops if nobody waits or if one
 * of the push's obstacles holds. A private room's push has a second way besides: when the
 * searching screen isn't registered yet, a routine keeps the text for it, while the other
 * receivers get theirs at once.
 */
#include "app/CSocketRegisterEventListener.h"

#include "app/AppNotices.h"
#include "app/ScreenFlow.h"
#include "base/Log.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"

COMPONENT(CSocketRegisterEventListener);

using enum ESocketCallType;

namespace {

constexpr double kPatience = 10;  // for the private room's screen

// What can keep a push back. Away is who has to decide about the account first, or isn't logged in.
enum Obstacle : unsigned { Maintenance = 1, Blocked = 2, ForcedUpdate = 4, Away = 8, Any = 15 };

// Why the push can't be shown now; empty when it can. The log calls the push by the word.
std::string Obstruction(unsigned obstacles, const std::string& word) {
  auto flow = ScreenFlow::Instance();
  // This is worked out before the obstacles are looked at, so hasToDecide is called even for a
  // push without any and must not be an empty function.
  bool isAway = CSocketRegisterEventListener::Instance()->hasToDecide() ||
                (flow && flow->IsOn(ESplashScreens::LOGIN, EMenuScreens::LOGIN));
  if ((obstacles & Maintenance) && AppNotices::Is_UnderMaintainance()) return "Game is Under Maintainance";
  if ((obstacles & Blocked) && ThePlayer().IsBlocked()) return "User is blocked";
  if ((obstacles & ForcedUpdate) && AppNotices::IsForceUpdateOn()) return "Force Update is On";
  if ((obstacles & Away) && isAway) return "AccountDeletionProgressShow in Progress NO " + word;
  return "";
}

bool IsForPrivateRoom(ESocketCallType event) {
  return event == JoinRoom || event == LeaveRoom || event == PlayerLeft;
}

}  // namespace

// An entry with the event alone has obstacles 0 and is never kept back. Any & ~Maintenance is 15 -
// 1 = 14, so the answer to an invitation arrives during maintenance too; Any & ~Away is 15 - 8 =
// 7, so a logout also reaches someone at the login screen.
const CSocketRegisterEventListener::Push CSocketRegisterEventListener::kPushes[] = {
    {RollDice},
    {UserAction},
    {TurnSkip},
    {PlayerLeft},
    {FetchResult},
    {AutoDisable},
    {AutoEnable},
    {Rematch},
    {PlayerWon},
    {RematchTimerStart},
    {Notifications, Any, "Notification"},
    {OmpPlayersJoin},
    {PlayerJoinedOmp},
    {StartGame},
    {FriendOnline, Any, "OnFriendOnline"},
    {NoPlayerFound},
    {RematchNotification},
    {ResponseGameInvite, Any & ~Maintenance, "GameInviteNotify"},
    {AutoLogoutResponce, Any & ~Away},
    {AddFriendResponse, Any, "AddFriendRequestResponse"},
    {AddFriendRequestAcknowledge, Any, "AddFriendResponceResult"},
    {GameInvite, Any, "GameInviteNotify"},
    {JoinRoom},
    {PersonalChat, Any, "chat"},
    {UserMultipleLogin},
    {LeaveRoom},
    {InGameChat},
};

void CSocketRegisterEventListener::Register(PushReceiver receiver, ESocketCallType event,
                                            SocketCallback handler) {
  receivers[event][receiver] = std::move(handler);
}

void CSocketRegisterEventListener::Unregister(PushReceiver receiver) {
  // Only the inner entries go. The map of each push must stay, because a waiting routine holds a
  // reference to it.
  for (auto& [event, waiting] : receivers) waiting.erase(receiver);
}

void CSocketRegisterEventListener::RegisterEvent() {
  // The handlers keep a reference to their push, which works because kPushes is static.
  for (const Push& push : kPushes)
    SocketController::AddRegisterEvent(
        push.event, SocketCallback(this, [this, &push](const std::string& text) { Receive(push, text); }));
}

bool CSocketRegisterEventListener::IsKeptBack(const Push& push) {
  std::string why = Obstruction(push.obstacles, push.word);
  if (!why.empty()) Log::Info("{}", why);
  return !why.empty();
}

void CSocketRegisterEventListener::Receive(const Push& push, const std::string& text) {
  std::erase_if(receivers[push.event], [](auto& receiver) { return !receiver.second.IsAlive(); });
  auto waiting = receivers[push.event];  // a copy: who receives may leave, or bring others
  if (IsForPrivateRoom(push.event) && !waiting.contains(PushReceiver::PrivateRoomSearchingScreen))
    WaitForPrivateRoomSearchingScreen(push.event, text);
  else if (waiting.empty())
    Log::Info("nobody waits for {}", NameOf(push.event));
  if (waiting.empty() || IsKeptBack(push)) return;
  for (auto& [receiver, handler] : waiting) handler(text);
}

// The text is taken by value, since the routine outlives the call that brought it. Each push waits
// by itself, and a screen that registers after its 10 seconds doesn't get it.
Routine CSocketRegisterEventListener::WaitForPrivateRoomSearchingScreen(ESocketCallType event,
                                                                        std::string text) {
  double start = Of<Stage>().Time();
  Log::Info("Waiting for Private Room Searching Screen at : {}", start);
  auto& waiting = receivers[event];
  co_await Until([&] {
    return waiting.contains(PushReceiver::PrivateRoomSearchingScreen) ||
           Of<Stage>().Time() - start > kPatience;
  });
  auto found = waiting.find(PushReceiver::PrivateRoomSearchingScreen);
  if (found == waiting.end()) co_return;
  Log::Info("Found Private Room Searching Screen at : {}", Of<Stage>().Time());
  // A copy, because the handler may unregister its receiver and so destroy the entry it was called
  // from.
  SocketCallback deliver = found->second;
  deliver(text);
}
