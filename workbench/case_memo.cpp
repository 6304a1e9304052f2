#include "workbench/case_memo.h"

#include <algorithm>

#include "platform/base/ansi.h"

namespace quillbox::workbench {
namespace {

using namespace memo;

constexpr TColor kBracketGround = RGB(0xFF, 0xFF, 0xC0);
constexpr int kContext = 1;

// For the double click and the search: whatever the study does not take for a part of a word.
std::string SeparatorsOf(const EngineOptions& options) {
  const WordRules rules(options);
  std::string separators = SeparatorSet().Characters();
  for (char c = '!'; c <= '~'; ++c)
    if (!IsCharAlpha(c) && !IsDigit(c) && !rules.IsWordChar(c)) separators += c;
  return separators;
}

}  // namespace

class CaseMemo::Colouring : public TMemoHighlighter {
 public:
  explicit Colouring(CaseMemo& memo) : TMemoHighlighter(&memo), memo_(memo) {}

  void HighlightRange(TMemoNavigator& start, TMemoNavigator& end, int) override {
    const WordMarks::Marks& hits = memo_.Hits();
    const ParagraphRecord& paragraph = start.ParRecord();
    for (auto hit = WordMarks::From(hits, start.GetOffset()); hit != hits.end() && hit->start < end.GetOffset();
         ++hit) {
      const int from = std::max(hit->start, start.GetOffset());
      // Inside braces or brackets the word keeps their look as well.
      const DynFormatEntry& around = paragraph.EntryAt(from - start.GetOffset());
      const RuleInfo look{0, kBold | (around.style & kItalic), 0, 0, around.background, hit->color};
      memo_.Marks().SetDynFormat(from, std::min(hit->end, end.GetOffset()), true, look.Inside(around, 0));
    }
  }

 private:
  CaseMemo& memo_;
};

CaseMemo::CaseMemo(TComponent* owner, study::Study& study) : TKeywordMemo(owner), study_(study), marker_(study) {
  SetStaticFormat(false);  // no character of the data has a meaning of its own here
  NullReplacement = ' ';
  SetOptions(kDefaultOptions | pmoWindowsSelColors | pmoAutoLineBreak);
  SetHideSelection(false);
  SetUpperCaseType(pmuAnsi);
  SetLineHeight(Font().Metrics().height * 5 / 4);
  EndOfTextMark().SetColor(kNoColor);
  WantTabs = false;
  StartStopKeys().AddStartStopKey("{", "}", 0, kItalic, kContext, 0, kNoColor, clNavy, false);
  StartStopKeys().AddStartStopKey("[", "]", 0, 0, kContext, 0, kBracketGround, kNoColor, false);
  SetHighlighter(new Colouring(*this));
}

void CaseMemo::ShowText(const std::string& text, int position, int length) {
  marker_.FollowCount();
  SetSeparators(SeparatorsOf(study_.GetOptions()));
  LineBreak = pbCRLF;
  SetText(text);
  Modified = false;
  const auto offset = [&](int stored) {
    return static_cast<int>(AdjustLineBreaks(std::string_view(text).substr(0, std::max(stored, 0))).size());
  };
  SetSelStart(offset(position));
  SetSelLength(offset(position + length) - GetSelStart());
  Layout().ThroughOffset(GetSelStart());
  ScrollToLine(CaretLine() - View().VisibleLines() / 3);  // with what leads up to it
}

std::string CaseMemo::StoredText() {
  TMemoryStream stream;
  SaveToStream(stream);
  return std::string(stream.Text());
}

void CaseMemo::Edited(int start, int stop) {
  hits_.reset();
  TKeywordMemo::Edited(start, stop);
}

const WordMarks::Marks& CaseMemo::Hits() {
  if (!hits_) hits_ = marker_.Find(GetText());
  return *hits_;
}

void CaseMemo::CMHintShow(THintInfo& info) {
  const TPoint at = ScreenToClient(GetCursorPos());
  const std::optional<int> offset = Mouse().CharacterUnder(at);
  const WordMarks::Mark* hit = offset ? WordMarks::At(Hits(), *offset) : nullptr;
  info.can_show = hit != nullptr;
  if (info.can_show) info.text = hit->category;
  info.cursor_rect = TRect::Sized(at.x, at.y, 0, 0).Inflated(View().CharacterWidth(), GetLineHeight() / 2);
}

}  // namespace quillbox::workbench
