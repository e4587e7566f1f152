#include "chests/CardReward.h"

#include "chests/ChestReveal.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"

COMPONENT(CardReward);

void CardReward::SetInfo(GACHA::CurrencyType currency, int64_t amount) {
  struct Look {
    const char *art, *face, *name;
  };
  static constexpr Look looks[] = {{"icons/coin", "ui/tile-gold", "66"},
                                   {"icons/brick", "ui/tile-sky", "67"},
                                   {"icons/gem", "ui/tile-violet", "72"},
                                   {"icons/energy", "ui/tile-green", "73"}};
  const Look& look = looks[size_t(currency)];
  icon->SetArt(look.art);
  face->SetArt(look.face);
  rewardValue->Set(Fill("{0:N0}", amount));
  type->SetTerm(look.name);
}

void CardReward::SetInfo(const RevealedThing& thing) {
  icon->SetArt(thing.art);
  face->SetArt(thing.face);
  rewardValue->Set(thing.count > 1 ? "x" + std::to_string(thing.count) : "");
  type->Set(thing.name);
}
