#pragma once

#include <malloc.h>

#include "benchmark/bench.h"
#include "wordproc/document/document.h"
#include "wordproc/document/edit/append.h"
#include "wordproc/document/edit/characters.h"

// The benchmarks of the document alone; the group "documents" runs them.
namespace quillbox::wp {

inline constexpr int kReportParagraphLength = 300;

// Like a report of contexts: in each paragraph a bold keyword between two stretches of text.
inline void AppendReport(TWPRTFText& text, int paragraphs) {
  TParProps before;
  TParProps keyword;
  TParProps after;
  keyword.Text = u"everywhere";
  keyword.Attr.Style = {afsBold};
  before.Text = after.Text = std::u16string((kReportParagraphLength - keyword.Text.size()) / 2, u'x');
  for (int i = 0; i < paragraphs; ++i) {
    TWPParRecord& par = AppendParagraph(text, *text.Body().Last(), before);
    AppendTextToPar(text, par, keyword);
    AppendTextToPar(text, par, after);
  }
}

// Words and new paragraphs in the middle, asking for the position after each key; then all undone.
inline void TypeInTheMiddle(TWPRTFText& text) {
  text.EditOptions.Add(wpActivateUndo);
  text.Cursor = {text.Body().At(text.Body().Count() / 2), 0};
  for (int key = 1; key <= 20000; ++key) {
    if (key % 100 == 0)
      text.Cursor = {SplitParagraph(text, text.Cursor), 0};
    else if (InsertChar(text, text.Cursor, u'k', text.CurrentAttr))
      ++text.Cursor.offset;
    bench::Keep(text.GetCursorPos());
  }
  while (text.History.CanUndo()) text.History.Undo();
}

inline void RunModelBenchmarks(bench::Group& group) {
  constexpr int kParagraphs = 50000;
  const auto bytes_in_use = [] { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); };
  const double before = bytes_in_use();
  TWPRTFText report;
  AppendReport(report, kParagraphs);
  bench::Keep(report.Body().Last()->Index());
  group.Value("report of 50,000 paragraphs, bytes a character",
              (bytes_in_use() - before) / (kParagraphs * kReportParagraphLength), 8);

  // Both fill the same amount of fresh memory, which costs more than the appending itself.
  const auto append_to = [](int reports) {
    std::vector<TWPRTFText> texts(reports);
    for (TWPRTFText& text : texts) AppendReport(text, kParagraphs / reports);
  };
  group.Ratio(
      "append 50,000 paragraphs / ten times 5,000", 1.2, [&] { append_to(10); }, [&] { append_to(1); });

  TWPRTFText note;
  AppendReport(note, 50);
  group.Ratio(
      "type and undo in 50,000 paragraphs / in 50", 2, [&] { TypeInTheMiddle(note); },
      [&] { TypeInTheMiddle(report); });
}

}  // namespace quillbox::wp
