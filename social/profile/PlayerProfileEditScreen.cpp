/*
 * Lets the player put together a new look and sends it only on saving. `wish` holds the name,
 * picture and country being tried, and `curSelectedFrameIndex` the frame. `ShowOwn` fills both
 * from the present profile, the `Select` methods and `OnNameEnd` change them and the display
 * together, and `Save` sends `wish`. The frame goes to the server by a request of its own once the
 * profile has been accepted, and the screen closes after that.
 */
#include "social/profile/PlayerProfileEditScreen.h"

#include "account/LoginManager.h"
#include "account/SocialSignIn.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "ads/facade/AdsManager.h"
#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "base/Text.h"
#include "engine/template/Templates.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Scroll.h"
#include "items/CardCell.h"
#include "items/EquipmentDataRoot.h"
#include "items/ItemEffect.h"
#include "items/ItemRequests.h"
#include "items/PanelEquipment.h"
#include "menu/MenuPlans.h"
#include "net/PlayerProfile.h"
#include "social/Countries.h"

COMPONENT(PlayerProfileEditScreen);

namespace {

constexpr const char* kCell = "ProfileChoice";

// Goes through all cells, so the mark of the earlier choice disappears along with setting the new
// one. A value without a cell leaves none marked.
template <class Value>
void Mark(const std::vector<std::pair<Value, Ref<ProfileChoice>>>& cells, const Value& chosen) {
  for (auto& [value, cell] : cells) cell->SetChosen(value == chosen);
}

}  // namespace

void PlayerProfileEditScreen::OnCreate() {
  playerName->onEnd += {this, [this](const std::string&) { OnNameEnd(); }};
  btnCountry->onClick += {this, [this] { countries->Open(wish.country); }};
  countries->onChoice += {this, [this](const std::string& code) { SelectCountry(code); }};
  avatarButton->onClick += {this, [this] { ShowTab(false); }};
  frameButton->onClick += {this, [this] { ShowTab(true); }};
  saveBtn->onClick += Handler(this, &PlayerProfileEditScreen::Save);
}

void PlayerProfileEditScreen::OnEnable() {
  auto login = LoginManager::Instance();
  if (!login) return;  // a designer looks at it alone
  login->onLoginSuccessfully += Handler(this, &PlayerProfileEditScreen::ComeBack);
  // Unlinking can take away a picture that came with the sign-in, so the cells are built again and
  // unsaved choices are dropped.
  login->onUnlinked += Handler(this, &PlayerProfileEditScreen::ShowOwn);
  ShowOwn();
  countries->Close();
  for (auto& pictures : {avatarGroup, frameGroup}) pictures->Get<Scroll>()->SetPosition(0);
  ShowTab(false);
  // A successful save leaves the screen still marked as saving; this resets it for the next visit.
  SetSaving(false);
  if (AdsManager::Instance()->ShowBanner(Placements_BannerAd::EditProfile))
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::banner_ads, "profile_screen");
}

// The cells must be built before the selections, which mark them and draw the chosen picture into
// the frames.
void PlayerProfileEditScreen::ShowOwn() {
  wish = LoginManager::GetPlayerProfileData();
  playerName->SetValue(wish.name);
  OnNameEnd();
  BuildAvatars();
  BuildFrames();
  SelectAvatar(wish.pImg);
  // A negative id, for no frame, is treated as frame 0. `OnSaved` does the same, so an untouched
  // choice counts as unchanged.
  SelectFrame(std::max(0, ThePlayer().equippedItem.frameId));
  SelectCountry(wish.country);
}

void PlayerProfileEditScreen::OnDisable() {
  if (auto login = LoginManager::Instance()) {
    login->onLoginSuccessfully -= Handler(this, &PlayerProfileEditScreen::ComeBack);
    login->onUnlinked -= Handler(this, &PlayerProfileEditScreen::ShowOwn);
  }
  if (auto ads = AdsManager::Instance()) ads->Hidebanner(Placements_BannerAd::EditProfile);
}

// A login begins the menu anew, and here the picture that came with it can be chosen.
void PlayerProfileEditScreen::ComeBack() {
  OfPlayer<MenuPlans>().openProfileEditor = true;
}

void PlayerProfileEditScreen::OnBack() {
  // Going back closes the open country list first, and only the next time leaves the page.
  countries->Object().IsShown() ? countries->Close() : MenuPage::OnBack();
}

// --- Pictures and frames ---

// What came with a sign-in stands right behind the first one.
void PlayerProfileEditScreen::BuildAvatars() {
  std::vector<std::pair<std::string, const char*>> pictures;
  for (auto& item : OfPlayer<EquipmentDataRoot>().GetEquipmentData(EquipmentItemType::AVATAR))
    if (item.state != EuipmentItemStatus::LOCKED) pictures.emplace_back(std::to_string(item.id), nullptr);
  // Each is inserted at index 1, or at 0 while the list is empty, so a later provider pushes an
  // earlier one back. From 3, 5 with Google and Apple comes 3, Apple, Google, 5.
  for (auto [provider, sign] : {std::pair(ELoginType::GOOGLE, "icons/sign-google"),
                                {ELoginType::APPLE, "icons/sign-apple"},
                                {ELoginType::FACEBOOK, "icons/sign-facebook"}})
    if (auto own = SocialSignIn::With(provider)->Picture(); !own.empty())
      pictures.emplace(pictures.begin() + !pictures.empty(), own, sign);
  // This also removes the cell for more items, which is why `AddMore` runs again at the end and
  // stands last.
  for (auto& old : avatarContent->Children()) old->DestroyNow();
  // The list refers to the cells just destroyed, so it is emptied before anything can mark them.
  m_listOfAvatarPic.clear();
  for (auto& [pImg, sign] : pictures) {
    auto cell = Of<Templates>().Copy<ProfileChoice>(kCell, *avatarContent);
    cell->ShowPicture(pImg, sign);
    // The handler needs its own copy of the string, as `pictures` is gone when the tap comes.
    cell->button->onClick += HandlerOf<>(this, [this, pImg = pImg] { SelectAvatar(pImg); });
    m_listOfAvatarPic.emplace_back(pImg, cell);
  }
  AddMore(*avatarContent, EquipmentItemType::AVATAR);
}

