#pragma once

// Leads to inviting people into the game; guests sign in first.
void InviteFriends();
