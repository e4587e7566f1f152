/*
 * Turns the standing of the board into the result screen: one row per seat, a hero on top, the
 * entrance, the sounds and the words to share. Open fills the rows, then animates them, holds back
 * the buttons and may start the cheering; UpdateRows also works alone when the standing changes
 * later. What ties the methods together is `order`, the seat ids sorted by ResultOrder: row i
 * shows the player order[i].
 */
#include "match_ui/ResultStage.h"

#include <algorithm>

#include "app/Brag.h"
#include "app/ItemArt.h"
#include "app/LocalizationManager.h"
#include "app/PlayerNameUtils.h"
#include "app/SoundManager.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "base/Text.h"
#include "engine/template/Templates.h"
#include "engine/ui/Painter.h"
#include "items/ItemEffect.h"
#include "match/BoardController.h"
#include "match/TheMatch.h"
#include "match/board/PlayerHolder.h"
#include "match_ui/PlayerResultUi.h"
#include "phone/ShareSheet.h"

COMPONENT(ResultStage);

namespace {

constexpr double kFirstRow = 0.45, kBetweenRows = 0.13;
constexpr float kAside = 1100;

// Several people at this device: one of them has won, but not "you".
bool IsShared() {
  auto isPerson = [](auto& player) { return !player.data.isBot; };
  return TheMatch().Is(EGameType::PASSNPLAY) && std::ranges::count_if(TheBoard().player, isPerson) > 1;
}

// Those who have won first, by their places; then who still plays, has lost, has left.
std::vector<int> ResultOrder() {
  auto& board = TheBoard();
  std::vector<int> order;
  for (auto& player : board.player) order.push_back(player.id);
  // Winners share the key 0 and are told apart by place, so (0, 0) comes before (0, 1). For
  // everybody else the number of the status decides first, which makes the order of EPlayerState's
  // values matter here. Equal keys keep the order of the board.
  std::ranges::stable_sort(order, {}, [&](int i) {
    auto& seat = board.position.seats[size_t(i)];
    return std::pair(board.HasWon(i) ? 0 : int(seat.status), int(seat.place));
  });
  return order;
}

// Online whoever came in before the last has won as well.
bool IsCelebrated() {
  auto& board = TheBoard();
  return IsShared() || (TheMatch().IsOnline() ? board.HasWon(board.SelfId) : ResultStage::HasWon());
}

// Places count from 0. With three seats, a winner at place 1 reads "result.second"; with two seats
// the same place is the last and reads as lost.
std::string TitleOf(const Seat& seat) {
  int seats = TheBoard().position.seatCount;
  if (seat.place == 0) return "ui.match.won";
  // Whoever came in before the last has won something too.
  if (seat.status == EPlayerState::WON && seat.place == 1 && seats > 2) return "result.second";
  if (seat.status == EPlayerState::WON && seat.place == 2 && seats > 3) return "result.third";
  return "ui.match.lost";
}

}  // namespace

bool ResultStage::HasWon() {
  return !IsShared() && TheBoard().OwnSeat().place == 0;
}

void ResultStage::Open() {
  // The old rows must be gone at once, because UpdateRows counts the children to see how many are
  // missing.
  for (auto& old : rows->Children()) old->DestroyNow();
  // Comes before SpringIn, which animates the rows that are made here.
  UpdateRows();
  SpringIn();
  BringInButtons();
  // Whoever has lost to others far away hears nothing.
  if (!TheMatch().IsOnline() || IsCelebrated()) cheering = Cheer();
}

void ResultStage::StopCheering() {
  // The routine goes first, or it could still start the loop after the source has been silenced.
  cheering.Stop();
  if (auto sounds = SoundManager::Instance()) sounds->StopSfxSound(EAudioSource::AUDIO_SOURCE_SFX1, true);
}

// Stopping `cheering` during the wait of 2.6 seconds keeps the loop from starting.
Routine ResultStage::Cheer() {
  constexpr double kFanfare = 2.6;
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1,
                                           EGameSfx::LUDO_COMPLETION_ONESHOT);
  co_await Seconds(kFanfare);
  SoundManager::Instance()->PlaySfxLoop(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::RESULT_SFX);
}

void ResultStage::UpdateRows() {
  auto& board = TheBoard();
  order = ResultOrder();
  while (rows->Children().size() < order.size()) Of<Templates>().Copy<PlayerResultUi>(row, *rows);
  // Rows are added but not taken away here, so a later call refills those that stand already.
  for (size_t i = 0; i < order.size(); ++i) {
    auto& player = board.player[size_t(order[i])];
    rows->Child(i)->Get<PlayerResultUi>()->ShowResultData(player, board.SeatOf(player));
  }
  int self = TheBoard().SelfId;
  bool isLost = board.position.seats[size_t(self)].status == EPlayerState::LOST;
  // A loser sees the first in the order as hero, and so does a shared device. Otherwise it is the
  // local player, such as one who came in second of four.
  ShowHero(IsShared() || isLost ? order[0] : self);
}

