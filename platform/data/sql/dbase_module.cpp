#include "platform/data/sql/dbase_module.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <stdexcept>
#include <vector>

#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/text_tools.h"
#include "platform/data/engine/engine_api.h"

namespace quillbox {

namespace {

struct Column {
  std::string name;
  int type = 0;
  int decimals = 0;
  std::string declaration;
};

std::string Declaration(int type, int length, int decimals) {
  switch (type) {
    case kAdsLogical: return "LOGICAL";
    case kAdsNumeric: return "NUMERIC(" + std::to_string(length) + "," + std::to_string(decimals) + ")";
    case kAdsDate: return "DATE COLLATE MOMENT";
    case kAdsString: return "CHARACTER(" + std::to_string(length) + ")";
    case kAdsMemo: return "MEMO";
    case kAdsDouble:
    case kAdsCurrency: return "DOUBLE";
    case kAdsInteger: return "INTEGER";
    case kAdsTimeStamp: return "TIMESTAMP COLLATE MOMENT";
    default: return "BLOB";
  }
}

void Check(std::uint32_t code) {
  if (code == kAdsOk) return;
  std::string text;
  AdsGetLastError(code, text);
  throw std::runtime_error(text);
}

// A handle that closes itself, in a connection of its own: its changes can be taken back alone.
class OpenTable {
 public:
  explicit OpenTable(const std::string& name, std::uint32_t options) {
    Check(AdsConnect("", connection_));
    const std::uint32_t code = AdsOpenTable(connection_, name, "", kAdsCdx, kAdsAnsi, 0, 1, options, table_);
    if (code != kAdsOk) AdsDisconnect(connection_);
    Check(code);
  }
  ~OpenTable() { AdsDisconnect(connection_); }
  OpenTable(const OpenTable&) = delete;
  TAdsHandle Table() const { return table_; }
  TAdsHandle Connection() const { return connection_; }

