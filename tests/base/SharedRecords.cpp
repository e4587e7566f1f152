/*
 * Reads the records that the game shares with its servers from short documents and compares what
 * arrives with what must stay at its default. The documents name few fields on purpose, so that
 * the rest shows the defaults. Some tests go on to the lookups and lists built on top of these
 * records, others write records out and check the keys. Each test makes its own records, so their
 * order doesn't matter.
 */
#include <gtest/gtest.h>

#include "account/LoginRecords.h"
#include "app/GameConfig.h"
#include "match/EmojiConfig.h"
#include "match/MatchPayloads.h"
#include "match/PlayerTap.h"
#include "match/PrivateRoomPayloads.h"
#include "match/TablePayloads.h"

TEST(GameConfig, WhatADocumentLeavesOutKeepsItsDefault) {
  auto config = FromJson<GameConfig>(R"({"start":{"maxenergy":12},"dicefsm":{"arena":[{"mode":2}]}})");
  EXPECT_EQ(config.start.maxenergy, 12);
  EXPECT_EQ(config.start.delayForStartGameOnJoinPlayer, 10);
  EXPECT_EQ(config.start.nointernetdelay, 9);
  EXPECT_EQ(config.start.latencyInfo.minLatencyToSendLog, 2500);
  EXPECT_EQ(config.start.supportEmail, UrlLink::SupportEmail);
  // The text gives the mode as the number 2, which has to land on this enumerator.
  EXPECT_EQ(config.dicefsm.arena.at(0).mode, ERollMode::Six);
  EXPECT_FALSE(config.classicLobbies);
  // The document never mentions the bundles, so these seven come from the defaults.
  ASSERT_EQ(config.botInteractionData.allMessageBundles.size(), 7u);
  EXPECT_EQ(config.botInteractionData.allMessageBundles[5].messages[4].index, 11);
}

TEST(GameConfig, PopupsAndLobbiesAreFoundOrNone) {
  // Both pairs share their key on purpose: of two popups with priority 4 the later one is found,
  // of two lobbies with ID 4 the earlier one.
  auto config = FromJson<GameConfig>(R"({
    "classicLobbies":{"PUBLIC":{"QUICK":[{"lobbyId":4,"betCoins":1},{"lobbyId":4,"betCoins":2}]}},
    "newPopupOrder":{"popupOrder":[{"priority":4,"name":"first"},{"priority":4,"name":"second"}]}})");
  EXPECT_EQ(config.newPopupOrder.GetPopupByEnum(POPUPORDER::DailyReward)->name, "second");
  EXPECT_EQ(config.newPopupOrder.GetPopupByEnum(POPUPORDER::RateUs), nullptr);
  EXPECT_EQ(config.classicLobbies->PUBLIC.GetQuickLobbyDataByID(4)->betCoins, 1);
  EXPECT_EQ(config.classicLobbies->PUBLIC.GetQuickLobbyDataByID(5), nullptr);
  // Lobby 4 stands under QUICK, and the classic lookup doesn't search there.
  EXPECT_EQ(config.classicLobbies->PUBLIC.GetClassicLobbyDataByID(4), nullptr);
}

TEST(GameConfig, FreeEmojisComeFirstAndThoseOfPacksAreLocked) {
  // The pack stands before the free emoji here, so the expected order can't simply come from the
  // document's.
  auto config = FromJson<GameConfig>(
      R"({"emojiPack":{"packs":[{"emojis":[{"id":7},{"id":8}]}],"freeEmojis":[{"id":3}]}})");
  std::string all;
  for (auto& emoji : EmojiConfig::Of(config.emojiPack).allEmojiList)
    all += std::to_string(emoji.emoji.id) + (emoji.isLock ? " locked " : " free ");
  EXPECT_EQ(all, "3 free 7 locked 8 locked ");
}

TEST(Payloads, AnswersAreReadWithTheirQuotedStatus) {
  auto refused =
      FromJson<ServerJoinRoomResponseError>(R"({"status":"400","data":{"gameStatus":7,"lobbyCoins":500}})");
  EXPECT_EQ(refused.status, 400);
  EXPECT_EQ(refused.data.gameStatus, int(JoinRefusal::TooFewCoins));
  // Without "data" in the answer the member stays empty, which callers can test for.
  EXPECT_FALSE(FromJson<TableInitResponse>(R"({"status":"503"})").data);
}

TEST(Payloads, SeatsAndSyncsKeepTheirDefaults) {
  // Keys and members differ in places: "auto" fills isAuto, and "p1" fills the entry of ps with
  // index 1.
  auto sync =
      FromJson<GameSyncData>(R"({"auto":1,"players":[{"name":"Ada","status":2}],"ps":{"p1":[-1,56]}})");
  EXPECT_EQ(sync.isAuto, 1);
  EXPECT_EQ(sync.status, -1);
  EXPECT_EQ(sync.cnt, -1);
  EXPECT_TRUE(sync.undoActivated);
  EXPECT_EQ(sync.ps[1], (std::vector<int>{-1, 56}));
  const PlayerJoinedData& seat = sync.players.at(0);
  EXPECT_EQ(seat.status, EPlayerState::WON);
  EXPECT_EQ(seat.winIndex, -1);
  EXPECT_EQ(seat.pImg, "2");
  EXPECT_EQ(seat.botType, "NA");
  EXPECT_EQ(seat.undoDice.undoTime, 2);
}

TEST(Payloads, BodiesCarryEveryMember) {
  EXPECT_EQ(ToJson(EmitRollDice()), R"({"dummy":0})");
  // The key is "auto" on the way out as well, not the member's name.
  EXPECT_EQ(ToTree(OnRollDice())["auto"], Json(0));
  RoomTableId table;
  table.tableId = "T1";
  Json body = ToTree(table);
  EXPECT_EQ(body["tableId"], Json("T1"));
  EXPECT_TRUE(body.Has("gameStatus") && body["players"].IsArray());
  // A field added to the login record or dropped from it changes this count.
  EXPECT_EQ(ToTree(CPlayerLoginData()).Size(), 18u);
}

// A new PlayerTap begins as CLASSIC, but a reset makes it QUICK. The seat lists go back to four
// entries even after two players were set, while SelfColor and cnt outlast the reset.
TEST(PlayerTap, AResetLeavesFourHumanSeatsAndTheQuickRules) {
  PlayerTap tap;
  EXPECT_EQ(tap.SubModeType, EModeType::CLASSIC);
  tap.NoOfPlayers = 2;
  tap.SelfColor = 3;
  tap.cnt = 17;
  tap.IsBot = {true, true};
  tap.ResetAll();
  EXPECT_EQ(tap.SubModeType, EModeType::QUICK);
  EXPECT_EQ(tap.IsBot, std::vector<bool>(4, false));
  EXPECT_EQ(tap.AIMode, std::vector<EAIMode>(4, EAIMode::NONE));
  EXPECT_EQ(tap.SelfColor, 3);
  EXPECT_EQ(tap.cnt, 17);
}
