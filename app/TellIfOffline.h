#pragma once

// For what only the server can do: true when it can't be reached or the live connection is missing, and then
// the player has been told.
bool TellIfOffline();

// The same where the player can't go on without it, as in the tutorials: a popup waits with them.
bool WaitIfOffline();
