/*
 * Plays matches against a running server through simulated phones and checks what the phones are
 * told, what they are charged and what the server keeps. A phone logs in, connects and asks for a
 * table; Play then lets time pass, the empty seats are filled and the bets are taken when the
 * match begins. Answers come back as JSON and are turned into structs before they are compared.
 * The fixture supplies this opening and a loop that plays one phone's match to its end. Some tests
 * edit stored players, the configuration or the stored match, and a phone that goes on emitting
 * after a restart has to connect again first.
 */
#include <set>

#include "match/MatchPayloads.h"
#include "match/PrivateRoomPayloads.h"
#include "match/RematchPayloads.h"
#include "match/TablePayloads.h"
#include "match/rules/Experience.h"
#include "match/rules/LudoGame.h"
#include "rewards/LeagueRecords.h"
#include "server/City.h"
#include "server/DailyGoals.h"
#include "tests/server/Phone.h"

namespace {

struct Tables : ServerTest {
  Tables() : ServerTest(Who::Settled) {}
  static Json Ask(int seats, EModeType mode) {
    TableInit wish;
    wish.maxPlayers = seats;
    wish.mode = mode;
    // Both lobbies take a bet of 100 coins, and many of the sums below rest on that.
    wish.lobbyId = mode == EModeType::QUICK ? 11 : 1;
    return ToTree(wish);
  }
  // The login has to come first, because the socket is opened with the token that belongs to it.
  static void Enter(Phone& phone) {
    phone.Login();
    phone.Connect();
  }
  // They begin a match, in which the first of them has the first turn.
  void Begin(int seats, std::initializer_list<Phone*> phones, EModeType mode = EModeType::CLASSIC) {
    // The phones ask one after the other with no time between them, so they end up at the same
    // table in the order given. There may be fewer phones than seats: with two phones and four
    // seats, the server's own players take the other two.
    for (Phone* phone : phones) {
      Enter(*phone);
      phone->Emit(ESocketCallType::TableInit, Ask(seats, mode));
    }
    // Ten seconds are enough for the seats to fill and the match to start. The first turn is
    // already running by then, which matters to tests that measure it.
    Play(10);
  }
  // Answers whether the match went to its end. Nonsense comes between the moves.
  bool PlayToTheEnd(Phone& phone) {
    using enum ESocketCallType;
    // The limit turns a match that hangs into a failed test. Each round asks for the state afresh
    // and then does one thing: wait, roll, or try moves.
    for (int i = 0; i < 20000; ++i) {
      auto room = FromJson<RoomTableId>(phone.Emit(RunningGame));
      if (room.gameStatus == ELUDO_GAME_STATUS::COMPLETED) return true;
      auto state = FromJson<GameSyncData>(phone.Emit(GameSync));
      // A negative u1 becomes a huge number when cast to size_t, so the bounds check also keeps it
      // from being used as an index.
      bool isOwn = size_t(state.u1) < state.players.size() &&
                   state.players[size_t(state.u1)]._userId == phone.Profile()._userId;
      // Every seventh round sends a die from -2 to 8 and a token from -3 to 5, whoever has the
      // turn. Most are impossible, but not all: round 0 sends die -2 for token -3, while round 14
      // sends die 1 for token 2, which can be a proper move. The match has to reach its end either
      // way.
      if (i % 7 == 0) phone.Emit(UserAction, ToTree(EmitUserActionClassic{i % 11 - 2, i % 9 - 3}));
      // Time has to pass when somebody else has the turn or the server plays for this phone.
      // AutoDisable takes the turn back, so that the following rounds roll and move by themselves.
      if (room.gameStatus != ELUDO_GAME_STATUS::RUNNING || !isOwn || state.isAuto) {
        if (state.isAuto) phone.Emit(AutoDisable);
        Play(0.5);
        continue;
      }
      // The state was read before this roll, so its isRollDice is still false and the loop below
      // does nothing in this round. The moves follow in the next one, with the dice of a new
      // GameSync.
      if (!state.isRollDice) phone.Emit(RollDice, ToTree(OnRollDiceDummy()));
      // Every die is tried with all four tokens and the answers are ignored, so the loop needs no
      // knowledge of which moves are allowed.
      for (int value : state.d)
        for (int token = 0; state.isRollDice && token < 4; ++token)
          phone.Emit(UserAction, ToTree(EmitUserActionClassic{value, token}));
    }
    return false;
  }
};

TEST_F(Tables, TheBetIsPaidWhenTheMatchBeginsAndNotByWhoLeavesBefore) {
  // The configuration of the running server is edited in place, so that the day has a single goal.
  // Its target of 9 is far enough away that one match shows up as progress and doesn't complete
  // it.
  auto& goals = const_cast<Economy&>(server->configuration.Prices()).goals;
  goals.aDay = 1;
  goals.kinds = {{.target = 9, .type = int(GoalType::Play)}};
  Phone first(*this), second(*this);
  Enter(first);
  Enter(second);
  // One balance serves for both phones, as new players begin with the same coins.
  int64_t coins = second.Profile().coins;
  first.Emit(ESocketCallType::TableInit, Ask(2, EModeType::QUICK));
  second.Emit(ESocketCallType::TableInit, Ask(2, EModeType::QUICK));
  // Asking for a seat costs nothing yet. The second phone then leaves before any time has passed,
  // so the match begins without it and its coins stay whole.
  EXPECT_EQ(first.Profile().coins, coins);
  second.Emit(ESocketCallType::PlayerLeft);
  EXPECT_TRUE(PlayToTheEnd(first));
  EXPECT_EQ(first.Profile().coins, coins - 100);
  EXPECT_EQ(second.Profile().coins, coins);
  auto result = FromJson<OnGameResult>(first.Emit(ESocketCallType::FetchResult));
  ASSERT_EQ(result.players.size(), 2u);
  EXPECT_NE(result.players[0].winIndex, result.players[1].winIndex);
  // With two players, whatever one of them lost the other one captured, so the counts must mirror
  // each other.
  for (size_t i : {0, 1}) EXPECT_EQ(result.players[i].died, result.players[1 - i].kills);
  auto today = FromJson<DailyGoals>(first.Ask("GET", NetworkConstant::getCurrentGoals));
  EXPECT_EQ(today.dailyGoals.goals.at(0).targetAchieved, 1);
}

TEST_F(Tables, WhoReachesALevelOrTheKillChestIsToldAtOnce) {
  Phone phone(*this);
  Enter(phone);
  std::string id = phone.Profile()._userId;
  // Leaves the player one point of experience and one capture short. The level is then reached by
  // playing the match out, won or lost, which is why the reward below is expected in both cases.
  server->InTransaction([&] {
    auto player = *server->players.Find(id);
    player.profile.level = kLeagueLevel;
    player.profile.xp = ExperienceOf(player.profile.level) - 1;
    player.profile.dailyKills = server->configuration.Values().killchest.maxkills - 1;
    server->players.Save(player);
  });
  phone.Emit(ESocketCallType::TableInit, Ask(2, EModeType::CLASSIC));
  // Told hands over the notices that have come so far and forgets them, so the search after the
  // match sees new ones only.
  phone.Told();
  EXPECT_TRUE(PlayToTheEnd(phone));
  EXPECT_NE(phone.Told().find("Notifications"), std::string::npos);
  auto result = FromJson<OnGameResult>(phone.Emit(ESocketCallType::FetchResult));
  auto own = std::ranges::find(result.players, id, &IngamePlayer::_userId);
  ASSERT_TRUE(own != result.players.end() && own->levelUpReward);
  EXPECT_EQ(own->levelUpReward->value, 200) << "two bets";
  // The result depends on the dice, so the expectation follows it: the winner, with winIndex 0,
  // gets a bronze chest, and a loser has -1 for none.
  EXPECT_EQ(own->chestType, own->winIndex == 0 ? int(ChestType::Bronze) : -1);
  // The place's bricks count in the league, whatever the phone claims.
  phone.Ask("POST", LeagueConstants::updateScore, Json::MakeObject({{"score", "9999"}}));
  auto league = FromJson<League>(phone.Ask("GET", LeagueConstants::GetPlayerLeagueDetail));
  // The first entry of the bricks is the winner's share at a table for two. It is read from the
  // configuration, so that other prices don't break the test.
  int won =
      server->configuration.Values().classicLobbies->PUBLIC.CLASSIC->front().rewards.twoPlayers.bricks[0];
  std::vector<int> scores;
  for (auto& player : league.data) scores.push_back(player.score);
  // A winner stands in the league with exactly these bricks and not with the 9999 that were sent.
  // After a loss the list is empty, without even an entry of zero.
  EXPECT_EQ(scores, own->winIndex == 0 ? std::vector{won} : std::vector<int>()) << "losing leads nowhere";
}

TEST_F(Tables, CapturesAtCheapTablesFillNoDearChest) {
  Phone phone(*this);
  Enter(phone);
  auto player = *server->players.FindBy(Account::device, phone.device);
  City city(*server, player, City::Visitor::Raider);
  // A large bank would make for a dear chest if its size alone decided. The chest is already full,
  // and killBet says that it was filled at tables with a bet of 100.
  city.kept.business = 16;
  city.Save();
  player.profile.dailyKills = server->configuration.Values().killchest.maxkills;
  player.profile.killBet = 100;
  server->players.Save(player);
  phone.Emit(ESocketCallType::TableInit, Ask(2, EModeType::CLASSIC));
  EXPECT_TRUE(PlayToTheEnd(phone));
  // The balance is taken after the match, so the bet and any winnings are left out of the
  // difference.
  int64_t coins = phone.Profile().coins;
  phone.Ask("GET", NetworkConstant::killReward);
  // The chest is worth two to five bets of 100, despite the bank of 16. The range is needed
  // because the exact sum isn't fixed.
  EXPECT_GE(phone.Profile().coins, coins + 200);
  EXPECT_LE(phone.Profile().coins, coins + 500);
}

TEST_F(Tables, NobodyIsSeatedAtAMatchWhileAway) {
  Phone stays(*this), phone(*this);
  for (Phone* each : {&stays, &phone}) {
    Enter(*each);
    each->Emit(ESocketCallType::TableInit, Ask(4, EModeType::CLASSIC));
  }
  // Nobody has paid at this point, since no time has passed since the phones asked for their
  // seats. The balance therefore serves for both of them.
  int64_t coins = phone.Profile().coins;
  // The connection is lost while the table is still filling. The phone must neither pay nor find
  // itself at a table when it returns, while the one who stayed plays and pays.
  phone.socket->Disconnect();
  Play(30);
  EXPECT_EQ(phone.Profile().coins, coins);
  EXPECT_EQ(stays.Profile().coins, coins - 100) << "others take the place";
  phone.Connect();
  EXPECT_TRUE(FromJson<RoomTableId>(phone.Emit(ESocketCallType::RunningGame)).tableId.empty());
}

TEST_F(Tables, AMatchGoesOnWhereItStoodWhenTheServerComesBack) {
  using enum ESocketCallType;
  Phone stays(*this), leaves(*this);
  int64_t coins = 0;
  for (Phone* phone : {&stays, &leaves}) {
    Enter(*phone);
    coins = phone->Profile().coins;
    phone->Emit(TableInit, Ask(4, EModeType::CLASSIC));
  }
  Play(10);
  // A roll, somebody leaving and 20 seconds of play by others give the match a history, so that a
  // restart has more to bring back than the opening position.
  stays.Emit(RollDice, ToTree(OnRollDiceDummy()));
  leaves.Emit(PlayerLeft);
  Play(20);
  auto before = FromJson<GameSyncData>(stays.Emit(GameSync));
  // The second restart shows that a match which has been brought back is still kept well enough to
  // be brought back again. No time passes between the restart and the question, so nobody can have
  // moved in between.
  for (int i = 0; i < 2; ++i) {
    Restart();
    stays.Connect();
    auto after = FromJson<GameSyncData>(stays.Emit(GameSync));
    EXPECT_EQ(ToJson(after.ps), ToJson(before.ps));
    EXPECT_EQ(after.cnt, before.cnt);
    EXPECT_EQ(after.u1, before.u1);
  }
  EXPECT_TRUE(PlayToTheEnd(stays));
  EXPECT_EQ(stays.Profile().coins, coins - 100);
  // Who leaves after the beginning has paid like everybody else, unlike somebody who leaves while
  // the table fills.
  EXPECT_EQ(leaves.Profile().coins, coins - 100);
  EXPECT_EQ(stays.Profile().totalMatches, 1);
  // This restart comes after the end. The table and its result must still be there, and the
  // finished match must not be counted a second time.
  Restart();
  stays.Connect();
  EXPECT_EQ(FromJson<GameSyncData>(stays.Emit(GameSync)).players.size(), 4u);
  EXPECT_EQ(FromJson<OnGameResult>(stays.Emit(FetchResult)).players.size(), 4u);
  EXPECT_EQ(stays.Profile().totalMatches, 1);
}

TEST_F(Tables, AMatchThatCantGoOnGivesBackTheBetsOfThoseWhoAreThere) {
  Phone stays(*this), leaves(*this);
  Begin(4, {&stays, &leaves});
  // The bet is already gone from this balance, so a refund shows up as 100 more.
  int64_t coins = stays.Profile().coins;
  stays.Emit(ESocketCallType::RollDice, ToTree(OnRollDiceDummy()));
  leaves.Emit(ESocketCallType::PlayerLeft);
  // Tripling the stored inputs makes the match impossible to replay, because the same player would
  // leave three times. The server finds this out during the restart below and gives the match up.
  server->database.Change("UPDATE inputs SET inputs = inputs || inputs || inputs");  // each may leave once
  Restart();
  // Only the one still seated gets the 100 back. The other had left before the match broke off,
  // and that bet stays lost.
  EXPECT_EQ(stays.Profile().coins, coins + 100);
  EXPECT_EQ(leaves.Profile().coins, coins);
}

TEST_F(Tables, PublicBetsAreNoHigherThanTheGameOffersForTheBank) {
  Phone phone(*this);
  Enter(phone);
  struct TableInit wish;
  // For this new player lobby 3 is the dearest one allowed of the two, and lobby 4 is refused.
  for (int lobby : {3, 4}) {
    wish.lobbyId = lobby;
    phone.Emit(ESocketCallType::TableInit, ToTree(wish));
    EXPECT_EQ(phone.status, lobby == 3 ? 200 : 400) << lobby;
  }
}

TEST_F(Tables, OnlyDevelopersChooseWhereTheirTokensStart) {
  using enum ESocketCallType;
  // The word struct is needed here, since using enum brings in an enumerator that is also called
  // TableInit and hides the type. Two of the four places exist on the board, 50 and 56; 99 and -7
  // lie outside it.
  struct TableInit wish = {{50, 99, -7, 56}};
  wish.lobbyId = 1;
  auto tokens = [&](Phone& phone) { return FromJson<GameSyncData>(phone.Emit(GameSync)).ps[0]; };
  auto begin = [&](Phone& phone) {
    Enter(phone);
    phone.Emit(ESocketCallType::TableInit, ToTree(wish));
    // Long enough for the match to begin, and short enough that the tokens of seat 0 still stand
    // where they started.
    Play(6);
    return tokens(phone);
  };
  Phone player(*this);
  EXPECT_EQ(begin(player), std::vector({-1, -1, -1, -1}));
  // The option takes effect with the restart. Places off the board fall back to -1, the usual
  // start, so {50, 99, -7, 56} becomes {50, -1, -1, 56}.
  options.developer = true;
  Restart();
  Phone developer(*this);
  EXPECT_EQ(begin(developer), std::vector({50, -1, -1, 56}));
  // The starting places belong to the match and not to the option, so bringing the match back
  // without the option must not move the tokens home.
  options.developer = false;
  Restart();
  developer.Connect();
  EXPECT_EQ(tokens(developer), std::vector({50, -1, -1, 56})) << "the match goes on as it began";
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
  // Taken after the roll and before the first undo, so the difference at the end covers exactly
  // two undos.
  int64_t gems = phone.Profile().gems;
  // An undo also rolls anew and gives the new die in dv. Its gemsRequired names the price of the
  // next one: if the first answer says 5, the two undos together cost 5, because the first was
  // free.
  auto first = FromJson<UndoResData>(phone.Emit(Undo));
  EXPECT_TRUE(first.undoSuccess);
  auto second = FromJson<UndoResData>(phone.Emit(Undo));
  EXPECT_TRUE(second.undoSuccess);
  EXPECT_EQ(second.undoRemaining, first.undoRemaining - 1);
  EXPECT_EQ(FromJson<GameSyncData>(phone.Emit(GameSync)).d, std::vector{second.dv});
  EXPECT_EQ(phone.Profile().gems, gems - first.gemsRequired) << "the first is free";
}

TEST_F(Tables, ARollThatCanStillBeTakenBackIsKeptFromTheOthersAndChangesNoTurnsTimeForThem) {
  using enum ESocketCallType;
  Phone rolls(*this), waits(*this);
  // In this mode a token is already on its way, so whatever is rolled can be played. In the other
  // mode a roll could end the turn and add a notice to those counted below.
  Begin(2, {&rolls, &waits}, EModeType::QUICK);
  auto sync = [](Phone& phone) { return FromJson<GameSyncData>(phone.Emit(GameSync)); };
  // The state as the waiting phone sees it before the roll is the measure for what it may see
  // afterwards. Told then clears the older notices.
  auto before = sync(waits);
  EXPECT_FALSE(before.isRollDice);
  waits.Told();
  int rolled = FromJson<DiceCallBackData>(rolls.Emit(RollDice, ToTree(OnRollDiceDummy()))).dv;
  EXPECT_EQ(rolls.status, 200);
  auto own = sync(rolls), others = sync(waits);
  EXPECT_EQ(own.d, std::vector{rolled});
  EXPECT_EQ(own.isRollDice, rolled != 6) << "after a six they roll again";
  // For the one who waits it must look as if nothing had been rolled: no die, no notice, and a
  // clock that runs on. The tolerance of one second covers the time the questions take.
  EXPECT_THAT(others.d, testing::IsEmpty());
  EXPECT_FALSE(others.isRollDice);
  EXPECT_NEAR(others.turnLeft.value_or(-1), before.turnLeft.value_or(-1), 1);
  EXPECT_EQ(waits.Told(), "");
  // After eight seconds the roll can no longer be kept back. Exactly one notice is expected, so
  // one sent twice would fail here too.
  Play(8);
  EXPECT_EQ(waits.Told(), "RollDice ");
}

TEST_F(Tables, APowerUpIsPaidForOnceAndIsTheNextRollWhateverHappensBefore) {
  using enum ESocketCallType;
  Phone phone(*this);
  Enter(phone);
  phone.Emit(TableInit, Ask(2, EModeType::CLASSIC));
  Play(10);  // seat 0 begins
  std::string table = FromJson<RoomTableId>(phone.Emit(RunningGame)).tableId;
  auto sync = [&] { return FromJson<GameSyncData>(phone.Emit(GameSync)); };
  // These are the dice that the power-ups would give, one for each, known before anything is
  // bought. The purchase has to keep to them.
  auto promised = sync().pd;
  ASSERT_EQ(promised.size(), kPowerUps.size());
  int64_t gems = phone.Profile().gems;
  constexpr int kLow = 1;
  // The same wish is sent twice, with a restart in between, as by a phone that missed the answer.
  // Both answers must name the promised die, and the gems below show that it was paid for once.
  for (int asked = 0; asked < 2; ++asked) {
    auto got =
        FromJson<DicePowerUpData>(phone.Emit(DicePowerUp, ToTree(EmitDicePowerUp{kLow, 0, "", table})));
    EXPECT_EQ(got.dv, promised[kLow]) << asked;
    Restart();
    phone.Connect();
  }
  EXPECT_EQ(phone.Profile().gems, gems - server->configuration.Values().forceddice.gems[0]);
  EXPECT_EQ(sync().pCounter, 1);
  EXPECT_THAT(sync().pd, testing::IsEmpty()) << "one for a roll";
  // The promise outlives the second restart as well: the next roll is the die that was shown
  // before the purchase.
  EXPECT_EQ(FromJson<DiceCallBackData>(phone.Emit(RollDice, ToTree(EmitRollDice()))).dv, promised[kLow]);
  // An undo gives up the promised die but not the power-up: each new die is again one of the
  // values that kPowerUps lists for it.
  for (int i = 0; i < 3; ++i)
    EXPECT_THAT(kPowerUps[kLow], testing::Contains(FromJson<UndoResData>(phone.Emit(Undo)).dv))
        << "whoever takes it back gets another one";
}

TEST_F(Tables, APowerUpIsOnlyForWhoRollsNextAndPays) {
  using enum ESocketCallType;
  Phone rolls(*this), waits(*this);
  Begin(2, {&rolls, &waits});
  EXPECT_THAT(FromJson<GameSyncData>(waits.Emit(GameSync)).pd, testing::IsEmpty());
  std::string here = FromJson<RoomTableId>(rolls.Emit(RunningGame)).tableId;
  // The player is read anew for every booking, so the change is made to the present balance and
  // not to an old copy.
  auto book = [&](int64_t gems) {
    auto player = *server->players.FindBy(Account::device, rolls.device);
    server->players.Book(player, {.gems = gems}, "test");
  };
  // One second more than a turn lasts, after which the server plays for whoever hasn't acted.
  auto awaitHelp = [&] { Play(server->configuration.Values().start.gameplaytimers.Pace().turnTime + 1); };
  auto nothing = [] {};
  int64_t gems = rolls.Profile().gems;
  // The cases run in this order and build on each other. The refusals come first and must leave
  // the one purchase possible; the gems are taken away for one case and given back for the next; a
  // second power-up can be refused only once the first is bought.
  struct {
    const char* what;
    std::function<void()> before;
    Phone& phone;
    EmitDicePowerUp wish;
    int status;
  } cases[] = {
      {"who waits", nothing, waits, {0, 0, "", here}, 400},
      {"there are four", nothing, rolls, {4, 0, "", here}, 400},
      {"another table", nothing, rolls, {0, 0, "", "elsewhere"}, 400},
      {"the second before the first", nothing, rolls, {0, 1, "", here}, 400},
      {"without gems", [&] { book(-gems); }, rolls, {0, 0, "", here}, 400},
      {"with gems", [&] { book(gems); }, rolls, {0, 0, "", here}, 200},
      {"a second one", nothing, rolls, {1, 1, "", here}, 400},
      {"the server plays", awaitHelp, rolls, {0, 1, "", here}, 400},
  };
  for (auto& c : cases) {
    c.before();
    c.phone.Emit(DicePowerUp, ToTree(c.wish));
    EXPECT_EQ(c.phone.status, c.status) << c.what;
  }
  // Taking the gems and giving them back cancel out, so what is missing is the price of one
  // power-up. A refused wish that cost something would show here.
  EXPECT_EQ(rolls.Profile().gems, gems - server->configuration.Values().forceddice.gems[0]);
}

TEST_F(Tables, ARollThatCantBePlayedWaitsOnlyForWhoMayTakeItBack) {
  using enum ESocketCallType;
  struct {
    // Only somebody who hasn't made the roll final and has gems for another undo gets time to
    // think. In the other two cases nothing is left to decide, so the turn should pass quickly.
    bool canPay, isFinal, waits;
  } cases[] = {{true, false, true}, {false, false, false}, {true, true, false}};
  for (auto [canPay, isFinal, waits] : cases) {
    double took = 0;
    // All tokens are still at home, where only a six can be played. If the die that counts is a
    // six, the attempt is worthless: took stays 0 and a new player begins a new match.
    while (took == 0) {
      Phone phone(*this);
      Enter(phone);
      auto player = *server->players.Find(phone.Profile()._userId);
      if (!canPay) server->players.Book(player, {.gems = -player.profile.gems}, "test");
      phone.Emit(TableInit, Ask(2, EModeType::CLASSIC));
      Play(10);  // seat 0 begins
      int rolled = FromJson<DiceCallBackData>(phone.Emit(RollDice, ToTree(EmitRollDice{{}, isFinal}))).dv;
      // The free undo is used up here, so that any further one costs gems and canPay makes a
      // difference. After a final roll it is refused and the rolled die stands.
      auto instead = FromJson<UndoResData>(phone.Emit(Undo));  // the free one
      EXPECT_EQ(instead.undoSuccess, !isFinal);
      phone.Told();
      if ((isFinal ? rolled : instead.dv) == 6) continue;
      // The clock starts after the last die is known. Time moves on in steps of 0.1 seconds, which
      // is fine enough to tell 2.5 from 3.
      double since = loop.Now();
      while (phone.Told().find("TurnSkip") == std::string::npos) Play(0.1);
      took = loop.Now() - since;
    }
    if (waits)
      EXPECT_GT(took, 3);
    else
      EXPECT_LT(took, 2.5);
  }
}

TEST_F(Tables, ATurnLastsAsLongAsThePhonesShow) {
  // The test changes a file, so it works on a copy of the assets. The server reads it when it
  // restarts.
  options.assets = CopyOfAssets();
  std::string file = options.assets + "/config/gameconfig.json";
  auto config = FromJson<GameConfig>(*Files::Read(file));
  for (auto& pace : config.start.gameplaytimers.timerValues) pace.turnTime = 40;
  Files::Write(file, ToJson(config));
  Restart();
  Phone phone(*this);
  Begin(2, {&phone});
  auto isAuto = [&] { return FromJson<GameSyncData>(phone.Emit(ESocketCallType::GameSync)).isAuto != 0; };
  // The turn began during the ten seconds of Begin, so after 30 more it is at most 40 seconds old
  // and after another 15 at least 45. The limit of 40 set above lies between the two questions.
  Play(30);
  EXPECT_FALSE(isAuto());
  Play(15);
  EXPECT_TRUE(isAuto());
}

TEST_F(Tables, WhoLeavesTakesNoUndoFromWhoeverHasTheTurnAndGivesNoTime) {
  using enum ESocketCallType;
  // Both halves need four seats, since with two the match would end as soon as one leaves. The
  // first asks whether a roll can still be taken back, the second whether the clock starts anew.
  for (bool rolls : {true, false}) {
    Phone own(*this), other(*this);
    Begin(4, {&own, &other});
    if (rolls)
      own.Emit(RollDice, ToTree(EmitRollDice()));
    else
      Play(server->configuration.Values().start.gameplaytimers.Pace().turnTime - 4);
    other.Emit(PlayerLeft);
    if (rolls) {
      EXPECT_TRUE(FromJson<UndoResData>(own.Emit(Undo)).undoSuccess);
      continue;
    }
    // The waits add up to one second more than a turn: the turn time less 4, plus 5. Had the clock
    // started again when the other left, only five seconds would have run and the server wouldn't
    // be playing yet.
    Play(5);
    EXPECT_TRUE(FromJson<GameSyncData>(own.Emit(GameSync)).isAuto);
  }
}

TEST_F(Tables, TheTurnPassesAsSoonAsTheLastMoveHasBeenShown) {
  using enum ESocketCallType;
  // The phone is kept in an optional so that every attempt can put a new player in its place. A
  // six gives another roll instead of passing the turn, so the loop goes on until something else
  // is rolled.
  std::optional<Phone> phone;
  int rolled = 6;
  while (rolled == 6) {
    phone.emplace(*this);
    Enter(*phone);
    phone->Emit(TableInit, Ask(2, EModeType::QUICK));
    Play(10);  // seat 0 begins, with a token on its way
    rolled = FromJson<DiceCallBackData>(phone->Emit(RollDice, ToTree(EmitRollDice()))).dv;
  }
  Play(1);
  // Token 0 is the one on its way, so any die below six can move it. The turn must have passed 0.8
  // seconds later, long before its time is up.
  phone->Emit(UserAction, ToTree(EmitUserActionClassic{rolled, 0}));
  Play(0.8);
  EXPECT_NE(phone->Told().find("TurnSkip"), std::string::npos);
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
    // Coins and gems are added together, so the sum is right whichever of the two the gift costs.
    return before.coins - after.coins + before.gems - after.gems;
  };
  auto players = FromJson<GameSyncData>(phone.Emit(GameSync)).players;
  ASSERT_EQ(players.size(), 4u);
  auto one = paid(players[1]._userId, false);
  // Without this a price of zero would satisfy the multiples that follow.
  EXPECT_GT(one, 0);
  EXPECT_EQ(FromJson<InGameChatResponse>(phone.pushed).receiverId, players[1]._userId);
  // At a table of four, a gift to everybody goes to the three others and costs three times the
  // single price. The sender isn't counted.
  EXPECT_EQ(paid("", true), 3 * one);
  // A receiver who doesn't sit at the table costs nothing.
  EXPECT_EQ(paid("a stranger", false), 0);

