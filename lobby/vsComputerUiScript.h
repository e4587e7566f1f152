#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

// Before a match against the computer: how strong it is, how many play, by which rules, and the own colour,
// as they were last time. The board shows who will sit where.
class vsComputerUiScript : public Component {
 public:
  TEMPLATE_FIELDS(tglClassic, tglQuick, tgl2p, tgl4p, tglcolor, btnPlay, gameModeInfoBtn, board, seats,
                  profile, btnLevel, levelText)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void ShowSeats();
  void ShowLevel();
  void Play();

  Ref<Toggle> tglClassic, tglQuick, tgl2p, tgl4p;
  std::vector<Ref<Toggle>> tglcolor;  // by EColor
  Ref<Button> btnPlay, gameModeInfoBtn;
  Ref<Button> btnLevel;  // the next tap makes it stronger, until it begins again
  Ref<::Text> levelText;
  Ref<SceneObject> board;
  std::vector<Ref<Image>> seats;  // around the board, the own one first
  Ref<Image> profile;
};
