/*
 * Drives the panel of one seat from the search for a player to the end of the match. Clear brings
 * the panel back to a bare, coloured state, and both ShowSearching and LoadImage build on it, so
 * the same panel can go from waiting to taken. From then on calls from outside switch the glow,
 * the clock, the badge and the chat bubble, while seat, set in LoadImage, ties purse, gifts and
 * profile to the right player. The members turn, clock and searching hold what runs on by itself,
 * so that a later call can stop it.
 */
#include "match/board/PlayerHolder.h"

#include <fmt/format.h>

#include <algorithm>
#include <numbers>

#include "app/AbbrevationUtility.h"
#include "app/ItemArt.h"
#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "base/Random.h"
#include "engine/Engine.h"
#include "engine/motion/Bubble.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"
#include "match/BoardController.h"
#include "match/TheMatch.h"
#include "net/PlayerProfile.h"

COMPONENT(PlayerHolder);

namespace {

constexpr double kChatStays = 2;

// The clock is calm at first and urgent at the end.
Color ClockColor(float left) {
  constexpr Color full = Color::Hex(0x7DF06B), half = Color::Hex(0xFFD23E), end = Color::Hex(0xFF4B4B);
  // Both halves meet at the middle colour: 0.5 gives (1 - 0.3) / 0.7 = 1 in the lower one and 0 in
  // the upper. From 0.15 downwards the end colour stays.
  return left > 0.5f ? Between(half, full, left * 2 - 1)
                     : Between(end, half, std::max(0.f, left * 2 - 0.3f) / 0.7f);
}

}  // namespace

void PlayerHolder::OnCreate() {
  coinBox->Hide();
  bubble->Hide();
  ResetTimer();
  dice->onAccumulation += Handler(this, &PlayerHolder::OnAccumulation);
  btnProfile->onClick += Handler(this, &PlayerHolder::ShowProfile);
  btnGift->onClick += Handler(this, &PlayerHolder::OnClickGift);
  Of<Purse>().onChange += Handler(this, &PlayerHolder::FollowPurse);
}

void PlayerHolder::Clear(EColor color) {
  Object().Show();
  searching.Stop();
  // The circling repeats without end, so it has to be killed before the icon goes back to its
  // resting place, or the next step would move it again.
  Of<Tweens>().Kill(*searchIcon);
  searchIcon->Object().SetPosition({});
  for (auto& hidden : {glow, winBadge, exitIcon, autoBotIndicator, searchIcon}) hidden->Object().Hide();
  AllowGifts(false);
  btnProfile->Object().Hide();
  dice->Object().Show();
  dice->EnableDice(false);
  dice->ShowAccumulation({});
  for (auto& part : {panel, profilePic, frame}) part->SetTint({});
  panel->SetArt("ui/seat-" + ArtNameOf(color));
  ShowFrame(*frame, 0, color);
}

void PlayerHolder::ShowSearching(EColor color) {
  Clear(color);
  playerName->Set("");
  coinBox->Hide();
  // The routine is kept in searching, which lets Clear stop it once somebody sits down.
  if (!TheMatch().Is(EGameType::PRIVATE)) return void(searching = Search());
  // Nobody is looked for where only friends come in.
  playerName->SetTerm("private.free");
  dice->Object().Hide();
  for (auto& part : {panel, frame}) part->SetOpacity(0.45f);
  profilePic->SetOpacity(0);
  searchIcon->SetArt("icons/add-friend");
  searchIcon->Object().Show();
}

Routine PlayerHolder::Search() {
  constexpr int kFaces = 24;
  constexpr double kEach = 0.16;
  constexpr float kRound = 26;
  searchIcon->Object().Show();
  Tween(*searchIcon, 1.6,
        [this] {
          return [this](float part) {
            float angle = part * 2 * std::numbers::pi_v<float>;
            searchIcon->Object().SetPosition(Vec2{std::cos(angle), std::sin(angle)} * kRound);
          };
        })
      .With(Ease::Linear)
      .Repeat(-1);
  // Since 7 and 24 share no divisor, all 24 faces come by before one returns: 0, 7, 14, 21, 4 and
  // so on. The loop has no end of its own.
  for (int face = Of<Random>().Below(kFaces);; face = (face + 7) % kFaces) {
    profilePic->SetArt(fmt::format("people/{:02}", face));
    co_await Seconds(kEach);
  }
}

