/*
 * Finds a player by user id, or null when nobody has it, and lists the seats with a place of zero
 * or more, lowest place first.
 */
#include "match/Board.h"

#include <algorithm>

Player* Board::Find(const std::string& userId) {
  auto found = std::ranges::find(player, userId, [](auto& p) { return p.data._userId; });
  return found == player.end() ? nullptr : &*found;
}

std::vector<int> Board::PlayerResultList() const {
  std::vector<int> finished;
  for (int i = 0; i < position.seatCount; ++i)
    if (position.seats[size_t(i)].place >= 0) finished.push_back(i);
  std::ranges::sort(finished, {}, [&](int i) { return position.seats[size_t(i)].place; });
  return finished;
}
