/*
 * Invites the player to give feedback, shows a form made from the configured questions and sends
 * the answers. AskSoon or CountOnlineWin leaves a mark in the device's protected store, and the
 * popup queue reads it to decide whether the invitation is due. The invitation opens the form,
 * which copies one row for each question. The rows report through SetAnswer, and each report
 * decides anew whether the form may be sent. Once the answers are taken, a second mark in the
 * store keeps the invitation and the home button away.
 */
#include "settings/FeedbackForm.h"

#include <algorithm>

#include "app/ConfiguredWords.h"
#include "app/FtueFSM.h"
#include "app/GameConfig.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/FeatureButton.h"
#include "menu/MenuTap.h"
#include "menu/PopupOrderManager.h"

COMPONENT(FeedBackPopup);
COMPONENT(feedbackForm);
COMPONENT(FeedbackQstOption);

namespace {

constexpr const char *kIsDue = "ShowFeedbackForm", *kIsDone = "feedBackSubmitted",
                     *kWins = "OnlineWinCounter";
constexpr float kOptionsHeight = 300, kMessageHeight = 470;

const FeedbackFormData& Form() {
  return TheConfig().feedbackFormData;
}

const InPopupOrder feedback{{.kind = POPUPORDER::feedBackPopup,
                             .popup = EPopup::FEEDBACKPOPUP,
                             .isDue =
                                 [](const PopupData&) {
                                   // The mark for done outweighs the one for due: CountOnlineWin
                                   // goes on counting after the form was sent and may set kIsDue
                                   // again, but the invitation stays away.
                                   auto& store = Of<Device>().Protected();
                                   return store.GetBool(kIsDue) && !store.GetBool(kIsDone) &&
                                          !IsLed(FtueFSM::CurrentState());
                                 },
                             .room = PopupKind::Room::Alone}};

// Whether there is anything to read in it.
bool SaysSomething(const std::string& text) {
  // Letters have categories such as "Lu" and numbers such as "Nd", so "ok" and "5" say something,
  // while "?!" or a lone emoji doesn't. Testing code points and not bytes lets letters of other
  // scripts count, too.
  auto isWord = [](char32_t c) { return CategoryOf(c).starts_with("L") || CategoryOf(c).starts_with("N"); };
  return std::ranges::any_of(ToCodePoints(text), isWord);
}

}  // namespace

// On the home screen, until the player has sent it.
class FeedbackButton : public HomeFeature {
 public:
  void Open() override {
    if (MayOpen(Needs::Connection, "feedback")) ScreenFlow::Instance()->ShowPopup(EPopup::FEEDBACKPOPUP);
  }

 private:
  // Unlike the queue, this doesn't ask for kIsDue: while the configuration shows the button, the
  // player can open the invitation unasked.
  void ShowNews() override {
    Own().Object().SetShown(Form().m_show && !Of<Device>().Protected().GetBool(kIsDone));
  }
};
COMPONENT(FeedbackButton);

void FeedBackPopup::AskSoon() {
  Of<Device>().Protected().Set(kIsDue, true);
}

// With m_numberofmatches at 3, the first two wins store 1 and 2; the third stores 0 and makes the
// invitation due, and counting starts afresh. Zero or less turns the counting off.
void FeedBackPopup::CountOnlineWin() {
  if (Form().m_numberofmatches <= 0) return;
  auto& store = Of<Device>().Protected();
  int wins = store.GetInt(kWins) + 1;
  bool isDue = wins >= Form().m_numberofmatches;
  store.Set(kWins, isDue ? 0 : wins);
  if (isDue) AskSoon();
}

void FeedBackPopup::OnCreate() {
  feedbackBtn->onClick += Handler(this, &FeedBackPopup::openFeedback);
  // Cleared as soon as the invitation is made, not when it is answered. Whoever closes it isn't
  // asked again until AskSoon sets the mark anew.
  Of<Device>().Protected().Set(kIsDue, false);
  title->Set(ConfiguredWords(Form().formpopuptitle));
  infoText->Set(ConfiguredWords(Form().formpopuptext));
}

// It stays behind the form: whoever closes that comes back, and whatever else is due waits for both.
void FeedBackPopup::openFeedback() {
  ScreenFlow::Instance()->ShowPopup(EPopup::FEEDBACKFORM);
}

void feedbackForm::OnCreate() {
  SubmitBtn->onClick += Handler(this, &feedbackForm::submitFeedBack);
  CloseBtn->onClick += Handler(this, &feedbackForm::closeFeedbackForm);
  Get<PopupLinker>()->onBack += Handler(this, &feedbackForm::closeFeedbackForm);
  title->Set(ConfiguredWords(Form().formtitle));
  for (auto& question : Form().formdata) {
    // The place of the question, from 0, taken before the lists grow. isCompulsory, formData and
    // the rows must stay in step, because SetAnswer and checkSubmitBtn_Status use this one number
    // for all of them.
    int number = int(isCompulsory.size());
    isCompulsory.push_back(question.complusory);
    m_FeedbackResponseData.formData.push_back({question.id, question.question, ""});
    Of<Templates>().Copy<FeedbackQstOption>(row, *rows)->SetInfo(number, question, *this);
  }
  // Nothing is answered yet, so the button starts out usable only if no question is compulsory.
  checkSubmitBtn_Status();
}

