// The half of EditorTransfer that serves the clipboard, and reads what comes in.
#include "platform/ui/clipboard.h"

#include <charconv>
#include <cmath>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"
#include "wordproc/document/defs/defaults.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/document/io/format_choice.h"
#include "wordproc/document/objects/registry.h"
#include "wordproc/formats/text/encodings.h"
#include "wordproc/formats/text/text_writer.h"
#include "wordproc/ui/editor/rtf_edit.h"
#include "wordproc/ui/editor/words.h"

namespace quillbox::wp {
namespace {

const std::string kRtfFormat = "Rich Text Format";
const std::string kHtmlFormat = "HTML Format";
const std::string kTextFormat = "UTF-8 Text";
const std::string kWordsFormat = "Quillbox whole words";  // with what was copied here, unless it is a part of one

bool PartsWords(char16_t c) {
  return c == kTab || c == kLineBreak || c == kParagraphEnd || c == u' ' || c == kHardBlank;
}

// Marks of bookmarks part no words.
bool GoesOnWithWord(TextPos place) {
  while (IsRangeMark(place.par->CharAt(place.offset))) ++place.offset;
  const char16_t c = place.par->CharAt(place.offset);
  return !EndsWord(c) && c != u']';
}
bool IsInsideWord(TextPos place) {
  const bool goes_on = GoesOnWithWord(place);
  while (IsRangeMark(place.par->CharAt(place.offset - 1))) --place.offset;
  return goes_on && !EndsWord(place.par->CharAt(place.offset - 1));
}

int TextBehind(TextPos place) {
  while (IsRangeMark(place.par->CharAt(place.offset))) ++place.offset;
  return place.par->Length() - place.offset;
}

// The number behind `name` in the lines that describe a page; npos without one.
size_t OffsetIn(std::string_view head, std::string_view name) {
  const size_t at = head.find(name);
  size_t offset = std::string_view::npos;
  if (at != std::string_view::npos)
    std::from_chars(head.data() + at + name.size(), head.data() + head.size(), offset);
  return offset;
}

}  // namespace

std::string HtmlOfClipboardData(std::string_view data) {
  if (data.starts_with("Version:")) {
    const std::string_view head = data.substr(0, data.find('<'));
    const size_t start = OffsetIn(head, "StartHTML:");
    const size_t end = OffsetIn(head, "EndHTML:");
    data = start < end && end <= data.size() ? data.substr(start, end - start) : data.substr(head.size());
  }
  const std::string page = PrepareForeignHtml(data);
  const std::string lower = LowerCase(page);
  constexpr std::string_view kEndTag = "</html>";
  const size_t start = lower.find("<html");
  if (start == std::string::npos) return page;
  const size_t end = lower.find(kEndTag, start);
  return std::string(kUtf8ByteOrderMark) +
         page.substr(start, end == std::string::npos ? end : end + kEndTag.size() - start);
}

void EditorTransfer::ReportEditState() {
  if (editor_.BeingDestroyed() || !editor_.GetParent()) return;
  const TClipboard& clipboard = Clipboard();
  editor_.DoEditState(editor_.HasSelection() || text_.CellSelCount > 0 || editor_.ObjectEnv.FramedEntry(),
                      clipboard.HasText() || clipboard.HasFormat(kRtfFormat) || clipboard.HasPicture() ||
                          clipboard.HasFormat(kObjectClipboardFormat));
}

// ---- Copying ----

bool EditorTransfer::Permits(const TEvent<bool&>& question) const {
  bool do_it = true;
  Fire(question, do_it);
  return do_it;
}

bool EditorTransfer::CopyTextToClipboard(bool whole_text) { return Permits(OnBeforeCopyEvent) && Copy(whole_text); }

bool EditorTransfer::Copy(bool whole_text) {
  bool copied = false;
  if (TWPObject* object = editor_.ObjectEnv.GetFramedObject(); object && !whole_text) {
    copied = object->CopyToClipboard();
  } else if (whole_text || editor_.HasSelection() || text_.CellSelCount > 0) {
    TClipboard::Content content;
    const auto add = [&](const std::string& format, const std::string& writer) {
      if (std::string bytes = Written(writer, whole_text); !bytes.empty())
        content.formats[format] = std::move(bytes);
    };
    if (whole_text || !ClipboardOptions.Has(wpcoDontCopyRTF)) add(kRtfFormat, WPDefaultReaderWriter().RTFWriter);
    if (whole_text || !ClipboardOptions.Has(wpcoDontCopyANSI)) add(kTextFormat, WPDefaultReaderWriter().TextWriter);
    copied = !content.formats.empty();
    const TextRange range = text_.Selection();
    if (!editor_.HasSelection() || (!IsInsideWord(range.start) && !IsInsideWord(range.end)))
      content.formats[kWordsFormat] = "1";
    if (!NameOnClipboard.empty()) content.formats[NameOnClipboard] = "1";
    if (copied) Clipboard().Set(content);
  }
  ReportEditState();
  return copied;
}

// Empty when it failed.
std::string EditorTransfer::Written(const std::string& writer_class, bool whole_text) {
  const auto writer = CreateWriter(writer_class);
  if (auto* plain = dynamic_cast<TWPTextWriter*>(writer.get());
      plain && writer_class == WPDefaultReaderWriter().TextWriter)
    plain->WriteUtf8 = true;
  const TextRange range = text_.Selection();
  const bool in_one_cell =
      !whole_text && text_.CellSelCount == 0 && range.start.par == range.end.par && range.start.par->IsCell();
  const ScopedValue cell_text(text_.Io.WriteCellTextOnly, in_one_cell);
  const ScopedValue unprotected(text_.Io.NoWriteProtectedAttr,
                                text_.ProtectedProp.Has(ppDontCopyProtectedAttribute));
  const ScopedValue no_end_byte(text_.Header.StoreOptions, text_.Header.StoreOptions | TStoreOptions{soNoNULLChar});
  TMemoryStream stream;
  const IoResult result =
      whole_text ? text_.Io.WriteWithWriter(stream, *writer) : text_.Io.WriteSelectionWithWriter(stream, *writer);
  return result == IoResult::Ok ? std::string(stream.Text()) : std::string();
}

void EditorTransfer::Cut() {
  const bool is_object = editor_.ObjectEnv.FramedEntry() != nullptr;
  if (!is_object && !editor_.HasSelection() && text_.CellSelCount == 0) return;
  if (!Permits(OnBeforeCutEvent ? OnBeforeCutEvent : OnBeforeCopyEvent) || !Copy(false)) return;
  if (!editor_.MayEditAtCursor()) return;
  editor_.ApplyEdit([&] {
    if (is_object) {
      editor_.ObjectEnv.DeleteFramedObject();
    } else {
      const TextRange range = text_.Selection();
      const bool joins = range.start.par != range.end.par && !range.start.par->IsCell() && !range.end.par->IsCell();
      const ParProperties layout = range.end.par->Properties();
      engine_.Deleting.DeleteSelection(true);
      joined_ = joins ? JoinedHalf{text_.Cursor.par->Id(), TextBehind(text_.Cursor), layout} : JoinedHalf();
    }
    editor_.KeepCursorVisible();
  });
}

// ---- Pasting ----

EditorTransfer::Piece EditorTransfer::TextOnClipboard() const {
  const TClipboard& clipboard = Clipboard();
  const TDefaultReaderWriter& classes = WPDefaultReaderWriter();
  if (ClipboardOptions.Has(wpcoPasteHTMLWhenAvailable) && clipboard.HasFormat(kHtmlFormat))
    return {classes.HTMLReader, HtmlOfClipboardData(clipboard.GetFormat(kHtmlFormat))};
  if (!ClipboardOptions.Has(wpcoDontPasteRTF) && clipboard.HasFormat(kRtfFormat))
    return {classes.RTFReader, clipboard.GetFormat(kRtfFormat)};
  if (ClipboardOptions.Has(wpcoDontPasteANSI) || !clipboard.HasText()) return {};
  const std::string text = clipboard.GetFormat(kTextFormat);
  return {classes.TextReader, text.empty() ? text : PrepareForeignText(text)};
}

void EditorTransfer::Paste() {
  if (editor_.GetReadOnly() || !editor_.MayEditAtCursor()) return;
  const bool has_object = Clipboard().HasFormat(kObjectClipboardFormat);
  const Piece piece = has_object ? Piece{} : TextOnClipboard();
  const bool has_picture = !ClipboardOptions.Has(wpcoDontPasteGraphics) && Clipboard().HasPicture();
  if (piece.bytes.empty() && !has_object && !has_picture) return;
  const bool replaces_table = !piece.bytes.empty() && !FitsIntoTable(piece);
  if (replaces_table && !IsWholeTableSelected(text_))
    return ShowErrorBox(
        "The copied cells do not match those here: some would be lost, or old ones would stay beside them.\r\n\r\n"
        "Select the whole table to replace it, or add or delete rows and columns first.");
  // One that her keyboard lacks: it belongs to the next word.
  const bool is_letter = Clipboard().GetText().size() == 1 && !Clipboard().HasFormat(kWordsFormat);
  editor_.ApplyEdit([&] {
    if (!piece.bytes.empty()) Fire(text_.Events.SaveForUNDO);
    if (replaces_table && !IsWholeTableSelected(text_)) return;  // a handler has changed that
    const SeparateStep step(text_, UndoAction::Paste);
    const ScopedValue no_gauge(text_.Events.OnSetGaugeValue, nullptr);
    const ScopedValue borders(text_.Io.PasteKeepBorders, ClipboardOptions.Has(wpcoPreserveBorders));
    const ScopedValue shading(text_.Io.PasteKeepShading, ClipboardOptions.Has(wpcoPreserveShading));
    const ScopedValue indents(text_.Io.PasteKeepIndents, ClipboardOptions.Has(wpcoPreserveIndents));
    const bool is_text = !piece.bytes.empty() && Clipboard().HasText();  // a picture may come in formatted text
    is_text ? editor_.ObjectEnv.HideFrame() : editor_.ObjectEnv.DeleteFramedObject();
    if (replaces_table) text_.Cursor = {&RemoveSelectedTable(text_), 0};
    if (!piece.bytes.empty())
      Insert(piece, UndoAction::Paste, !is_letter && !replaces_table);
    else if (!InsertCopiedObject() && has_picture)
      IgnoringErrors([this] { InsertPicture(); });
    if (replaces_table) DropEmptyLinesBeforeCursor();
  });
  editor_.KeepCursorVisible();
}

// A table is copied with the start of the paragraph behind it.
void EditorTransfer::DropEmptyLinesBeforeCursor() {
  TWPParRecord* par = text_.Cursor.par;
  while (par->Empty() && !par->IsCell() && par->Prev() && par->Next()) {
    TWPParRecord* const before = par->Prev();
    DeleteParagraph(text_, *par);
    par = before;
  }
  text_.Cursor = EndOf(*par);
}

// Cells overwrite cells, of which a table has only so many.
bool EditorTransfer::FitsIntoTable(const Piece& piece) const {
  TWPParRecord* place = FirstSelectedCell(text_);
  if (!place) place = editor_.HasSelection() ? text_.Selection().start.par : text_.Cursor.par;
  if (!place->IsCell()) return true;
  TWPRTFText read(text_.GetMemoryFormat());
  TMemoryStream stream(piece.bytes);
  if (read.Io.ReadFromStream(stream, *CreateReader(piece.reader)) != IoResult::Ok) return true;
  const bool chosen = text_.CellSelCount > 0 && !IsWholeTableSelected(text_);
  return HasRoomFor(*place, read.Body()) && (chosen || !LeavesOldCells(*place, read.Body()));
}

// In place of the selection. With `part_words` a blank keeps it from running into the next word, but not inside
// one: a pasted letter mends it.
bool EditorTransfer::Insert(const Piece& piece, UndoAction action, bool part_words) {
  const auto reader = CreateReader(piece.reader);
  part_words &= !ClipboardOptions.Has(wpcoDontAutoAppendSpace) &&
                !IsInsideWord(editor_.HasSelection() ? text_.Selection().end : text_.Cursor);
  if (editor_.HasSelection() && text_.CellSelCount == 0 && !engine_.Deleting.DeleteSelection(part_words))
    return false;
  part_words &= GoesOnWithWord(text_.Cursor);

  const bool parts_joined =
      joined_.length > 0 && text_.Cursor.par->Id() == joined_.par && TextBehind(text_.Cursor) == joined_.length;
  const ScopedValue kind(text_.Io.InsertUndoKind, action);
  const ScopedValue question(text_.Events.OnBeforePaste, OnBeforePasteEvent);
  const int length = text_.Edited().Length();
  TMemoryStream stream(piece.bytes);
  if (text_.Io.ReadFromStream(stream, *reader) != IoResult::Ok) return false;

  if (TWPParRecord& par = *text_.Cursor.par; parts_joined && par.Id() != joined_.par) {
    text_.History.SaveUndo(&par, SnapshotKind::Properties);
    par.Properties() = joined_.layout;
    par.MarkChanged();
  }
  const char16_t last = text_.Cursor.par->CharAt(text_.Cursor.offset - 1);
  const bool ends_open = last != 0 && !PartsWords(last) && last != WPFieldStartChar && last != WPFieldEndChar;
  if (part_words && ends_open && text_.Edited().Length() > length) {
    const ScopedValue inserting(text_.Inserting, true);
    engine_.Typing.InputText(u" ", false);
  }
  editor_.UpdateWritingAttr();
  return true;
}

bool EditorTransfer::InsertCopiedObject() {
  TMemoryStream stream(Clipboard().GetFormat(kObjectClipboardFormat));
  const ObjectPtr object = WPCreateObjectFromStream(&text_, stream);
  if (!object) return false;
  object->ReadObjectStream(&stream);
  return editor_.ObjectEnv.InsertObject(object) != 0;
}

// Twips. What is larger than the text area keeps its proportions.
TSize EditorTransfer::FittedIntoPage(TSize size) const {
  const PageBlock& page = text_.Header.Page;
  if (size.cx <= 0 || size.cy <= 0) return size;
  const double scale = std::min({1.0, 1.0 * page.TextWidth() / size.cx, 1.0 * page.TextHeight() / size.cy});
  const auto scaled = [scale](int twips) { return std::max(static_cast<int>(std::lround(twips * scale)), 1); };
  return {scaled(size.cx), scaled(size.cy)};
}

void EditorTransfer::InsertPicture() {
  const std::unique_ptr<TGraphic> graphic = Clipboard().GetGraphic();
  if (!graphic || graphic->Empty()) return;
  const auto twips = [](int pixels) { return MulDiv(pixels, kTwipsPerInch, kScreenPixelsPerInch); };
  const TSize size = FittedIntoPage({twips(graphic->GetWidth()), twips(graphic->GetHeight())});
  editor_.ObjectEnv.InsertObjectEx(*graphic, {.name = {}, .stream_name = {}, .width = size.cx, .height = size.cy});
}

}  // namespace quillbox::wp
