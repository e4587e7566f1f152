/*
 * Damages the player database in many ways and checks that the players in it are still found.
 * Stored takes the files as they lie on disk, Lay puts a changed set into a work folder, and
 * PlayerOf opens that folder as a database of its own and tells who plays on a device. The damage
 * is thus done to copies, never to the folder of the server. Other tests look at when the copy is
 * written and who may read the files.
 */
#include <sys/stat.h>

#include "base/Log.h"
#include "match/TablePayloads.h"
#include "tests/server/Phone.h"

// What may happen to the files in which all players live.

namespace {

struct Store : ServerTest {
  // The level holds for the whole process, so the destructor sets it back for the tests that
  // follow.
  Store() : ServerTest(Who::Settled) { Log::SetLevel(Log::Level::None); }
  ~Store() override { Log::SetLevel(Log::Level::Info); }

  // The files as a killed server, or one that was closed, leaves them.
  std::map<std::string, std::string> Stored() const {
    // The -shm file is left out, since SQLite builds it anew from the write-ahead log.
    std::map<std::string, std::string> files;
    for (auto& name : Files::List(data))
      if (name.starts_with("players.db") && !name.ends_with("-shm"))
        files[name] = *Files::Read(data + "/" + name);
    return files;
  }
  static void Lay(const std::string& folder, const std::map<std::string, std::string>& files) {
    // Opening a damaged database may change its files, so nothing of the last attempt may remain.
    std::filesystem::remove_all(folder);
    for (auto& [name, bytes] : files) Files::Write(folder + "/" + name, bytes);
  }
  // Whoever plays on that device, and what they own.
  static std::string PlayerOf(const std::string& folder, const std::string& device) {
    Database database(GameServer::DatabaseFile(folder));
    auto player = Players(database, [] { return 0; }).FindBy(Account::device, device);
    return player ? player->id + " " + player->name + " " + std::to_string(player->profile.coins) : "nobody";
  }
};

using Lies = std::map<std::string, std::string>;

TEST_F(Store, OneBadByteAnywhereLosesNothing) {
  Phone phone(*this);
  phone.Login();
  // The server is closed in good order here, so no file holds anything that the others lack, and
  // even the coins must come out the same.
  server.reset();
  TestFolder folder;
  std::string work = folder + "/work";
  const Lies good = Stored();
  ASSERT_EQ(good.size(), 3u);
  Lay(work, good);
  // Read from a laid folder too, so that both sides of the comparison took the same way.
  const std::string before = PlayerOf(work, phone.device);
  ASSERT_NE(before, "nobody");
  for (auto& [name, bytes] : good)
    for (size_t at = 0; at < bytes.size(); at += std::max<size_t>(1, bytes.size() / 41)) {
      // About 41 places in each file are tried: one of 41,000 bytes is hit at every 1000th, one
      // shorter than 82 at every single byte.
      Lies bad = good;
      // Exclusive or with a number other than 0 changes any byte, whatever it was.
      bad[name][at] = char(bad[name][at] ^ 0x15);
      Lay(work, bad);
      ASSERT_EQ(PlayerOf(work, phone.device), before) << name << " at " << at;
    }
  for (auto& [name, bytes] : good) {
    Lies bad = good;
    bad[name].resize(bytes.size() / 2);
    Lay(work, bad);
    EXPECT_EQ(PlayerOf(work, phone.device), before) << name << " cut short";
    bad = good;
    bad.erase(name);
    Lay(work, bad);
    EXPECT_EQ(PlayerOf(work, phone.device), before) << name << " gone";
    std::filesystem::create_directories(work + "/" + name + "x");
    // A folder can't be renamed onto a file, so whatever the last opening put there goes first.
    // Remove doesn't mind if there is nothing.
    std::filesystem::remove(work + "/" + name);
    std::filesystem::rename(work + "/" + name + "x", work + "/" + name);
    EXPECT_EQ(PlayerOf(work, phone.device), before) << "a folder in the place of " << name;
  }
}

TEST_F(Store, AKilledServersDamagedFilesStillTellWhoIsWho) {
  Phone phone(*this), later(*this);
  phone.Login();
  Play(20);  // by now there is a copy
  // This player came after the copy was made.
  later.Login();
  TestFolder folder;
  std::string work = folder + "/work";
  // The server still runs, so the files are taken as a kill would leave them, with the write-ahead
  // log not yet merged.
  const Lies good = Stored();
  ASSERT_TRUE(good.contains("players.db-wal"));
  Lay(work, good);
  const std::string before = PlayerOf(work, phone.device), after = PlayerOf(work, later.device);
  EXPECT_NE(after, "nobody");
  // Only the id in front of the first space has to survive; a bad byte in the log may cost the
  // latest changes.
  auto idOf = [](const std::string& player) { return player.substr(0, player.find(' ')); };
  for (auto& [name, bytes] : good)
    for (size_t at = 0; at < bytes.size(); at += std::max<size_t>(1, bytes.size() / 41)) {
      Lies bad = good;
      bad[name][at] = char(bad[name][at] ^ 0x15);
      Lay(work, bad);
      ASSERT_EQ(idOf(PlayerOf(work, phone.device)), idOf(before)) << name << " at " << at;
    }
}

TEST_F(Store, WhatCanStillBeReadIsAddedToTheCopy) {
  Phone phone(*this), later(*this);
  phone.Login();
  Play(20);
  later.Login();
  // Moves all of the log into players.db, so that the damage below meets the only place where the
  // later player stands.
  server->database.Ask("PRAGMA wal_checkpoint(TRUNCATE)");
  Lies files = Stored();
  // The index of devices is hit: the rows themselves are whole.
  auto root = server->database.Ask("SELECT rootpage FROM sqlite_master WHERE name = 'sessionsOfPlayer'");
  // SQLite counts pages from 1, so with pages of 4096 bytes page 5 begins at 16,384. The 100 bytes
  // there include the page's header, without which the index can't be read.
  size_t page = size_t(root[0][0].Int() - 1) * 4096;
  files["players.db"].replace(page, 100, std::string(100, '\xFF'));
  TestFolder folder;
  Lay(folder + "/work", files);
  EXPECT_NE(PlayerOf(folder + "/work", later.device), "nobody") << "the copy didn't have them";
  EXPECT_NE(PlayerOf(folder + "/work", phone.device), "nobody");
}

TEST_F(Store, ABetIsInTheCopyAtOnce) {
  Phone phone(*this);
  phone.Login();
  phone.Connect();
  const int64_t coins = phone.Profile().coins;
  struct TableInit wish;
  wish.lobbyId = 1;
  phone.Emit(ESocketCallType::TableInit, ToTree(wish));
  Play(10);  // the match has begun; without it there would be no copy yet
  TestFolder folder;
  // With the main file ruined and no log beside it, the answer can come from the copy alone. It
  // must already lack the 100 coins of the bet.
  Lay(folder + "/work", {{"players.db", "ruined"}, {"players.db.copy", Stored()["players.db.copy"]}});
  EXPECT_THAT(PlayerOf(folder + "/work", phone.device), testing::EndsWith(" " + std::to_string(coins - 100)));
}

TEST_F(Store, AnOrderThatCameAfterTheServerEndedIsKept) {
  Phone phone(*this);
  phone.Login();
  server.reset();
  // Each round opens the database afresh: the first finds 2000 coins and adds one, the second must
  // find 2001 and not an older state from the copy.
  for (int i = 0; i < 2; ++i) {
    Database database(GameServer::DatabaseFile(data));
    Players players(database, [] { return 0; });
    auto player = *players.FindBy(Account::device, phone.device);
    EXPECT_EQ(player.profile.coins, 2000 + i);
    players.Book(player, {.coins = 1}, "an order");
  }
}

TEST_F(Store, IsForItsUserOnly) {
  Phone phone(*this);
  phone.Login();
  // Gives the copy time to be written, so that its rights are looked at too.
  Play(20);
  for (auto& name : Files::List(data)) {
    struct stat found {};
    ::stat((data + "/" + name).c_str(), &found);
    if (name.starts_with("players")) {
      // The mask leaves out the bits for the kind of file; what remains is reading and writing for
      // the owner.
      EXPECT_EQ(found.st_mode & 0777, 0600u) << name;
    }
  }
}

}  // namespace
