#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/ansi.h"
#include "platform/base/progress.h"
#include "platform/data/engine/text/common_runs.h"

namespace quillbox {

// The engine over dBASE tables (.DBF, memos in .FPT or .DBT, indexes in .CDX or
// .IDX). Every call returns a code, 0 for success. A call that fails leaves its
// results alone and keeps code and text for AdsGetLastError.
//
// Texts are bytes of the process code page; the engine converts what the table
// holds in another page. One thread at a time.

// A connection, a table, an order (one index), a statement or a search for files.
// 0 is none; a closed handle is refused, never taken for a newer one. Orders are
// closed with their table.
using TAdsHandle = std::uint32_t;

// ---- Codes ----
inline constexpr std::uint32_t kAdsOk = 0;
inline constexpr std::uint32_t kAdsCustomUnknown = 5017;      // "is custom" cannot be answered
inline constexpr std::uint32_t kAdsRecordUnreachable = 5022;  // no such record or bookmark
inline constexpr std::uint32_t kAdsNotConnected = 5024;
inline constexpr std::uint32_t kAdsNoFilter = 5037;
inline constexpr std::uint32_t kAdsNoScope = 5038;
inline constexpr std::uint32_t kAdsNoRelativePosition = 5041;
inline constexpr std::uint32_t kAdsPermission = 5054;
inline constexpr std::uint32_t kAdsNoMoreTables = 5059;
inline constexpr std::uint32_t kAdsStaticView = 5064;
inline constexpr std::uint32_t kAdsNoCurrentRecord = 5068;
inline constexpr std::uint32_t kAdsNothingToCancel = 5085;
inline constexpr std::uint32_t kAdsBadStatement = 5106;  // no statement, or a closed one
inline constexpr std::uint32_t kAdsNoRowCount = 5117;
inline constexpr std::uint32_t kAdsLayerError = 5121;  // raised by the data sets themselves
inline constexpr std::uint32_t kAdsNotInDictionary = 5132;
inline constexpr std::uint32_t kAdsNoMoreObjects = 5137;
inline constexpr std::uint32_t kAdsNoProperty = 5138;
inline constexpr std::uint32_t kAdsValueRefused = 5147;  // text names the place: column "AGE"
inline constexpr std::uint32_t kAdsBadHandle = 5201;
inline constexpr std::uint32_t kAdsBadArgument = 5202;
inline constexpr std::uint32_t kAdsFileNotFound = 5203;
inline constexpr std::uint32_t kAdsFileError = 5204;  // reading or writing failed
inline constexpr std::uint32_t kAdsFileDamaged = 5205;
inline constexpr std::uint32_t kAdsFileInUse = 5206;  // text says by whom, when that is known
inline constexpr std::uint32_t kAdsNoSuchField = 5207;
inline constexpr std::uint32_t kAdsNoSuchIndex = 5208;
inline constexpr std::uint32_t kAdsBadExpression = 5209;
inline constexpr std::uint32_t kAdsDuplicateKey = 5210;  // in an index that another program keeps free of them
inline constexpr std::uint32_t kAdsUnsupported = 5211;   // a kind of file or a request that the engine lacks
inline constexpr std::uint32_t kAdsRecordLocked = 5212;
inline constexpr std::uint32_t kAdsStopped = 5213;   // by the user
inline constexpr std::uint32_t kAdsSqlError = 7200;  // "ERROR 7200: ...; NativeError = n; ..."

// ---- Kinds of tables and fields ----
inline constexpr int kAdsNtx = 1;  // memos in .DBT
inline constexpr int kAdsCdx = 2;  // memos in .FPT
inline constexpr int kAdsAdt = 3;  // refused

enum TAdsFieldType : int {
  kAdsLogical = 1,
  kAdsNumeric = 2,
  kAdsDate = 3,
  kAdsString = 4,
  kAdsMemo = 5,
  kAdsBinary = 6,
  kAdsImage = 7,
  kAdsVarChar = 8,
  kAdsCompactDate = 9,
  kAdsDouble = 10,
  kAdsInteger = 11,
  kAdsShortInt = 12,
  kAdsTime = 13,
  kAdsTimeStamp = 14,
  kAdsAutoInc = 15,
  kAdsRaw = 16,
  kAdsCurrency = 17,
};

// In the image of a record: an integer, and a double or currency, that has no value.
inline constexpr std::string_view kAdsNoInteger("\0\0\0\x80", 4);
inline constexpr std::string_view kAdsNoDouble("\x20\0\0\0\0\0\0\x80", 8);

// A field by its name (any letter case) or by its number, from 1. With statements:
// the number of the parameter.
class TAdsField {
 public:
  TAdsField(int number) : number_(number) {}
  TAdsField(std::string_view name) : name_(name) {}
  TAdsField(const std::string& name) : name_(name) {}
  TAdsField(const char* name) : name_(name) {}
  int Number() const { return number_; }  // 0: by name
  std::string_view Name() const { return name_; }