  auto player = *server->players.FindBy(Account::device, phone.device);
  City city(*server, player, City::Visitor::Raider);
  city.kept.business = 7;
  city.Save();
  EXPECT_EQ(paid(players[1]._userId, false), 2 * one) << "whoever has a larger bank gives dearer gifts";
}

TEST_F(Tables, AnEmojiHasItsPriceAndNobodyUsesALockedOne) {
  using enum ESocketCallType;
  Phone phone(*this);
  Enter(phone);
  phone.Emit(TableInit, Ask(2, EModeType::CLASSIC));
  Play(10);
  struct {
    // Emoji 0 is free, 8 costs ten coins and 12 is locked for this player; -1 and 99 lie outside
    // the list. A refusal must leave the balance alone.
    int emoji, status, price;
  } cases[] = {{0, 200, 0}, {8, 200, 10}, {12, 400, 0}, {-1, 400, 0}, {99, 400, 0}};
  for (auto& expected : cases) {
    SCOPED_TRACE(expected.emoji);
    auto coins = phone.Profile().coins;
    ChatSendingData message;
    message.type = EChatMsgType::EMOJI;
    message.index = expected.emoji;
    phone.Emit(InGameChat, ToTree(message));
    EXPECT_EQ(phone.status, expected.status);
    EXPECT_EQ(phone.Profile().coins, coins - expected.price);
  }
  auto player = *server->players.FindBy(Account::device, phone.device);
  // Brings the balance to exactly 5, whatever it was: with 890 coins, -885 are booked. That is
  // half the price of emoji 8.
  server->players.Book(player, {.coins = 5 - player.profile.coins}, "test");
  ChatSendingData dear;
  dear.type = EChatMsgType::EMOJI;
  dear.index = 8;
  phone.Emit(InGameChat, ToTree(dear));
  EXPECT_EQ(phone.status, 400) << "five coins are too few";
  EXPECT_EQ(phone.Profile().coins, 5);
}

