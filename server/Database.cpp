/*
 * Opens the SQLite file, creates missing tables and runs the SQL that callers hand over. A file
 * that is damaged, or behind its copy, is replaced by that copy while the constructor runs.
 * Callers' statements go through Ask, which keeps them prepared; Note and Change build on it and
 * add a row count. Change also sets mustLast, which Secure turns into a sync of the log, at once
 * or after the COMMIT of InTransaction.
 */
#include "server/Database.h"

#include <sqlite3.h>

#include <filesystem>

#include "base/Files.h"
#include "base/Log.h"

namespace {

// Runs at every Open, hence IF NOT EXISTS; a column added here doesn't reach a file that already
// has the table. In the ledger, UNIQUE(player, once) stops a second row with the same text in
// once, while rows with a null there don't collide, as SQLite treats nulls as distinct.
constexpr const char* kTables = R"(
CREATE TABLE IF NOT EXISTS players(
  id TEXT PRIMARY KEY, number INTEGER UNIQUE, name TEXT, device TEXT UNIQUE, facebook TEXT UNIQUE,
  google TEXT UNIQUE, apple TEXT UNIQUE, state INTEGER, stateSince INTEGER, profile TEXT,
  coins INTEGER DEFAULT 0, gems INTEGER DEFAULT 0, bricks INTEGER DEFAULT 0, energies INTEGER DEFAULT 0,
  stars INTEGER DEFAULT 0, bStars INTEGER DEFAULT 0);
CREATE TABLE IF NOT EXISTS ledger(
  player TEXT, at INTEGER, reason TEXT, once TEXT, coins INTEGER, gems INTEGER, bricks INTEGER,
  energies INTEGER, stars INTEGER, bStars INTEGER, UNIQUE(player, once));
CREATE TABLE IF NOT EXISTS features(player TEXT, feature TEXT, record TEXT, PRIMARY KEY(player, feature));
CREATE TABLE IF NOT EXISTS sessions(
  id TEXT PRIMARY KEY, player TEXT, device TEXT, at INTEGER, isReplaced INTEGER DEFAULT 0);
CREATE INDEX IF NOT EXISTS sessionsOfPlayer ON sessions(player);
CREATE INDEX IF NOT EXISTS sessionsOfDevice ON sessions(device);
CREATE TABLE IF NOT EXISTS settings(name TEXT PRIMARY KEY, value TEXT);
CREATE TABLE IF NOT EXISTS letters(id INTEGER PRIMARY KEY, player TEXT, at INTEGER, kind TEXT, text TEXT);
CREATE INDEX IF NOT EXISTS lettersOfPlayer ON letters(player, kind);
CREATE TABLE IF NOT EXISTS tables(id TEXT PRIMARY KEY, state TEXT);
CREATE TABLE IF NOT EXISTS inputs(id TEXT PRIMARY KEY, inputs TEXT);
CREATE TABLE IF NOT EXISTS league(
  player TEXT, season INTEGER, badge INTEGER, bucket INTEGER, score INTEGER DEFAULT 0, bet INTEGER DEFAULT 0,
  rank INTEGER DEFAULT 0, PRIMARY KEY(player, season));
CREATE INDEX IF NOT EXISTS leagueGroups ON league(season, badge, bucket);
CREATE TABLE IF NOT EXISTS purchases(token TEXT PRIMARY KEY, player TEXT, at INTEGER, answer TEXT);
CREATE TABLE IF NOT EXISTS notices(player TEXT, event INTEGER);
CREATE TABLE IF NOT EXISTS friends(player TEXT, friend TEXT, PRIMARY KEY(player, friend));
CREATE TABLE IF NOT EXISTS friendRequests(player TEXT, asker TEXT, PRIMARY KEY(player, asker));
CREATE TABLE IF NOT EXISTS met(player TEXT, other TEXT, at INTEGER, seat TEXT, PRIMARY KEY(player, other));
CREATE TABLE IF NOT EXISTS messages(id TEXT PRIMARY KEY, player TEXT, at INTEGER, message TEXT);
CREATE INDEX IF NOT EXISTS messagesOfPlayer ON messages(player);
CREATE TABLE IF NOT EXISTS reports(player TEXT, reporter TEXT, at INTEGER, PRIMARY KEY(player, reporter));
CREATE TABLE IF NOT EXISTS referrals(
  newcomer TEXT PRIMARY KEY, inviter TEXT, place INTEGER, inviterBet INTEGER, newcomerBet INTEGER);
CREATE INDEX IF NOT EXISTS referralsOfInviter ON referrals(inviter);
CREATE TABLE IF NOT EXISTS answers(
  player TEXT, request TEXT, at INTEGER, answer TEXT, PRIMARY KEY(player, request));
)";