 private:
  int number_ = 0;
  std::string_view name_;
};

// ---- Errors. AdsSetLastError plants a code with its text and returns the code. ----
std::uint32_t AdsGetLastError(std::uint32_t& code, std::string& text);
std::uint32_t AdsSetLastError(std::uint32_t code, std::string_view text);
std::uint32_t AdsGetErrorString(std::uint32_t code, std::string& text);
std::uint32_t AdsShowError(std::string_view title);  // the last error, through the box below
void AdsSetErrorBox(std::function<void(const std::string& title, const std::string& text)> box);
// What PLAIN() in an expression makes of a formatted memo; without it the memo as it is stored.
void AdsSetPlainTextReader(std::function<std::string(std::string_view stored)> reader);

// ---- Settings of the process ----
std::uint32_t AdsGetVersion(std::uint32_t& major, std::uint32_t& minor, char& letter);
// "MM/DD/YY", "MM/dd/ccyy": day, month and year once each; used by CTOD and DTOC.
std::uint32_t AdsSetDateFormat(std::string_view format);
std::uint32_t AdsGetDateFormat(std::string& format);
std::uint32_t AdsSetDecimals(int decimals);
std::uint32_t AdsGetDecimals(int& decimals);
std::uint32_t AdsShowDeleted(bool show);
std::uint32_t AdsGetDeleted(bool& shown);
std::uint32_t AdsSetServerType(int mask);  // 1 local, 2 remote, 4 internet; only local ones exist
std::uint32_t AdsCacheOpenTables(int count);
std::uint32_t AdsCacheOpenCursors(int count);
std::uint32_t AdsGetNumOpenTables(int& count);

// ---- Connections: a folder each. Connection 0 stands for none and is accepted
// wherever a table is opened or created by its full name. ----
std::uint32_t AdsConnect(std::string_view folder, TAdsHandle& connection);
std::uint32_t AdsConnect60(std::string_view path, int server_mask, std::string_view user, std::string_view password,
                           int options, TAdsHandle& connection);
std::uint32_t AdsDisconnect(TAdsHandle connection);                    // closes its tables
std::uint32_t AdsGetConnectionType(TAdsHandle connection, int& type);  // 1 local
std::uint32_t AdsGetServerName(TAdsHandle connection, std::string& name);
// Date in the engine's format, time of day as text and in milliseconds.
std::uint32_t AdsGetServerTime(TAdsHandle connection, std::string& date, std::string& time, std::int32_t& ms);
std::uint32_t AdsGetNumActiveLinks(TAdsHandle connection, int& count);
std::uint32_t AdsGetActiveLinkInfo(TAdsHandle connection, int index, std::string& text);  // pieces end in ";"
std::uint32_t AdsCloseCachedTables(TAdsHandle connection);
// Undoes what was written to tables of this connection since Begin.
std::uint32_t AdsBeginTransaction(TAdsHandle connection);
std::uint32_t AdsCommitTransaction(TAdsHandle connection);
std::uint32_t AdsRollbackTransaction(TAdsHandle connection);

// Files that match "folder\*.dbf", by name; kAdsNoMoreTables after the last one.
std::uint32_t AdsFindFirstTable(TAdsHandle connection, std::string_view mask, std::string& name, TAdsHandle& find);
std::uint32_t AdsFindNextTable(TAdsHandle connection, TAdsHandle find, std::string& name);
std::uint32_t AdsFindFirstTable62(TAdsHandle connection, std::string_view mask, std::string& dictionary,
                                  std::string& name, TAdsHandle& find);
std::uint32_t AdsFindNextTable62(TAdsHandle connection, TAdsHandle find, std::string& dictionary,
                                 std::string& name);
std::uint32_t AdsFindClose(TAdsHandle connection, TAdsHandle find);

// Data dictionaries do not exist here: kAdsNoProperty, kAdsNoMoreObjects.
std::uint32_t AdsDDGetTableProperty(TAdsHandle connection, std::string_view table, int property,
                                    std::string& value);
std::uint32_t AdsDDGetUserProperty(TAdsHandle connection, std::string_view user, int property, std::string& value);
std::uint32_t AdsDDFindFirstObject(TAdsHandle connection, int type, std::string_view parent, std::string& name,
                                   TAdsHandle& find);
std::uint32_t AdsDDFindNextObject(TAdsHandle connection, TAdsHandle find, std::string& name);
std::uint32_t AdsDDFindClose(TAdsHandle connection, TAdsHandle find);

// ---- Tables. The .CDX of the same name opens with its table and is kept up to
// date as long as the table is open. ----
inline constexpr int kAdsAnsi = 1, kAdsOem = 2;  // for tables whose header names no code page
inline constexpr int kAdsCompatibleLocking = 0, kAdsProprietaryLocking = 1;
inline constexpr int kAdsCheckRights = 1, kAdsIgnoreRights = 2;
inline constexpr std::uint32_t kAdsExclusive = 1, kAdsReadOnly = 2;         // options of AdsOpenTable
inline constexpr std::uint32_t kAdsMayUpdate = 0x20, kAdsMayInsert = 0x40;  // reported beside them
std::uint32_t AdsOpenTable(TAdsHandle connection, std::string_view name, std::string_view alias, int table_type,
                           int char_type, int lock_type, int rights, std::uint32_t options, TAdsHandle& table);
// Fields: "NAME,TYPE,length,decimals;" each; types C N F L D M, DOUBLE, INTEGER,
// TIMESTAMP, MONEY. Replaces an existing table with its memos and its .CDX. The
// new table is open for exclusive use. Its texts are in `encoding`, named as by AdsGetTableEncoding;
// without one, `char_type` says which.
std::uint32_t AdsCreateTable(TAdsHandle connection, std::string_view name, std::string_view alias, int table_type,
                             int char_type, int lock_type, int rights, int memo_block, std::string_view fields,
                             TAdsHandle& table, std::string_view encoding = {});
std::uint32_t AdsCloseTable(TAdsHandle table);
std::uint32_t AdsGetHandleType(TAdsHandle handle, int& type);  // 1 connection, 2 table, 3 order, 4 statement
std::uint32_t AdsGetTableType(TAdsHandle table, int& type);
std::uint32_t AdsGetTableOpenOptions(TAdsHandle table, std::uint32_t& options);
// The Windows page that shows the table's texts best; false in `named` when nothing
// tells their encoding (the process page is taken). `further` are characters that the caller has
// found written in another way, in formatted memos.
std::uint32_t AdsGetTableCodePage(TAdsHandle table, CodePage& page, bool& named,
                                  const std::map<char32_t, std::uint64_t>& further = {});
std::uint32_t AdsGetTableEncoding(TAdsHandle table, std::string& name);  // "UTF-8", "850"; empty: not known
// What the user should be told once about the texts as the process page shows them: that
// characters are left over, or that the encoding is unknown or not supported. Mostly empty.
std::uint32_t AdsGetEncodingNotice(TAdsHandle table, std::string& notice);
// Puts copies of the closed table `draft`, its memo file and its .CPG in the place of `name`, all or
// none, and removes the old table's .CDX and .CPG. An open table is never replaced.
// `replaced` is false after a stop.
std::uint32_t AdsReplaceTable(std::string_view name, std::string_view draft, TProgress& progress, bool& replaced);
// Returns when all changes are on the disk; the texts that they replaced are then gone from the memo file. False
// in `alone`, and those texts stay, when another program has changed the table meanwhile.
std::uint32_t AdsSettleChanges(TAdsHandle table, bool& alone);
// For the user: why no memo can be written, as the memo file was cut off. Mostly empty.
std::uint32_t AdsGetObstacleToTexts(TAdsHandle table, std::string& obstacle);
// Compares the whole file: does it hold what this program knows, or has left there? What the first of
// these two calls finds is taken for known.
std::uint32_t AdsIsTableAsLeft(TAdsHandle table, bool& as_left);
std::uint32_t AdsGetRecordLength(TAdsHandle table, int& length);
std::uint32_t AdsCacheRecords(TAdsHandle table, int count);
std::uint32_t AdsIsTableEncrypted(TAdsHandle table, bool& encrypted);
std::uint32_t AdsIsEncryptionEnabled(TAdsHandle table, bool& enabled);
std::uint32_t AdsEnableEncryption(TAdsHandle table, std::string_view password);
std::uint32_t AdsGetLastAutoinc(TAdsHandle table, std::uint32_t& value);

// Passes over all records tell it how far they are, and fail with kAdsStopped once it is stopped. It is borrowed
// until the next call; null: nobody waits.
void AdsSetProgress(TProgress* progress);

// ---- Fields ----
std::uint32_t AdsGetNumFields(TAdsHandle table, int& count);
std::uint32_t AdsGetFieldName(TAdsHandle table, int number, std::string& name);
std::uint32_t AdsGetFieldNum(TAdsHandle table, std::string_view name, int& number);
std::uint32_t AdsGetFieldType(TAdsHandle table, TAdsField field, int& type);  // TAdsFieldType
std::uint32_t AdsGetFieldLength(TAdsHandle table, TAdsField field, int& length);
std::uint32_t AdsGetFieldDecimals(TAdsHandle table, TAdsField field, int& decimals);
std::uint32_t AdsGetFieldOffset(TAdsHandle table, TAdsField field, int& offset);        // in the record image
std::uint32_t AdsGetColumnPermissions(TAdsHandle table, int number, int& permissions);  // 2 update, 4 insert

// Values. The record image (AdsGetRecord) begins with the deletion mark and holds
// numeric text right-aligned, dates as yyyymmdd, a logical as one letter, blanks
// for nothing; doubles, integers and timestamps as 8, 4 and 4+4 bytes; currency as
// a double; a place of at least 4 bytes for each memo, whose content means nothing.
//
// AdsGetField gives text: strings at full length, memos and binaries whole.
// AdsSetField takes text, AdsSetFieldRaw the bytes of the image. On an order both
// fill its key (AdsInitRawKey); on a statement AdsSetEmpty fills a parameter.
std::uint32_t AdsGetField(TAdsHandle table, TAdsField field, std::string& value);
std::uint32_t AdsSetField(TAdsHandle table_or_order, TAdsField field, std::string_view value);
// A text that is edited and given back keeps the characters that had a stand-in: the bytes of the text as
// they lie in the file, and, for the texts that are set until the record is written, what became of them.
std::uint32_t AdsGetStoredText(TAdsHandle table, TAdsField field, std::string& bytes);
std::uint32_t AdsSetTextOrigins(TAdsHandle table, const TextOrigins& origins);
std::uint32_t AdsSetFieldRaw(TAdsHandle table_or_order, TAdsField field, std::string_view bytes);
std::uint32_t AdsSetEmpty(TAdsHandle handle, TAdsField field);
std::uint32_t AdsIsEmpty(TAdsHandle table, TAdsField field, bool& empty);
std::uint32_t AdsGetMemoLength(TAdsHandle table, TAdsField field, std::uint32_t& length);
std::uint32_t AdsGetBinaryLength(TAdsHandle table, TAdsField field, std::uint32_t& length);
std::uint32_t AdsGetMemoDataType(TAdsHandle table, TAdsField field, int& type);  // kAdsMemo: text

std::uint32_t AdsConvertStringToJulian(std::string_view yyyymmdd, double& julian);
std::uint32_t AdsConvertJulianToString(double julian, std::string& yyyymmdd);
std::uint32_t AdsConvertDateToJulian(std::string_view date, double& julian);  // date in the engine's format

// ---- Movement. A table and its orders share one cursor; an order decides the
// sequence and which records are there; the table handle moves in natural order.
// Before the first and behind the last record there is no current one. ----
std::uint32_t AdsGotoTop(TAdsHandle order);
std::uint32_t AdsGotoBottom(TAdsHandle order);
std::uint32_t AdsGotoBOF(TAdsHandle order);  // AdsSkip(order, 1) then reaches the first record
std::uint32_t AdsSkip(TAdsHandle order, std::int32_t count);
std::uint32_t AdsAtBOF(TAdsHandle table, bool& at_bof);
std::uint32_t AdsAtEOF(TAdsHandle table, bool& at_eof);               // both in an empty view
std::uint32_t AdsGotoRecord(TAdsHandle table, std::uint32_t record);  // also a hidden one
std::uint32_t AdsIsRecordVisible(TAdsHandle order, bool& visible);
std::uint32_t AdsRefreshRecord(TAdsHandle table);

using TAdsBookmark = std::uint32_t;                                 // the record number
std::uint32_t AdsGetBookmarkLength(TAdsHandle order, int& length);  // sizeof(TAdsBookmark)
std::uint32_t AdsGetBookmark(TAdsHandle table, TAdsBookmark& bookmark);
std::uint32_t AdsGetBookmark60(TAdsHandle order, TAdsBookmark& bookmark);
std::uint32_t AdsGotoBookmark(TAdsHandle table, TAdsBookmark bookmark);
// -1, 0 or 1 by their places in the order; records that it does not hold come last.
std::uint32_t AdsCompareBookmarks(TAdsHandle order, TAdsBookmark a, TAdsBookmark b, int& result);

// What is counted: every record or key; those in scope; those that the filter,
// the scope and the setting for deleted records leave.
inline constexpr int kAdsRespectFilters = 1, kAdsIgnoreFilters = 2, kAdsRespectScopes = 3, kAdsFreshCount = 4;
// On a statement: the rows that it changed.
std::uint32_t AdsGetRecordCount(TAdsHandle handle, int mode, std::uint32_t& count);
std::uint32_t AdsGetKeyCount(TAdsHandle order, int mode, std::uint32_t& count);
std::uint32_t AdsGetKeyNum(TAdsHandle order, int mode, std::uint32_t& position);  // from 1
std::uint32_t AdsGetRelKeyPos(TAdsHandle order, double& position);                // 0 .. 1
std::uint32_t AdsSetRelKeyPos(TAdsHandle order, double position);

// ---- Records. What is set stays with the cursor until AdsWriteRecord writes it as
// one piece or AdsCancelUpdate drops it. Going to another record drops an
// unfinished change; an unfinished new record waits under its number until another
// one is changed (AdsGotoRecord returns to it). AdsDeleteRecord marks a record at
// once. ----
std::uint32_t AdsGetRecord(TAdsHandle table, std::span<char> image);
std::uint32_t AdsGetNullRecord(TAdsHandle table, std::span<char> image);
std::uint32_t AdsClearRecordBuffer(TAdsHandle table, std::span<char> image);
std::uint32_t AdsGetRecordNum(TAdsHandle table, int mode, std::uint32_t& record);  // the physical number
std::uint32_t AdsAppendRecord(TAdsHandle table);
std::uint32_t AdsWriteRecord(TAdsHandle table);
std::uint32_t AdsCancelUpdate(TAdsHandle table);
std::uint32_t AdsDeleteRecord(TAdsHandle table);
std::uint32_t AdsIsRecordDeleted(TAdsHandle table, bool& deleted);
std::uint32_t AdsLockRecord(TAdsHandle table, std::uint32_t record);
std::uint32_t AdsUnlockRecord(TAdsHandle table, std::uint32_t record);

// ---- Indexes. A .CDX holds several orders, an .IDX one. Orders are numbered as
// they were opened or created by name; those that came along with their table or
// with another order of the same file follow. ----
std::uint32_t AdsOpenIndex(TAdsHandle table, std::string_view file, std::vector<TAdsHandle>& orders);
std::uint32_t AdsCloseIndex(TAdsHandle order);  // with all orders of its file
std::uint32_t AdsCloseAllIndexes(TAdsHandle table);
inline constexpr std::uint32_t kAdsUnique = 1, kAdsCompound = 2, kAdsCustom = 4, kAdsDescending = 8;
// Adds the order to the compound file, replacing one of the same name, or makes a
// single one. `file` empty: the table's own .CDX. Where the folder cannot be
// written the file goes to the program's temporary folder.
// With a while-condition: a custom order of the records from the current one on, as long as it
// holds. `table` may be an order then, which gives the way.
std::uint32_t AdsCreateIndex61(TAdsHandle table, std::string_view file, std::string_view tag, std::string_view key,
                               std::string_view condition, std::string_view while_condition, std::uint32_t options,
                               int page_size, TAdsHandle* order = nullptr);
std::uint32_t AdsReindex61(TAdsHandle table, int page_size);
std::uint32_t AdsGetNumIndexes(TAdsHandle table, int& count);
std::uint32_t AdsGetAllIndexes(TAdsHandle table, std::vector<TAdsHandle>& orders);
std::uint32_t AdsGetIndexHandle(TAdsHandle table, std::string_view tag, TAdsHandle& order);
std::uint32_t AdsGetIndexHandleByOrder(TAdsHandle table, int number, TAdsHandle& order);  // from 1
std::uint32_t AdsGetIndexName(TAdsHandle order, std::string& tag);
std::uint32_t AdsGetIndexFilename(TAdsHandle order, int option,
                                  std::string& name);  // 1 full, 2 name.ext, 3 name
std::uint32_t AdsGetIndexCondition(TAdsHandle order, std::string& condition);
std::uint32_t AdsGetIndexPageSize(TAdsHandle order, int& size);
std::uint32_t AdsGetIndexFlags(TAdsHandle order, std::uint32_t& flags);  // the options above
std::uint32_t AdsIsIndexUnique(TAdsHandle order, bool& unique);
std::uint32_t AdsIsIndexDescending(TAdsHandle order, bool& descending);
std::uint32_t AdsIsIndexCustom(TAdsHandle order, bool& custom);
std::uint32_t AdsGetNumSegments(TAdsHandle order, int& count);  // fields of the key expression
std::uint32_t AdsGetSegmentFieldname(TAdsHandle order, int index, std::string& name);  // from 0
std::uint32_t AdsAddCustomKey(TAdsHandle order);  // the current record, into a custom order

// Keys: start one, fill fields by AdsSetField and its kin on the order, build it. A
// text that is shorter than its field matches every value that begins with it.
inline constexpr int kAdsRawKey = 1, kAdsStringKey = 2;
inline constexpr int kAdsTop = 1, kAdsBottom = 2;
std::uint32_t AdsInitRawKey(TAdsHandle order);
std::uint32_t AdsBuildRawKey(TAdsHandle order, std::string& key);
std::uint32_t AdsGetKeyLength(TAdsHandle order, int& length);
std::uint32_t AdsStepIndexKey(TAdsHandle order, std::string& key,
                              int step);  // the next key value, up or down
// Not found: the cursor stands on the next greater key when `soft`, else behind the last.
std::uint32_t AdsSeek(TAdsHandle order, std::string_view key, int key_type, bool soft, bool& found);
std::uint32_t AdsSetScope(TAdsHandle order, int which, std::string_view key, int key_type);
std::uint32_t AdsGetScope(TAdsHandle order, int which, std::string& key);
std::uint32_t AdsClearScope(TAdsHandle order, int which);
std::uint32_t AdsClearAllScopes(TAdsHandle table);

// ---- Filters and expressions ----
std::uint32_t AdsSetFilter(TAdsHandle table, std::string_view expression);
std::uint32_t AdsClearFilter(TAdsHandle table);
std::uint32_t AdsSetAOF(TAdsHandle table, std::string_view expression, int options);  // the same filter
std::uint32_t AdsGetAOF(TAdsHandle table, std::string& expression);
std::uint32_t AdsClearAOF(TAdsHandle table);
// Exact off: "=" holds when the left text begins with the right one.
std::uint32_t AdsSetExact22(TAdsHandle table, bool exact);
std::uint32_t AdsGetExact22(TAdsHandle table, bool& exact);
std::uint32_t AdsExpressionLongToShort(TAdsHandle table, std::string_view expression, std::string& result);
std::uint32_t AdsExpressionShortToLong(TAdsHandle table, std::string_view expression, std::string& result);
std::uint32_t AdsEvalLogicalExpr(TAdsHandle table, std::string_view expression, bool& value);
std::uint32_t AdsEvalTestExpr(TAdsHandle table, std::string_view expression, int& type);  // TAdsFieldType
// What MISSING(FIELD) finds beside blank values, for all who have the table open.
std::uint32_t AdsSetMissingTest(TAdsHandle table,
                                std::function<bool(const std::string& value, const std::string& field)> test);

// ---- SQL statements. "?" or ":name" stand for parameters, numbered from 1. ----
std::uint32_t AdsCreateSQLStatement(TAdsHandle connection, TAdsHandle& statement);
std::uint32_t AdsCloseSQLStatement(TAdsHandle statement);
std::uint32_t AdsGetSQLStmtParams(std::string_view sql);  // does it hold together?
std::uint32_t AdsStmtSetTableLockType(TAdsHandle statement, int lock_type);
std::uint32_t AdsStmtSetTableCharType(TAdsHandle statement, int char_type);
std::uint32_t AdsStmtSetTableRights(TAdsHandle statement, int rights);
std::uint32_t AdsStmtSetTableReadOnly(TAdsHandle statement, int read_only);  // 1 read only, 2 live
std::uint32_t AdsStmtSetTableType(TAdsHandle statement, int table_type);
std::uint32_t AdsStmtConstrainUpdates(TAdsHandle statement, int constrain);
std::uint32_t AdsStmtReadAllColumns(TAdsHandle statement, int read_all);
std::uint32_t AdsPrepareSQL(TAdsHandle statement, std::string_view sql);
std::uint32_t AdsSetString(TAdsHandle statement, int parameter, std::string_view value);
std::uint32_t AdsSetInteger(TAdsHandle statement, int parameter, std::int64_t value);
std::uint32_t AdsSetDouble(TAdsHandle statement, int parameter, double value);
std::uint32_t AdsSetLogical(TAdsHandle statement, int parameter, bool value);
std::uint32_t AdsSetJulian(TAdsHandle statement, int parameter, std::int32_t julian);
std::uint32_t AdsSetMilliseconds(TAdsHandle statement, int parameter, std::int32_t ms);
std::uint32_t AdsSetTimeStampRaw(TAdsHandle statement, int parameter, std::span<const char> julian_and_ms);
std::uint32_t AdsSetBinary(TAdsHandle statement, int parameter, int type, std::string_view value);
// `cursor`: a table of the rows, or 0 when the statement gives none.
std::uint32_t AdsExecuteSQL(TAdsHandle statement, TAdsHandle& cursor);
std::uint32_t AdsSqlPeekStatement(TAdsHandle cursor, bool& live);

}  // namespace quillbox