// The cells get no picture here. `SelectAvatar` draws the chosen one into each frame, so it has to
// run after this.
void PlayerProfileEditScreen::BuildFrames() {
  for (auto& old : frameContent->Children()) old->DestroyNow();
  m_listOfFramePic.clear();
  for (auto& item : OfPlayer<EquipmentDataRoot>().GetEquipmentData(EquipmentItemType::FRAME)) {
    if (item.state == EuipmentItemStatus::LOCKED) continue;
    auto cell = Of<Templates>().Copy<ProfileChoice>(kCell, *frameContent);
    cell->button->onClick += HandlerOf<>(this, [this, id = item.id] { SelectFrame(id); });
    m_listOfFramePic.emplace_back(item.id, cell);
  }
  AddMore(*frameContent, EquipmentItemType::FRAME);
}

// The others are among the items.
void PlayerProfileEditScreen::AddMore(SceneObject& cells, EquipmentItemType kind) {
  auto more = Of<Templates>().Copy("ProfileMore", cells)->GetBelow<Button>();
  more->onClick += {this, [kind] {
                      if (!TellIfOffline()) PanelEquipment::Open(kind);
                    }};
}

void PlayerProfileEditScreen::ShowTab(bool frames) {
  avatarGroup->SetShown(!frames);
  frameGroup->SetShown(frames);
  avatarButton->Object().FindBelow("chosen")->SetShown(!frames);
  frameButton->Object().FindBelow("chosen")->SetShown(frames);
}

void PlayerProfileEditScreen::SelectAvatar(const std::string& pImg) {
  PlayerProfileData shown;
  shown.pImg = pImg;
  // "12" becomes 12, and text that does not begin with a number becomes 0. `PhotoIdOf` then works
  // out the id to send from the number and the text together.
  shown.image = std::atoi(pImg.c_str());
  wish.pImg = pImg;
  wish.image = std::to_string(PlayerProfile::PhotoIdOf(shown));
  GetProfileImageByPImg(pImg, *playerProfile);
  // Each frame cell previews its frame around the newly chosen picture.
  for (auto& [id, cell] : m_listOfFramePic) cell->ShowFramed(pImg, id);
  Mark(m_listOfAvatarPic, pImg);
}

// The frame is kept apart from `wish`, because it is not sent with the profile.
void PlayerProfileEditScreen::SelectFrame(int frameId) {
  curSelectedFrameIndex = frameId;
  ShowFrame(*frame, frameId);
  Mark(m_listOfFramePic, frameId);
}

// --- Name and country ---

void PlayerProfileEditScreen::SelectCountry(const std::string& code) {
  wish.country = code;
  countryFlag->Set(Countries::FlagOf(code));
  countryName->Set(Of<Countries>().NameOf(code));
}

void PlayerProfileEditScreen::OnNameEnd() {
  std::string name(Trim(playerName->Value()));
  // A name that is blank after trimming, or forbidden, is replaced by the present one, so
  // `wish.name` does not take it over.
  if (name.empty() || PlayerNameUtils::IsForbidden(name)) name = ThePlayer().Name;
  playerName->SetValue(name);
  wish.name = name;
  playerNameInfo->SetShown(!PlayerNameUtils::CheckNumberCountInName(name));
}

// --- Saving ---

void PlayerProfileEditScreen::Save() {
  // The saving sign doubles as the lock: while it is shown, a second tap does nothing.
  if (saving->IsShown() || TellIfOffline()) return;
  // Takes over what stands in the field now, in case editing has not been reported as ended.
  OnNameEnd();
  SetSaving(true);
  LoginManager::Instance()->ChangeProfile(wish, Handler(this, &PlayerProfileEditScreen::OnSaved));
}

void PlayerProfileEditScreen::SetSaving(bool on) {
  saving->SetShown(on);
  SaveBtnText->SetShown(!on);
}

void PlayerProfileEditScreen::OnSaved(bool isSaved) {
  if (!isSaved) {
    // The choices stay as they are, so the player can simply save again.
    SetSaving(false);
    return ToastManager::Instance()->ShowToast(LocalizationManager::Instance()->GetTerm("profile.not-saved"));
  }
  // Asks only for a real change. With no frame worn, id -1 counts as 0, and a choice of 0 sends
  // nothing.
  if (curSelectedFrameIndex != std::max(0, ThePlayer().equippedItem.frameId))
    ItemRequests::Instance()->TakeOffer(ItemOffer::Use, EquipmentItemType::FRAME, curSelectedFrameIndex);
  // The player may have gone elsewhere before the answer; going back then would close the wrong
  // screen.
  if (Object().IsActive()) Leave(curSelectedFrameIndex);
}

// Not before the frame is on: the profile behind would still show the old one.
Routine PlayerProfileEditScreen::Leave(int frameId) {
  // Waits while this frame is still listed among the items asked for. If the frame was not changed
  // and no request for it is open, the condition already holds.
  co_await Until([frameId] {
    return !OfPlayer<EquipmentDataRoot>().asked.contains({EquipmentItemType::FRAME, frameId});
  });
  ScreenFlow::Instance()->ShowPrevScreen();
}
