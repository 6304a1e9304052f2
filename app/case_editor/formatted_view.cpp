#include <algorithm>
#include <functional>
#include <set>

#include "app/case_editor/case_view.h"
#include "app/case_editor/coded_text.h"
#include "app/case_editor/document_parser.h"
#include "platform/base/ansi.h"
#include "platform/base/counted.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/find_dialogs.h"
#include "platform/ui/layout.h"
#include "wordproc/formats/formats.h"
#include "wordproc/formats/lost_format.h"
#include "wordproc/ui/base/context.h"
#include "wordproc/ui/toolbar/tool_bar.h"
#include "workbench/word_marks.h"

namespace quillbox {
namespace {

using namespace wp;
using workbench::WordMarks;

constexpr int kTabstop = 720;  // where a text names none

// In the middle of a margin of the paper.
void PrintInMargin(TCanvas& canvas, const TRect& margin, const std::string& text, bool is_title) {
  constexpr int kSize = 10;
  const SavedCanvas saved(canvas);
  canvas.Font().SetName("Arial");
  canvas.Font().SetHeight(-MulDiv(kSize, canvas.PixelsPerInchY(), 72));
  canvas.Font().SetStyle(is_title ? fsBold : TFontStyles{});
  canvas.Font().SetColor(clBlack);
  canvas.TextOut(margin.left + (is_title ? 0 : (margin.Width() - canvas.TextWidth(text)) / 2),
                 margin.top + (margin.Height() - canvas.TextHeight(text)) / 2, text);
}

// Whether a piece that was cut out of the middle of a segment stands outside now, where it was not before.
bool PieceHasLeft(const Passages& before, const Passages& now) {
  constexpr size_t kWorthAQuestion = 10;  // characters
  if (before.left_out.size() != now.left_out.size()) return false;
  const std::string outside_before = ShownPart(before), outside = ShownPart(now);
  for (size_t i = 0; i < now.left_out.size(); ++i) {
    const auto text_of = [i](const Passages& passages) {
      const auto [begin, end] = passages.left_out[i];
      return passages.text.substr(begin, end - begin);
    };
    const std::string_view was = text_of(before), is = text_of(now);
    if (was.size() <= is.size()) continue;
    const size_t length = was.size() - is.size();
    auto at = static_cast<size_t>(std::ranges::mismatch(was, is).in1 - was.begin());
    for (bool again = true; again;) {  // "the dog" may also have begun one "the " earlier
      const std::string_view piece = Trimmed(was.substr(at, length));
      if (piece.size() >= kWorthAQuestion && outside.find(piece) != outside.npos &&
          outside_before.find(piece) == outside_before.npos)
        return true;
      again = at > 0 && was[at - 1] == was[at - 1 + length];
      at -= again;
    }
  }
  return false;
}

// The colours of the dictionary are only painted: they never become part of the text.
class FormattedView : public CaseView {
 public:
  FormattedView(TWinControl* parent, study::Study& study, const TNotifyEvent& changed)
      : study_(study),
        panel_(*Make<TColumn>(parent)),
        tool_bar_(*Make<TWPToolBar>(&panel_)),
        editor_(*Make<CodedText>(&panel_)),
        marker_(study) {
    RegisterFormats();
    panel_.SetStretch(1);
    tool_bar_.SetListBoxes({SelFontName, SelFontSize, SelFontColor});
    IconChoice icons;
    icons.Action = {};
    icons.Edit = {SelUndo, SelRedo, SelCut, SelCopy, SelPaste, SelReplace};
    tool_bar_.SetIcons(icons);
    editor_.SetName("FormattedText");
    editor_.SetStretch(1);
    editor_.Keys.WantTabs = false;  // as in a plain text; it would replace the word that is selected
    editor_.Document().Header.StoreOptions.Remove(soWriteObjectsAsRTFBinary);  // a memo holds text alone
    editor_.Tools.SetWPToolBar(&tool_bar_);
    editor_.Engine().Events.OnGetCharColor = [this](TextPos place) { return ColorOf(MarkAt(place)); };
    editor_.CategoryAt = [this](TextPos place) {
      const WordMarks::Mark* mark = MarkAt(place);
      return mark ? mark->category : std::string();
    };
    editor_.MayCopy = [this] { return MayCopyAsItIs(); };
    editor_.OnChange = [this, changed](TObject* sender) {
      Forget();
      editor_.Invalidate();  // a phrase may reach into other lines
      changed(sender);
    };
  }
  ~FormattedView() override { delete &panel_; }

