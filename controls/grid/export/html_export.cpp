#include "controls/grid/adv_util.h"
#include "controls/grid/export/exports.h"
#include "controls/grid/export/line_writer.h"
#include "controls/grid/markup/html_markup.h"
#include "controls/grid/parts.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

std::string Quoted(const std::string& text) { return "\"" + text + "\""; }
std::string Quoted(int number) { return Quoted(IntToStr(number)); }

// Plain text of a cell never becomes markup of the page.
std::string Escaped(const std::string& text) {
  std::string result;
  for (const char c : text) {
    const bool control = static_cast<unsigned char>(c) < ' ' && c != '\t' && c != '\r' && c != '\n';
    result += c == '&' ? "&amp;" : std::string(1, control ? ' ' : c);
  }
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

// Beyond ASCII by their numbers: right in a page of any character set.
std::string WithCharacterNumbers(const std::string& text) {
  std::string result;
  for (const char c : text) {
    if (static_cast<unsigned char>(c) < 0x80)
      result += c;
    else
      result += "&#" + IntToStr(AnsiToUnicodeChar(c)) + ";";
  }
  return result;
}

// The owner's handlers colour what is selected; a saved table has no selection.
class WithoutSelection {
 public:
  explicit WithoutSelection(TAdvStringGrid& grid) : grid_(grid), active_cell_(grid.ActiveCellShow) {
    for (int row = 0; row < grid.GetRowCount(); ++row) {
      if (grid.IsRowSelected(row)) rows_.push_back(row);
    }
    grid.ClearRowSelection();
    grid.ActiveCellShow = false;
  }
  ~WithoutSelection() {
    for (const int row : rows_) PartsOf(grid_).selection.SetRow(row, true);
    grid_.ActiveCellShow = active_cell_;
  }

 private:
  TAdvStringGrid& grid_;
  bool active_cell_;
  std::vector<int> rows_;
};

class HtmlTable {
 public:
  explicit HtmlTable(TAdvStringGrid& grid) : grid_(grid), settings_(grid.HTMLSettings) {}

  void Write(LineWriter& file) {
    if (!settings_.PrefixTag.empty()) file.Line(settings_.PrefixTag);
    const std::string style = settings_.TableStyle.empty() ? "" : " " + settings_.TableStyle + " ";
    file.Line("<table border=" + Quoted(settings_.BorderSize) + " cellspacing=" + Quoted(settings_.CellSpacing) +
              " cellpadding=" + Quoted(settings_.CellPadding) + " " + style +
              " width=" + Quoted(IntToStr(settings_.Width) + "%") + ">");
    if (!grid_.SaveTitle.empty())
      file.Line("<caption>" + WithCharacterNumbers(Lines(Escaped(grid_.SaveTitle))) + "</caption>");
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
  }

 private:
  template <class Make>
  void WriteRow(LineWriter& file, int row, int first_col, Make make) {
    file.Line("<tr>");
    for (int col = first_col; col < grid_.GetColCount(); ++col) {
      const TGridRect span = grid_.CellSpan(col, row);
      if (span.left == col && span.top == row) file.Line(WithCharacterNumbers(make(col)));
    }
    file.Line("</tr>");
  }

  std::string Break() const { return settings_.XHTML ? "<br/>" : "<br>"; }
  std::string Lines(const std::string& text) const { return WithLineBreaks(text, Break()); }

  std::string Text(int real, int row) const {
    std::string text;
    grid_.GetCheckCellText(real, row, text);
    if (CellTextKind(text, grid_.EnableHTML) == TextKind::Html) {
      if (!settings_.XHTML) return CRToBreak(text);
      text = DecodeBrackets(StripHtml(text));  // the markup of cells is no XML
    }
    if (grid_.URLShow && IsURL(text)) {
      std::string shown = text;
      if (!grid_.URLFull) StripURLPrefix(shown);
      return "<a href=" + Quoted(Escaped(LinkTarget(text))) + ">" + Lines(Escaped(shown)) + "</a>";
    }
    return Lines(Escaped(text));
  }

  std::string Align(int real, int row) const {
    const TAlignment alignment = grid_.GetCellAlignment(real, row).horizontal;
    return alignment == taRightJustify ? " align=\"right\"" : alignment == taCenter ? " align=\"center\"" : "";
  }

  std::string Width(int index) const {
    const std::vector<int>& widths = settings_.ColumnWidths;
    return index >= 0 && index < static_cast<int>(widths.size())
               ? " width=" + Quoted(widths[static_cast<size_t>(index)])
               : "";
  }

  std::string Span(int col, int row) const {
    const TGridRect cells = grid_.CellSpan(col, row);  // without hidden columns
    std::string span = cells.right > cells.left ? " colspan=" + Quoted(cells.right - cells.left + 1) : "";
    if (cells.bottom > cells.top) span += " rowspan=" + Quoted(cells.bottom - cells.top + 1);
    return span;
  }

  // A spreadsheet that opens the page computes nothing from texts; both attributes say so, to different programs.
  std::string KeptAsText(int real, int row) const {
    std::string text;
    grid_.GetCheckCellText(real, row, text);
    const size_t length = text.size();
    KeepTextFromComputing(text);
    return text.size() == length ? "" : " style=\"mso-number-format:'\\@'\" sdnum=\"1033;0;@\"";
  }

  std::string NoWrap() const {
    if (grid_.WordWrap || settings_.BreakLines) return "";
    return settings_.XHTML ? " nowrap=\"nowrap\"" : " nowrap";
  }
  std::string Ground(TColor color) const { return " bgcolor=" + Quoted("#" + ColorToHexText(color)); }

  std::string Heading(int col) const {
    const int real = grid_.RealColumn(col);
    const std::string text = Text(real, 0);
    return "<td" + KeptAsText(real, 0) + NoWrap() + Align(real, 0) + Ground(grid_.GetFixedColor()) + Width(col) +
           Span(col, 0) + "><b>" + (text.empty() ? Break() : text) + "</b></td>";
  }

  std::string Cell(int col, int row, int width_index) const {
    const int real = grid_.RealColumn(col);
    std::string text = Text(real, row);
    const std::string align = text.empty() ? "" : Align(real, row);
    if (text.empty()) text = Break();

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
    return "<td" + KeptAsText(real, row) + Span(col, row) + NoWrap() + align + ground + Width(width_index) + ">" +
           before + text + after + "</td>";
  }

  TAdvStringGrid& grid_;
  const THTMLSettings& settings_;
};

constexpr std::string_view kPageEnd = "</body>\r\n</html>\r\n";

void WritePageStart(LineWriter& file, const TAdvStringGrid& grid) {
  if (grid.HTMLSettings.XHTML) {
    file.Line("<?xml version=\"1.0\" encoding=\"UTF-8\"?>");
    file.Line("<!DOCTYPE html PUBLIC \"-//W3C//DTD XHTML 1.0 Transitional//EN\"");
    file.Line("\"http://www.w3.org/TR/xhtml1/DTD/xhtml1-transitional.dtd\">");
    file.Line("<html xmlns=\"http://www.w3.org/1999/xhtml\" xml:lang=\"en\" lang=\"en\">");
  } else {
    file.Line("<!DOCTYPE html>");
    file.Line("<html>");
  }
  file.Line("<head>");
  file.Line("<meta http-equiv=\"Content-Type\" content=\"text/html; charset=utf-8\"/>");
  file.Line("<title>" + WithCharacterNumbers(Escaped(grid.SaveTitle)) + "</title>");
  file.Line("</head>");
  file.Line("<body>");
}

// A file of the user's own before or after the table; one that is missing is left out.
void CopyLines(LineWriter& file, const std::string& name) {
  if (name.empty() || !FileExists(name)) return;
  TStringList lines;
  lines.LoadFromFile(name);
  for (int i = 0; i < lines.GetCount(); ++i) file.Line(lines.Text(i));
}

}  // namespace

void WriteHtmlTable(TAdvStringGrid& grid, const std::string& file_name, bool append) {
  const THTMLSettings& settings = grid.HTMLSettings;
  std::string old = append && FileExists(file_name) ? ReadFile(file_name) : std::string();
  // A header file of the user's begins the page itself.
  const bool starts_page = old.empty() && (settings.XHTML || !FileExists(settings.HeaderFile));
  const bool inside_page = old.ends_with(kPageEnd);
  if (inside_page) old.resize(old.size() - kPageEnd.size());
  const WithoutSelection unselected(grid);
  WriteLines(file_name, false, [&](LineWriter& file) {
    file.Text(old);
    if (starts_page) WritePageStart(file, grid);
    CopyLines(file, settings.HeaderFile);
    HtmlTable(grid).Write(file);
    CopyLines(file, settings.FooterFile);
    if (starts_page || inside_page) file.Text(kPageEnd);
  });
}

}  // namespace quillbox
