// The state stream: four counts, then for each paragraph five counts, its lines, its format
// entries and its characters. All numbers are little-endian.

#include <algorithm>
#include <bit>
#include <limits>

#include "controls/memo/text/text_streams.h"

namespace quillbox::memo {
namespace {

static_assert(std::endian::native == std::endian::little);

struct StoredHeader {
  std::int32_t text_length, line_count, longest_line, paragraph_count;
};
struct StoredParagraph {
  std::int32_t length, first_line, start, entry_count, line_count;
};
struct StoredLine {
  std::int32_t start, end, width, full_width, reserved, expandable_spaces, justify_from;
  std::uint32_t static_style;
  std::int32_t entry_index;
};
struct StoredEntry {
  std::int32_t column;
  std::uint8_t style;
  std::int8_t level;
  std::int16_t spare1;
  std::uint32_t background, text_color;
  std::int32_t context;
  std::int16_t cursor;
  std::int16_t stack[kMostOpenRules];
  std::int16_t spare2;
  std::uint8_t key_length, stop_length;
  std::int16_t spare3;
};
static_assert(sizeof(StoredLine) == 36 && sizeof(StoredEntry) == 60);

template <class T>
void Write(TStream& stream, const T& record) {
  stream.WriteBuffer(&record, sizeof record);
}

template <class T>
T Read(TStream& stream) {
  T record;
  stream.ReadBuffer(&record, sizeof record);
  return record;
}

template <class Small>
Small Narrowed(int value) {
  return static_cast<Small>(
      std::clamp<int>(value, std::numeric_limits<Small>::min(), std::numeric_limits<Small>::max()));
}

void Require(bool sound) {
  if (!sound) throw EReadError("The stored memo is damaged");
}

void WriteEntry(TStream& stream, const DynFormatEntry& entry) {
  StoredEntry stored{};
  stored.column = entry.column;
  stored.style = entry.style;
  stored.level = entry.level;
  stored.background = entry.background;
  stored.text_color = entry.text_color;
  stored.context = entry.context;
  stored.cursor = entry.cursor;
  std::transform(entry.stack.begin(), entry.stack.end(), stored.stack, Narrowed<std::int16_t>);
  stored.key_length = Narrowed<std::uint8_t>(entry.key_length);
  stored.stop_length = Narrowed<std::uint8_t>(entry.stop_length);
  Write(stream, stored);
}

DynFormatEntry ReadEntry(TStream& stream, int least_column, int length) {
  const auto stored = Read<StoredEntry>(stream);
  Require(stored.column >= least_column && stored.column <= length);
  Require(stored.level >= -1 && stored.level < kMostOpenRules);
  DynFormatEntry entry{stored.column,     stored.style,   stored.level,      stored.cursor,     stored.background,
                       stored.text_color, stored.context, stored.key_length, stored.stop_length};
  std::copy(std::begin(stored.stack), std::end(stored.stack), entry.stack.begin());
  return entry;
}

DisplayLineRecord ReadLine(TStream& stream, int start, int length) {
  constexpr int kWidest = 1 << 30;
  const auto line = Read<StoredLine>(stream);
  Require(line.start == start && line.end >= start && line.end <= length);
  Require(line.width >= 0 && line.width <= line.full_width && line.full_width < kWidest);
  Require(line.expandable_spaces >= 0 && line.expandable_spaces <= line.end - start);
  return {line.start,
          line.end,
          line.width,
          line.full_width,
          line.expandable_spaces,
          line.justify_from,
          line.static_style & (kInSpan - 1)};
}

ParagraphRecord ReadParagraph(TStream& stream) {
  const auto stored = Read<StoredParagraph>(stream);
  Require(stored.length >= 0 && stored.length <= stream.GetSize() - stream.GetPosition());
  Require(stored.line_count >= 1 && stored.entry_count >= 0);
  ParagraphRecord paragraph;
  paragraph.lines.clear();
  for (int i = 0; i < stored.line_count; ++i)
    paragraph.lines.push_back(ReadLine(stream, i > 0 ? paragraph.lines.back().end : 0, stored.length));
  Require(paragraph.lines.back().end == stored.length);
  for (int i = 0; i < stored.entry_count; ++i)
    paragraph.entries.push_back(ReadEntry(stream, paragraph.EndState().column, stored.length));
  paragraph.text.resize(stored.length);
  stream.ReadBuffer(paragraph.text.data(), stored.length);
  Require(paragraph.text.find_first_of(std::string_view("\r\0", 2)) == std::string::npos);
  return paragraph;
}

}  // namespace

void WriteState(TStream& stream, const MemoText& text, int longest_line) {
  Write(stream, StoredHeader{text.Length(), text.LineCount(), longest_line, text.ParagraphCount()});
  for (int i = 0; i < text.ParagraphCount(); ++i) {
    const ParagraphRecord& paragraph = text.Paragraph(i);
    Write(stream, StoredParagraph{paragraph.Length(), text.FirstLine(i), text.ParagraphStart(i),
                                  static_cast<int>(paragraph.entries.size()), paragraph.LineCount()});
    for (const DisplayLineRecord& line : paragraph.lines)
      Write(stream, StoredLine{line.start, line.end, line.width, line.full_width, 0, line.expandable_spaces,
                               line.justify_from, line.static_style, paragraph.EntriesBefore(line.start)});
    for (const DynFormatEntry& entry : paragraph.entries) WriteEntry(stream, entry);
    stream.WriteText(paragraph.text);
  }
}

std::vector<ParagraphRecord> ReadState(TStream& stream) {
  const auto header = Read<StoredHeader>(stream);
  Require(header.paragraph_count >= 1);
  std::vector<ParagraphRecord> paragraphs;
  for (int i = 0; i < header.paragraph_count; ++i) {
    paragraphs.push_back(ReadParagraph(stream));
    if (i > 0) paragraphs[i].start_state = paragraphs[i - 1].EndState();
  }
  return paragraphs;
}

}  // namespace quillbox::memo
