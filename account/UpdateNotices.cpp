/*
 * Decides when the notices about the app's version and about maintenance are due, and runs them
 * while they are open. The popup order picks a notice from the table of kinds; once open, it reads
 * the update at the head of that queue and hands it to VersionNews to be drawn. A tap on update
 * sets PopupAfterUpdate, and that flag makes the news due as soon as the installed version is no
 * longer older. The claim sent by the news clears the flag once the server has granted or refused
 * the reward.
 */
#include "account/UpdateNotices.h"

#include "account/LoginManager.h"
#include "account/UpdateReward.h"
#include "app/AppNotices.h"
#include "app/ConfiguredWords.h"
#include "app/FailedRequest.h"
#include "app/ScreenLinker.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/PlayerProfile.h"
#include "net/WebPictures.h"

COMPONENT(VersionNews);
COMPONENT(AppUpdateNotice);
COMPONENT(AppUnderMaintenance);

bool IsOlderVersion(const std::string& version, const std::string& than) {
  // Parts count as numbers, and zeros at the end are dropped, so "1.2" and "1.2.0" are the same
  // version and neither is older. A part without digits counts as 0.
  auto parts = [](const std::string& text) {
    std::vector<int> numbers;
    for (auto& part : Split(text, '.')) numbers.push_back(std::atoi(part.c_str()));
    while (!numbers.empty() && numbers.back() == 0) numbers.pop_back();
    return numbers;
  };
  // Vectors compare part by part from the left, and one that is the beginning of the other is
  // less: {1, 0, 9} comes before {1, 0, 10}, and {1, 2} before {1, 2, 1}.
  return parts(version) < parts(than);
}

namespace {

constexpr const char* kReward = "reward for an update";  // seen once its notice closes

// What an update is worth, by the number that stands for its kind.
CUpdateGems RewardOf(const UpdateInfo& info) {
  CUpdateGems wish;
  // The position is the kind's number: 0 coins, 1 bricks, 2 gems, 3 energies. A ctype of 2 with an
  // amount of 50 asks for 50 gems. A number outside the table leaves all four at zero, and the
  // claim is still sent.
  int* const kinds[] = {&wish.reward.coins, &wish.reward.bricks, &wish.reward.gems, &wish.reward.energies};
  if (info.ctype >= 0 && info.ctype < int(std::size(kinds))) *kinds[info.ctype] = info.amount;
  return wish;
}

// An entry that carries no update is never due, neither as old nor as news.
bool IsOld(const PopupData& entry) {
  return entry.updateInfo && IsOlderVersion(Of<Device>().version, entry.updateInfo->version);
}
// Needs the flag that OnUpdate sets, so an up-to-date version alone brings no news.
bool IsNews(const PopupData& entry) {
  return entry.updateInfo && !IsOld(entry) && Of<AppNotices>().PopupAfterUpdate;
}
bool Always(const PopupData&) {
  return true;
}
// Both update notices ask the same question; which of them comes depends on the kind of the queued
// entry. Only the forced one may also interrupt a tutorial.
const InPopupOrder notices[] = {
    {{.kind = POPUPORDER::ForceUpdate,
      .popup = EPopup::FORCE_UPDATE,
      .isDue = IsOld,
      .inTutorials = true,
      .room = PopupKind::Room::Always}},
    {{.kind = POPUPORDER::SoftUpdate, .popup = EPopup::SOFT_UPDATE, .isDue = IsOld}},
    {{.kind = POPUPORDER::WhatsNew,
      .popup = EPopup::WHATS_NEW,
      .isDue = IsNews,
      .room = PopupKind::Room::AsPresent}},
    {{.kind = POPUPORDER::UnderMaintenance,
      .popup = EPopup::UNDERMANTAINCE,
      .isDue = Always,
      .room = PopupKind::Room::Always}},
};

}  // namespace

void VersionNews::Show(const UpdateInfo& info) {
  // Set before ShowReward, which reads it to decide on the mascot.
  hasPicture = !info.imageURL.empty();
  appversiondefault->SetTerm("359", {info.version});
  for (auto& line : info.info) AddNote(line);
  // The background stays hidden behind the loader until OnPicture has something to put there.
  mainBg->Object().Hide();
  loaderObj->SetShown(hasPicture);
  if (hasPicture) WebPictures::Instance()->Get(info.imageURL, Handler(this, &VersionNews::OnPicture));
  ShowReward(info.gems);
}

