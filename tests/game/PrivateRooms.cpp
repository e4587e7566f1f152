/*
 * Lets several phones meet in private rooms and checks the code, the start, the stake and what
 * happens when somebody leaves, drops out or cannot pay. The fixture's three Drivers share the
 * owner's server and loop. A test usually calls Open on the owner, Enter on the others with the
 * code, and Together to let all of them run until something holds. Coins are read from the
 * server's accounts, the players in a room from each phone's own match. The tests at the end need
 * another set-up, or no room at all.
 */
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "base/Files.h"
#include "engine/input/PhoneKeyboard.h"
#include "engine/ui/Button.h"
#include "engine/ui/Painter.h"
#include "lobby/LobbieConfigManager.h"
#include "match/LudoController.h"
#include "match/PrivateRoomPayloads.h"
#include "match/RematchPayloads.h"
#include "match/TheMatch.h"
#include "menu/LastMatch.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/SocketController.h"
#include "phone/ShareSheet.h"
#include "tests/driver/FarServer.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/PlayMatch.h"

namespace {

// Phones on one clock, against the first one's server.
struct PrivateRooms : testing::Test {
  // The owner has to be declared first: the others are built with its server and loop, and members
  // are destroyed in reverse order, so it also outlives them.
  Driver owner, guest{{.servers = owner.ServersFile(), .loop = &owner.TheLoop()}},
      other{{.servers = owner.ServersFile(), .loop = &owner.TheLoop()}};
  std::map<Driver*, std::string> ids;
  // What a new player has. Read from the owner in SetUp and used for the guest as well, since all
  // three accounts are equally new.
  int64_t coins = 0;

  void SetUp() override {
    for (Driver* phone : {&owner, &guest, &other}) {
      ids[phone] = NewPlayer(*phone);
      // Each phone is connected before a test begins, so that no test depends on how long that
      // takes.
      ASSERT_TRUE(phone->Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); }));
      phone->Play(1);
    }
    coins = CoinsOf(owner);
  }
  // Everybody's time runs until then.
  bool Together(const std::function<bool()>& condition) {
    // The phones run in turns of a tenth of a second, because one that isn't played stands still
    // and answers nobody. The condition is checked before each round, so one that already holds
    // costs no time. After 600 rounds it gives up with false.
    for (int i = 0; i < 600; ++i) {
      if (condition()) return true;
      for (Driver* phone : {&owner, &guest, &other}) phone->Play(0.1);
    }
    return false;
  }
  // Asks the server and not the phone, so it tells whether a stake has really been taken.
  int64_t CoinsOf(Driver& phone) { return owner.Server().players.Find(ids[&phone])->profile.coins; }

  // Answers the code.
  std::string Open() {
    owner.Tap("btnPrivate");
    owner.Tap("createRooBtn");
    // An EXPECT, because ASSERT cannot be used in a function that returns a value.
    EXPECT_TRUE(owner.Until([&] { return IsWaiting(owner); }));
    return owner.In([] { return TheMatch().roomTableId.privateCode; });
  }
  // Doesn't wait for the room, so it also serves for codes that are refused. The caller has to
  // wait for what it expects.
  void Enter(Driver& phone, const std::string& code) {
    phone.Tap("btnPrivate");
    phone.Tap("joinScreenBtn");
    phone.Type(code);
    phone.Tap("joinRoomBtn");
  }
  static bool IsWaiting(Driver& phone) { return phone.Shows("PlayWithFriendInviteNShareScreen"); }
  // Counts the phone's own player too: an owner alone in the room sees 1.
  static size_t Seen(Driver& phone) {
    return phone.In([] { return TheMatch().playerJoined.size(); });
  }
  static bool Plays(Driver& phone) {
    return phone.In([] { return LudoController::Instance() && LudoController::Instance()->gameStarted; });
  }
  // For a phone that waits in a room; a running match is left by other buttons.
  static void Leave(Driver& phone) {
    phone.Tap("btnClose");
    phone.Tap("btnYes");
    EXPECT_TRUE(phone.Until([&] { return phone.Shows("MainMenuScreen"); }));
  }
};