void ResultStage::ShowHero(int who) {
  auto& player = TheBoard().player[size_t(who)];
  auto& seat = TheBoard().SeatOf(player);
  bool isFirst = seat.place == 0;
  PlayerHolder::ShowPicture(player, *profilePic);
  ShowFrame(*frame, player.Equipped().frameId, isFirst ? "gold" : ArtNameOf(seat.color));
  crown->SetShown(isFirst);
  for (auto& part : {rays, fireworkEffects, sparkles}) part->SetShown(IsCelebrated());
  bool hasMedal = !isFirst && seat.status == EPlayerState::WON;
  medal->Object().SetShown(hasMedal);
  // Place 1 gets "icons/medal-2"; the first has the crown instead.
  if (hasMedal) medal->SetArt("icons/medal-" + std::to_string(seat.place + 1));
  // The title speaks of the local player even when the hero is someone else: a loser sees the
  // winner's picture above "ui.match.lost".
  if (IsShared())
    resultTitle->SetTerm("ui.match.winner", {PlayerNameUtils::InResultName(player.data.name)});
  else
    resultTitle->SetTerm(TitleOf(TheBoard().OwnSeat()));
}

void ResultStage::SpringIn() {
  auto springs = [](SceneObject& object, double after, float strength) {
    // Set to nothing right away, or the object would stand at full size until its delay is over.
    object.SetScale(0);
    ScaleTo(object, 1, 0.45).With(Ease::OutBack, strength).After(after);
  };
  springs(*hero, 0.1, 2.2f);
  springs(*ribbon, 0.25, 1.6f);
  springs(medal->Object(), 0.6, 3);
  // The crown falls onto the winner's head.
  Vec2 head = crown->Position();
  crown->SetPosition(head + Vec2{0, 420});
  MoveTo(*crown, head, 0.6).With(Ease::OutBounce).After(0.5);
  // Rows come from alternating sides: the first gets -1100 and 0.45, the second 1100 and 0.58, the
  // third -1100 and 0.71.
  double delay = kFirstRow;
  float side = -kAside;
  for (auto& made : rows->Children()) {
    made->Get<PlayerResultUi>()->ComeIn(side, delay);
    delay += kBetweenRows;
    side = -side;
  }
}

// They lie where the dice was: a tap that was still meant for that asks for no other match.
void ResultStage::BringInButtons() {
  constexpr double kIsSeen = 0.7, kCome = 0.3;
  SceneObject* waysOn = Object().Parent()->FindBelow("waysOn");
  if (!waysOn) return;
  Fader& buttons = *waysOn->Get<Fader>();
  buttons.SetOpacity(0);
  buttons.touchable = false;
  // Taps count after 0.7 + 0.3 = 1 second. IsOpening looks at this same tween.
  buttonsCome = FadeTo(buttons, 1, kCome).After(kIsSeen).OnDone([&buttons] { buttons.touchable = true; });
}

PlayerResultUi* ResultStage::RowOf(const std::string& userId) {
  // The index in `order` is also that of the row, as long as UpdateRows has filled both.
  for (size_t i = 0; i < order.size(); ++i)
    if (TheBoard().player[size_t(order[i])].data._userId == userId)
      return rows->Child(i)->Get<PlayerResultUi>();
  return nullptr;
}

PlayerResultUi* ResultStage::OwnRow() {
  return RowOf(TheBoard().Own().data._userId);
}

// Without the buttons around it. Hiding them would begin them anew.
std::string ResultStage::PictureToShare() {
  std::vector<std::pair<SceneObject*, Vec2>> around;
  for (auto& other : Object().Parent()->Children())
    if (other.get() != &Object()) around.emplace_back(other.get(), other->Scale());
  // Each neighbour's own scale was noted before, so that it gets back exactly that and not simply
  // 1. The picture has to be taken between the two loops.
  for (auto& [other, scale] : around) other->SetScale(0);
  std::string picture = Of<Painter>().Picture();
  for (auto& [other, scale] : around) other->SetScale(scale);
  return picture;
}

bool ResultStage::Share() {
  constexpr char kResult = '4';
  if (TellIfOffline()) return false;
  auto terms = LocalizationManager::Instance();
  std::string words =
      Fill(terms->GetTerm(HasWon() ? "result.share-won" : "result.share"), ShareLink(kResult));
  std::string place = Of<ShareSheet>().Share(words, PictureToShare());
  // An empty place is told as copied; otherwise the place is filled into the toast.
  ToastManager::Instance()->ShowToast(place.empty() ? terms->GetTerm("private.copied")
                                                    : Fill(terms->GetTerm("result.shared"), place));
  return true;
}
