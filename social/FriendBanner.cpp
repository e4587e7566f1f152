/*
 * Turns a piece of news into a banner: a template is copied into the banner queue, filled from the
 * news and returned, so that the caller can follow it. Parts for which the news has nothing are
 * hidden.
 */
#include "social/FriendBanner.h"

#include "app/NumberText.h"
#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "app/Settings.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"

COMPONENT(FriendBanner);

namespace {

// One line must do.
std::string Shortened(const std::string& words) {
  // A text of 40 units keeps its first 36 and gains the ellipsis; one of exactly 36 stays whole.
  constexpr size_t kLongest = 36;
  return LengthInUnits(words) > kLongest ? CutToUnits(words, kLongest) + "…" : words;
}

}  // namespace

Ref<Banner> FriendBanner::Show(const FriendNews& news) {
  // Callers must expect null here. FriendRequests takes it as a sign to show a toast instead.
  if (!Of<Settings>().notifOn) return nullptr;
  auto banner = Of<Templates>().Copy<FriendBanner>("FriendBanner", Banner::Queue());
  banner->Tell(news);
  return banner->Get<Banner>();
}

void FriendBanner::Tell(const FriendNews& news) {
  Get<Banner>()->stays = news.stays;
  playerName->Set(PlayerNameUtils::FacebookName(news.who.name));
  imgFrame->Object().SetShown(!news.icon);
  if (news.icon) {
    profileImage->SetArt(news.icon);
  } else {
    GetProfileImageByPImg(news.who.pImg, *profileImage);
    ShowFrame(*imgFrame, news.who.frameId);
  }
  isOnline->Object().SetShown(news.who.isOnline);
  // Hides the parent, so that whatever surrounds the number disappears with it.
  Text_LevelNumber->Object().Parent()->SetShown(news.who.level > 0);
  Text_LevelNumber->Set(std::to_string(news.who.level));
  if (news.words.empty())
    line->SetTerm(news.term);
  else
    line->Set(Shortened(news.words));
  price->SetShown(news.bet > 0);
  LobbyAmount->Set(NumberText(news.bet));
  mark->Object().SetShown(news.mark != nullptr);
  if (news.mark) mark->SetArt(news.mark);
  Offer(*Btn_Challenge, news.play);
  Offer(*acceptBtn, news.accept);
  Offer(*waitBtn, news.wait);
  Offer(*rejectBtn, news.reject);
  Offer(*chatBtn, news.write);
}

void FriendBanner::Offer(Button& button, const HandlerOf<>& answer) {
  // An answer that the news leaves out hides its button. The others close the banner as well as
  // run their handler.
  button.Object().SetShown(answer.IsAlive());
  button.onClick += Handler(Get<Banner>(), &Banner::Close);
  button.onClick += answer;
}
