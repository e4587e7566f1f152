#pragma once

#include "engine/ui/Button.h"
#include "lobby/TablePayloads.h"
#include "net/LoginTypes.h"

// Waits at a table of the server for the other players, until the match begins or nobody has come.
class OnlineSearchingScreen : public Component {
 public:
  TEMPLATE_FIELDS(btnBack)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void StartGameReciever(const std::string& push);
  void NoTableFound(const std::string& push);
  void SocketConnected(SOCKET_STATE state);
  void OnRunningGame(const std::string& answer);
  void OnclickBack();
  void Leave();

  Ref<Button> btnBack;
};

// Asks the server for a seat at a public table and opens the match's scene when there is one.
class TableRequest : public Component {
 public:
  void Ask(int players, EModeType mode);
  Routine AskWhenConnected(int players, EModeType mode);

 private:
  void OnAnswer(const std::string& answer);
  bool isAsking = false;
};
