#pragma once

#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "match_ui/ChatRows.h"

// The chat with one friend. Whoever plays as a guest can read, and is led to signing in.
class PersonalChatUIScript : public Component {
 public:
  // At home and in matches; elsewhere the player is told that it can't be opened.
  static void Open(const std::string& friendId);
  TEMPLATE_FIELDS(profile, Frame, isOnline, Playername, isOnlineText, toggleChatBtn, deleteBtn, btnClose,
                  chatIsOff, deleteQuestion, btnKeep, btnDelete, writing, inputCustomMessage, btnSend,
                  Obj_SignInWarning, signIns)

 private:
  void OnCreate() override;
  void OnDisable() override;
  void OfferSignIns();
  void Fetch();
  // Whose chat it is, and what the player can do in it.
  void Show();
  void ShowDraft();
  void OnClickLiveChat();
  void ToogleChat(bool on);
  void DeleteChat();

  Ref<Image> profile, Frame, isOnline;
  Ref<::Text> Playername, isOnlineText;
  Ref<Toggle> toggleChatBtn;
  Ref<Button> deleteBtn, btnClose, btnKeep, btnDelete, btnSend;
  Ref<SceneObject> chatIsOff, deleteQuestion, writing, Obj_SignInWarning;
  Ref<InputField> inputCustomMessage;
  std::vector<Ref<Button>> signIns;  // with Facebook, Google and Apple
  double sentAt = 0;
};

// All that the two have written, by days.
class PersonalChatHistory : public ChatRows {
 public:
  PersonalChatHistory();

 private:
  std::vector<InGameChatResponse> Messages() const override;
  void Describe(ChatRow& row, const std::string& sender) const override;
  std::string HeadingOf(const InGameChatResponse& message) const override;
};
