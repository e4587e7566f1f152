#include "match_ui/ChatHistory.h"

#include <algorithm>

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "match/MatchChat.h"
#include "match/TheMatch.h"
#include "match/board/SeatArt.h"
#include "match/board/SkinArt.h"
#include "social/BlockedPlayers.h"

COMPONENT(ChatRow);
COMPONENT(ChatHistory);

static bool IsSame(const InGameChatResponse& a, const InGameChatResponse& b) {
  return a.sender == b.sender && a.type == b.type && a.index == b.index && a.msg == b.msg;
}

void ChatRow::Init(const std::string& sender) {
  Board& board = BoardController::Instance()->board;
  Player* player = board.Find(sender);
  EColor color = player ? board.SeatOf(*player).color : EColor::BLUE;
  art = "ui/seat-" + ArtNameOf(color);
  if (!player) return;
  GetProfileImageByPImg(player->data.pImg, *profilePic);
  frame->SetArt(FrameArt(player->Equipped().frameId, ArtNameOf(color)));
  if (LudoController::Instance()->IsSelf(player->id))
    playerName->SetTerm("chat.you");
  else
    playerName->Set(PlayerNameUtils::InGameName(player->data.name));
}

void ChatRow::Add(const std::string& text) {
  constexpr float kWidest = 620, kMargin = 38, kAbove = 56, kGap = 10;
  constexpr float kPicture = 140;
  auto plate = Of<Templates>().Copy<Image>(bubble, *bubbles);
  plate->SetArt(art);
  auto words = plate->Object().GetBelow<::Text>(Look::All);
  words->Set(text);
  Vec2 size = words->PreferredSize(kWidest);
  plate->Object().SetSize(size + Vec2{2 * kMargin, kMargin});
  bubbles->SetSize({bubbles->Size().x, bubbles->Size().y + plate->Object().Size().y + kGap});
  Object().SetSize({Object().Size().x, std::max(kPicture, kAbove + bubbles->Size().y)});
}

void ChatHistory::OnEnable() {
  if (!BoardController::Instance()) return;
  EventManager::Instance()->RegisterEvent(EClientEvent::GROUP_CHAT,
                                          Handler(this, &ChatHistory::MaintainChatList));
  MaintainChatList();
}

void ChatHistory::OnDisable() {
  if (auto events = EventManager::Instance())
    events->UnRegisterEvent(EClientEvent::GROUP_CHAT, Handler(this, &ChatHistory::MaintainChatList));
}

void ChatHistory::ClearHistory() {
  for (auto& row : rows->content->Children()) row->Destroy();
  drawn.clear();
}

void ChatHistory::MaintainChatList() {
  auto said = TheMatch().InGameChatHistory;
  // A reconnection brings back what wasn't to be heard.
  BlockedPlayers blocked;
  std::erase_if(said, [&](auto& message) { return blocked.IsChatBlocked(message.sender); });
  // After a reconnection the server's list has taken the place of the one drawn here.
  if (said.size() < drawn.size() || !std::equal(drawn.begin(), drawn.end(), said.begin(), IsSame))
    ClearHistory();
  empty->SetShown(said.empty());
  if (said.size() == drawn.size()) return;
  auto& own = BoardController::Instance()->board.player[size_t(LudoController::Instance()->SelfId)];
  for (size_t i = drawn.size(); i < said.size(); ++i) {
    const InGameChatResponse& message = said[i];
    if (!last || i == 0 || said[i - 1].sender != message.sender) {
      last = Of<Templates>().Copy<ChatRow>(message.sender == own.data._userId ? ownRow : otherRow,
                                           *rows->content);
      last->Init(message.sender);
    }
    last->Add(message.type == EChatMsgType::QUICK ? QuickText(message.index) : message.msg);
    drawn.push_back(message);
  }
  CallLater(0, &ChatHistory::ShowNewest);  // once the rows are arranged
}

void ChatHistory::ShowNewest() {
  rows->SetPosition(1);
}
