/*
 * Shows what finishing a business does for the bank, on three cards: the finished business, the
 * next and the one after. SetData fills them and may run again when bank data comes in late.
 * OnEnable starts two routines side by side: one moves the cards on by one place within 2.5 s, the
 * other brings the piggy bank and its star and, after 5.5 s, ends the screen's show with
 * ShowReward.
 */
#include "city/business/BankUpgradeScreenController.h"

#include "app/ItemCollectAnimationManager.h"
#include "app/OfPlayer.h"
#include "app/SoundManager.h"
#include "city/BankPopup.h"
#include "city/CityNames.h"
#include "city/MapAPIController.h"
#include "city/business/IslandUiManager.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"

COMPONENT(BusinessInfoLayout);
COMPONENT(BankUpgradeScreenController);

namespace {
constexpr double kLooksAtIt = 1, kFades = 0.5, kMovesOn = 1.5;
constexpr double kPigComes = 1, kPops = 0.3, kSettles = 0.2, kStarFlies = 2, kIsGlad = 2;
constexpr float kLargest = 1.5f;
}  // namespace

void BusinessInfoLayout::Show(int sequence, int perHour, int capacity) {
  auto map = MapAPIController::Instance();
  auto known = map->GetBusinessData(sequence);
  // With maxBusinessSequence at 8, the card for 9 is still shown and the one for 10 is hidden.
  Object().SetShown(sequence <= map->maxBusinessSequence + 1);
  business->Object().SetShown(known != nullptr);
  comingSoonLayout->SetShown(!known);
  businessNumber->Set(std::to_string(sequence));
  if (known) business->Show(*known, capacity, perHour);
}

void BusinessInfoLayout::SetReached(bool reached) {
  Get<Image>()->SetArt(reached ? "ui/tile-gold" : "ui/tile-cream");
  arrow->SetShown(!reached);
}

// On a slow line the player comes here before it is known what the bank earns now.
void BankUpgradeScreenController::OnCreate() {
  // SetData fills in names and numbers and starts no animation, so late data can come while the
  // cards are moving.
  if (auto map = MapAPIController::Instance())
    map->onUpdateBankData += Handler(this, &BankUpgradeScreenController::SetData);
}

void BankUpgradeScreenController::OnEnable() {
  // Without an opened business nothing starts. PlayAnimationOfUpgrading relies on that, as it uses
  // the business unchecked.
  if (!MapAPIController::Instance()->CurOpenedBusinessData()) return;
  SetData();
  for (auto& card : {curOpenedBusinessInfo, curBusinessInfo, nextBusinessInfo})
    card->SetReached(card == curOpenedBusinessInfo);
  IslandUiManager::Instance()->ShowHUD();
  PlayAnimationOfUpgrading();
  PlayPiggyAnimation();
}

void BankUpgradeScreenController::SetData() {
  auto opened = MapAPIController::Instance()->CurOpenedBusinessData();
  if (!opened) return;
  // The earnings from before the finish are kept by IslandUiManager, while the player's bankData
  // holds the new ones. So the three cards show before, now and next; where either is absent, a
  // default BankData stands in.
  BankData before = IslandUiManager::Instance()->CurOpenedBankData().value_or(BankData());
  BankData now = OfPlayer<PlayersCity>().bankData.value_or(BankData());
  businessName->Set(NameOf(*opened));
  curOpenedBusinessInfo->Show(opened->sequence, before.perHrEarn, before.capacity);
  curBusinessInfo->Show(opened->sequence + 1, now.perHrEarn, now.capacity);
  nextBusinessInfo->Show(opened->sequence + 2, now.nextPerHrEarn, now.nextCapacity);
}

// The card of the finished business makes room for that of the next one.
Routine BankUpgradeScreenController::PlayAnimationOfUpgrading() {
  auto map = MapAPIController::Instance();
  Fader& last = *curOpenedBusinessInfo->Get<Fader>();
  Fader& next = *nextBusinessInfo->Get<Fader>();
  next.SetOpacity(0);
  // After the map's last business there is nothing to move on to: the cards stay put and the third
  // remains invisible.
  if (map->CurOpenedBusinessData()->sequence >= map->maxBusinessSequence) co_return;
  co_await Seconds(kLooksAtIt);
  // The distance between two neighbouring cards. With the first at -300 and the second at 0, the
  // panel moves 300 to the left, and the second ends where the first was.
  float width =
      curBusinessInfo->Object().LocalPosition().x - curOpenedBusinessInfo->Object().LocalPosition().x;
  // Waits 1 s and fades for 0.5 s, so the old card is gone just as the panel's 1.5 s of moving
  // end. The new one is there after the first 0.5 s.
  FadeTo(last, 0, kFades).After(kLooksAtIt);
  FadeTo(next, 1, kFades);
  MoveTo(*upgradePanel, upgradePanel->Position() - Vec2{width, 0}, kMovesOn).With(Ease::InOutSine);
  co_await Seconds(kMovesOn);
  curBusinessInfo->SetReached(true);
}

Routine BankUpgradeScreenController::PlayPiggyAnimation() {
  // Out of sight at once, before the first wait; it pops up to 1.5 after 1 s and settles at 1.
  piggy->SetScale(0);
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::BANK_LEVEL_UP);
  co_await Seconds(kPigComes);
  ScaleTo(*piggy, kLargest, kPops);
  co_await Seconds(kPops);
  ScaleTo(*piggy, 1, kSettles);
  co_await Seconds(kSettles);
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
      {.type = EItemCollectAnimation::Stars, .amount = 1, .origin = piggy->WorldPosition()});
  co_await Seconds(kStarFlies);
  // The HUD that OnEnable showed must stay until the star has had its time to fly.
  IslandUiManager::Instance()->HideHUD();
  co_await Seconds(kIsGlad);
  IslandUiManager::Instance()->ShowReward();
}
