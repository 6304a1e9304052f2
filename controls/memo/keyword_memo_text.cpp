// The memo's text: loading and saving it, selecting in it, and the frame around every edit.

#include <algorithm>
#include <cstring>

#include "controls/memo/editing/text_walks.h"
#include "controls/memo/keyword_memo.h"
#include "platform/base/ansi.h"
#include "platform/base/ansi_losses.h"
#include "platform/base/unicode.h"
#include "platform/ui/clipboard.h"

namespace quillbox::memo {
namespace {

const std::string kBlockFormat = "Quillbox column block";
const std::string kUtf8Format = "UTF-8 Text";

}  // namespace

void TKeywordMemo::EndUpdate() {
  if (update_count_ == 0 || --update_count_ > 0) return;
  if (!std::exchange(change_untold_, false)) return view_.Refresh();
  EditsEnd();
  ScrollInView();
  Change();
}

void TKeywordMemo::InOneUpdate(const std::function<void()>& work) {
  const auto life = Life();
  const auto end = [&] {
    if (!life.expired()) EndUpdate();
  };
  BeginUpdate();
  try {
    work();
  } catch (...) {
    end();
    throw;
  }
  end();
}

void TKeywordMemo::Change() {
  Notify({MemoNotice::Kind::TextChanged});
  Fire(OnChange);
}

// ---- Reading ----

std::string TKeywordMemo::GetLineText(int line) {
  layout_.ThroughLine(line);
  return line >= 0 && line < LineCount() ? text_.Range(text_.LineStart(line), text_.LineEnd(line)) : std::string();
}

int TKeywordMemo::GetTextBuf(char* buffer, int size) const {
  if (size <= 0) return 0;
  const std::string text = text_.Range(0, size - 1);
  std::memcpy(buffer, text.c_str(), text.size() + 1);
  return static_cast<int>(text.size());
}

void TKeywordMemo::CheckConsistency() {
  const auto require = [](bool sound, const char* error) {
    if (!sound) throw Exception(error + Version());
  };
  int lines = 0, offset = 0;
  for (int i = 0; i < text_.ParagraphCount(); ++i) {
    const ParagraphRecord& paragraph = text_.Paragraph(i);
    require(text_.FirstLine(i) == lines, "Error 1");
    require(text_.ParagraphStart(i) == offset, "Error 2 in ");
    int column = 0;
    for (const DisplayLineRecord& line : paragraph.lines)
      require(line.start == std::exchange(column, line.end), "Error 3 in ");
    require(column == paragraph.Length(), "Error 4 in ");
    lines += paragraph.LineCount();
    offset += paragraph.Length() + kBreakLength;
  }
  require(TextLength() + kBreakLength == offset, "Error 5 in ");
  require(LineCount() == lines, "Error 6 in ");
}

// ---- Loading and saving ----

TextRules TKeywordMemo::Rules() const {
  return {LineBreak, NullReplacement, editor_.Has(pmoDiscardTrailingSpaces)};
}

void TKeywordMemo::Load(const std::function<std::vector<ParagraphRecord>()>& read) {
  InOneUpdate([&] {
    Modified = change_untold_ = true;
    view_.ScrollTo(0, 0);
    text_.Assign({});
    editor_.TextLoaded();  // nothing of the old text is left while the new one is read
    text_.Assign(read());
    editor_.TextLoaded();
    TextLoaded();
    if (OnParse) OnParse(this, 0, TextLength());
  });
}

void TKeywordMemo::SetTextBuf(std::string_view text) {
  if (text.empty() && TextLength() == 0) return;
  TMemoryStream stream(text);
  LoadFromStream(stream);
}

void TKeywordMemo::LoadFromStream(TStream& stream) {
  Load([&] {
    LoadedText loaded = ReadText(stream, Rules(), [this](int percent) { ReportProgress(percent); });
    if (loaded.last_break && editor_.Has(pmoAutoLineBreak)) LineBreak = *loaded.last_break;
    ReportProgress(100);
    return std::move(loaded.paragraphs);
  });
}

void TKeywordMemo::SaveToStream(TStream& stream) {
  WriteText(stream, text_, Rules(), [this](int percent) { ReportProgress(percent); });
  ReportProgress(100);
}

void TKeywordMemo::LoadLayoutFromStream(TStream& stream, bool relayout) {
  Load([&] {
    std::vector<ParagraphRecord> paragraphs = ReadState(stream);
    for (ParagraphRecord& paragraph : paragraphs) paragraph.marked = paragraph.laid_out = !relayout;
    return paragraphs;
  });
}

void TKeywordMemo::SaveLayoutToStream(TStream& stream) {
  layout_.All();
  WriteState(stream, text_, layout_.LongestLine());
}

void TKeywordMemo::AssignMarkedText(TKeywordMemo& other, bool plain) {
  other.layout_.All();
  std::vector<ParagraphRecord> paragraphs;
  for (int i = 0; i < other.GetParagraphCount(); ++i) {
    const ParagraphRecord& source = other.text_.Paragraph(i);
    ParagraphRecord& copy = paragraphs.emplace_back();
    copy.text = source.text;
    copy.text_color = source.text_color;
    copy.background = source.background;
    copy.marked = true;
    if (plain) continue;
    copy.start_state = source.start_state;
    copy.entries = source.entries;
  }
  Load([&] { return std::move(paragraphs); });
}

void TKeywordMemo::Reload() {
  if (TextLength() == 0) return view_.Refresh();
  TMemoryStream stream;
  SaveToStream(stream);
  stream.SetPosition(0);
  LoadFromStream(stream);
}

void TKeywordMemo::SetStaticFormat(bool on) {
  if (std::exchange(text_.StaticFormat, on) != on) Reload();
}

void TKeywordMemo::SetOptions(TKeywordMemoOptions options) {
  const bool starts_discarding = (options & ~editor_.Options & pmoDiscardTrailingSpaces) != 0;
  Set(editor_.Options, options);
  if (!starts_discarding) return;
  const bool was_modified = Modified;
  Reload();
  Modified = was_modified;
}

// ---- The selection ----

void TKeywordMemo::Select(int anchor, int caret) {
  editor_.Select(anchor, caret);
  view_.Refresh();
}

void TKeywordMemo::SetSelStart(int offset) { Select(offset, offset); }

void TKeywordMemo::SetSelLength(int length) {
  if (length == GetSelLength() && !editor_.Block) return;
  Select(GetSelStart() + std::min(length, TextLength() - GetSelStart()), GetSelStart());
}

void TKeywordMemo::SelectAll() { Select(0, TextLength()); }

int TKeywordMemo::CaretLine() {
  layout_.ThroughOffset(editor_.Caret());
  return text_.LineOf(editor_.Caret());
}

int TKeywordMemo::CaretColumn() { return editor_.Caret() - text_.LineStart(CaretLine()) + editor_.VirtualSpace; }

void TKeywordMemo::SetCaretColumn(int column) {
  const int start = text_.LineStart(CaretLine());
  const int caret = start + std::clamp(column, 0, text_.LineEnd(CaretLine()) - start);
  Select(caret + GetSelLength(), caret);
}

void TKeywordMemo::MoveToParagraph(int index) {
  SetSelStart(ParagraphStart(std::clamp(index, 0, GetParagraphCount() - 1)));
}

void TKeywordMemo::MoveToLine(int line) {
  layout_.ThroughLine(line);
  SetSelStart(text_.LineStart(line));
}

unsigned TKeywordMemo::StyleAtCaret() const {
  const TextPlace place = text_.PlaceOf(editor_.Caret());
  const ParagraphRecord& paragraph = text_.Paragraph(place.paragraph);
  return paragraph.EntryAt(place.column).ShownStyle(text_.StaticStyleAt(place), Font().GetStyle());
}

bool TKeywordMemo::FindText(std::string_view text, bool forward, bool match_case, bool whole_word,
                            bool from_start) {
  const int start = !from_start ? editor_.Caret() : forward ? 0 : TextLength();
  const std::optional<int> hit =
      FindInText(text_, start, {text, forward, match_case, whole_word, GetUpperCaseType()}, marker_.Separators);
  if (!hit) return false;
  const int end = *hit + static_cast<int>(text.size());
  forward ? Select(*hit, end) : Select(end, *hit);
  return true;
}

// ---- Editing ----

void TKeywordMemo::Edit(const std::function<void()>& change) {
  if (BeginEdit()) InOneUpdate(change);
}

void TKeywordMemo::Edited(int start, int stop) {
  Modified = change_untold_ = true;
  if (OnParse) OnParse(this, start, stop);
}

// What will be written, as the owner wants it.
std::string TKeywordMemo::BeforeChange(std::string text) {
  if (OnBeforeChange) OnBeforeChange(this, text);
  return text;
}

void TKeywordMemo::ReplaceSelection(std::string_view text) {
  const std::string new_text = BeforeChange(std::string(text));
  if (editor_.HasSelection() || !new_text.empty()) Edit([&] { editor_.Replace(new_text); });
}

void TKeywordMemo::SetSelTextBuf(std::string_view text) {
  const bool fills_gap = editor_.Has(pmoPutExtraSpaces) && !editor_.Block && !text.empty();
  ReplaceSelection(std::string(fills_gap ? editor_.VirtualSpace : 0, ' ').append(text));
}

void TKeywordMemo::SetParagraph(int index, std::string_view text) {
  if (index < 0) RaiseIndexError();
  Edit([&] {
    const int caret = GetSelStart(), length = GetSelLength(), caret_paragraph = CaretParagraph();
    const int length_before = TextLength();
    editor_.MoveTo(TextLength());
    while (index >= GetParagraphCount()) editor_.Replace(kBreak);
    if (!GetParagraph(index).empty() || editor_.Caret() != ParagraphStart(index))
      editor_.Select(text_.ParagraphEnd(index), ParagraphStart(index));
    ReplaceSelection(text);
    if (caret_paragraph == index) return editor_.MoveTo(ParagraphStart(index));
    const int moved = caret + (caret_paragraph > index ? TextLength() - length_before : 0);
    editor_.Select(moved + length, moved);
  });
}

void TKeywordMemo::ToggleStyle(char code) {
  if (!text_.StaticFormat || editor_.Block) return;
  const std::string styled = code + editor_.SelectedText() + code, wanted = BeforeChange(styled);
  Edit([&] { wanted == styled ? editor_.ToggleStyle(code) : editor_.Replace(wanted); });
}

void TKeywordMemo::DropSelection(int offset, bool copy) {
  const std::string dragged = editor_.SelectedText(), wanted = BeforeChange(dragged);
  Edit([&] { editor_.DropSelection(offset, copy, wanted == dragged ? std::nullopt : std::optional(wanted)); });
}

// What was there comes back as it was, whatever the owner would make of it.
void TKeywordMemo::Undo() {
  if (!CanUndo()) return;
  BeforeChange(editor_.UndoRecords.Last().removed);
  Edit([this] { editor_.Undo(); });
}

void TKeywordMemo::Redo() {
  if (!CanRedo()) return;
  BeforeChange(editor_.UndoRecords.Next().removed);
  Edit([this] { editor_.Redo(); });
}

std::string TKeywordMemo::SelectionInUtf8() { return AnsiToUtf8(GetSelText()); }

void TKeywordMemo::CopyToClipboard() {
  if (!editor_.HasSelection()) return;
  TClipboard::Content content;
  content.text = GetSelText();
  if (editor_.Block)
    content.formats[kBlockFormat] = content.text + '\0';
  else if (editor_.Has(pmoPlainClipboard))
    std::erase_if(content.text, IsStaticCode);
  else
    content.formats[kUtf8Format] = SelectionInUtf8();
  Clipboard().Set(content);
  SelectionCopied();
}

void TKeywordMemo::CutToClipboard() {
  CopyToClipboard();
  SetSelTextBuf({});
}

void TKeywordMemo::PasteFromClipboard() {
  if (!Clipboard().HasText()) return;
  std::string text = AdjustLineBreaks(Clipboard().GetText());
  const std::vector<TextPiece> pieces = PiecesOfPasted(text);
  if (pieces.empty()) RefuseLossOfPasted(Utf8ToUtf16(Clipboard().GetFormat(kUtf8Format)));
  editor_.EndTyping();
  if (editor_.Has(pmoBlockSelection) && Clipboard().HasFormat(kBlockFormat))
    Edit([&, wanted = BeforeChange(text)] { editor_.PasteBlock(wanted); });
  else
    editor_.WithPieces(pieces, [&] { SetSelTextBuf(text); });
  editor_.EndTyping();
}

}  // namespace quillbox::memo