TEST_F(Tables, WhoNeverAnswersIsPlayedForUntilTheyComeBack) {
  using enum ESocketCallType;
  Phone phone(*this);
  Enter(phone);
  phone.Emit(TableInit, Ask(2, EModeType::CLASSIC));
  Play(10);  // seat 0 begins
  phone.Told();
  auto isAuto = [&] { return FromJson<GameSyncData>(phone.Emit(GameSync)).isAuto != 0; };
  EXPECT_FALSE(isAuto());
  // The turn runs out and the server's first roll follows within these three seconds. The two
  // notices must come in this order, with nothing between them.
  Play(server->configuration.Values().start.gameplaytimers.Pace().turnTime + 3);
  EXPECT_THAT(phone.Told(), testing::HasSubstr("AutoEnable RollDice"));
  EXPECT_TRUE(isAuto());
  // Fifty attempts at intervals of 0.3 seconds cover about 15 seconds, so the phone asks at many
  // different moments of the server's play. None of them may get through until AutoDisable.
  for (int i = 0; i < 50; ++i) {
    phone.Emit(RollDice, ToTree(OnRollDiceDummy()));
    ASSERT_EQ(phone.status, 400) << "the phone would show two rolls";
    Play(0.3);
  }
  phone.Emit(AutoDisable);
  EXPECT_FALSE(isAuto());
  EXPECT_TRUE(PlayToTheEnd(phone));
}