TEST_F(PrivateRooms, FriendsMeetByACodeAndPlay) {
  std::string code = Open();
  EXPECT_FALSE(owner.Shows("BtnStart")) << "alone";
  owner.Tap("freeTopLeft");
  owner.Tap("shareBtn");
  // The copied text may say more than the code, so the code only has to be somewhere in it.
  EXPECT_NE(owner.In([] { return Of<ShareSheet>().copied; }).find(code), std::string::npos)
      << "a free seat invites somebody to it";
  owner.Tap("closeBtn");
  owner.Tap("BtnShare");
  EXPECT_TRUE(Files::Has(owner.Data() + "/Varnel.png")) << "with a picture";
  Enter(guest, code);
  Enter(other, code);
  // Waits for all three sides: the owner must have heard of both, and both must have reached the
  // waiting room.
  ASSERT_TRUE(Together([&] { return Seen(owner) == 3 && IsWaiting(guest) && IsWaiting(other); }));
  EXPECT_FALSE(owner.Shows("BtnStart")) << "the last one has a moment to look around";
  owner.Play(1);
  owner.Shot(testing::TempDir() + "private-room.png");
  ASSERT_TRUE(owner.Until([&] { return owner.Shows("BtnStart"); }));
  EXPECT_FALSE(guest.Shows("BtnStart"));
  // Entering costs nothing; the stake is taken at the start, as the loop below checks.
  EXPECT_EQ(CoinsOf(guest), coins);
  // The stake and the prize are read while everybody still waits, to be compared with what the
  // match takes and promises.
  int64_t bet = owner.In([] { return TheMatch().selectedLobbyData->betCoins; });
  EXPECT_GT(bet, 0);
  std::string prize = guest.Text("prize");
  owner.Tap("BtnStart");
  for (Driver* phone : {&owner, &guest, &other}) {
    ASSERT_TRUE(phone->Until([&] { return Plays(*phone); }));
    EXPECT_FALSE(IsWaiting(*phone));
    // Checked on the server and on the phone, since the phone keeps its own number and has to
    // follow.
    EXPECT_EQ(CoinsOf(*phone), coins - bet);
    EXPECT_EQ(phone->In([] { return ThePlayer().coins; }), coins - bet);
    EXPECT_EQ(phone->In([] { return TheBoard().player.size(); }), 3u);
    EXPECT_EQ(phone->Text("gameRoomAmount"), prize) << "as the room said, also for who missed the start";
    EXPECT_FALSE(phone->In([] { return bool(TheLastMatch().hasSeenResult); })) << "it is still to come";
  }
}

TEST_F(PrivateRooms, WhenTheOwnerLeavesTheNextOneStarts) {
  std::string code = Open();
  Enter(guest, code);
  Enter(other, code);
  ASSERT_TRUE(Together([&] { return Seen(owner) == 3 && IsWaiting(guest) && IsWaiting(other); }));
  Leave(owner);
  // The guest came in before the other one, so the right to start goes to the guest and to nobody
  // else.
  ASSERT_TRUE(Together([&] { return guest.Shows("BtnStart"); }));
  EXPECT_FALSE(other.Shows("BtnStart"));
  guest.Tap("BtnStart");
  ASSERT_TRUE(Together([&] { return Plays(guest) && Plays(other); }));
  // The owner has left before the start and keeps the whole sum.
  EXPECT_EQ(CoinsOf(owner), coins);
}

