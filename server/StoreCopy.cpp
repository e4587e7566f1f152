/*
 * Keeps a checksummed second copy beside a SQLite store and brings the store back from it. For a
 * closed store, Seal writes the copy and a hash, which MendAtRest compares before the next
 * opening; for an open one, Renew raises user_version and copies its image. When a store proves
 * damaged, PutInPlace moves it aside and puts the copy there, and then Salvage adds what the old
 * file still yields. Salvage depends on the `aside` path that PutInPlace sets and on the
 * `generation` from MendAtRest or Renew.
 */
#include "server/StoreCopy.h"

#include <sqlite3.h>

#include <filesystem>
#include <memory>
#include <vector>

#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/TwinFile.h"

namespace fs = std::filesystem;

namespace {

using Connection = std::unique_ptr<sqlite3, decltype(&sqlite3_close)>;
using Statement = std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)>;

Connection Open(const std::string& path) {
  sqlite3* opened = nullptr;
  // Without the flag to create it, a missing file stays missing instead of becoming an empty
  // store.
  sqlite3_open_v2(path.c_str(), &opened, SQLITE_OPEN_READWRITE, nullptr);
  // SQLite usually hands out a connection even when opening fails, and that one must be closed
  // too.
  return {opened, sqlite3_close};
}

// Empty when the store can't say it.
Statement Prepare(sqlite3* store, const std::string& sql) {
  sqlite3_stmt* statement = nullptr;
  sqlite3_prepare_v2(store, sql.c_str(), -1, &statement, nullptr);
  return {statement, sqlite3_finalize};
}

// Answers 0 also when the question fails, so a store too damaged to tell its user_version counts
// as the oldest.
int64_t AskNumber(sqlite3* store, const std::string& sql) {
  Statement statement = Prepare(store, sql);
  return statement && sqlite3_step(statement.get()) == SQLITE_ROW ? sqlite3_column_int64(statement.get(), 0)
                                                                  : 0;
}

// One finding is enough, hence the 1; a sound store answers a single row that says "ok".
bool IsSound(sqlite3* store) {
  Statement check = Prepare(store, "PRAGMA integrity_check(1)");
  return check && sqlite3_step(check.get()) == SQLITE_ROW &&
         reinterpret_cast<const char*>(sqlite3_column_text(check.get(), 0)) == std::string("ok");
}

// SQLite's header has it in four bytes, the highest first.
int64_t GenerationOf(const std::string& bytes) {
  constexpr size_t kUserVersion = 60;
  int64_t generation = 0;
  // Bytes 0, 0, 1, 2 make 258. The cast keeps a byte above 127 from turning negative and spoiling
  // the higher ones.
  for (size_t i = kUserVersion; i < kUserVersion + 4 && i < bytes.size(); ++i)
    generation = generation << 8 | uint8_t(bytes[i]);
  return generation;
}

// What a damaged page makes of a record is rarely JSON.
bool HoldsTogether(sqlite3_stmt* row) {
  for (int i = 0; i < sqlite3_column_count(row); ++i) {
    if (sqlite3_column_type(row, i) != SQLITE_TEXT) continue;
    std::string text(reinterpret_cast<const char*>(sqlite3_column_text(row, i)),
                     size_t(sqlite3_column_bytes(row, i)));
    if (text.starts_with('{') && !Json::Parse(text)) return false;
  }
  return true;
}

// A table and its indexes hold the same twice: a row that can't be found by what it says is damaged.
bool IsFoundByIndex(sqlite3* from, sqlite3_stmt* row) {
  for (int i = 1; i < sqlite3_column_count(row); ++i) {
    std::string name = sqlite3_column_name(row, i);
    bool isUnique =
        name == "id" || name == "device" || name == "facebook" || name == "google" || name == "apple";
    // NULL equals nothing in SQL, so looking it up would make a good row seem damaged.
    if (!isUnique || sqlite3_column_type(row, i) == SQLITE_NULL) continue;
    Statement find = Prepare(from, "SELECT rowid FROM players WHERE " + name + " = ?");
    if (!find) return false;
    sqlite3_bind_value(find.get(), 1, sqlite3_column_value(row, i));
    bool isFound = sqlite3_step(find.get()) == SQLITE_ROW &&
                   sqlite3_column_int64(find.get(), 0) == sqlite3_column_int64(row, 0);
    if (!isFound) return false;
  }
  return true;
}

// Reads from both ends up to what can't be read.
int CopyTable(sqlite3* from, sqlite3* into, const std::string& table) {
  int copied = 0;
  // If the forward pass reads nothing, this lowest number lets the backward pass take the rows
  // down to the start.
  int64_t furthest = INT64_MIN;
  // With rows 1 to 9 and an unreadable 5, the first pass copies 1 to 4 and the second 9 down to 6.
  // If the second gets past the gap, it stops at the furthest row of the first, so that no row is
  // copied twice.
  for (bool isForward : {true, false}) {
    Statement row =
        Prepare(from, "SELECT rowid, * FROM " + table + " ORDER BY rowid" + (isForward ? "" : " DESC"));
    if (!row) return copied;
    std::string places = "?", columns = sqlite3_column_name(row.get(), 0);
    // Positions of the columns to copy; the parameters of the INSERT follow the same order.
    std::vector<int> taken = {0};
    for (int i = 1; i < sqlite3_column_count(row.get()); ++i) {
      std::string name = sqlite3_column_name(row.get(), i);
      if (name == sqlite3_column_name(row.get(), 0)) continue;  // the row's number by another name
      taken.push_back(i);
      places += ", ?";
      columns += ", " + name;
    }
    while (sqlite3_step(row.get()) == SQLITE_ROW) {
      int64_t id = sqlite3_column_int64(row.get(), 0);
      if (isForward)
        furthest = id;
      else if (id <= furthest)
        break;
      // A row that passes the checks is newer than the copy's and replaces it. A doubtful one only
      // fills a gap, so it can't overwrite a good row from the copy.
      bool isTrusted = HoldsTogether(row.get()) && (table != "players" || IsFoundByIndex(from, row.get()));
      Statement put = Prepare(into, std::string("INSERT OR ") + (isTrusted ? "REPLACE" : "IGNORE") +
                                        " INTO " + table + "(" + columns + ") VALUES(" + places + ")");
      if (!put) return copied;
      for (size_t i = 0; i < taken.size(); ++i)
        sqlite3_bind_value(put.get(), int(i) + 1, sqlite3_column_value(row.get(), taken[i]));
      copied += sqlite3_step(put.get()) == SQLITE_DONE;
    }
  }
  return copied;
}

}  // namespace

