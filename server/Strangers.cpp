#include "server/Strangers.h"

#include <algorithm>
#include <vector>

LetteredStranger::LetteredStranger(int number) {
  constexpr int kNames = int(std::size(kStrangers));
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

EquippedItem AnyOutfit(Random& random) {
  auto any = [&](int items) { return std::max(0, random.Below(2 * items) - items); };
  EquippedItem outfit;
  outfit.diceId = any(outfit.kDice);
  outfit.tokensId = any(outfit.kTokenSets);
  outfit.frameId = any(outfit.kFrames);
  return outfit;
}
