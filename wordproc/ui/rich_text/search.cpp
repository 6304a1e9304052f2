#include "wordproc/ui/rich_text/search.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/counted.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/find_dialogs.h"
#include "platform/ui/forms.h"
#include "wordproc/document/defs/messages.h"
#include "wordproc/ui/base/context.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

constexpr char16_t kWildcard = u'*';

// The words stay from text to text, so what they are to match stays too.
void ExecuteWithItsTicks(TFindDialog& dialog) {
  dialog.Options = frDown | (dialog.Options & (frWholeWord | frMatchCase));
  dialog.Execute();
}

template <class Dialog>
Dialog& Shared(TRef<Dialog>& dialog) {
  if (dialog) return *dialog;
  dialog = new Dialog(&Application());
  dialog->OnFind = [made = dialog.Get()](TObject*) {
    if (TWPCustomRichText* editor = GetActiveRichText()) editor->Search.Find(*made);
  };
  dialog->OnClose = [](TObject*) {
    if (TWPCustomRichText* editor = GetActiveRichText()) editor->Mouse.EndTracking();
  };
  return *dialog;
}

// The window that asks must not hide what it has found before the cursor.
void Uncover(TForm* asking, const TRect& cursor) {
  constexpr int kTitleBar = 32, kWord = 150;
  if (!asking || !asking->GetVisible()) return;
  const int top = asking->GetTop(), left = asking->GetLeft(), height = asking->GetHeight();
  const bool covers = cursor.bottom > top - kTitleBar && cursor.top < top + height && cursor.right > left &&
                      cursor.left - kWord < left + asking->GetWidth();
  if (!covers) return;
  const TRect room = Screen().WorkArea();
  const int below = cursor.bottom + kTitleBar, above = cursor.top - height - kTitleBar / 2;
  asking->SetTop(below + height <= room.bottom ? below : std::max(above, room.top + kTitleBar));
}

}  // namespace

EditorSearch::EditorSearch(TWPCustomRichText& editor) : PartOf(editor) {
  dialog_finder_.Text = word_finder_.Text = &engine_;
}

// ---- The dialogs ----

void EditorSearch::FindDialog() {
  editor_.Tools.ConnectTools();
  if (WPContext().ReplaceDialog) WPContext().ReplaceDialog->CloseDialog();
  TFindDialog& dialog = Shared(WPContext().FindDialog);
  ExecuteWithItsTicks(dialog);
}

void EditorSearch::ReplaceDialog() {
  editor_.Tools.ConnectTools();
  if (WPContext().FindDialog) WPContext().FindDialog->CloseDialog();
  TReplaceDialog& dialog = Shared(WPContext().ReplaceDialog);
  dialog.OnReplace = [&dialog](TObject*) {
    if (TWPCustomRichText* editor = GetActiveRichText()) editor->Search.Replace(dialog);
  };
  ExecuteWithItsTicks(dialog);
}

TWPTextFinder& EditorSearch::TextFinder() {
  dialog_finder_.KeepPosition = false;
  return dialog_finder_;
}

void EditorSearch::Prepare(const TFindDialog& dialog, int position) {
  TWPTextFinder& finder = TextFinder();
  finder.Wildcard = DialogWildcard;
  finder.SkipMarks = true;
  finder.AttrFilter = {};
  finder.WholeWord = (dialog.Options & frWholeWord) != 0;
  finder.CaseSensitive = (dialog.Options & frMatchCase) != 0;
  finder.Search(position);
}

bool EditorSearch::FoundIsSelected() const {
  return editor_.HasSelection() && dialog_finder_.GetFoundPosition() == editor_.GetSelStart() &&
         dialog_finder_.GetFoundLength() == editor_.GetSelLength();
}

// What is selected is searched too, but for a hit that is shown already.
bool EditorSearch::Find(const TFindDialog& dialog) {
  const bool down = (dialog.Options & frDown) != 0;
  const TextRange selection = text_.Selection();
  Prepare(dialog, (down ? selection.start : selection.end).Absolute());
  const std::u16string pattern = AnsiToUtf16(dialog.FindText);
  const auto find = [&] { return down ? dialog_finder_.FindNext(pattern) : dialog_finder_.FindPrevious(pattern); };
  if (!find() || (FoundIsSelected() && !find())) {
    ShowMessage(WPLoadMessage(meTextNotFound));
    return false;
  }
  editor_.SetSelection(dialog_finder_.GetFoundPosition(), dialog_finder_.GetFoundLength());
  editor_.SetCursorPosition(dialog_finder_.GetFoundPosition() + (down ? dialog_finder_.GetFoundLength() : 0));
  const TRect cursor = engine_.View.CaretRect();
  const TPoint at = editor_.ClientToScreen(cursor.TopLeft());
  Uncover(dialog.Window(), TRect::Sized(at.x, at.y, cursor.Width(), cursor.Height()));
  return true;
}

