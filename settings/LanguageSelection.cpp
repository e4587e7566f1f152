/*
 * Offers the languages in a popup, previews the chosen one and applies it once it is confirmed.
 * OnCreate makes one toggle for each LanguageType; a toggle calls SelectIndex, which changes only
 * this popup, and ConfirmLanguage stores the choice, switches the game over and closes. One number
 * serves as LanguageType, as index into kLanguages and as the stored value, so their orders must
 * agree. showFTUEHand tells the first choice from later ones.
 */
#include "settings/LanguageSelection.h"

#include "account/LoginManager.h"
#include "account/SocialSignIn.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/LocalizationManager.h"
#include "app/PreferenceKeys.h"
#include "app/RefuseBackKey.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/PlayerProfile.h"

COMPONENT(LanguageSelection);

namespace {

constexpr const char* kHindi = "हिन्दी";  // the analytics know it as "Hindi"

const InPopupOrder language{{.kind = POPUPORDER::ChangeLanguage,
                             .popup = EPopup::CHANGE_LANGUAGE_POPUP,
                             .isDue =
                                 [](const PopupData&) {  // a guest was asked before the first login
                                   // OnCreate sets this mark, so after one showing the queue
                                   // doesn't find the popup due again.
                                   return !Of<Device>().Protected().GetBool(kLanguageSelected) &&
                                          ThePlayer().LoginType != ELoginType::GUEST;
                                 },
                             .inTutorials = true,
                             .room = PopupKind::Room::Always}};

}  // namespace

void LanguageSelection::OnCreate() {
  auto& store = Of<Device>().Protected();
  // Must be read before the next line sets the mark, or no showing would count as the first.
  showFTUEHand = !store.GetBool(kLanguageSelected);
  store.Set(kLanguageSelected, true);
  closeBtn->Object().SetShown(!showFTUEHand);
  FTUEHand->Hide();

  selectedIndex = store.GetInt(kSelectedLanguageIndex);
  // A stored number that names no language falls back to 0, because it serves as an index into
  // kLanguages later.
  if (NameOf(LanguageType(selectedIndex)).empty()) selectedIndex = 0;
  for (LanguageType language : AllOf<LanguageType>()) AddOption(int(language));

  confirmBtn->onClick += Handler(this, &LanguageSelection::ConfirmLanguage);
  closeBtn->onClick += Handler(this, &LanguageSelection::ClosePopup);
  Get<PopupLinker>()->onBack += Handler(this, &LanguageSelection::Back);
}

void LanguageSelection::AddOption(int index) {
  SceneObject* made = Of<Templates>().Copy(option, *toggleParent);
  if (!made) return;
  made->SetName(kLanguages[index].name);
  made->Find("flag")->Get<Text>()->Set(kLanguages[index].flag);
  made->Find("name")->Get<Text>()->Set(LanguageType(index) == LanguageType::HI ? kHindi
                                                                               : kLanguages[index].name);
  auto toggle = made->Get<Toggle>();
  // Set silently and before the handler is added, so that marking the current language doesn't
  // count as a choice and run SelectIndex.
  if (index == selectedIndex) toggle->SetOnSilently(true);
  toggle->onChange += HandlerOf<bool>(this, [this, index](bool on) {
    if (on) SelectIndex(index);
  });
  // Still spoken by those who chose it once, but no longer offered.
  if (LanguageType(index) == LanguageType::PTB) made->Hide();
}

// Only a preview: nothing is stored, and closing the popup without confirming leaves the game's
// language alone.
void LanguageSelection::SelectIndex(int index) {
  selectedIndex = index;
  if (showFTUEHand && index != 0) FTUEHand->Show();
  // Whoever can't read the language before finds the way on in their own.
  LocalizationDataHandler chosen;
  // The index stays chosen even if its texts can't be loaded; title and button then keep the words
  // they had. The same goes for a single term that isn't found.
  if (!chosen.LoadLocalizedData(LanguageType(index))) return;
  auto say = [&](Text& words, const char* term) {
    if (auto text = chosen.Find(term)) words.Set(*text);
  };
  say(*title, "ui.language");
  say(*confirmBtn->Object().FindBelow("label")->Get<Text>(), "ui.confirm");
}

void LanguageSelection::ConfirmLanguage() {
  Log::Info("selectedIndex {}", selectedIndex);
  // OnCreate reads this at the next showing to mark the toggle.
  Of<Device>().Protected().Set(kSelectedLanguageIndex, selectedIndex);
  LanguageProperties::SetLangugeCode(selectedIndex);
  LocalizationManager::Instance()->SetLanguage(LanguageType(selectedIndex));
  FirebaseAnalyticEvents::LogEvent(showFTUEHand ? ANALYTIC_EVENTS::ftue_events : ANALYTIC_EVENTS::settings,
                                   fmt::format("language_select_{}", kLanguages[selectedIndex].name));
  ClosePopup();
}

// Runs after a confirmed choice as well as after a plain close, so LANGUAGEASKED says that the
// question is over, not that the language has changed.
void LanguageSelection::ClosePopup() {
  EventManager::Instance()->ExecuteEvent(EMenuUI::LANGUAGEASKED);
  Get<PopupLinker>()->CurrentPopupClose(Object());
  // Over the settings the player simply returns to them; elsewhere in the menu the profile is
  // fetched now.
  if (IsIn(EScene::Menu) && !ScreenFlow::Instance()->IsOn(EMenuScreens::SETTING)) GoOnInMenu();
}

void LanguageSelection::GoOnInMenu() {
  if (IsOnFacebook()) return;
  LoginManager::Instance()->GetUserProfile();
}

// In the splash scene the back key can't close the popup; elsewhere it works like the close
// button.
void LanguageSelection::Back() {
  if (IsIn(EScene::Splash))
    RefuseBackKey();
  else
    ClosePopup();
}
