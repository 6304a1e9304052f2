#include "tableaccess/query.h"

#include <cmath>
#include <cstring>

#include "platform/base/filer.h"
#include "platform/base/reference_property.h"
#include "tableaccess/connection.h"
#include "tableaccess/shared_connections.h"

namespace quillbox {

TAdsQuery::TAdsQuery(TComponent* owner) : TAdsExtendedDataSet(owner), params_(this), link_(*this) {
  sql_.OnChange = [this](TObject*) { QueryChanged(); };
}

TAdsQuery::~TAdsQuery() {
  Destroying();
  CloseStatement();
}

const ClassInfo& TAdsQuery::Info() {
  using T = TAdsQuery;
  static const ClassInfo info =
      ClassTable<T>("TAdsQuery", TAdsDataSet::Info())
          .Field("ReadAllColumns", &T::ReadAllColumns, false)
          .Field("Constrained", &T::Constrained, false)
          .Field("ParamCheck", &T::ParamCheck, true)
          .Field("RequestLive", &T::RequestLive, false)
          .Object("SQL", &T::SQL)
          .Object("Params", &T::Params)
          .Add(Reference<T, TDataSource>("DataSource", &T::GetDataSource, &T::SetDataSource))
          .Enumeration("SourceTableType", {"ttAdsCDX", "ttAdsNTX", "ttAdsADT", "ttAdsDefault"},
                       &T::GetSourceTableType, &T::SetSourceTableType, ttAdsADT);
  return info;
}
const ClassInfo& TAdsQuery::Class() const { return Info(); }

void TAdsQuery::DefineProperties(TFiler& filer) {
  TAdsExtendedDataSet::DefineProperties(filer);
  filer.DefineBinaryProperty(
      "Data", [this](TStream& stream) { stored_statement_ = stream.ReadToEnd(); },
      [this](TStream& stream) { stream.WriteText(stored_statement_); }, !stored_statement_.empty());
  // Older forms have it.
  filer.DefineProperty(
      "WaitCursor", [](TReader& reader) { reader.SkipValue(); }, {}, false);
}

// ---- The statement ----

void TAdsQuery::SetSQL(const TStrings& lines) {
  if (lines.GetTextStr() == sql_.GetTextStr()) return;
  Close();
  sql_.BeginUpdate();
  sql_.Assign(lines);
  sql_.EndUpdate();
}

void TAdsQuery::QueryChanged() {
  const std::string text = sql_.GetTextStr();
  Check(AdsGetSQLStmtParams(text));
  TParams params;
  if (ParamCheck)
    CreateParamsFromSQL(text, params, prepared_sql_);
  else
    prepared_sql_ = text;
  if (Loading()) return;  // the parameters are read, too
  Close();
  stored_statement_.clear();
  if (!ParamCheck) return DataEvent(TDataEvent::PropertyChange);
  params.AssignValues(params_);
  params_.Assign(params);
}

void TAdsQuery::SetDataSource(TDataSource* source) {
  if (source && source->IsLinkedTo(this)) Raise("Circular Data Link");
  link_.SetDataSource(source);
}

void TAdsQuery::RefreshFromMaster() {
  if (!GetActive()) return;
  DisableControls();
  try {
    if (link_.Active() && link_.DataSet()->State() != TDataSetState::SetKey) {
      Close();
      Open();
    }
  } catch (...) {
    EnableControls();
    throw;
  }
  EnableControls();
}

void TAdsQuery::SetDatabaseName(const std::string& name) {
  SetAdsConnection(nullptr);
  const std::string before = GetDatabaseName();
  TAdsExtendedDataSet::SetDatabaseName(name);
  if (name != before && folder_connection_) CloseStatement();
}

void TAdsQuery::SetTableType(TAdsTableTypes type) {
  if (type == ttAdsNTX && !(GetAdsConnection() && GetAdsConnection()->IsDictionaryConnection())) {
    Raise("The TAdsQuery component does not support the NTX table type");
  }
  TAdsExtendedDataSet::SetTableType(type);
}

void TAdsQuery::CloseStatement() {
  if (statement_) AdsCloseSQLStatement(statement_);
  statement_ = folder_connection_ = 0;
}

void TAdsQuery::DropConnectionHandles() { statement_ = folder_connection_ = 0; }

void TAdsQuery::PrepareHandle() {
  constexpr int kStatement = 4;
  int type = 0;
  if (statement_ && AdsGetHandleType(statement_, type) == kAdsOk && type == kStatement) return;
  statement_ = 0;
  if (GetDatabaseName().empty() && !GetAdsConnection()) {
    Raise("The DatabaseName property has not been assigned a value.");
  }
  TAdsHandle connection = EngineConnection();
  if (!connection) connection = folder_connection_ = TDynamicConnList::Shared().FindOrAdd(GetDatabasePath());
  if (!connection) Raise("Internal Error: invalid connection handle.");
  Check(AdsCreateSQLStatement(connection, statement_));
}

// ---- Running it ----

void TAdsQuery::BindParams() {
  const TDataSet* const master = link_.Active() ? link_.DataSet() : nullptr;
  for (int i = 0; i < params_.Count(); ++i) {
    TParam param(nullptr);
    param.Assign(params_[i]);
    if (master && !param.Bound) {
      if (const TField* const field = master->FindField(param.GetName())) param.AssignField(*field);
    }
    const int number = i + 1;
    const double days = param.GetDataType() >= ftDate && param.GetDataType() <= ftDateTime ? param.GetAsFloat() : 0;
    const auto julian = static_cast<std::int32_t>(std::floor(days)) + 2415019;
    const auto milliseconds =
        static_cast<std::int32_t>(std::lround((days - std::floor(days)) * kMillisecondsPerDay));
    if (param.IsNull()) {
      Check(AdsSetEmpty(statement_, number));
      continue;
    }
    switch (param.GetDataType()) {
      case ftUnknown:
        Raise("The field named: '" + param.GetName() + "' has the DataType of ftUnknown, which is invalid.");
      case ftSmallint:
      case ftInteger:
      case ftWord:
      case ftAutoInc:
        Check(AdsSetInteger(statement_, number, static_cast<std::int64_t>(param.GetAsFloat())));
        break;
      case ftString:
      case ftMemo:
      case ftFmtMemo: Check(AdsSetString(statement_, number, param.GetAsString())); break;
      case ftBCD:
      case ftFloat:
      case ftCurrency: Check(AdsSetDouble(statement_, number, param.GetAsFloat())); break;
      case ftBoolean: Check(AdsSetLogical(statement_, number, param.GetAsFloat() != 0)); break;
      case ftDate: Check(AdsSetJulian(statement_, number, julian)); break;
      case ftTime: Check(AdsSetMilliseconds(statement_, number, milliseconds)); break;
      case ftDateTime: {
        char raw[8];
        std::memcpy(raw, &julian, 4);
        std::memcpy(raw + 4, &milliseconds, 4);
        Check(AdsSetTimeStampRaw(statement_, number, raw));
        break;
      }
      case ftBytes:
      case ftVarBytes:
      case ftBlob:
      case ftGraphic: Check(AdsSetBinary(statement_, number, kAdsBinary, param.GetAsString())); break;
      default: Raise("The field named: '" + param.GetName() + "' has a DataType that is not supported.");
    }
  }
}

TAdsHandle TAdsQuery::ExecuteStatement() {
  CheckInactive();
  PrepareHandle();
  const TAdsTableOptions& wanted = AdsTableOptions();
  const bool live = RequestLive && !(GetAdsConnection() && GetAdsConnection()->ReadOnly);
  const auto one_or_two = [](bool one) { return one ? 1 : 2; };
  Check(AdsStmtSetTableLockType(statement_, wanted.GetAdsLockType() == TAdsLockTypes::Proprietary
                                                ? kAdsProprietaryLocking
                                                : kAdsCompatibleLocking));
  Check(AdsStmtSetTableCharType(statement_, wanted.GetAdsCharType() == TAdsCharTypes::ANSI ? kAdsAnsi : kAdsOem));
  Check(AdsStmtSetTableRights(statement_, one_or_two(wanted.GetAdsRightsCheck())));
  Check(AdsStmtSetTableReadOnly(statement_, one_or_two(!live)));
  Check(AdsStmtSetTableType(statement_, EngineTableType()));
  Check(AdsStmtConstrainUpdates(statement_, one_or_two(Constrained)));
  Check(AdsStmtReadAllColumns(statement_, one_or_two(ReadAllColumns)));
  rows_affected_ = -1;
  Check(AdsPrepareSQL(statement_, prepared_sql_));
  BindParams();

  TAdsHandle cursor = 0;
  try {
    Check(AdsExecuteSQL(statement_, cursor));
  } catch (const EADSDatabaseError& error) {
    // This statement is beyond repair; the next run starts a new one.
    if (error.Message().find("7209") != std::string::npos) CloseStatement();
    throw;
  }
  if (cursor) {
    bool cursor_is_live = false;
    Check(AdsSqlPeekStatement(cursor, cursor_is_live));
    SetReadOnly(!cursor_is_live);
  }
  std::uint32_t rows = 0;
  const std::uint32_t code = AdsGetRecordCount(statement_, kAdsIgnoreFilters, rows);
  if (code != kAdsNoRowCount) {
    Check(code);
    rows_affected_ = static_cast<int>(rows);
  }
  return cursor;
}

void TAdsQuery::ExecSQL() {
  if (const TAdsHandle cursor = ExecuteStatement()) AdsCloseTable(cursor);
}

TAdsHandle TAdsQuery::OpenCursorHandle() {
  const TAdsHandle cursor = ExecuteStatement();
  if (!cursor) {
    Raise(
        "The SQL statement did not generate a cursor handle.  Use TAdsQuery.ExecSQL to execute SQL "
        "statements that "
        "are not SELECT statements");
  }
  try {
    OpenIndexFiles(cursor, GetDatabasePath());
  } catch (...) {
    AdsCloseTable(cursor);
    throw;
  }
  return cursor;
}

std::uint32_t TAdsQuery::GetLastAutoInc() {
  std::uint32_t value = 0;
  Check(AdsGetLastAutoinc(statement_, value));
  return value;
}

}  // namespace quillbox
