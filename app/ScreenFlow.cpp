#include "app/ScreenFlow.h"

#include <algorithm>

#include "app/RefuseBackKey.h"
#include "base/Log.h"
#include "engine/core/Scenes.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/Painter.h"

COMPONENT(ScreenFlow);
COMPONENT(ScreenInfo);

namespace {

std::string NameOfScreen(const Ref<ScreenLinker>& screen) {
  return screen ? screen->Object().Name() : std::string();
}

bool LiesOver(const ScreenLinker& screen) {
  auto info = screen.Get<ScreenInfo>();
  return info && info->kind == EScreenType::OVERLAP;
}

// What the screen lies over, where it is seen; none for one that has taken its place.
Ref<ScreenLinker> SeenBehind(const Ref<ScreenLinker>& screen) {
  return LiesOver(*screen) ? screen->prevScreen : nullptr;
}

void Leave(const ScreenLinker& screen) {
  LiesOver(screen) ? Of<Painter>().FadeAway(screen.Object()) : screen.Object().Hide();
}

double SinceTouch() {
  return Of<Stage>().Time() - Of<Input>().TouchedAt();
}

// Until a finger elsewhere means what opens. Whoever has just tapped for it knows what comes, and goes on as
// soon as it can be aimed at; all others see it first.
double TimeToAim() {
  constexpr double kJustTapped = 0.1, kAims = 0.13;
  return SinceTouch() < kJustTapped ? kAims : Input::kAlways;
}

}  // namespace

void ScreenInfo::ReadFields(FieldReader& reader) {
  std::string_view text = reader.Attribute("index") ? reader.Attribute("index") : "";
  auto isOne = [&]<class E>(std::string_view list, E screen) {
    if (!text.starts_with(list) || !FieldReader::Parse(text.substr(list.size()), screen)) return false;
    index = int(screen);
    return true;
  };
  if (!isOne("ESplashScreens.", ESplashScreens()) && !isOne("EMenuScreens.", EMenuScreens()) &&
      !isOne("EGameScreens.", EGameScreens()) && !FieldReader::Parse(text, index))
    reader.Missing("index", "no such screen: " + std::string(text));
}

void ScreenFlow::OnCreate() {
  auto& shared = Of<SharedInstance<ScreenFlow>>().instance;
  if (shared) {
    SetEnabled(false);
    return Object().Destroy();
  }
  shared = this;
  if (!parent) parent = &Object();
  auto top = &Object();
  while (top->Parent()) top = top->Parent();
  screens = top->AllBelow<ScreenInfo>();
  for (auto& screen : screens) screen->Object().Hide();
  ScreenTouch(false);
}

void ScreenFlow::OnStart() {
  if (currScreen) return;
  if (auto first = Find(startIndex)) {
    currScreen = prevScreen = first->Object().Get<ScreenLinker>();
    curScreenId = startIndex;
    Open(currScreen);
  }
  ScreenTouch(true);
}

void ScreenFlow::ScreenTouch(bool on) {
  if (touchOff != on) return;
  touchOff = !on;
  if (on)
    Of<Input>().AllowTouch();
  else
    Of<Input>().BlockTouch();
}

Ref<ScreenInfo> ScreenFlow::Find(int index) const {
  for (auto& screen : screens)
    if (screen && screen->index == index) return screen;
  return nullptr;
}

int ScreenFlow::CurrentIndex() const {
  auto info = currScreen ? currScreen->Get<ScreenInfo>() : nullptr;
  return info ? info->index : -1;
}

Routine ScreenFlow::Open(Ref<ScreenLinker> screen) {
  // One that was seen behind another stays as it is, or what lies behind it would shine through.
  if (screen->Object().IsShown()) co_return;
  Input::Blocked untilOpen(TimeToAim());
  screen->Object().Show();
  if (screen->InAnimExists()) co_await screen->PlayInAnim();
}

void ScreenFlow::ShowScreen(int index) {
  auto info = Find(index);
  if (!info) return Log::Error("ScreenFlow : there is no screen {} in {}", index, Of<Scenes>().Current());
  // What comes in while the scene opens may show a screen already: it lies over the first one, too.
  if (!currScreen) OnStart();
  curScreenId = index;
  Ref<ScreenLinker> next = info->Object().Get<ScreenLinker>();
  if (next != currScreen) {
    Of<Input>().SetFocus(nullptr);  // a phone's keyboard would lie over the new one
    if (info->kind == EScreenType::TOGGLE)
      for (auto screen = currScreen; screen && screen != next; screen = SeenBehind(screen))
        screen->Object().Hide();
    // One that the player has come by already keeps its place, or the way back would go round for ever.
    bool isBehind = false;
    for (auto screen = currScreen; screen; screen = screen->prevScreen) isBehind |= screen == next;
    if (!isBehind) next->prevScreen = currScreen;
    prevScreen = currScreen;
    currScreen = next;
  }
  Log::Info("Curr Screen: {} Prev Screen: {}", NameOfScreen(currScreen), NameOfScreen(prevScreen));
  Open(currScreen);
  onChangeScreenEvent(index);
}

void ScreenFlow::ShowPrevScreen() {
  if (IsOn(EGameScreens::GAME)) {
    ShowScreen(EGameScreens::EXIT);
  } else if (IsOn(EMenuScreens::MAINMENU)) {
    ShowScreen(EMenuScreens::EXIT);
  } else if (currScreen) {
    Log::Info("Closing PrevScreen Screen : {}", NameOfScreen(currScreen->prevScreen));
    auto left = currScreen;
    Leave(*left);
    currScreen = left->prevScreen;
    prevScreen = left;
    if (currScreen) {
      if (auto info = currScreen->Get<ScreenInfo>()) curScreenId = info->index;
      for (auto screen = currScreen; screen; screen = SeenBehind(screen)) Open(screen);
    }
    onBack();
  }
  if (IsIn(EScene::Menu)) onChangeScreenEvent(curScreenId);
}

