#pragma once

#include "app/config/LobbiesConfig.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "lobby/TokenPlacement.h"
#include "match/rules/GameTypes.h"

// Where friends meet: one opens a room, choosing its rules and its stake, the others type its code.
class PlayWithFriendUiScript : public Component {
 public:
  TEMPLATE_FIELDS(panel, createRoom, joinRoomScreen, createScreenBtn, joinScreenBtn, ClassicBtn, QuickBtn,
                  btnMinus, btnPlus, lobbyPicture, lobbyName, txtEntryAmount, txtWinningAmount, tglUndo,
                  createRooBtn, joinRoomBtn, inputRoomCode, digit, gameModeInfoBtn, CheatObj_TokenPlacement)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void ShowJoin(bool join);
  void LeaveJoin();
  void SelectMode(EModeType mode);
  void Step(int by);
  void Show(int lobby);
  // The coins have changed, and may suffice now.
  void UpdateCurrentLobbyOnSuccess() { Show(currentLobbyId); }
  void OnCode(const std::string& code);
  void Create();
  void Join();
  void RememberFriend(std::string id, int kind);
  std::vector<LobbiesModelData> Lobbies() const;

  Ref<SceneObject> panel, createRoom, joinRoomScreen;
  Ref<Button> createScreenBtn, joinScreenBtn, ClassicBtn, QuickBtn, btnMinus, btnPlus, createRooBtn,
      joinRoomBtn, gameModeInfoBtn;
  Ref<Image> lobbyPicture;
  Ref<::Text> lobbyName, txtEntryAmount, txtWinningAmount;
  Ref<Toggle> tglUndo;
  Ref<InputField> inputRoomCode;
  std::vector<Ref<::Text>> digit;
  Ref<TokenPlacement> CheatObj_TokenPlacement;
  EModeType mode = EModeType::CLASSIC;
  int currentLobbyId = 0;
  std::optional<int> lastLobby[2];  // that each set of rules showed since the screen was opened
};
