#include "chests/ChestRevealScreen.h"

#include <cmath>

#include "app/GenericEconomyHeaderController.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "chests/CardReward.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"

COMPONENT(ChestRevealScreen);

namespace {

constexpr double kDrops = 0.7, kOpens = 0.3, kComesOut = 0.42, kMovesAside = 0.3;
constexpr double kShowsLastCard = 1.1, kHintsAfter = 1.5;
constexpr Vec2 kInChest{0, -330}, kInFront{0, 250};
constexpr Vec2 kAside{345, 90};  // the cards before, left and right of it
constexpr float kLarge = 1.42f, kSmall = 0.8f, kLeans = 7;
constexpr float kCardWidth = 306, kRowHeight = 330;
constexpr int kInARow = 4;

constexpr GACHA::CurrencyType kOrder[] = {GACHA::CurrencyType::COIN, GACHA::CurrencyType::GEMS,
                                          GACHA::CurrencyType::BRICKS, GACHA::CurrencyType::ENERGY};

void PlaySound(EGameSfx sound) {
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX, sound);
}

// Where a card lies at the end: all of them like a hand of cards, many of them in rows.
struct CardPlace {
  Vec2 position;
  float scale, turn;

  CardPlace(int index, int count) {
    int rows = (count + kInARow - 1) / kInARow, inRow = (count + rows - 1) / rows;
    int row = index / inRow, here = std::min(inRow, count - row * inRow);
    static constexpr float scales[] = {1.35f, 1.2f, 1.06f, 0.84f};
    scale = rows > 1 ? 0.76f : scales[here - 1];
    float aside = float(index % inRow) - float(here - 1) / 2;
    turn = rows > 1 ? 0 : -kLeans * aside;
    float down = rows > 1 ? (float(row) - float(rows - 1) / 2) * kRowHeight : 24 * aside * aside;
    position = kInFront + Vec2{aside * kCardWidth * scale, -down};
  }
};

}  // namespace

void ChestReveal::Show() const {
  if (won == Money() && things.empty()) return then();
  auto flow = ScreenFlow::Instance();
  auto open = flow ? flow->Find(EPopup::CHEST_REVEAL) : nullptr;
  ChestRevealScreen* screen = open ? open->Get<ChestRevealScreen>() : nullptr;
  if (flow && (!screen || screen->IsClosing()))
    screen = flow->ShowPopup<ChestRevealScreen>(EPopup::CHEST_REVEAL);
  if (screen) return screen->Add(*this);
  Of<Purse>().Release(held);
  then();
}

void ChestRevealScreen::OnCreate() {
  touch->onClick += Handler(this, &ChestRevealScreen::Tap);
  claimBtn->onClick += Handler(this, &ChestRevealScreen::ClaimReward);
  header = GenericEconomyHeaderController::Instance();
  if (header) header->BeginCollecting(true);
}

void ChestRevealScreen::OnDestroy() {
  if (header) header->EndCollecting();
  // What flies already arrives without it.
  for (size_t i = isClaimed ? 1 : 0; i < reveals.size(); ++i) Of<Purse>().Release(reveals[i].held);
}

void ChestRevealScreen::Add(const ChestReveal& reveal) {
  reveals.push_back(reveal);
  if (reveals.size() == 1) Play();
}

void ChestRevealScreen::Fill() {
  title->SetTerm(Current().title, Current().titleValues);
  closed->SetArt("chests/" + Current().chest);
  open->SetArt("chests/" + Current().chest + "-open");
  light->SetOpacity(0);
  isClaimed = false;
  claimBtn->Object().Hide();
  fireworks->Hide();
  for (auto& old : std::exchange(shown, {})) old->Object().Destroy();
  auto make = [this]() -> CardReward& {
    shown.push_back(Of<Templates>().Copy<CardReward>(card, *cards));
    shown.back()->Object().Hide();
    return *shown.back();
  };
  Money won = Current().won;
  for (auto currency : kOrder)
    if (won[currency] > 0) make().SetInfo(currency, won[currency]);
  for (auto& thing : Current().things) make().SetInfo(thing);
}