  TWinControl& Panel() override { return panel_; }
  TWinControl& Editor() override { return editor_; }
  void Hide() override {
    // It would go on searching a text that nobody sees.
    if (const auto& dialog = WPContext().ReplaceDialog) dialog->CloseDialog();
    CaseView::Hide();
  }

  void Load(const std::string& stored, const workbench::CasePlace& place) override {
    MemoReader reader;
    reader.Text(stored);
    marker_.StartText(place);
    editor_.SetReadOnly(false);
    editor_.Clear();
    editor_.Document().Header.SetDefaultTabstop(kTabstop);  // the last text may have had its own
    if (!stored.empty()) editor_.SetAsString(stored.substr(stored.find('{')));
    whole_ = stored.empty() || (!reader.Damaged() && editor_.IOResult() == IoResult::Ok);
    stored_ = stored;
    written_ = whole_ ? editor_.GetAsString() : "";
    earlier_ = {HashOf(written_)};
    segments_ = editor_.SegmentsByCode();
    editor_.SetModified(false);
    Forget();
    Select(place.position, place.position + place.length);
  }

  void ScrollToSelection() override {
    editor_.KeepCursorVisible();
    wp::TextView& view = editor_.Engine().View;
    // From the last line in sight up to where its context is seen on both sides.
    if (view.ScrollY() > 0) view.ScrollTo(view.ScrollX(), view.ScrollY() + view.WindowHeight() / 2);
  }

  bool MayEdit() const override { return whole_; }
  void SetEditable(bool on) override {
    editor_.SetEditable(on);
    tool_bar_.SetVisible(on);
  }
  bool Modified() const override { return whole_ && editor_.GetModified(); }
  std::string StoredText() override {
    const std::string text = editor_.GetAsString();
    return text == written_ ? stored_ : text;
  }
  void MarkSaved() override {
    stored_ = StoredText();
    written_ = editor_.GetAsString();
    earlier_.insert(HashOf(written_));
    segments_ = editor_.SegmentsByCode();
    editor_.SetModified(false);
  }

  std::vector<std::string> Losses() override {
    std::vector<std::string> losses;
    if (earlier_.contains(HashOf(editor_.GetAsString()))) return losses;  // she has gone back to it
    std::map<std::string, CodedText::SegmentCount> left = editor_.SegmentsByCode();
    MemoReader reader;
    for (const auto& [code, count] : segments_) {
      const int gone = std::max(count.all - left[code].all, count.with_text - left[code].with_text);
      const CodedSegments segments{CodesMode::WithoutCodes, {code}};
      if (gone > 0)
        losses.push_back("the code \"" + code + "\" on " + Counted(gone, "segment"));
      else if (PieceHasLeft(reader.Read(stored_, segments), WordsOf(editor_.Document(), segments)))
        losses.push_back("the code \"" + code + "\" on what was moved out of its segment");
    }
    for (std::string& part : PartsLostIn(editor_.Document(), TextFormat::Rtf, stored_))
      losses.push_back("its " + std::move(part));
    return losses;
  }

  std::string SelectedText() override {
    const int start = Words().OffsetOf(editor_.GetSelStart());
    return Words().text.substr(start, Words().OffsetOf(editor_.GetSelStart() + editor_.GetSelLength()) - start);
  }

  bool FindNext(const std::string& text) override {
    const int behind = std::max(editor_.GetCursorOffset(), editor_.GetSelStart() + editor_.GetSelLength());
    const auto found = FindAsCounted(Words().text, text, Words().OffsetOf(behind));
    if (found) Select(found->first, found->second);
    return found.has_value();
  }

  void Print(const std::string& title) override {
    const GivenOut text = GiveOut("Print", {});
    if (text.editor) Print(*text.editor, title, text.copy ? ". " + CodesNote() : "");
  }

  std::unique_ptr<spelling::TControlParser> MakeParser() override {
    return std::make_unique<DocumentParser>(editor_, [this]() -> const PlacedText& { return Words(); });
  }

 private:
  void Print(CodedText& editor, const std::string& title, const std::string& note) const {
    TWPPrinterEngine& printer = editor.PrintParameter();
    printer.PrintTitle = title;
    printer.PrintHeader = [header = title + note](TObject*, TCanvas& canvas, int x, int y, int width, int height,
                                                  int, int) {
      PrintInMargin(canvas, TRect::Sized(x, y, width, height), header, true);
    };
    printer.PrintFooter = [](TObject*, TCanvas& canvas, int x, int y, int width, int height, int page, int) {
      PrintInMargin(canvas, TRect::Sized(x, y, width, height), IntToStr(page), false);
    };
    // A text with a header or footer of its own has no room for ours.
    const TWPHeaderFooterCollection& own = editor.Document().HeaderFooters;
    if (own.Has(wpIsHeader)) printer.PrintHeader = nullptr;
    if (own.Has(wpIsFooter)) printer.PrintFooter = nullptr;
    editor.Commands.PrintDialog();
  }

