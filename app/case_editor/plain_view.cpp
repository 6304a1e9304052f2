#include <algorithm>

#include "app/case_editor/case_view.h"
#include "controls/memo/memo_control_parser.h"
#include "controls/memo/memo_printer.h"
#include "platform/base/ansi_losses.h"
#include "workbench/case_memo.h"

namespace quillbox {
namespace {

using workbench::CaseMemo;

// A character that the code page lacks is refused rather than written as another one.
class TypingMemo : public CaseMemo {
 public:
  using CaseMemo::CaseMemo;

  void WMChar(TKeyMessage& message) override {
    if (!KeepsInAnsi({&message.wide, 1}) && !GetReadOnly())
      throw Exception("This character cannot be kept in a plain text. Write it in another way.");
    CaseMemo::WMChar(message);
  }

  // As with the word processor's editor.
  void KeyDown(int& key, TShiftState shift) override {
    if (key == 'Y' && shift.ctrl && !shift.alt && !shift.shift && !GetReadOnly()) {
      key = 0;
      return Redo();
    }
    CaseMemo::KeyDown(key, shift);
  }

  std::string AllInUtf8() {
    const int start = GetSelStart(), length = GetSelLength();
    Editor().Select(0, TextLength());
    const std::string all = SelectionInUtf8();
    Editor().Select(start, start + length);
    return all;
  }
};

// The old character at each place; kWritten for a new one.
std::vector<int> CharactersOf(const std::vector<memo::TextPiece>& pieces) {
  std::vector<int> characters;
  for (const memo::TextPiece& piece : pieces)
    for (int i = 0; i < piece.length; ++i)
      characters.push_back(piece.from == memo::TextPiece::kWritten ? piece.from : piece.from + i);
  return characters;
}

class PlainView : public CaseView {
 public:
  PlainView(TWinControl* parent, study::Study& study, const TNotifyEvent& changed)
      : memo_(*Make<TypingMemo>(parent, study)) {
    constexpr int kReadingSize = 10;
    memo_.SetName("Text");
    memo_.SetStretch(1);
    memo_.Font().SetSize(kReadingSize);
    memo_.SetLineHeight(memo_.Font().Metrics().height * 4 / 3);
    memo_.OnChange = memo_.OnSelMove = changed;
  }

  TWinControl& Panel() override { return memo_; }
  TWinControl& Editor() override { return memo_; }
  void Load(const std::string& stored, const workbench::CasePlace& place) override {
    memo_.ShowText(stored, place);
    saved_pieces_ = memo_.Editor().Pieces().All();
  }
  void ScrollToSelection() override { memo_.ScrollToSelection(); }
  void SetEditable(bool on) override { memo_.SetReadOnly(!on); }
  bool Modified() const override { return memo_.Modified; }
  std::string StoredText() override { return memo_.StoredText(); }
  std::string TextForFile() override { return memo_.AllInUtf8(); }
  void MarkSaved() override {
    memo_.Modified = false;
    saved_pieces_ = memo_.Editor().Pieces().All();
  }

  std::optional<TextOrigins> Origins() override { return memo_.Origins(); }
  // Two characters that look alike here may have changed places.
  bool DiffersFrom(const std::string& stored) override {
    constexpr int kWritten = memo::TextPiece::kWritten;
    const auto may_be_same = [](int a, int b) { return a == b || a == kWritten || b == kWritten; };
    return memo_.StoredText() != stored ||
           !std::ranges::equal(CharactersOf(saved_pieces_), CharactersOf(memo_.Editor().Pieces().All()),
                               may_be_same);
  }

  std::string SelectedText() override { return memo_.GetSelText(); }

  bool FindNext(const std::string& text) override {
    const auto found = FindAsCounted(memo_.GetText(), text, memo_.Editor().To());
    if (found) memo_.Editor().Select(found->first, found->second);
    memo_.ScrollInView();
    return found.has_value();
  }

  void Print(const std::string& title) override {
    PrintRange range;
    if (!ChoosePrinter(title, range)) return;
    memo::TKeywordMemoPrinter printer;
    printer.SetMemoToPrint(&memo_);
    printer.PreviewTitle = "Quillbox memo printer";
    printer.LineSpacing = -1;
    printer.Header = title;
    printer.HeaderFont.SetStyle(fsBold);
    printer.Footer = "{p}";
    printer.FooterAlign = taCenter;
    printer.FooterYPos = 0.55F;  // within what printers can reach
    printer.Print(range);
  }

  std::unique_ptr<spelling::TControlParser> MakeParser() override {
    auto parser = std::make_unique<memo::TKeywordMemoControlParser>();
    parser->Initialize(&memo_);
    return parser;
  }

 private:
  TypingMemo& memo_;
  std::vector<memo::TextPiece> saved_pieces_;
};

}  // namespace

std::unique_ptr<CaseView> MakePlainView(TWinControl* parent, study::Study& study, TNotifyEvent changed) {
  return std::make_unique<PlainView>(parent, study, changed);
}

}  // namespace quillbox