Routine ChestRevealScreen::Play() {
  isTapped = false;
  Fill();
  hint->SetTerm("rewards.tap");
  chest->Play("Drops");
  PlaySound(EGameSfx::CHEST_DROP);
  co_await Seconds(kDrops);
  info->Show();
  co_await Tapped();
  info->Hide();
  chest->Play("Opens");
  PlaySound(EGameSfx::CHEST_OPEN);
  FadeTo(*light, 1, kOpens * 2).After(kOpens);
  co_await Seconds(kOpens);
  hint->SetTerm("rewards.tap-next");
  for (size_t i = 0; i < shown.size(); ++i) {
    Reveal(*shown[i]);
    ShowLeft(shown.size() - i - 1);
    co_await Seconds(kComesOut);
    bool isLast = i + 1 == shown.size();
    if (isLast)
      CallLater(kShowsLastCard, &ChestRevealScreen::Tap);
    else
      CallLater(kHintsAfter, &ChestRevealScreen::ShowTapInfo);
    co_await Tapped();
    CancelCalls(&ChestRevealScreen::ShowTapInfo);
    info->Hide();
    if (!isLast) chest->Play("Gives");
  }
  CancelCalls(&ChestRevealScreen::Tap);
  ShowAll();
}

// A tap that came a little early counts as well, so that nobody has to wait for the motion.
Routine ChestRevealScreen::Tapped() {
  co_await Until([this] { return isTapped; });
  isTapped = false;
}

void ChestRevealScreen::Reveal(CardReward& next) {
  for (size_t i = 0; shown[i] != &next; ++i) {
    float side = i % 2 ? 1 : -1;
    SceneObject& before = shown[i]->Object();
    MoveTo(before, kInFront + Vec2{side * kAside.x, -kAside.y * float(i / 2)}, kMovesAside)
        .With(Ease::OutQuad);
    ScaleTo(before, kSmall, kMovesAside).With(Ease::OutQuad);
    TurnTo(before, -side * kLeans, kMovesAside);
  }
  SceneObject& object = next.Object();
  object.Show();
  object.SetPosition(kInChest);
  object.SetScale(0.2f);
  MoveTo(object, kInFront, kComesOut).With(Ease::OutBack, 1.2f);
  ScaleTo(object, kLarge, kComesOut).With(Ease::OutBack);
  next.TurnOver();
  starEffect->Restart();
  PlaySound(EGameSfx::CARD_REVEAL);
}

// How many cards are still in the chest.
void ChestRevealScreen::ShowLeft(size_t count) {
  left->SetShown(count > 0);
  leftCount->Set(std::to_string(count));
}

void ChestRevealScreen::ShowAll() {
  for (size_t i = 0; i < shown.size(); ++i) {
    CardPlace place(int(i), int(shown.size()));
    SceneObject& object = shown[i]->Object();
    MoveTo(object, place.position, kMovesAside).With(Ease::OutBack);
    ScaleTo(object, place.scale, kMovesAside).With(Ease::OutBack);
    TurnTo(object, place.turn, kMovesAside);
  }
  fireworks->Show();
  claimBtn->Object().Show();
  claimBtn->Object().SetScale(0);
  ScaleTo(claimBtn->Object(), 1, kMovesAside).With(Ease::OutBack);
}

void ChestRevealScreen::ClaimReward() {
  if (std::exchange(isClaimed, true)) return;
  PlaySound(EGameSfx::COLLECT_BUTTON);
  claimBtn->Object().Hide();
  // One more than there are, so that it can't be over before the last has begun.
  inTheAir = 1;
  size_t next = 0;
  Money won = Current().won;
  for (auto currency : kOrder) {
    if (won[currency] <= 0) continue;
    ++inTheAir;
    ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
        {.type = CollectAnimationOf(currency),
         .amount = won[currency],
         .origin = shown[next++]->Object().WorldPosition(),
         .held = Current().held,
         .callback = Handler(this, &ChestRevealScreen::OnLanded),
         .isDiscarded = currency == GACHA::CurrencyType::ENERGY && Current().isEnergyDiscarded});
  }
  for (auto& card : shown) ScaleTo(card->Object(), 0, kMovesAside).With(Ease::InBack);
  CallLater(kMovesAside, &ChestRevealScreen::OnLanded);
}

void ChestRevealScreen::OnLanded() {
  if (--inTheAir == 0) End();
}

void ChestRevealScreen::End() {
  ChestReveal over = std::move(reveals.front());
  reveals.erase(reveals.begin());
  isClaimed = false;
  Of<Purse>().Release(over.held);
  if (reveals.empty())
    Get<PopupLinker>()->PopupClose();
  else
    Play();
  over.then();
}
