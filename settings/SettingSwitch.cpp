/*
 * A tap flips one flag of the shared Settings, saves it on the device under the name of the key,
 * redraws the button and announces the new state in a toast. Only then does it act on the sound or
 * the vibration. The component's key picks a row of a table, which gives the flag and its two
 * texts.
 */
#include "settings/SettingSwitch.h"

#include <algorithm>

#include "app/LocalizationManager.h"
#include "app/Settings.h"
#include "app/SoundManager.h"
#include "app/ToastManager.h"
#include "engine/Device.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"

COMPONENT(SettingSwitch);

namespace {

struct Setting {
  EKey key;
  bool Settings::*value;
  const char *whenTrue, *whenFalse;  // what is said of it
  bool isInverted = false;
};
constexpr Setting kSettings[] = {
    {EKey::MUSIC, &Settings::musicOn, "293", "294"},
    {EKey::SFX, &Settings::sfxOn, "295", "296"},
    {EKey::VIBRATION, &Settings::vibOn, "297", "298"},
    {EKey::NOTIFICATION, &Settings::notifOn, "291", "292"},
    {EKey::IS_CHAT_DISABLE, &Settings::isChatDisable, "941", "940", true},  // true when the chat is off
};

// The key must have a row in kSettings, because the result of the search is dereferenced
// unchecked. A new switch needs its row first.
const Setting& SettingOf(EKey key) {
  return *std::ranges::find(kSettings, key, &Setting::key);
}

}  // namespace

void SettingSwitch::OnCreate() {
  Get<Button>()->onClick += Handler(this, &SettingSwitch::Toggle);
}

void SettingSwitch::Toggle() {
  const Setting& setting = SettingOf(key);
  auto& settings = Of<Settings>();
  bool on = settings.*setting.value = !(settings.*setting.value);
  Of<Device>().Protected().Set(NameOf(key), on);
  Show();
  PunchScale(*Object().Find("icon"), 0.2f, 0.3, 2);
  ToastManager::Instance()->ShowToast(
      LocalizationManager::Instance()->GetTerm(on ? setting.whenTrue : setting.whenFalse));
  // Runs when the music is switched on and when it is switched off; the flag has changed by now.
  if (key == EKey::MUSIC) Settings::PlayMusic();
  if (key == EKey::SFX && !on) SoundManager::Instance()->StopAllSfx();
  if (key == EKey::SFX && on) {
    SoundManager::Instance()->ResumeAllSfxSound();
    SoundManager::Instance()->PlaySfxForBtn();
  }
  if (key == EKey::VIBRATION && on) Of<Device>().Vibrate();
}

void SettingSwitch::Show() {
  const Setting& setting = SettingOf(key);
  // Turning the chat off sets isChatDisable to true, and true != true gives false, so the button
  // is drawn as off.
  bool on = Of<Settings>().*setting.value != setting.isInverted;
  Get<Image>()->SetArt(on ? "ui/button-go" : "ui/button-plain");
  stroke->SetShown(!on);
}
