#pragma once

#include "engine/ui/Button.h"
#include "menu/Banner.h"
#include "net/EquippedItem.h"

// Whom a banner is about. Every record that tells of a player has what it takes.
struct Person {
  std::string name, pImg;
  int frameId = 0;
  bool isOnline = false;
  int level = 0;  // is shown above 0

  template <class Record>
  static Person Of(const Record& player) {
    std::optional<EquippedItem> worn = player.equippedItem;
    return {player.name, player.pImg, worn ? worn->frameId : 0};
  }
};

// News of somebody, and what the player can do about it at once.
struct FriendNews {
  Person who;
  std::string term;                               // of the line below the name
  std::string words;                              // or what they have written themselves
  int bet = 0;                                    // in coins, of the match that it is about
  const char* icon = nullptr;                     // in place of a person's picture
  const char* mark = nullptr;                     // a picture at the end: how it turned out
  HandlerOf<> play, accept, wait, reject, write;  // what can be answered; a tap also closes the banner
  double stays = 5;
};

// A banner about somebody: who, one line, and at most three buttons.
//
//   FriendBanner::Show({.who = Person::Of(push), .term = "invite.befriends", .accept = {this, [...]}});
class FriendBanner : public Component {
 public:
  // None while the player wants no notices.
  static Ref<Banner> Show(const FriendNews& news);
  TEMPLATE_FIELDS(profileImage, imgFrame, isOnline, Text_LevelNumber, playerName, price, LobbyAmount, line,
                  Btn_Challenge, acceptBtn, waitBtn, rejectBtn, chatBtn, mark)

 private:
  void Tell(const FriendNews& news);
  void Offer(Button& button, const HandlerOf<>& answer);

  Ref<Image> profileImage, imgFrame, isOnline, mark;
  Ref<::Text> Text_LevelNumber, playerName, LobbyAmount, line;
  Ref<SceneObject> price;
  Ref<Button> Btn_Challenge, acceptBtn, waitBtn, rejectBtn, chatBtn;
};
