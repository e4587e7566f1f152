#pragma once

#include <functional>
#include <map>

#include "engine/core/Singleton.h"
#include "net/SocketController.h"

// Who takes what the server pushes. When several want the same push, they get it in this order.
enum class PushReceiver {
  OnlineEventReceiver,
  PlayerJoinedEventController,
  OnlineSearchingScreen,
  PrivateRoomSearchingScreen,
  OnlineResultScreen,
  InGameNotifications,
  FriendOnlineNotificationManager,
  GameInviteManager,
  PersonalChatManager,
  LoginManager,
  AthenticationFailerHandler,
};

// Hands every push of the server to whoever waits for it just now; what nobody waits for is dropped. Friends
// and notices don't reach a player who couldn't answer them, and a private room's pushes wait a while for its
// screen.
class CSocketRegisterEventListener : public WholeRun<CSocketRegisterEventListener> {
 public:
  // Takes the place of whoever was this receiver of the push before.
  void Register(PushReceiver receiver, ESocketCallType event, SocketCallback handler);
  void Unregister(PushReceiver receiver);
  // Whether the player is being asked about the account: then friends and notices don't reach them.
  std::function<bool()> hasToDecide = [] { return false; };

 private:
  struct Push {
    ESocketCallType event;
    unsigned obstacles = 0;
    const char* word = "";
  };
  static const Push kPushes[];

  void OnInstance() override { RegisterEvent(); }
  void RegisterEvent();
  void Receive(const Push& push, const std::string& text);
  static bool IsKeptBack(const Push& push);
  Routine WaitForPrivateRoomSearchingScreen(ESocketCallType event, std::string text);

  std::map<ESocketCallType, std::map<PushReceiver, SocketCallback>> receivers;
};
