#include "controls/grid/adv_util.h"
#include "controls/grid/exports.h"
#include "controls/grid/html_markup.h"
#include "controls/grid/line_writer.h"
#include "controls/grid/parts.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

std::string Quoted(const std::string& text) { return "\"" + text + "\""; }
std::string Quoted(int number) { return Quoted(IntToStr(number)); }

// Plain text of a cell never becomes markup of the page.
std::string Escaped(const std::string& text) {
  std::string result;
  for (const char c : text) result += c == '&' ? "&amp;" : std::string(1, c);
  return EncodeBrackets(result);
}

std::string LinkTarget(const std::string& text) {
  std::string result;
  for (const char c : text) {
    if (static_cast<unsigned char>(c) <= ' ' || c == '"' || c == '\'' || c == '<' || c == '>') {
      result += "%" + IntToHex(static_cast<unsigned char>(c), 2);
    } else {
      result += c;
    }
  }
  return result;
}

class HtmlTable {
 public:
  explicit HtmlTable(TAdvStringGrid& grid) : grid_(grid), settings_(grid.HTMLSettings) {}

  void Write(LineWriter& file) {
    if (settings_.XHTML) {
      file.Line("<?xml version=\"1.0\" encoding=\"UTF-8\"?>");
      file.Line("<!DOCTYPE html PUBLIC \"-//W3C//DTD XHTML 1.0 Strict//EN\"");
      file.Line("\"http://www.w3.org/TR/xhtml1/DTD/xhtml1-strict.dtd\">");
      file.Line("<html xmlns=\"http://www.w3.org/1999/xhtml\" xml:lang=\"en\" lang=\"en\">");
    }
    if (!settings_.PrefixTag.empty()) file.Line(settings_.PrefixTag);
    const std::string style = settings_.TableStyle.empty() ? "" : " " + settings_.TableStyle + " ";
    file.Line("<table border=" + Quoted(settings_.BorderSize) + " cellspacing=" + Quoted(settings_.CellSpacing) +
              " cellpadding=" + Quoted(settings_.CellPadding) + " " + style +
              " width=" + Quoted(IntToStr(settings_.Width) + "%") + ">");
    const bool headings = grid_.SaveFixedCells && grid_.GetFixedRows() > 0;
    const int first_col = grid_.SaveFixedCells ? 0 : grid_.GetFixedCols();
    if (headings) WriteRow(file, 0, first_col, [&](int col) { return Heading(col); });
    for (int row = headings               ? 1
                   : grid_.SaveFixedCells ? 0
                                          : grid_.GetFixedRows();
         row < grid_.GetRowCount(); ++row) {
      WriteRow(file, row, first_col, [&](int col) { return Cell(col, row, headings ? -1 : col - first_col); });
    }
    file.Line("</table>");
    if (!settings_.SuffixTag.empty()) file.Line(settings_.SuffixTag);
    if (settings_.XHTML) file.Line("</html>");
  }

 private:
  template <class Make>
  void WriteRow(LineWriter& file, int row, int first_col, Make make) {
    file.Line("<tr>");
    for (int col = first_col; col < grid_.GetColCount(); ++col) {
      const TGridRect span = grid_.CellSpan(col, row);
      if (span.left == col && span.top == row) file.Line(make(col));
    }
    file.Line("</tr>");
  }

  std::string Text(int real, int row) const {
    std::string text;
    grid_.GetCheckCellText(real, row, text);
    if (CellTextKind(text, grid_.EnableHTML) == TextKind::Html) return CRToBreak(text);
    if (grid_.URLShow && IsURL(text)) {
      std::string shown = text;
      if (!grid_.URLFull) StripURLPrefix(shown);
      return "<a href=" + LinkTarget(text) + ">" + CRToBreak(Escaped(shown)) + "</a>";
    }
    return CRToBreak(Escaped(text));
  }

