#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "net/LoginTypes.h"

// The live connection is lost: the player waits for it, and may leave or try again when that takes long.
// Closes by itself when it is back.
class NoSocketPopUpFTUE : public Component {
 public:
  float menuAfter = 8, retryAfter = 30;  // seconds
  TEMPLATE_FIELDS(status, waiting, Btn_Menu, Btn_Retry)
  OPTIONAL_FIELDS(menuAfter, retryAfter)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnSocket(SOCKET_STATE state);
  void OnTryagain();
  void OnMainMenu();
  void Close();
  void resetPopup();
  Routine ShowButtons();

  Ref<::Text> status, waiting;
  Ref<Button> Btn_Menu, Btn_Retry;
  Routine showButtons;
};
