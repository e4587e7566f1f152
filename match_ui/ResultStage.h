#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "match/Board.h"

class PlayerResultUi;

// What all results have in common: on top whoever is cheered or consoled, and below a row for each seat.
class ResultStage : public Component {
 public:
  // Everything springs in, one after another.
  void Open();
  // The ways on aren't there yet: the back key was still meant for the board.
  bool IsOpening() const { return !buttonsCome.IsDone(); }
  // The standing has changed meanwhile.
  void UpdateRows();
  // The music ends with the result, or before.
  void StopCheering();
  // By the id that everybody at the table knows; null for who has no row.
  PlayerResultUi* RowOf(const std::string& userId);
  PlayerResultUi* OwnRow();
  Vec2 HeroPlace() const { return hero->WorldPosition(); }

  // The local player is the first of all. With several people at this device nobody is.
  static bool HasWon();
  // Lets the player tell friends about it; false without a connection.
  bool Share();
  TEMPLATE_FIELDS(rays, fireworkEffects, hero, profilePic, frame, crown, medal, sparkles, ribbon, resultTitle,
                  rows, row)

 private:
  void OnDisable() override { StopCheering(); }
  // A fanfare for who has won, and then music as long as the result shows.
  Routine Cheer();
  void ShowHero(int who);
  void SpringIn();
  void BringInButtons();
  std::string PictureToShare();

  Ref<SceneObject> rays, fireworkEffects, hero, crown, sparkles, ribbon, rows;
  Ref<Image> profilePic, frame, medal;
  Ref<::Text> resultTitle;
  std::string row;  // the template of one seat
  std::vector<int> order;
  Tween buttonsCome;
  Routine cheering;
};
