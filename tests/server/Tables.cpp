#include "lobby/TablePayloads.h"
#include "match/MatchPayloads.h"
#include "tests/server/Phone.h"

namespace {

struct Tables : ServerTest {
  static Json Ask(int seats, EModeType mode) {
    TableInit wish;
    wish.maxPlayers = seats;
    wish.mode = mode;
    wish.lobbyId = mode == EModeType::QUICK ? 11 : 1;
    return ToTree(wish);
  }
  static void Enter(Phone& phone) {
    phone.Login();
    phone.Connect();
  }
  // Answers whether the match went to its end. Nonsense comes between the moves.
  bool PlayToTheEnd(Phone& phone) {
    using enum ESocketCallType;
    for (int i = 0; i < 20000; ++i) {
      auto room = FromJson<RoomTableId>(phone.Emit(RunningGame));
      if (room.gameStatus == ELUDO_GAME_STATUS::COMPLETED) return true;
      auto state = FromJson<GameSyncData>(phone.Emit(GameSync));
      bool isOwn = size_t(state.u1) < state.players.size() &&
                   state.players[size_t(state.u1)]._userId == phone.Profile()._userId;
      if (i % 7 == 0) phone.Emit(UserAction, ToTree(EmitUserActionClassic{i % 11 - 2, i % 9 - 3}));
      if (room.gameStatus != ELUDO_GAME_STATUS::RUNNING || !isOwn || state.isAuto) {
        if (state.isAuto) phone.Emit(AutoDisable);
        Play(0.5);
        continue;
      }
      if (!state.isRollDice) phone.Emit(RollDice, ToTree(OnRollDiceDummy()));
      for (int value : state.d)
        for (int token = 0; state.isRollDice && token < 4; ++token)
          phone.Emit(UserAction, ToTree(EmitUserActionClassic{value, token}));
    }
    return false;
  }
};

TEST_F(Tables, LeavingBeforeTheStartCostsNothingAndTheOtherStillPlays) {
  Phone first(*this), second(*this);
  Enter(first);
  Enter(second);
  int64_t coins = second.Profile().coins;
  first.Emit(ESocketCallType::TableInit, Ask(2, EModeType::QUICK));
  second.Emit(ESocketCallType::TableInit, Ask(2, EModeType::QUICK));
  EXPECT_EQ(second.Profile().coins, coins - 100);
  second.Emit(ESocketCallType::PlayerLeft);
  EXPECT_EQ(second.Profile().coins, coins);
  EXPECT_TRUE(PlayToTheEnd(first));
  auto result = FromJson<OnGameResult>(first.Emit(ESocketCallType::FetchResult));
  ASSERT_EQ(result.players.size(), 2u);
  EXPECT_NE(result.players[0].winIndex, result.players[1].winIndex);
}

TEST_F(Tables, ABetIsGivenBackOnceAfterARestartButNotToWhoLeft) {
  Phone stays(*this), leaves(*this);
  for (Phone* phone : {&stays, &leaves}) {
    Enter(*phone);
    phone->Emit(ESocketCallType::TableInit, Ask(4, EModeType::CLASSIC));
  }
  int64_t coins = stays.Profile().coins;
  Play(10);
  leaves.Emit(ESocketCallType::PlayerLeft);
  EXPECT_EQ(leaves.status, 200);
  Restart();
  Restart();
  EXPECT_EQ(stays.Profile().coins, coins + 100);
  EXPECT_EQ(leaves.Profile().coins, coins);
}

TEST_F(Tables, ARollIsTakenBackAgainAndAgainAtARisingPrice) {
  using enum ESocketCallType;
  Phone phone(*this);
  Enter(phone);
  phone.Emit(TableInit, Ask(2, EModeType::CLASSIC));
  Play(10);  // seat 0 begins
  phone.Emit(Undo);
  EXPECT_NE(phone.status, 200) << "nothing was rolled yet";
  phone.Emit(RollDice, ToTree(OnRollDiceDummy()));
  int64_t gems = phone.Profile().gems;
  auto first = FromJson<UndoResData>(phone.Emit(Undo));
  EXPECT_TRUE(first.undoSuccess);
  auto second = FromJson<UndoResData>(phone.Emit(Undo));
  EXPECT_TRUE(second.undoSuccess);
  EXPECT_EQ(second.undoRemaining, first.undoRemaining - 1);
  EXPECT_EQ(phone.Profile().gems, gems - first.gemsRequired) << "the first is free";
}

TEST_F(Tables, AGiftCostsOnceForEverybodyWhoGetsIt) {
  using enum ESocketCallType;
  Phone phone(*this);
  Enter(phone);
  phone.Emit(TableInit, Ask(4, EModeType::CLASSIC));
  Play(10);
  auto paid = [&](const std::string& receiver, bool toAll) {
    auto before = phone.Profile();
    ChatSendingData gift;
    gift.type = EChatMsgType::GIFT;
    gift.index = server->configuration.Values().gift.at(0).id;
    gift.receiverId = receiver;
    gift.sendAll = toAll;
    phone.Emit(InGameChat, ToTree(gift));
    auto after = phone.Profile();
    return before.coins - after.coins + before.gems - after.gems;
  };
  auto players = FromJson<GameSyncData>(phone.Emit(GameSync)).players;
  ASSERT_EQ(players.size(), 4u);
  auto one = paid(players[1]._userId, false);
  EXPECT_GT(one, 0);
  EXPECT_EQ(paid("", true), 3 * one);
  EXPECT_EQ(paid("a stranger", false), 0);
}

}  // namespace
