// Feeds the table engine with damaged files.
//
// An input is one byte and either an expression or three files: the lengths of the
// table and of its memos (2 bytes each), the table, the memos, the index.

#include <cstdint>
#include <cstring>
#include <string>
#include <vector>

#include "platform/base/files.h"
#include "platform/data/engine/engine_api.h"

namespace {

using namespace quillbox;

const std::string& Folder() {
  static const std::string folder = TempFolder();
  return folder;
}

void ReadAll(TAdsHandle table, TAdsHandle order) {
  int fields = 0, length = 0;
  AdsGetNumFields(table, fields);
  AdsGetRecordLength(table, length);
  std::string text, image(static_cast<std::size_t>(length), ' ');
  AdsGetEncodingNotice(table, text);
  AdsGotoTop(order);
  bool eof = false;
  for (int i = 0; i < 300 && AdsAtEOF(table, eof) == kAdsOk && !eof; ++i) {
    AdsGetRecord(table, image);
    for (int field = 1; field <= fields; ++field) AdsGetField(table, field, text);
    std::uint32_t place = 0;
    AdsGetKeyNum(order, kAdsIgnoreFilters, place);
    if (AdsSkip(order, 1) != kAdsOk) return;
  }
}

void Change(TAdsHandle table) {
  int fields = 0;
  AdsGetNumFields(table, fields);
  for (const std::uint32_t record : {1u, 2u, 0u}) {
    if (record ? AdsGotoRecord(table, record) : AdsAppendRecord(table)) continue;
    for (int field = 1; field <= fields; ++field) {
      std::string text;  // an edit at both ends keeps what lies between
      if (record == 1 && AdsGetField(table, field, text) == kAdsOk &&
          AdsSetField(table, field, "1" + text + "1") == kAdsOk)
        continue;
      AdsSetField(table, field, record % 2 ? "1" : "20200101");
    }
    AdsWriteRecord(table);
    AdsCancelUpdate(table);
  }
  AdsGotoTop(table);
  AdsDeleteRecord(table);
}

void TryTable(std::string_view input) {
  if (input.size() < 4) return;
  std::uint16_t lengths[2];
  std::memcpy(lengths, input.data(), 4);
  input.remove_prefix(4);
  const std::string name = JoinPath(Folder(), "FUZZ.DBF");
  const std::string_view table = input.substr(0, lengths[0]);
  input.remove_prefix(table.size());
  const std::string_view memos = input.substr(0, lengths[1]);
  input.remove_prefix(memos.size());
  SaveFile(name, table);
  SaveFile(ChangeFileExt(name, ".FPT"), memos);
  SaveFile(ChangeFileExt(name, ".DBT"), memos);
  if (input.empty())
    DeleteFile(ChangeFileExt(name, ".CDX"));
  else
    SaveFile(ChangeFileExt(name, ".CDX"), input);

  TAdsHandle handle = 0;
  if (AdsOpenTable(0, name, "", kAdsCdx, kAdsAnsi, 0, 1, kAdsExclusive, handle) != kAdsOk) return;
  std::vector<TAdsHandle> orders;
  AdsGetAllIndexes(handle, orders);
  orders.push_back(handle);
  for (const TAdsHandle order : orders) ReadAll(handle, order);
  Change(handle);
  for (const TAdsHandle order : orders) ReadAll(handle, order);
  AdsReindex61(handle, 512);
  AdsCreateIndex61(handle, "", "NEW", "RECNO()", "!DELETED()", "", kAdsCompound, 512);
  ReadAll(handle, orders.front());
  AdsCloseTable(handle);
}

void TryExpression(std::string_view text) {
  static const TAdsHandle table = [] {
    TAdsHandle made = 0;
    AdsCreateTable(0, JoinPath(Folder(), "EXPR.DBF"), "", kAdsCdx, kAdsAnsi, 0, 1, 0,
                   "NAME,C,10,0;AGE,N,5,2;DAY,D,8,0;OK,L,1,0;NOTE,M,10,0", made);
    AdsAppendRecord(made);
    AdsSetField(made, "NAME", "Anna");
    AdsSetField(made, "NOTE", "a long story");
    AdsWriteRecord(made);
    return made;
  }();
  int kind = 0;
  bool value = false;
  if (AdsEvalTestExpr(table, text, kind) == kAdsOk)
    AdsEvalLogicalExpr(table, kind == kAdsLogical ? std::string(text) : "EMPTY(" + std::string(text) + ")", value);
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  if (size == 0) return 0;
  const std::string_view input(reinterpret_cast<const char*>(data) + 1, size - 1);
  if (data[0] % 4)
    TryTable(input);
  else
    TryExpression(input);
  return 0;
}