void ScreenFlow::closePrevScreen() {
  auto behind = currScreen ? currScreen->prevScreen : nullptr;
  if (behind) {
    behind->Object().Hide();
    if (behind->prevScreen) currScreen->prevScreen = behind->prevScreen;
  }
}

void ScreenFlow::closePrevTwoScreens() {
  if (!currScreen) return;
  currScreen->Object().Hide();
  if (currScreen->prevScreen) currScreen->prevScreen->Object().Hide();
}

void ScreenFlow::closePrevThreeScreens() {
  if (!currScreen) return;
  currScreen->Object().Hide();
  if (currScreen->prevScreen) currScreen = currScreen->prevScreen;
  closePrevTwoScreens();
}

void ScreenFlow::CloseCurrentscreen() {
  if (!currScreen) return;
  Leave(*currScreen);
  if (currScreen->prevScreen) currScreen = currScreen->prevScreen;
}

std::string ScreenFlow::CurrentActiveScreen() const {
  return NameOfScreen(currScreen);
}
std::string ScreenFlow::PrevActiveScreen() const {
  return NameOfScreen(prevScreen);
}
std::string ScreenFlow::PrevPrevActiveScreen() const {
  return prevScreen ? NameOfScreen(prevScreen->prevScreen) : std::string();
}

// One that comes by itself is seen first: whoever taps at that moment means what lay there before. So is the
// next one of a queue, which comes as soon as a tap has closed the one before it, and what must be answered:
// nobody has asked for that.
Routine ScreenFlow::OpenPopup(Ref<PopupLinker> popup) {
  constexpr double kAwaits = 0.15, kSees = 0.3;
  bool isAwaited = popup->back != BackKey::Toast && SinceTouch() < kAwaits;
  Input::Blocked untilOpen(isAwaited ? TimeToAim() : Input::kAlways);
  co_await popup->PlayInAnim();
  if (!isAwaited) co_await Seconds(kSees);
}

SceneObject* ScreenFlow::ShowPopup(EPopup popup, SceneObject* under) {
  if (int(popup) == current) return nullptr;
  std::string name = Of<Templates>().NameWith("id", NameOf(popup));
  if (name.empty()) {
    Log::Error("ScreenFlow : there is no popup {}", NameOf(popup));
    return nullptr;
  }
  current = int(popup);
  Of<Input>().SetFocus(nullptr);  // a phone's keyboard would lie over it
  SceneObject* made = Of<Templates>().Copy(name, under ? *under : *parent);
  popups.push_back(made);
  if (auto link = made->Get<PopupLinker>(); link && link->InAnimExists()) OpenPopup(link);
  Log::Info("ShowPopup {}", name);
  return made;
}

Ref<PopupLinker> ScreenFlow::Find(EPopup popup) const {
  for (size_t i = popups.size(); i-- > 0;)
    if (auto link = popups[i] ? popups[i]->Get<PopupLinker>() : nullptr; link && link->id == popup)
      return link;
  return nullptr;
}

Ref<PopupLinker> ScreenFlow::GetLastPopup() const {
  return popups.empty() || !popups.back() ? nullptr : popups.back()->Get<PopupLinker>();
}

Ref<PopupLinker> ScreenFlow::GetPrevPopup() const {
  return popups.size() < 2 || !popups[popups.size() - 2] ? nullptr
                                                         : popups[popups.size() - 2]->Get<PopupLinker>();
}

std::string ScreenFlow::GetPrevPopupName() const {
  auto popup = GetPrevPopup();
  return popup ? popup->Object().Name() : std::string();
}

void ScreenFlow::closeLastPopup() {
  if (auto popup = GetLastPopup()) popup->PopupClose();
  Log::Info("closeLastPopup");
}

void ScreenFlow::closePrevPopup() {
  if (auto popup = GetPrevPopup()) popup->CurrentPopupClose(popup->Object());
  Log::Info("closePrevPopup");
}

void ScreenFlow::checkForPopupClose() {
  for (auto& popup : std::vector(popups))
    if (auto link = popup ? popup->Get<PopupLinker>() : nullptr; link && !link->stays) link->PopupClose();
}

void ScreenFlow::RemoveAllActivePopups() {
  current = -1;
  for (auto& popup : std::exchange(popups, {}))
    if (popup) popup->DestroyNow();
}

void ScreenFlow::PopupOutAnimCompleted(SceneObject& popup) {
  auto found = std::find(popups.begin(), popups.end(), &popup);
  if (found == popups.end()) return;
  popups.erase(found);
  popup.DestroyNow();
  // What it lay over is on top again.
  if (auto last = GetLastPopup(); last && !last->IsClosing() && current == -1) current = int(last->id);
}

void ScreenFlow::OnFrame() {
  std::erase_if(popups, [](auto& p) { return !p; });
  if (!popups.empty() && Of<Input>().TakeBack()) Back();
}

void ScreenFlow::Back() {
  auto link = GetLastPopup();
  if (link && link->IsClosing()) return;
  switch (link ? link->back : BackKey::Toast) {
    case BackKey::Close:
      return closeLastPopup();
    case BackKey::Own:
      Log::Info("Popup have esc funcionality");
      return link->onBack();
    case BackKey::Toast:
      RefuseBackKey();
  }
}
