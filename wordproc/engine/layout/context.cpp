#include "wordproc/engine/layout/context.h"

#include "platform/base/numbers.h"
#include "wordproc/document/objects/fields.h"

namespace quillbox::wp {
namespace {

constexpr int kCellPadding = 25;     // twips, at the right
constexpr int kWidestCellGap = 288;  // twips
constexpr int kTwipsPerBorderSpace = 72;
constexpr int kEndlessWidth = 1 << 29;
constexpr int kGrayCellFontSize = 8;

void Override(WrtStyle& style, TOneWrtStyle bit, TThreeState state) {
  if (state != tsIgnore) style.Set(bit, state == tsTRUE);
}

// Without a locale: Latin, Greek and Cyrillic letters.
char16_t UpperCaseOf(char16_t c) {
  const auto within = [c](char16_t first, char16_t last) { return c >= first && c <= last; };
  if (within(u'a', u'z') || (within(0xE0, 0xFE) && c != 0xF7) || (within(0x3B1, 0x3CB) && c != 0x3C2) ||
      within(0x430, 0x44F))
    return static_cast<char16_t>(c - 0x20);
  if (within(0x450, 0x45F)) return static_cast<char16_t>(c - 0x50);
  const bool lower_is_odd = within(0x100, 0x12F) || within(0x14A, 0x177);
  const bool lower_is_even = within(0x13A, 0x148) || within(0x17A, 0x17E);
  return (c % 2 == 1 ? lower_is_odd : lower_is_even) ? static_cast<char16_t>(c - 1) : c;
}

bool IsField(const TWPRTFText& text, const TWPCharAttrRecord& attr) {
  const TTextObj* entry = text.References.FindReference(attr.Obj);
  return entry && dynamic_cast<const TWPObjectField*>(entry->Object.get());
}

}  // namespace

int LayoutContext::ToUnits(int twips) const { return MulDiv(twips, Settings.Resolution, kTwipsPerInch); }
int LayoutContext::ToTwips(int units) const { return MulDiv(units, kTwipsPerInch, Settings.Resolution); }
int LayoutContext::Pixels(int count) const { return MulDiv(count, Settings.Resolution, kScreenPixelsPerInch); }

int LayoutContext::TextWidth() const {
  return Settings.WrapWidth > 0 ? Settings.WrapWidth : std::max(ToUnits(Text.Header.Page.TextWidth()), 1);
}

Edges LayoutContext::DrawingEdges(const TWPParRecord* par) const {
  if (Settings.NoMargins) return {0, kEndlessWidth};
  const TWPCell* cell = par && par->IsCell() ? par->Cell() : nullptr;
  if (!cell) return {0, TextWidth()};
  int left = 0, right = 0;
  Text.Tables.GetTableInfo(cell->TableNo, left, right);
  const int text_width = Settings.WrapWidth > 0 ? ToTwips(Settings.WrapWidth) : Text.Header.Page.TextWidth();
  if (left + right >= text_width) left = right = 0;  // a narrow window has no room for them
  const std::int64_t width = text_width - left - right;
  const auto edge = [&](int share) { return ToUnits(static_cast<int>(width * share / kRowWidth) + left); };
  return {std::max(edge(cell->Left), 0), std::max(edge(cell->Left + cell->Width), 0)};
}

Edges LayoutContext::TextEdges(const TWPParRecord& par) const {
  Edges edges = DrawingEdges(&par);
  if (Settings.NoMargins) return edges;
  int inset = BorderSpacing(par);
  int padding = 0;
  if (par.IsCell()) {
    const TWPTable* table = par.Cell() ? Text.Tables.TableOf(par.Cell()->TableNo) : nullptr;
    const int own = par.Cell() ? par.Cell()->Padding.front() : 0;
    const int gap = ToUnits(std::clamp(std::max(own, table ? table->Param : 0), 0, kWidestCellGap));
    inset = std::max(inset, std::min(gap, edges.Width() / 8));
    padding = std::max(ToUnits(kCellPadding) - inset, 0);
  }
  const int off_the_line = par.BrdLines.Has(Border::On) ? Pixels(par.IsCell() ? 2 : 1) : 0;
  return {edges.left + std::max(inset, off_the_line), edges.right - inset - padding};
}

int LayoutContext::BorderSpacing(const TWPParRecord& par) const {
  return par.BrdLines.Has(Border::On) || par.IsCell() ? ToUnits(par.BrdSpace * kTwipsPerBorderSpace) : 0;
}

int LayoutContext::GetLineIndent(const TWPParRecord& par, bool first_line) const {
  const int first = first_line && !par.Has(parNoFirstIndent) ? par.IndentFirst : 0;
  return Settings.NoMargins ? 0 : ToUnits(par.IndentLeft + first);
}

int LayoutContext::GetRightIndent(const TWPParRecord& par) const { return ToUnits(std::max(par.IndentRight, 0)); }

const TCharacterAttr* LayoutContext::GetHighlightAttr(const TWPCharAttrRecord& attr) const {
  const Highlights& all = Text.Highlights;
  const auto applies = [&](const TCharacterAttr& highlight) {
    return attr.Style.Has(highlight.Kind()) && (&highlight != &all.FieldObjectTextAttr || IsField(Text, attr));
  };
  for (const TCharacterAttr* highlight :
       {&all.HiddenTextAttr, &all.InsertPointAttr, &all.HyperlinkTextAttr, &all.AutomaticTextAttr,
        &all.ProtectedTextAttr, &all.BookmarkTextAttr, &all.FieldObjectTextAttr})
    if (applies(*highlight))
      return (Settings.ForPaper || Text.Page.Printing) && !highlight->AlsoUseForPrintout ? nullptr : highlight;
  return nullptr;
}

TWPCharAttrRecord LayoutContext::ShownAttr(const TWPParRecord& par, const TWPCharAttrRecord& attr) const {
  TWPCharAttrRecord shown = attr;
  if (par.Has(parUniformAttr) && !attr.Style.Has(afsIsObject)) shown = WithoutReference(par.AttrAt(0));
  if (par.Has(parGrayCell))
    return {.Style = {}, .Color = shown.Color, .Font = shown.Font, .Size = kGrayCellFontSize};
  if (shown.Size == 0) shown.Size = WPDefaultFontSize;
  if (shown.Style.Has(afsIsFootnote)) shown.Style.Add(afsSuper);
  if (const TCharacterAttr* highlight = GetHighlightAttr(attr)) {
    Override(shown.Style, afsBold, highlight->Bold);
    Override(shown.Style, afsItalic, highlight->Italic);
    Override(shown.Style, afsUnderline, highlight->Underline);
    Override(shown.Style, afsStrikeOut, highlight->StrikeOut);
    Override(shown.Style, afsSuper, highlight->SuperScript);
    Override(shown.Style, afsSub, highlight->SubScript);
  }
  if (shown.Style.Has(afsSuper)) shown.Style.Remove(afsSub);
  return shown;
}

char16_t LayoutContext::ShownChar(char16_t c, const TWPCharAttrRecord& attr) const {
  if (c < u' ') return u' ';
  if (Settings.MaskLetters && c >= u'A' && attr.Color == 0) return u'*';
  return attr.Style.Has(afsUppercaseStyle) ? UpperCaseOf(c) : c;
}

TColor GetShadedColor(const TTextHeader& header, int index, int percent) {
  const auto color = static_cast<unsigned>(header.ColorOfIndex(index));
  unsigned mixed = 0;
  for (const int shift : {0, 8, 16}) {
    const int channel = static_cast<int>(color >> shift & 0xFF);
    mixed |= static_cast<unsigned>(255 - MulDiv(std::clamp(percent, 0, 100), 255 - channel, 100)) << shift;
  }
  return static_cast<TColor>(mixed);
}

}  // namespace quillbox::wp