TEST_F(Tables, WhoComesBackHearsWhatWasSaidAndWhoHasLeftStillSeesTheResult) {
  using enum ESocketCallType;
  Phone stays(*this), leaves(*this);
  Begin(2, {&stays, &leaves});
  ChatSendingData word;
  word.type = EChatMsgType::LIVE;
  word.msg = "hello";
  leaves.Emit(InGameChat, ToTree(word));
  auto sync = FromJson<GameSyncData>(stays.Emit(GameSync));
  ASSERT_EQ(sync.chat.size(), 1u);
  EXPECT_EQ(sync.chat[0].sender, leaves.Profile()._userId);
  leaves.Emit(PlayerLeft);
  EXPECT_TRUE(FromJson<RoomTableId>(leaves.Emit(RunningGame)).tableId.empty());
  // Whoever has left has no running table any more, so the table has to be named in the question.
  // Its number is therefore taken from the phone that stayed.
  TableIdOnly table{FromJson<RoomTableId>(stays.Emit(RunningGame)).tableId};
  for (Phone* phone : {&stays, &leaves}) {
    auto result = FromJson<OnGameResult>(phone->Emit(FetchResult, ToTree(table)));
    ASSERT_EQ(result.players.size(), 2u);
    EXPECT_EQ(result.players[0].winIndex, 0) << "the last one remaining wins";
  }
  // Knowing the number isn't enough: the result is for those who sat at the table.
  Phone stranger(*this);
  Enter(stranger);
  stranger.Emit(FetchResult, ToTree(table));
  EXPECT_EQ(stranger.status, 400);
}

