#pragma once

// Leads to inviting people into the game, from the city by way of the menu. Guests sign in first.
void InviteFriends();
