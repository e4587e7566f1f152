/*
 * Lets winnings fly to the strip's counters and releases the held money as they land. A Money is
 * split into one CollectFlight for each currency. A flight with nowhere to go lands at once;
 * otherwise Animate launches its items, waits for their arrival and calls Land for each. Land
 * releases that item's part in the purse, so the parts must add up to the amount. The flight's
 * callback comes after its last landing.
 */
#include "app/ItemCollectAnimationManager.h"

#include <algorithm>
#include <cmath>

#include "app/GenericEconomyHeaderController.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "engine/core/Stage.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "net/Purse.h"

COMPONENT(ItemCollectAnimationManager);

namespace {

// Launch delays the flights by this, and Animate counts it into its wait for the first landing:
// both must use the same value.
constexpr double kPopsUp = 0.35;
constexpr double kSettles = 0.6;  // the counter has counted up to there by then
constexpr double kHeardApart = 0.2;
constexpr float kItemSize = 96, kScatter = 90, kGoldenAngle = 2.4f;

struct Kind {
  const char* art;
  std::optional<GACHA::CurrencyType> currency;
  std::optional<EGameSfx> sound;
};
const Kind& KindOf(EItemCollectAnimation type) {
  using enum GACHA::CurrencyType;
  // The position is the type's number, so the entries must keep the order of
  // EItemCollectAnimation. Without a currency nothing is released on landing; without a sound the
  // flight is silent.
  static const Kind kinds[] = {{"icons/coin", COIN, EGameSfx::COIN_COLLECTED},
                               {"icons/gem", GEMS, EGameSfx::GEMS_COLLECTED},
                               {"icons/brick", BRICKS, EGameSfx::BRICKS_COLLECTED},
                               {"icons/star", {}, EGameSfx::STARS_COLLECTED},
                               {"icons/energy", ENERGY, EGameSfx::ENERGY_COLLECTED},
                               {"icons/star", {}, EGameSfx::STARS_COLLECTED},
                               {"icons/shield", {}, {}}};
  return kinds[size_t(type)];
}

Ref<GenericEconomyHeaderController> Header() {
  auto header = GenericEconomyHeaderController::Instance();
  // A hidden strip counts as none, so flights without a destination of their own land at once.
  return header && header->IsTopHUDVisible() ? header : nullptr;
}

// By a popup, or a screen that lies over its own.
bool IsStripCovered() {
  auto flow = ScreenFlow::Instance();
  auto screen = flow ? flow->CurrScreen() : nullptr;
  auto info = screen ? screen->Get<ScreenInfo>() : nullptr;
  return flow && (flow->IsPopActive() || (info && info->kind == EScreenType::OVERLAP));
}

}  // namespace

void ItemCollectAnimationManager::ItemCollectionAnimation(const std::string& held, const Money& won,
                                                          Vec2 origin, HandlerOf<> callback,
                                                          bool isEnergyDiscarded) {
  // It is over when the last currency has landed.
  struct Open {
    // Starts at 1 for the method itself. A flight that lands at once ends within the loop, and
    // would otherwise bring the count to 0 before the next currency has begun. The End after the
    // loop takes this 1 away; if nothing was won, it makes the callback right there.
    int flights = 1;
    HandlerOf<> callback;
    void End() {
      if (--flights == 0) callback();
    }
  };
  auto open = std::make_shared<Open>(Open{1, std::move(callback)});
  for (auto [type, amount] : {std::pair(EItemCollectAnimation::Coins, won.coins),
                              {EItemCollectAnimation::Gems, won.gems},
                              {EItemCollectAnimation::Bricks, won.bricks},
                              {EItemCollectAnimation::Energy, won.energies}}) {
    if (amount == 0) continue;
    ++open->flights;
    ItemCollectionAnimation({.type = type,
                             .amount = amount,
                             .origin = origin,
                             .held = held,
                             .callback = {this, [open] { open->End(); }},
                             .isDiscarded = isEnergyDiscarded && type == EItemCollectAnimation::Energy});
  }
  open->End();
}

void ItemCollectAnimationManager::ItemCollectionAnimation(CollectFlight flight) {
  if (!flight.destination)
    if (auto header = Header()) flight.destination = header->PlaceOf(flight.type);
  ++flights;
  if (flight.amount <= 0 || !flight.destination) {
    // With nothing to fly, or no counter in sight, the whole amount is released here and the
    // callback still comes, so neither held money nor the caller is left waiting.
    Land(flight, flight.amount);
    --flights;
    return flight.callback();
  }
  if (auto& sound = KindOf(flight.type).sound) PlayInTurn(*sound);
  Animate(std::move(flight));
}

