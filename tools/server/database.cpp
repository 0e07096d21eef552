#include "server/database.h"

#include <sqlite3.h>

#include "engine/core/values.h"

static sqlite3* open(const std::string& file) {
  sqlite3* base = nullptr;
  if (sqlite3_open(file.c_str(), &base) != SQLITE_OK)
    log_line(format_text("The database {} can't be opened: {}", file, sqlite3_errmsg(base)));
  return base;
}

Database::Database(const std::string& file) : _base(open(file), sqlite3_close) {
  tell("PRAGMA busy_timeout = 100");  // whoever runs the server writes in it, too
  tell("PRAGMA journal_mode = WAL");
  tell("PRAGMA synchronous = NORMAL");  // or all would wait for the disk at each change
  tell("PRAGMA foreign_keys = ON");
}

static thread_local int failed = 0;

std::vector<Database::Row> Database::ask(const std::string& sql, const std::vector<Value>& values) {
  std::vector<Row> rows;
  failed += !run(sql, values, &rows);
  return rows;
}

bool Database::tell(const std::string& sql, const std::vector<Value>& values) {
  const bool is_done = run(sql, values, nullptr);
  failed += !is_done;
  return is_done;
}

int Database::failures() {
  return failed;
}

bool Database::run(const std::string& sql, const std::vector<Value>& values, std::vector<Row>* rows) {
  sqlite3_stmt* prepared = nullptr;
  if (sqlite3_prepare_v2(_base.get(), sql.c_str(), -1, &prepared, nullptr) != SQLITE_OK) {
    log_line(format_text("The database doesn't understand: {}", sqlite3_errmsg(_base.get())));
    return false;
  }
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> question(prepared, sqlite3_finalize);
  for (int i = 0; i < int(values.size()); ++i) {
    const Value& value = values[size_t(i)];
    if (const auto* number = std::get_if<int64_t>(&value)) {
      sqlite3_bind_int64(prepared, i + 1, *number);
    } else {
      const std::string& text = std::get<std::string>(value);
      sqlite3_bind_text(prepared, i + 1, text.data(), int(text.size()), SQLITE_TRANSIENT);
    }
  }
  int step;
  while ((step = sqlite3_step(prepared)) == SQLITE_ROW) {
    if (!rows) continue;
    Row& row = rows->emplace_back();
    for (int column = 0; column < sqlite3_column_count(prepared); ++column) {
      const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(prepared, column));
      row.values.emplace_back(text ? text : "", size_t(sqlite3_column_bytes(prepared, column)));
    }
  }
  if (step != SQLITE_DONE && step != SQLITE_CONSTRAINT)  // the latter is an answer: somebody has that name
    log_line(format_text("The database can't be used: {}", sqlite3_errmsg(_base.get())));
  return step == SQLITE_DONE;
}
