#include "workbench/case_memo.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/data/engine/text/text_encoding.h"
#include "platform/ui/clipboard.h"

namespace quillbox::workbench {
namespace {

using namespace memo;

constexpr TColor kBracketGround = RGB(0xFF, 0xFF, 0xC0);
constexpr int kContext = 1;
constexpr int kNoPlace = -1;

// For the double click and the search: whatever the study does not take for a part of a word.
std::string SeparatorsOf(const EngineOptions& options) {
  const WordRules rules(options);
  std::string separators = SeparatorSet().Characters();
  for (int i = '!'; i < 256; ++i)
    if (const char c = static_cast<char>(i);
        !IsCharAlpha(c) && !IsDigit(c) && !rules.IsWordChar(c) && c != kSoftHyphen && c != '\x7F')
      separators += c;
  return separators;
}

// The places in `text` of the characters of a memo that shows it, where each line end is two.
std::vector<int> PlacesIn(std::string_view text) {
  const auto ends_line = [&](size_t at) { return at < text.size() && (text[at] == '\r' || text[at] == '\n'); };
  std::vector<int> places;
  for (size_t i = 0; i < text.size(); ++i) {
    places.push_back(ends_line(i) ? kNoPlace : static_cast<int>(i));
    if (!ends_line(i)) continue;
    places.push_back(kNoPlace);
    if (ends_line(i + 1) && text[i + 1] != text[i]) ++i;
  }
  return places;
}

// The characters of a text in UTF-8 that something else stands for in `shown`, by their places there.
std::map<int, std::string> CharactersNotShown(std::string_view in_file, std::string_view shown) {
  const TextEncoding utf8 = TextEncoding::Utf8();
  std::map<int, std::string> characters;
  std::string all;
  while (!in_file.empty()) {
    const size_t place = all.size(), length = utf8.ShowFirst(in_file, all);
    if (length > 1 && AnsiToUtf8(std::string_view(all).substr(place)) != in_file.substr(0, length))
      characters[static_cast<int>(place)] = in_file.substr(0, length);
    in_file.remove_prefix(length);
  }
  return all.starts_with(shown) ? characters : std::map<int, std::string>();  // else it is no UTF-8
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

struct CaseMemo::Source {
  std::string in_file;
  std::vector<int> places;               // of the memo's characters in its text
  std::map<int, std::string> not_shown;  // in UTF-8, by place in the text

  const std::string* NotShownAt(int character) const {
    const auto found = character < std::ssize(places) ? not_shown.find(places[character]) : not_shown.end();
    return found == not_shown.end() ? nullptr : &found->second;
  }
};

struct CaseMemo::Copy {
  std::string text, in_utf8;
  std::vector<std::pair<std::shared_ptr<const Source>, TextPiece>> pieces;  // each counts within its source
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

void CaseMemo::ShowText(const std::string& stored, const CasePlace& place, const CodedSegments* shown) {
  marker_.StartText(place);
  const Passages passages = reader_.Read(stored, shown ? *shown : marker_.Segments());
  const bool cut = shown && !passages.left_out.empty();
  const auto keyword = static_cast<std::size_t>(std::max(place.position, 0));
  const std::string before = cut ? ShownPart(passages, 0, keyword) : std::string(passages.text.substr(0, keyword));
  const std::string text =
      before + (cut ? ShownPart(passages, keyword) : std::string(passages.text.substr(before.size())));
  left_out_.assign(passages.left_out.begin(), cut ? passages.left_out.begin() : passages.left_out.end());
  SetSeparators(SeparatorsOf(study_.GetOptions()));
  LineBreak = pbCRLF;
  SetText(text);
  ClearUndo();  // also when both texts are empty
  sources_.clear();
  const bool formatted = IsFormattedMemo(stored);
  const std::string in_file =
      formatted || cut ? "" : study_.BytesOfCaseText(place.record_number, place.text_variable);
  StartOf(std::make_shared<const Source>(Source{in_file, PlacesIn(text), CharactersNotShown(in_file, text)}));
  Modified = false;
  const auto offset = [&](int position) {
    return static_cast<int>(AdjustLineBreaks(std::string_view(text).substr(0, std::max(position, 0))).size());
  };
  const int start = static_cast<int>(before.size());
  SetSelStart(offset(start));
  SetSelLength(offset(start + place.length) - GetSelStart());
  ScrollToSelection();
}

void CaseMemo::ScrollToSelection() {
  Layout().ThroughOffset(GetSelStart());
  ScrollToLine(CaretLine() - View().VisibleLines() / 3);  // with what leads up to it
}

std::string CaseMemo::StoredText() {
  TMemoryStream stream;
  SaveToStream(stream);
  return std::string(stream.Text());
}

int CaseMemo::StartOf(const std::shared_ptr<const Source>& source) {
  for (const auto& [start, known] : sources_)
    if (known == source) return start;
  const int start =
      sources_.empty() ? 0 : sources_.rbegin()->first + std::ssize(sources_.rbegin()->second->places) + 1;
  sources_[start] = source;
  return start;
}

TextOrigins CaseMemo::Origins() {
  TextOrigins origins;
  const std::vector<int> places = PlacesIn(StoredText());
  for (const auto& [start, source] : sources_) {
    std::vector<CommonRun>& runs = origins.emplace_back(TextSource{source->in_file, {}}).pieces;
    size_t at = 0;
    for (const TextPiece& piece : Editor().Pieces().All()) {
      for (int i = 0; i < piece.length; ++i, ++at) {
        const int from = piece.from - start + i;
        if (piece.from < start || from >= std::ssize(source->places)) continue;
        if (source->places[from] == kNoPlace || places.at(at) == kNoPlace) continue;
        const auto before = static_cast<size_t>(source->places[from]), after = static_cast<size_t>(places[at]);
        if (!runs.empty() && runs.back().before + runs.back().length == before &&
            runs.back().after + runs.back().length == after)
          ++runs.back().length;
        else
          runs.push_back({before, after, 1});
      }
    }
  }
  return origins;
}

CaseMemo::Copy& CaseMemo::LastCopy() {
  static Copy copy;
  return copy;
}

std::pair<std::shared_ptr<const CaseMemo::Source>, TextPiece> CaseMemo::WithinSource(TextPiece piece) const {
  const auto behind = sources_.upper_bound(piece.from);
  if (behind == sources_.begin()) return {nullptr, piece};
  const auto& [start, source] = *std::prev(behind);
  return {source, {piece.from - start, piece.length}};
}

std::string CaseMemo::SelectionInUtf8() {
  const std::string text = GetSelText();
  std::string in_utf8;
  size_t at = 0;
  for (const TextPiece& copied : Editor().Pieces().Range(Editor().From(), Editor().To())) {
    const auto [source, piece] = WithinSource(copied);
    for (int i = 0; i < piece.length; ++i, ++at) {
      const std::string* character = source ? source->NotShownAt(piece.from + i) : nullptr;
      in_utf8 += character ? *character : AnsiToUtf8(text.substr(at, 1));
    }
  }
  return in_utf8;
}

void CaseMemo::SelectionCopied() {
  Copy& copy = LastCopy();
  copy = {GetSelText(), SelectionInUtf8(), {}};
  for (const TextPiece& piece : Editor().Pieces().Range(Editor().From(), Editor().To()))
    copy.pieces.push_back(WithinSource(piece));
}

std::vector<TextPiece> CaseMemo::PiecesOfPasted(std::string& text) {
  std::vector<TextPiece> pieces;
  if (Clipboard().GetFormat("UTF-8 Text") != LastCopy().in_utf8) return pieces;
  text = LastCopy().text;
  for (const auto& [source, piece] : LastCopy().pieces)
    pieces.push_back({source ? StartOf(source) + piece.from : TextPiece::kWritten, piece.length});
  return pieces;
}

void CaseMemo::Edited(int start, int stop) {
  const auto found = std::exchange(found_, std::nullopt);
  if (!marked_by_) marked_by_ = found;
  TKeywordMemo::Edited(start, stop);
}

// A phrase or a bracket can reach beyond the paragraphs that were edited.
void CaseMemo::EditsEnd() {
  const auto before = std::exchange(marked_by_, std::nullopt);
  if (!before) return;
  const WordMarks::Marks &old = before->marks, &now = Hits();
  const int growth = TextLength() - before->text_length;
  const auto moved_by = [](int distance) {
    return [distance](const WordMarks::Mark& a, const WordMarks::Mark& b) {
      return a.start + distance == b.start && a.end + distance == b.end && a.color == b.color;
    };
  };
  const auto [old_first, first] = std::mismatch(old.begin(), old.end(), now.begin(), now.end(), moved_by(0));
  const auto [old_last, last] = std::mismatch(old.rbegin(), std::reverse_iterator(old_first), now.rbegin(),
                                              std::reverse_iterator(first), moved_by(growth));
  const auto mark_anew = [this](int from, int to) {
    for (int i = Store().PlaceOf(from).paragraph; i <= Store().PlaceOf(to).paragraph; ++i) {
      Store().Paragraph(i).marked = false;
      Store().Invalidate(i);
    }
  };
  if (first != last.base()) mark_anew(first->start, last->end);
  if (old_first != old_last.base())
    mark_anew(old_first->start + std::min(growth, 0), old_last->end + std::max(growth, 0));
}

const WordMarks::Marks& CaseMemo::Hits() {
  if (!found_) found_ = {marker_.Find({GetText(), left_out_}), TextLength()};
  return found_->marks;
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