void PlayerHolder::LoadImage(const Player& player, EColor color) {
  // Has to be read before Clear, which hides the icon. A panel that showed nobody waiting gets no
  // punch.
  bool hasCome = searchIcon->Object().IsShown();
  Clear(color);
  if (hasCome) PunchScale(Object(), 0.1f, 0.3);
  seat = player.id;
  ShowFrame(*frame, player.Equipped().frameId, color);
  btnProfile->Object().SetShown(TheMatch().IsOnline() &&
                                ScreenFlow::Instance()->HasScreen(EGameScreens::PROFILE));
  ShowPicture(player, *profilePic);
  playerName->Set(PlayerNameUtils::InGameName(player.data.name));
  // The panel doesn't turn round with the language, so its texts hold on to the picture's side.
  playerName->align = looksLeft == Of<Templates>().IsRightToLeft() ? TextAlign::Start : TextAlign::End;
  coins->align = Of<Templates>().IsRightToLeft() ? TextAlign::End : TextAlign::Start;
}

void PlayerHolder::ShowPicture(const Player& player, Image& picture) {
  if (TheMatch().IsOffline() && player.data.isBot)
    picture.SetArt("icons/robot");
  else
    GetProfileImageByPImg(player.data.pImg, picture);
}

// Has to come before LoadImage, which reads looksLeft to align the name.
void PlayerHolder::LookLeft() {
  for (auto& part : panel->Object().Children()) part->MirrorPlace();
  btnGift->Object().MirrorPlace();
  looksLeft = true;
  info->across = Align::End;
  dice->accumulation->Get<Stack>()->align = Align::End;
}

void PlayerHolder::ShowCoins(int64_t amount) {
  hasCoins = true;
  coinBox->Show();
  UpdateCoins(amount);
}

void PlayerHolder::UpdateCoins(int64_t amount) {
  coins->Set(AbbrevationUtility::AbbreviateNumber(amount));
}

// What the local player spends on gifts and emojis shows at once.
void PlayerHolder::FollowPurse() {
  // The seat counts only once ShowCoins has been called and while a board exists; other seats
  // ignore the purse.
  if (hasCoins && BoardController::Instance() && TheBoard().IsSelf(seat)) UpdateCoins(ThePlayer().coins);
}

void PlayerHolder::AllowGifts(bool on) {
  btnGift->Object().SetShown(on);
}

void PlayerHolder::ShowProfile() {
  TheMatch().gameProfileIndex = seat;
  ScreenFlow::Instance()->ShowScreen(EGameScreens::PROFILE);
}

// Whoever has finished gives nothing any more.
void PlayerHolder::OnClickGift() {
  auto table = BoardController::Instance();
  auto& own = table->board.OwnSeat();
  if (own.status != EPlayerState::PLAYING) return;
  table->giftReceiverPlayer = seat;
  ScreenFlow::Instance()->ShowScreen(EGameScreens::GIFT);
}

// There is room for one of the two.
void PlayerHolder::OnAccumulation(bool shows) {
  // When the accumulation goes, the coins return only if ShowCoins has ever been called.
  coinBox->SetShown(hasCoins && !shows);
}

void PlayerHolder::ShowTurn(bool on) {
  glow->Object().SetShown(on);
  // The old pulse is killed and the scale reset first, so repeated calls neither pile up nor leave
  // the panel enlarged by a punch cut short. The new pulse swings the opacity between 1 and 0.65.
  turn.Kill();
  Object().SetScale(1);
  if (!on) return;
  turn = Tween(*glow, 0.6,
               [glow = glow.get()] { return [glow](float part) { glow->SetOpacity(1 - 0.35f * part); }; })
             .With(Ease::InOutSine)
             .Repeat(-1, true);
  PunchScale(Object(), 0.05f, 0.35, 2);
}

