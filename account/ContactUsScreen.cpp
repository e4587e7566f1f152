/*
 * Lets the player write to support or add words to a rating, checks the form and posts it. Open()
 * stores where the player came from and the stars before it shows the page, because filling the
 * form and choosing the endpoint both depend on them. While the page runs, the send button follows
 * the fields and the pending request. A press checks the input, then the connection, then posts;
 * success leaves the page, a refusal keeps it as written.
 */
#include "account/ContactUsScreen.h"

#include <fmt/format.h>

#include <algorithm>

#include "account/AccountDeleteHandler.h"
#include "app/GameConfig.h"
#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "base/Log.h"
#include "base/Random.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/PlayerProfile.h"

COMPONENT(ContactUsScreen);

namespace {

// What the server is told; players read the texts from 193 on. The first is no answer yet.
constexpr const char* kIssuesList[] = {"", "Match", "Purchase", "City", "Account", "Other"};
// Entry i shows text 193 + i, so "Account", entry 4, shows 197. Moving entries in the list means
// moving kAccountIssue and the texts with them.
constexpr int kFirstIssueText = 193, kAccountIssue = 4;
constexpr size_t kShortestMessage = 15;

// How the page was opened last.
struct Letter {
  ContactUsScreen::PopUpAt from = ContactUsScreen::PopUpAt::Compose;
  int stars = 0;
};

std::string Term(const std::string& id) {
  return LocalizationManager::Instance()->GetTerm(id);
}

void Say(const char* id) {
  ToastManager::Instance()->ShowToast(Term(id));
}

const StartConfig& Config() {
  return TheConfig().start;
}

}  // namespace

void ContactUsScreen::Open(PopUpAt from, int stars) {
  // Replaces the whole letter, so no stars from an earlier rating remain.
  Of<Letter>() = {from, stars};
  if (IsIn(EScene::Map)) return ScreenFlow::Instance()->ShowScreen(MapScreens::ContactUs);
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::CONTACTUS);
}

void ContactUsScreen::OnCreate() {
  Btn_Send->onClick += Handler(this, &ContactUsScreen::BtnAct_Send);
  Btn_MailText->onClick += Handler(this, &ContactUsScreen::OnClickSupportMail);
  IF_Answer->filter = InputField::OnlyDigits;
}

void ContactUsScreen::OnEnable() {
  std::vector<DropDown::Option> issues;
  // The options keep the order of kIssuesList, because the chosen position is later used as an
  // index into it.
  for (size_t i = 0; i < std::size(kIssuesList); ++i)
    issues.push_back({Term(std::to_string(kFirstIssueText + int(i))), ""});
  Dd_IssuesList->SetOptions(issues);
  Dd_IssuesList->Choose(Of<Letter>().from == PopUpAt::BlockedPlayer ? kAccountIssue : 0);
  Text_PlayerId->Set(ThePlayer().Name.Get());
  Text_MailText->SetTerm("contact.mail", {Config().supportEmail});
  for (auto& field : {IF_Email, IF_Answer, IF_Message}) field->SetValue("");
  // Each opening gets a new sum along with the emptied fields.
  Generate_Question();
}

// The rating that led here has waited for it.
void ContactUsScreen::OnDisable() {
  // Reported at every closing, not just after a rating; the queue may not exist.
  if (auto queue = PopupOrderManager::Instance()) queue->OnClosed(POPUPORDER::RateUs);
}

void ContactUsScreen::Generate_Question() {
  int a = 1 + Of<Random>().Below(8), b = 1 + Of<Random>().Below(8);
  // Example: a = 3 and b = 5 show "3+5 =", and ianswer becomes 8.
  Text_Question->Set(fmt::format("{}+{} =", a, b));
  ianswer = a + b;
}

void ContactUsScreen::OnFrame() {
  MenuPage::OnFrame();
  // Looks only for empty fields; whether their content will do is checked at the press, where a
  // toast can name the problem.
  bool isFilled = !IF_Email->Value().empty() && !IF_Answer->Value().empty() && !IF_Message->Value().empty();
  // Sets the button only when its state has to change, not in every frame.
  if (Btn_Send->IsUsable() != (isFilled && !isSending)) Btn_Send->SetUsable(isFilled && !isSending);
}

