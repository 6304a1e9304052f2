#pragma once

#include <map>

#include "wordproc/document/tests/fixture.h"
#include "wordproc/engine/paint/text_paint.h"

// An engine on fixed metrics: at 10 points each character is 10 wide and 16 high, with an ascent of
// 13. One layout unit is 15 twips. Texts are the sketches of the document's tests.
namespace quillbox::wp {

inline constexpr int kUnit = 15;

class FixedMetrics : public TextMeasurer {
 public:
  FixedMetrics() { SetMeasurer(this); }
  ~FixedMetrics() override { SetMeasurer(nullptr); }

  const FontMetrics& Metrics(const FontSpec& font) override {
    constexpr int kTenPoints = 13;
    FontMetrics& metrics = known_[font];
    const int size = std::abs(font.height);
    metrics.height = 16 * size / kTenPoints;
    metrics.ascent = size;
    metrics.widths.fill(static_cast<short>((font.bold ? 12 : 10) * size / kTenPoints));
    return metrics;
  }

 private:
  std::map<FontSpec, FontMetrics> known_;
};

class LaidOut : private FixedMetrics, public TWPRTFTextPaint {
 public:
  // The page holds `columns` characters in each of `rows` lines.
  explicit LaidOut(std::string_view sketch, int columns = 10, int rows = 50) {
    Text.EditOptions |= {wpActivateUndo, wpActivateRedo};
    PageBlock& page = Text.Header.Page;
    page.Width = page.LeftMargin + page.RightMargin + (columns * 10 + 1) * kUnit;
    page.Height = page.TopMargin + page.BottomMargin + rows * 16 * kUnit;
    Sketch(Text, Text.Body(), sketch);
  }

  TWPParRecord& Par(int index) const { return *Text.Edited().At(index); }
  TWPParRecord& Changed(int index) const {
    Par(index).MarkChanged();
    return Par(index);
  }
  const TWPLineRecord& Line(int par, int line = 0) { return Layout.Of(Par(par)).lines.at(line); }
  int X(int par, int offset) const { return Positions.GetCharX({&Par(par), offset}); }

  // "|" between lines
  std::string Lines(int par = 0) {
    std::string shown;
    for (const TWPLineRecord& line : Layout.Of(Par(par)).lines) {
      if (&line != &Line(par)) shown += '|';
      for (const char16_t c : Par(par).Text().substr(line.start, line.Length()))
        shown += c == kLineBreak ? '/' : static_cast<char>(c);
    }
    return shown;
  }
  // The page of each line; a blank between paragraphs.
  std::string PagesOfLines() {
    std::string shown;
    for (const TWPParRecord& par : Text.Body()) {
      if (par.Prev()) shown += ' ';
      for (const TWPLineRecord& line : Layout.Of(par).lines) shown += static_cast<char>('0' + line.page);
    }
    return shown;
  }
};

// A floating or inline object without a picture, in layout units.
inline TTextObj& AddBox(TWPRTFText& text, TextPos place, RefType type, const TRect& rect,
                        ObjectPtr object = MakeObject<TWPObject>()) {
  TTextObj& entry = text.References.AddObject(std::move(object));
  entry.Type = type;
  entry.RelX = rect.left * kUnit;
  entry.RelY = rect.top * kUnit;
  entry.Width = rect.Width() * kUnit;
  entry.Height = rect.Height() * kUnit;
  place.par->Insert(place.offset, StyledText({&kObjectChar, 1}, Look({afsIsObject}, entry.Number)));
  return entry;
}

}  // namespace quillbox::wp
