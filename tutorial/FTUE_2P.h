#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"
#include "tutorial/FTUEFreeBricksPopup.h"
#include "tutorial/LUDOFtue.h"

// Brings newcomers their first match: asks whether they know Ludo, lets them play, gives them the first
// bricks and offers a practice match on the real board. Whoever knows the game goes straight to the bricks.
//
// It opens by itself at home, as long as the player is at the very first level. Closed in the middle, it
// begins anew.
class FTUE_2P : public Singleton<FTUE_2P> {
 public:
  // From the rules: then the match gives nothing.
  void PlayAgain();
  TEMPLATE_FIELDS(stage, question, answers, ShowLudoRulesBtn, DontShowLudobtn, signInBtn, table, bricksPopup,
                  offer, btnPractice, btnLater)

 private:
  void OnInstance() override;
  void OnFrame() override;

  void ComeAndGo();
  bool IsAtHome() const;
  bool IsDue() const;
  bool IsExpected() const;
  bool IsOutdated() const;
  void Open(SceneObject& page);
  void Close();

  // Its pages, one after the other.
  void Welcome();
  void Begin();
  void AwareLudoBasics(bool isAware);
  void OnMatchEnd(int extraBricks, bool isWhole);
  void ShowBricksPopup();
  void OnBricksEnd(bool areCollected);
  Routine OfferAtHome();
  void GotoFtueLudo();
  void Report(FTUE_PARAMETERS step);

  double welcomesUntil = 0;
  std::string under;  // the screen over which it was opened
  bool isReplay = false;
  bool isTaught = false;  // to the match's end, not skipped

  Ref<SceneObject> stage, question, answers, offer;
  Ref<Button> ShowLudoRulesBtn, DontShowLudobtn, btnPractice, btnLater;
  Ref<Button> signInBtn;  // for a guest who plays already, on another phone
  Ref<LUDOFtue> table;
  Ref<FTUEFreeBricksPopup> bricksPopup;
};