TEST_F(PrivateRooms, WhoIsInTheSettingsIsFetchedWhenTheMatchBegins) {
  Enter(guest, Open());
  // Waits for the button as well as for the guest, because it comes only a moment after the last
  // one has joined.
  ASSERT_TRUE(Together([&] { return owner.Shows("BtnStart") && IsWaiting(guest); }));
  guest.Tap("SettingBtn");
  guest.Play(0.5);
  guest.In(
      [] { ScreenFlow::Instance()->CurrScreen()->Object().FindBelow("btnExit")->Get<Button>()->Click(); });
  // While the friends still wait, the exit in the settings asks about the room and not about
  // giving up a match. The answer no leaves the guest in the room for the second part.
  ASSERT_TRUE(guest.Until([&] { return guest.Shows("QuitPrivateRoomScreen"); })) << "no match is lost yet";
  guest.Tap("BtnNo");
  guest.Tap("SettingBtn");
  ASSERT_TRUE(guest.Until([&] { return guest.Shows("GamePlaySettingScreen"); }));
  owner.Tap("BtnStart");
  ASSERT_TRUE(Together([&] { return Plays(owner) && Plays(guest); }));
  EXPECT_EQ(guest.In([] { return ScreenFlow::Instance()->CurrentActiveScreen(); }), "LudoScreen");
}

TEST_F(PrivateRooms, ARefusalSaysWhyAndLeavesEverythingFree) {
  std::string code = Open();
  // Any code will do that isn't the real one, so a second is ready in case the room happens to
  // have the first.
  std::string wrong = code == "123456" ? "654321" : "123456";
  Enter(guest, wrong);
  EXPECT_TRUE(guest.Until([&] { return guest.Shows("txtMessage"); }));
  // Text finds the first cell, which may hold just the first digit of the code and not all six.
  EXPECT_EQ(guest.Text("digit"), wrong.substr(0, 1)) << "each in its own cell";
  EXPECT_FALSE(IsWaiting(guest));
  guest.Back();
  EXPECT_TRUE(guest.Shows("createRoom")) << "from typing a code back to the own room";
  guest.Tap("joinScreenBtn");
  // As an Arabic keyboard types it.
  for (char digit : code) guest.Type({'\xD9', char('\xA0' + digit - '0')});
  // The digits went in as U+0660 to U+0669, which UTF-8 writes as D9 followed by A0 plus the
  // digit: a 7 is D9 A7. The field has to turn them into the plain digits of the code, or the room
  // would not be found.
  guest.Tap("joinRoomBtn");
  EXPECT_TRUE(guest.Until([&] { return IsWaiting(guest); }));
}

TEST_F(PrivateRooms, WhoDropsOutWhileWaitingHoldsUpNobody) {
  std::string code = Open();
  Enter(guest, code);
  Enter(other, code);
  ASSERT_TRUE(Together([&] { return Seen(owner) == 3 && IsWaiting(guest) && IsWaiting(other); }));
  // From here on only the owner and the other one run. The guest's phone stands still and cannot
  // reconnect, so the server has to give up the seat by itself.
  guest.In([] { CSocketHandler::Instance()->socketObj->Disconnect(); });
  // Nobody touches that phone again.
  ASSERT_TRUE(owner.Until([&] { return owner.Shows("BtnStart"); }));
  owner.Tap("BtnStart");
  ASSERT_TRUE(Together([&] { return Plays(owner) && Plays(other); }));
  EXPECT_EQ(owner.In([] { return TheBoard().player.size(); }), 2u);
  // The match began without the guest, so no stake was taken from them.
  EXPECT_EQ(CoinsOf(guest), coins);
}

TEST_F(PrivateRooms, WhoWasAwayForLongComesBackByThemselves) {
  Enter(guest, Open());
  ASSERT_TRUE(Together([&] { return Seen(owner) == 2 && IsWaiting(guest); }));
  // Cuts the line and then reports the loss by hand, so the guest's game knows of it and can come
  // back later.
  guest.In([] {
    auto socket = CSocketHandler::Instance()->socketObj;
    socket->Disconnect();
    socket->onDisconnect("the line broke");
  });
  // Only the owner's phone runs for these 70 seconds, long enough for the server to give the
  // guest's seat away. As soon as Together lets the guest run too, the seat is taken again without
  // a tap.
  owner.Play(70);
  EXPECT_EQ(Seen(owner), 1u);
  EXPECT_TRUE(Together([&] { return Seen(owner) == 2; }));
  EXPECT_TRUE(IsWaiting(guest));
}

