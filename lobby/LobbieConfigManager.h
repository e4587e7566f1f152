#pragma once

#include "app/config/LobbiesConfig.h"

class Image;
class Text;

// The bet lobbies that the player may use now: `Of<LobbieConfigManager>()`. The higher their bank has grown,
// the dearer the public ones, and the more private ones there are.
class LobbieConfigManager {
 public:
  ClassicLobbies CurrentLobbies;
  int CurrentDefaultLobbie = -1;  // how many thresholds of the bank's level are passed, from 0

  // For the bank as it is now; until it is known, as for one of level 1. Runs whenever the bank or the
  // configuration has changed.
  void PopulateLobbies();
  static int Check_CurrentSetOfLobbies(int bankLevel);
};

// How the place of a lobby looks, and its name in the player's language.
void ShowPlace(const LobbiesModelData& lobby, Image& picture, Text& name);
// What a match there costs, reddish for whoever can't pay it.
void ShowBet(const LobbiesModelData& lobby, Text& amount);
