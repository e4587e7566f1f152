/*
 * Carries the reward for a new level from a match result to the player. Take writes it into
 * TheLastMatch and has the purse hold it; while isLevelUp is set, the popup order counts the
 * screen as due. OnCreate shows the stored values, collecting starts an animation with closing the
 * popup as its callback, and OnDestroy clears the flag and releases the held amount.
 */
#include "match/LevelUpScreen.h"

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/GenericEconomyHeaderController.h"
#include "app/NumberText.h"
#include "app/SoundManager.h"
#include "engine/template/Templates.h"
#include "match/PlayerJoinedData.h"
#include "menu/LastMatch.h"
#include "menu/PopupOrderManager.h"
#include "net/Purse.h"

COMPONENT(LevelUpScreen);

namespace {

constexpr const char* kHeld = "level up";

// The purse holds the reward until then, so nobody can switch it off.
const InPopupOrder inOrder{{.kind = POPUPORDER::LevelUp,
                            .popup = EPopup::LEVEL_UP,
                            .isDue = [](const PopupData&) { return TheLastMatch().isLevelUp; },
                            .evenIfOff = true,
                            .room = PopupKind::Room::AsPresent}};

}  // namespace

void LevelUpScreen::Take(int level, const levelUpReward& reward, bool isInBalance) {
  auto& last = TheLastMatch();
  // A result told twice stops here, before its value could be added a second time.
  if (last.levelNumber == level) return;
  // Whoever went straight into the next match gets both at once.
  bool isWaiting = last.isLevelUp && last.levelupRewardType == reward.type;
  // Set only after isWaiting was worked out, which depends on the old flag.
  last.isLevelUp = true;
  last.levelNumber = level;
  last.levelupRewardType = reward.type;
  // With 100 still waiting and 50 new of the same type, 150 is shown and collected.
  last.levelupRewardvalue = reward.value + (isWaiting ? last.levelupRewardvalue : 0);
  last.levelupRewardDisacrd = reward.discard;
  auto currency = CurrencyFromNumber(reward.type);
  // A discarded reward, or a type that is no currency, is remembered for the screen but never
  // reaches the purse.
  if (!currency || reward.discard) return;
  Of<Purse>().Hold(kHeld, Money::Of(*currency, last.levelupRewardvalue));
  // Only the new part is booked, 50 in the example, while the hold above covers the whole 150.
  if (!isInBalance) Of<Purse>().Book(Money::Of(*currency, reward.value));
}

void LevelUpScreen::OnCreate() {
  btnCollect->onClick += Handler(this, &LevelUpScreen::onClollect);
  auto& last = TheLastMatch();
  auto currency = CurrencyFromNumber(last.levelupRewardType);
  txtlevel->Set(std::to_string(last.levelNumber));
  reached->SetTerm("rewards.level-reached", {last.levelNumber});
  RewardText->Set(NumberText(last.levelupRewardvalue));
  RewardIcon->Object().Parent()->SetShown(currency && last.levelupRewardvalue > 0);
  if (currency) RewardIcon->SetArt(ArtOf(*currency));
  bool hasHeader = bool(GenericEconomyHeaderController::Instance());
  auto show = [&](BalanceCounter& counter, GACHA::CurrencyType of) {
    // At most one counter appears, that of the reward's currency, and none when a header is there
    // or the type is no currency.
    counter.Object().SetShown(!hasHeader && currency == of);
  };
  show(*coins, GACHA::CurrencyType::COIN);
  show(*gems, GACHA::CurrencyType::GEMS);
  show(*energies, GACHA::CurrencyType::ENERGY);
  PlaySound(EGameSfx::LEVEL_UP_SCREEN);
}

void LevelUpScreen::onClollect() {
  // A second tap would start the animation again.
  btnCollect->SetUsable(false);
  PlaySound(EGameSfx::COLLECT_BUTTON);
  auto& last = TheLastMatch();
  auto currency = CurrencyFromNumber(last.levelupRewardType);
  // Without a currency or an amount there is nothing to animate, so the popup closes at once.
  if (!currency || last.levelupRewardvalue <= 0) return Get<PopupLinker>()->PopupClose();
  if (!last.levelupRewardDisacrd)
    FirebaseAnalyticEvents::GameEconomyTrackingEvent(
        EarnedEventOf(*currency), GameEconomyKeyEvents::level_up_bonus, last.levelupRewardvalue);
  // Stays empty when no own counter is active; the animation then gets no destination from here.
  std::optional<Vec2> counter;
  for (auto& own : {coins, gems, energies})
    if (own->IsActive()) counter = own->IconPlace();
  ItemCollectAnimationManager::Instance()->ItemCollectionAnimation(
      {.type = CollectAnimationOf(*currency),
       .amount = last.levelupRewardvalue,
       .origin = MiddleOf(RewardIcon->Object()),
       .held = kHeld,
       .callback = Handler(Get<PopupLinker>(), &PopupLinker::PopupClose),
       .destination = counter,
       .isDiscarded = last.levelupRewardDisacrd});
}

// However it closes, the player has the reward.
void LevelUpScreen::OnDestroy() {
  // Once this is cleared the popup is no longer due, and the next Take starts a new sum instead of
  // adding to this one.
  TheLastMatch().isLevelUp = false;
  Of<Purse>().Release(kHeld);
  if (auto login = LoginManager::Instance()) login->InvokeUserProfile();
}
