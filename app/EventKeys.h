#pragma once

// The keys of the event bus that features in different rooms raise for each other, with what they carry.

enum class EMenuUI {
  SELECTFOOTERBUTTON,  // tab (int), play the click (bool)
  SHOWFOOTER,          // shown (bool)
  UPDATEKILLCOUNT,
  UPDATECHALLENGEDATA,
  SELECTONLINEGAME,
  SELECTPRIVATEGAME,
  GOTOONLINE2P,
  GOTOONLINE4P,
  GOTOPWF,
  OPENPLANNED,    // home: what MenuPlans says
  LANGUAGEASKED,  // the player has chosen a language, or kept the old one
};

enum class EClientEvent {
  RESULT,
  RESULT_CHAT,  // InGameChatResponse
  GROUP_CHAT,
  PERSONAL_CHAT,
  READ_UNDELIVERD_MSG,
  FRIEND_REQUEST,      // ResponceFriendId
  BADGE_NOTIFICATION,  // shown (bool)
  CLAIM_FREE_ENERGY,   // what the player wants to do with it (text): see FreeEnergy
  WON_BRICKS,          // in a match (int)
};

enum class EInivte {
  SendInvite,     // receiver's id (text), 1 for a game friend or 2 for a Facebook friend (int)
  SetInviteData,  // room code, table id, receiver's id (texts), kind of friend (int)
};

enum class EGameUI { UpdatePollAmount };

enum class IapTab { DefaultIndex };  // the store's tab to open (StoreScreenTabs as int)

enum class StoreScreenTabs { Coins, Gems, Energies, Offers, Chest };
