#pragma once

#include "engine/core/Singleton.h"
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
  // The player may want to take rolls back.
  bool IsOn() const { return isUndoOn; }
  // It is over: the roll stands.
  void ResetFillAmount();
  // The roll may still change: the moment is open, or the server is being asked.
  bool IsUndoTimerRunning() const { return !window.IsDone() || isAsking; }
  // Until the server has answered nothing can be played with it.
  bool IsAsking() const { return isAsking; }
  // As long as the server plays for the local player there is nothing to take back.
  void OnUpdateAutoBot(bool isAutomatic) { objUndoLeft->SetShown(!isAutomatic); }
  // The turn has passed on. After a few own turns the player is shown, once, what the undo is for.
  void OnNewTurn(bool isOwn);

  TEMPLATE_FIELDS(btUndo, imgTimmer, objUndoLeft, txtUndoLeftOnIcon, txtUndoValue, objDiamondValue,
                  Image_Free, DisableMask, btnUndoInfo, objUndoHint, objUndoMessage, txtUndoLeftOnInfo,
                  objNoInternet, tglUndo, btnClose)

 private:
  void OnInstance() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnClick_Undo();
  void UndoResponceString(const std::string& answer);
  void OnClick_UndoInfo();
  void OnClick_UndoInfoClose();
  void OnUndoToggle(bool on);
  void ShowNointernetUi(bool available);
  void Show();
  bool CanPay() const;

  Ref<Button> btUndo, btnUndoInfo, btnClose;
  Ref<Image> imgTimmer;
  Ref<::Text> txtUndoLeftOnIcon, txtUndoLeftOnInfo, txtUndoValue;
  Ref<SceneObject> objUndoLeft, objDiamondValue, Image_Free, DisableMask, objUndoHint, objUndoMessage,
      objNoInternet;
  Ref<Toggle> tglUndo;
  Tween window;
  bool isUndoOn = true, isAsking = false;
  int ownTurns = 0;
};
