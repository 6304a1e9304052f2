#include <unicode/uchar.h>

#include "platform/base/ansi.h"
#include "platform/base/unicode.h"
#include "wordproc/engine/layout/measuring.h"
#include "wordproc/engine/layout/visual_order.h"
#include "wordproc/engine/paint/run_look.h"

namespace quillbox::wp {
namespace {

constexpr int kLongestRun = 300;
constexpr char16_t kParagraphSign = 182, kCellSign = 164, kPageBreakSign = 172, kLineBreakSign = 195;

// Characters that are drawn with one call.
struct Run {
  TextPos first;
  RunLook look;
  std::u16string chars;
  std::vector<int> advances;
  std::vector<char16_t> stored;  // as the text has them
  int left = 0;
  int right = 0;
  bool selected = false;
  TColor marked = clNone;
};

class LinePainter {
 public:
  LinePainter(const PaintJob& job, TextLine line)
      : job_(job),
        surface_(job.surface),
        layout_(job.engine.Layout),
        line_(line),
        par_(*line.par),
        pixel_(job.Pixels(1)) {}

  void Paint() {
    FindSelection();
    BuildRuns();
    for (const Run& run : runs_) PaintGround(run);
    if (selects_end_) surface_.Fill(Band(end_x_, end_x_ + 4 * pixel_), job_.engine.Painter.HighLightColor);
    if (line_.IsFirst()) {
      PaintMarginNumber();
      PaintNumber();
    }
    for (Run& run : runs_) PaintRun(run);
    PaintEndMark();
    PaintBarTabs(job_, line_);
  }

 private:
  TRect Band(int left, int right) const { return {left, line_->TextTop(), right, line_->TextBottom()}; }
  bool InSelectedCell() const { return job_.selects && par_.Has(parCellSelected); }

  void FindSelection() {
    const TWPRTFText& text = job_.Text();
    if (InSelectedCell()) selected_to_ = par_.Length();
    if (!job_.selects || text.CellSelCount > 0 || !text.HasTextSelection()) return;
    const TextRange range = text.Selection();
    if (par_.Index() < range.start.par->Index() || par_.Index() > range.end.par->Index()) return;
    selected_from_ = range.start.par == &par_ ? range.start.offset : 0;
    selected_to_ = range.end.par == &par_ ? range.end.offset : par_.Length();
    selects_end_ = line_.IsLast() && range.end.par != &par_;
  }

  void BuildRuns() {
    const VisualOrder order = GetVisualOrder(job_.Text(), line_);
    const std::vector<std::uint16_t>& advances = LayoutOf(par_).advances;
    const int visible_right = surface_.Visible().right + layout_.ToUnits(kTwipsPerInch);
    const std::vector<AttrRun>& attrs = par_.Runs();
    int attr_index = -1;
    end_x_ = line_->left;
    for (int i = 0; i < line_->Length() && end_x_ < visible_right; ++i) {
      const int offset = order.OffsetAt(i);
      const char16_t c = order.ShownAt(i);
      const bool same_attr =
          attr_index >= 0 && offset < attrs[attr_index].end && offset >= par_.Content().RunStart(attr_index);
      const bool completes_pair = IsLowSurrogate(c) && same_attr;
      if (advances[offset] == 0 && !completes_pair && !IsShownAccent(offset)) continue;
      if (!same_attr) attr_index = par_.Content().RunIndexAt(offset);
      const TWPCharAttrRecord& attr = attrs[attr_index].attr;
      const bool selected = offset >= selected_from_ && offset < selected_to_;
      const TColor marked = selected ? clNone : MarkColor(offset);
      const bool stands_alone =
          attr.Style.Has(afsIsObject) || (c == WPFieldEndChar && attr.Style.Has(afsIsInsertpoint));
      if (!completes_pair && (!same_attr || stands_alone || selected != runs_.back().selected ||
                              marked != runs_.back().marked || std::ssize(runs_.back().chars) >= kLongestRun))
        BeginRun({&par_, offset}, attr, selected, marked);
      Run& run = runs_.back();
      run.chars += layout_.ShownChar(c, run.look.attr);
      run.stored.push_back(c);
      run.advances.push_back(advances[offset]);
      run.right = end_x_ += advances[offset];
    }
  }

  // An accent or a vowel point has no width, but lies over its letter.
  bool IsShownAccent(int offset) const {
    return u_charType(par_.CharAt(offset)) == U_NON_SPACING_MARK &&
           !par_.AttrAt(offset).Style.HasAny(job_.Text().HiddenStyles());
  }

