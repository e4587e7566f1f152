/*
 * Offers ready-made sayings and emojis on the result screen and sends the chosen one to the table.
 * The buttons are made once, for a table of two or a larger one, and each carries its type and
 * index, which is all that is sent. After a saying the chat button is blocked until the sending
 * has failed or a pause is over.
 */
#include "match_ui/ResultChat.h"

#include "app/GameConfig.h"
#include "app/Settings.h"
#include "app/TellIfOffline.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "match/MatchChat.h"
#include "match/TheMatch.h"

COMPONENT(ResultChat);

namespace {

constexpr double kPause = 3;  // while the last words are still to be seen

bool IsForTwo() {
  return TheMatch().playerTap.NoOfPlayers == 2;
}

}  // namespace

void ResultChat::OnCreate() {
  btnChat->onClick += Handler(this, &ResultChat::Open);
  btnCloseChat->onClick += Handler(this, &ResultChat::CloseByTap);
  auto& sayings = TheConfig().quickChat;
  auto type = IsForTwo() ? EChatMsgType::TWO_P_RESULT_MSG : EChatMsgType::FOUR_P_RESULT_MSG;
  for (int i = 0; i < int((IsForTwo() ? sayings.strResultMsg2P : sayings.strResultMsg4P).size()); ++i) {
    auto button = Of<Templates>().Copy<Button>("ResultText", *texts);
    // The label comes from the same type and index that are sent, so the button shows what
    // ResultText gives for them.
    button->Object().GetBelow<::Text>()->Set(ResultText(type, i));
    button->onClick += HandlerOf<>(this, [this, type, i] { Say(type, i); });
  }
  for (int i = 0; i < kResultEmojis; ++i) {
    auto button = Of<Templates>().Copy<Button>("ResultEmoji", *emojis);
    button->Object().FindBelow("emoji", Look::All)->Get<Image>()->SetArt("emojis/" + std::to_string(i));
    auto kind = IsForTwo() ? EChatMsgType::TWO_P_RESULT_EMOJI : EChatMsgType::FOUR_P_RESULT_EMOJI;
    button->onClick += HandlerOf<>(this, [this, kind, i] { Say(kind, i); });
  }
}

void ResultChat::OnEnable() {
  // Read each time the screen is enabled, so a changed setting counts from the next time on.
  btnChat->Object().SetShown(!Of<Settings>().isChatDisable);
}

void ResultChat::Open() {
  chatPanel->Show();
  // The sheet is found by its position, so it has to stay the panel's child at index 1.
  SceneObject& sheet = *chatPanel->Child(1);
  sheet.SetScale(0);
  opening = ScaleTo(sheet, 1, 0.25).With(Ease::OutBack);
}

void ResultChat::Close() {
  chatPanel->Hide();
}

// A double tap opens it, and doesn't close it again.
void ResultChat::CloseByTap() {
  if (opening.IsDone()) Close();
}

void ResultChat::Say(EChatMsgType type, int index) {
  if (TellIfOffline()) return;
  Close();
  // Blocked before sending: if the answer came at once, blocking afterwards would undo its
  // release.
  btnChat->SetUsable(false);
  SendToTable({.type = type, .index = index}, Handler(this, &ResultChat::OnSent));
}

void ResultChat::OnSent(bool wasSent) {
  if (wasSent)
    CallLater(kPause, &ResultChat::OnSent, false);
  else
    btnChat->SetUsable(true);
}