  std::string Align(int real, int row) const {
    const TAlignment alignment = grid_.GetCellAlignment(real, row).horizontal;
    return alignment == taRightJustify ? " align=\"right\"" : alignment == taCenter ? " align=\"center\"" : "";
  }

  std::string Width(int index) const {
    const std::vector<int>& widths = settings_.ColumnWidths;
    return index >= 0 && index < static_cast<int>(widths.size())
               ? " width=" + IntToStr(widths[static_cast<size_t>(index)])
               : "";
  }

  std::string Span(int col, int row, bool down) const {
    const TGridRect cells = grid_.CellSpan(col, row);  // without hidden columns
    std::string span = cells.right > cells.left ? " colspan=" + Quoted(cells.right - cells.left + 1) : "";
    if (down && cells.bottom > cells.top) span += " rowspan=" + Quoted(cells.bottom - cells.top + 1);
    return span;
  }

  std::string NoWrap() const { return grid_.WordWrap ? "" : " nowrap"; }
  std::string Ground(TColor color) const { return " bgcolor=" + Quoted("#" + ColorToHexText(color)); }

  std::string Heading(int col) const {
    const int real = grid_.RealColumn(col);
    const std::string text = Text(real, 0);
    return "<td" + NoWrap() + Align(real, 0) + Ground(grid_.GetFixedColor()) + Width(col) + Span(col, 0, false) +
           "><b>" + (text.empty() ? "<br>" : text) + "</b></td>";
  }

  std::string Cell(int col, int row, int width_index) const {
    const int real = grid_.RealColumn(col);
    std::string text = Text(real, row);
    const std::string align = text.empty() ? "" : Align(real, row);
    if (text.empty()) text = settings_.XHTML ? "<br/>" : "<br>";

    TBrush brush;
    TFont font;
    TGridDrawState state = 0;
    TAlignment halign = taLeftJustify;
    TVAlignment valign = vtaTop;
    bool wrap = false;
    grid_.GetCellColors(col, row, state, false, false, true, brush, font, halign, valign, wrap);
    const bool fixed = row < grid_.GetFixedRows() || col < grid_.GetFixedCols();
    std::string ground = fixed ? Ground(grid_.GetFixedColor()) : "";
    std::string before, after;
    if (settings_.SaveColor && brush.GetColor() != clNone) ground = Ground(brush.GetColor());
    if (settings_.SaveColor && font.GetColor() != clNone) {
      before = "<font color=" + Quoted("#" + ColorToHexText(font.GetColor())) + ">";
      after = "</font>";
    }
    if (settings_.SaveFonts) {
      const std::pair<unsigned, const char*> styles[] = {{fsBold, "b"}, {fsItalic, "i"}, {fsUnderline, "u"}};
      for (const auto& [style, tag] : styles) {
        if (!(font.GetStyle() & style)) continue;
        before += std::string("<") + tag + ">";
        after = std::string("</") + tag + ">" + after;
      }
    }
    return "<td" + Span(col, row, true) + NoWrap() + align + ground + Width(width_index) + ">" + before + text +
           after + "</td>";
  }

  TAdvStringGrid& grid_;
  const THTMLSettings& settings_;
};

// A file of the user's own before or after the table; one that is missing is left out.
void CopyLines(LineWriter& file, const std::string& name) {
  if (name.empty() || !FileExists(name)) return;
  TStringList lines;
  lines.LoadFromFile(name);
  for (int i = 0; i < lines.GetCount(); ++i) file.Line(lines.Text(i));
}

}  // namespace

void WriteHtmlTable(TAdvStringGrid& grid, const std::string& file_name, bool append) {
  WriteLines(file_name, append, [&](LineWriter& file) {
    CopyLines(file, grid.HTMLSettings.HeaderFile);
    HtmlTable(grid).Write(file);
    CopyLines(file, grid.HTMLSettings.FooterFile);
  });
}

}  // namespace quillbox
