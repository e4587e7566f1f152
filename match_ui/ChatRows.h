#pragma once

#include "app/ChatPayloads.h"
#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"

enum class EClientEvent;

// What one player wrote without anybody else between: the picture, the name where there is room for one, and
// a bubble for each message.
class ChatRow : public Component {
 public:
  SceneObject& Add(const std::string& text);
  Ref<Image> profilePic, frame;
  Ref<::Text> playerName;
  std::string art;  // of the bubbles, if not their template's
  TEMPLATE_FIELDS(profilePic, frame, bubbles, bubble)
  OPTIONAL_FIELDS(playerName)

 private:
  Ref<SceneObject> bubbles;
  std::string bubble;  // the template of one
};

// A conversation, the own rows on the other side. Of a long one the end is shown, and what was said before
// when the player comes to the top.
class ChatRows : public Component {
 public:
  TEMPLATE_FIELDS(ownRow, otherRow, rows, empty)
  OPTIONAL_FIELDS(heading)

 protected:
  explicit ChatRows(EClientEvent news) : news(news) {}
  virtual std::vector<InGameChatResponse> Messages() const = 0;
  virtual std::string TextOf(const InGameChatResponse& message) const { return message.msg; }
  virtual void Describe(ChatRow& row, const std::string& sender) const = 0;
  // What stands over a message, if not the same stands over the one before.
  virtual std::string HeadingOf(const InGameChatResponse&) const { return ""; }

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;
  void MaintainChatList();
  void Draw(const std::vector<InGameChatResponse>& said);
  void ClearHistory();
  void ShowEarlier();
  void ShowNewest();

  EClientEvent news;                      // says that there is something new
  std::string ownRow, otherRow, heading;  // their templates
  Ref<Scroll> rows;
  Ref<SceneObject> empty;  // invites to write the first message
  Ref<ChatRow> last;
  std::vector<InGameChatResponse> drawn;
  std::string over;    // what stands over the last of them
  size_t earlier = 0;  // messages before those that are drawn
  float height = 0;    // of what is seen of them
};
