#include <cstring>

#include "platform/data/engine/api/api_call.h"
#include "platform/data/engine/api/connection.h"
#include "platform/data/sql/sql_statement.h"

namespace quillbox {

namespace {

SqlStatement& Statement(TAdsHandle handle) { return static_cast<SqlStatement&>(Resolve<StatementObject>(handle)); }

// Settings for the tables of a statement: every one is opened as its file asks for.
std::uint32_t Accept(TAdsHandle statement) {
  return Call([&] { Statement(statement); });
}

std::string IsoDate(std::int32_t julian) {
  std::string day;
  if (AdsConvertJulianToString(julian, day) != kAdsOk)
    throw EngineError(kAdsBadArgument, "The date is out of range.");
  return day.insert(6, "-").insert(4, "-");
}

std::string IsoTime(std::int32_t ms) {
  char text[32];
  std::snprintf(text, sizeof text, "%02d:%02d:%02d", ms / 3600000 % 24, ms / 60000 % 60, ms / 1000 % 60);
  return text;
}

}  // namespace

std::uint32_t AdsCreateSQLStatement(TAdsHandle connection, TAdsHandle& statement) {
  return Call(
      [&] { statement = Handles().Add(std::make_unique<SqlStatement>(Resolve<Connection>(connection).folder)); });
}

std::uint32_t AdsCloseSQLStatement(TAdsHandle statement) {
  return Call([&] {
    Statement(statement);
    Handles().Close(statement);
  });
}

std::uint32_t AdsGetSQLStmtParams(std::string_view sql) {
  return Call([&] { CheckSyntax(sql); });
}

std::uint32_t AdsStmtSetTableLockType(TAdsHandle statement, int) { return Accept(statement); }
std::uint32_t AdsStmtSetTableCharType(TAdsHandle statement, int) { return Accept(statement); }
std::uint32_t AdsStmtSetTableRights(TAdsHandle statement, int) { return Accept(statement); }
std::uint32_t AdsStmtSetTableReadOnly(TAdsHandle statement, int) { return Accept(statement); }
std::uint32_t AdsStmtSetTableType(TAdsHandle statement, int) { return Accept(statement); }
std::uint32_t AdsStmtConstrainUpdates(TAdsHandle statement, int) { return Accept(statement); }
std::uint32_t AdsStmtReadAllColumns(TAdsHandle statement, int) { return Accept(statement); }

std::uint32_t AdsPrepareSQL(TAdsHandle statement, std::string_view sql) {
  return Call([&] { Statement(statement).Prepare(sql); });
}

std::uint32_t AdsSetString(TAdsHandle statement, int parameter, std::string_view value) {
  return Call([&] { Statement(statement).SetValue(parameter, std::string(value)); });
}

// A text would be greater than every number that is computed.
std::uint32_t AdsSetInteger(TAdsHandle statement, int parameter, std::int64_t value) {
  return Call([&] { Statement(statement).SetValue(parameter, value); });
}

std::uint32_t AdsSetDouble(TAdsHandle statement, int parameter, double value) {
  return Call([&] { Statement(statement).SetValue(parameter, value); });
}

std::uint32_t AdsSetLogical(TAdsHandle statement, int parameter, bool value) {
  return Call([&] { Statement(statement).SetValue(parameter, std::int64_t{value}); });
}

std::uint32_t AdsSetJulian(TAdsHandle statement, int parameter, std::int32_t julian) {
  return Call([&] { Statement(statement).SetValue(parameter, IsoDate(julian)); });
}

std::uint32_t AdsSetMilliseconds(TAdsHandle statement, int parameter, std::int32_t ms) {
  return Call([&] { Statement(statement).SetValue(parameter, IsoTime(ms)); });
}

std::uint32_t AdsSetTimeStampRaw(TAdsHandle statement, int parameter, std::span<const char> julian_and_ms) {
  return Call([&] {
    std::int32_t parts[2] = {};
    if (julian_and_ms.size() != sizeof parts) throw EngineError(kAdsBadArgument, "A time stamp has 8 bytes.");
    std::memcpy(parts, julian_and_ms.data(), sizeof parts);
    Statement(statement).SetValue(parameter, IsoDate(parts[0]) + " " + IsoTime(parts[1]));
  });
}

std::uint32_t AdsSetBinary(TAdsHandle statement, int parameter, int, std::string_view value) {
  return Call([&] { Statement(statement).SetValue(parameter, std::string(value), true); });
}

std::uint32_t AdsExecuteSQL(TAdsHandle statement, TAdsHandle& cursor) {
  return Call([&] { cursor = Statement(statement).Execute(); });
}

std::uint32_t AdsSqlPeekStatement(TAdsHandle cursor, bool& live) {
  return Call([&] {
    Resolve<Cursor>(cursor);
    live = false;  // the rows are copies
  });
}

}  // namespace quillbox
