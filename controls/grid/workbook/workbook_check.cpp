#include "controls/grid/workbook/workbook_check.h"

#include <zlib.h>

#include <array>

namespace quillbox {
namespace {

constexpr std::string_view kPartMark = "PK\x03\x04", kEndMark = "PK\x05\x06";
constexpr size_t kPartHeader = 30, kNameLengthAt = 26, kExtraLengthAt = 28, kEndRecord = 22;

// Follows the tags of an XML text. Brackets stand nowhere else in what the library writes.
struct TagCount {
  void Take(char c) {
    if (last == '<' && c != '?') open += c == '/' ? -1 : 1;
    if (last == '/' && c == '>') --open;
    if (before_last == '<' && last == 'c' && c == ' ') ++cells;
    if (c == '<' || c == '>') in_tag = c == '<';
    any = any || open > 0;
    before_last = last;
    last = c;
  }
  bool Whole() const { return any && open == 0 && !in_tag; }

  std::int64_t open = 0, cells = 0;
  bool any = false, in_tag = false;
  char last = 0, before_last = 0;
};

// Unpacks the part at the start of `bytes` and takes it off. False when it is damaged.
bool CountTags(std::string_view& bytes, TagCount& count) {
  z_stream stream{};
  if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) return false;
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
  stream.avail_in = static_cast<uInt>(bytes.size());
  std::array<char, 1 << 16> text;
  int state = Z_OK;
  while (state == Z_OK) {
    stream.next_out = reinterpret_cast<Bytef*>(text.data());
    stream.avail_out = text.size();
    state = inflate(&stream, Z_NO_FLUSH);
    for (const char c : std::string_view(text.data(), text.size() - stream.avail_out)) count.Take(c);
  }
  bytes.remove_prefix(stream.total_in);
  inflateEnd(&stream);
  return state == Z_STREAM_END;
}

size_t TwoBytes(std::string_view bytes, size_t place) {
  return static_cast<unsigned char>(bytes[place]) + 256u * static_cast<unsigned char>(bytes[place + 1]);
}

}  // namespace

bool WorkbookIsWhole(std::string_view workbook, std::int64_t cells) {
  if (workbook.size() < kEndRecord || !workbook.substr(workbook.size() - kEndRecord).starts_with(kEndMark))
    return false;
  while (workbook.size() >= kPartHeader && workbook.starts_with(kPartMark)) {
    const size_t header = kPartHeader + TwoBytes(workbook, kNameLengthAt) + TwoBytes(workbook, kExtraLengthAt);
    if (header > workbook.size()) return false;
    workbook.remove_prefix(header);
    TagCount count;
    if (!CountTags(workbook, count) || !count.Whole()) return false;
    cells -= count.cells;
  }
  return cells == 0;
}

}  // namespace quillbox
