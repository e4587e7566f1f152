#include "match_ui/GroupChatScreen.h"

#include "account/SocialSignIn.h"
#include "app/ChatPayloads.h"
#include "app/GameConfig.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "base/Text.h"
#include "engine/template/Templates.h"
#include "match/MatchChat.h"

COMPONENT(GroupChatScreen);

char32_t GroupChatScreen::Validate(const std::string& value, int place, char32_t typed) {
  // It joins the parts of pictures as well: nobody would see that it is left of one.
  constexpr char32_t kJoiner = 0x200D;
  std::string_view before = place > 0 ? CategoryOf(ToCodePoints(value)[size_t(place) - 1]) : "";
  if (typed == kJoiner && !before.starts_with('L') && !before.starts_with('M')) return 0;
  // So do the letters that say whose flag it is.
  constexpr char32_t kTags = 0xE0000;
  if (typed >= kTags) return 0;
  auto category = CategoryOf(typed);
  bool isVowelSign = (typed >= 0x0600 && typed <= 0x08FF) || (typed >= 0x0900 && typed <= 0x097F);
  if (category == "Mn" || category == "Me") return isVowelSign ? typed : 0;
  return category == "Cs" || category == "Sk" || category == "So" ? 0 : typed;
}

void GroupChatScreen::OnCreate() {
  input->filter = Validate;
  input->onEnter += Handler(this, &GroupChatScreen::OnClickLiveChat);
  btnSend->onClick += Handler(this, &GroupChatScreen::OnClickLiveChat);
  btnClose->onClick += Handler(this, &GroupChatScreen::OnClickBack);
  for (int i = 0; i < int(TheConfig().quickChat.strMsg.size()); ++i) {
    auto button = Of<Templates>().Copy<Button>("QuickText", *quickTexts);
    button->Object().GetBelow<::Text>()->Set(QuickText(i));
    button->click = "no";  // a message has a sound of its own
    button->onClick += HandlerOf<>(this, [this, i] { OnClickMsg(i); });
  }
}

void GroupChatScreen::OnEnable() {
  bool mustSignIn = TheConfig().start.customchat_fb_only == 1;
  bool canWrite = !mustSignIn || IsSignedIn();
  input->usable = canWrite;
  btnSend->SetUsable(canWrite);
  ShowWarning(!canWrite);
}

void GroupChatScreen::ShowWarning(bool on) {
  warning->SetShown(on);
  friendly->SetShown(!on);
}

// One at a time, and back to the board, where it is seen.
void GroupChatScreen::OnClickMsg(int index) {
  if (isSaying || TellIfOffline()) return;
  isSaying = true;
  PlaySound(EGameSfx::CHAT_MESSAGE);
  auto answered = [this](bool wasSent) {
    isSaying = false;
    if (wasSent) OnClickBack();
  };
  SendToTable({.type = EChatMsgType::QUICK, .index = index}, {this, answered});
}

void GroupChatScreen::OnClickLiveChat() {
  std::string text(Trim(input->Value()));
  if (text.empty()) return input->SetValue("");
  if (!IsSignedIn()) return ShowWarning(true);
  if (TellIfOffline()) return;
  ShowWarning(false);
  input->SetValue("");
  sent = text;
  SendToTable({.type = EChatMsgType::LIVE, .msg = text}, Handler(this, &GroupChatScreen::CustomChatResponse));
}

// What didn't arrive stands in the line again, unless the player writes something else already.
void GroupChatScreen::CustomChatResponse(bool wasSent) {
  if (!wasSent && input->Value().empty()) input->SetValue(sent);
}

void GroupChatScreen::OnClickBack() {
  auto flow = ScreenFlow::Instance();
  if (flow->IsOn(EGameScreens::GROUP_CHAT)) flow->ShowPrevScreen();
}
