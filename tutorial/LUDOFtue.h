#pragma once

#include <optional>
#include <vector>

#include "app/Speech.h"
#include "app/Spotlight.h"
#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"
#include "match/board/DiceHolder.h"
#include "match/board/GameBoardVFXController.h"
#include "match/board/TokenHolder.h"

struct Lesson;

// The first match of a newcomer: a small one against a robot, in which every roll is known. A token shows the
// way home, and then one thing after the other lights up and is tapped: the dice, a token out of its base, a
// capture, a safe cell, home. At its end stand the bricks to build with. Whoever knows the game goes straight
// to them.
//
// It opens by itself at home, as long as the player is at the very first level. Closed in the middle, it
// begins anew. The rules offer it again later, and then it gives nothing. Whoever has seen it is offered a
// practice match on the real board.
class LUDOFtue : public Singleton<LUDOFtue> {
 public:
  void PlayAgain();
  TEMPLATE_FIELDS(stage, question, answers, ShowLudoRulesBtn, DontShowLudobtn, signInBtn, table, path,
                  tokenParent, effects, diceBtn, hand, speech, skipBtn, dots, btnNext, picture, bricks,
                  bricksText, bricksPopup, freerewardValue, EnergyValue, collectRewardBtn, light, offer,
                  btnPractice, btnLater)

 private:
  void OnInstance() override;
  void OnFrame() override;

  // Its coming and going.
  void ComeAndGo();
  bool IsAtHome() const;
  bool IsDue() const;
  bool IsExpected() const;
  bool IsOutdated() const;
  void Welcome();
  void Begin();
  void AwareLudoBasics(bool isAware);
  void Open(SceneObject& part);
  void Close();

  // The match.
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
  void End();

  // What follows: the bricks, and the offer of a practice match.
  void ShowBricksPopup();
  void CollectReward();
  void OnCollected(std::optional<int> bricks);
  Routine OfferAtHome();
  void GotoFtueLudo();

  double welcomesUntil = 0;
  std::string under;                // the screen over which it was opened
  std::string finishedBy;           // who has only the bricks to collect
  bool isReplay = false;            // from the rules: it gives nothing
  bool isTaught = false;            // to its end, not skipped
  bool waitsForConnection = false;  // to collect the bricks

  const Lesson* lesson = nullptr;  // the next one; the end of their table after the last
  bool isTapped = false;           // what it asks for
  int extraBricks = 0, killBrickValue = 0;
  std::vector<Ref<TokenHolder>> own, others;
  Ref<TokenHolder> moving, captured;
  ShortList<int8_t, 10> rolled;  // and not played yet

  Ref<SceneObject> stage, question, answers, table, path, tokenParent, hand, bricks, bricksPopup, offer;
  std::vector<Ref<Image>> dots;
  Ref<Button> signInBtn;  // for a guest who plays already, on another phone
  Ref<Button> ShowLudoRulesBtn, DontShowLudobtn, skipBtn, btnNext, collectRewardBtn, btnPractice, btnLater;
  Ref<GameBoardVFXController> effects;
  Ref<DiceHolder> diceBtn;
  Ref<Spotlight> light;
  Ref<Speech> speech;
  Ref<Image> picture;
  Ref<::Text> bricksText, freerewardValue, EnergyValue;
};