void PlayerHolder::StartTimer(double seconds, double left) {
  // The visible ring is the sign that a clock runs, so a new one starts only after ResetTimer has
  // hidden it.
  if (timerFill->Object().IsShown()) return;
  timerFill->Object().Show();
  // What passes while the phone sleeps counts, too.
  auto show = [fill = timerFill.get(), seconds, end = TheLoop().Now() + left](float) {
    float part = std::max(0.f, float((end - TheLoop().Now()) / seconds));
    fill->SetFill(part);
    fill->SetTint(ClockColor(part));
  };
  // Drawn at once, so the ring doesn't appear full before the tween's first step.
  show(0);
  clock = Tween(*timerFill, left, [show] { return show; }).With(Ease::Linear).OnBeat();
}

void PlayerHolder::ResetTimer() {
  clock.Kill();
  timerFill->SetFill(1);
  timerFill->Object().Hide();
}

void PlayerHolder::ShowWinBadge(int place) {
  // Places count from 0 and medals from 1, so place 0 gets medal-1.
  winBadge->SetArt("icons/medal-" + std::to_string(place + 1));
  dice->Object().Hide();  // it rolls no more
  dice->ShowAccumulation({});
  winBadge->Object().Show();
  winBadge->Object().SetScale(0);
  ScaleTo(winBadge->Object(), 1, 0.4).With(Ease::OutBack);
}

void PlayerHolder::XpGainAnimation() {
  PunchScale(profilePic->Object(), 0.25f, 0.45, 2);
  PunchScale(frame->Object(), 0.2f, 0.45, 2);
}

void PlayerHolder::ShowExit() {
  constexpr Color kGone{0.5f, 0.46f, 0.62f, 1};
  for (auto& part : {panel, profilePic, frame}) part->SetTint(kGone);
  exitIcon->Object().Show();
  AllowGifts(false);
  dice->Object().Hide();
  ShowTurn(false);
  ResetTimer();
}

void PlayerHolder::ShowAutoPlay(bool on) {
  autoBotIndicator->Object().SetShown(on);
}

void PlayerHolder::DisplayChatPopup(const std::string& text) {
  if (text.empty()) return;
  message->Set(text);
  // It grows out of the picture towards the board.
  constexpr float kPicture = 156, kBeside = 132, kTail = 36;
  constexpr float kWidest = 420;
  constexpr Vec2 kMargin{72, 60}, kSmallest{200, 116};
  // The text wraps at 420 and gets its margin, then the plate is held to a smallest size: words of
  // 100 by 30 make 172 by 90, which becomes 200 by 116.
  Vec2 words = message->PreferredSize(kWidest) + kMargin;
  Vec2 plate{std::max(words.x, kSmallest.x), std::max(words.y, kSmallest.y)};
  // A panel anchored in the upper half opens its bubble downwards, one in the lower half upwards.
  float aside = looksLeft ? 1 : -1, up = Object().Place().anchorMin.y > 0.5f ? -1 : 1;
  bubble->SetLocalPosition(Object().Bounds().Center() + Vec2{aside * kPicture, up * Object().Size().y / 2});
  bubblePlate->SetSize(plate);
  // A plate of 200 by 116 moves 100 - 66 = 34 against aside and 58 + 26 = 84 along up. Its near
  // edge thus stays 26 from the bubble's origin, however tall the text is.
  bubblePlate->SetLocalPosition({-aside * (plate.x / 2 - kBeside / 2), up * (plate.y / 2 + kTail - 10)});
  bubbleTail->SetLocalPosition({0, up * (up > 0 ? kTail + 4 : kTail - 6)});
  bubbleTail->SetRotation(up > 0 ? 0 : 180);
  OpenBubble(*bubble);
  // Without this the hiding due for an earlier message would cut the new one short.
  CancelCalls(&PlayerHolder::HideChat);
  CallLater(kChatStays, &PlayerHolder::HideChat);
}

void PlayerHolder::HideChat() {
  CloseBubble(*bubble);
}
