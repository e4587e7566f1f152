#include "server/Strangers.h"

#include <vector>

const Stranger& AnyStranger(Random& random, const std::function<bool(const Stranger&)>& isListed) {
  std::vector<const Stranger*> others;
  for (auto& stranger : kStrangers)
    if (!isListed(stranger)) others.push_back(&stranger);
  if (others.empty()) return kStrangers[random.Below(int(std::size(kStrangers)))];
  return *others[size_t(random.Below(int(others.size())))];
}
