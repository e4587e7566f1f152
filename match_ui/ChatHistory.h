/*
 * Fits the match chat into ChatRows, which does the drawing and looks for new messages at each
 * GROUP_CHAT event.
 */
#pragma once

#include "app/EventKeys.h"
#include "match_ui/ChatRows.h"

// All that was written at this table.
class ChatHistory : public ChatRows {
 public:
  ChatHistory() : ChatRows(EClientEvent::GROUP_CHAT) {}

 private:
  std::vector<InGameChatResponse> Messages() const override;
  std::string TextOf(const InGameChatResponse& message) const override;
  void Describe(ChatRow& row, const std::string& sender) const override;
};