TEST_F(Tables, APublicTablePlaysAgainWhenEverybodyWantsTo) {
  using enum ESocketCallType;
  Phone one(*this), other(*this);
  int64_t coins = 0;
  for (Phone* phone : {&one, &other}) {
    Enter(*phone);
    coins = phone->Profile().coins;
    phone->Emit(TableInit, Ask(2, EModeType::QUICK));
  }
  ASSERT_TRUE(PlayToTheEnd(one));
  // One wish alone starts nothing, however long it waits. The new match begins once the second
  // phone agrees, and then both pay a second bet, which makes 200 in all.
  one.Emit(Rematch, ToTree(RematchData()));
  EXPECT_EQ(one.status, 200);
  Play(5);
  auto status = [&] { return FromJson<RoomTableId>(one.Emit(RunningGame)).gameStatus; };
  EXPECT_EQ(status(), ELUDO_GAME_STATUS::COMPLETED) << "the other hasn't answered";
  other.Told();
  other.Emit(Rematch, ToTree(RematchData()));
  Play(5);
  EXPECT_THAT(other.Told(), testing::HasSubstr("OmpPlayersJoin StartGame"));
  EXPECT_EQ(status(), ELUDO_GAME_STATUS::RUNNING);
  EXPECT_EQ(other.Profile().coins, coins - 200);
  // The new match is hardly begun, so any chest in its result would be left over from the last
  // one.
  for (auto& player : FromJson<OnGameResult>(one.Emit(FetchResult)).players)
    EXPECT_LT(player.chestType, 0) << "of the match before";
  ASSERT_TRUE(PlayToTheEnd(one));
  EXPECT_EQ(one.Profile().totalMatches, 2);

  // Whoever goes on ends it for everybody.
  one.Emit(Rematch, ToTree(RematchData()));
  other.Emit(LeaveOnResult, ToTree(TableIdOnly{FromJson<RoomTableId>(one.Emit(RunningGame)).tableId}));
  EXPECT_EQ(other.status, 200);
  // The one who waits is told that nobody comes, and the balance shows that no third bet was
  // taken.
  Play(50);
  EXPECT_THAT(one.Told(), testing::HasSubstr("NoPlayerFound"));
  EXPECT_EQ(one.Profile().coins, coins - 200);
}

