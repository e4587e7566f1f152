/*
 * Queues short messages and shows them one after another. The Show methods filter and word a
 * request, then Start puts it into qMessages and launches the coroutine ShowAll if it isn't
 * running. ShowAll works on the front entry: Slide brings its object in, Prolong sets in readBy
 * how long it stays, and the entry is popped only after it has faded. A running ShowAll therefore
 * means a non-empty queue, which Start relies on.
 */
#include "app/ToastManager.h"

#include <map>

#include "app/Settings.h"
#include "app/SoundManager.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"

COMPONENT(ToastManager);

namespace {

// Seconds: a base time, an addition per character and the length of the fade. A text of 20
// characters stays for 1.2 + 20 * 0.05 = 2.2 seconds.
constexpr double kNoticed = 1.2, kReadCharacter = 0.05, kGoes = 0.2;
constexpr float kPlace = -14;  // from the upper edge: above all titles

// The lookup is exact, including case and punctuation, so different spellings of one message need
// their own entries.
const std::map<std::string, const char*, std::less<>> kTexts = {
    {"Ads not available, Try later!", "626"},
    {"Something went wrong, Try again later!", "678"},
    {"Back Key Functionality is not available!", "627"},
    {"Back key functionality is not available!", "627"},
    {"Socket Not Connected", "629"},
    {"Room Expired!", "630"},
    {"Room Expired", "630"},
    {"Game Starting Soon!", "631"},
    {"App is not supported for splt-screen", "632"},
    {"Free Energy is not Available", "633"},
    {"Something Went Wrong", "634"},
    {"MetaData Not Found Try Again Later", "636"},
    {"Reset Skills Successfully", "637"},
    {"Meta Data is not Availble", "638"},
    {"Text field can't be empty", "639"},
    {"Home functionality is not available!", "640"},
    {"Home Button functionality is not available!", "641"},
    {"Friend request has been send already", "642"},
    {"Socket Issue, Go to MAIN MENU", "643"},
    {"Player has been reported", "644"},
    {"You have exceded daily report limit", "645"},
    {"No Back Button Funtion Here", "646"},
    {"Match not yet started", "647"},
    {"Match has already been startd", "648"},
    {"Version Mismatch", "649"},
    {"Invalid Code or Room Does not exists", "650"},
    {"Game Completed", "651"},
    {"This room is full, try another room code", "652"},
    {"Match has already been started", "653"},
    {"No player found", "654"},
    {"Socket Issue, Sending you to MAIN MENU", "655"},
    {"No Internet", "656"},
    {"Room Table Game State", "657"},
    {"Please Enter Private Code", "658"},
    {"NETWORK ERROR", "659"},
    {"Game is getting ready", "660"},
    {"Friend request send", "661"},
    {"You both are friends", "profile.friends"},
    {"Room Expired or not available!", "662"},
    {"Collect previous reward to unlock", "663"},
    {"Chat box can't be opened in City", "664"},
    {"Please enter a message to send", "665"},
    {"Authentication Failed", "666"},
    {"Facebook Login Failed", "667"},
    {"Logout Successfully", "668"},
    {"Can't Upgrade Bank", "669"},
    {"Low on energy", "670"},
    {"All business Complete!", "671"},
    {"Raid in Progress !", "672"},
    {"Low On Energy. Can't Raid!", "673"},
    {"Unlock pirate-ship first.", "674"},
    {"Not Enough Bricks", "675"},
    {"Internet not available!", "676"},
    {"Not enough gems to open!", "677"},
    {"Something went wrong, Try later!", "678"},
    {"Downloading Data. Try Again later.", "679"},
    {"All Areas Completed!", "942"},
    {"This functionality is not available here", "947"},
    {"Friend Request Sent", "974"},
    {"Friend request sent", "974"},
    {"The coins are not ready to collect", "981"},
    {"Invite Sent", "987"},
    {"Not Enough Coins to upgrade!", "994"},
    {"Not Enough Gems to upgrade!", "995"},
    {"Not Enough Bricks to upgrade!", "996"},
    {"Account has been Deleted", "toasts.account-deleted"},
    {"Your progress can't be saved", "toasts.not-saved"},
    {"This has just changed", "toasts.has-changed"},
};

std::string Localized(const std::string& message) {
  auto found = kTexts.find(message);
  auto& terms = Of<Terms>();
  // An unlisted message, an unset lookup function or an empty translation all fall back to the
  // message as it was passed.
  std::string text = found != kTexts.end() && terms.find ? terms.find(found->second) : std::string();
  return text.empty() ? message : text;
}

}  // namespace

void ToastManager::OnInstance() {
  toastObj = ToastObjs.at(0);
  // The first object's position in the template is where all toasts start their slide, so it is
  // read before anything moves.
  toastObjPos = toastObj->Position();
  for (auto& toast : ToastObjs) toast->Hide();
  Of<Device>().onNotSaved = [] {
    // The instance is looked up when the callback runs, not captured, so the callback does nothing
    // if there is none by then.
    if (auto toasts = Instance()) toasts->ShowToast("Your progress can't be saved");
  };
}

