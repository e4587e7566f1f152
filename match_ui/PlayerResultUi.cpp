/*
 * Fills one row of the result and moves it. ShowResultData has to come first, because ComeIn reads
 * from the row whether there is a chest to drop and which amounts to count up. Speech has two
 * layers: a lasting term set by Say, and words or an emoji that cover it for a while; ShowBubble
 * picks from both what is to be seen.
 */
#include "match_ui/PlayerResultUi.h"

#include <algorithm>

#include "app/Amount.h"
#include "app/ItemArt.h"
#include "app/OfPlayer.h"
#include "app/PlayerNameUtils.h"
#include "chests/ChestLook.h"
#include "chests/ChestSlots.h"
#include "engine/motion/Bubble.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"
#include "match/BoardController.h"
#include "match/TheMatch.h"
#include "match/board/MatchRewards.h"
#include "match/board/PlayerHolder.h"
#include "match/board/SeatArt.h"

COMPONENT(PlayerResultUi);

namespace {

constexpr double kComes = 0.4, kCounts = 0.6, kBubbleStays = 3, kPops = 0.3;
constexpr double kFalls = 0.7;
constexpr float kAbove = 1500;  // out of sight
constexpr Vec2 kNameBesideChest{236, 62};

// The winner at a public table would have got one, unless it was hardly a match and the bet came back.
bool HasNoRoomForChest(const Player& player, const Seat& seat) {
  // Place 0 is the first. Coins won together with an empty chest type don't count as a missed
  // chest.
  bool hasWon = TheMatch().Is(EGameType::ONLINE) && seat.place == 0 && player.winCoins == 0;
  return hasWon && player.chestType < 0 && OfPlayer<ChestSlots>().IsSlotFull();
}

}  // namespace

void PlayerResultUi::ShowResultData(const Player& player, const Seat& seat) {
  // isSelf holds only online, so a match on one device shows neither a glow nor a chest in its
  // rows.
  bool isOnline = TheMatch().IsOnline(), isSelf = isOnline && TheBoard().IsSelf(player.id);
  glow->SetShown(isSelf);
  panel->SetArt("ui/seat-" + ArtNameOf(seat.color));
  // Set in both cases, so that a row filled again doesn't keep an old tint.
  panel->SetTint(seat.status == EPlayerState::LEFT ? Color::Hex(0xA9A3C4) : Color());
  badge->SetArt(BadgeOf(seat, TheMatch().playerTap.SubModeType));
  PlayerHolder::ShowPicture(player, *profilePic);
  ShowFrame(*frame, player.Equipped().frameId, seat.color);
  playerName->Set(PlayerNameUtils::InResultName(player.data.name));
  kills->Set(std::to_string(seat.kills));
  deaths->Set(std::to_string(seat.died));
  bool isPaid = isOnline && seat.status == EPlayerState::WON;
  // Without a win online the prize is an empty Money, and bricks and energies are shown from that.
  // The coins come from the player's own winCoins instead.
  Money prize = isPaid ? MatchRewards::PrizeOf(player, seat.place) : Money();
  ShowAmount(*coinIcon, *coins, player.winCoins);
  ShowAmount(*brickIcon, *bricks, prize.bricks);
  ShowAmount(*energyIcon, *energies, prize.energies);
  ShowChest(isSelf ? player.chestType : -1, isSelf && HasNoRoomForChest(player, seat));
}

void PlayerResultUi::ShowChest(int type, bool isFull) {
  bool isShown = type >= 0 || isFull;
  chest->SetShown(isShown);
  noRoom->SetShown(isFull);
  if (!isShown) return;
  // With no room the type is below zero, so the shape of a slot stands in and ChestLook is asked
  // only for a real type.
  chestIcon->SetArt("chests/" + (isFull ? "slot-shape" : ChestLook(type)));
  playerName->Object().SetSize(kNameBesideChest);
}

void PlayerResultUi::ComeIn(float from, double delay) {
  // Where the row stands now is taken as its goal. It must be at rest: a second call during the
  // slide would make a place halfway the new goal.
  Vec2 place = content->Position();
  content->SetPosition(place + Vec2{from, 0});
  MoveTo(*content, place, kComes).With(Ease::OutBack, 1.1f).After(delay);
  CallLater(delay, &PlayerResultUi::CountAll);  // out of sight, so that nobody sees the end first
  // With a delay of 0.3 the row is in place at 0.7, and the chest starts then and lands at 1.4.
  if (chest->IsShown()) DropChest(delay + kComes);
}

// It comes last, from above.
void PlayerResultUi::DropChest(double delay) {
  SceneObject& falling = chestIcon->Object();
  // Moved up at once and not only when the fall begins, or the chest would be seen in its place
  // until then.
  falling.SetPosition({0, kAbove});
  MoveTo(falling, {}, kFalls).With(Ease::OutBounce).After(delay);
}

void PlayerResultUi::ShowBricks(int64_t won) {
  ShowAmount(*brickIcon, *bricks, won);
  // If the counting is still to come, it will take the new amount from the text. If it has already
  // begun or passed, the bricks are counted here by themselves.
  if (!IsCallDue(&PlayerResultUi::CountAll)) CountUp(*bricks);
}

void PlayerResultUi::CountAll() {
  for (auto& amount : {bricks, energies})
    if (amount->Object().IsShown()) CountUp(*amount);
}

void PlayerResultUi::CountUp(Text& text) {
  // The goal is read from the text before the tween overwrites it. With 50 shown, half the way
  // gives 25 and the full way 50 again.
  int to = std::atoi(text.Shown().c_str());
  Tween(text, kCounts, [&text, to] {
    return [&text, to](float part) { text.Set(std::to_string(int(std::lround(float(to) * part)))); };
  });
  PunchScale(text.Object(), 0.3f, kCounts, 2);
}

void PlayerResultUi::Say(const std::string& term) {
  if (lasting == term) return;
  lasting = term;
  // While passing words or an emoji are up, the new term is only remembered; HideWords brings it
  // out afterwards.
  if (words.empty() && picture.empty()) ShowBubble();
}

void PlayerResultUi::SayForAWhile(const std::string& said, const std::string& emoji) {
  words = said;
  picture = emoji;
  ShowBubble();
  // The newest saying gets its full time. Said at second 0 and again at second 2, the bubble goes
  // at 5 and not at 3.
  CancelCalls(&PlayerResultUi::HideWords);
  CallLater(kBubbleStays, &PlayerResultUi::HideWords);
}

void PlayerResultUi::HideWords() {
  words.clear();
  picture.clear();
  // Not simply closed: a lasting term may be waiting underneath.
  ShowBubble();
}

void PlayerResultUi::ShowBubble() {
  bool isEmpty = words.empty() && picture.empty() && lasting.empty();
  // The old content is left in place, so the bubble doesn't turn blank while it closes.
  if (isEmpty) return CloseBubble(*bubble, kPops);
  bubbleEmoji->Object().SetShown(!picture.empty());
  if (!picture.empty()) bubbleEmoji->SetArt(picture);
  // A picture takes the whole bubble. Otherwise passing words go before the lasting term; words
  // are set as they are, while the term is an id to be looked up.
  bubbleText->Object().SetShown(picture.empty());
  if (!words.empty())
    bubbleText->Set(words);
  else if (!lasting.empty())
    bubbleText->SetTerm(lasting);
  OpenBubble(*bubble, kPops);
}
