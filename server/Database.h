#pragma once

#include <functional>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "base/Json.h"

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

  // A damaged file is put aside and a new one begun.
  explicit Database(const std::string& path);
  ~Database();
  Database(const Database&) = delete;

  std::vector<Row> Ask(const std::string& sql, const std::vector<Json>& values = {});
  // Answers how many rows were changed.
  int Change(const std::string& sql, const std::vector<Json>& values = {});
  // Stores all that `work` changes or, when it throws, nothing.
  void Whole(const std::function<void()>& work);
  // Grows when another process has changed something.
  int64_t ChangesByOthers() { return Ask("PRAGMA data_version")[0][0].Int(); }

 private:
  void Open(const std::string& path);
  void Close();
  sqlite3_stmt* Prepared(const std::string& sql);

  sqlite3* connection = nullptr;
  std::map<std::string, sqlite3_stmt*> statements;
  bool inWhole = false;
};
