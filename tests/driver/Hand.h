#pragma once

#include <algorithm>
#include <vector>

#include "app/ItemCollectAnimationManager.h"
#include "tests/driver/Driver.h"

// Newcomers do what the first match's hand points at.

// It lies on what is to be tapped.
inline Ref<SceneObject> UnderHand(Driver& game, const std::vector<Ref<SceneObject>>& choice) {
  SceneObject* hand = game.Find("hand");
  if (!hand || choice.empty()) return nullptr;
  return *std::ranges::min_element(choice, {}, [&](auto& one) {
    Vec2 away = MiddleOf(*one) - hand->WorldPosition();
    return away.x * away.x + away.y * away.y;
  });
}

// From the question whether they know Ludo to the bricks at its end; `look` sees it before each tap.
inline void PlayFirstMatch(Driver& game, const std::function<void(const char* next)>& look = {}) {
  game.Tap("ShowLudoRulesBtn");
  for (const char* next :
       {"btnNext", "diceBtn", "diceBtn", "own-3", "own-3", "diceBtn", "own-3", "btnNext", "own-3"}) {
    game.Until([&] { return game.Shows("hand") || game.Shows("btnNext"); });
    game.Play(1.5);
    if (look) look(next);
    game.Tap(next);
    game.Play(0.5);
  }
  game.Until([&] { return game.Shows("collectRewardBtn"); });
  game.Play(1.5);
}