void ToastManager::ShowToast(const std::string& message, ToastMsgType type) {
  auto internet = InternetReachability::Instance();
  // Compared before translation: the internet is there and only the live connection is missing.
  // With a login token this message is then dropped.
  bool onlySocket = message == "No Internet" && internet && internet->IsReachable() && !internet->IsLive();
  if (onlySocket && !CBestHttpNetworkManager::Instance()->m_AuthToken.empty()) return;
  Start({0, Localized(message)}, type);
}

void ToastManager::ShowConnectionToast(ToastMsgType type) {
  auto internet = InternetReachability::Instance();
  if (internet->IsOnline()) return;
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX2, EGameSfx::ERROR_FREE);
  // The sign is the index into ToastObjs: 2 when the internet is reachable but the player isn't
  // online, 1 when it isn't reachable. The text stays empty because these objects bring their own.
  Start({internet->IsReachable() ? 2u : 1u, {}}, type);
}

void ToastManager::ShowErrorToast(const std::string& message, ToastMsgType type) {
  // Shown and logged only while activeCheat() holds; the message isn't translated.
  if (!CBestHttpNetworkManager::Instance()->activeCheat()) return;
  Log::Info(" Error Toast Msg => {}", message);
  Start({0, message}, type);
}

void ToastManager::ShowErrorToast(int status) {
  auto server = CBestHttpNetworkManager::Instance()->CurrentSelectedServer();
  // These codes count as success and show nothing. Other codes still have to pass the
  // activeCheat() check in the overload for texts.
  bool isQuiet = status == 200 || status == 201 || status == 1200 || status == 1201;
  if (!server || !server->activeToastMessage || isQuiet) return;
  ShowErrorToast(status == 400 ? "BadRequestError 400  :::  400"
                               : "Something went wrong  for call " + std::to_string(status) + " Request");
}

void ToastManager::Start(const Toast& toast, ToastMsgType type) {
  if (Of<Settings>().vibOn) Of<Device>().Vibrate();
  // Repeating the message on screen only extends its time. front() is valid here because it is
  // read only while ShowAll runs.
  bool isShown = showing.IsRunning() && qMessages.front() == toast;
  if (isShown) return Prolong();
  // A waiting duplicate is removed first, so the repeated message moves to the back, or to the
  // front when it is non-sequential.
  std::erase(qMessages, toast);
  if (type == ToastMsgType::Non_Sequential) {
    // The interrupted toast is still in the queue, since ShowAll pops an entry only at its end.
    // With A showing and B new, the queue becomes B, A.
    showing.Stop();  // what it interrupts is shown anew after it
    qMessages.push_front(toast);
  } else {
    qMessages.push_back(toast);
  }
  if (!showing.IsRunning()) showing = ShowAll();
}

Routine ToastManager::ShowAll() {
  while (!qMessages.empty()) {
    Slide();
    do {
      co_await Until([this] { return Of<Stage>().Time() >= readBy; });
      FadeTo(*toastObj->Get<Fader>(), 0, kGoes);
      // Prolong may run during this wait; it ends the fade, restores the opacity and moves readBy
      // ahead, so the loop goes round again instead of hiding the toast.
      co_await Seconds(kGoes);
    } while (Of<Stage>().Time() < readBy);  // it was said again
    toastObj->Hide();
    qMessages.pop_front();
  }
}

void ToastManager::Slide() {
  // After an interruption the previous object may still be visible, as stopping ShowAll skips its
  // own Hide.
  if (toastObj) toastObj->Hide();
  const Toast& toast = qMessages.front();
  toastObj = ToastObjs.at(toast.sign);
  // The text has to be set before Prolong counts its characters.
  if (toast.sign == 0) txtMessage->Set(toast.text);
  // Ends a slide left over from an earlier showing, which would otherwise work against the new
  // position.
  Of<Tweens>().Kill(*toastObj);
  toastObj->SetPosition(toastObjPos);
  toastObj->Show();
  MoveTo(*toastObj, {toastObjPos.x, kPlace}, animdelay).With(Ease::OutCubic);
  Prolong();
}

void ToastManager::Prolong() {
  Fader& fader = *toastObj->Get<Fader>();
  // Only the fader's tweens are ended, so a slide on the object itself goes on.
  Of<Tweens>().Kill(fader);
  fader.SetOpacity(1);
  // Counted from now, so for a new toast the time of the slide is included. Each toast object
  // needs a Fader on it and a Text below it.
  readBy = Of<Stage>().Time() + kNoticed + kReadCharacter * toastObj->GetBelow<::Text>()->CharacterCount();
}

void ToastManager::ClearPool() {
  // Stopped before the queue is emptied, because ShowAll would otherwise go on to pop from an
  // empty one.
  showing.Stop();
  qMessages.clear();
  if (toastObj) toastObj->Hide();
}
