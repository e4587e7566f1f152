/*
 * Decides when the chat buttons are there, whether they can be pressed and what they open.
 * Visibility is worked out anew in each frame, while the rest after a message hangs on a delayed
 * call.
 */
#include "match_ui/ChatButtons.h"

#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/Settings.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "match/BoardController.h"
#include "match/LudoController.h"
#include "net/InternetReachability.h"

COMPONENT(ChatButtons);

static void Open(EGameScreens screen) {
  // A disabled chat is explained even without a connection. With the chat enabled but no
  // connection, a press does nothing.
  if (Of<Settings>().isChatDisable)
    ScreenFlow::Instance()->ShowScreen(EGameScreens::CHATDISABLESCREEN);
  else if (InternetReachability::Instance()->IsOnline())
    ScreenFlow::Instance()->ShowScreen(screen);
}

void ChatButtons::OnInstance() {
  btnChat->onClick += Handler(this, &ChatButtons::OnClickChat);
  btnEmoji->onClick += Handler(this, &ChatButtons::OnClickEmoji);
}

void ChatButtons::OnClickChat() {
  Open(EGameScreens::GROUP_CHAT);
}

void ChatButtons::OnClickEmoji() {
  Open(EGameScreens::EMOJI);
}

void ChatButtons::SetResetEmojiAndMsg(bool usable) {
  constexpr double kSeen = 3;
  btnChat->SetUsable(usable);
  btnEmoji->SetUsable(usable);
  // A pending call is dropped first, or the one from an earlier message would end the new rest too
  // soon.
  CancelCalls(&ChatButtons::SetResetEmojiAndMsg);
  if (!usable) CallLater(kSeen, &ChatButtons::SetResetEmojiAndMsg, true);
}

void ChatButtons::OnFrame() {
  auto ludo = LudoController::Instance();
  auto& players = TheBoard().player;
  constexpr double kAfterStart = 1;
  double now = Of<Stage>().Time();
  // Pushed ahead until the match starts: if that happens at 12 s, the buttons can come at about 13
  // s.
  if (!ludo->gameStarted) comeAt = now + kAfterStart;
  // While the server plays for the player, the way back into the match takes their place.
  bool isHere = ludo->IsOnline() && now >= comeAt && !players.empty() && !TheBoard().Own().data.isBot;
  ChatAndEmoji->SetShown(isHere);
  for (auto& mark : {ChatToggleImage, EmojiToggleImage}) mark->SetShown(Of<Settings>().isChatDisable);
}
