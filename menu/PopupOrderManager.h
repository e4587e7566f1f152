#pragma once

#include <functional>
#include <vector>

#include "app/EPopup.h"
#include "app/config/NewPopupOrderConfig.h"
#include "engine/core/Singleton.h"
#include "net/LoginTypes.h"

// How one kind of entry takes part in the queue below. The room that brings the kind says so in its .cpp,
// next to COMPONENT; the configuration sets the order of the kinds.
//
//   static const InPopupOrder refund{{.kind = POPUPORDER::refundPopup,
//                                     .popup = EPopup::REFUNDPOPUP,
//                                     .isDue = [](const PopupData&) { return Login().showRefundPopup; }}};
struct PopupKind {
  // What comes of an entry at the head.
  enum class Turn {
    Open,   // its popup opens; when that closes, the next entry has its turn
    Shown,  // something else was opened, which calls OnClosed at its end
    Wait,   // not now: it stays at the head until somebody calls ExecutePopupList again
    Skip    // it falls away, and the next entry has its turn
  };

  POPUPORDER kind;
  EPopup popup = EPopup(-1);
  // Whether it joins when the list is begun. Not asked for an entry that the configuration switches off.
  std::function<bool(const PopupData&)> isDue;
  // For what only the server knows: asks it, and calls `OnTold` with the answer. One kind does.
  std::function<void()> ask;
  bool evenIfOff = false;    // isDue is asked all the same
  bool inTutorials = false;  // also before the player is through the first ones
  std::function<Turn(const PopupData&)> turn = [](const PopupData&) { return Turn::Open; };
  // A visit to the menu has room for a few popups.
  enum class Room {
    Always,     // it can't wait
    AsPresent,  // it brings something: always, as soon as the player is at home
    AsNews,     // while there is some; else it comes at the next visit
    Alone       // it only asks for something: when nothing else has come, and nothing else follows
  } room = Room::AsNews;
  // Under which name the purse holds what it brings. If it isn't to come, the counters have that at once.
  std::string held = {};
};
struct InPopupOrder {
  InPopupOrder(PopupKind kind);
};

// What else the queue waits for: players who have something to decide, or are on the way into a match, get no
// popups until then. The room that knows says so in its .cpp:
//
//   const KeepsPopupsBack news{[] { return IsIntroducing(); }};
struct KeepsPopupsBack {
  KeepsPopupsBack(std::function<bool()> isBusy);
};

// What opens by itself when the player comes to the menu: one popup after another, in the configuration's
// order, and not too many at once. Each takes its data from the head of the list. When it closes, however
// that comes about, or when it can't be opened, the next one has its turn.
class PopupOrderManager : public Singleton<PopupOrderManager> {
 public:
  // What is due stands in the player's profile: the list begins with the next one that comes.
  void AwaitProfile() { awaitsProfile = true; }
  bool AwaitsProfile() const { return awaitsProfile; }
  // Begins the list anew with all that is due now. Without a connection it waits for the next profile.
  void AddPopupsToList();
  // One that has become due since then.
  void AddPopUpToList(POPUPORDER kind);
  // Asks what only the server knows, if there is anything of that kind; then `OnTold` follows.
  bool AskServer();
  // The server has answered: adds those of these kinds that are due now.
  void OnTold(std::initializer_list<POPUPORDER> kinds);
  void ExecutePopupList();
  // The player leaves: closes every popup, whoever opened it.
  void HideAllPopupsFromTheList();
  // For what isn't a popup of the navigator: it is closed. Does nothing unless it is the head's turn.
  void OnClosed(POPUPORDER kind);
  const PopupData* Head() const { return popupList.empty() ? nullptr : &popupList.front(); }
  // The menu can be used, whatever there was to wait for.
  void DisableUserMask();

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnStart() override;
  void OnInternet(bool available);
  void SocketConnected(SOCKET_STATE state);

  void CheckPopUpList();

  bool IsListed(POPUPORDER kind) const;
  bool HasRoom(const PopupKind& kind) const;
  bool Open(EPopup popup);
  void OnPopupClosed(EPopup popup);

  std::vector<PopupData> popupList;
  bool awaitsProfile = false;
  bool isOpen = false;       // the head has had its turn, and is to be seen
  bool isBeginning = false;  // a new list waits for the server's answer
  int seen = 0;              // popups of this visit
};
