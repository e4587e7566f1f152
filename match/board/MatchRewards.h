#pragma once

#include "app/Singleton.h"
#include "engine/ui/Text.h"
#include "match/rules/Position.h"

enum class ERewardType { None, KILL, HOME, WIN, Lose };

// What a match gives while it runs: experience flies to the seat's picture, bricks to the counter above the
// board. The server keeps the books; the counter runs ahead until the next word from it.
class MatchRewards : public Singleton<MatchRewards> {
 public:
  // A token has earned it, where it stands; None for a brick that lay there. Only the local player's own
  // moves in an online match are paid.
  void ShowRewardAnimation(TokenRef token, ERewardType why, int tokenCount = 1, double delay = 0);
  TEMPLATE_FIELDS(bricksCount, brickGainText)

 private:
  void OnInstance() override;
  void OnEnable() override;
  void OnDisable() override;
  void Refresh();
  Routine Fly(TokenRef token, ERewardType why, int bricks, double delay);
  void BrickGainAnimation(int bricks, ERewardType why);

  Ref<::Text> bricksCount, brickGainText;
  Vec2 gainPlace;
};