TEST_F(Tables, WhoHasWonAndGoneIsntWaitedForByTheLast) {
  using enum ESocketCallType;
  // Whether a phone wins before the match is over depends on the dice, so up to 20 matches are
  // tried. The phones send no moves here; the server plays for them while time passes.
  for (int match = 0; match < 20; ++match) {
    Phone one(*this), other(*this);
    Begin(4, {&one, &other});
    auto room = [](Phone& phone) { return FromJson<RoomTableId>(phone.Emit(RunningGame)); };
    // Counts only while the match still runs. With four players it goes on after the first has
    // come home, and that is the moment at which a winner can go.
    auto hasWon = [&](Phone& phone) {
      auto now = room(phone);
      auto own = std::ranges::find(now.players, phone.Profile()._userId, &PlayerJoinedData::_userId);
      return now.gameStatus == ELUDO_GAME_STATUS::RUNNING && own->status == EPlayerState::WON;
    };
    Phone* winner = nullptr;
    while (!winner && room(one).gameStatus == ELUDO_GAME_STATUS::RUNNING) {
      Play(2);
      winner = hasWon(one) ? &one : hasWon(other) ? &other : nullptr;
    }
    if (!winner) continue;  // the server's own players were faster
    Phone &gone = *winner, &last = winner == &one ? other : one;
    gone.Emit(LeaveOnResult, ToTree(TableIdOnly{room(gone).tableId}));
    EXPECT_EQ(gone.status, 200);
    while (room(last).gameStatus == ELUDO_GAME_STATUS::RUNNING) Play(2);
    // The phone that is left reads the wishes for another match. The winner must be listed there
    // as gone, or the last one would wait for an answer that can't come.
    auto wishes = FromJson<RematchPlayerData>(last.Emit(RematchPlayStatus)).players;
    auto wish = std::ranges::find(wishes, gone.Profile()._userId, &RematchPlayerData::RPlayer::sender);
    ASSERT_NE(wish, wishes.end());
    EXPECT_EQ(wish->type, int(RematchNotice::LEFT));
    // One such match is enough. The failure below is reached only if none of the attempts had a
    // phone that won early.
    return;
  }
  FAIL() << "nobody has won before the end";
}

