#include "app/report/kwic_report.h"

#include <sstream>

#include "app/report/report_window.h"
#include "engine/text_functions.h"
#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "platform/ui/dialogs.h"

namespace quillbox {
namespace {

constexpr size_t kShortContext = 230;  // longer ones are taken from the case again
constexpr size_t kManyRows = 5000;
constexpr size_t kMostCharacters = 50'000'000;  // a text without breaks stands there whole for each of its hits

std::string CaseHeader(const study::DataFile& data, const KwicRow& row) {
  std::string header = "[Case #" + IntToStr(row.RecordNumber);
  for (size_t i = 0; i < row.Values.size(); ++i) header += "  " + data.OtherVariables()[i] + " = " + row.Values[i];
  if (data.TextVariables().size() > 1)
    header += "  VARIABLE = " + data.TextVariables()[static_cast<size_t>(row.TextVariable)];
  return header + "]";
}

bool IsMark(char c) { return c == '.' || c == '!' || c == '?'; }
bool EndsWord(char c) { return IsBlankChar(c) || c == '\0'; }

}  // namespace

ReportContext FindReportContext(std::string_view text, size_t position, size_t length,
                                const EngineOptions& options) {
  const ContextDelimiter delimiter = options.ContextDelimitor;
  const bool sentences = delimiter == ContextDelimiter::Sentences;
  const size_t after = std::min(position + length, text.size());
  // Each side is read alone, as in the list.
  const std::string_view before = text.substr(0, position), behind = text.substr(after);
  // A mark inside a number or behind an abbreviation ends no sentence.
  const auto ends = [&](std::string_view part, size_t at) {
    const char c = part[at];
    if (c == '\0') return true;
    if (delimiter == ContextDelimiter::UserDefined) return c == '/';
    if (c == '\n' || c == '\r') return true;
    if (!sentences || !IsMark(c)) return false;
    if (at + 1 < part.size() && !EndsWord(part[at + 1])) return false;
    return !IsAbbreviationDot(part, at, !options.CaseSensitive);
  };
  size_t start = before.size();
  while (start > 0 && !ends(before, start - 1)) --start;
  if (start < before.size() && before[start] == ' ') ++start;
  size_t end = 0;
  while (end < behind.size() && !ends(behind, end)) ++end;
  if (end < behind.size() && sentences && IsMark(behind[end])) ++end;
  return {start, after + end};
}

namespace {

// The text before and behind the keyword, with the blanks that part them from it.
std::pair<std::string, std::string> AroundKeyword(study::Study& study, const KwicRow& row,
                                                  const EngineOptions& options) {
  const ContextDelimiter delimiter = options.ContextDelimitor;
  // A window of words is whole in the list, however long it is.
  const bool whole = delimiter == ContextDelimiter::WindowOfWords ||
                     (row.Left.size() <= kShortContext && row.Right.size() <= kShortContext);
  if (whole)
    return {row.Left + (row.BlankBefore && !row.Left.empty() ? " " : ""),
            (row.BlankAfter && !row.Right.empty() ? " " : "") + row.Right};
  const OwnPassages passages = study.CaseText(row.RecordNumber, row.TextVariable, options);
  const size_t begin = std::min(static_cast<size_t>(row.Position), passages.text.size());
  const size_t end = std::min(begin + static_cast<size_t>(row.Length), passages.text.size());
  const ReportContext context = FindReportContext(passages.text, begin, end - begin, options);
  return {ShownPart(passages, context.start, begin), ShownPart(passages, end, context.end)};
}

void FillReport(TReportDlg& report, study::Study& study, const study::Contexts& contexts, TProgress& progress) {
  const wp::BulkUpdate bulk(report.RtfMemo());
  size_t characters = 0;
  report.AppendText("Keyword: " + contexts.options.KWICWord, TReportDlg::kHeading);
  std::istringstream lines(contexts.origin.For(study::Reader::Table));
  for (std::string line; std::getline(lines, line);) {
    if (line = Trimmed(line, "\r"); line.empty()) continue;
    report.AddText("", 0);
    report.AppendText(line, TReportDlg::kHeading);
  }
  for (size_t i = 0; i < contexts.rows.size() && !progress.Stopped(); ++i) {
    progress.Percent(100.0 * static_cast<double>(i) / static_cast<double>(contexts.rows.size()));
    const KwicRow& row = contexts.rows[i];
    report.AddText("", 300);
    report.AppendText(CaseHeader(study.Data(), row), TReportDlg::kHeading);
    report.AddText("", 100);
    const auto [left, right] = AroundKeyword(study, row, contexts.options);
    characters += left.size() + right.size();
    if (characters > kMostCharacters)
      throw Exception(
          "These contexts are too long for a report. Choose \"Sentences\" or \"Window of n words\" as the context "
          "delimiter, or filter the cases, and press Go.");
    report.AppendText(left, TReportDlg::kContext);
    report.AppendText(row.Written, TReportDlg::kKeyword);
    report.AppendText(right, TReportDlg::kContext);
  }
}

}  // namespace

void ShowKwicReport(workbench::Workbench& workbench, const study::Contexts& contexts) {
  workbench.GetStudy().Data().RefuseToReadChanges();  // long contexts are read again
  const int count = static_cast<int>(contexts.rows.size());
  if (contexts.rows.size() > kManyRows &&
      !ConfirmYesNo(Format("The report will have %d paragraphs. Do you want to create it?", {count})))
    return;
  TReportDlg report(nullptr);
  const auto fill = [&](TProgress& progress) { FillReport(report, workbench.GetStudy(), contexts, progress); };
  if (workbench.RunPass(fill) != workbench::PassEnd::Finished)
    return workbench.ShowStatusText("Stopped: no report was made");
  report.SetCaption("Keyword out of context - " + IntToStr(count) + " items");
  wp::EditorFiles& files = report.RtfMemo().Files;
  files.InitialDir = ExtractFileDir(workbench.GetStudy().Data().FileName());
  files.CheckName = [&study = workbench.GetStudy()](const std::string& name) { study.RefuseOwnFile(name); };
  report.ShowModal();
}

}  // namespace quillbox
