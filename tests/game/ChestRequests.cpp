/*
 * Wins a chest on the server, hatches it and asks for it to be opened several times, while a
 * middleman keeps the first answer from the phone. ReadyChest leads the chest through its states,
 * Ask sends a request and gives it a second, and Collect taps through the reveal. Comparing the
 * server's money after the lost answer and after the repeats shows that the contents were booked
 * once.
 */
#include "chests/ChestRequests.h"

#include <gtest/gtest.h>

#include "app/OfPlayer.h"
#include "base/Milliseconds.h"
#include "chests/ChestSlots.h"
#include "server/Chests.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"

namespace {

using GACHA::ChestState;

struct ChestRequestsTest : testing::Test {
  FarServer far;
  std::string player;

  // A chest that waits to be opened.
  std::string ReadyChest(Driver& game) {
    player = NewPlayer(game);
    LobbiesModelData lobby;
    lobby.betCoins = 500;
    auto winner = *far.server.players.Find(player);
    Chests(far.server, winner).Win(lobby, 0);
    Ask(game, [](auto& requests) { requests.FetchSlotData(); });
    std::string id = game.In([] { return OfPlayer<ChestSlots>().GetChestInSlot(0)->_id; });
    Ask(game, [&](auto& requests) { requests.UnlockChest(id); });
    EXPECT_EQ(StateOf(game), ChestState::HATCHING);
    // Moving the shared clock by a day replaces the waiting. The phone then fetches the slots
    // again.
    far.loop.SetUtc(far.loop.UtcMilliseconds() + Milliseconds::kDay);
    Ask(game, [](auto& requests) { requests.FetchSlotData(); });
    EXPECT_EQ(StateOf(game), ChestState::READY);
    return id;
  }
  template <class F>
  void Ask(Driver& game, F&& call) {
    game.In([&] { call(*ChestRequests::Instance()); });
    game.Play(1);
  }
  ChestState StateOf(Driver& game) {
    return game.In([] {
      auto& slots = OfPlayer<ChestSlots>();
      auto chest = slots.GetChestInSlot(0);
      // An empty slot counts as TO_BE_REMOVED, so a chest that is gone needs no case of its own.
      return chest ? slots.StateOf(*chest) : ChestState::TO_BE_REMOVED;
    });
  }
  void Collect(Driver& game) {
    while (!game.Shows("claimBtn")) {
      game.Tap("ChestReveal(Clone)/panel/touch");
      game.Play(0.5);
    }
    game.Tap("claimBtn");
    EXPECT_TRUE(game.Until([&] { return !game.Shows("ChestReveal"); }));
    game.Play(3);
  }
};

TEST_F(ChestRequestsTest, AChestIsPaidOnceAndRevealedAlthoughItsFirstAnswerIsLost) {
  Driver game(far.phone);
  std::string id = ReadyChest(game);
  Money before = MoneyAt(far.server, player);
  far.middleman.harm = Middleman::Harm::Late;
  far.middleman.only = NetworkConstant::OpenChest;
  Ask(game, [&](auto& requests) { requests.OpenChest(id); });
  game.Play(15);
  EXPECT_FALSE(game.Shows("ChestReveal"));
  // The server has already booked the contents although the phone shows nothing. This sum must not
  // change again.
  Money after = MoneyAt(far.server, player);
  EXPECT_GT(after.coins, before.coins);
  far.middleman.harm = Middleman::Harm::None;
  Ask(game, [&](auto& requests) {
    requests.OpenChest(id);
    requests.OpenChest(id);
  });
  Collect(game);
  EXPECT_EQ(MoneyAt(far.server, player), after);
  EXPECT_EQ(MoneyShown(game), after);
  EXPECT_EQ(StateOf(game), ChestState::TO_BE_REMOVED);
}

}  // namespace
