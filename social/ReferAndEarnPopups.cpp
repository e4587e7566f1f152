/*
 * Pays out invitations one at a time and offers signing in to those who can't invite yet. The
 * reward popup works through the list in Invitations: NextReferral picks one, Show copies what the
 * claim needs, and ClaimReward posts its RID. Success books the reward and goes on to ShowNext,
 * which drops the entry and shows another or closes. BtnClaim also serves as the busy mark: while
 * it is unusable, a claim is under way.
 */
#include "social/ReferAndEarnPopups.h"

#include "account/LoginManager.h"
#include "account/SignInReward.h"
#include "account/SocialSignIn.h"
#include "app/ConfiguredWords.h"
#include "app/FailedRequest.h"
#include "app/Fitting.h"
#include "app/GameConfig.h"
#include "app/ItemCollectAnimationManager.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/ScreenLinker.h"
#include "app/TellIfOffline.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "items/ItemRequests.h"
#include "menu/MenuPlans.h"
#include "menu/PopupOrderManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/RestAPI.h"
#include "social/Invitations.h"
#include "social/ReferredReward.h"

COMPONENT(ReferAndEarnRewardPopup);
COMPONENT(ReferAndEarnLoginPopup);

namespace {

// The purse holds the amount under this name and the collect animation is given the same one, so
// the two have to agree.
constexpr const char* kHeld = "invitation";

// The next one that the player has a side in.
const ReferNEReferalListData* NextReferral() {
  // The pointer leads into the list itself and is stale once ShowNext erases from it, so it is
  // asked for anew each time.
  auto& player = ThePlayer().UserId();
  for (auto& one : OfPlayer<Invitations>().referNEReferalListData.data)
    if (one.SEN.UID == player || one.REC.UID == player) return &one;
  return nullptr;
}

const InPopupOrder inOrder{{.kind = POPUPORDER::ReferAndEarnRewardPopup,
                            .popup = EPopup::REFE_RAND_EARN_REWARD,
                            .isDue = [](const PopupData&) { return NextReferral() != nullptr; },
                            .room = PopupKind::Room::AsPresent}};

}  // namespace

void ReferAndEarnRewardPopup::OnCreate() {
  BtnClaim->onClick += Handler(this, &ReferAndEarnRewardPopup::ClaimReward);
  Get<PopupLinker>()->onBack += Handler(this, &ReferAndEarnRewardPopup::OnBack);
  if (auto referral = NextReferral()) Show(*referral);
}

void ReferAndEarnRewardPopup::Show(const ReferNEReferalListData& referral) {
  bool isSender = referral.SEN.UID == ThePlayer().UserId();
  // Copied along with the RID, so the claim doesn't depend on the list staying as it is until the
  // answer. The reward is the player's own side, the name below the other's: who invited reads
  // SEN.R and REC.N.
  refaralData = isSender ? referral.SEN : referral.REC;
  rRID = referral.RID;
  userIdText->Set(isSender ? referral.REC.N : referral.SEN.N);
  RewardInfoText1->SetTerm(isSender ? "418" : "419");
  RewardInfoText2->SetTerm(isSender ? "417" : "420");
  ReferredReward reward(refaralData.R);
  InventoryRewardIcon->SetArt(reward.art);
  // An amount of 0 stands for a picture or a frame, which is named instead of counted.
  if (reward.amount)
    ResourceRewardText->Set(NumberText(reward.amount));
  else
    ResourceRewardText->Set(ConfiguredWords(reward.title));
  PunchScale(InventoryRewardIcon->Object(), 0.15f, 0.4);
  BtnClaim->SetUsable(true);
}

// Without a connection it waits until the player comes home again.
void ReferAndEarnRewardPopup::OnBack() {
  // During a claim going back does nothing; the answer either moves on or makes the button usable
  // again.
  if (!BtnClaim->IsUsable()) return;
  if (InternetReachability::Instance()->IsOnline()) return ClaimReward();
  Get<PopupLinker>()->PopupClose();
}

void ReferAndEarnRewardPopup::ClaimReward() {
  if (!BtnClaim->IsUsable() || TellIfOffline()) return;
  // Turned off before the call, so that neither a second tap nor going back posts the same RID
  // twice.
  BtnClaim->SetUsable(false);
  RestAPI::Call(NetworkConstant::claim_referral_reward, "POST", CClaimReferReward{rRID},
                {this, [this](const CRestResponse&) { afterClaimReward(); }},
                Handler(this, &ReferAndEarnRewardPopup::OnClaimFailed));
}

void ReferAndEarnRewardPopup::afterClaimReward() {
  // Only what fits is booked, but the animation is given all that was won. If 5 energies were won
  // and 3 fit, the purse gets 3, and the difference sets the last argument.
  Money won = ReferredReward(refaralData.R).money, given = Fitting(won);
  Of<Purse>().BookAndHold(kHeld, given);
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
      kHeld, won, MiddleOf(InventoryRewardIcon->Object()), {}, refaralData.energyDiscard || given != won);
  if (won == Money()) ItemRequests::Instance()->GetUserInventory();  // a picture or a frame
  ShowNext();
}

// Of several friends one after the other is thanked for.
void ReferAndEarnRewardPopup::ShowNext() {
  // Has to come before NextReferral, which would otherwise find the same one again. It goes by
  // RID, not by the pointer from before.
  std::erase_if(OfPlayer<Invitations>().referNEReferalListData.data,
                [this](auto& one) { return one.RID == rRID; });
  if (auto referral = NextReferral()) return Show(*referral);
  Get<PopupLinker>()->PopupClose();
}

// A refused one is nobody's any more; any other failure can be tried again.
void ReferAndEarnRewardPopup::OnClaimFailed(const CRestErrorResponse& why) {
  constexpr int kNobodys = 404;
  // After a failure that can be tried again this referral stays on screen, and without this both
  // claiming and going back would be blocked.
  BtnClaim->SetUsable(true);
  SayWentWrong(why);
  if (IsRefused(why) || why.Status == kNobodys) ShowNext();
}

void ReferAndEarnLoginPopup::OnCreate() {
  auto signsIn = [this](Button& button, ELoginType provider) {
    // The provider is copied into the handler, which outlives this call.
    button.onClick += {this, [provider] {
                         if (!TellIfOffline()) SocialSignIn::With(provider)->Login();
                       }};
  };
  // A login begins the menu anew.
  if (auto login = LoginManager::Instance())
    login->onLoginSuccessfully += {this, [] { OfPlayer<MenuPlans>().openInvitations = true; }};
  signsIn(*BtnFbLogin, ELoginType::FACEBOOK);
  signsIn(*BtnGoogleLogin, ELoginType::GOOGLE);
  // Fbshare opens this popup for players who aren't on Facebook, but they may well be on Google
  // already.
  BtnGoogleLogin->Object().SetShown(!Includes(ThePlayer().LoginType, ELoginType::GOOGLE));
  SignInReward::Show(*FBreward, *FBRewardImg, "17");
}
