#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "match/TablePayloads.h"
#include "net/LoginTypes.h"

// Waits at a table for the other players, whose seats on the board fill meanwhile, until the match begins or
// nobody was found.
class OnlineSearchingScreen : public Component {
 public:
  TEMPLATE_FIELDS(btnBack, ribbon, txtWaiting)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void ShowSeats();

  void Begin(const StartGameData& start);
  void NoTableFound(const std::string& push);

  void SocketConnected(SOCKET_STATE state);
  void CheckForInternet(bool available);
  void RestartCheck();
  Routine AskRunningGame();
  void OnRunningGame(const std::string& answer);
  void LeaveWaitingTable();
  void GiveBetBack();
  void OnclickBack();

  Ref<Button> btnBack;
  Ref<SceneObject> ribbon;
  Ref<::Text> txtWaiting;
  bool noInternet = false;  // the player was told that the connection is lost
  bool wasAway = false;     // it was lost since the search began
  Routine waitforSOcketConnect;
};
