#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"

// Asks the player whose number was typed to become a friend.
class AddFriendSearchScreen : public Component {
 public:
  TEMPLATE_FIELDS(searchField, searchBtn, userId, defaultInfo)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void SearchPlayer();

  Ref<InputField> searchField;
  Ref<Button> searchBtn;
  Ref<::Text> userId, defaultInfo;
};