  // Names the codes whose passages are counted or left out.
  std::string CodesNote() const {
    study::Origin origin;
    origin.segments = study_.GetOptions().Segments;
    return origin.For(study::Reader::Picture);
  }

  // The text for others: the editor itself, or a copy with signs for what the count leaves out. No editor when
  // she changes her mind.
  struct GivenOut {
    CodedText* editor = nullptr;
    std::unique_ptr<CodedText> copy;
  };
  // `selected` is a range of the document, or all of it.
  GivenOut GiveOut(const std::string& command, std::optional<std::pair<int, int>> selected) {
    const CodedSegments& segments = study_.GetOptions().Segments;
    const PlacedText words = WordsOf(editor_.Document(), segments);
    const int start = selected ? words.OffsetOf(selected->first) : 0;
    const int end = selected ? words.OffsetOf(selected->second) : static_cast<int>(words.text.size());
    if (ShownPart(words, start, end) == words.text.substr(start, end - start)) return {&editor_, nullptr};
    const int answer =
        MessageDlg(Format("%s \"[...]\" for the passages that are left out of the count?\r\n\r\n%s\r\n\r\n"
                          "\"No\" takes the whole text.",
                          {command, CodesNote()}),
                   mtConfirmation, mbYesNoCancel);
    if (answer == mrNo) return {&editor_, nullptr};
    if (answer != mrYes) return {};
    auto copy = std::make_unique<CodedText>(nullptr);
    copy->SetAsString(editor_.GetAsString());
    PutSignsForLeftOut(*copy, segments, start, end);
    const PlacedText shown = WordsOf(copy->Document(), marker_.Segments());
    copy->Engine().Events.OnGetCharColor = [shown, marks = marker_.Find(shown)](TextPos place) {
      return ColorOf(MarkAt(shown, marks, place));
    };
    return {copy.get(), std::move(copy)};
  }

  bool MayCopyAsItIs() {
    if (!editor_.HasSelection()) return true;
    const int start = editor_.GetSelStart();
    const GivenOut text = GiveOut("Copy", std::pair(start, start + editor_.GetSelLength()));
    if (text.copy) text.copy->CopyToClipboard();
    return text.editor == &editor_;
  }

  static size_t HashOf(const std::string& text) { return std::hash<std::string>()(text); }
  void Forget() {
    words_.reset();
    marks_.reset();
  }
  const PlacedText& Words() {
    if (!words_) words_ = WordsOf(editor_.Document(), marker_.Segments());
    return *words_;
  }
  void Select(int start, int end) {
    SelectWords(editor_, Words(), start, end);
    editor_.KeepCursorVisible();
    editor_.Transfer.ReportEditState();
  }
  const WordMarks::Mark* MarkAt(TextPos place) {
    if (!marks_) marks_ = marker_.Find(Words());
    return MarkAt(Words(), *marks_, place);
  }
  static const WordMarks::Mark* MarkAt(const PlacedText& words, const WordMarks::Marks& marks, TextPos place) {
    const int position = place.Absolute(), offset = words.OffsetOf(position);
    return words.places[offset] == position ? WordMarks::At(marks, offset) : nullptr;
  }
  static TColor ColorOf(const WordMarks::Mark* mark) { return mark ? mark->color : clNone; }

  study::Study& study_;
  TColumn& panel_;
  TWPToolBar& tool_bar_;
  CodedText& editor_;
  WordMarks marker_;
  std::optional<PlacedText> words_;
  std::optional<WordMarks::Marks> marks_;
  // ---- The text in the data file ----
  std::string stored_;
  std::string written_;  // as the editor would write it
  std::map<std::string, CodedText::SegmentCount> segments_;
  std::set<size_t> earlier_;  // each that was written, since this text was opened
  bool whole_ = false;
};

}  // namespace

std::unique_ptr<CaseView> MakeFormattedView(TWinControl* parent, study::Study& study, TNotifyEvent changed) {
  return std::make_unique<FormattedView>(parent, study, changed);
}

}  // namespace quillbox
