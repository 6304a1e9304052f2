#include "app/kwic_report.h"

#include "app/main_form.h"
#include "app/report_window.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"

namespace quillbox {
namespace {

constexpr size_t kShortContext = 230;  // longer ones are taken from the case again
constexpr size_t kManyRows = 5000;

std::string CaseHeader(const DataFile& data, const KwicRow& row) {
  std::string header = "[Case #" + IntToStr(row.RecordNumber);
  for (size_t i = 0; i < row.Values.size(); ++i) header += "  " + data.OtherVariables()[i] + " = " + row.Values[i];
  if (data.TextVariables().size() > 1)
    header += "  VARIABLE = " + data.TextVariables()[static_cast<size_t>(row.TextVariable)];
  return header + "]";
}

bool IsMark(char c) { return c == '.' || c == '!' || c == '?'; }
bool EndsWord(char c) { return c == ' ' || c == '\0' || c == '\n' || c == '\r'; }

}  // namespace

ReportContext FindReportContext(std::string_view text, size_t position, size_t length, ContextDelimiter delimiter) {
  const size_t after = std::min(position + length, text.size());
  if (delimiter == ContextDelimiter::WindowOfWords) return {position, after};
  const bool sentences = delimiter == ContextDelimiter::Sentences;
  // A mark inside a number or behind an initial ends no sentence.
  const auto ends = [&](size_t at, size_t initial) {
    const char c = text[at];
    if (c == '\0') return true;
    if (delimiter == ContextDelimiter::UserDefined) return c == '/';
    if (c == '\n' || c == '\r') return true;
    if (!sentences || !IsMark(c)) return false;
    if (at + 1 < text.size() && !EndsWord(text[at + 1])) return false;
    return at < initial || text[at - initial] != ' ';
  };
  size_t start = std::min(position, text.size());
  while (start > 0 && !ends(start - 1, 2)) --start;
  if (start < position && text[start] == ' ') ++start;
  size_t end = after;
  while (end < text.size() && !ends(end, 3)) ++end;
  if (end < text.size() && sentences && IsMark(text[end])) ++end;
  return {start, end};
}

void ShowKwicReport(TForm1& main, const std::vector<KwicRow>& rows) {
  if (rows.size() > kManyRows &&
      !ConfirmYesNo(
          Format("The report will have %d paragraphs. Do you want to create it?", {static_cast<int>(rows.size())})))
    return;
  TReportDlg report(&main);
  {
    const WaitCursor wait;
    const ContextDelimiter delimiter = main.CurrentOptions().ContextDelimitor;
    for (const KwicRow& row : rows) {
      report.AddText("", 300);
      report.AppendText(CaseHeader(main.Data, row), TReportDlg::kHeading);
      report.AddText("", 100);
      std::string left = row.Left, right = row.Right;
      if (left.size() > kShortContext || right.size() > kShortContext) {
        main.Data.Cases().GotoRecord(row.RecordNumber);
        const std::string_view text = main.Data.Cases().Text(row.TextVariable);
        const size_t position = static_cast<size_t>(row.Position), length = static_cast<size_t>(row.Length);
        const ReportContext context = FindReportContext(text, position, length, delimiter);
        left = text.substr(context.start, position - context.start);
        right = text.substr(position + length, context.end - position - length);
      } else {
        if (!left.empty()) left += " ";
        if (!right.empty() && std::string_view(",.:;?").find(right[0]) == std::string_view::npos)
          right = " " + right;
      }
      report.AppendText(left, TReportDlg::kContext);
      report.AppendText(row.Keyword, TReportDlg::kKeyword);
      report.AppendText(right, TReportDlg::kContext);
    }
  }
  report.SetCaption("Keyword out of context - " + IntToStr(static_cast<int>(rows.size())) + " items");
  report.ShowModal();
}

}  // namespace quillbox
