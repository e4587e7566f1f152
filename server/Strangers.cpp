/*
 * Makes up company from the fixed list of strangers: numbered names for long lists, a random
 * person who isn't taken yet, and an outfit from the chests of a given bet.
 */
#include "server/Strangers.h"

#include <algorithm>
#include <vector>

#include "server/Configuration.h"
#include "server/Items.h"

LetteredStranger::LetteredStranger(int number) {
  constexpr int kNames = int(std::size(kStrangers));
  // The name changes fastest, the letter after a full round: 50 gives name 2 and letter 2, "Sofia
  // C.". The face is taken from entry 2 + 4 = 6, an even step away, so it still suits a woman.
  int which = number % kAll % kNames, letter = number % kAll / kNames;
  name = std::string(kStrangers[which].name) + ' ' + char('A' + letter) + '.';
  face = kStrangers[(which + 2 * letter) % kNames].face;
}

const Stranger& AnyStranger(Random& random, const std::function<bool(const Stranger&)>& isListed) {
  std::vector<const Stranger*> others;
  for (auto& stranger : kStrangers)
    if (!isListed(stranger)) others.push_back(&stranger);
  if (others.empty()) return kStrangers[random.Below(int(std::size(kStrangers)))];
  return *others[size_t(random.Below(int(others.size())))];
}

EquippedItem AnyOutfit(Random& random, const Configuration& configuration, int64_t bet) {
  auto prizes = Items::InChests(configuration, bet);
  auto any = [&](EquipmentItemType kind) {
    std::vector<int> ids;
    for (auto& prize : prizes)
      if (prize.kind == kind && prize.id) ids.push_back(prize.id);
    // The empty list is tested first, since there is nothing to draw from; otherwise a coin toss
    // decides between 0, for nothing special, and a random prize.
    return ids.empty() || random.Below(2) ? 0 : ids[size_t(random.Below(int(ids.size())))];
  };
  EquippedItem outfit;
  outfit.diceId = any(EquipmentItemType::DICE);
  outfit.tokensId = any(EquipmentItemType::TOKEN);
  outfit.frameId = any(EquipmentItemType::FRAME);
  if (auto found = configuration.Items().Find(EquipmentItemType::DICE, outfit.diceId)) {
    // A copy, because the random level is this stranger's alone.
    EquipmentItemData dice = *found;
    dice.level = random.Below(int(dice.upgrades.size()));
    outfit.diceItemConfig = Items::PowersOf(dice);
  }
  return outfit;
}