std::optional<std::string> StoreCopy::Read() const {
  auto text = Files::Read(path + ".copy");
  return text ? TwinFile::Checked(*text) : std::nullopt;
}

void StoreCopy::Write(std::string_view bytes) const {
  Files::Write(path + ".copy", TwinFile::WithSum(bytes), true);
}

// Also an empty one: somebody may have the store open, and then nobody else may open and close its file.
bool StoreCopy::HasLog() const {
  return Files::Has(path + "-wal");
}

void StoreCopy::PutAside() {
  aside = path + ".damaged";
  // If "x.damaged" exists, the next is "x.damaged2", so earlier damaged files are kept.
  for (int i = 2; Files::Has(aside); ++i) aside = path + ".damaged" + std::to_string(i);
  std::error_code error;
  fs::rename(path, aside, error);
  // The log may hold changes that aren't in the file yet, and SQLite finds it by the file's name,
  // so it moves along. Left behind, it would lie beside the copy that takes the store's place. The
  // -shm file is only an index of the log and can be rebuilt.
  fs::rename(path + "-wal", aside + "-wal", error);
  fs::remove(path + "-shm", error);
}

void StoreCopy::MendAtRest() {
  auto copy = Read();
  generation = copy ? GenerationOf(*copy) : 0;
  std::string seal = path + ".sum";
  auto sum = Files::Read(seal);
  std::error_code error;
  bool isGone = !fs::is_regular_file(path, error);
  // A difference counts only against a seal and without a log: a log means that the store wasn't
  // closed for good, and then changes are expected.
  bool hasChanged = !isGone && sum && !HasLog() && Sha256(Files::Read(path).value_or("")) != *sum;
  // For a missing store, a copy that holds is enough. A changed one is replaced only when the copy
  // has exactly the sealed content, so an older copy can't push out newer data.
  if (copy && (isGone || (hasChanged && Sha256(*copy) == *sum))) {
    Log::Error("{} was damaged while nobody used it; its copy takes its place", path);
    PutAside();
    Files::Write(path, *copy, true);
  }
  Files::Remove(seal);  // from now on it changes
}

void StoreCopy::PutInPlace() {
  PutAside();
  // Without a copy that holds, nothing is left at the path, and the store has to begin anew.
  if (auto copy = Read()) Files::Write(path, *copy, true);
}

void StoreCopy::Salvage(sqlite3* into) const {
  Connection damaged = Open(aside);
  // Equal numbers still go on: the store may have taken in rows since the copy with that number
  // was made.
  if (AskNumber(damaged.get(), "PRAGMA user_version") < generation) return;  // the copy has all of it
  std::vector<std::string> tables;
  Statement names = Prepare(
      into, "SELECT name FROM sqlite_master WHERE type = 'table' AND name NOT LIKE 'sqlite%' ORDER BY name");
  while (sqlite3_step(names.get()) == SQLITE_ROW)
    tables.push_back(reinterpret_cast<const char*>(sqlite3_column_text(names.get(), 0)));
  // The names are gathered and their statement is closed before writing begins, so no read of
  // `into` is open meanwhile.
  names.reset();
  // One transaction for all tables, which spares a commit for each row.
  sqlite3_exec(into, "BEGIN", nullptr, nullptr, nullptr);
  int rows = 0;
  for (auto& table : tables) rows += CopyTable(damaged.get(), into, table);
  sqlite3_exec(into, "COMMIT", nullptr, nullptr, nullptr);
  Log::Warning("{} rows could still be read from {}", rows, aside);
}

void StoreCopy::Renew(sqlite3* store) {
  if (!IsSound(store)) return Log::Error("{} is damaged; its copy stays as it is", path);
  // Takes the higher of both, so the number never falls: a generation of 7 and a store at 5 give
  // 8. It is written before the store is serialized, so that the copy carries it too.
  int64_t next = std::max(generation, AskNumber(store, "PRAGMA user_version")) + 1;
  sqlite3_exec(store, ("PRAGMA user_version = " + std::to_string(next)).c_str(), nullptr, nullptr, nullptr);
  sqlite3_wal_checkpoint_v2(store, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
  sqlite3_int64 size = 0;
  std::unique_ptr<unsigned char, decltype(&sqlite3_free)> bytes(sqlite3_serialize(store, "main", &size, 0),
                                                                sqlite3_free);
  // `generation` stays as it was, since it tells the number of the copy that really exists.
  if (!bytes) return;
  Write({reinterpret_cast<char*>(bytes.get()), size_t(size)});
  generation = next;
}

void StoreCopy::Seal() const {
  if (HasLog()) return;  // somebody else still has it open
  auto bytes = Files::Read(path);
  if (!bytes) return;
  Write(*bytes);
  // Written after the copy, so a seal is there only once the copy it describes is. An end between
  // the two leaves no seal, and MendAtRest then compares nothing.
  Files::Write(path + ".sum", Sha256(*bytes), true);
}
