#include "platform/data/engine/text/table_encoding.h"

#include <algorithm>
#include <string_view>

#include "platform/base/files.h"
#include "platform/base/unicode.h"
#include "platform/data/engine/engine_error.h"
#include "platform/data/engine/engine_progress.h"
#include "platform/data/engine/table.h"

namespace quillbox {

namespace {

constexpr char kUtf8[] = "UTF-8";

struct Language {
  std::string_view encoding;
  std::string_view bytes;  // of the header; the first is written into new tables
};

constexpr Language kLanguages[] = {
    {"1252", "\x03\x57\x58\x59"},
    {"1250", "\xC8"},
    {"1251", "\xC9"},
    {"1253", "\xCB"},
    {"1254", "\xCA"},
    {"1255", "\x7D"},
    {"1256", "\x7E"},
    {"1257", "\xCC"},
    {"437", "\x01\x09\x0B\x0D\x0F\x11\x15\x18\x19\x1B"},
    {"737", "\x6A\x86"},
    {"850", "\x02\x0A\x0E\x10\x12\x14\x16\x1A\x1D\x25\x37"},
    {"852", "\x64\x1F\x22\x23\x40\x87"},
    {"857", "\x6B\x88"},
    {"860", "\x24"},
    {"861", "\x67"},
    {"863", "\x1C\x6C"},
    {"865", "\x66\x08\x17"},
    {"866", "\x65\x26"},
    {"874", "\x7C\x50"},
    {"932", "\x7B\x13"},
    {"936", "\x7A\x4D"},
    {"949", "\x79\x4E"},
    {"950", "\x78\x4F"},
    {"Macintosh", "\x04"},
    {"Mac Cyrillic", "\x96"},
};

std::string NotedEncoding(Table& table) {
  const std::string note = FileOfTable(table.Name(), ".CPG");
  if (!FileExists(note)) return {};
  constexpr std::size_t kLongestName = 40;
  std::string name(kLongestName, '\0');
  name.resize(DiskFile(note, DiskFile::Mode::Read).ReadSome(0, name.data(), name.size()));
  name = name.substr(0, name.find_first_of("\r\n"));
  std::erase_if(name,
                [](char c) { return static_cast<unsigned char>(c) < ' ' || static_cast<unsigned char>(c) > '~'; });
  return name;
}

std::string EncodingOfHeader(Table& table) {
  for (const Language& language : kLanguages)
    if (language.bytes.find(static_cast<char>(table.Layout().language)) != std::string_view::npos)
      return std::string(language.encoding);
  return {};
}

// With the number of its record, until `visit` says false. A damaged memo is reported to whoever reads it later.
template <class Visit>
void ForEachText(Table& table, Visit visit) {
  std::string memo;
  for (std::uint32_t number = 1; number <= table.Count(); ++number) {
    TellOfRecord(number, table.Count());
    const char* const record = table.Record(number);
    for (const FieldInfo& field : table.Layout().fields) {
      if (field.binary) continue;
      if (field.IsText() && !visit(table.Fields().Bytes(field, record), number)) return;
      const std::uint32_t block = field.type == kAdsMemo ? table.Fields().MemoBlock(field, record) : 0;
      if (block == 0) continue;
      try {
        table.Memo()->Read(block, memo);
      } catch (const EngineError&) {
        continue;
      }
      if (!visit(std::string_view(memo), number)) return;
    }
  }
}

struct Weighed {
  Utf8Evidence evidence = Utf8Evidence::None;
  bool plain = true;  // not one letter beyond A to Z
};

Weighed WeighTexts(Table& table) {
  constexpr int kEnoughTexts = 200;
  int in_favour = 0, against = 0;
  Weighed weighed;
  const auto weigh = [&](std::string_view text, std::uint32_t) {
    const Utf8Evidence evidence = WeighUtf8(text);
    if (weighed.plain) weighed.plain = std::ranges::none_of(text, [](char c) { return c & 0x80; });
    in_favour += evidence == Utf8Evidence::For;
    against += evidence == Utf8Evidence::Against;
    return in_favour + against < kEnoughTexts;
  };
  ForEachText(table, weigh);
  for (const FieldInfo& field : table.Layout().fields) weigh(field.name, 0);
  weighed.evidence = in_favour > against ? Utf8Evidence::For
                     : against > 0       ? Utf8Evidence::Against
                                         : Utf8Evidence::None;
  return weighed;
}

// In a UTF-8 table: its bytes are of another character set, or an accented letter inside a word was taken for
// something else.
bool IsMisread(std::string_view stored) {
  if (WeighUtf8(stored) == Utf8Evidence::Against) return true;
  const auto is_letter = [&](std::size_t at) {
    const char c = at < stored.size() ? static_cast<char>(stored[at] | 0x20) : ' ';
    return c >= 'a' && c <= 'z';
  };
  for (const std::string_view first : {"├", "Ã"}) {  // of its two characters: "S├╝d" or "SÃ¼d"
    for (std::size_t at = 0; (at = stored.find(first, at)) != stored.npos;) {
      at += first.size();
      char32_t second = 0;
      if (is_letter(at + DecodeUtf8(stored.substr(at), second)) && second >= 0x80) return true;
    }
  }
  bool in_words = false;  // "sch”ne", "h“tel"; a real quotation mark stands at the end of a word
  for (const std::string_view mark : {"„", "“", "”"})
    for (std::size_t at = 0; (at = stored.find(mark, at)) != stored.npos; at += mark.size()) {
      in_words = is_letter(at - 1) && is_letter(at + mark.size());
      if (!in_words) return false;
    }
  return in_words;
}

}  // namespace

FoundEncoding FindEncoding(Table& table, bool oem) {
  const std::string note = NotedEncoding(table), name = note.empty() ? EncodingOfHeader(table) : note;
  const auto named = TextEncoding::Named(name);
  if (named && named->IsUtf8()) return {*named, kUtf8, {}};
  if (named && note.empty()) return {*named, name, {}};
  // The note may be older than the table, which has been saved again as UTF-8.
  const auto [evidence, plain] = WeighTexts(table);
  if (evidence == Utf8Evidence::For) return {TextEncoding::Utf8(), kUtf8, {}};
  if (named) return {*named, name, {}};
  // Plain letters are the same in all of them. The first accent must be one that other programs read.
  if (name.empty() && plain && !oem) return {TextEncoding::Utf8(), kUtf8, {}};
  return {{}, {}, name, evidence == Utf8Evidence::Against};
}

std::uint8_t LanguageByteOf(std::string_view encoding) {
  for (const Language& language : kLanguages)
    if (language.encoding == encoding) return static_cast<std::uint8_t>(language.bytes[0]);
  return 0;
}

CharacterCounts CountCharacters(Table& table) {
  CharacterCounts counts;
  ForEachText(table, [&](std::string_view text, std::uint32_t) {
    table.Layout().encoding.Count(text, counts);
    return true;
  });
  return counts;
}

std::uint32_t FindMisreadText(Table& table) {
  std::uint32_t found = 0;
  if (!table.Layout().encoding.IsUtf8()) return found;
  ForEachText(table, [&](std::string_view text, std::uint32_t record) {
    if (IsMisread(text)) found = record;
    return found == 0;
  });
  return found;
}

}  // namespace quillbox
