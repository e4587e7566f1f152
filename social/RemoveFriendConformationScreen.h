#pragma once

#include "engine/ui/Button.h"

// Asks once more before a friend is removed.
class RemoveFriendConformationScreen : public Component {
 public:
  static void Ask(const std::string& userId, const std::string& name);
  TEMPLATE_FIELDS(playerToRemove, btnYes, BtnNo)

 private:
  void OnCreate() override;
  void Remove();

  std::string playerID;
  Ref<::Text> playerToRemove;
  Ref<Button> btnYes, BtnNo;
};
