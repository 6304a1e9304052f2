// Feeds the table engine with damaged files, for libFuzzer:
//
//   clang++ -std=c++20 -g -O1 -fsanitize=fuzzer,address,undefined -fno-sanitize-recover=all -I. \
//       platform/data/tools/fuzz_tables.cpp platform/data/engine/*.cpp platform/base/*.cpp -o fuzz_tables
//   ./fuzz_tables -seeds=FOLDER      writes inputs made from good tables
//   ./fuzz_tables -max_len=20000 FOLDER
//
// An input is one byte and either an expression or three files: the lengths of the
// table and of its memos (2 bytes each), the table, the memos, the index.

#include <cstdint>
#include <cstdlib>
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
    for (int field = 1; field <= fields; ++field) AdsSetField(table, field, record % 2 ? "1" : "20200101");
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

std::string Packed(const std::string& name) {
  const std::string table = ReadFile(name);
  const auto beside = [&](const char* extension) {
    const std::string other = ChangeFileExt(name, extension);
    return FileExists(other) ? ReadFile(other) : std::string();
  };
  const std::string memos = beside(".FPT");
  const std::uint16_t lengths[2] = {static_cast<std::uint16_t>(table.size()),
                                    static_cast<std::uint16_t>(memos.size())};
  return '\1' + std::string(reinterpret_cast<const char*>(lengths), 4) + table + memos + beside(".CDX");
}

void WriteSeeds(const std::string& folder, const std::vector<std::string>& tables) {
  ForceDirectories(folder);
  int number = 0;
  for (const std::string& name : tables)
    SaveFile(JoinPath(folder, "given" + std::to_string(++number)), Packed(name));
  for (const char* fields :
       {"WORD,C,12,0;AGE,N,4,0;NOTE,M,10,0", "WORD,C,12,0;W,DOUBLE,8,0;I,INTEGER,4,0;T,TIMESTAMP,8,0"}) {
    const std::string name = JoinPath(Folder(), "SEED.DBF");
    TAdsHandle table = 0;
    AdsCreateTable(0, name, "", kAdsCdx, kAdsAnsi, 0, 1, 0, fields, table);
    for (int i = 0; i < 120; ++i) {
      AdsAppendRecord(table);
      AdsSetField(table, 1, std::to_string(i * 7919 % 1000));
      AdsSetField(table, 2, std::to_string(i % 7));
      if (i < 5) AdsSetField(table, 3, "12");
      AdsWriteRecord(table);
    }
    AdsCreateIndex61(table, "", "WORD", "WORD", "", "", kAdsCompound, 512);
    AdsCreateIndex61(table, "", "SECOND", "UPPER(WORD)", "RECNO() > 3", "", kAdsCompound | kAdsDescending, 512);
    AdsCloseTable(table);
    SaveFile(JoinPath(folder, "table" + std::to_string(++number)), Packed(name));
  }
  for (const char* text : {"NAME = 'Anna' .AND. (AGE + 1) / 2 > 3 OR !DELETED()",
                           "IIF(OK, DTOS(DAY), STR(AGE, 5, 1)) + [x]", "BETWEEN(DAY, CTOD('01/01/20'), DATE() - 3)",
                           "INLIST(SUBSTR(NAME, 2, 1), 'a', \"b\") AND CONTAINS(NOTE, 'sto*')"})
    SaveFile(JoinPath(folder, "text" + std::to_string(++number)), '\0' + std::string(text));
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int* count, char*** values) {
  constexpr std::string_view kSeeds = "-seeds=";
  for (int i = 1; i < *count; ++i) {
    const std::string_view value = (*values)[i];
    if (!value.starts_with(kSeeds)) continue;
    WriteSeeds(std::string(value.substr(kSeeds.size())), {*values + i + 1, *values + *count});
    std::exit(0);
  }
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  if (size == 0) return 0;
  const std::string_view input(reinterpret_cast<const char*>(data) + 1, size - 1);
  if (data[0] % 4)
    TryTable(input);
  else
    TryExpression(input);
  return 0;
}
