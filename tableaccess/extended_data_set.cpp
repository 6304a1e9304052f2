#include "tableaccess/extended_data_set.h"

#include "tableaccess/connection.h"

namespace quillbox {

TAdsHandle TAdsExtendedDataSet::EngineConnection() {
  TAdsConnection* const connection = GetAdsConnection();
  if (!connection) return 0;
  if (connection->Loading()) connection->Loaded();  // the form has this table before its connection
  connection->Connect();
  return connection->GetConnectionHandle();
}

void TAdsExtendedDataSet::CreateTable(const std::string& name, TAdsTableTypes type, bool oem, int memo_block,
                                      const std::string& fields, const std::string& encoding) {
  TAdsHandle table = 0;
  CheckAceResult(AdsCreateTable(EngineConnection(), name, {}, EngineType(type), oem ? kAdsOem : kAdsAnsi,
                                kAdsProprietaryLocking, kAdsCheckRights, memo_block, fields, table, encoding));
  CheckAceResult(AdsCloseTable(table));
}

std::string TAdsExtendedDataSet::GetEncoding() {
  std::string name;
  Check(AdsGetTableEncoding(Handle(), name));
  return name;
}

bool ReplaceTableFiles(const std::string& name, const std::string& draft, TProgress& progress) {
  bool replaced = false;
  std::uint32_t code = AdsReplaceTable(name, draft, progress, replaced);
  if (code == kAdsOk) return replaced;
  std::string reason;
  AdsGetLastError(code, reason);
  throw EFileError(reason);
}

std::string TAdsExtendedDataSet::GetEncodingNotice() {
  std::string notice;
  Check(AdsGetEncodingNotice(Handle(), notice));
  return notice;
}

// ---- Indexes ----

void TAdsExtendedDataSet::CreateIndex(const std::string& file, const std::string& tag, const std::string& key,
                                      const std::string& condition, const std::string& while_condition,
                                      unsigned options) {
  std::uint32_t bits = 0;
  if (options & optCompound) bits |= kAdsCompound;
  if (options & optUnique) bits |= kAdsUnique;
  if (options & optDescending) bits |= kAdsDescending;
  if (options & optCustom) bits |= kAdsCustom;
  if (!while_condition.empty()) SyncCursor();  // it starts at the current record
  CheckAceResult(AdsCreateIndex61(while_condition.empty() ? Handle() : OrderHandle(), file, tag, key, condition,
                                  while_condition, bits, AdsTableOptions().AdsIndexPageSize));
  CursorMoved();
  DataEvent(TDataEvent::PropertyChange);
}

void TAdsExtendedDataSet::OpenIndex(const std::string& file) {
  std::vector<TAdsHandle> orders;
  CheckAceResult(AdsOpenIndex(Handle(), file, orders));
  DataEvent(TDataEvent::PropertyChange);
}

void TAdsExtendedDataSet::CloseAllIndexes() {
  // The data set cannot stay in an order that is gone.
  if (ActiveIndexHandle()) SetIndexName({});
  CheckAceResult(AdsCloseAllIndexes(Handle()));
  DataEvent(TDataEvent::PropertyChange);
}

void TAdsExtendedDataSet::Reindex() {
  CheckBrowseMode();
  CheckAceResult(AdsReindex61(Handle(), AdsTableOptions().AdsIndexPageSize));
  ResyncAfterMove();
}

void TAdsExtendedDataSet::AddCustomKey(const std::string& tag) {
  CheckBrowseMode();
  SyncCursor();
  TAdsHandle order = 0;
  CheckAceResult(AdsGetIndexHandle(Handle(), tag, order));
  CheckAceResult(AdsAddCustomKey(order));
}

TAdsHandle TAdsExtendedDataSet::GetIndexHandleByOrder(int number) {
  TAdsHandle order = 0;
  CheckAceResult(AdsGetIndexHandleByOrder(Handle(), number, order));
  return order;
}

std::string TAdsExtendedDataSet::GetIndexName(TAdsHandle index) {
  std::string tag;
  CheckAceResult(AdsGetIndexName(index ? index : ActiveIndexHandle(), tag));
  return tag;
}

void TAdsExtendedDataSet::SetIndexByOrder(int number) {
  SetIndexName(number == 0 ? std::string() : GetIndexName(GetIndexHandleByOrder(number)));
}

std::string TAdsExtendedDataSet::GetIndexCondition() {
  std::string condition;
  CheckAceResult(AdsGetIndexCondition(ActiveIndexHandle(), condition));
  return condition;
}

int TAdsExtendedDataSet::GetKeyCount() {
  std::uint32_t count = 0;
  CheckAceResult(AdsGetKeyCount(ActiveIndexHandle(), CountingMode(), count));
  return static_cast<int>(count);
}

// ---- Records ----

int TAdsExtendedDataSet::GetKeyNum() {
  SyncCursor();
  std::uint32_t position = 0;
  CheckAceResult(AdsGetKeyNum(ActiveIndexHandle(), CountingMode(), position));
  return static_cast<int>(position);
}

int TAdsExtendedDataSet::GetRecordNum() {
  if (State() != TDataSetState::Insert) SyncCursor();
  std::uint32_t number = 0;
  const bool respect = AdsTableOptions().AdsFilterOptions == RESPECT_WHEN_COUNTING;
  CheckAceResult(AdsGetRecordNum(Handle(), respect ? kAdsRespectFilters : kAdsIgnoreFilters, number));
  return static_cast<int>(number);
}

int TAdsExtendedDataSet::GetAdsRecordCount() { return GetRecordCount(); }

void TAdsExtendedDataSet::GotoRecord(int number) {
  CheckBrowseMode();
  CheckAceResult(AdsGotoRecord(Handle(), number));
  ResyncAfterMove();
}

void TAdsExtendedDataSet::SkipRecords(int count) {
  CheckBrowseMode();
  SyncCursor();
  CheckAceResult(AdsSkip(OrderHandle(), count));
  ResyncAfterMove();
}

int TAdsExtendedDataSet::RecordBeside(int number, int step) {
  CheckBrowseMode();
  CursorMoved();
  CheckAceResult(AdsGotoRecord(Handle(), number));
  CheckAceResult(AdsSkip(OrderHandle(), step));
  std::uint32_t found = 0;
  CheckAceResult(AdsGetRecordNum(Handle(), kAdsIgnoreFilters, found));
  return static_cast<int>(found);
}

void TAdsExtendedDataSet::DeleteCurrentRecord() {
  CheckBrowseMode();
  SyncCursor();
  CheckAceResult(AdsDeleteRecord(Handle()));
  ResyncAfterMove();
}

void TAdsExtendedDataSet::ResyncAfterMove() {
  bool at_eof = false, at_bof = false;
  CheckAceResult(AdsAtEOF(Handle(), at_eof));
  CheckAceResult(AdsAtBOF(Handle(), at_bof));
  CursorMoved();
  if (at_bof)
    First();
  else if (at_eof)
    Last();
  else
    Resync();
}

// ---- The file, beside other programs ----

bool TAdsExtendedDataSet::SettleChanges() {
  bool alone = false;
  CheckAceResult(AdsSettleChanges(Handle(), alone));
  return alone;
}

bool TAdsExtendedDataSet::IsAsLeft() const {
  bool as_left = false;
  CheckAceResult(AdsIsTableAsLeft(Handle(), as_left));
  return as_left;
}

std::string TAdsExtendedDataSet::ObstacleToTexts() const {
  std::string obstacle;
  CheckAceResult(AdsGetObstacleToTexts(Handle(), obstacle));
  return obstacle;
}

// ---- Edited texts ----

std::string TAdsExtendedDataSet::GetStoredText(const std::string& field) {
  SyncCursor();
  std::string bytes;
  CheckAceResult(AdsGetStoredText(Handle(), field, bytes));
  return bytes;
}

void TAdsExtendedDataSet::SetTextOrigins(const TextOrigins& origins) {
  CheckAceResult(AdsSetTextOrigins(Handle(), origins));
}

// ---- Expressions ----

bool TAdsExtendedDataSet::EvalLogicalExpr(std::string_view expression) {
  SyncCursor();
  bool value = false;
  CheckAceResult(AdsEvalLogicalExpr(Handle(), expression, value));
  return value;
}

void TAdsExtendedDataSet::SetMissingTest(std::function<bool(const std::string&, const std::string&)> test) {
  CheckAceResult(AdsSetMissingTest(Handle(), std::move(test)));
}

TAdsExprKind TAdsExtendedDataSet::EvalTestExpr(std::string_view expression) {
  SyncCursor();
  int type = 0;
  CheckAceResult(AdsEvalTestExpr(Handle(), expression, type));
  switch (type) {
    case kAdsLogical: return TAdsExprKind::Logical;
    case kAdsNumeric: return TAdsExprKind::Numeric;
    case kAdsDate: return TAdsExprKind::Date;
    case kAdsRaw: return TAdsExprKind::Raw;
    default: return TAdsExprKind::String;
  }
}

// ---- Fields ----

std::string TAdsExtendedDataSet::GetFieldName(int number) {
  std::string name;
  CheckAceResult(AdsGetFieldName(Handle(), number, name));
  return name;
}

int TAdsExtendedDataSet::GetFieldNum(const std::string& name) {
  int number = 0;
  CheckAceResult(AdsGetFieldNum(Handle(), name, number));
  return number;
}

TAdsFieldKind TAdsExtendedDataSet::GetFieldType(const std::string& name) {
  int type = 0;
  CheckAceResult(AdsGetFieldType(Handle(), name, type));
  switch (type) {
    case kAdsLogical: return TAdsFieldKind::Logical;
    case kAdsNumeric: return TAdsFieldKind::Numeric;
    case kAdsDate: return TAdsFieldKind::Date;
    case kAdsMemo: return TAdsFieldKind::Memo;
    case kAdsVarChar: return TAdsFieldKind::VarChar;
    case kAdsCompactDate: return TAdsFieldKind::CompactDate;
    case kAdsDouble: return TAdsFieldKind::Double;
    case kAdsInteger: return TAdsFieldKind::Integer;
    case kAdsShortInt: return TAdsFieldKind::ShortInt;
    case kAdsTime: return TAdsFieldKind::Time;
    case kAdsTimeStamp: return TAdsFieldKind::TimeStamp;
    case kAdsAutoInc: return TAdsFieldKind::AutoInc;
    case kAdsRaw: return TAdsFieldKind::Raw;
    case kAdsBinary: return TAdsFieldKind::Binary;
    case kAdsImage: return TAdsFieldKind::Image;
    case kAdsCurrency: return TAdsFieldKind::Currency;
    default: return TAdsFieldKind::String;
  }
}

int TAdsExtendedDataSet::GetFieldLength(const std::string& name) {
  int length = 0;
  CheckAceResult(AdsGetFieldLength(Handle(), name, length));
  return length;
}

int TAdsExtendedDataSet::GetFieldDecimals(const std::string& name) {
  int decimals = 0;
  CheckAceResult(AdsGetFieldDecimals(Handle(), name, decimals));
  return decimals;
}

}  // namespace quillbox