// How long a statement waits for a lock that another connection holds before it fails with a
// DatabaseError.
constexpr int kPatienceForOthers = 2000;  // milliseconds

}  // namespace

Database::Database(const std::string& path) : copy(path) {
  Files::MakeFolder(std::filesystem::path(path).parent_path().string());
  copy.MendAtRest();
  try {
    Open(path);
    // A file made anew has user_version 0, so if the copy's generation is 3, then 0 < 3 counts as
    // damage and the copy is used instead of an empty store.
    if (Ask("PRAGMA user_version")[0][0].Int() < copy.Generation())
      throw DatabaseError("it has lost what its copy still has", true);
  } catch (const DatabaseError& error) {
    // Needed on both ways out: the destructor doesn't run for a constructor that throws, and the
    // file must not be open while the copy takes its place.
    Close();
    if (!error.isDamaged) throw;
    Log::Error("{} is put aside: {}", path, error.what());
    copy.PutInPlace();
    // Outside the try, so a failure here leaves the constructor. Once it succeeds, the tables
    // exist for Salvage to work with.
    Open(path);
    copy.Salvage(connection);
  }
}

Database::~Database() {
  // Closing the last connection normally folds the log back into the main file, so this comes
  // before the copy is sealed.
  Close();
  copy.Seal();
}

void Database::Open(const std::string& path) {
  std::error_code error;
  // SQLite takes an empty file for a new database. Making it first lets the permissions be set
  // before anything is stored, and SQLite gives the log files that it creates later the same ones.
  // Failures to set them, as for a log that doesn't exist yet, end up in `error` and are passed
  // over.
  if (!std::filesystem::is_regular_file(path, error)) Files::Write(path, "", true);
  for (const char* part : {"", "-wal", "-shm"})  // only for the user who runs it
    std::filesystem::permissions(
        path + part, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, error);
  // Even a failed open usually leaves a connection to ask for the message. The content isn't read
  // yet, so damage shows in the statements below; this error isn't marked as damage, and the
  // constructor passes it on.
  if (sqlite3_open(path.c_str(), &connection) != SQLITE_OK)
    throw DatabaseError(path + ": " + (connection ? sqlite3_errmsg(connection) : "no memory"));
  sqlite3_busy_timeout(connection, kPatienceForOthers);
  // With its log beside the file, nothing that was answered is lost when the server is killed; Secure sees to
  // what must outlive a power cut.
  for (const char* sql : {"PRAGMA journal_mode=WAL", "PRAGMA synchronous=NORMAL", kTables})
    if (int result = sqlite3_exec(connection, sql, nullptr, nullptr, nullptr); result != SQLITE_OK)
      throw DatabaseError(sqlite3_errmsg(connection), result == SQLITE_NOTADB || result == SQLITE_CORRUPT);
  if (std::string found = Ask("PRAGMA integrity_check(1)")[0][0].Text(); found != "ok")
    throw DatabaseError(found, true);
}

void Database::Close() {
  // sqlite3_close refuses while prepared statements remain. The map must be emptied too, since the
  // constructor may open a second connection, for which the old statements are useless.
  for (auto& [sql, statement] : statements) sqlite3_finalize(statement);
  statements.clear();
  sqlite3_close(connection);
  connection = nullptr;
}

// Keeps one statement for each SQL text, so callers should bind values instead of writing them
// into the text, or the map grows with each value. After a failure the entry stays null and the
// next call tries again. Of several statements in one text, just the first is compiled.
sqlite3_stmt* Database::Prepared(const std::string& sql) {
  auto& statement = statements[sql];
  if (!statement &&
      sqlite3_prepare_v2(connection, sql.c_str(), int(sql.size()), &statement, nullptr) != SQLITE_OK)
    throw DatabaseError(sqlite3_errmsg(connection));
  return statement;
}

