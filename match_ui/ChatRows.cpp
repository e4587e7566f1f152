/*
 * Draws a conversation and keeps it in step with a list that may grow or be replaced.
 * MaintainChatList compares the list with what is drawn, then appends or starts over, and
 * ShowEarlier goes back by a page. Throughout, drawn[i] must be the message at earlier + i, and
 * over the heading of the last one drawn.
 */
#include "match_ui/ChatRows.h"

#include <algorithm>

#include "app/EventManager.h"
#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"
#include "net/PlayerProfile.h"

COMPONENT(ChatRow);

namespace {

constexpr size_t kPage = 60;  // messages

bool IsSame(const InGameChatResponse& a, const InGameChatResponse& b) {
  return a.sender == b.sender && a.type == b.type && a.index == b.index && a.msg == b.msg;
}

}  // namespace

SceneObject& ChatRow::Add(const std::string& text) {
  constexpr float kWidest = 620, kMargin = 38, kGap = 10, kPicture = 140;
  auto plate = Of<Templates>().Copy<Image>(bubble, *bubbles);
  if (!art.empty()) plate->SetArt(art);
  auto words = plate->Object().GetBelow<::Text>();
  words->Set(text);
  Vec2 size = words->PreferredSize(kWidest);
  plate->Object().SetSize(size + Vec2{2 * kMargin, kMargin});
  bubbles->SetSize({bubbles->Size().x, bubbles->Size().y + plate->Object().Size().y + kGap});
  // The row grows with its bubbles, but never gets lower than its picture.
  Object().SetSize({Object().Size().x, std::max(kPicture, bubbles->Size().y - bubbles->Position().y)});
  return plate->Object();
}

void ChatRows::OnCreate() {
  rows->onScroll += {this, [this] {
                       if (earlier > 0 && rows->Position() <= 0) ShowEarlier();
                     }};
}

void ChatRows::OnEnable() {
  // Messages that came while the list was disabled raised no call here, so it catches up right
  // after registering.
  EventManager::Instance()->RegisterEvent(news, Handler(this, &ChatRows::MaintainChatList));
  MaintainChatList();
}

void ChatRows::OnDisable() {
  if (auto events = EventManager::Instance())
    events->UnRegisterEvent(news, Handler(this, &ChatRows::MaintainChatList));
}

// Where there is less room, or more again, the same stands at the lower edge.
void ChatRows::OnFrame() {
  float now = rows->Object().Size().y, before = std::exchange(height, now);
  float room = rows->content->Size().y - now;
  // The position runs from 0 at the top to 1 at the end. Losing 100 of height with 500 left to
  // scroll therefore moves it by 0.2.
  if (before > 0 && now != before && room > 0) rows->SetPosition(rows->Position() + (before - now) / room);
}

void ChatRows::ClearHistory() {
  for (auto& row : rows->content->Children()) row->DestroyNow();
  drawn.clear();
}

void ChatRows::MaintainChatList() {
  auto said = Messages();
  empty->SetShown(said.empty());
  // After a reconnection the server's list has taken the place of the one drawn here.
  bool goesOn = said.size() >= earlier + drawn.size() &&
                std::equal(drawn.begin(), drawn.end(), said.begin() + long(earlier), IsSame) &&
                (drawn.empty() || HeadingOf(drawn.back()) == over);
  // Starts over if the list got shorter, differs from what is drawn, or would now give the last
  // message another heading.
  if (!goesOn) ClearHistory();
  // Begins with the last page: of 150 messages 90 are held back, of 40 none.
  if (drawn.empty()) earlier = said.size() - std::min(said.size(), kPage);
  if (said.size() == earlier + drawn.size()) return;
  Draw(said);
  CallLater(0, &ChatRows::ShowNewest);  // once the rows are arranged
}

void ChatRows::Draw(const std::vector<InGameChatResponse>& said) {
  // Bubbles spring in only when they join others. After ClearHistory they simply appear.
  bool isLive = !drawn.empty();
  for (size_t i = earlier + drawn.size(); i < said.size(); ++i) {
    const InGameChatResponse& message = said[i];
    std::string before = std::exchange(over, HeadingOf(message));
    bool isHeaded = !over.empty() && (drawn.empty() || before != over);
    if (isHeaded) Of<Templates>().Copy<::Text>(heading, *rows->content)->Set(over);
    // A row is shared until the sender changes or a heading comes between. The test for an empty
    // list must stand before back().
    if (isHeaded || drawn.empty() || drawn.back().sender != message.sender) {
      bool isOwn = message.sender == ThePlayer().UserId();
      last = Of<Templates>().Copy<ChatRow>(isOwn ? ownRow : otherRow, *rows->content);
      Describe(*last, message.sender);
    }
    SceneObject& plate = last->Add(TextOf(message));
    if (isLive) SpringIn(plate);
    drawn.push_back(message);
  }
}

// What was seen stays where it was.
void ChatRows::ShowEarlier() {
  float before = rows->content->Size().y;
  ClearHistory();
  // From 90 it goes to 30, then to 0. The minimum keeps the unsigned count from wrapping round.
  earlier -= std::min(earlier, kPage);
  Draw(Messages());
  // The new height is needed at once, so the layout can't wait for its usual time.
  Of<Layouts>().Arrange(rows->Object());
  float now = rows->content->Size().y;
  // The added height becomes a share of the room: from 1000 to 1600 in a view of 600 gives 600 /
  // 1000 = 0.6. The lower bound of 1 prevents a division by zero.
  rows->SetPosition((now - before) / std::max(1.f, now - rows->Object().Size().y));
}

void ChatRows::ShowNewest() {
  rows->SetPosition(1);
}
