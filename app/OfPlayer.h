#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/core/Run.h"

// What the game knows about the player at this device, a state for each room: `OfPlayer<Invitations>()`. All
// of it is emptied when the player leaves the account or another player comes, so that nothing is left for
// the next person.
template <class State>
State& OfPlayer();

class PlayerStates {
 public:
  void ForgetPlayer() {
    for (auto& empty : emptying) empty();
  }

 private:
  template <class State>
  friend State& OfPlayer();

  template <class State>
  struct Kept {
    Kept() {
      Of<PlayerStates>().emptying.push_back([this] { state.emplace(); });
    }
    std::optional<State> state{std::in_place};
  };
  std::vector<std::function<void()>> emptying;
};

template <class State>
State& OfPlayer() {
  return *Of<PlayerStates::Kept<State>>().state;
}