TEST_F(PrivateRooms, FriendsGoOnWaitingWhileTheServerIsAway) {
  Enter(guest, Open());
  ASSERT_TRUE(Together([&] { return Seen(owner) == 2 && IsWaiting(guest); }));
  // The two phones go on for a hundred rounds of a tenth of a second without a server, and the
  // room has to be there again when it returns.
  owner.StopServer();
  for (int i = 0; i < 100; ++i)
    for (Driver* phone : {&owner, &guest}) phone->Play(0.1);
  owner.StartServer();
  // The owner may be back before the guest, who would miss the start.
  auto isBack = [&](Driver& phone) { return owner.Server().live.IsOnline(ids[&phone]); };
  ASSERT_TRUE(Together([&] { return owner.Shows("BtnStart") && isBack(owner) && isBack(guest); }));
  owner.Tap("BtnStart");
  EXPECT_TRUE(Together([&] { return Plays(owner) && Plays(guest); }));
}

TEST_F(PrivateRooms, WhoHasSpentTheirCoinsDoesntHoldUpTheOthers) {
  Enter(guest, Open());
  ASSERT_TRUE(Together([&] { return owner.Shows("BtnStart") && IsWaiting(guest); }));
  // A copy of the account is enough for booking. The sum takes the server's coins down to 0 while
  // the guest is already waiting in the room.
  auto account = *owner.Server().players.Find(ids[&guest]);
  owner.Server().players.Book(account, {.coins = -coins}, "spent on another phone");
  owner.Tap("BtnStart");
  ASSERT_TRUE(Together([&] { return guest.Shows("txtMessage"); }));
  EXPECT_EQ(guest.Text("txtMessage"), "Not enough coins for this match!");
  // Only the one who cannot pay is sent to the menu. The owner's room stays open with one player
  // in it.
  EXPECT_TRUE(Together([&] { return Seen(owner) == 1 && guest.Shows("MainMenuScreen"); }));
  EXPECT_TRUE(IsWaiting(owner));
}

TEST_F(PrivateRooms, FriendsPlayAgain) {
  owner.Tap("btnPrivate");
  owner.Tap("QuickBtn");
  owner.Tap("createRooBtn");
  ASSERT_TRUE(owner.Until([&] { return IsWaiting(owner); }));
  Enter(guest, owner.In([] { return TheMatch().roomTableId.privateCode; }));
  ASSERT_TRUE(Together([&] { return owner.Shows("BtnStart"); }));
  owner.Tap("BtnStart");
  ASSERT_TRUE(Together([&] { return Plays(owner) && Plays(guest); }));
  // What the guest has left after the first stake.
  int64_t paid = CoinsOf(guest);
  auto isOver = [] { return ScreenFlow::Instance()->CurrentActiveScreen() == "OnlineResultScreen"; };
  auto areOver = [&] { return owner.In(isOver) && guest.In(isOver); };
  // Both phones play in short turns, since each move of one has to reach the other. The limit ends
  // the loop if the match doesn't come to a result.
  for (int i = 0; i < 20000 && !areOver(); ++i)
    for (Driver* phone : {&owner, &guest}) PlayUntil(*phone, isOver, 0.2);
  ASSERT_TRUE(areOver());
  // Both have to ask for it. The answer to the call is not looked at; what counts is that a new
  // match runs on both phones.
  for (Driver* phone : {&owner, &guest})
    phone->In([] {
      SocketController::Emit(ESocketCallType::Rematch, RematchData(),
                             SocketCallback(LudoController::Instance().get(), [](const std::string&) {}));
    });
  EXPECT_TRUE(
      Together([&] { return !owner.In(isOver) && !guest.In(isOver) && Plays(owner) && Plays(guest); }));
  // The rematch goes straight to the board, without a second waiting room or a new code.
  EXPECT_FALSE(IsWaiting(owner) || IsWaiting(guest));
  EXPECT_LT(CoinsOf(guest), paid);
}

