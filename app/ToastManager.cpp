#include "app/ToastManager.h"

#include <map>

#include "app/AppManager.h"
#include "app/SoundManager.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "settings/Settings.h"

COMPONENT(ToastManager);

namespace {

constexpr const char* kConnection = "Toast";  // stands in the queue for a connection toast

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
    {"Your progress can't be saved", "toasts.not-saved"},
};

std::string Localized(const std::string& message) {
  auto found = kTexts.find(message);
  auto& terms = Of<Terms>();
  std::string text = found != kTexts.end() && terms.find ? terms.find(found->second) : std::string();
  return text.empty() ? message : text;
}

}  // namespace

void ToastManager::OnInstance() {
  toastObj = ToastObjs.at(0);
  toastObjPos = toastObj->Position();
  for (auto& toast : ToastObjs) toast->Hide();
  Of<Device>().onNotSaved = [] {
    if (auto toasts = Instance()) toasts->ShowToast("Your progress can't be saved");
  };
}

void ToastManager::OnFocus(bool focused) {
  if (focused) ClearPool();
}

void ToastManager::Vibrate() {
  if (Of<Settings>().vibOn) Of<Device>().Vibrate();
}

void ToastManager::ShowToast(const std::string& message, ToastMsgType type) {
  auto internet = InternetReachability::Instance();
  bool onlySocket =
      message == "No Internet" && internet && internet->IsConnected() && !internet->IsSocketAvailable();
  if (onlySocket && !CBestHttpNetworkManager::Instance()->m_AuthToken.empty()) return;
  qMessages.push_back(Localized(message));
  Start(type, 0);
  Vibrate();
}

void ToastManager::ShowConnectionToast(ToastMsgType type) {
  auto internet = InternetReachability::Instance();
  int kind = !internet->IsConnected() ? 1 : !internet->IsSocket() ? 2 : 0;
  qMessages.push_back(kConnection);
  Start(type, kind);
  Vibrate();
}

void ToastManager::ShowErrorToast(const std::string& message, ToastMsgType type) {
  auto app = AppManager::Instance();
  if (!app || !app->activeCheat) return;
  Log::Info(" Error Toast Msg => {}", message);
  qMessages.push_back(message);
  Start(type, 0);
  Vibrate();
}

void ToastManager::Start(ToastMsgType type, int kind) {
  if (kind != 0)
    SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX2, EGameSfx::ERROR_FREE);
  if (type == ToastMsgType::Non_Sequential) {
    ShowNow();
  } else if (!bStartRoutine) {
    bStartRoutine = true;
    RunQueue(kind);
  }
}

void ToastManager::Slide(SceneObject& toast) {
  Of<Tweens>().Kill(toast);
  toast.SetPosition(toastObjPos);
  toast.Show();
  Ref<SceneObject> sliding = &toast;
  auto home = toastObjPos;
  // It comes quickly, stays to be read, and has gone when the next may come.
  MoveTo(toast, {home.x, home.y + 200}, animdelay * 4).With(Ease::OutExpo).OnDone([sliding, home] {
    if (!sliding) return;
    sliding->Hide();
    sliding->SetPosition(home);
  });
}

Routine ToastManager::RunQueue(int kind) {
  toastObj = ToastObjs.at(size_t(kind));
  while (!qMessages.empty()) {
    if (qMessages.front() == kConnection && kind == 0) {
      qMessages.pop_front();
      continue;
    }
    txtMessage->Set(qMessages.front());
    co_await NextFrame();
    if (qMessages.empty()) break;
    Slide(*toastObj);
    co_await Seconds(animdelay * 4);
    RemoveMessage();
  }
  bStartRoutine = false;
}

Routine ToastManager::ShowNow() {
  if (qMessages.size() > 1) qMessages.pop_front();
  txtMessage->Set(qMessages.front());
  Slide(*toastObj);
  co_await Seconds(animdelay * 4);
  RemoveMessage();
}

void ToastManager::ClearPool() {
  if (toastObj) {
    Of<Tweens>().Kill(*toastObj);
    toastObj->SetPosition(toastObjPos);
    toastObj->Hide();
  }
  qMessages.clear();
}

void ToastManager::RemoveMessage() {
  if (!qMessages.empty()) qMessages.pop_front();
}
