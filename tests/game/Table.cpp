/*
 * Plays matches through a Driver and checks both what the table shows and what the position holds.
 * Most tests start a match from a short description, wait with Until for a state of the
 * controller's machine, and read or change game objects inside In. Set puts tokens on chosen cells
 * and Roll hands in a dice value, so the outcome doesn't hang on chance; both wait for
 * DiceInputState, and Set has to come before the first Roll. Play lets game time pass until the
 * moment in an animation that a test wants to look at.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/GameConfig.h"
#include "app/ScreenFlow.h"
#include "engine/ui/InputField.h"
#include "match/GiftPrice.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "match/board/MatchRewards.h"
#include "match/board/SeatChat.h"
#include "match/board/TokenStack.h"
#include "match/online/MatchReports.h"
#include "match/online/OnlineEventReceiver.h"
#include "match/setup/MatchOrder.h"
#include "match/states/MoveStates.h"
#include "match/states/RollStates.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"
#include "tests/driver/QuickTaps.h"

namespace {

using enum EColor;

// False as long as there is no controller, so it can be polled while the match is still being
// built.
bool Waits(LudoStateType state) {
  return LudoController::Instance() && LudoController::Instance()->Machine().Is(state);
}

// Where the seats' tokens stand, before the first seat rolls.
void Set(Driver& game, const std::vector<std::array<int8_t, 4>>& tokens) {
  // A failed ASSERT returns from this helper only; the test that called it goes on.
  ASSERT_TRUE(game.Until([] { return Waits(LudoStateType::DiceInputState); }));
  game.In([&] {
    // Seats beyond the end of the list keep the tokens the match gave them. The position is
    // written directly here, so ShowPosition has to follow, or the holders on the board would
    // still stand where they were.
    for (size_t i = 0; i < tokens.size(); ++i) TheBoard().position.seats[i].tokens = tokens[i];
    BoardController::Instance()->tokens->ShowPosition();
  });
}

// The value goes to the controller as a ServerRoll together with the click, so the die shows it
// whatever chance would have given. Nothing is awaited after the event is fired: the caller waits
// for the state or effect it needs.
void Roll(Driver& game, int value) {
  ASSERT_TRUE(game.Until([] { return Waits(LudoStateType::DiceInputState); }));
  game.In([&] { LudoController::Instance()->Fire(LudoEvent::OnClickDice, ServerRoll{value}); });
}

TEST(Table, TokensOnOneCellCanAllBeSeen) {
  // Longer and longer beginnings of this list are laid on one cell: two tokens of one colour at
  // count 2, a second colour from 3 on, all four colours from 6 on.
  std::vector<EColor> colors = {RED, RED, GREEN, RED, YELLOW, BLUE, GREEN, BLUE};
  for (size_t count = 2; count <= colors.size(); ++count)
    for (EColor inTurn : {RED, GREEN, YELLOW, BLUE}) {
      auto slots = TokenStack::OnCell({colors.begin(), colors.begin() + long(count)}, inTurn);
      // Compares each slot with those before it, so a pair is measured once: 28 pairs for eight
      // tokens.
      for (size_t i = 0; i < count; ++i)
        for (size_t k = 0; k < i; ++k)
          EXPECT_GT((slots[i].place - slots[k].place).Length(), 2)
              << count << " tokens: " << k << " and " << i;
    }
  // The colour in turn stands first, wherever it is in the list.
  EXPECT_GT(TokenStack::OnCell({RED, GREEN}, GREEN)[1].place.x, 0);
  // Slots come back in the order of the list, so index 0 is RED here, while index 1 was GREEN
  // above. The colour in turn has the positive x both times.
  EXPECT_GT(TokenStack::OnCell({RED, GREEN}, RED)[0].place.x, 0);
}

TEST(Table, AKillShowsAndIsOverWhenTheServerSaysHowTheMatchStands) {
  Driver game({.match = "pass,4"});
  // Both seats meet on one cell: 10 + 4 = 14 for seat 0 is cell 1 for seat 1, which counts from
  // its own start 13 cells further on.
  Set(game, {{10, -1, -1, -1}, {1, -1, -1, -1}});
  Roll(game, 4);
  // In the middle of the blow, before the reward flies.
  ASSERT_TRUE(game.Until([&] { return game.Shows("KillVfx(Clone)"); }));
  game.Play(0.5);
  game.In([] {
    // Both calls cut into the kill while it is still playing. No time is played before the next
    // check, so the effect has to be gone as soon as SetUp returns.
    MatchRewards::Instance()->ShowRewardAnimation({0, 0}, ERewardType::None, 1, 1);
    BoardController::Instance()->SetUp(BLUE);
  });
  EXPECT_FALSE(game.Shows("KillVfx(Clone)"));
  game.Play(1.3);
  EXPECT_FALSE(game.Shows("reward"));
  game.Play(1.7);
  // Three more seconds have passed by now, so anything left of the interrupted animations would
  // have moved the token again. Index, place and scale are checked apart, because each could be
  // left behind on its own.
  game.In([] {
    auto table = BoardController::Instance();
    TokenHolder& killed = table->tokens->Holder({1, 0});
    EXPECT_EQ(killed.index, Track::kBase);
    EXPECT_EQ(killed.Object().LocalPosition(), table->tokens->PlaceOf({1, 0}, Track::kBase));
    EXPECT_EQ(killed.Object().Scale().x, TokenStack::kInBase);
  });
}

TEST(Table, ATokenThatCanBeChosenStaysInFrontWhenSomebodyLeaves) {
  Driver game({.match = "pass,4"});
  // Seat 0's 13 and seat 1's 0 are the same cell, so the token in turn shares it with three
  // others. The second token at 2 can move as well, which makes the machine stop for a choice.
  Set(game, {{13, 2, -1, -1}, {0, 0, 0, -1}, {-1, -1, -1, -1}, {-1, -1, -1, -1}});
  Roll(game, 3);
  ASSERT_TRUE(game.Until([] { return Waits(LudoStateType::TokenInputState); }));
  game.In([] {
    // Seat 3 has no token on the track, so its leaving must change nothing in the stack that is
    // measured below.
    TheBoard().position.seats[3].status = EPlayerState::LEFT;
    BoardController::Instance()->RemovePlayer(3);
  });
  game.Play(0.5);
  game.In([] {
    auto& tokens = *BoardController::Instance()->tokens;
    EXPECT_EQ(tokens.Holder({0, 0}).Object().Scale().x, TokenStack::kStacked);
    EXPECT_LT(tokens.Holder({1, 0}).Object().Scale().x, TokenStack::kStacked);
  });
}

TEST(Table, ATokenAtHomeStandsAsItIs) {
  Driver game({.match = "pass,2"});
  // 53 + 3 = 56 brings the token exactly home.
  Set(game, {{53, -1, -1, -1}});
  Roll(game, 3);
  ASSERT_TRUE(game.Until([&] { return game.Shows("HomeVfx(Clone)"); }));
  // The body is stretched while the token leaps, so the leap has to be over before its scale is
  // read.
  game.Play(2);
  game.In([] {
    SceneObject& token = BoardController::Instance()->tokens->Holder({0, 0}).Object();
    EXPECT_EQ(token.Find("body")->Scale(), (Vec2{1, 1})) << "not stretched by its leap";
    EXPECT_LT(token.LocalPosition().y, 0) << "in the triangle of its column";
  });
}

TEST(Table, ThePickerOffersWhatCanMoveTheToken) {
  Driver game({.match = "pass,2,quick"});
  Set(game, {{10, 54, -1, -1}});
  game.In([] { TheBoard().position.seats[0].kills = 1; });
  // A six brings another roll, so 6 and 3 are both held when the choice comes. The token at 54 is
  // two steps from home and can use neither; the one at 10 can use either, so a tap on it has to
  // ask which.
  Roll(game, 6);
  Roll(game, 3);
  ASSERT_TRUE(game.Until([] { return Waits(LudoStateType::TokenInputState); }));
  auto picker = [] { return BoardController::Instance()->picker; };
  game.Tap("token-blue-0");
  ASSERT_TRUE(game.In([&] { return picker()->IsOpen(); }));
  // Beside it: nothing is chosen, and the choice begins anew.
  game.In([&] { picker()->Object().Find("background")->Get<Button>()->Click(); });
  ASSERT_TRUE(game.Until([&] { return !picker()->IsOpen() && Waits(LudoStateType::TokenInputState); }));
  game.Tap("token-blue-0");
  game.Play(0.4);
  game.Tap("value-3");
  // 10 + 3 = 13: the value tapped is played, not the 6 that was rolled first.
  ASSERT_TRUE(game.Until([] { return TheBoard().position.seats[0].tokens[0] == 13; }));
}

TEST(Table, ValuesWaitBesideTheDieUntilTheyArePlayedOrLost) {
  Driver game({.match = "pass,2"});
  Set(game, {{10, 20, -1, -1}});
  // Reads the strip beside seat 0's die as text, taking the last character of each child's name in
  // order, so a 6 followed by a 3 gives "63". A hidden strip gives an empty text. The 0.9 seconds
  // beforehand let the roll or move finish.
  auto waiting = [&] {
    game.Play(0.9);
    return game.In([] {
      std::string values;
      SceneObject& strip = *BoardController::Instance()->HolderOf(0).dice->accumulation;
      if (strip.IsShown())
        for (auto& value : strip.Children()) values += value->Name().back();
      return values;
    });
  };
  Roll(game, 6);
  EXPECT_EQ(waiting(), "6");
  Roll(game, 3);
  EXPECT_EQ(waiting(), "63");
  game.In([] {
    LudoController::Instance()->ChooseToken(0);
    // Calls what the picker calls when a value is chosen, so the six is played without a tap and
    // the 3 stays.
    BoardController::Instance()->picker->onChoose(6);
  });
  EXPECT_EQ(waiting(), "3");
  // With a single value left there is nothing to pick, so choosing the token plays it at once and
  // the turn passes.
  game.In([] { LudoController::Instance()->ChooseToken(0); });
  EXPECT_EQ(waiting(), "");
  Roll(game, 1);  // the other seat can't move
  // All three belong to seat 0, as seat 1 has just passed. The first two sixes are held, and the
  // third takes them away along with the turn.
  for (int i = 0; i < 3; ++i) Roll(game, 6);
  EXPECT_TRUE(game.Until([] { return TheBoard().CurrTurn() == 1; })) << "a third six loses the turn";
  EXPECT_EQ(waiting(), "");
}

TEST(Table, ASixAndWhatIsLostShowAtTheDieUntilTheNextRoll) {
  constexpr int kEmber = 1;
  Driver game({.match = "pass,2"});
  Set(game, {});
  auto dice = []() -> DiceHolder& { return *BoardController::Instance()->HolderOf(0).dice; };
  // Choosing the look alone must not throw sparks; they belong to a six rolled with it.
  game.In([&] { dice().SetDiceImages(kEmber); });
  EXPECT_FALSE(game.Shows("EffectSparks(Clone)"));
  Roll(game, 6);
  EXPECT_TRUE(game.Until([&] { return game.Shows("EffectSparks(Clone)"); }));
  // A third six is taken back for another value.
  game.In([&] {
    // Goes to the dice holder directly and past the controller, so the position stays as it is and
    // only the pictures at the die change.
    dice().ShowVoid();
    BoardController::Instance()->Run(dice().Roll(1));
  });
  game.Play(1);
  EXPECT_FALSE(game.Shows("EffectSparks(Clone)"));
  // The default tint means that nothing marks the value as lost any more once the next roll has
  // been shown.
  game.In([&] { EXPECT_EQ(dice().accumulation->Child(0)->Get<Image>()->Tint(), Color()); });
}

TEST(Table, TheServersBoardCountsWhenTheTurnPasses) {
  Driver game({.match = "pass,2"});
  Set(game, {{10, 20, -1, -1}});
  Roll(game, 3);
  ASSERT_TRUE(game.Until([] { return Waits(LudoStateType::TokenInputState); }));
  // The message has 13 where the table still has 10, as if the roll of 3 had been played there but
  // not here. The two disagree, and the table has to follow the message.
  OnTurnSkip turn;
  turn.u2 = 1;
  turn.ps.p0 = {13, 20, -1, -1};
  turn.ps.p1 = {-1, 99, -1, -1};  // nonsense stays on the path
  game.In([&] {
    TheBoard().position.held = {};
    // The change of turn is made by hand: the waiting state is left, then a new SwitchTurnState is
    // entered with the message. As the machine didn't make that state, its stateMachine must be
    // set before Enter.
    LudoController::Instance()->Machine().CurrentState()->Exit();
    SwitchTurnState state;
    state.stateMachine = &LudoController::Instance()->Machine();
    state.Enter(turn);
  });
  game.Play(0.5);
  EXPECT_TRUE(game.Shows("GameSyncScreen"));
  game.In([] {
    EXPECT_EQ(BoardController::Instance()->tokens->Holder({0, 0}).index, 13);
    // 99 is past the end of the path and is cut to kLapEnd instead of being stored as it came.
    EXPECT_EQ(TheBoard().position.seats[1].tokens[1], Track::kLapEnd);
  });
  game.Play(2);
  EXPECT_FALSE(game.Shows("GameSyncScreen"));
}

TEST(Table, WhatOthersSayAndGiveIsCheckedBeforeItIsShown) {
  Driver game({.match = "pass,3"});
  ASSERT_TRUE(game.Until([] { return Waits(LudoStateType::DiceInputState); }));
  auto says = [&](EChatMsgType type, int index, int to = 0, bool all = false) {
    game.In([&] {
      // The players get ids built from their numbers, so that the sender and receiver named in the
      // message can be found among them.
      for (auto& player : TheBoard().player) player.data._userId = "player" + std::to_string(player.id);
      InGameChatResponse chat;
      chat.sender = "player1";
      chat.type = type;
      chat.index = index;
      chat.receiverId = "player" + std::to_string(to);
      chat.sendAll = all;
      OnlineEventReceiver::Instance()->InGameChatOnResponse(chat);
    });
    game.Play(0.1);
  };
  auto gifts = [&] { return game.In([] { return Of<Stage>().All<GiftAnimObj>().size(); }); };
  // One index below the range and two above it: a check of the upper end alone would let -1
  // through.
  for (int bad : {-1, 99, 1 << 30}) {
    says(EChatMsgType::QUICK, bad);
    says(EChatMsgType::EMOJI, bad);
    says(EChatMsgType::GIFT, bad);
    EXPECT_FALSE(game.Shows("bubble") || game.Shows("Emoji(Clone)")) << bad;
    EXPECT_EQ(gifts(), 0u) << bad;
  }
  says(EChatMsgType::EMOJI, 3);
  EXPECT_TRUE(game.Shows("Emoji(Clone)"));
  // Seat 1 gives, so seats 0 and 2 get one each; with sendAll set, the receiver doesn't narrow it
  // down.
  says(EChatMsgType::GIFT, 2, 0, true);
  EXPECT_EQ(gifts(), 2u) << "to everybody but the one who gives";
  game.Play(1);
  // This gift flies to seat 0 while the first two still lie there, which makes three. Once it has
  // landed, the older one at that picture goes and two are left.
  says(EChatMsgType::GIFT, 1, 0);
  EXPECT_EQ(gifts(), 3u);
  game.Play(3);
  EXPECT_EQ(gifts(), 2u) << "one lies at each picture";
  game.Play(12);
  EXPECT_EQ(gifts(), 0u);
  EXPECT_FALSE(game.Shows("Emoji(Clone)"));
}

TEST(Table, WhatIsSaidAsTheLastWordsGoCanBeReadAsLong) {
  Driver game({.match = "pass,2"});
  ASSERT_TRUE(game.Until([] { return Waits(LudoStateType::DiceInputState); }));
  auto says = [&](const std::string& words) {
    game.In([&] { BoardController::Instance()->HolderOf(1).DisplayChatPopup(words); });
  };
  says("Hello!");
  game.Play(2.1);
  // By the checks below, words stay for more than 1.9 and less than 2.4 seconds. At 2.1 the first
  // ones are about to go or just going, and if their end weren't called off, it would take the new
  // words with it.
  says("Anybody there?");
  game.Play(1.9);
  EXPECT_TRUE(game.Shows("bubble"));
  game.Play(0.5);
  EXPECT_FALSE(game.Shows("bubble"));
}

TEST(Table, AGiftCostsWhatTheLastFittingStepSays) {
  GiftData gift{.id = 0, .currencyType = "coins", .cost = 5};
  EXPECT_EQ(GetGiftCostAsperLobby(gift, 3), 5);
  // A step is a range of levels and a price, with -1 for no upper end. Level 5 fits the first two
  // steps and costs 15, level 7 fits the last two and costs 20, and level 0 fits none and falls
  // back to the plain cost of 5.
  gift.costByLevel = {{{1, 5}, 10}, {{4, 9}, 15}, {{6, -1}, 20}};
  for (auto [level, cost] : {std::pair{0, 5}, {3, 10}, {5, 15}, {7, 20}, {100, 20}})
    EXPECT_EQ(GetGiftCostAsperLobby(gift, level), cost) << level;
}

TEST(Table, TheAnalyticsLearnHowAMatchEnded) {
  Driver game({.match = "pass,4"});
  ASSERT_TRUE(game.Until([] { return Waits(LudoStateType::DiceInputState); }));
  struct Case {
    EGameType type;
    int seats, place;
    std::vector<std::string> bots;
    std::string value;
  };
  // Places count from 0: second place wins at three or four seats but loses at two. The private
  // match writes 0 where the online ones write lobby 7, and an online win at four seats adds the
  // place, as in "fair_1".
  const Case cases[] = {
      {EGameType::PRIVATE, 3, 1, {}, "pwf_3p_classic_win_0_dice_fair_b0"},
      {EGameType::ONLINE, 2, 1, {}, "2p_classic_lose_7_dice_fair_b0"},
      {EGameType::ONLINE, 4, 1, {}, "4p_classic_win_7_dice_fair_1_b0"},
      {EGameType::ONLINE, 2, 0, {"bold"}, "2p_classic_bot_win_(bold)_7_dice_fair_b0"},
      {EGameType::ONLINE, 4, 3, {"bold", "shy"}, "4p_classic_bot_lose_(bold,shy)_7_dice_fair_b0"},
      {EGameType::ONLINE, 4, 0, {"bold", "shy", "shy"}, "4p_classic_bot_win_(bold,shy,shy)_7_dice_fair_0_b0"},
  };
  for (auto& c : cases)
    game.In([&] {
      TheMatch().playerTap.MainGameType = c.type;
      TheMatch().tableInit.lobbyId = 7;
      TheMatch().DiceLogicType = "fair";
      TheMatch().botsTypeIngame = c.bots;
      TheBoard().position.seatCount = int8_t(c.seats);
      TheBoard().position.seats[0].place = int8_t(c.place);
      EXPECT_EQ(MatchReports::ModeStatus(), c.value);
    });
}

TEST(Table, APowerUpIsPaidForAndBendsTheNextRoll) {
  Driver game;
  PassTheStory(game);
  game.Until([&] { return game.Shows("MainMenuScreen") && InternetReachability::Instance()->IsOnline(); });
  auto gems = [&] { return game.In([] { return ThePlayer().gems; }); };
  auto player = [&] { return game.In([] { return ThePlayer().UserId(); }); };
  auto before = gems();
  int price = game.In([] { return TheConfig().forceddice.gems[0]; });
  ASSERT_GE(before, price);
  game.In([] { MatchOrder::From("pass,2,computer")->Begin(); });
  ASSERT_TRUE(game.Until([] { return Waits(LudoStateType::DiceInputState); }));
  game.Play(0.1);
  // Puts all gems aside, so the tap finds nothing to pay with and opens the store. Releasing them
  // under the same name has to close the store by itself.
  game.In([&] { Of<Purse>().Hold("elsewhere", {.gems = before}); });
  game.Tap("btnPowerUp");
  EXPECT_TRUE(game.Until([&] { return game.Shows("InGameStore(Clone)"); }));
  game.In([] { Of<Purse>().Release("elsewhere"); });
  EXPECT_TRUE(game.Until([&] { return !game.Shows("InGameStore(Clone)"); })) << "there are enough now";
  game.Tap("btnPowerUp");
  game.Play(0.5);
  auto canRoll = [] { return BoardController::Instance()->HolderInTurn().dice->IsTouchable(); };
  game.In([&] {  // the connection is lost, and the answer with it
    // All in one step: the choice is made when the socket is already closed but the game hasn't
    // been told. The die stays locked while the answer is awaited, and onDisconnect has to free it
    // again, or the match would hang.
    auto socket = CSocketHandler::Instance()->socketObj;
    socket->Disconnect();
    Of<Stage>().FindObject("low")->Get<Button>()->onClick();
    EXPECT_FALSE(canRoll()) << "the die would fall without the power-up";
    socket->onDisconnect("the line broke");
  });
  EXPECT_TRUE(game.Until(canRoll));
  game.Until([] { return InternetReachability::Instance()->IsOnline(); });
  game.Play(1);
  game.Tap("btnPowerUp");
  game.Play(0.5);
  // Remembers where "even" stands while the choices are open. Back must then close just these,
  // without asking to leave the match.
  Vec2 even = *game.In([&] { return Of<Painter>().PlaceToTap(*game.Find("even")); });
  game.Back();
  EXPECT_FALSE(game.Shows("even") || game.Shows("ExitGameScreen"));
  game.Play(1);
  game.Tap("btnPowerUp");
  // The choices have only begun to open, so the quick tap on the place of "even" must choose and
  // buy nothing.
  game.Play(0.07);
  TapQuickly(game, even, 1);  // by a finger that still taps, and has slipped
  game.Play(0.5);
  game.Tap("low");
  // Exactly one price is gone, so neither the try without a connection nor the quick tap was
  // charged.
  ASSERT_TRUE(game.Until([&] { return ThePlayer().gems == before - price; }));
  EXPECT_EQ(game.Server().players.Find(player())->profile.gems, before - price);
  auto dice = [&] { return game.In([] { return TheBoard().player[0].fsm.CurrentState(); }); };
  EXPECT_EQ(dice(), DiceFSM::eStateType::BooLowState);
  game.In([] { BoardController::Instance()->HolderInTurn().dice->onClick(); });
  ASSERT_TRUE(game.Until([] { return TheBoard().rolled > 0; }));
  EXPECT_NE(dice(), DiceFSM::eStateType::BooLowState) << "for one roll";
}

TEST(Table, TestersWalkATokenNoFurtherThanHome) {
  Driver game({.match = "pass,2"});
  Set(game, {{50, -1, -1, -1}});
  game.In([] {
    // The panel is hidden, so it has to be looked for among all objects, not just those that are
    // shown.
    SceneObject& panel = *Of<Stage>().FindObject("Cheat", Look::All);
    EXPECT_FALSE(panel.IsShown()) << "players don't see it";
    panel.Show();
    // Twelve nines don't fit into an int, so the field holds no usable number and the token must
    // stay where it is.
    panel.Find("inputTokenMoveValue")->Get<InputField>()->SetValue("999999999999");
    panel.Find("tokenActivate")->Get<Toggle>()->SetOn(true);
  });
  auto index = [&] { return game.In([] { return int(TheBoard().position.seats[0].tokens[0]); }); };
  game.Tap("token-blue-0");
  EXPECT_EQ(index(), 50) << "not a number that counts";
  // 50 + 40 = 90 lies beyond the path, so the walk ends at kHome.
  game.In([] { Of<Stage>().FindObject("inputTokenMoveValue")->Get<InputField>()->SetValue("40"); });
  game.Tap("token-blue-0");
  EXPECT_EQ(index(), Track::kHome);
  game.Play(2);
  // The position changes at once, but the holder on the board needs time to walk there.
  EXPECT_EQ(game.In([] { return BoardController::Instance()->tokens->Holder({0, 0}).index; }), Track::kHome);
}

}  // namespace
