#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "lobby/BoardInventory.h"

class PlayerNameEditScript;

// Before a match that is passed from hand to hand: how many play, by which rules, in which colours and under
// which names, all as they were last time. The computer can take seats, but two are always for people.
class PassNPlayUiScript : public Component {
 public:
  TEMPLATE_FIELDS(tgl2p, tgl3p, tgl4p, tglClassic, tglQuick, seats, ResetColor, btnPlay, btnLoadSaveGame,
                  btnPlayOn, gameModeInfoBtn, colorHolderNew, btnBoard, boardInventory, btnTokens, tokenCount)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void ShowSeats();
  void OnBot();
  void ShowBots();
  void ColorSelectionClockwise();
  void OnColor(size_t seat);
  void SetTokens(int count);
  void OnClickPlay();

  Ref<Toggle> tgl2p, tgl3p, tgl4p, tglClassic, tglQuick;
  std::vector<Ref<PlayerNameEditScript>> seats;
  Ref<Button> ResetColor, btnPlay, btnLoadSaveGame, gameModeInfoBtn, btnBoard;
  Ref<Button> btnPlayOn;  // takes up the match that was kept last
  Ref<Button> btnTokens;  // half of them make a short match
  Ref<::Text> tokenCount;
  Ref<BoardInventory> boardInventory;
  Ref<SceneObject> colorHolderNew;  // a small board that turns with the colours
  int tokens = 4;
};
