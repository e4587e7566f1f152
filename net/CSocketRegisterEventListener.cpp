/*
 * Hands the server's pushes to whoever registered for them. RegisterEvent subscribes to every
 * event of the table once; Receive then looks up the event's living receivers, asks IsKeptBack
 * whether the push may be shown now, and calls their handlers. The events of a private room can
 * arrive before its screen has registered, so for that receiver alone the push is held for a while
 * and delivered late.
 */
#include "net/CSocketRegisterEventListener.h"

#include "account/AccountDeleteHandler.h"
#include "account/AppNotices.h"
#include "app/ScreenFlow.h"
#include "base/Log.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"

COMPONENT(CSocketRegisterEventListener);

using enum ESocketCallType;

// What can keep a push back, in the order in which it is looked at: maintenance (M), a blocked player (B), a
// forced update (F), and an account being deleted or nobody logged in (D), which the log tells with the word.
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
    {Notifications, "DMBF", "Notification"},
    {OmpPlayersJoin},
    {PlayerJoinedOmp},
    {StartGame},
    {FriendOnline, "MBFD", "OnFriendOnline"},
    {NoPlayerFound},
    {RematchNotification},
    {ResponseGameInvite, "BFD", "GameInviteNotify"},
    {AutoLogoutResponce, "MBF"},
    {AddFriendResponse, "MBFD", "AddFriendRequestResponse"},
    {AddFriendRequestAcknowledge, "MBFD", "AddFriendResponceResult"},
    {GameInvite, "MBFD", "GameInviteNotify"},
    {JoinRoom},
    {PersonalChat, "MBFD", "chat"},
    {UserMultipleLogin},
    {LeaveRoom},
    {InGameChat},
};

namespace {

constexpr double kPatience = 10;  // for the private room's screen
constexpr int kBlocked = 2;

// Why the push can't be shown now; empty when it can.
std::string Obstacle(char kind, const std::string& word) {
  // May be null, in which case neither a forced update nor the login screen is taken to be
  // showing.
  auto flow = ScreenFlow::Instance();
  switch (kind) {
    case 'M':
      return AppNotices::Is_UnderMaintainance() ? "Game is Under Maintainance" : "";
    case 'B':
      return ThePlayer().reportedStatus == kBlocked ? "User is blocked" : "";
    case 'F':
      return flow && flow->IsCurrentActivePop(EPopup::FORCE_UPDATE) ? "Force Update is On" : "";
    // Any letter but M, B and F ends here, so a mistyped one in the table acts as D.
    default:
      bool isAway = AccountDeleteHandler::Instance()->AccountDeletionProgressShow() ||
                    (flow && flow->CurrentActiveScreen() == "LoginScreen");
      return isAway ? "AccountDeletionProgressShow in Progress NO " + word : "";
  }
}

bool IsForPrivateRoom(ESocketCallType event) {
  return event == JoinRoom || event == LeaveRoom || event == PlayerLeft;
}

}  // namespace

void CSocketRegisterEventListener::Register(PushReceiver receiver, ESocketCallType event,
                                            SocketCallback handler) {
  // There is one handler for each pair of event and receiver; registering again replaces the
  // earlier one.
  receivers[event][receiver] = std::move(handler);
}

void CSocketRegisterEventListener::Unregister(PushReceiver receiver) {
  for (auto& [event, waiting] : receivers) waiting.erase(receiver);
}

void CSocketRegisterEventListener::RegisterEvent() {
  // The rows are captured by reference, which holds because the table is static and outlives each
  // callback.
  for (const Push& push : kPushes)
    SocketController::AddRegisterEvent(
        push.event, SocketCallback(this, [this, &push](const std::string& text) { Receive(push, text); }));
}

bool CSocketRegisterEventListener::IsKeptBack(const Push& push) {
  // The first obstacle ends the search, so the order of letters decides what the log says. For
  // "DMBF" on the login screen during maintenance it tells of the account and not of the
  // maintenance.
  for (const char* kind = push.obstacles; *kind; ++kind)
    if (std::string why = Obstacle(*kind, push.word); !why.empty()) {
      Log::Info("{}", why);
      return true;
    }
  return false;
}

void CSocketRegisterEventListener::Receive(const Push& push, const std::string& text) {
  // A copy: who receives may leave, or bring others.
  auto waiting = receivers[push.event];
  // Handlers whose owner is gone don't count as waiting, so the checks below see only those who
  // can still be called.
  std::erase_if(waiting, [](auto& receiver) { return !receiver.second.IsAlive(); });
  // Only the missing screen is waited for; other receivers of the same event get it at once,
  // further down. The late delivery doesn't pass through IsKeptBack, so obstacles given to these
  // three events in the table wouldn't hold there.
  if (IsForPrivateRoom(push.event) && !waiting.contains(PushReceiver::PrivateRoomSearchingScreen))
    WaitForPrivateRoomSearchingScreen(push.event, text);
  else if (waiting.empty())
    Log::Info("nobody waits for {}", NameOf(push.event));
  if (waiting.empty() || IsKeptBack(push)) return;
  for (auto& [receiver, handler] : waiting) handler(text);
}

// The text is taken by value, since the routine goes on after Receive has returned and its
// argument is gone.
Routine CSocketRegisterEventListener::WaitForPrivateRoomSearchingScreen(ESocketCallType event,
                                                                        std::string text) {
  double start = Of<Stage>().Time();
  Log::Info("Waiting for Private Room Searching Screen at : {}", start);
  // A reference, unlike the copy in Receive: the screen that registers during the wait has to show
  // up in it.
  auto& waiting = receivers[event];
  co_await Until([&] {
    return waiting.contains(PushReceiver::PrivateRoomSearchingScreen) ||
           Of<Stage>().Time() - start > kPatience;
  });
  auto found = waiting.find(PushReceiver::PrivateRoomSearchingScreen);
  // The patience ran out and the push is dropped.
  if (found == waiting.end()) co_return;
  Log::Info("Found Private Room Searching Screen at : {}", Of<Stage>().Time());
  // Copied before the call, because the handler may unregister its screen and so destroy the
  // stored function while it runs.
  SocketCallback deliver = found->second;
  deliver(text);
}