// Whether an address exists, only a letter can tell: this finds what was typed wrongly.
bool ContactUsScreen::validateEmail(std::string_view address) {
  auto parts = Split(address, '@');
  if (parts.size() != 2 || parts[0].empty() || address.find_first_of(" \t") != address.npos) return false;
  auto places = Split(parts[1], '.');
  return places.size() > 1 && !std::ranges::count(places, "");
}

bool ContactUsScreen::validateMessage(const std::string& message) {
  // Trim() rules out a message of nothing but blanks, however long; the length is taken from the
  // text as typed.
  return !Trim(message).empty() && LengthInUnits(message) >= kShortestMessage;
}

// The text that says it; null when the letter can go.
const char* ContactUsScreen::WhatIsMissing() const {
  // The first check that fails decides the text, so a press brings one complaint at a time.
  if (!validateEmail(Trim(IF_Email->Value()))) return "205";
  if (IF_Answer->Number() != ianswer) return "204";
  if (!validateMessage(IF_Message->Value())) return "203";
  // Entry 0 is the empty one. Refusing it and anything below also keeps the index valid when the
  // letter is built.
  if (Dd_IssuesList->Chosen() <= 0) return "202";
  return nullptr;
}

void ContactUsScreen::BtnAct_Send() {
  if (const char* missing = WhatIsMissing()) return Say(missing);
  if (!TellIfOffline()) Post_ContactUsAPI();
}

void ContactUsScreen::Post_ContactUsAPI() {
  auto& [from, stars] = Of<Letter>();
  bool isRating = from == PopUpAt::Rate;
  CContactData letter{std::string(Trim(IF_Email->Value())), ThePlayer().UserId(),
                      kIssuesList[Dd_IssuesList->Chosen()], IF_Message->Value()};
  if (isRating) {
    letter.stars = stars;
    letter.name = ThePlayer().Name;
  }
  // Set before the call, so OnFrame() disables the button until OnSent() or OnRefused() resets it;
  // otherwise a second press could send the letter twice.
  isSending = true;
  RestAPI::Call(isRating ? NetworkConstant::rateus : NetworkConstant::submitfeedback, "POST", letter,
                Handler(this, &ContactUsScreen::OnSent), Handler(this, &ContactUsScreen::OnRefused));
}

void ContactUsScreen::OnSent(const CRestResponse&) {
  isSending = false;
  Say("206");
  // The answer may come after the player has left; Leave() would then turn back a different
  // screen.
  if (Object().IsActive()) Leave();
}

// What was written stays, to be sent again.
void ContactUsScreen::OnRefused(const CRestErrorResponse& reply) {
  isSending = false;
  Log::Warning("the letter was not taken: {}", reply.Status);
  Say("207");
}

void ContactUsScreen::OnBack() {
  auto& issues = *Dd_IssuesList->list;
  // With the list open, the first press only folds it up and the next one leaves.
  issues.IsShown() ? issues.Hide() : Leave();
}

void ContactUsScreen::Leave() {
  auto flow = ScreenFlow::Instance();
  // Goes back first, so that the popup below opens over the previous screen.
  flow->ShowPrevScreen();
  // Whoever can't play comes back to the popup that says so.
  if (AccountDeleteHandler::IsShutOut()) flow->ShowPopup(EPopup::ACCOUNT_DELBLOCKED);
}

void ContactUsScreen::OnClickSupportMail() {
  if (TellIfOffline()) return;
  std::string subject = Fill(Term("contact.mail-subject"), "v" + Of<Device>().version);
  std::string body = Fill(Term("contact.mail-text"), ThePlayer().UserId());
  // Subject and body are encoded after filling, so a space or "&" in them can't break up the
  // address.
  Of<Device>().OpenAddress("mailto:" + Config().supportEmail + "?subject=" + UrlEncode(subject) +
                           "&body=" + UrlEncode(body));
}
