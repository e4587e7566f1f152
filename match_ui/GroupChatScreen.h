#pragma once

#include "engine/ui/InputField.h"
#include "match_ui/ChatHistory.h"

// What was said at the table, and two ways to say something: everybody in a tap what each reads in their own
// language, and who has signed in whatever they like.
class GroupChatScreen : public Component {
 public:
  TEMPLATE_FIELDS(input, btnSend, btnClose, warning, friendly, quickTexts)

  // A filter. Drops pictures and accents that would stand on their own, but keeps the vowel signs that Hindi,
  // Arabic and Urdu are written with.
  static char32_t Validate(const std::string& value, int place, char32_t typed);

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnClickMsg(int index);
  void OnClickLiveChat();
  void CustomChatResponse(bool wasSent);
  void ShowWarning(bool on);
  void OnClickBack();

  Ref<InputField> input;
  Ref<Button> btnSend, btnClose;
  Ref<SceneObject> warning, friendly, quickTexts;
  bool isSaying = false;
  std::string sent;  // until the server has passed it on
};