// All that a chest brings starts at once, and would be one loud clash.
Routine ItemCollectAnimationManager::PlayInTurn(EGameSfx sound) {
  // Each sound takes the next free turn: three asked for at second 5 are heard at 5, 5.2 and 5.4.
  // After a pause nextSound lies in the past, and the sound comes at once.
  double now = Of<Stage>().Time(), turn = std::max(now, nextSound);
  nextSound = turn + kHeardApart;
  co_await Seconds(turn - now);
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, sound);
}

Routine ItemCollectAnimationManager::Animate(CollectFlight flight) {
  // Kept for the whole routine, so that the begin and the end reach the same strip even if another
  // is shown meanwhile.
  auto header = Header();
  if (header) header->BeginCollecting(IsStripCovered());
  // The amount is above 0 here, so with a positive maxItems there is at least one item to divide
  // by. Three coins fly as three items at most.
  int items = int(std::min<int64_t>(flight.amount, maxItems));
  for (int item = 0; item < items; ++item) Launch(flight, item);
  // The first item has sprung up and arrived by then. The others follow betweenTime apart, just as
  // Launch staggers their starts.
  co_await Seconds(kPopsUp + double(animDuration));
  for (int item = 0; item < items; ++item) {
    // The last one brings what the division leaves.
    int64_t part = flight.amount / items + (item == items - 1 ? flight.amount % items : 0);
    // With 23 coins and 5 items, four land with 4 each and the last with 7.
    Land(flight, part);
    co_await Seconds(double(betweenTime));
  }
  // The caller goes on now, but the strip keeps its collecting look for kSettles more, while the
  // counter still counts.
  flight.callback();
  co_await Seconds(kSettles);
  if (header) header->EndCollecting();
  --flights;
}

// It springs up around where the reward was shown, and from there flies to its counter.
SceneObject& ItemCollectAnimationManager::Launch(const CollectFlight& flight, int item) {
  SceneObject& object = *SceneObject::Make(Object(), "item");
  Image& picture = object.Add<Image>();
  picture.SetArt(KindOf(flight.type).art);
  picture.keep = true;
  object.SetSize({kItemSize, kItemSize});
  object.SetWorldPosition(flight.origin);
  object.SetScale(0);
  // Must reckon the number of items as Animate does, or the label would be on the wrong item or on
  // none.
  bool isLast = item == int(std::min<int64_t>(flight.amount, maxItems)) - 1;
  if (isLast && flight.count > 0) {
    auto& count = SceneObject::Make(object, "count")->Add<::Text>();
    count.SetStyle("header");
    count.Set("+" + std::to_string(flight.count));
    count.Object().SetPosition({kItemSize, 0});
  }
  // The distance grows with the root of the index and each item turns by the golden angle, which
  // spreads any number of them evenly. Item 0 stays at the origin; item 4 has far = 180 and stands
  // 108 away.
  float far = kScatter * std::sqrt(float(item)), angle = kGoldenAngle * float(item);
  Vec2 around = flight.origin + Vec2{std::cos(angle), std::sin(angle)} * (far * 0.6f);
  double start = kPopsUp + double(betweenTime) * item;
  ScaleTo(object, 1, kPopsUp * 0.7).With(Ease::OutBack);
  MoveWorldTo(object, around, kPopsUp * 0.8).With(Ease::OutQuad);
  MoveWorldTo(object, *flight.destination, double(animDuration)).With(Ease::InQuad).After(start);
  ScaleTo(object, 0.6f, double(animDuration)).With(Ease::InCubic).After(start);
  // Gone on arrival, about when Animate lands its part and the counter jumps.
  object.Destroy(start + double(animDuration));
  return object;
}

void ItemCollectAnimationManager::Land(const CollectFlight& flight, int64_t part) {
  auto& currency = KindOf(flight.type).currency;
  // Kinds without a currency, such as stars, and flights with no name in `held` have nothing to
  // release.
  if (currency && !flight.held.empty()) Of<Purse>().Release(flight.held, Money::Of(*currency, part));
  if (auto header = Header()) header->Landed(flight.type, flight.isDiscarded);
}
