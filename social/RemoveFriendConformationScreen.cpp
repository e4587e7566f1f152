/*
 * Puts the question on the screen, sends the removal and goes back once it has succeeded.
 * `playerID` ties the steps together: `Ask` sets it, and `Remove` keeps a copy to tell whether an
 * answer still concerns the friend on display.
 */
#include "social/RemoveFriendConformationScreen.h"

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "social/FriendRequests.h"

COMPONENT(RemoveFriendConformationScreen);

void RemoveFriendConformationScreen::Ask(const std::string& userId, const std::string& name) {
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::REMOVEPLAYERPOP);
  for (auto& screen : Of<Stage>().All<RemoveFriendConformationScreen>(Look::All)) {
    // Asking about the same friend again leaves the button as it is, since a removal may still be
    // under way. Another friend frees it.
    if (std::exchange(screen->playerID, userId) != userId) screen->btnYes->SetUsable(true);
    screen->playerToRemove->SetTerm("friends.remove-question", {name});
  }
}

void RemoveFriendConformationScreen::OnCreate() {
  btnYes->onClick += Handler(this, &RemoveFriendConformationScreen::Remove);
  BtnNo->onClick += {this, [] { ScreenFlow::Instance()->ShowPrevScreen(); }};
}

// The friend and what was written stay until the server has agreed; by then another may be asked about.
void RemoveFriendConformationScreen::Remove() {
  btnYes->SetUsable(false);
  auto answered = [this, id = playerID](bool isRemoved) {
    // A late answer about an earlier friend must neither free the button nor close the question
    // about the present one.
    if (id != playerID) return;
    btnYes->SetUsable(true);
    if (isRemoved && IsActive()) ScreenFlow::Instance()->ShowPrevScreen();
  };
  FriendRequests::Instance()->Remove(playerID, {this, answered});
}
