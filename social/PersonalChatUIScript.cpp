/*
 * Draws the chat with one friend and hands what the player does there to PersonalChatManager,
 * which holds the opened friend, the drafts and the messages. The popup keeps no friend of its
 * own: its methods ask Opened(), so that has to be set before anything is drawn. Changes come back
 * through PERSONAL_CHAT, which the popup answers with ShowDraft and the history takes through
 * ChatRows. Profile and friend list changes lead to a full Show instead.
 */
#include "social/PersonalChatUIScript.h"

#include "account/LoginManager.h"
#include "account/SocialSignIn.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "ads/facade/AdsManager.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/PlayerPictures.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "base/Milliseconds.h"
#include "base/Text.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"
#include "match_ui/GameUI.h"
#include "match_ui/GroupChatScreen.h"
#include "menu/MenuPlans.h"
#include "net/PlayerProfile.h"
#include "net/TimeSynchronizer.h"
#include "social/FriendRequests.h"
#include "social/PersonalChatManager.h"

COMPONENT(PersonalChatUIScript);
COMPONENT(PersonalChatHistory);

namespace {

// Dereferences the instance at once, so it is only for times when the manager surely exists;
// OnDisable tests for it instead.
PersonalChatManager& Chats() {
  return *PersonalChatManager::Instance();
}

// Measured against TheLoop().Now(), like sentAt.
constexpr double kDoubleTap = 0.6;

// Takes the local clock as if it were UTC before dividing, so that days change at local midnight.
// Two hours ahead of UTC, 23:00 UTC on day 10 is 01:00 on day 11, and the answer is 11.
int64_t DayOf(int64_t time) {
  return DateTime::Local(time).AsUtc() / Milliseconds::kDay;
}

}  // namespace

void PersonalChatUIScript::Open(const std::string& friendId) {
  if (!IsIn(EScene::Menu) && !IsIn(EScene::Ludo))
    return ToastManager::Instance()->ShowToast("Chat box can't be opened in City");
  // Comes before the popup is looked for or made, because OnCreate calls Show, which already reads
  // Opened(). The refusal above comes earlier still, so the opened chat stays as it was.
  Chats().SetOpened(friendId);
  auto flow = ScreenFlow::Instance();
  auto open = flow->Find(EPopup::PERSONALCHAT);
  if (!open) return void(flow->ShowPopup(EPopup::PERSONALCHAT));
  auto chat = open->Get<PersonalChatUIScript>();
  chat->deleteQuestion->Hide();  // it was about the other friend
  chat->Show();
  // Show draws only the popup's own fields. The history changes to the new friend through this
  // event.
  EventManager::Instance()->ExecuteEvent(EClientEvent::PERSONAL_CHAT);
}

void PersonalChatUIScript::OnCreate() {
  btnClose->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose);
  toggleChatBtn->onChange += Handler(this, &PersonalChatUIScript::ToogleChat);
  deleteBtn->onClick += {this, [this] { deleteQuestion->Show(); }};
  btnKeep->onClick += {this, [this] { deleteQuestion->Hide(); }};
  btnDelete->onClick += Handler(this, &PersonalChatUIScript::DeleteChat);
  inputCustomMessage->filter = GroupChatScreen::Validate;
  // Opened() is read at each change, not when the handler is made, so one popup can go from friend
  // to friend and each keeps a half-written line.
  inputCustomMessage->onChange += {this, [](std::string typed) { Chats().Draft(Chats().Opened()) = typed; }};
  inputCustomMessage->onEnter += Handler(this, &PersonalChatUIScript::OnClickLiveChat);
  btnSend->onClick += Handler(this, &PersonalChatUIScript::OnClickLiveChat);
  OfferSignIns();
  EventManager::Instance()->RegisterEvent(EClientEvent::PERSONAL_CHAT,
                                          Handler(this, &PersonalChatUIScript::ShowDraft));
  LoginManager::Instance()->onProfile += Handler(this, &PersonalChatUIScript::Show);
  FriendRequests::Instance()->onList += {this, [this](ListType, bool) { Show(); }};
  Show();
  CallEvery(FriendRequests::kFresh, FriendRequests::kFresh, &PersonalChatUIScript::Fetch);
  if (AdsManager::Instance()->ShowBanner(Placements_BannerAd::FriendsChat))
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::banner_ads, "friend_chat_screen");
}

void PersonalChatUIScript::OfferSignIns() {
  signIns.front()->Object().Parent()->SetShown(!IsIn(EScene::Ludo));  // nobody leaves a match for it
  // The order has to be that of signIns in the template, which must hold at least these three
  // buttons: signIns[1] signs in with Google.
  constexpr ELoginType kProviders[] = {ELoginType::FACEBOOK, ELoginType::GOOGLE, ELoginType::APPLE};
  for (size_t i = 0; i < std::size(kProviders); ++i)
    signIns[i]->onClick += {this, [provider = kProviders[i]] {
                              if (!TellIfOffline()) SocialSignIn::With(provider)->Login();
                            }};
  // A login begins the menu anew.
  LoginManager::Instance()->onLoginSuccessfully += {this, [] { OfPlayer<MenuPlans>().openFriends = true; }};
}

