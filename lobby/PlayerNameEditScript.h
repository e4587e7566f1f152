#pragma once

#include "engine/core/Component.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "match/rules/GameTypes.h"

struct PlayerJoinedData;

// One seat of a match on this device, in its colour: a person, whose name is typed here and kept for the next
// match, or the computer, as strong as it is told to play.
class PlayerNameEditScript : public Component {
 public:
  TEMPLATE_FIELDS(inpPlayerName, toggleBot, panel, ColorSelection, token, own, profile, BotLevelSelection)

  void SetupEditNameScreen(int seat, EColor color);
  bool IsBot() const { return toggleBot->IsOn(); }
  void SetBot(bool isBot) { toggleBot->SetOnSilently(isBot); }
  void AllowBot(bool allowed) { toggleBot->Object().SetShown(allowed); }
  // What the computer is called here, if it plays: each by its number.
  void ShowName(int botNumber);
  PlayerJoinedData Seat();
  Event<> onBot;
  Event<> onColor;  // another one is asked for

 private:
  void OnCreate() override;
  std::string GetDefaultPlayerName() const;
  void EditPlayerName();

  Ref<InputField> inpPlayerName;
  Ref<Toggle> toggleBot;
  Ref<Button> ColorSelection;
  Ref<SceneObject> own;                        // frames the player's picture
  std::vector<Ref<Toggle>> BotLevelSelection;  // by EAIMode, where else the name is
  Ref<Image> panel, token, profile;
  int seat = 0;
  EColor color = EColor::RED;
};
