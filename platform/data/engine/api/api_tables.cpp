#include "platform/base/files.h"
#include "platform/data/engine/api/api_call.h"
#include "platform/data/engine/api/connection.h"
#include "platform/data/engine/files/table_replacement.h"
#include "platform/data/engine/text/table_encoding.h"

namespace quillbox {

namespace {

std::string FullName(TAdsHandle connection, std::string_view name) {
  std::string full(name);
  if (ExtractFilePath(full).empty() && connection) full = JoinPath(Resolve<Connection>(connection).folder, full);
  return ExtractFileExt(full).empty() ? full + ".DBF" : full;
}

void CheckType(int table_type, const std::string& name) {
  if (table_type != kAdsNtx && table_type != kAdsCdx)
    throw EngineError(kAdsUnsupported,
                      "The table \"" + name + "\" cannot be used: only dBASE tables (.DBF) are known.");
}

std::string EncodingNotice(Table& table) {
  const std::string texts = "The texts of \"" + ExtractFileName(table.Name()) + "\" ";
  if (!table.UnsupportedEncoding().empty())
    return texts + "are in the encoding " + table.UnsupportedEncoding() +
           ", which is not supported: letters beyond A to Z are read wrongly. Save the table as UTF-8, under "
           "another name.";
  if (table.EncodingIsAssumed())
    return "Nothing tells in which character set the texts of \"" + ExtractFileName(table.Name()) +
           "\" are, so they are read in code page " + std::to_string(static_cast<int>(ProcessCodePage())) +
           ".\r\n\r\nIf accented letters look wrong, put a text file \"" +
           ExtractFileName(ChangeFileExt(table.Name(), ".CPG")) +
           "\" beside it that holds only the name of its character set, for example 850. Or save the table "
           "as UTF-8, under another name.";
  if (const std::uint32_t record = FindMisreadText(table))
    return "Some texts of \"" + ExtractFileName(table.Name()) +
           "\" are in another character set than the others, so their accented letters are wrong.\r\n\r\n"
           "They count as other words, and a filter by such a value leaves out their cases. The first one is in "
           "case " +
           std::to_string(record) + ". Correct them in the program that made the table.";
  if (table.Layout().encoding.Same()) return {};
  const std::uint64_t left_over = CountLacking(ProcessCodePage(), table.Characters());
  if (left_over == 0) return {};
  return texts + "are read in code page " + std::to_string(static_cast<int>(ProcessCodePage())) + ", which lacks " +
         std::to_string(left_over) +
         " of their characters. These are shown and counted as the closest letter or as \"" + kStandInOfTexts +
         "\". The file keeps them.";
}

TAdsHandle OpenCursor(TAdsHandle connection, int table_type, const Table::Request& request) {
  const std::shared_ptr<Table> table = Table::Open(request);
  const bool in_transaction = connection && Resolve<Connection>(connection).in_transaction;
  if (in_transaction) table->BeginTransaction();
  const bool read_only = request.read_only || !table->Writable();
  const TAdsHandle handle = Handles().Add(std::make_unique<Cursor>(table, connection, table_type, read_only));
  Cursor& cursor = Resolve<Cursor>(handle);
  if (table->OwnIndex()) cursor.AddOrders(table->OwnIndex(), false);
  cursor.GotoTop(nullptr);
  return handle;
}

}  // namespace

std::uint32_t AdsOpenTable(TAdsHandle connection, std::string_view name, std::string_view, int table_type,
                           int char_type, int, int, std::uint32_t options, TAdsHandle& table) {
  return Call([&] {
    Table::Request request;
    request.name = FullName(connection, name);
    CheckType(table_type, request.name);
    request.char_type = char_type;
    request.exclusive = options & kAdsExclusive;
    request.read_only = options & kAdsReadOnly;
    table = OpenCursor(connection, table_type, request);
  });
}

std::uint32_t AdsCreateTable(TAdsHandle connection, std::string_view name, std::string_view, int table_type,
                             int char_type, int, int, int memo_block, std::string_view fields, TAdsHandle& table,
                             std::string_view encoding) {
  return Call([&] {
    Table::Request request;
    request.name = FullName(connection, name);
    CheckType(table_type, request.name);
    request.char_type = char_type;
    request.exclusive = true;
    TableLayout layout = ParseFieldList(fields, table_type, char_type);
    if (!encoding.empty()) layout.language = LanguageByteOf(encoding);
    Table::Create(request.name, layout, memo_block);
    if (!encoding.empty() && layout.language == 0) SaveFile(FileOfTable(request.name, ".CPG"), encoding);
    table = OpenCursor(connection, table_type, request);
  });
}

std::uint32_t AdsCloseTable(TAdsHandle table) {
  return Call([&] {
    Resolve<Cursor>(table);
    Handles().Close(table);
  });
}

std::uint32_t AdsGetHandleType(TAdsHandle handle, int& type) {
  return Call([&] {
    const HandleObject* object = Handles().Find(handle);
    if (!object || object->Kind() == HandleKind::Search) throw EngineError(kAdsBadHandle, "The handle is closed.");
    type = static_cast<int>(object->Kind());
  });
}

std::uint32_t AdsGetTableType(TAdsHandle table, int& type) {
  return Call([&] { type = Resolve<Cursor>(table).TableType(); });
}

std::uint32_t AdsGetTableOpenOptions(TAdsHandle table, std::uint32_t& options) {
  return Call([&] {
    Cursor& cursor = Resolve<Cursor>(table);
    options = (cursor.Data().Exclusive() ? kAdsExclusive : 0) |
              (cursor.ReadOnly() ? kAdsReadOnly : kAdsMayUpdate | kAdsMayInsert);
  });
}

std::uint32_t AdsGetTableCodePage(TAdsHandle table, CodePage& page, bool& named, const CharacterCounts& further) {
  return Call([&] {
    Table& data = Resolve<Cursor>(table).Data();
    const TextEncoding& encoding = data.Layout().encoding;
    named = encoding.Known() && !(encoding.IsUtf8() && data.Characters().empty());
    page =
        !named ? ProcessCodePage() : BestWindowsPage(encoding.IsUtf8() ? data.Characters() : encoding.Repertoire());
    const CharacterCounts& names = data.Layout().characters_of_names;
    if (CountLacking(page, further) + CountLacking(page, names) == 0) return;
    CharacterCounts all = data.Characters();
    for (const auto* more : {&further, &names})
      for (const auto& [code, count] : *more) all[code] += count;
    page = BestWindowsPage(all);
    named = true;
  });
}

std::uint32_t AdsGetTableEncoding(TAdsHandle table, std::string& name) {
  return Call([&] { name = Resolve<Cursor>(table).Data().EncodingName(); });
}

std::uint32_t AdsGetEncodingNotice(TAdsHandle table, std::string& notice) {
  return Call([&] { notice = EncodingNotice(Resolve<Cursor>(table).Data()); });
}

std::uint32_t AdsReplaceTable(std::string_view name, std::string_view draft, TProgress& progress, bool& replaced) {
  replaced = false;
  return Call([&] { replaced = ReplaceTable(std::string(name), std::string(draft), progress); });
}

std::uint32_t AdsSettleChanges(TAdsHandle table, bool& alone) {
  return Call([&] { alone = Resolve<Cursor>(table).Data().Settle(); });
}

std::uint32_t AdsGetObstacleToTexts(TAdsHandle table, std::string& obstacle) {
  return Call([&] { obstacle = Resolve<Cursor>(table).Data().ObstacleToTexts(); });
}

std::uint32_t AdsIsTableAsLeft(TAdsHandle table, bool& as_left) {
  return Call([&] { as_left = Resolve<Cursor>(table).Data().IsAsLeft(); });
}

std::uint32_t AdsGetRecordLength(TAdsHandle table, int& length) {
  return Call([&] { length = Resolve<Cursor>(table).Data().Layout().record_length; });
}

std::uint32_t AdsCacheRecords(TAdsHandle table, int) {
  return Call([&] { Resolve<Cursor>(table); });
}

std::uint32_t AdsIsTableEncrypted(TAdsHandle table, bool& encrypted) {
  return Call([&] {
    Resolve<Cursor>(table);
    encrypted = false;
  });
}

std::uint32_t AdsIsEncryptionEnabled(TAdsHandle table, bool& enabled) {
  return AdsIsTableEncrypted(table, enabled);
}

std::uint32_t AdsEnableEncryption(TAdsHandle table, std::string_view) {
  return Call([&] {
    throw EngineError(kAdsUnsupported,
                      "The table \"" + Resolve<Cursor>(table).Data().Name() + "\" is not encrypted.");
  });
}

std::uint32_t AdsGetLastAutoinc(TAdsHandle table, std::uint32_t& value) {
  return Call([&] { value = Resolve<Cursor>(table).Data().LastAutoNumber().value_or(0); });
}

}  // namespace quillbox