// The number must be one that OnCreate gave to a row. An empty answer counts as none.
void feedbackForm::SetAnswer(int question, const std::string& answer) {
  m_FeedbackResponseData.formData[size_t(question)].ans = answer;
  checkSubmitBtn_Status();
}

// A question holds the form back only if it is compulsory and its answer is empty. While the
// answers are on their way the button stays off as well, so that they aren't sent twice.
void feedbackForm::checkSubmitBtn_Status() {
  bool isComplete = true;
  for (size_t i = 0; i < isCompulsory.size(); ++i)
    isComplete &= !isCompulsory[i] || !m_FeedbackResponseData.formData[i].ans.empty();
  SubmitBtn->SetUsable(isComplete && !isSending);
}

void feedbackForm::submitFeedBack() {
  if (TellIfOffline()) return;
  isSending = true;
  checkSubmitBtn_Status();
  // OnSent is static and goes with the ScreenFlow, so it needs nothing of the form; OnRefused
  // works on the form's own state.
  RestAPI::Call(NetworkConstant::submitfeedbackform, "POST", m_FeedbackResponseData,
                {ScreenFlow::Instance().get(), OnSent}, Handler(this, &feedbackForm::OnRefused));
}

// Whoever has closed the form meanwhile has sent it all the same.
void feedbackForm::OnSent(const CRestResponse&) {
  Of<Device>().Protected().Set(kIsDone, true);
  auto flow = ScreenFlow::Instance();
  // Either popup may be closed by now, so each is looked up and skipped if it isn't found.
  for (auto popup : {EPopup::FEEDBACKFORM, EPopup::FEEDBACKPOPUP})
    if (auto open = flow->Find(popup)) open->CurrentPopupClose(open->Object());
  flow->ShowPopup(EPopup::THANK_YOU);
}

// The answers stay, to be sent again.
void feedbackForm::OnRefused(const CRestErrorResponse& reply) {
  Log::Warning("the answers were not taken: {}", reply.Status);
  // Must come before the check, which would otherwise leave the button off and allow no second
  // try.
  isSending = false;
  checkSubmitBtn_Status();
  ToastManager::Instance()->ShowToast("Something Went Wrong");
}

void feedbackForm::closeFeedbackForm() {
  Get<PopupLinker>()->CurrentPopupClose(Object());
}

void FeedbackQstOption::SetInfo(int number, const CFeedbackForm& question, feedbackForm& of) {
  QustId = number;
  form = &of;
  qustionNum->Set(std::to_string(number + 1));
  qustionText->Set(ConfiguredWords(question.question));
  FiveOptions->SetShown(question.qtype == QuestionType::FiveOption);
  ThreeOptions->SetShown(question.qtype == QuestionType::ThreeOption);
  bool isText = question.qtype == QuestionType::TextField;
  FeedB_Message->Object().SetShown(isText);
  Object().SetSize({Object().Size().x, isText ? kMessageHeight : kOptionsHeight});
  SetOptions(*FiveOptions);
  SetOptions(*ThreeOptions);
  FeedB_Message->onEnd += Handler(this, &FeedbackQstOption::checkMessage);
}

// Each option reports its place among the children, from 0: the third one answers "2". The place
// is captured by value, since the counter moves on.
void FeedbackQstOption::SetOptions(SceneObject& group) {
  int place = 0;
  for (auto& option : group.Children()) {
    option->Get<Toggle>()->onChange += HandlerOf<bool>(this, [this, place](bool on) {
      // Without this test the option that goes off would report its place, too, and could
      // overwrite the new answer.
      if (on) form->SetAnswer(QustId, std::to_string(place));
    });
    ++place;
  }
}

// "Great!" is kept as it is. "?!" is wiped without a word, and a message of blanks is wiped with a
// toast 1.2 seconds later. An empty one just clears the answer.
void FeedbackQstOption::checkMessage(std::string message) {
  if (SaysSomething(message)) return form->SetAnswer(QustId, message);
  bool isBlank = !message.empty() && Trim(message).empty();
  if (isBlank) CallLater(1.2, &FeedbackQstOption::SayItIsEmpty);
  // Takes back what was reported earlier, so a compulsory question blocks the form again.
  form->SetAnswer(QustId, "");
  FeedB_Message->SetValue("");
}

void FeedbackQstOption::SayItIsEmpty() {
  ToastManager::Instance()->ShowToast("Text field can't be empty");
}