TEST_F(Tables, WhoeverIsLeftAloneAtOnceGetsTheBetBackAndNothingElse) {
  using enum ESocketCallType;
  // The match ends after about 0, 6 or 120 moves. The first two count as hardly played: the bet
  // comes back, with no experience or bricks. After 120 moves it is a proper victory, which keeps
  // the bet and earns both.
  for (int moves : {0, 6, 120}) {
    bool isEarly = moves < 120;
    Phone stays(*this), leaves(*this);
    for (Phone* phone : {&stays, &leaves}) {
      Enter(*phone);
      phone->Emit(TableInit, Ask(2, EModeType::CLASSIC));
    }
    // Taken before the bet is paid, so a returned bet shows as no change and a kept one as 100
    // less.
    auto before = stays.Profile();
    Play(5);
    while (FromJson<GameSyncData>(stays.Emit(GameSync)).cnt < moves) Play(1);
    leaves.Emit(PlayerLeft);
    Play(1);
    EXPECT_THAT(stays.Told(), testing::HasSubstr("FetchResult"));
    auto after = stays.Profile();
    EXPECT_EQ(after.coins, before.coins - (isEarly ? 0 : 100));
    EXPECT_EQ(after.xp == before.xp, isEarly);
    EXPECT_EQ(after.bricks == before.bricks, isEarly);
    stays.Emit(Rematch, ToTree(RematchData()));
    EXPECT_EQ(stays.status, 404) << "too few coins would be 400";
  }
}

