#pragma once

#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "base/Json.h"
#include "server/StoreCopy.h"

struct sqlite3;
struct sqlite3_stmt;

struct DatabaseError : std::runtime_error {
  explicit DatabaseError(const std::string& problem, bool isDamaged = false)
      : runtime_error(problem), isDamaged(isDamaged) {}
  bool isDamaged;  // the file, for good
};

// The server's store, an SQLite file. Values never become part of the SQL: they are bound to its question
// marks. What goes wrong is thrown as a DatabaseError.
class Database {
 public:
  using Row = std::vector<Json>;  // null, whole numbers and texts

  // A damaged file is put aside; its copy takes its place, with whatever can still be read.
  explicit Database(const std::string& path);
  ~Database();
  Database(const Database&) = delete;

  std::vector<Row> Ask(const std::string& sql, const std::vector<Json>& values = {});
  // Answers how many rows were changed. Once the transaction that it belongs to is over, it is on the disk.
  int Change(const std::string& sql, const std::vector<Json>& values = {});
  // The same for what may be lost when the power fails.
  int Note(const std::string& sql, const std::vector<Json>& values = {});
  // Stores all that `work` changes or, when it throws, nothing. One inside another is part of it.
  void InTransaction(const std::function<void()>& work);
  // How many transactions were rolled back: whoever remembers what was stored can't rely on it when this has
  // grown.
  int Undone() const { return undone; }
  // Renews the copy if anything has changed.
  void MakeCopy();
  // Grows when another process has changed something.
  int64_t ChangesByOthers() { return Ask("PRAGMA data_version")[0][0].Int(); }

 private:
  void Open(const std::string& path);
  void Close();
  void Secure();
  sqlite3_stmt* Prepared(const std::string& sql);

  sqlite3* connection = nullptr;
  std::map<std::string, sqlite3_stmt*> statements;
  bool isInTransaction = false, mustLast = false;
  int undone = 0;
  StoreCopy copy;
  int64_t copiedAt = 0;  // of all changes
};
