#pragma once

#include "app/Singleton.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"

// Takes the own last roll of an online match back, for gems: a moment after each roll, as long as the ring
// runs.
class UndoHolder : public Singleton<UndoHolder> {
 public:
  // The match's allowance is known.
  void InitValues();
  // The local player has rolled: opens the moment, if there is one left to take.
  void SetUndoState();
  // It is over: the roll stands.
  void ResetFillAmount();
  bool IsUndoTimerRunning() const { return !window.IsDone(); }

  TEMPLATE_FIELDS(btUndo, imgTimmer, txtUndoLeftOnIcon, txtUndoValue, objDiamondValue, btnUndoInfo,
                  objUndoMessage, tglUndo, btnUndoInfoClose)

 private:
  void OnInstance() override;
  void OnClick_Undo();
  void UndoResponceString(const std::string& answer);
  void OnClick_UndoInfo();
  void OnClick_UndoInfoClose();
  void OnUndoToggle(bool on);
  void Show();

  Ref<Button> btUndo, btnUndoInfo, btnUndoInfoClose;
  Ref<Image> imgTimmer;
  Ref<::Text> txtUndoLeftOnIcon, txtUndoValue;
  Ref<SceneObject> objDiamondValue, objUndoMessage;
  Ref<Toggle> tglUndo;
  Tween window;
  bool isUndoOn = true;
};
