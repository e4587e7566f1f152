#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"

// Asks the player whose number was typed to become a friend, and shares the own number.
class AddFriendSearchScreen : public Component {
 public:
  TEMPLATE_FIELDS(searchField, searchBtn, shareBtn, userId, defaultInfo)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void SearchPlayer();
  void ShareNumber();

  Ref<InputField> searchField;
  Ref<Button> searchBtn, shareBtn;
  Ref<::Text> userId, defaultInfo;
};