void VersionNews::AddNote(const std::string& note) {
  Text& line = SceneObject::Make(*notes->content, "note")->Add<::Text>();
  line.SetStyle("body");
  constexpr float kLarge = 46;
  line.SetFontSize(kLarge);
  line.Set("• " + ConfiguredWords(note));
  line.align = TextAlign::Start;
  float width = notes->Object().Size().x;
  // The height is measured at the list's width, so a long note wraps. This has to follow the
  // style, the size and the text, since each of them changes the result.
  line.Object().SetSize({width, line.PreferredSize(width).y});
}

// Runs first with the configured gems and again when the claim is answered, so it sets every part
// both ways. With 5 gems the reward and appVersion show; with 0 appversiondefault takes their
// place, and the mascot too if no picture is expected.
void VersionNews::ShowReward(int gems) {
  gemsObj->SetShown(gems > 0);
  rewardAmount->Set("+" + std::to_string(gems));
  appVersion->Object().SetShown(gems > 0);
  appversiondefault->Object().SetShown(gems <= 0);
  mascotObj->SetShown(gems <= 0 && !hasPicture);
}

void VersionNews::OnPicture(std::shared_ptr<const Art> picture) {
  loaderObj->Hide();
  // Without a picture only the loader goes: the background stays hidden, and the reward keeps its
  // place and size.
  if (!picture) return;
  mainBg->SetPicture(picture);
  mainBg->Object().Show();
  // The reward leaves the picture to be seen.
  constexpr Vec2 kCorner{235, -100};
  constexpr float kSmall = 0.5f;
  gemsObj->SetPosition(kCorner);
  gemsObj->SetScale(kSmall);
}

void AppUpdateNotice::OnCreate() {
  auto queue = PopupOrderManager::Instance();
  const PopupData* head = queue ? queue->Head() : nullptr;
  // Without a queue or an update at its head the notice still opens, with an empty UpdateInfo.
  UpdateInfo info = head && head->updateInfo ? *head->updateInfo : UpdateInfo();
  storeURL = info.storeURL;
  news->Show(info);
  if (updateBtn) updateBtn->onClick += Handler(this, &AppUpdateNotice::OnUpdate);
  if (laterBtn) laterBtn->onClick += Handler(this, &AppUpdateNotice::OnLater);
  if (kind == POPUPORDER::WhatsNew) Claim(info);
}

// The server knows whether it was granted before. Until it has answered, which may be after the notice was
// closed, the notice comes again.
void AppUpdateNotice::Claim(const UpdateInfo& info) {
  // The answer may outlive the notice, so the handlers belong to the login manager and check this
  // reference before they touch the notice. The flag is cleared either way.
  Ref<AppUpdateNotice> shown = this;
  auto claimed = [shown](const CRestResponse& reply) {
    Of<AppNotices>().PopupAfterUpdate = false;
    if (shown) shown->OnClaimed(reply);
  };
  auto failed = [shown](const CRestErrorResponse& why) {
    // A refusal is final, so the news doesn't come again. After any other failure the flag stays
    // set and the claim is repeated with the next showing.
    if (IsRefused(why)) Of<AppNotices>().PopupAfterUpdate = false;
    if (shown) shown->OnNotClaimed();
  };
  auto login = LoginManager::Instance().get();
  RestAPI::Call(NetworkConstant::claim_app_update_rewards, "POST", RewardOf(info), {login, claimed},
                {login, failed});
}

void AppUpdateNotice::OnDisable() {
  Of<Purse>().Release(kReward);
}

void AppUpdateNotice::OnUpdate() {
  if (TellIfOffline()) return;
  // Set only when online, and before the store opens, because the app may be replaced without
  // running any further code.
  Of<AppNotices>().PopupAfterUpdate = true;
  Of<Device>().OpenAddress(storeURL);
}

void AppUpdateNotice::OnLater() {
  Get<PopupLinker>()->CurrentPopupClose(Object());
}

void AppUpdateNotice::OnClaimed(const CRestResponse& reply) {
  // The server's number replaces the configured one on the notice, and it alone is booked. The
  // gems are held under kReward until OnDisable releases them.
  int gems = reply.As<AppUpdateRewardData>().reward.gems;
  news->ShowReward(gems);
  Of<Purse>().BookAndHold(kReward, {.gems = gems});
}

void AppUpdateNotice::OnNotClaimed() {
  // Nothing was booked, so the promised gems disappear from the notice.
  news->ShowReward(0);
  ToastManager::Instance()->ShowToast("Something Went Wrong");
}

void AppUnderMaintenance::OnCreate() {
  playerName->SetTerm("ui.maintenance.player", {ThePlayer().Name.Get()});
  configInfo->Set(ConfiguredWords(AppNotices::UnderMaintainanceInfo()));
  closeBtn->onClick += Handler(this, &AppUnderMaintenance::OnClose);
}

void AppUnderMaintenance::OnClose() {
  Get<PopupLinker>()->CurrentPopupClose(Object());
}
