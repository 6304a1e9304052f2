#include "platform/data/sql/sql_result.h"

#include <algorithm>
#include <string>
#include <vector>

#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/data/engine/api/handles.h"
#include "platform/data/engine/cursor.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

namespace {

constexpr std::size_t kLongestStored = 10;  // name in a file

struct ResultColumn {
  std::string name, stored_name, declaration;
  std::vector<std::string> values;
  bool numbers = true, integers = true;  // as far as the values go
  std::size_t longest = 1;
};

// The name, cut to that length, with a number when another column has it.
std::string Single(const std::string& name, std::size_t longest, std::string ResultColumn::*kind,
                   const std::vector<ResultColumn>& others) {
  std::string result = name.substr(0, longest);
  const auto taken = [&] {
    return std::any_of(others.begin(), others.end(), [&](const ResultColumn& c) { return c.*kind == result; });
  };
  for (int number = 2; taken(); ++number) {
    const std::string digits = std::to_string(number);
    result = name.substr(0, longest - digits.size()) + digits;
  }
  return result;
}

// Letters and digits, each name once.
std::string FieldName(const char* name, const std::vector<ResultColumn>& others) {
  std::string result = AnsiUpperCase(Utf8ToAnsi(name ? name : ""));
  std::erase_if(result, [](char c) { return c != '_' && !IsDigit(c) && !IsCharAlpha(c); });
  if (result.empty() || IsDigit(result[0])) result.insert(0, "F_");
  return Single(result, std::string::npos, &ResultColumn::name, others);
}

std::string FieldSpec(const ResultColumn& column) {
  const std::string& type = column.declaration;
  const std::size_t open = type.find('('), close = type.find(')');
  const std::string size = open == std::string::npos ? "" : type.substr(open + 1, close - open - 1);
  if (type == "LOGICAL") return ",L,1,0;";
  if (type == "DATE") return ",D,8,0;";
  if (type == "TIMESTAMP") return ",TIMESTAMP,8,0;";
  if ((type.starts_with("NUMERIC") || type.starts_with("DECIMAL")) && !size.empty()) return ",N," + size + ";";
  if (type.find("CHAR") != std::string::npos && !size.empty()) return ",C," + size + ",0;";
  if (type == "MEMO" || type == "BLOB" || column.longest > 254) return ",M,10,0;";
  if (column.values.empty() && (type == "TEXT" || type.find("CHAR") != std::string::npos)) return ",M,10,0;";
  if (type == "DOUBLE" || type == "REAL" || type == "FLOAT") return ",DOUBLE,8,0;";
  if (column.numbers) return column.integers ? ",INTEGER,4,0;" : ",DOUBLE,8,0;";
  return ",C," + std::to_string(column.longest) + ",0;";
}

void ReadRow(sqlite3_stmt* query, std::vector<ResultColumn>& columns) {
  for (std::size_t i = 0; i < columns.size(); ++i) {
    ResultColumn& column = columns[i];
    const int index = static_cast<int>(i), kind = sqlite3_column_type(query, index);
    const char* const bytes = static_cast<const char*>(sqlite3_column_blob(query, index));
    std::string value(bytes ? bytes : "", static_cast<std::size_t>(sqlite3_column_bytes(query, index)));
    if (kind != SQLITE_BLOB) value = Utf8ToAnsi(value);
    if (column.declaration == "LOGICAL" && kind != SQLITE_NULL) value = value == "0" ? "F" : "T";
    column.numbers &= kind == SQLITE_INTEGER || kind == SQLITE_FLOAT || kind == SQLITE_NULL;
    column.integers &= kind != SQLITE_FLOAT && std::abs(sqlite3_column_double(query, index)) < 2147483647;
    column.longest = std::max(column.longest, value.size());
    column.values.push_back(std::move(value));
  }
}

void CheckEngine(std::uint32_t code) {
  std::string text;
  if (code == kAdsOk) return;
  AdsGetLastError(code, text);
  throw EngineError(code, text);
}

}  // namespace

void FailSql(sqlite3* database) {
  throw EngineError(kAdsSqlError, "ERROR 7200: The SQL statement failed. NativeError = " +
                                      std::to_string(sqlite3_errcode(database)) + "; " +
                                      Utf8ToAnsi(sqlite3_errmsg(database)));
}

TAdsHandle TableOfRows(sqlite3_stmt* query, const std::string& name, RowsFile file) {
  std::vector<ResultColumn> columns;
  for (int i = 0; i < sqlite3_column_count(query); ++i) {
    ResultColumn column;
    column.name = FieldName(sqlite3_column_name(query, i), columns);
    if (file == RowsFile::Stays && column.name.size() > kLongestStored)
      throw EngineError(kAdsSqlError, "ERROR 7200: The column name \"" + column.name +
                                          "\" is too long: a table holds names of up to 10 characters. "
                                          "NativeError = 0;");
    column.stored_name = Single(column.name, kLongestStored, &ResultColumn::stored_name, columns);
    const char* const declaration = sqlite3_column_decltype(query, i);
    column.declaration = UpperCase(declaration ? declaration : "");
    columns.push_back(std::move(column));
  }
  int code = 0;
  while ((code = sqlite3_step(query)) == SQLITE_ROW) ReadRow(query, columns);
  if (code != SQLITE_DONE) FailSql(sqlite3_db_handle(query));

  std::string fields;
  for (const ResultColumn& column : columns) fields += column.stored_name + FieldSpec(column);
  TAdsHandle table = 0;
  CheckEngine(AdsCreateTable(0, name, "", kAdsCdx, kAdsAnsi, 0, 1, 0, fields, table));
  for (std::size_t row = 0; row < columns[0].values.size(); ++row) {
    CheckEngine(AdsAppendRecord(table));
    for (std::size_t i = 0; i < columns.size(); ++i)
      CheckEngine(AdsSetField(table, static_cast<int>(i) + 1, columns[i].values[row]));
    CheckEngine(AdsWriteRecord(table));
  }
  CheckEngine(AdsGotoTop(table));
  Table& data = Resolve<Cursor>(table).Data();
  for (std::size_t i = 0; i < columns.size(); ++i) data.NameField(static_cast<int>(i), columns[i].name);
  return table;
}

TAdsHandle TableOfRows(sqlite3_stmt* query) {
  const std::string name = TempFileName("rows", ".DBF");
  const TAdsHandle table = TableOfRows(query, name, RowsFile::Passing);
  for (const char* extension : {".DBF", ".FPT"}) DeleteFile(ChangeFileExt(name, extension));
  return table;
}

}  // namespace quillbox
