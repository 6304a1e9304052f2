#pragma once

#include <array>
#include <optional>
#include <vector>

#include "controls/memo/text/paragraph.h"
#include "platform/base/text_metrics.h"

namespace quillbox::memo {

struct MemoFonts {
  FontSpec font, alt_font;  // bold and italic come from the style
  unsigned font_style = 0;
  int tab_stops = 8;
  bool static_format = true;
  friend bool operator==(const MemoFonts&, const MemoFonts&) = default;
};

// A piece of a paragraph in one look: no tab, code or format entry lies inside it.
struct TextRun {
  enum class Kind { Text, Tab, Code };
  Kind kind;
  int from, to;
  unsigned style;  // as shown
  const DynFormatEntry* entry;
};

// The runs between two columns; `static_style` is that of the first.
std::vector<TextRun> RunsOf(const ParagraphRecord& paragraph, int from, int to, unsigned static_style,
                            const MemoFonts& fonts);

// The widths of characters in all styles. They add up, so wrapping, caret and print agree.
class TextMeasure {
 public:
  explicit TextMeasure(const MemoFonts& fonts = {}) : fonts_(fonts) {}
  const MemoFonts& Fonts() const { return fonts_; }
  FontSpec SpecOf(unsigned style) const;
  const FontMetrics& MetricsOf(unsigned style) const;
  const FontMetrics& Plain() const { return MetricsOf(fonts_.font_style); }
  int CharacterWidth() const;  // of a space; the unit of tab stops and columns
  int BehindTab(int x) const;

 private:
  MemoFonts fonts_;
  mutable std::array<std::optional<FontMetrics>, 8> metrics_;  // by bold, italic and which font
};

}  // namespace quillbox::memo
