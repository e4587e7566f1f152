#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"
#include "match/ChatPayloads.h"

// What one player wrote without anybody else between: the picture, the name, and a bubble for each message.
class ChatRow : public Component {
 public:
  void Init(const std::string& sender);
  void Add(const std::string& text);
  TEMPLATE_FIELDS(profilePic, frame, playerName, bubbles, bubble)

 private:
  Ref<Image> profilePic, frame;
  Ref<::Text> playerName;
  Ref<SceneObject> bubbles;
  std::string bubble, art;  // the template of a bubble, and its colour
};

// All that was written at this table, the own rows on the other side.
class ChatHistory : public Component {
 public:
  void ClearHistory();
  TEMPLATE_FIELDS(ownRow, otherRow, rows, empty)

 private:
  void OnEnable() override;
  void OnDisable() override;
  void MaintainChatList();
  void ShowNewest();

  std::string ownRow, otherRow;  // their templates
  Ref<Scroll> rows;
  Ref<SceneObject> empty;  // invites to write the first message
  Ref<ChatRow> last;
  std::vector<InGameChatResponse> drawn;
};
