#pragma once

#include "engine/ui/Button.h"

// The menu as long as its own screens aren't built: who plays, what they own, and the ways into a match.
class MainMenuScreen : public Component {
 public:
  TEMPLATE_FIELDS(profilePic, playerName, coins, gems, bricks, energy, btnOnline, btnComputer, btnPassAndPlay)

 private:
  void OnCreate() override;
  void OnStart() override;
  void OnFrame() override;
  void OnOnline();
  void OnComputer();
  void OnPassAndPlay();

  Ref<Image> profilePic;
  std::string shownPicture;
  Ref<::Text> playerName, coins, gems, bricks, energy;
  Ref<Button> btnOnline, btnComputer, btnPassAndPlay;
};
