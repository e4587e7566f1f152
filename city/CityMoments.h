#pragma once

#include "base/Record.h"

struct BusinessData;

// What the map has still to show of the player's progress: `OfPlayer<CityMoments>()`. Newcomers are greeted;
// the business that was finished last is revealed, a new city is introduced, and the next plot is cleared,
// each once and in this order. It is kept on the device, so that whatever the player left, or closed the game
// over, comes at their next visit; on another device nothing of the past is shown again.
class CityMoments {
 public:
  bool needToDisplayRevealAnimation() const;
  bool needToDisplayAnimationForNewCity() const;
  int needToClearGroundForBusinessSequence() const;  // -1 for none
  bool needToGreet() const;

  int SeenBusiness() const;  // that being built, or the one before it until its plot is cleared

  // They have been seen to their end.
  void Revealed();
  void Introduced();
  void Cleared();
  void Greeted();

  // The business that the map is about: the one just finished until it is revealed, then the one being built.
  // Null before the player's city is known.
  const BusinessData* ShownBusiness() const;
  // Once a login has brought the player's progress and their bank.
  void Recall();

 private:
  struct Seen {
    std::string player;
    int revealed = 0, cleared = 0;  // the last businesses
    int introduced = 0;             // the last city
    bool greeted = false;
    RECORD(player, revealed, cleared, introduced, greeted)
  };
  void Keep();

  Seen seen;
};