  TColor MarkColor(int offset) const {
    const auto& ask = job_.engine.Events.OnGetCharColor;
    return ask && !job_.in_margin ? ask({&par_, offset}) : clNone;
  }

  void BeginRun(TextPos first, const TWPCharAttrRecord& attr, bool selected, TColor marked) {
    Run& run = runs_.emplace_back();
    run.first = first;
    run.look = SelectAttrFont(job_, first, attr, selected);
    run.left = end_x_;
    run.selected = selected;
    run.marked = marked;
    if (marked == clNone) return;
    run.look.text = run.look.underline_color = marked;
    run.look.underline = true;
  }

  // Blanks that hang over the margin are neither coloured nor underlined.
  int VisibleRight(const Run& run) const {
    const int ink_right = line_->left + line_->width;
    return std::min(run.right, std::max(layout_.DrawingEdges(&par_).right, ink_right));
  }

  void PaintGround(const Run& run) const {
    if (run.look.background != clNone) surface_.Fill(Band(run.left, VisibleRight(run)), run.look.background);
  }

  int BaselineOf(const RunLook& look) {
    const int ascent = look.font->ascent;
    if (look.attr.Style.Has(afsSuper))
      return line_->Baseline() - (normal_ascent_ > ascent ? normal_ascent_ - ascent : ascent / 3);
    if (look.attr.Style.Has(afsSub)) return line_->Baseline() + ascent / 5;
    normal_ascent_ = ascent;
    return line_->Baseline();
  }

  void PaintRun(Run& run) {
    TPoint at{run.left, BaselineOf(run.look)};
    if (par_.AttrAt(run.first.offset).Style.Has(afsIsObject)) {
      if (PaintObjectChar(job_, line_, run.first, Band(run.left, run.right), run.selected, run.chars)) return;
      run.advances.clear();
      const TTextObj* entry = EntryOf(job_.Text(), par_.AttrAt(run.first.offset));
      if (ShowsCode(layout_, *entry)) {
        at.x += layout_.Pixels(kCodeMarkerPixels - 2);
        run.look.text = clWhite;  // on the code's label
      }
    } else if (run.chars == std::u16string_view(&WPFieldEndChar, 1)) {
      at.x = std::max(run.right - run.look.font->Advance(WPFieldEndChar), run.left);
    }
    if (job_.Skips(wpIgnoreText)) return;
    if (run.look.font->height * surface_.ScaleY() < job_.engine.Painter.MinTextHeight)
      return surface_.Rule({run.left, at.y - run.look.font->ascent / 2, VisibleRight(run), at.y}, clBtnShadow);
    PaintCharacters(run, at);
    PaintMarks(run, at.y);
    PaintRules(run, at.y);
  }

  void PaintCharacters(const Run& run, TPoint at) const {
    const auto draw = [&](int dx, int dy, TColor color) {
      surface_.Text(at + TPoint{dx * pixel_, dy * pixel_}, run.chars, *run.look.font, color, run.advances);
    };
    if (run.look.effect != wpeffNone) {
      draw(1, 0, run.look.effect_color);
      draw(0, 1, run.look.effect_color);
    }
    if (run.look.effect == wpeffPopup) {
      draw(-1, -1, run.look.text);
      return draw(0, -1, run.look.text);
    }
    if (run.look.effect == wpeffOutline) {
      draw(0, -1, run.look.effect_color);
      draw(-1, 0, run.look.effect_color);
    }
    draw(0, 0, run.look.text);
  }

  void PaintMarks(const Run& run, int baseline) const {
    const int y = baseline - run.look.font->ascent / 3;
    int x = run.left;
    for (size_t i = 0; i < run.advances.size(); x += run.advances[i++]) {
      const char16_t c = run.stored[i];
      if (c == kTab && job_.Shows(wpShowTAB)) {
        const TPoint tip{x + run.advances[i] - pixel_, y};
        surface_.Line({x + run.advances[i] / 2, y}, tip, run.look.text);
        for (const int side : {-1, 1})
          surface_.Line(tip, tip + TPoint{-3 * pixel_, 3 * side * pixel_}, run.look.text);
      } else if ((c == u' ' && job_.Shows(wpShowSPC)) || (c == kHardBlank && job_.Shows(wpShowHardSPC))) {
        const int middle = x + std::min(run.advances[i], run.look.font->Advance(u' ')) / 2;
        surface_.Rule(TRect::Sized(middle, y, pixel_, pixel_), run.look.text);
      }
    }
  }