TEST_F(Tables, NobodyFindsARoomByTryingAllCodes) {
  auto refusal = [&](Phone& phone, int code) {
    ServerJoinRoom body;
    body.privateCode = std::to_string(code);
    return JoinRefusal(
        FromJson<ResponseErrorData>(phone.Emit(ESocketCallType::JoinRoom, ToTree(body))).gameStatus);
  };
  Phone guesser(*this), friendly(*this);
  Enter(guesser);
  Enter(friendly);
  int tried = 0;
  // No call to Play is needed, since time also passes while an answer is awaited. Only answers
  // that really say whether the room exists are counted, and the code moves on with them; an
  // attempt that is held up is repeated with the same code.
  for (double end = loop.Now() + 60; loop.Now() < end;)
    tried += refusal(guesser, 1000 + tried) == JoinRefusal::NoSuchRoom;
  EXPECT_GE(tried, 5) << "a mistake is forgiven";
  EXPECT_LE(tried, 8);
  EXPECT_EQ(refusal(friendly, 1), JoinRefusal::NoSuchRoom) << "the others aren't held up";
  tried = 0;
  // Twelve new accounts make 60 attempts, of which fewer than 35 may get a real answer. A limit
  // for each account alone would let all of them through.
  for (int i = 0; i < 12; ++i) {
    Phone another(*this);
    Enter(another);
    for (int j = 0; j < 5; ++j) tried += refusal(another, 2000 + tried) == JoinRefusal::NoSuchRoom;
  }
  EXPECT_LT(tried, 35) << "other accounts don't help";
}

TEST_F(Tables, NoTwoAtATableLookAlike) {
  std::set<int> faces;
  for (int i = 0; i < 8; ++i) {
    Phone phone(*this);
    Enter(phone);
    PlayerProfileData own = phone.Profile();
    EXPECT_EQ(own.pImg, std::to_string(own.image));
    faces.insert(own.image);
    phone.Emit(ESocketCallType::TableInit, Ask(4, EModeType::CLASSIC));
    Play(10);
    // A set drops what is equal, so four pictures in it mean that no two players at the table
    // share one. This includes the server's own players.
    std::set<std::string> atTable;
    for (auto& player : FromJson<GameSyncData>(phone.Emit(ESocketCallType::GameSync)).players)
      atTable.insert(player.pImg);
    EXPECT_EQ(atTable.size(), 4u);
  }
  EXPECT_GT(faces.size(), 2u) << "not every guest has the same face";
}

TEST_F(Tables, FriendsEnterARoomByItsCode) {
  using enum ESocketCallType;
  Phone owner(*this), guest(*this), late(*this);
  for (Phone* phone : {&owner, &guest, &late}) Enter(*phone);
  int64_t coins = owner.Profile().coins;
  ServerGameInit wish;
  // The lobby is looked up in the configuration, and with two seats the third phone can find the
  // room full.
  wish.lobbyId = server->configuration.Values().classicLobbies->PRIVATE.CLASSIC->at(0).lobbyId;
  wish.maxPlayers = 2;
  auto room = FromJson<RoomData>(owner.Emit(CreateRoom, ToTree(wish)));
  ASSERT_EQ(room.privateCode.size(), 6u);
  auto join = [&](Phone& phone, const std::string& code) {
    ServerJoinRoom body;
    body.privateCode = code;
    return phone.Emit(JoinRoom, ToTree(body));
  };
  auto refusal = [&](Phone& phone, const std::string& code) {
    auto answer = join(phone, code);
    EXPECT_EQ(phone.status, 400);
    return JoinRefusal(FromJson<ResponseErrorData>(answer).gameStatus);
  };
  EXPECT_EQ(refusal(guest, "nonsense"), JoinRefusal::NoSuchRoom);
  // A room needs somebody besides its owner before it can start. The attempt must leave it open,
  // as the guest joins it next.
  owner.Emit(StartGame, ToTree(PrivateGameStartEmit{room.tableId, room.privateCode}));
  EXPECT_EQ(owner.status, 400) << "alone";
  owner.Told();
  EXPECT_EQ(FromJson<JoinLobbyPmpData>(join(guest, room.privateCode)).players.size(), 2u);
  EXPECT_EQ(owner.Told(), "JoinRoom ");
  EXPECT_EQ(refusal(late, room.privateCode), JoinRefusal::Full);

  // The room passes on with its owner, who may come back.
  owner.Emit(PlayerLeft);
  // The last notice pushed to the guest carries the room with its new owner. From here on it is
  // the guest who may start the match.
  EXPECT_EQ(FromJson<JoinLobbyPmpData>(guest.pushed)._owner, guest.Profile()._userId);
  join(owner, room.privateCode);
  guest.Emit(StartGame, ToTree(PrivateGameStartEmit{room.tableId, room.privateCode}));
  EXPECT_EQ(guest.status, 200);
  EXPECT_EQ(refusal(late, room.privateCode), JoinRefusal::AlreadyStarted);
  // The owner left and came back before the start, and still pays the room's price just once.
  EXPECT_EQ(owner.Profile().coins, coins - room.amount);
  EXPECT_TRUE(PlayToTheEnd(owner));
  EXPECT_EQ(refusal(late, room.privateCode), JoinRefusal::Completed);
}

}  // namespace
