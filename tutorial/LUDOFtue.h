#pragma once

#include <vector>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/Speech.h"
#include "app/Spotlight.h"
#include "engine/ui/Button.h"
#include "match/board/DiceHolder.h"
#include "match/board/GameBoardVFXController.h"
#include "match/board/TokenHolder.h"

struct Lesson;

// A small match against a robot, in which every roll is known. A token shows the way home, and then one thing
// after the other lights up and is tapped: the dice, a token out of its base, a capture, a safe cell, home.
// Hiding it stops it.
class LUDOFtue : public Component {
 public:
  void Begin();
  Event<FTUE_PARAMETERS> onStep;  // done or skipped
  // With how often the player has earned bricks, and whether nothing was skipped.
  Event<int, bool> onEnd;
  TEMPLATE_FIELDS(path, tokenParent, effects, diceBtn, hand, speech, skipBtn, dots, btnNext, picture, bricks,
                  bricksText, light)

 private:
  void OnCreate() override;
  void OnDisable() override;
  void OnFrame() override;

  void SetUpBoard();
  TokenHolder& MakeToken(int seat, int token, int index);
  Vec2 PlaceOf(int seat, int token, int index) const;
  Routine Play();
  Routine ShowTheWay();
  void Point(const Lesson& next);
  Routine Move(int to);
  Routine Capture();
  Routine RunRound();
  void Earn();
  void Skip();

  const Lesson* lesson = nullptr;  // the next one; the end of their table after the last
  bool isTapped = false;           // what it asks for
  int extraBricks = 0, killBrickValue = 0;
  std::vector<Ref<TokenHolder>> own;
  Ref<TokenHolder> moving, captured;
  ShortList<int8_t, 10> rolled;  // and not played yet

  Ref<SceneObject> path, tokenParent, hand, bricks;
  std::vector<Ref<Image>> dots;
  Ref<Button> skipBtn, btnNext;
  Ref<GameBoardVFXController> effects;
  Ref<DiceHolder> diceBtn;
  Ref<Spotlight> light;
  Ref<Speech> speech;
  Ref<Image> picture;
  Ref<::Text> bricksText;
};