// Whether the friend is still there.
void PersonalChatUIScript::Fetch() {
  // Whoever isn't a game friend is looked for in the Facebook list. The answer comes back through
  // onList, which calls Show and so renews the online mark.
  bool isOfGame = OfPlayer<FriendLists>().IsGameFriend(Chats().Opened());
  FriendRequests::Instance()->Fetch(isOfGame ? ListType::GameFriend : ListType::FbFriend);
}

void PersonalChatUIScript::OnDisable() {
  // With nobody opened, what the friend writes from now on counts as unread again. The managers
  // are tested here because they may already be gone when the popup goes.
  if (auto chats = PersonalChatManager::Instance()) chats->SetOpened("");
  if (auto ads = AdsManager::Instance()) ads->Hidebanner(Placements_BannerAd::FriendsChat);
  GameUI::CheckForAds();
}

void PersonalChatUIScript::Show() {
  const std::string& friendId = Chats().Opened();
  // A friend who drops off the list while the chat is open leaves name and picture as last drawn;
  // the rest is still brought up to date.
  if (auto who = OfPlayer<FriendLists>().Friend(friendId)) {
    Playername->Set(who->name);
    GetProfileImageByPImg(who->pImg, *profile);
    ShowFrame(*Frame, who->equippedItem.frameId);
    isOnline->SetArt(who->isOnline ? "ui/online" : "ui/offline");
    isOnlineText->SetTerm(who->isOnline ? "25" : "26");
  }
  bool isChatOn = Chats().IsChatOn(friendId);
  // Silently, since onChange would call ToogleChat and write back the setting that has just been
  // read.
  toggleChatBtn->SetOnSilently(isChatOn);
  chatIsOff->SetShown(!isChatOn);
  writing->SetShown(IsSignedIn());
  Obj_SignInWarning->SetShown(!IsSignedIn());
  ShowDraft();
}

// What couldn't be sent stands in the line again.
void PersonalChatUIScript::ShowDraft() {
  auto& draft = Chats().Draft(Chats().Opened());
  // While the player types, onChange has already made the two equal and the line is left alone.
  // They differ when the draft was changed elsewhere, by sending or by another friend being
  // opened.
  if (inputCustomMessage->Value() != draft) inputCustomMessage->SetValue(draft);
  deleteBtn->SetUsable(!Chats().With(Chats().Opened()).empty());
}

void PersonalChatUIScript::OnClickLiveChat() {
  // A line of nothing but spaces counts as empty and is wiped, draft first, since ShowDraft copies
  // the draft into the line.
  if (Trim(inputCustomMessage->Value()).empty()) {
    Chats().Draft(Chats().Opened()).clear();
    ShowDraft();
    // A second tap right after sending finds the line already emptied and shouldn't be scolded.
    // Sent at 10.0, a tap at 10.4 stays silent, while one at 11.0 brings the toast.
    if (TheLoop().Now() - sentAt < kDoubleTap) return;
    return ToastManager::Instance()->ShowToast("Please enter a message to send");
  }
  if (TellIfOffline()) return;
  // What goes out is the draft, not the line's value; onChange keeps them the same. Offline this
  // isn't reached, so the text stays where it is.
  Chats().SendDraft(Chats().Opened());
  sentAt = TheLoop().Now();
  inputCustomMessage->Focus();  // the next one can follow at once
}

void PersonalChatUIScript::ToogleChat(bool on) {
  Chats().SetChatOn(Chats().Opened(), on);
  chatIsOff->SetShown(!on);
}

void PersonalChatUIScript::DeleteChat() {
  deleteQuestion->Hide();
  Chats().DeleteLocalPersonalChatData(Chats().Opened());
  // ShowDraft wouldn't do: deleting also forgets whether the chat was off, so the toggle has to be
  // drawn again.
  Show();
}

PersonalChatHistory::PersonalChatHistory() : ChatRows(EClientEvent::PERSONAL_CHAT) {}

std::vector<InGameChatResponse> PersonalChatHistory::Messages() const {
  return Chats().With(Chats().Opened());
}

// The player is asked for first, being no friend of their own. A sender who is neither leaves the
// row's picture and frame untouched.
void PersonalChatHistory::Describe(ChatRow& row, const std::string& sender) const {
  if (sender == ThePlayer().UserId()) {
    SetPlayerProfilePic(*row.profilePic);
    ShowFrame(*row.frame, ThePlayer().equippedItem.frameId);
  } else if (auto who = OfPlayer<FriendLists>().Friend(sender)) {
    GetProfileImageByPImg(who->pImg, *row.profilePic);
    ShowFrame(*row.frame, who->equippedItem.frameId);
  }
}

std::string PersonalChatHistory::HeadingOf(const InGameChatResponse& message) const {
  int64_t sent = std::strtoll(message.messageTime.c_str(), nullptr, 10);
  // Counts calendar days, not spans of 24 hours: a message from 23:50 read at 00:10 is one day
  // old. A time ahead of the clock gives a negative number and is headed as today.
  int64_t days = DayOf(TimeSynchronizer::Instance()->CurrentTimeStamp()) - DayOf(sent);
  auto words = LocalizationManager::Instance();
  constexpr const char* kDaysAgo = "386";
  return days <= 0 ? words->GetTerm("chat.today") : Fill(words->GetTerm(kDaysAgo), days);
}
