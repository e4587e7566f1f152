#pragma once

#include <string>
#include <vector>

#include "app/EPopup.h"
#include "app/Scenes.h"
#include "app/ScreenLinker.h"
#include "engine/core/Singleton.h"
#include "engine/input/Input.h"

enum class EScreenType { TOGGLE, OVERLAP };  // takes the place of the current screen, or lies over it
ENUM_NAMES(EScreenType, TOGGLE, OVERLAP)

// One screen of a scene, named by the scene's enumeration: <screen name="ExitGameScreen"
// index="EGameScreens.EXIT" kind="OVERLAP">.
class ScreenInfo : public Component {
 public:
  int index = 0;
  EScreenType kind = EScreenType::TOGGLE;
  void ReadFields(FieldReader& reader) override;
  OPTIONAL_FIELDS(kind)
};

// The navigator of a scene: shows its screens by their index and the app's popups by their EPopup, keeps the
// chain of screens behind the current one and the stack of open popups, and owns the back key while a popup
// is open.
class ScreenFlow : public Component {
 public:
  static const Ref<ScreenFlow>& Instance() { return Of<SharedInstance<ScreenFlow>>().instance; }

  void ShowScreen(int index);
  template <class E>
  requires std::is_enum_v<E>
  void ShowScreen(E screen) { ShowScreen(int(screen)); }
  // Whether the scene has that screen: not every feature is in every scene.
  template <class E>
  requires std::is_enum_v<E>
  bool HasScreen(E screen) const { return Find(int(screen)) != nullptr; }
  // Whether the current screen is one of these.
  template <class... E>
  bool IsOn(E... screens) const {
    return ((IsIn(SceneOf(screens)) && CurrentIndex() == int(screens)) || ...);
  }
  void ShowPrevScreen();
  void closePrevScreen();
  void closePrevTwoScreens();
  void closePrevThreeScreens();
  void CloseCurrentscreen();
  std::string CurrentActiveScreen() const;
  std::string PrevActiveScreen() const;
  std::string PrevPrevActiveScreen() const;
  Ref<ScreenLinker> CurrScreen() const { return currScreen; }

  // Returns the new popup; null if it is the one opened last, or has no template. PopupLinker shows how to
  // make one.
  SceneObject* ShowPopup(EPopup popup, SceneObject* under = nullptr);
  template <class T>
  T* ShowPopup(EPopup popup) {
    SceneObject* made = ShowPopup(popup);
    return made ? made->Get<T>() : nullptr;
  }
  void closeLastPopup();
  void closePrevPopup();
  // All but those that the player must read.
  void checkForPopupClose();
  std::string GetPrevPopupName() const;
  bool IsPopActive() const { return !popups.empty(); }
  bool IsCurrentActivePop(EPopup popup) const { return current == int(popup); }
  Ref<PopupLinker> Find(EPopup popup) const;  // the one on top; none when it isn't open
  Ref<PopupLinker> GetLastPopup() const;
  Ref<PopupLinker> GetPrevPopup() const;
  void RemoveAllActivePopups();
  // Called by a popup's link when its closing animation is over.
  void PopupOutAnimCompleted(SceneObject& popup);
  void ForgetCurrentPopup() { current = -1; }

  void ScreenTouch(bool on);

  Event<int> onChangeScreenEvent;
  Event<> onBack;  // a screen was left for the one before it
  int curScreenId = -1;
  int startIndex = 0;
  Ref<SceneObject> parent;  // of popups
  OPTIONAL_FIELDS(startIndex, parent)

 private:
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override { ScreenTouch(true); }  // also of a scene that never got its first frame
  void OnFrame() override;
  Routine Open(Ref<ScreenLinker> screen);
  Routine OpenPopup(Ref<PopupLinker> popup);
  void Back();
  Ref<ScreenInfo> Find(int index) const;
  int CurrentIndex() const;  // -1 when there is no screen

  std::vector<Ref<ScreenInfo>> screens;
  Ref<ScreenLinker> currScreen, prevScreen;
  std::vector<Ref<SceneObject>> popups;  // the last one on top
  int current = -1;
  bool touchOff = false;
};
