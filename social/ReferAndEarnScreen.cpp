/*
 * Shows how far the player's invitations have come and sends out the link for new ones. OnEnable
 * draws what Invitations already holds and asks the server for the milestones; the answer runs
 * setdata again over the same data. Each milestone fills one ReferStep, and the last one is also
 * the big prize. The share buttons all end in Share, Facebook's only after a check of the account.
 */
#include "social/ReferAndEarnScreen.h"

#include "account/SocialSignIn.h"
#include "app/AbbrevationUtility.h"
#include "app/ConfiguredWords.h"
#include "app/GameConfig.h"
#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/PlayerPictures.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "base/GameLink.h"
#include "engine/motion/SpringIn.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"
#include "net/PlayerProfile.h"
#include "phone/ShareSheet.h"
#include "social/Invitations.h"
#include "social/ReferredReward.h"
#include "social/SocialRequests.h"

COMPONENT(ReferStep);
COMPONENT(ReferAndEarnScreen);

void ReferStep::OnEnable() {
  // The second argument grows with the place in the row, 0, 2, 4, so the steps spring in one after
  // the other.
  SpringIn(face->Object(), 2 * int(Object().Index()));
}

void ReferStep::Show(bool hasCome, const ReferReward& reward) {
  face->SetArt(hasCome ? "ui/tile-gold" : "ui/place");
  friendIcon->SetShown(hasCome);
  toInvite->SetShown(!hasCome);
  done->SetShown(hasCome);
  ReferredReward shown(reward);
  icon->SetArt(shown.art);
  // A frame or a picture has no amount: the number is hidden and the icon takes up its room.
  amount->Object().SetShown(shown.amount > 0);
  prize->SetArt(shown.amount ? "ui/glass-light" : "ui/tile-gold");
  if (!shown.amount) icon->Object().SetPlace({{0, 0}, {1, 1}, {0.5f, 0.5f}, {}, {-16, -16}});
  amount->Set(AbbrevationUtility::AbbreviateNumber(shown.amount));
}

void ReferAndEarnScreen::OnCreate() {
  BtnNativeShare->onClick += {this, [this] { Share(false); }};
  BtnWhatsAppShare->onClick += {this, [this] { Share(true); }};
  // Opens the same general sheet as the native button; only WhatsApp's tries a message first.
  BtnInstaShare->onClick += {this, [this] { Share(false); }};
  BtnFbshare->onClick += Handler(this, &ReferAndEarnScreen::Fbshare);
  BtnInventory->onClick += {this, [this] { prizeName->Object().SetShown(!prizeName->Object().IsShown()); }};
}

void ReferAndEarnScreen::OnEnable() {
  auto& start = TheConfig().start;
  BtnNativeShare->Object().SetShown(start.InviteNativeShare);
  BtnFbshare->Object().SetShown(start.InviteFBShare);
  BtnInstaShare->Object().SetShown(start.InviteInstaShare);
  BtnWhatsAppShare->Object().SetShown(start.InviteWhatsAppShare);
  prizeName->Object().Hide();
  setdata();
  SocialRequests::Instance()->GetReferANdEarnMilestoneData(Handler(this, &ReferAndEarnScreen::setdata));
}

void ReferAndEarnScreen::setdata() {
  auto& milestones = OfPlayer<Invitations>().referAndEarnMilestoneData.data;
  // Bound by position, so the order of the fields in ReferInviteProgress matters here.
  auto& [achieved, target] = milestones.inviteProgress;
  targetAchivedText->Set(Fill("{0} / {1}", achieved, target));
  auto& all = milestones.userMilestones;
  for (size_t i = 0; i < steps.size(); ++i) {
    steps[i]->Object().SetShown(i < all.size());
    // With 5 steps, 3 milestones and 2 friends come, steps 0 and 1 are done, 2 is still to invite,
    // and 3 and 4 are hidden. The cast keeps the comparison signed.
    if (i < all.size()) steps[i]->Show(int(i) < achieved, all[i].rewards);
  }
  ShowPrize(all.empty() ? ReferReward() : all.back().rewards);
}

// A frame is seen around the player's own picture.
void ReferAndEarnScreen::ShowPrize(const ReferReward& reward) {
  ReferredReward prize(reward);
  // Without milestones the reward is a default one, amount 0 and avtar -1, and so counts as a
  // frame: the player's own picture is shown, and the -1 in frame is raised to 0 below.
  bool isFrame = prize.amount == 0 && reward.avtar < 0;
  if (isFrame)
    SetPlayerProfilePic(*prizeFace);
  else
    prizeFace->SetArt(prize.art);
  prizeFrame->Object().SetShown(prize.amount == 0);
  ShowFrame(*prizeFrame, isFrame ? std::max(0, reward.frame) : 0);
  prizeName->Set(ConfiguredWords(prize.title));
}

void ReferAndEarnScreen::Share(bool asMessage) {
  if (TellIfOffline()) return;
  std::string link = std::string(kGameLink) + "?code=" + ThePlayer().playerId;
  std::string words =
      Fill(LocalizationManager::Instance()->GetTerm("refer.invitation"), ThePlayer().Name.Get(), link);
  auto& sheet = Of<ShareSheet>();
  // When the message can't be sent this way, the general sheet takes over with the same words.
  if (asMessage && sheet.Send(words)) return;
  sheet.Share(words);
  ToastManager::Instance()->ShowToast(LocalizationManager::Instance()->GetTerm("private.copied"));
}

void ReferAndEarnScreen::Fbshare() {
  // Share asks this too, but the way to the login popup needs it as well.
  if (TellIfOffline()) return;
  if (IsOnFacebook())
    Share(false);
  else
    ScreenFlow::Instance()->ShowPopup(EPopup::REFE_RAND_EARN_LOGIN);
}
