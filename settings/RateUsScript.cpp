/*
 * Asks the player for one to five stars and sends them on to the store or to a letter. CountWin
 * adds up victories in the profile until the queue finds the question due, and OpenAtHome then
 * shows the page and marks it as shown. On the page, Rate redraws everything for the chosen
 * number, and Submit decides by it where to go. The settings open the same page without the queue.
 */
#include "settings/RateUsScript.h"

#include "account/ContactUsScreen.h"
#include "account/LoginCalendar.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "menu/LastMatch.h"
#include "menu/PopupOrderManager.h"
#include "net/PlayerProfile.h"

COMPONENT(RateUsScript);

namespace {

// The fewest stars that lead to the store: 4 and 5 go there, 1 to 3 to the letter.
constexpr int kLikesIt = 4;
// Indexed by the number of stars, with 0 for no choice yet, so it needs one entry more than there
// are stars.
constexpr const char* kMoods[] = {"👋", "😢", "🙁", "🙂", "😀", "😍"};

// A configured 0 turns the question off, and so does having been shown it once; wins aren't
// counted then either.
bool MayBeAsked() {
  return TheConfig().start.rateus != 0 && ThePlayer().IsKnown() && !ThePlayer().IsRateUsShown;
}

// Not on a day that begins with other news.
PopupKind::Turn OpenAtHome(const PopupData&) {
  auto& profile = ThePlayer();
  bool isHome = ScreenFlow::Instance()->IsOn(EMenuScreens::MAINMENU);
  bool hasNews =
      OfPlayer<LoginCalendar>().DailyFreshLogin || profile.dailyKills >= TheConfig().killchest.maxkills;
  // Skipping leaves the win count and the mark alone, so the question remains due for a later
  // turn.
  if (!isHome || hasNews) return PopupKind::Turn::Skip;
  profile.RateUsWinIndex = 0;
  profile.IsRateUsShown = true;
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::RATEUS);
  return PopupKind::Turn::Shown;
}

// Whoever has won some matches is asked once, unless they have said it before.
const InPopupOrder rating{{.kind = POPUPORDER::RateUs,
                           .isDue =
                               [](const PopupData&) {
                                 return MayBeAsked() && !TheLastMatch().isRematchGame &&
                                        ThePlayer().RateUsWinIndex >= TheConfig().start.rateus;
                               },
                           .turn = OpenAtHome,
                           .room = PopupKind::Room::Alone}};

}  // namespace

void RateUsScript::CountWin() {
  if (MayBeAsked()) ThePlayer().RateUsWinIndex = ThePlayer().RateUsWinIndex + 1;
}

void RateUsScript::OnCreate() {
  for (size_t i = 0; i < rateButton.size(); ++i)
    rateButton[i]->onClick += HandlerOf<>(this, [this, i] { Rate(int(i) + 1); });
  submitBtn->onClick += Handler(this, &RateUsScript::Submit);
}

// The page may be shown again, so each showing drops the last choice; with 0 stars the submit
// button is off.
void RateUsScript::OnEnable() {
  isWriting = false;
  Rate(0);
}

// Takes 0 to 5. With 3, the first three stars appear and bounce 0, 0.05 and 0.1 seconds later, and
// the animator gets the trigger THREESTAR.
void RateUsScript::Rate(int stars) {
  rateIndex = stars;
  for (int i = 0; i < int(rateButton.size()); ++i) {
    SceneObject& star = rateButton[size_t(i)]->Object();
    star.Find("ImgRateStar")->SetShown(i < stars);
    if (i < stars) PunchScale(*star.Find("ImgRateStar"), 0.25f, 0.4, 2).After(0.05 * i);
  }
  mood->Set(kMoods[stars]);
  characterAnimController->SetTrigger(NameOf(ERateUsState(stars)));
  submitBtn->SetUsable(stars > 0);
}

void RateUsScript::Submit() {
  if (TellIfOffline()) return;
  ThePlayer().IsRateUsShown = true;  // also who came here by themselves
  int stars = rateIndex;
  // Must be set before OnBack: OnDisable reads it as the page goes away, to know whether to tell
  // the queue that the question is over.
  isWriting = stars < kLikesIt;
  OnBack();
  if (isWriting) return ContactUsScreen::Open(ContactUsScreen::PopUpAt::Rate, stars);
  Of<Device>().OpenAddress(TheConfig().start.downloadStoreURL);
}

// However the player went on; but a letter is written in peace.
void RateUsScript::OnDisable() {
  if (isWriting) return;
  if (auto queue = PopupOrderManager::Instance()) queue->OnClosed(POPUPORDER::RateUs);
}
