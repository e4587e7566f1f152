#pragma once

#include "app/config/LobbiesConfig.h"
#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"
#include "lobby/TokenPlacement.h"
#include "match/rules/GameTypes.h"

// A place to play at, as a picture with what its winner gets. A closed one says up to how many coins it is
// open.
class LobbyPlace : public Component {
 public:
  void Show(const LobbiesModelData& lobby, int players);
  TEMPLATE_FIELDS(picture, placeName, txtWinningAmount, energyIcon, txtWinningEnergy, shieldIcon, closed,
                  lockCoins)

 private:
  Ref<Image> picture;
  Ref<::Text> placeName, txtWinningAmount, txtWinningEnergy, lockCoins;
  Ref<SceneObject> energyIcon, shieldIcon, closed;
};

// Before an online match: the rules, the place with its bet, and the own colour. Opens at the dearest place
// that the player can easily afford, so that Play is all there is to tap.
class OnlineMultiPlayerUiScript : public Singleton<OnlineMultiPlayerUiScript> {
 public:
  void OnclickPlay();
  void OnclickLobbyChange(int index);
  const LobbiesModelData* CurrentLobby() const;

  TEMPLATE_FIELDS(Title, ClassicBtn, QuickBtn, tglColor, btnGameRuleInfo, btnPlay, btnPlus, btnMinus,
                  txtEntryAmount, place, placeBefore, placeAfter, dots, infoToolTip, CheatObj_TokenPlacement)

 private:
  void OnInstance() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

  void SetGametype(EModeType to);
  void UpdateCurrentLobby();
  void ShowNeighbour(Ref<LobbyPlace>& neighbour, int index);
  void SetColor(int color);

  Ref<::Text> Title, txtEntryAmount;
  Ref<Toggle> ClassicBtn, QuickBtn;
  std::vector<Ref<Toggle>> tglColor;  // by EColor
  Ref<Button> btnGameRuleInfo, btnPlay, btnPlus, btnMinus;
  Ref<LobbyPlace> place, placeBefore, placeAfter;
  std::vector<Ref<SceneObject>> dots;
  Ref<SceneObject> infoToolTip;
  Ref<TokenPlacement> CheatObj_TokenPlacement;

  EModeType mode = EModeType::CLASSIC;
  std::vector<LobbiesModelData> currentModeLobbies;
  int lockedLobbiesCount = 0;       // the lowest that may be chosen
  int currentLobbyId = 0;           // its place in the list
  std::map<EModeType, int> chosen;  // the last place by each set of rules
  int64_t shownCoins = -1;
};