TEST_F(PrivateRooms, AChallengedFriendIsInvitedIntoTheRoomThatIsOpened) {
  std::string told;
  owner.Tap("btnPrivate");
  owner.Until([&] { return owner.Shows("createRooBtn"); });
  owner.In([&] {
    auto events = EventManager::Instance();
    // Listens in place of whatever sends the invitation and writes down friend and code in one
    // string. The invitation is asked for before there is a room, so the handler can only get a
    // real code once one is created.
    events->RegisterEvent(EInivte::SetInviteData, HandlerOf<std::string, std::string, std::string, int>(
                                                      events.get(), [&](auto code, auto, auto friendId, int) {
                                                        told = friendId + code;
                                                      }));
    events->ExecuteEvent(EInivte::SendInvite, "friend", 1);
  });
  owner.Tap("btn_CoinsBuy");  // the stake may need more coins first
  ASSERT_TRUE(owner.Until([&] { return owner.Shows("StoreScreen"); }));
  owner.Play(1);
  owner.Back();
  owner.Tap("createRooBtn");
  ASSERT_TRUE(owner.Until([&] { return IsWaiting(owner); }));
  // The friend from before the visit to the shop has to be joined with the code of the room made
  // after it.
  EXPECT_EQ(told, "friend" + owner.In([] { return TheMatch().roomTableId.privateCode; }));
}

TEST_F(PrivateRooms, WhoeverTypesACodeSeesHowToJoinAboveAPhonesKeyboard) {
  constexpr float kKeyboard = 900;
  // Sets the keyboard's height by hand, as a phone would report it, before the screen for the code
  // opens.
  other.In([] { Of<PhoneKeyboard>().height = kKeyboard; });
  other.Tap("btnPrivate");
  other.Tap("joinScreenBtn");
  other.Play(1);
  EXPECT_GT(other.In([&] { return Of<Painter>().Reach(*other.Find("joinRoomBtn")).y; }), kKeyboard);
}

TEST_F(PrivateRooms, WhoLeavesWithoutAConnectionGivesTheSeatBackLater) {
  Enter(guest, Open());
  ASSERT_TRUE(Together([&] { return Seen(owner) == 2 && IsWaiting(guest); }));
  // Leaving has to work on the phone at once, although the server cannot hear of it. When the line
  // is back, the owner must see the seat become free without the guest doing anything.
  guest.In([] { InternetReachability::Instance()->TurnOffNet = true; });
  Leave(guest);
  guest.In([] { InternetReachability::Instance()->TurnOffNet = false; });
  EXPECT_TRUE(Together([&] { return Seen(owner) == 1; }));
}

TEST_F(PrivateRooms, WhatHappensWhileTheBoardLoadsIsNotMissed) {
  std::string code = Open();
  Enter(guest, code);
  ASSERT_TRUE(owner.Until([&] { return owner.Shows("BtnStart"); }));
  // The answer has come, and the board isn't there yet.
  other.Tap("btnPrivate");
  other.Tap("joinScreenBtn");
  other.Type(code);
  other.Tap("joinRoomBtn");
  // Only the owner runs here, so the server can take in the newcomer while the newcomer's own
  // phone lags behind.
  owner.Play(0.5);
  owner.In([&] {
    auto& room = TheMatch().roomTableId;
    // Sent directly, because the button is held back for a moment after somebody joins. The start
    // has to arrive while the newcomer is still loading.
    SocketController::Emit(ESocketCallType::StartGame, PrivateGameStartEmit{room.tableId, room.privateCode},
                           SocketCallback(LudoController::Instance().get(), [](const std::string&) {}));
  });
  owner.Play(0.5);
  EXPECT_TRUE(Together([&] { return Plays(other) && Plays(owner) && Plays(guest); }));
}

