#pragma once

// The keys of the event bus that features in different rooms raise for each other, with what they carry.

enum class EMenuUI {
  SELECTFOOTERBUTTON = 0,    // tab (int), play the click (bool)
  DESELECTFOOTERBUTTON = 1,  // tab (int)
  RESETFOOTER = 2,           // tab (int)
  SHOWFOOTER = 3,            // shown (bool)
  UPDATEKILLCOUNT = 4,
  UPDATECOINANDGEMS = 5,
  SELECTAVATAR = 6,
  DESELECTAVATAR = 7,
  SETPROFILEPIC = 8,
  SETFBFRIENDDATA = 9,
  UPDATECHALLENGEDATA = 10,
  LEAVEPRIVATEROOM = 11,  // back to the menu (bool)
  UPDATEPRIVATECOINS = 12,
  REMOVEFRIEND = 13,
  CHECKFRIENDLIST = 14,
  SETFRAME = 15,
  SETPLAYEREDITNAME = 16,
  SELECTONLINEGAME = 17,
  SELECTPRIVATEGAME = 18,
  REPLACEGOAL = 20,  // the goal's cell
  GOTOONLINE2P = 21,
  GOTOONLINE4P = 22,
  GOTOPWF = 23,
  START2PONLINESEARCH = 25,
  SETPROFILEPICAFTERLOGOUT = 27,  // the provider that was left (ELoginType)
  SELECTFRAME = 28,
  DESELECTFRAME = 29,
  OPENPLANNED = 30,  // home: what MenuPlans says
};

enum class EClientEvent {
  RESULT = 4,
  LOBBY_POOL_AMOUNT = 5,  // the pool in coins (text)
  SPINWHEEL_START = 7,
  RESULT_CHAT = 8,  // InGameChatResponse
  GROUP_CHAT = 9,
  EXIT_CLOSE = 11,
  AUTO_BOT_UI_CLOSE = 12,
  AUTO_BOT_UI_OPEN = 13,
  PERSONAL_CHAT = 14,
  READ_UNDELIVERD_MSG = 18,
  FRIEND_REQUEST = 19,      // ResponceFriendId
  BADGE_NOTIFICATION = 21,  // shown (bool)
};

enum class EInternetCheck { InternetCheck };  // server and socket available (bool)

enum class EInivte {
  SendInvite,  // receiver's id (text), 1 for a game friend or 2 for a Facebook friend (int)
  ReciveInvite,
  SetInviteData,  // room code, table id, receiver's id (texts), kind of friend (int)
  UpdateInviteBtn,
  ResetChallengeBtn,
};

enum class EPopupPriorityEvent {
  UPDATEAPP,
  RATEUSPRIORTIES,
  SHOWDAILYLOGINPOPUP,
  SHOWKILLCHESTPOPUP,
  PREVIOUSGAMEINFO,
};

// The reveal of a chest's cards.
enum class EReward {
  ShowTap,       // shown (bool)
  SetChestBool,  // open (bool)
  EnbleCard,
  AutoShowFinalRewards,
};

enum class EGameUI { UpdatePollAmount };

enum class EGameChat { EnableDisableChat };

enum class EMetaGameUIEvent { DELETESAVEGAME };  // place in the list of saved matches (int)

enum class IapTab { DefaultIndex };  // the store's tab to open (StoreScreenTabs as int)

enum class StoreScreenTabs { Coins, Gems, Energies, Offers, Chest };

enum class BUILDCITY_FTUE_EVENT { Execute };

enum class CHEST_FTUE_EVENT { Execute };
