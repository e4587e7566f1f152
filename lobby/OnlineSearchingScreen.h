#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "lobby/TableConnection.h"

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

  void OnTable(const RoomTableId& table);
  void OnLost();
  void LeaveWaitingTable();
  void GiveBetBack();
  void OnclickBack();

  Ref<Button> btnBack;
  Ref<SceneObject> ribbon;
  Ref<::Text> txtWaiting;
  Ref<TableConnection> connection;
};
