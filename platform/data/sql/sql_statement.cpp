#include "platform/data/sql/sql_statement.h"

#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/data/engine/engine_error.h"
#include "platform/data/sql/dbase_module.h"
#include "platform/data/sql/sql_result.h"
#include "platform/data/sql/sql_text.h"

namespace quillbox {

namespace {

constexpr std::string_view kNoTable = "no such table: ";

// The table that a statement misses, empty when it failed for another reason.
std::string MissingTable(sqlite3* database) {
  const std::string message = sqlite3_errmsg(database);
  return message.starts_with(kNoTable) ? message.substr(kNoTable.size()) : std::string();
}

// These would change only the picture that SQLite has of the folder, or reach outside it.
int RefuseWhatReachesNoTable(void*, int action, const char*, const char*, const char*, const char*) {
  switch (action) {
    case SQLITE_ALTER_TABLE:
    case SQLITE_ATTACH:
    case SQLITE_CREATE_VIEW:
    case SQLITE_DROP_VTABLE: return SQLITE_DENY;
    default: return SQLITE_OK;
  }
}

sqlite3* NewDatabase() {
  sqlite3* database = nullptr;
  if (sqlite3_open(":memory:", &database) != SQLITE_OK) throw EngineError(kAdsSqlError, "SQL is not available.");
  return database;
}

}  // namespace

void CheckSyntax(std::string_view sql) {
  const std::unique_ptr<sqlite3, int (*)(sqlite3*)> database(NewDatabase(), sqlite3_close);
  sqlite3_stmt* query = nullptr;
  const std::string text = AnsiToUtf8(NumberParameters(sql));
  const int code = sqlite3_prepare_v2(database.get(), text.c_str(), -1, &query, nullptr);
  sqlite3_finalize(query);
  // A text that is not whole yet may still become a statement.
  if (code != SQLITE_OK && std::string_view(sqlite3_errmsg(database.get())).ends_with("syntax error"))
    FailSql(database.get());
}

SqlStatement::SqlStatement(std::string folder) : folder_(std::move(folder)), database_(NewDatabase()) {
  RegisterDbaseModule(database_.get());
  sqlite3_set_authorizer(database_.get(), RefuseWhatReachesNoTable, nullptr);
}

void SqlStatement::Prepare(std::string_view sql) {
  query_.reset();
  changed_rows_.reset();
  const std::string text = AnsiToUtf8(NumberParameters(sql));
  std::string last_missing;
  while (true) {
    sqlite3_stmt* query = nullptr;
    const char* rest = nullptr;
    if (sqlite3_prepare_v2(database_.get(), text.c_str(), -1, &query, &rest) == SQLITE_OK) {
      query_.reset(query);
      if (query) RefuseMore(rest);
      break;
    }
    // Tables become known when a statement names them.
    const std::string missing = MissingTable(database_.get());
    const std::string declaration = missing.empty() ? "" : DeclareTable(folder_, Utf8ToAnsi(missing));
    if (declaration.empty() || missing == last_missing) FailSql(database_.get());
    if (sqlite3_exec(database_.get(), declaration.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
      FailSql(database_.get());
    last_missing = missing;
  }
  if (!query_) throw EngineError(kAdsSqlError, "ERROR 7200: The SQL statement is empty. NativeError = 0;");
}

// Behind the statement there may be blanks, comments and semicolons.
void SqlStatement::RefuseMore(const char* rest) {
  while (*rest) {
    sqlite3_stmt* more = nullptr;
    const int code = sqlite3_prepare_v2(database_.get(), rest, -1, &more, &rest);
    sqlite3_finalize(more);
    if (code == SQLITE_OK && !more) continue;
    query_.reset();
    throw EngineError(
        kAdsSqlError,
        "ERROR 7200: The text holds more than one SQL statement. Run them one by one. NativeError = 0;");
  }
}

void SqlStatement::SetValue(int parameter, Value value, bool binary) {
  if (!query_) throw EngineError(kAdsBadStatement, "The statement has not been prepared.");
  sqlite3_stmt* const query = query_.get();
  int code = SQLITE_OK;
  if (const auto* number = std::get_if<double>(&value)) {
    code = sqlite3_bind_double(query, parameter, *number);
  } else if (const auto* integer = std::get_if<std::int64_t>(&value)) {
    code = sqlite3_bind_int64(query, parameter, *integer);
  } else if (const auto* text = std::get_if<std::string>(&value)) {
    const std::string bytes = binary ? *text : AnsiToUtf8(*text);
    code = binary
               ? sqlite3_bind_blob64(query, parameter, bytes.data(), bytes.size(), SQLITE_TRANSIENT)
               : sqlite3_bind_text64(query, parameter, bytes.data(), bytes.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
  } else {
    code = sqlite3_bind_null(query, parameter);
  }
  if (code != SQLITE_OK) FailSql(database_.get());
}

TAdsHandle SqlStatement::Execute() {
  if (!query_) throw EngineError(kAdsBadStatement, "The statement has not been prepared.");
  changed_rows_.reset();
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> turn(query_.get(), sqlite3_reset);
  if (sqlite3_column_count(query_.get()) > 0) return TableOfRows(query_.get());
  if (sqlite3_step(query_.get()) != SQLITE_DONE) FailSql(database_.get());
  changed_rows_ = static_cast<std::uint32_t>(sqlite3_changes(database_.get()));
  WriteCreatedTable();
  return 0;
}

// CREATE TABLE has made one in memory; it moves into the folder.
void SqlStatement::WriteCreatedTable() {
  sqlite3* const database = database_.get();
  const auto prepared = [database](const std::string& sql) {
    sqlite3_stmt* query = nullptr;
    if (sqlite3_prepare_v2(database, sql.c_str(), -1, &query, nullptr) != SQLITE_OK) FailSql(database);
    return std::unique_ptr<sqlite3_stmt, Finalize>(query);
  };
  auto found = prepared(
      "SELECT name, printf('\"%w\"', name) FROM sqlite_master WHERE type = 'table' AND rootpage > 0 "
      "AND name NOT LIKE 'sqlite%'");
  if (sqlite3_step(found.get()) != SQLITE_ROW) return;
  const std::string name = Utf8ToAnsi(reinterpret_cast<const char*>(sqlite3_column_text(found.get(), 0)));
  const std::string quoted = reinterpret_cast<const char*>(sqlite3_column_text(found.get(), 1));
  found.reset();

  const auto forget = [&] { sqlite3_exec(database, ("DROP TABLE " + quoted).c_str(), nullptr, nullptr, nullptr); };
  const std::string file = JoinPath(folder_, ExtractFileExt(name).empty() ? name + ".DBF" : name);
  try {
    if (!ExtractFilePath(name).empty() || FileExists(file))
      throw EngineError(
          kAdsSqlError,
          "ERROR 7200: The table \"" + name +
              "\" cannot be created: it needs a name without a folder that is not in use. NativeError = 0;");
    AdsCloseTable(TableOfRows(prepared("SELECT * FROM " + quoted).get(), file, RowsFile::Stays));
  } catch (...) {
    forget();
    throw;
  }
  forget();
}

std::uint32_t SqlStatement::ChangedRows() const {
  if (!changed_rows_) throw EngineError(kAdsNoRowCount, "The statement changed no rows.");
  return *changed_rows_;
}

}  // namespace quillbox
