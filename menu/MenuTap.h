#pragma once

// What a button of the menu can't do without.
enum class Needs {
  Account,     // one that isn't blocked, and no maintenance
  Server,      // besides, the server
  Connection,  // besides, the live connection
};

// Whether a tap may go on; where not, the player has been told why. `tap` names the button among those whose
// first taps by a new player are counted.
//
//   if (MayOpen(Needs::Connection, "feedback")) ScreenFlow::Instance()->ShowPopup(EPopup::FEEDBACKPOPUP);
bool MayOpen(Needs needs, const char* tap = nullptr);
// Counts the tap on a button that needs nothing: it tells where newcomers go once nobody leads them.
void CountTap(const char* tap);

// Whether the player is blocked, which they are then told.
bool CheckForReportedPlayer();
