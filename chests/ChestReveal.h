#pragma once

#include <string>
#include <vector>

#include "app/ChestRewards.h"
#include "app/EGameSfx.h"
#include "base/Text.h"
#include "engine/core/Operation.h"
#include "net/Purse.h"

// Every chest of the game, and everything else that is won at once: it drops, the player taps it open, one
// card after another comes out of it, and at the end all of it flies to its counters.
//
//   Of<Purse>().BookAndHold("kill chest", {.coins = 250, .gems = 2});  // when the server has answered
//   ChestReveal{.won = {.coins = 250, .gems = 2}, .held = "kill chest"}.Show();
//
// One in which there is more than money comes from OpenedChest.h.
//
// An empty one is over at once. One that comes while another is open has its turn after it. However it ends,
// the purse holds nothing back.
struct ChestReveal {
  Money won;                              // all of it, also the coins for spare cards
  std::string held;                       // the purse holds it under this name until it lands
  std::string chest = "gift";             // its look: see ChestLook.h
  std::string title = "rewards.you-won";  // a text id
  std::vector<TextValue> titleValues{};
  OpenChestResponse opened{};      // the items' cards, and what can follow them
  bool isEnergyDiscarded = false;  // the server has dropped it: the counter says that it is full
  HandlerOf<> then{};              // all has landed, and the chest closes
  EGameSfx opens = EGameSfx::CHEST_OPEN;

  void Show() const;
};
