#include "controls/memo/layout/text_measure.h"

#include <algorithm>

namespace quillbox::memo {

std::vector<TextRun> RunsOf(const ParagraphRecord& paragraph, int from, int to, unsigned static_style,
                            const MemoFonts& fonts) {
  const std::string& text = paragraph.text;
  const auto kind_of = [&](char c) {
    if (c == '\t') return TextRun::Kind::Tab;
    return fonts.static_format && IsStaticCode(c) ? TextRun::Kind::Code : TextRun::Kind::Text;
  };
  std::vector<TextRun> runs;
  const int entries = static_cast<int>(paragraph.entries.size());
  int next_entry = paragraph.EntriesBefore(from);
  while (from < to) {
    while (next_entry < entries && paragraph.entries[next_entry].column <= from) ++next_entry;
    const DynFormatEntry& entry = paragraph.EntryBefore(next_entry);
    const int limit = next_entry < entries ? std::min(to, paragraph.entries[next_entry].column) : to;
    TextRun run{kind_of(text[from]), from, from + 1, entry.ShownStyle(static_style, fonts.font_style), &entry};
    if (run.kind == TextRun::Kind::Code) static_style ^= StyleOfCode(text[from]);
    while (run.kind == TextRun::Kind::Text && run.to < limit && kind_of(text[run.to]) == run.kind) ++run.to;
    runs.push_back(run);
    from = run.to;
  }
  return runs;
}

FontSpec TextMeasure::SpecOf(unsigned style) const {
  FontSpec spec = style & kAltFont ? fonts_.alt_font : fonts_.font;
  spec.bold = (style & kBold) != 0;
  spec.italic = (style & kItalic) != 0;
  return spec;
}

const FontMetrics& TextMeasure::MetricsOf(unsigned style) const {
  std::optional<FontMetrics>& metrics = metrics_[(style & (kBold | kItalic)) + (style & kAltFont ? 4 : 0)];
  if (!metrics) metrics = Measurer().Metrics(SpecOf(style));
  return *metrics;
}

int TextMeasure::CharacterWidth() const { return std::max<int>(1, Plain().widths[' ']); }

int TextMeasure::BehindTab(int x) const {
  constexpr int kMostColumns = 1000;
  if (fonts_.tab_stops < 1) return x;
  const int step = std::min(fonts_.tab_stops, kMostColumns) * CharacterWidth();
  return (x / step + 1) * step;
}

}  // namespace quillbox::memo
