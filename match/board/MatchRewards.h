#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/Text.h"
#include "match/rules/Position.h"
#include "net/Purse.h"

struct Player;

enum class ERewardType { None, KILL, HOME, WIN, Lose };

// What a match gives while it runs: experience flies to the seat's picture, bricks to the counter above the
// board. The server pays them with the result; until then the counter runs ahead.
class MatchRewards : public Singleton<MatchRewards> {
 public:
  // What a token has earned flies up from where it stands; None for a brick that lay there. Only the local
  // player's own moves in an online match are paid.
  void ShowRewardAnimation(TokenRef token, ERewardType why, int tokenCount = 1, double delay = 0);
  // The player sees what the own seat has found by now. Worked out anew from the position each time, so that
  // it doesn't matter which flights have landed.
  void ShowFoundBricks();
  // The server has paid the own seat: the next profile has it all. The purse holds the prize for the result
  // to hand out.
  void OnOwnResult(const Player& own, int place);
  // Flies from there, each currency from its own place, to the counters; once.
  void HandOutPrize(Vec2 bricks, Vec2 energies);
  // A shield flies from there to the bank's others; once. False when none was won.
  bool HandOutShield(Vec2 from, Vec2 to);
  // The bricks that the player gets for a shield without room at the bank. False when there are none.
  bool HandOutSpareBricks(Vec2 from);
  // What the place has brought. All that was found on the way has been seen already.
  static Money PrizeOf(const Player& player, int place);
  TEMPLATE_FIELDS(brickUI, brickGainText)

 private:
  void OnInstance() override;
  void OnDestroy() override;
  Routine Fly(TokenRef token, ERewardType why, int bricks, double delay);
  void BrickGainAnimation(int bricks, ERewardType why);

  Ref<SceneObject> brickUI;  // counts them
  Ref<::Text> brickGainText;
  bool hasResult = false;
  Money prize;
  int spareBricks = 0;
  bool isEnergyFull = false;  // some of the prize was dropped
  bool isShieldDue = false;
  Vec2 gainPlace;
};
