#include "wordproc/formats/rtf/writing/format_words.h"

namespace quillbox::wp::rtf {
namespace {

// Other programs take the words behind a side to describe that side alone.
void WriteLine(Output& out, const ParBorders& borders, int color) {
  const BorderSet lines = borders.BrdLines;
  out.Put(lines.Has(Border::Double) ? "\\brdrdb" : "\\brdrs");
  out.PutIf(lines.Has(Border::Hairline), "\\brdrhair");
  out.PutIf(lines.Has(Border::Dotted), "\\brdrdot");
  out.Put("\\brdrw", borders.BrdWidth);
  out.PutUnlessZero("\\brsp", borders.BrdSpace * kTwipsPerPoint);
  out.PutUnlessZero("\\brdrcf", out.color_map[color]);
}

std::string_view PnFormatWord(TWPNumberStyle style) {
  switch (style) {
    case wp_lg_a: return "\\pnucltr";
    case wp_a: return "\\pnlcltr";
    case wp_lg_i: return "\\pnucrm";
    case wp_i: return "\\pnlcrm";
    default: return "\\pndec";
  }
}

void WritePnText(Output& out, std::string_view group, std::u16string_view chars,
                 const TWPRTFNumberingStyle& style) {
  out.Put(group);
  out.PutIf(!chars.empty(), "{");
  WriteNumberChars(out, chars, style);
  out.Put(chars.empty() ? "}" : "}}");
}

}  // namespace

void WriteBorders(Output& out, const ParBorders& borders, Framed what) {
  struct Side {
    Border side;
    std::string_view word;
    int color;
  };
  constexpr Side kSides[] = {{Border::Top, "brdrt", 1},
                             {Border::Bottom, "brdrb", 3},
                             {Border::Left, "brdrl", 0},
                             {Border::Right, "brdrr", 2}};
  const BorderSet lines = borders.BrdLines;
  if (!lines.Has(Border::On)) return;
  if (lines.Has(Border::Box) && what == Framed::Paragraph) {
    out.Put("\\brdrbtw\\box");
    WriteLine(out, borders, borders.BrdColor[1]);  // some programs take all sides from here
  }
  for (const Side& side : kSides) {
    if (!lines.HasAny({side.side, Border::Box})) continue;
    out.Put(what == Framed::Cell ? "\\cl" : "\\");
    out.Put(side.word);
    WriteLine(out, borders, borders.BrdColor[side.color]);
  }
  out.PutIf(lines.Has(Border::Bar) && what == Framed::Paragraph, "\\brdrbar");
  out.PutIf(lines.Has(Border::BetweenRows), "\\brdrtablin");
}

void WriteShading(Output& out, const ParProperties& par, Framed what) {
  const bool cell = what == Framed::Cell;
  const int color = out.color_map[out.colors.Shading(par)];
  if ((color == 0 && par.Shading == 0) || (!cell && out.Stores(soNoShadingInformation))) return;
  // Many programs show only the ground of a pattern, so a full shading is written as that.
  if (color != 0 && (par.Shading == 0 || par.Shading >= 100)) return out.Put(cell ? "\\clcbpat" : "\\cbpat", color);
  out.Put(cell ? "\\clshdng" : "\\shading", par.Shading * 100);
  if (color == 0) return;
  out.Put(cell ? "\\clcfpat" : "\\cfpat", color);
  out.Put(cell ? "\\clcbpat" : "\\cbpat", out.white > 0 ? out.white : color);
}

void WriteTabStops(Output& out, const TabSet& tabs) {
  if (tabs.none()) return;
  std::vector<TabStop> stops;
  for (int slot = 0; slot < kTabSlots; ++slot)
    if (tabs[slot] && out.text.Header.TabStops[slot].Pos > 0) stops.push_back(out.text.Header.TabStops[slot]);
  std::stable_sort(stops.begin(), stops.end(), [](const TabStop& a, const TabStop& b) { return a.Pos < b.Pos; });
  for (const TabStop& stop : stops) {
    out.PutIf(stop.Kind == TabKind::Right, "\\tqr");
    out.PutIf(stop.Kind == TabKind::Center, "\\tqc");
    out.PutIf(stop.Kind == TabKind::Decimal, "\\tqdec");
    out.Put("\\tx", stop.Pos);
  }
}

void WriteAlignment(Output& out, TParAlign align) {
  switch (align) {
    case paralCenter: return out.Put("\\qc");
    case paralRight: return out.Put("\\qr");
    case paralBlock: return out.Put("\\qj");
    default: return out.Put("\\ql");
  }
}

void WriteLineSpacing(Output& out, const ParProperties& par) {
  if (par.SpaceBetween == 0) return out.Put("\\sl");
  out.Put("\\sl", par.SpaceBetween);
  out.PutIf(par.Has(parMultSpacing), "\\slmult1");
}

void WriteFootnoteLook(Output& out, const Footnote& note) {
  if (note.Hanging > 0) {
    out.Put("\\li", note.Hanging);
    out.Put("\\fi", -note.Hanging);
  }
  out.Put("\\f", out.FontNumber(note.Font));
  out.Put("\\fs", 2 * (note.Size != 0 ? note.Size : WPDefaultFontSize));
}

void WriteNumberChars(Output& out, std::u16string_view chars, const TWPRTFNumberingStyle& style) {
  for (const char16_t c : chars) {
    const bool is_glyph = style.Style == wp_bullet && c >= 0x80 && c <= 0xFF;
    if (is_glyph)
      out.PutByte(c);
    else
      out.PutName(std::u16string_view(&c, 1));
  }
}

void PnDescription(Output& out, const TWPRTFNumberingStyle& style, int start) {
  if (style.Style == wp_bullet) {
    out.Put("\\pnlvlblt");
  } else if (style.Style != wp_none) {
    out.Put(PnFormatWord(style.Style));
    out.Put("\\pnstart", std::max(start, 1));
  }
  if (!style.Font.empty()) out.Put("\\pnf", out.FontNumber(style.Font));
  out.PutUnlessZero("\\pnfs", 2 * style.Size);
  out.PutIf(style.UsePrev, "\\pnprev");
  out.Put("\\pnhang\\pnindent", style.Indent);
  WritePnText(out, "{\\pntxtb", style.TextB, style);
  WritePnText(out, "{\\pntxta", style.TextA, style);
}

void PnGroup(Output& out, const ParProperties& par, const TWPRTFNumberingStyle& style) {
  out.Put("{\\*\\pn ");
  if (style.Style != wp_bullet) par.NumLevel > 0 ? out.Put("\\pnlvl", par.NumLevel) : out.Put("\\pnlvlbody");
  PnDescription(out, style, par.NumberStart);
  out.Put("}");
}

bool IsListItem(const Output& out, const ParProperties& par, const TWPRTFNumberingStyle& style) {
  return out.has_list_table && par.NumLevel > 0 && style.Group > 0;
}

void WriteNumbering(Output& out, const ParProperties& par, const TWPRTFNumberingStyle& style) {
  if (out.Stores(soOnlyNumberCompatibilityText)) return;
  if (!IsListItem(out, par, style)) return PnGroup(out, par, style);
  out.Put("\\ls", style.Group);
  out.Put("\\ilvl", par.NumLevel - 1);
}

}  // namespace quillbox::wp::rtf
