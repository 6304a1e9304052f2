#include "app/case_editor/case_view.h"
#include "app/case_editor/document_parser.h"
#include "platform/base/ansi.h"
#include "platform/ui/layout.h"
#include "wordproc/formats/formats.h"
#include "wordproc/ui/rich_text/rich_text.h"
#include "wordproc/ui/toolbar/tool_bar.h"
#include "workbench/word_marks.h"

namespace quillbox {
namespace {

using namespace wp;
using workbench::WordMarks;

// The colours of the dictionary are only painted: they never become part of the text.
class FormattedView : public CaseView {
 public:
  FormattedView(TWinControl* parent, study::Study& study, const TNotifyEvent& changed)
      : panel_(*Make<TColumn>(parent)),
        tool_bar_(*Make<TWPToolBar>(&panel_)),
        editor_(*Make<TWPRichText>(&panel_)),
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
    editor_.SetWordWrap(true);
    editor_.SetEditOptions(editor_.GetEditOptions() | TWPEditOptions{wpActivateRedo, wpActivateRedoHotkey});
    editor_.Io().TextLoadFormat = editor_.Io().TextSaveFormat = "RTF";
    editor_.Tools.SetWPToolBar(&tool_bar_);
    editor_.Engine().Events.OnGetCharColor = [this](TextPos place) { return ColorAt(place); };
    editor_.OnChange = [this, changed](TObject* sender) {
      Forget();
      editor_.Invalidate();  // a phrase may reach into other lines
      changed(sender);
    };
  }
  ~FormattedView() override { delete &panel_; }

  TWinControl& Panel() override { return panel_; }
  TWinControl& Editor() override { return editor_; }

  void Load(const std::string& stored, const workbench::CasePlace& place) override {
    MemoReader reader;
    reader.Text(stored);
    marker_.FollowCount();
    editor_.SetReadOnly(false);
    editor_.Clear();
    editor_.SetAsString(stored.substr(stored.find('{')));
    whole_ = !reader.Damaged() && editor_.IOResult() == IoResult::Ok;
    editor_.SetModified(false);
    Forget();
    Select(place.position, place.position + place.length);
  }

  bool MayEdit() const override { return whole_; }
  void SetEditable(bool on) override {
    editor_.SetReadOnly(!on);
    tool_bar_.SetVisible(on);
  }
  bool Modified() const override { return whole_ && editor_.GetModified(); }
  std::string StoredText() override { return editor_.GetAsString(); }
  void MarkSaved() override { editor_.SetModified(false); }

  std::string SelectedText() override {
    const int start = Words().OffsetOf(editor_.GetSelStart());
    return Words().text.substr(start, Words().OffsetOf(editor_.GetSelStart() + editor_.GetSelLength()) - start);
  }

  bool FindNext(const std::string& text) override {
    const std::string all = AnsiUpperCase(Words().text), wanted = AnsiUpperCase(text);
    const int behind = std::max(editor_.GetCursorOffset(), editor_.GetSelStart() + editor_.GetSelLength());
    size_t found = all.find(wanted, Words().OffsetOf(behind));
    if (found == all.npos) found = all.find(wanted);
    if (found != all.npos) Select(static_cast<int>(found), static_cast<int>(found + wanted.size()));
    return found != all.npos;
  }

  void Print(const std::string&) override { editor_.Commands.PrintDialog(); }

  std::unique_ptr<spelling::TControlParser> MakeParser() override {
    return std::make_unique<DocumentParser>(editor_, [this]() -> const PlacedText& { return Words(); });
  }

 private:
  void Forget() {
    words_.reset();
    marks_.reset();
  }
  const PlacedText& Words() {
    if (!words_) words_ = WordsOf(editor_.Document());
    return *words_;
  }
  void Select(int start, int end) {
    SelectWords(editor_, Words(), start, end);
    editor_.KeepCursorVisible();
  }
  TColor ColorAt(TextPos place) {
    if (!marks_) marks_ = marker_.Find(Words().text);
    const WordMarks::Mark* mark = WordMarks::At(*marks_, Words().OffsetOf(place.Absolute()));
    return mark ? mark->color : clNone;
  }

  TColumn& panel_;
  TWPToolBar& tool_bar_;
  TWPRichText& editor_;
  WordMarks marker_;
  std::optional<PlacedText> words_;
  std::optional<WordMarks::Marks> marks_;
  bool whole_ = false;
};

}  // namespace

std::unique_ptr<CaseView> MakeFormattedView(TWinControl* parent, study::Study& study, TNotifyEvent changed) {
  return std::make_unique<FormattedView>(parent, study, changed);
}

}  // namespace quillbox