TEST(PrivateRoom, IsLeftForGoodAlsoInATunnel) {
  FarServer far;
  // The guest's way to the server leads through the middleman, the owner's does not, so the tunnel
  // affects only the guest.
  Driver guest(far.phone),
      owner({.servers = GameServer::ServersFile(far.data + "/server"), .loop = &far.loop});
  for (Driver* phone : {&guest, &owner}) {
    NewPlayer(*phone);
    phone->Tap("btnPrivate");
  }
  owner.Tap("createRooBtn");
  ASSERT_TRUE(owner.Until([] { return !TheMatch().roomTableId.privateCode.empty(); }));
  guest.Tap("joinScreenBtn");
  guest.Type(owner.In([] { return TheMatch().roomTableId.privateCode; }));
  guest.Tap("joinRoomBtn");
  ASSERT_TRUE(guest.Until([&] { return guest.Shows("PlayWithFriendInviteNShareScreen"); }));
  // From here the guest's health checks fail with 503 and the line is silent, yet nothing tells
  // the phone that it is closed.
  far.middleman.health = HttpServer::Reply{503, "", {}, {}};
  far.middleman.isMute = true;
  guest.Play(8);
  guest.Tap("btnClose");
  guest.Tap("btnYes");
  ASSERT_TRUE(guest.Until([&] { return guest.Shows("MainMenuScreen"); }));
  guest.Play(3);
  far.middleman.health.reset();
  far.middleman.isMute = false;
  for (int i = 0; i < 200; ++i) {
    for (Driver* phone : {&guest, &owner}) phone->Play(0.1);
    // Checked in every round, because an offer to return to the room that was left might come up
    // only for a moment after the line is back.
    ASSERT_FALSE(guest.In([] { return ScreenFlow::Instance()->Find(EPopup::RESUME_GAME_SCREEN); }));
  }
  // The server has to learn of the leaving afterwards, so the owner ends up alone.
  EXPECT_EQ(owner.In([] { return TheMatch().playerJoined.size(); }), 1u);
}

TEST(PrivateRoom, WaitsForWhoClosedTheGame) {
  Installation phone;
  auto isWaiting = [](Driver& game) {
    return game.Until([&] { return game.Shows("PlayWithFriendInviteNShareScreen"); });
  };
  auto code = [](Driver& game) { return game.In([] { return TheMatch().roomTableId.privateCode; }); };
  std::string before;
  {
    // The block ends this game before the next one opens the same data, as when a player closes
    // the app and starts it again.
    Driver game({.data = phone.data});
    NewPlayer(game);
    game.Tap("btnPrivate");
    game.Tap("createRooBtn");
    ASSERT_TRUE(isWaiting(game));
    before = code(game);
  }
  Driver game({.data = phone.data});
  // Says yes to the question of going back to the room. It has to be the same room, which the code
  // proves.
  game.Tap("btnYes");
  EXPECT_TRUE(isWaiting(game));
  EXPECT_EQ(code(game), before);
}

TEST(PrivateLobby, OffersWhatAQuarterOfTheCoinsPays) {
  std::vector<LobbiesModelData> lobbies(3);
  // The stakes are 100, 200 and 300. A quarter of 799 is just under 200, so the first lobby is
  // offered; 800 gives exactly 200 and so the second, 1200 the third. Beyond that the last one
  // stays, and with 0 coins it is still the first.
  for (int i = 0; i < 3; ++i) lobbies[size_t(i)].betCoins = 100 * (i + 1);
  for (auto [coins, lobby] : {std::pair{0, 0}, {399, 0}, {799, 0}, {800, 1}, {1200, 2}, {9000, 2}})
    EXPECT_EQ(FavorableLobby(lobbies, coins), lobby) << coins;
}

TEST(PrivateLobby, PromisesWhatTheWinnerOfTwoAndTheWinnerOfFourGets) {
  Driver game;
  NewPlayer(game);
  game.Tap("btnPrivate");
  // One text holds both prizes, the smaller for two players and the larger for four. Until is used
  // because the amount may come a little after the screen.
  EXPECT_TRUE(game.Until([&] { return game.Text("txtWinningAmount") == "8–10"; }));
}

}  // namespace