// Binds the values in order, the first to ?1, and collects the whole result before returning. The
// cached statement is therefore free again when the caller walks through the rows and asks
// something else.
std::vector<Database::Row> Database::Ask(const std::string& sql, const std::vector<Json>& values) {
  sqlite3_stmt* statement = Prepared(sql);
  for (size_t i = 0; i < values.size(); ++i) {
    int place = int(i) + 1;
    if (values[i].IsNull()) {
      sqlite3_bind_null(statement, place);
    } else if (values[i].IsText()) {
      std::string text = values[i].Text();
      // SQLITE_TRANSIENT makes SQLite take its own copy, as `text` is gone before the statement
      // runs.
      sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_TRANSIENT);
    } else {
      sqlite3_bind_int64(statement, place, values[i].IsBool() ? values[i].Bool() : values[i].Int());
    }
  }
  std::vector<Row> rows;
  int result;
  while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
    Row row;
    for (int column = 0; column < sqlite3_column_count(statement); ++column) {
      int type = sqlite3_column_type(statement, column);
      // Whatever is neither null nor a whole number comes back as text, a fraction of 1.5 as
      // "1.5".
      if (type == SQLITE_NULL)
        row.emplace_back();
      else if (type == SQLITE_INTEGER)
        row.emplace_back(int64_t(sqlite3_column_int64(statement, column)));
      else
        row.emplace_back(std::string(reinterpret_cast<const char*>(sqlite3_column_text(statement, column)),
                                     size_t(sqlite3_column_bytes(statement, column))));
    }
    rows.push_back(std::move(row));
  }
  // The message is saved first because the calls below may replace it. The reset must happen after
  // a failure too, or the cached statement could not be bound again; a reset alone keeps the
  // bindings, so they are cleared separately.
  std::string problem = result == SQLITE_DONE ? "" : sqlite3_errmsg(connection);
  sqlite3_reset(statement);
  sqlite3_clear_bindings(statement);
  if (!problem.empty()) throw DatabaseError(problem);
  return rows;
}

// SQLite's count belongs to the latest INSERT, UPDATE or DELETE, so this is meant for those. A row
// skipped by OR IGNORE counts as 0, which callers use to tell whether something was new.
int Database::Note(const std::string& sql, const std::vector<Json>& values) {
  Ask(sql, values);
  return sqlite3_changes(connection);
}

int Database::Change(const std::string& sql, const std::vector<Json>& values) {
  int changed = Note(sql, values);
  // Inside a transaction the flag waits for the COMMIT; syncing earlier would not cover it. A
  // statement that changed no row causes no sync.
  mustLast |= changed > 0;
  if (!isInTransaction) Secure();
  return changed;
}

void Database::Secure() {
  // Taking the flag back first means one sync for however many changes a transaction made.
  if (!std::exchange(mustLast, false)) return;
  sqlite3_file* log = nullptr;
  // With synchronous=NORMAL a commit in WAL mode reaches the log file without a sync, so the log
  // is fetched from SQLite and synced here. A failure is just logged, as the commit can no longer
  // be taken back.
  sqlite3_file_control(connection, "main", SQLITE_FCNTL_JOURNAL_POINTER, &log);
  if (log && log->pMethods && log->pMethods->xSync(log, SQLITE_SYNC_NORMAL) != SQLITE_OK)
    Log::Error("the disk may not keep what players were just told");
}

void Database::MakeCopy() {
  int64_t changes = sqlite3_total_changes64(connection);
  // The count starts at 0 with the connection and covers its own changes alone. If it has gone
  // from 0 to 12, the first call renews the copy; the next one finds 12 again and does nothing.
  if (std::exchange(copiedAt, changes) != changes) copy.Renew(connection);
}

void Database::InTransaction(const std::function<void()>& work) {
  // An inner call has no rollback of its own: if the outer work catches its exception and goes on,
  // what the inner one had changed is stored with the rest.
  if (isInTransaction) return work();
  // IMMEDIATE takes the write lock now, so waiting for another process happens before `work` has
  // read anything. If it fails, nothing has begun and nothing is counted as undone.
  Ask("BEGIN IMMEDIATE");
  isInTransaction = true;
  try {
    work();
    Ask("COMMIT");
    isInTransaction = false;
    Secure();
  } catch (...) {
    // The changes are about to disappear, so there is nothing left to sync.
    isInTransaction = mustLast = false;
    ++undone;
    // After some errors, such as a full disk, SQLite may have rolled back by itself. Another
    // ROLLBACK would then fail, and its exception would hide the first one.
    if (!sqlite3_get_autocommit(connection)) Ask("ROLLBACK");
    throw;
  }
}
