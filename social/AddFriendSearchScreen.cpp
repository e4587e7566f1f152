/*
 * The search button and the Enter key lead into the same search, which passes the typed number to
 * FriendRequests. Whether the button is usable also decides whether a search may start. Each
 * opening of the screen begins with an empty field.
 */
#include "social/AddFriendSearchScreen.h"

#include "app/LocalizationManager.h"
#include "app/ToastManager.h"
#include "base/Text.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"
#include "phone/ShareSheet.h"
#include "social/FriendRequests.h"

COMPONENT(AddFriendSearchScreen);

void AddFriendSearchScreen::OnCreate() {
  searchBtn->onClick += Handler(this, &AddFriendSearchScreen::SearchPlayer);
  shareBtn->onClick += Handler(this, &AddFriendSearchScreen::ShareNumber);
  searchField->filter = InputField::OnlyDigits;
  searchField->onEnter += Handler(this, &AddFriendSearchScreen::SearchPlayer);
  searchField->onChange += {this, [this](std::string typed) { searchBtn->SetUsable(!typed.empty()); }};
}

void AddFriendSearchScreen::OnEnable() {
  userId->SetTerm("friends.own-number", {ThePlayer().playerId});
  searchField->SetValue("");
  searchBtn->SetUsable(false);
}

void AddFriendSearchScreen::SearchPlayer() {
  // Enter gets here even while the button is off, so the check is repeated for it.
  if (!searchBtn->IsUsable()) return;
  std::string number = searchField->Value();
  if (number == ThePlayer().playerId) return ToastManager::Instance()->ShowToast(userId->Shown());
  // Must come before AddFriend: offline, that runs the callback at once, and switching the button
  // off afterwards would leave it off.
  searchBtn->SetUsable(false);
  FriendRequests::Instance()->AddFriend(number, {this, [this](bool isSent) {
                                                   if (isSent) searchField->SetValue("");
                                                   // A sent number is cleared, which keeps the button
                                                   // off; a failed one stays and can be tried again.
                                                   searchBtn->SetUsable(!searchField->Value().empty());
                                                 }});
}

void AddFriendSearchScreen::ShareNumber() {
  auto texts = LocalizationManager::Instance();
  Of<ShareSheet>().Share(Fill(texts->GetTerm("friends.invitation"), ThePlayer().playerId));
  ToastManager::Instance()->ShowToast(texts->GetTerm("private.copied"));
}
