#pragma once

#include <string>
#include <vector>

#include "app/ChatPayloads.h"
#include "engine/core/Singleton.h"
#include "menu/Banner.h"

// What friends write to each other. All of it is kept on this device, for each player who plays here, and
// announced by EClientEvent::PERSONAL_CHAT. The server keeps a message until it has arrived for good.
class PersonalChatManager : public WholeRun<PersonalChatManager> {
 public:
  // Oldest first.
  const std::vector<InGameChatResponse>& With(const std::string& friendId) const;
  int UnreadFrom(const std::string& friendId) const;
  bool HasUnread() const;
  // Whose chat the player is looking at; empty for nobody's. What they write has been read.
  void SetOpened(const std::string& friendId);
  const std::string& Opened() const { return openedChatPlayerId; }

  // What the player is about to write. Sent, it is kept; when that fails, it is a draft again.
  std::string& Draft(const std::string& friendId);
  void SendDraft(const std::string& friendId);
  // Also forgets whether the friend's new messages are kept out.
  void DeleteLocalPersonalChatData(const std::string& friendId);

  // A friend's new messages can be kept out.
  bool IsChatOn(const std::string& friendId) const;
  void SetChatOn(const std::string& friendId, bool on);

 private:
  void OnStart() override;
  void SendNext(const std::string& friendId);
  void InGameChatOnResponse(const std::string& push);
  // What has arrived while the player was away.
  void ReadUndeliverMessage();
  void UndeliverdMsgResponce(const std::string& answer);
  // Keeps them and tells the server so. Answers whether any was new.
  bool Take(std::vector<InGameChatResponse> messages);
  void ShowBanner(const InGameChatResponse& message);

  std::string openedChatPlayerId;
  Ref<Banner> banner;
  std::string bannerOf;
};