 private:
  TAdsHandle connection_ = 0, table_ = 0;
};

struct VirtualTable : sqlite3_vtab {
  std::string name;
  std::vector<Column> columns;
  std::unique_ptr<OpenTable> writer;  // between the first change of a statement and its end
};

struct VirtualCursor : sqlite3_vtab_cursor {
  std::unique_ptr<OpenTable> reader;
  bool single = false;  // one record, by its number
  bool at_end = true;
  std::string text;
};

VirtualTable& TableOf(sqlite3_vtab* table) { return *static_cast<VirtualTable*>(table); }
VirtualCursor& CursorOf(sqlite3_vtab_cursor* cursor) { return *static_cast<VirtualCursor*>(cursor); }

// SQLite takes codes, not exceptions.
template <class Work>
int Guard(sqlite3_vtab* table, Work&& work) {
  try {
    work();
    return SQLITE_OK;
  } catch (const std::exception& e) {
    sqlite3_free(table->zErrMsg);
    table->zErrMsg = sqlite3_mprintf("%s", AnsiToUtf8(e.what()).c_str());
    return SQLITE_ERROR;
  }
}

std::vector<Column> ReadColumns(TAdsHandle table) {
  int count = 0;
  Check(AdsGetNumFields(table, count));
  std::vector<Column> columns(static_cast<std::size_t>(count));
  for (int i = 1; i <= count; ++i) {
    Column& column = columns[static_cast<std::size_t>(i) - 1];
    int length = 0;
    Check(AdsGetFieldName(table, i, column.name));
    Check(AdsGetFieldType(table, i, column.type));
    Check(AdsGetFieldLength(table, i, length));
    Check(AdsGetFieldDecimals(table, i, column.decimals));
    column.declaration = Declaration(column.type, length, column.decimals);
  }
  return columns;
}

std::string Quoted(const std::string& text, char quote) {
  std::string result(1, quote);
  for (const char c : text) result.append(c == quote ? 2 : 1, c);
  return result + quote;
}

int Connect(sqlite3* database, void*, int, const char* const* values, sqlite3_vtab** result, char** error) {
  auto table = std::make_unique<VirtualTable>();
  static_cast<sqlite3_vtab&>(*table) = {};
  try {
    const std::string argument = Utf8ToAnsi(values[3]);
    table->name = argument.substr(1, argument.size() - 2);
    table->columns = ReadColumns(OpenTable(table->name, kAdsReadOnly).Table());
    std::string declaration;
    for (const Column& column : table->columns)
      declaration +=
          (declaration.empty() ? "CREATE TABLE t(" : ",") + Quoted(column.name, '"') + " " + column.declaration;
    const int code = sqlite3_declare_vtab(database, (AnsiToUtf8(declaration) + ")").c_str());
    if (code != SQLITE_OK) return code;
  } catch (const std::exception& e) {
    *error = sqlite3_mprintf("%s", AnsiToUtf8(e.what()).c_str());
    return SQLITE_ERROR;
  }
  *result = table.release();
  return SQLITE_OK;
}

int Disconnect(sqlite3_vtab* table) {
  delete &TableOf(table);
  return SQLITE_OK;
}

// Only a record number helps; everything else is a pass over the table.
int BestIndex(sqlite3_vtab*, sqlite3_index_info* info) {
  info->estimatedCost = 1e6;
  for (int i = 0; i < info->nConstraint; ++i) {
    const auto& constraint = info->aConstraint[i];
    if (!constraint.usable || constraint.iColumn != -1 || constraint.op != SQLITE_INDEX_CONSTRAINT_EQ) continue;
    info->aConstraintUsage[i].argvIndex = 1;
    info->idxNum = 1;
    info->estimatedCost = 1;
    break;
  }
  return SQLITE_OK;
}

int Open(sqlite3_vtab* table, sqlite3_vtab_cursor** result) {
  return Guard(table, [&] {
    auto cursor = std::make_unique<VirtualCursor>();
    static_cast<sqlite3_vtab_cursor&>(*cursor) = {};
    cursor->reader = std::make_unique<OpenTable>(TableOf(table).name, kAdsReadOnly);
    *result = cursor.release();
  });
}

int Close(sqlite3_vtab_cursor* cursor) {
  delete &CursorOf(cursor);
  return SQLITE_OK;
}

int Filter(sqlite3_vtab_cursor* cursor, int by_number, const char*, int, sqlite3_value** values) {
  return Guard(cursor->pVtab, [&] {
    VirtualCursor& own = CursorOf(cursor);
    const TAdsHandle table = own.reader->Table();
    own.single = by_number != 0;
    if (own.single) {
      const sqlite3_int64 record = sqlite3_value_int64(values[0]);
      own.at_end =
          record < 1 || record > 0xFFFFFFFE || AdsGotoRecord(table, static_cast<std::uint32_t>(record)) != kAdsOk;
    } else {
      Check(AdsGotoTop(table));
      Check(AdsAtEOF(table, own.at_end));
    }
  });
}

int Next(sqlite3_vtab_cursor* cursor) {
  return Guard(cursor->pVtab, [&] {
    VirtualCursor& own = CursorOf(cursor);
    if (own.single) {
      own.at_end = true;
      return;
    }
    Check(AdsSkip(own.reader->Table(), 1));
    Check(AdsAtEOF(own.reader->Table(), own.at_end));
  });
}

int AtEnd(sqlite3_vtab_cursor* cursor) { return CursorOf(cursor).at_end; }

int RowId(sqlite3_vtab_cursor* cursor, sqlite3_int64* id) {
  return Guard(cursor->pVtab, [&] {
    std::uint32_t record = 0;
    Check(AdsGetRecordNum(CursorOf(cursor).reader->Table(), kAdsIgnoreFilters, record));
    *id = record;
  });
}

void GiveText(sqlite3_context* context, std::string_view text) {
  const std::string utf8 = AnsiToUtf8(TrimmedRight(text));
  sqlite3_result_text64(context, utf8.data(), utf8.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
}

// "2020-12-31 23:59:58": sorts and compares as time goes.
std::string StampText(TAdsHandle table, int field) {
  int length = 0, offset = 0;
  Check(AdsGetRecordLength(table, length));
  Check(AdsGetFieldOffset(table, field, offset));
  std::string image(static_cast<std::size_t>(length), ' '), day;
  Check(AdsGetRecord(table, image));
  std::int32_t stamp[2];
  std::memcpy(stamp, image.data() + offset, sizeof stamp);
  Check(AdsConvertJulianToString(stamp[0], day));
  const int seconds = stamp[1] / 1000;
  char text[64];
  std::snprintf(text, sizeof text, "%.4s-%.2s-%.2s %02d:%02d:%02d", day.c_str(), day.c_str() + 4, day.c_str() + 6,
                seconds / 3600, seconds / 60 % 60, seconds % 60);
  return text;
}

int GetColumn(sqlite3_vtab_cursor* cursor, sqlite3_context* context, int index) {
  return Guard(cursor->pVtab, [&] {
    if (sqlite3_vtab_nochange(context)) return;  // an UPDATE leaves this column alone
    VirtualCursor& own = CursorOf(cursor);
    const Column& column = TableOf(cursor->pVtab).columns[static_cast<std::size_t>(index)];
    const TAdsHandle table = own.reader->Table();
    bool empty = false;
    Check(AdsIsEmpty(table, index + 1, empty));
    if (empty) return sqlite3_result_null(context);
    std::string& text = own.text;
    Check(AdsGetField(table, index + 1, text));
    switch (column.type) {
      case kAdsLogical: return sqlite3_result_int(context, text.find_first_of("TtYy1") == 0);
      case kAdsDate:
        return GiveText(context, text.substr(0, 4) + "-" + text.substr(4, 2) + "-" + text.substr(6, 2));
      case kAdsNumeric:
        if (column.decimals == 0) return sqlite3_result_int64(context, std::strtoll(text.c_str(), nullptr, 10));
        [[fallthrough]];
      case kAdsDouble:
      case kAdsCurrency: return sqlite3_result_double(context, std::strtod(text.c_str(), nullptr));
      case kAdsInteger: return sqlite3_result_int(context, std::atoi(text.c_str()));
      case kAdsString:
      case kAdsMemo: return GiveText(context, text);
      case kAdsTimeStamp: return GiveText(context, StampText(table, index + 1));
      default: return sqlite3_result_blob64(context, text.data(), text.size(), SQLITE_TRANSIENT);
    }
  });
}

std::string FieldText(const Column& column, sqlite3_value* value) {
  const char* const bytes = reinterpret_cast<const char*>(sqlite3_value_text(value));
  const std::string text = Utf8ToAnsi({bytes ? bytes : "", static_cast<std::size_t>(sqlite3_value_bytes(value))});
  return column.type != kAdsLogical ? text : text == "0" || text == "F" || text == "false" ? "F" : "T";
}

// values[0]: the record that changes or goes; values[1]: its new number; then the columns.
int Update(sqlite3_vtab* table, int count, sqlite3_value** values, sqlite3_int64* id) {
  return Guard(table, [&] {
    VirtualTable& own = TableOf(table);
    if (!own.writer) throw std::runtime_error("The table \"" + own.name + "\" cannot be changed now.");
    const TAdsHandle writer = own.writer->Table();
    const bool existing = sqlite3_value_type(values[0]) != SQLITE_NULL;
    if (existing) Check(AdsGotoRecord(writer, static_cast<std::uint32_t>(sqlite3_value_int64(values[0]))));
    if (count == 1) return Check(AdsDeleteRecord(writer));
    if (!existing) Check(AdsAppendRecord(writer));
    for (int i = 2; i < count; ++i) {
      if (sqlite3_value_nochange(values[i])) continue;
      if (sqlite3_value_type(values[i]) == SQLITE_NULL)
        Check(AdsSetEmpty(writer, i - 1));
      else
        Check(AdsSetField(writer, i - 1, FieldText(own.columns[static_cast<std::size_t>(i) - 2], values[i])));
    }
    Check(AdsWriteRecord(writer));
    std::uint32_t record = 0;
    Check(AdsGetRecordNum(writer, kAdsIgnoreFilters, record));
    *id = record;
  });
}

int Begin(sqlite3_vtab* table) {
  return Guard(table, [&] {
    TableOf(table).writer = std::make_unique<OpenTable>(TableOf(table).name, 0);
    Check(AdsBeginTransaction(TableOf(table).writer->Connection()));
  });
}

int Commit(sqlite3_vtab* table) {
  if (TableOf(table).writer) AdsCommitTransaction(TableOf(table).writer->Connection());
  TableOf(table).writer.reset();
  return SQLITE_OK;
}

int Rollback(sqlite3_vtab* table) {
  if (TableOf(table).writer) AdsRollbackTransaction(TableOf(table).writer->Connection());
  TableOf(table).writer.reset();
  return SQLITE_OK;
}

constexpr sqlite3_module MakeModule() {
  sqlite3_module module{};
  module.iVersion = 1;
  module.xCreate = module.xConnect = Connect;
  module.xBestIndex = BestIndex;
  module.xDisconnect = module.xDestroy = Disconnect;
  module.xOpen = Open;
  module.xClose = Close;
  module.xFilter = Filter;
  module.xNext = Next;
  module.xEof = AtEnd;
  module.xColumn = GetColumn;
  module.xRowid = RowId;
  module.xUpdate = Update;
  module.xBegin = Begin;
  module.xCommit = Commit;
  module.xRollback = Rollback;
  return module;
}
constexpr sqlite3_module kModule = MakeModule();

// A day is equal to the midnight at which it begins.
int CompareMoments(void*, int length_a, const void* a, int length_b, const void* b) {
  const auto moment = [](const void* text, int length) {
    constexpr std::string_view kMidnight = " 00:00:00";
    std::string_view moment(static_cast<const char*>(text), static_cast<std::size_t>(length));
    if (moment.ends_with(kMidnight)) moment.remove_suffix(kMidnight.size());
    return moment;
  };
  return moment(a, length_a).compare(moment(b, length_b));
}

}  // namespace

void RegisterDbaseModule(sqlite3* database) {
  sqlite3_create_module(database, "dbase", &kModule, nullptr);
  sqlite3_create_collation(database, "MOMENT", SQLITE_UTF8, nullptr, CompareMoments);
}

std::string DeclareTable(const std::string& folder, const std::string& name) {
  std::string file = ExtractFilePath(name).empty() ? JoinPath(folder, name) : name;
  if (!FileExists(file)) file += ".DBF";
  if (!FileExists(file)) return {};
  return AnsiToUtf8("CREATE VIRTUAL TABLE " + Quoted(name, '"') + " USING dbase(" +
                    Quoted(ExpandFileName(file), '"') + ")");
}

}  // namespace quillbox
