#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "rewards/SpinRecords.h"

struct CRestErrorResponse;

// The wheel itself: twelve prizes, of which the first rests at the top.
class RotateSpinWheel : public Component {
 public:
  void SetSpinWheelData(const std::vector<RValues>& prizes);
  // Somebody takes hold of it, and lets it go again without a turn.
  void Pull();
  void LetGo();
  // Turns until that prize stands below the pointer.
  Routine RotateWheel(int index);

  float wheelRotationTime = 4;  // seconds
  int numberOfRotations = 12;
  TEMPLATE_FIELDS(disc, pointer, prize, lamps)
  OPTIONAL_FIELDS(wheelRotationTime, numberOfRotations)

 private:
  void OnBeat() override;

  Ref<SceneObject> disc, pointer;
  std::string prize;  // the template of one
  std::vector<Ref<SceneObject>> lamps;
  std::vector<RValues> shown;
  Tween pull;
  float rest = 0;  // where it stood before
  int beats = 0;
};

// The lucky wheel: a free turn every few hours, and some more a day for a video each.
class SpinWheelScreen : public Component {
 public:
  TEMPLATE_FIELDS(card, wheel, btnFreeSpin, btnWatchAd, txtAdCounter, timer, Text_NextSpinTimer, fireworks,
                  btnTestSpin)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void OnPause(bool paused) override;
  void CheckSpin();
  void OnclickFreeSpinWheel();
  void BtnAct_WatchAd();
  void Spin(TypeOfSpins kind);
  void StartRotation(const SpinData& spin);
  Routine TurnAndGive(SpinData spin);
  Routine TestSpin();
  void ShowPrize(const RValues& prize);
  void OnFailed(const CRestErrorResponse& reply);
  void SetTurning(bool turning);
  void ComeToRest() { SetTurning(false); }

  bool spinFlag = false;  // from the tap until the prize has landed
  bool isInTheAir = false;
  double asksAgainAt = 0;
  int64_t day = 0;       // since 1970, of the videos that are offered
  std::string card;      // the template of what shows the prize
  Ref<SceneObject> won;  // a copy of it, until it flies
  Ref<RotateSpinWheel> wheel;
  Ref<Button> btnFreeSpin, btnWatchAd, btnTestSpin;
  Ref<::Text> txtAdCounter, Text_NextSpinTimer;
  Ref<SceneObject> timer, fireworks;
};