bool EditorSearch::SelectionIsHit(const TFindDialog& dialog) {
  if (!editor_.HasSelection()) return false;
  Prepare(dialog, editor_.GetSelStart());
  return dialog_finder_.FindNext(AnsiToUtf16(dialog.FindText)) && FoundIsSelected();
}

// All are those from the cursor on, and a text often opens at a word far down.
bool EditorSearch::WantsEarlierHits(const TFindDialog& dialog) {
  const int from = text_.Selection().start.Absolute();
  Prepare(dialog, 0);
  return dialog_finder_.FindNext(AnsiToUtf16(dialog.FindText)) && dialog_finder_.GetFoundPosition() < from &&
         ConfirmYesNo("\"" + dialog.FindText + "\" also stands before the cursor. Replace it there too?");
}

void EditorSearch::Replace(const TReplaceDialog& dialog) {
  if ((dialog.Options & frReplaceAll) && WantsEarlierHits(dialog)) {
    editor_.HideSelection();
    editor_.SetCursorPosition(0);
  }
  const bool stands_on_hit = SelectionIsHit(dialog);
  if (!stands_on_hit && !Find(dialog)) return;
  if (dialog.Options & frReplaceAll) return ReplaceAll(dialog);
  if (!stands_on_hit) return;  // she sees it first
  editor_.ApplyEdit([&] {
    editor_.HideSelection();
    if (dialog_finder_.ReplaceFound(AnsiToUtf16(dialog.ReplaceText)))  // it knows the marks inside
      editor_.SetCursorPosition(dialog_finder_.FoundPos + dialog_finder_.FoundLen);
  });
  Find(dialog);
}

// From the selected hit on.
void EditorSearch::ReplaceAll(const TReplaceDialog& dialog) {
  int count = 0;
  editor_.ApplyEdit([&] {
    const WaitCursor waiting;
    Prepare(dialog, editor_.GetSelStart());
    editor_.HideSelection();
    count = dialog_finder_.ReplaceAll(AnsiToUtf16(dialog.FindText), AnsiToUtf16(dialog.ReplaceText));
    if (count > 0) editor_.SetCursorPosition(dialog_finder_.FoundPos + dialog_finder_.FoundLen);
  });
  ShowMessage(Counted(count, "occurrence") + " replaced");
}

// ---- Word by word ----

TWPTextFinder& EditorSearch::SearchStart() {
  word_finder_.Reset();
  out_of_step_ = false;
  return word_finder_;
}

std::u16string EditorSearch::SearchNext() {
  word_finder_.Wildcard = kWildcard;
  word_finder_.StopChar = u' ';
  word_finder_.WordMode = word_finder_.HiddenEndsWord = true;
  if (std::exchange(out_of_step_, false)) word_finder_.Search(editor_.GetCursorOffset());
  while (word_finder_.FindNext(std::u16string(1, kWildcard)))
    if (std::u16string word = word_finder_.GetFoundText(); !word.empty()) return word;
  return {};
}

void EditorSearch::SearchSelect() {
  const int start = word_finder_.GetFoundPosition();
  const int length = word_finder_.GetFoundLength();
  if (length == 0) return;
  editor_.SetSelection(start, length);
  editor_.SetCursorPosition(start);
  editor_.SetCursorPosition(start + length);
  out_of_step_ = true;
}

TPoint EditorSearch::BelowLineOf(TextPos place) const {
  const TextLine line = engine_.Positions.LineOf(place);
  return editor_.ClientToScreen(engine_.View.ToWindow(TPoint{engine_.Positions.GetCharX(place), line->Bottom()}));
}

TPoint EditorSearch::SearchSelectAndLocate() {
  SearchSelect();
  return BelowLineOf(text_.Selection().start);
}

int EditorSearch::SearchCursorY() const { return BelowLineOf(text_.Selection().end).y; }

void EditorSearch::SearchReplace(std::u16string_view text) {
  // A word that was only shown is still the finder's.
  const bool is_shown = editor_.HasSelection() && editor_.GetSelStart() == word_finder_.GetFoundPosition() &&
                        editor_.GetSelTextW() == word_finder_.GetFoundText();
  if (out_of_step_ && !is_shown) return;
  editor_.ApplyEdit([&] {
    const ScopedValue unprotected(text_.Switches.IgnoreProtection, true);
    if (is_shown) editor_.HideSelection();
    if (word_finder_.ReplaceFound(text)) out_of_step_ = false;
  });
}

}  // namespace quillbox::wp
