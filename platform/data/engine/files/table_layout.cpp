#include "platform/data/engine/files/table_layout.h"

#include <algorithm>
#include <charconv>
#include <set>

#include "platform/base/byte_order.h"
#include "platform/base/collation.h"
#include "platform/base/dates.h"
#include "platform/base/text_tools.h"
#include "platform/data/engine/engine_error.h"
#include "platform/data/engine/text/table_encoding.h"

namespace quillbox {

namespace {

constexpr int kDescriptor = 32;
constexpr int kBacklink = 263;  // the extended version keeps room for the name of a container

[[noreturn]] void Damaged(const DiskFile& file, const std::string& reason) {
  throw EngineError(kAdsFileDamaged, "The table \"" + file.Name() + "\" is damaged: " + reason +
                                         ". Repair it with the program that made it, or open a copy.");
}

TAdsFieldType TypeOf(char letter, int length, bool extended) {
  switch (letter) {
    case 'C':
    case 'V': return kAdsString;
    case 'N':
    case 'F': return kAdsNumeric;
    case 'L': return kAdsLogical;
    case 'D': return kAdsDate;
    case 'M': return kAdsMemo;
    case 'G':
    case 'W': return kAdsBinary;
    case 'P': return kAdsImage;
    case 'B': return extended && length == 8 ? kAdsDouble : kAdsBinary;
    case 'O': return length == 8 ? kAdsDouble : kAdsRaw;
    case 'I': return length == 4 ? kAdsInteger : kAdsRaw;
    case 'T': return length == 8 ? kAdsTimeStamp : kAdsRaw;
    case 'Y': return length == 8 ? kAdsCurrency : kAdsRaw;
    default: return kAdsRaw;
  }
}

std::string FieldName(const char* bytes) {
  std::string_view name(bytes, 11);
  name = name.substr(0, name.find('\0'));
  return std::string(TrimmedRight(name));
}

// The header keeps two bytes of its own length, but statistics programs write tables of 2047 columns and more.
// Then no end mark stands before that length, and one stands just behind a longer one.
int WholeHeaderLength(const DiskFile& file, std::uint64_t file_size, int kept) {
  constexpr std::uint64_t kRoom = 0x10000, kMost = 32 * kRoom;
  std::string header(static_cast<std::size_t>(kept), '\0');
  header.resize(file.ReadSome(0, header.data(), header.size()));
  for (std::size_t at = kDescriptor; at < header.size(); at += kDescriptor)
    if (header[at] == '\r') return kept;
  if (kept % kDescriptor != 1) return kept;
  const std::uint64_t most = std::min(file_size, kMost);
  for (std::uint64_t length = static_cast<std::uint64_t>(kept) + kRoom; length <= most; length += kRoom) {
    char mark = 0;
    file.Read(length - 1, &mark, 1);
    if (mark == '\r') return static_cast<int>(length);
  }
  return kept;
}

// The header keeps two bytes of a record's length, but statistics programs write longer records.
// Then the file has room for just as many of the whole length, with or without an end mark.
int WholeRecordLength(const TableLayout& layout, std::uint64_t file_size) {
  constexpr std::uint64_t kKept = 0x10000, kMost = 0x7FFFFFFF;
  const std::uint64_t records = layout.record_count;
  for (const std::uint64_t mark : {0, 1}) {
    const std::uint64_t bytes = file_size - static_cast<std::uint64_t>(layout.header_length) - mark;
    if (records == 0 || bytes % records != 0) continue;
    const std::uint64_t length = bytes / records;
    if (length >= kKept && length <= kMost && length % kKept == static_cast<std::uint64_t>(layout.record_length))
      return static_cast<int>(length);
  }
  return layout.record_length;
}

// Long strings keep the high byte of their length where others have decimals.
// That is so in a table whose records have room for them.
void PlaceFields(const DiskFile& file, std::uint64_t file_size, TableLayout& layout) {
  int short_sum = 1, long_sum = 1;
  for (const FieldInfo& field : layout.fields) {
    short_sum += field.length;
    long_sum += field.length + (field.letter == 'C' ? field.decimals * 256 : 0);
  }
  const int whole = WholeRecordLength(layout, file_size);
  if (whole != layout.record_length && whole != long_sum)
    throw EngineError(kAdsUnsupported,
                      "The table \"" + file.Name() +
                          "\" has a text of more than 65535 bytes, too long for its column. Save the table from "
                          "LibreOffice Calc, which keeps long texts in a file of their own.");
  layout.record_length = whole;
  const bool long_strings = short_sum != layout.record_length && long_sum == layout.record_length;
  int offset = 1;
  for (FieldInfo& field : layout.fields) {
    if (field.letter == 'C') field.length += long_strings ? field.decimals * 256 : 0;
    if (field.type != kAdsNumeric && field.type != kAdsDouble) field.decimals = 0;
    field.offset = offset;
    offset += field.length;
  }
}

}  // namespace

int TableLayout::FindField(std::string_view name) const {
  const auto find = [this](std::string_view wanted) {
    for (std::size_t i = 0; i < fields.size(); ++i)
      if (SameLetters(fields[i].name, wanted)) return static_cast<int>(i);
    return -1;
  };
  const int found = find(name);
  return found < 0 && name.size() > 10 ? find(name.substr(0, 10)) : found;
}

void TableLayout::ShowNames() {
  constexpr std::size_t kLongestName = 10;
  for (FieldInfo& field : fields) {
    encoding.Count(field.name, characters_of_names);
    field.name.resize(encoding.ToProcess(field.name.data(), field.name.size()));
    std::replace(field.name.begin(), field.name.end(), '\xA0', ' ');  // as headings from web pages have it
    if (field.name.size() > 1 && field.name.back() == kStandInOfTexts) field.name.pop_back();  // cut in two
    field.name.resize(TrimmedRight(field.name).size());
  }
  // Some programs that cut long names do not look whether two become one.
  std::set<std::string> all, seen;
  for (const FieldInfo& field : fields) all.insert(FoldedLetters(field.name));
  for (FieldInfo& field : fields) {
    if (seen.insert(FoldedLetters(field.name)).second) continue;
    const std::string stem = field.name;
    for (int number = 2; !all.insert(FoldedLetters(field.name)).second; ++number) {
      const std::string tail = "_" + std::to_string(number);
      field.name = stem.substr(0, kLongestName - tail.size()) + tail;
    }
  }
}

bool TableLayout::Extended() const { return version >= kExtendedVersion && version <= kExtendedVersion + 2; }

bool TableLayout::IsOfSpreadsheet() const {
  return version == 0x83 && header_length == kDescriptor * (static_cast<int>(fields.size()) + 1) + 1;
}

bool TableLayout::HasMemo() const {
  return std::any_of(fields.begin(), fields.end(), [](const FieldInfo& f) { return f.IsMemo(); });
}

namespace {

// A spreadsheet that replaces a table with long texts may write the head of the new memo file over it.
void RefuseHeadOfMemoFile(const DiskFile& file, std::uint64_t size) {
  std::string head(512, '\0');
  if (size != head.size()) return;
  file.Read(0, head.data(), head.size());
  if (head.find_first_not_of('\0', 4) != head.npos) return;
  throw EngineError(kAdsFileDamaged,
                    "The table \"" + file.Name() +
                        "\" holds nothing: the spreadsheet has failed to replace it. Save it again "
                        "from the spreadsheet.");
}

// The first 32 bytes.
TableLayout ReadHead(const DiskFile& file, std::uint64_t size) {
  char head[32];
  if (size < sizeof head + 1) Damaged(file, "it is too short for a table");
  RefuseHeadOfMemoFile(file, size);
  file.Read(0, head, sizeof head);
  TableLayout layout;
  layout.version = static_cast<std::uint8_t>(head[0]);
  if (layout.version == 0x02 || layout.version == 0xFB || (layout.version & 7) == 4)
    throw EngineError(
        kAdsUnsupported,
        "The table \"" + file.Name() + "\" has a format that cannot be read here. Save it as a dBASE III table.");
  if (constexpr int kEncryptedAt = 15; head[kEncryptedAt] == 1)
    throw EngineError(kAdsUnsupported,
                      "The table \"" + file.Name() + "\" is encrypted. Save a copy of it without a password.");
  layout.record_count = LoadLittle<std::uint32_t>(head + 4);
  layout.header_length = WholeHeaderLength(file, size, LoadLittle<std::uint16_t>(head + 8));
  layout.record_length = LoadLittle<std::uint16_t>(head + 10);
  layout.language = static_cast<std::uint8_t>(head[29]);
  layout.has_own_index = head[kOwnFilesAt] & kOwnIndexBit;
  if (layout.header_length < 33 || static_cast<std::uint64_t>(layout.header_length) > size)
    Damaged(file, "its header does not fit into the file");
  return layout;
}

// The hidden field whose bits say which values are empty or short.
struct FlagsField {
  int index = -1;
  int bits = 0;  // that the other fields ask for
};

FlagsField ReadFields(const DiskFile& file, TableLayout& layout) {
  std::string header(static_cast<std::size_t>(layout.header_length), '\0');
  file.Read(0, header.data(), header.size());
  const bool extended = layout.Extended();
  FlagsField hidden;
  for (std::size_t at = kDescriptor; at + kDescriptor <= header.size() && header[at] != '\r'; at += kDescriptor) {
    const char* bytes = header.data() + at;
    const int flags = extended ? static_cast<unsigned char>(bytes[18]) : 0;
    FieldInfo field;
    field.name = FieldName(bytes);
    field.header_place = static_cast<int>(at);
    field.letter = bytes[11];
    field.length = static_cast<unsigned char>(bytes[16]);
    field.decimals = static_cast<unsigned char>(bytes[17]);
    field.type = TypeOf(field.letter, field.length, extended);
    field.binary = (flags & 0x04) != 0;
    field.auto_number = (flags & 0x0C) == 0x0C;
    if (field.letter == 'V' || field.letter == 'Q') field.short_bit = hidden.bits++;
    if (flags & 0x02) field.null_bit = hidden.bits++;
    if (field.letter == '0') hidden.index = static_cast<int>(layout.fields.size());
    if (field.length == 0 && field.letter != 'C') Damaged(file, "the field \"" + field.name + "\" has no length");
    layout.fields.push_back(std::move(field));
  }
  return hidden;
}

void CheckFields(const DiskFile& file, const TableLayout& layout) {
  const FieldInfo& last = layout.fields.back();
  if (last.offset + last.length > layout.record_length) Damaged(file, "its fields are longer than its records");
  for (const FieldInfo& field : layout.fields) {
    if (field.IsMemo() && field.length != 4 && field.length != 10)
      Damaged(file, "the memo field \"" + field.name + "\" has a wrong length");
    if (field.type == kAdsDate && field.length != 8)
      Damaged(file, "the date field \"" + field.name + "\" has a wrong length");
  }
}

void TakeOutFlagsField(const DiskFile& file, FlagsField hidden, TableLayout& layout) {
  if (hidden.index >= 0) {
    if (hidden.bits > 8 * layout.fields[hidden.index].length) Damaged(file, "it has no room for its empty values");
    layout.null_flags = layout.fields[hidden.index].offset;
    layout.null_flags_length = layout.fields[hidden.index].length;
    layout.fields.erase(layout.fields.begin() + hidden.index);
  } else if (hidden.bits > 0) {
    for (FieldInfo& field : layout.fields) field.null_bit = field.short_bit = -1;
  }
}

}  // namespace

namespace {

// Texts have letters where a table has the date of its last change; the others are archives (.xlsx, .ods, .gz).
bool IsOtherKindOfFile(const DiskFile& file) {
  char bytes[4] = {};
  const std::string_view head(bytes, file.ReadSome(0, bytes, sizeof bytes));
  return head.starts_with("PK") || head.starts_with("\x1F\x8B") || static_cast<unsigned char>(bytes[2]) > 12 ||
         static_cast<unsigned char>(bytes[3]) > 31;
}

TableLayout ReadWholeLayout(const DiskFile& file) {
  const std::uint64_t size = file.Size();
  TableLayout layout = ReadHead(file, size);
  const FlagsField hidden = ReadFields(file, layout);
  if (layout.fields.empty()) Damaged(file, "it has no fields");
  PlaceFields(file, size, layout);
  CheckFields(file, layout);
  TakeOutFlagsField(file, hidden, layout);
  layout.stored_as_seen =
      hidden.index < 0 && std::none_of(layout.fields.begin(), layout.fields.end(), [](const FieldInfo& f) {
        return f.type == kAdsCurrency || f.type == kAdsTimeStamp;
      });
  const std::uint64_t records = (size - layout.header_length) / static_cast<std::uint64_t>(layout.record_length);
  if (layout.record_count > records)
    Damaged(file, "it should hold " + std::to_string(layout.record_count) + " records, but ends after " +
                      std::to_string(records));
  const std::uint64_t bytes = std::uint64_t{layout.record_count} * static_cast<std::uint64_t>(layout.record_length);
  if (file.IsHollow(static_cast<std::uint64_t>(layout.header_length), bytes))
    Damaged(file, "it should hold " + std::to_string(layout.record_count) + " records, but nearly all are missing");
  return layout;
}

}  // namespace

TableLayout ReadLayout(const DiskFile& file) try { return ReadWholeLayout(file); } catch (const EngineError&) {
  if (!IsOtherKindOfFile(file)) throw;
  throw EngineError(kAdsUnsupported,
                    "The file \"" + file.Name() +
                        "\" is no dBASE table. Open it in LibreOffice Calc and save it from there with the file "
                        "type \"dBASE (.dbf)\" and the character set \"Unicode (UTF-8)\".");
}

namespace {

[[noreturn]] void BadField(const std::string& field, const std::string& reason) {
  throw EngineError(kAdsBadArgument, "The table cannot be created: column \"" + field + "\" " + reason + ".");
}

struct NamedType {
  std::string_view name;
  char letter;
  int length;  // 0: as given
};
constexpr NamedType kTypes[] = {
    {"C", 'C', 0},     {"CHARACTER", 'C', 0}, {"N", 'N', 0},     {"NUMERIC", 'N', 0}, {"F", 'F', 0},
    {"L", 'L', 1},     {"LOGICAL", 'L', 1},   {"D", 'D', 8},     {"DATE", 'D', 8},    {"M", 'M', 10},
    {"MEMO", 'M', 10}, {"DOUBLE", 'B', 8},    {"B", 'B', 8},     {"INTEGER", 'I', 4}, {"I", 'I', 4},
    {"T", 'T', 8},     {"TIMESTAMP", 'T', 8}, {"MONEY", 'Y', 8}, {"Y", 'Y', 8},
};

std::vector<std::string_view> Split(std::string_view text, char separator) {
  std::vector<std::string_view> parts;
  while (true) {
    const std::size_t end = text.find(separator);
    parts.push_back(Trimmed(text.substr(0, end)));
    if (end == std::string_view::npos) return parts;
    text.remove_prefix(end + 1);
  }
}

int ParseLength(std::string_view text) {
  int value = 0;
  std::from_chars(text.data(), text.data() + text.size(), value);
  return value;
}

FieldInfo ParseField(std::string_view text) {
  const std::vector<std::string_view> parts = Split(text, ',');
  FieldInfo field;
  field.name = UpperCase(parts[0]);
  const bool named = !field.name.empty() && field.name.size() <= 10 &&
                     field.name.find_first_of(" .;\"'") == std::string::npos && !IsDigit(field.name[0]);
  if (!named) BadField(field.name, "needs a name of 1 to 10 letters, digits and \"_\"");
  const auto type = std::find_if(std::begin(kTypes), std::end(kTypes), [&](const NamedType& t) {
    return parts.size() > 1 && SameText(t.name, parts[1]);
  });
  if (type == std::end(kTypes)) BadField(field.name, "has an unknown type");
  field.letter = type->letter;
  field.length = type->length ? type->length : parts.size() > 2 ? ParseLength(parts[2]) : 0;
  field.decimals = parts.size() > 3 && (type->length == 0 || type->letter == 'B') ? ParseLength(parts[3]) : 0;
  const bool number = field.letter == 'N' || field.letter == 'F';
  if (field.letter == 'C') field.decimals = 0;
  if (field.length < 1 || field.length > (number ? 32 : 65000)) BadField(field.name, "has a wrong length");
  if (field.decimals < 0 || field.decimals > 18 ||
      (number && field.decimals > 0 && field.decimals > field.length - 2))
    BadField(field.name, "has too many decimals");
  return field;
}

}  // namespace

TableLayout ParseFieldList(std::string_view fields, int table_type, int char_type) {
  TableLayout layout;
  for (const std::string_view part : Split(fields, ';')) {
    if (part.empty()) continue;
    FieldInfo field = ParseField(part);
    for (const FieldInfo& other : layout.fields)
      if (other.name == field.name) BadField(field.name, "is there twice");
    layout.fields.push_back(std::move(field));
  }
  if (layout.fields.empty() || layout.fields.size() > 2046)
    throw EngineError(kAdsBadArgument, "A table needs between 1 and 2046 fields.");

  const bool extended = std::any_of(layout.fields.begin(), layout.fields.end(), [](const FieldInfo& f) {
    return std::string_view("BITY").find(f.letter) != std::string_view::npos;
  });
  int offset = 1;
  for (FieldInfo& field : layout.fields) {
    if (extended && field.letter == 'M') field.length = 4;
    field.type = TypeOf(field.letter, field.length, extended);
    field.offset = offset;
    offset += field.length;
  }
  if (offset > 65535) throw EngineError(kAdsBadArgument, "The fields of the table are too long for one record.");
  layout.record_length = offset;
  const std::size_t header = kDescriptor * (layout.fields.size() + 1) + 1 + (extended ? kBacklink : 0);
  layout.header_length = static_cast<int>(header);
  layout.version = extended ? kExtendedVersion : !layout.HasMemo() ? 0x03 : table_type == kAdsNtx ? 0x83 : 0xF5;
  layout.language =
      LanguageByteOf(char_type == kAdsOem ? "850" : std::to_string(static_cast<int>(ProcessCodePage())));
  return layout;
}

std::string BuildHeader(const TableLayout& layout) {
  std::string header(static_cast<std::size_t>(layout.header_length), '\0');
  int year = 0, month = 0, day = 0;
  DecodeDate(Date(), year, month, day);
  header[0] = static_cast<char>(layout.version);
  header[1] = static_cast<char>(year % 100);
  header[2] = static_cast<char>(month);
  header[3] = static_cast<char>(day);
  StoreLittle(&header[4], layout.record_count);
  StoreLittle(&header[8], static_cast<std::uint16_t>(layout.header_length));
  StoreLittle(&header[10], static_cast<std::uint16_t>(layout.record_length));
  if (layout.version == kExtendedVersion && layout.HasMemo()) header[kOwnFilesAt] = kOwnMemoBit;
  header[29] = static_cast<char>(layout.language);
  char* at = header.data() + kDescriptor;
  for (const FieldInfo& field : layout.fields) {
    field.name.copy(at, 10);
    at[11] = field.letter;
    StoreLittle(at + 12, layout.version == kExtendedVersion ? static_cast<std::uint32_t>(field.offset) : 0u);
    at[16] = static_cast<char>(field.length & 0xFF);
    at[17] = static_cast<char>(field.letter == 'C' ? field.length >> 8 : field.decimals);
    at += kDescriptor;
  }
  *at = '\r';
  return header;
}

}  // namespace quillbox