  void PaintRules(const Run& run, int baseline) const {
    const RunLook& look = run.look;
    const int right = line_.IsLast() ? VisibleRight(run) : std::min(run.right, line_->left + line_->width);
    if (right <= run.left) return;
    const int size = -look.font->spec.height;
    const bool is_fine = job_.Text().ViewOptions.Has(wpDrawFineUnderlines);
    const int thinnest = job_.printing ? 1 : pixel_;
    const int pen = is_fine ? thinnest : std::max(size / (look.double_underline ? 20 : 10), thinnest);
    const auto rule = [&](int y, TColor color, TPenStyle style) {
      surface_.Rule({run.left, y, right, y + pen}, color, style);
    };
    if (look.underline) {
      const int y =
          baseline + std::min(std::max(size / 9, pen), std::max(look.font->height - look.font->ascent - pen, 0));
      rule(y, look.underline_color, look.dotted ? psDot : psSolid);
      if (look.double_underline) rule(y + 2 * pen, look.underline_color, psSolid);
    }
    if (look.attr.Style.Has(afsStrikeOut)) rule(baseline - size * 3 / 10, look.text, psSolid);
    for (int x = run.left; look.misspelled && x < right; x += 4 * pixel_) {
      const TPoint trough{x + 2 * pixel_, baseline + 2 * pixel_};
      surface_.Line({x, baseline}, trough, WPMisspelledColor);
      surface_.Line(trough, {x + 4 * pixel_, baseline}, WPMisspelledColor);
    }
  }

  void PaintLabel(int x, std::u16string_view label, const TWPCharAttrRecord& attr,
                  const FontWidths* font = nullptr) const {
    if (job_.Skips(wpIgnoreText)) return;
    const RunLook look = SelectAttrFont(job_, line_.Start(), attr, InSelectedCell());
    surface_.Text({x, line_->Baseline()}, label, font ? *font : *look.font, look.text);
  }

  void PaintMarginNumber() const {
    if (par_.Has(parNumberInMargin) && par_.IndentLeft > 0)
      PaintLabel(layout_.DrawingEdges(&par_).left, AnsiToUtf16(job_.engine.GetMarginText(par_)),
                 WithoutReference(par_.AttrAt(0)));
  }

  void PaintNumber() const {
    if (par_.Number == 0 || (par_.Empty() && (job_.printing || job_.Text().Cursor.par != &par_))) return;
    const NumberLabel label = NumberLabelOf(layout_, par_);
    PaintLabel(line_->left - label.room, label.text, label.attr, label.font.get());
  }

  void PaintEndMark() const {
    TWPCharAttrRecord attr = par_.AttrAt(line_->end - 1);
    attr.Style &= {afsBold, afsItalic};
    if (line_->flags.Has(LineFlag::Hyphenated)) return PaintLabel(end_x_, u"-", attr);
    if (par_.Has(parGrayCell)) return;
    attr.Style = {};
    if (line_.IsLast() && job_.Shows(wpShowCR)) {
      std::u16string mark(1, par_.IsCell() ? kCellSign : kParagraphSign);
      if (!par_.IsCell() && par_.Next() && par_.Next()->Has(parNewPage)) mark += kPageBreakSign;
      PaintLabel(end_x_, mark, attr, layout_.Fonts.SelectWidthCache(attr, "Arial").get());
    } else if (!line_.IsLast() && par_.CharAt(line_->end - 1) == kLineBreak && job_.Shows(wpShowNL)) {
      attr.Size = static_cast<std::uint8_t>(attr.Size * 3 / 4);
      PaintLabel(end_x_, {&kLineBreakSign, 1}, attr, layout_.Fonts.SelectWidthCache(attr, "WingDings").get());
    }
  }

  const PaintJob& job_;
  const Surface& surface_;
  TextLayout& layout_;
  const TextLine line_;
  TWPParRecord& par_;
  const int pixel_;
  std::vector<Run> runs_;
  int end_x_ = 0;
  int selected_from_ = 0;
  int selected_to_ = 0;
  bool selects_end_ = false;
  int normal_ascent_ = 0;  // of the last run that was neither raised nor lowered
};

}  // namespace

void PaintLine(const PaintJob& job, TextLine line) { LinePainter(job, line).Paint(); }

}  // namespace quillbox::wp
