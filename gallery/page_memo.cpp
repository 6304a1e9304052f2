#include "controls/memo/keyword_memo.h"
#include "gallery/pages.h"

namespace quillbox {
namespace {

using namespace memo;

constexpr const char* kAnswer =
    "{Interviewer: What do you like about the neighbourhood?}\r\n"
    "The park, above all. My neighbours walk their dogs there in the morning, and the children play until "
    "dark. [The market on Saturdays is lovely too, though the trafic gets worse every year.]\r\n"
    "Ctrl+B makes \x02"
    "bold\x02, Ctrl+I \x01italic\x01, Ctrl+U \x15underlined\x15, Ctrl+H \x03red\x03, Ctrl+F \x04"
    "another font\x04.";

TKeywordMemo& AddMemo(TWinControl* row, const std::string& heading) {
  auto* section = AddSection(row, heading);
  section->SetStretch(1);
  auto* memo = Make<TKeywordMemo>(section);
  memo->SetStretch(1);
  memo->AltFont().SetName("Courier New");
  memo->StartStopKeys().AddStartStopKey("{", "}", 0, kItalic, 1, 0, kNoColor, clNavy, false);
  memo->StartStopKeys().AddStartStopKey("[", "]", 0, 0, 0, 0, RGB(255, 255, 200), kNoColor, false);
  for (const char* word : {"park", "market"})
    memo->Keywords().AddKeyWord(word, kWholeWord, kBold, 1, crHandPoint, kNoColor, clGreen);
  for (const char* word : {"neighbours", "children"})
    memo->Keywords().AddKeyWord(word, kWholeWord, kBold, 1, crHandPoint, kNoColor, clMaroon);
  memo->Keywords().AddKeyWord("trafic", kWholeWord, kSpecialUnderline, 1, 0, kNoColor, kNoColor);
  memo->SetText(kAnswer);
  return *memo;
}

TRow* AddRow(TWinControl* page) {
  auto* row = Make<TRow>(page);
  row->Spacing = 16;
  row->CrossAlign = TCrossAlign::Fill;
  row->SetStretch(1);
  return row;
}

}  // namespace

void AddMemoPage(Gallery& gallery) {
  auto* page = gallery.AddPage("Memo");
  TRow* upper = AddRow(page);
  TKeywordMemo& usual = AddMemo(upper, "Keywords, spans and codes");
  usual.SetOptions(kDefaultOptions | pmoWindowsSelColors);
  usual.SetHideSelection(false);
  usual.FindText("walk their dogs", true, false, false, true);
  AddMemo(upper, "Justified").SetJustified(true);

  TRow* lower = AddRow(page);
  TKeywordMemo& columns = AddMemo(lower, "Unwrapped; Alt selects columns");
  columns.Font().SetName("Courier New");
  columns.SetWordWrap(false);
  columns.SetScrollBars(ssBoth);
  columns.SetRightLinePos(30);
  columns.SetOptions(kDefaultOptions | pmoBlockSelection | pmoKeepColumnPos | pmoPutExtraSpaces | pmoAutoIndent);
  TKeywordMemo& centred = AddMemo(lower, "Centred, only to be read");
  centred.SetAlignment(taCenter);
  centred.SetDisplayOnly(true);
  centred.EndOfTextMark().SetColor(kNoColor);
}

}  // namespace quillbox
