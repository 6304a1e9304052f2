#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/ansi.h"
#include "platform/data/engine/engine_api.h"
#include "platform/data/engine/files/disk_file.h"
#include "platform/data/engine/text/text_encoding.h"

namespace quillbox {

struct FieldInfo {
  std::string name;
  char letter = 'C';  // the file's own type
  TAdsFieldType type = kAdsString;
  int offset = 0;  // in the record; the deletion mark is byte 0
  int length = 0;
  int decimals = 0;
  bool binary = false;       // bytes that no code page applies to
  bool auto_number = false;  // counted up by the table
  int null_bit = -1;         // in the hidden field of flags: no value
  int short_bit = -1;        // there too: the last byte holds the length in use
  int header_place = 0;      // of its description

  bool IsText() const { return type == kAdsString; }
  bool IsMemo() const { return type == kAdsMemo || type == kAdsBinary || type == kAdsImage; }
};

// What the header of a .DBF says: the fields and their places.
struct TableLayout {
  std::uint8_t version = 0x03;
  std::uint8_t language = 0;
  TextEncoding encoding;       // found when the table is opened
  bool has_own_index = false;  // says the header
  bool stored_as_seen = true;  // apart from texts, a record is its own image
  std::uint32_t record_count = 0;
  int header_length = 0;
  int record_length = 0;
  int null_flags = 0;  // offset of the hidden field, 0 when there is none
  int null_flags_length = 0;
  std::vector<FieldInfo> fields;
  CharacterCounts characters_of_names;  // as they were written

  // -1 when there is no such field. Names are stored with 10 characters; a longer
  // one finds the field that it was cut to.
  int FindField(std::string_view name) const;
  void ShowNames();  // in the page of the process, once `encoding` is known; no two alike
  bool HasMemo() const;
  bool IsOfSpreadsheet() const;  // with memos, as LibreOffice Calc begins its tables
  bool Extended() const;         // of the family with integers, times and values that may be missing
};

// The version from which integers, doubles and times exist; with it memo numbers
// are binary.
inline constexpr std::uint8_t kExtendedVersion = 0x30;

// The byte of the header that tells which files belong to the table.
inline constexpr int kOwnFilesAt = 28;
inline constexpr char kOwnIndexBit = 0x01, kOwnMemoBit = 0x02;

// Raises kAdsFileDamaged, or kAdsUnsupported for older and newer families.
TableLayout ReadLayout(const DiskFile& file);

// From "NAME,TYPE,length,decimals;..." with offsets, version and lengths filled in.
TableLayout ParseFieldList(std::string_view fields, int table_type, int char_type);
std::string BuildHeader(const TableLayout& layout);

}  // namespace quillbox
