/*
 * Supplies the conversation list with the messages of the match, their words and the look of their
 * senders. Names, pictures and colours are looked up at the board when a row is drawn.
 */
#include "match_ui/ChatHistory.h"

#include "app/BlockedPlayers.h"
#include "app/ItemArt.h"
#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"
#include "match/BoardController.h"
#include "match/MatchChat.h"
#include "match/TheMatch.h"

COMPONENT(ChatHistory);

// A reconnection brings back what wasn't to be heard.
std::vector<InGameChatResponse> ChatHistory::Messages() const {
  if (!BoardController::Instance()) return {};
  // A copy is thinned out, so the match keeps its whole history and the filter is applied afresh
  // on the next call.
  auto said = TheMatch().InGameChatHistory;
  BlockedPlayers blocked;
  std::erase_if(said, [&](auto& message) { return blocked.IsChatBlocked(message.sender); });
  return said;
}

std::string ChatHistory::TextOf(const InGameChatResponse& message) const {
  // A quick message travels as a number and gets its words here.
  return message.type == EChatMsgType::QUICK ? QuickText(message.index) : message.msg;
}

void ChatHistory::Describe(ChatRow& row, const std::string& sender) const {
  Board& board = TheBoard();
  Player* player = board.Find(sender);
  // A sender who isn't found at the table still gets blue bubbles, but picture, frame and name are
  // left as the template has them.
  EColor color = player ? board.SeatOf(*player).color : EColor::BLUE;
  row.art = "ui/seat-" + ArtNameOf(color);
  if (!player) return;
  GetProfileImageByPImg(player->data.pImg, *row.profilePic);
  ShowFrame(*row.frame, player->Equipped().frameId, color);
  if (board.IsSelf(player->id))
    row.playerName->SetTerm("chat.you");
  else
    row.playerName->Set(PlayerNameUtils::InGameName(player->data.name));
}
