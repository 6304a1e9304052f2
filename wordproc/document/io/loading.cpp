#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "wordproc/document/document.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/protection.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/document/io/copying.h"
#include "wordproc/document/io/format_choice.h"
#include "wordproc/document/objects/entries.h"

// The half of TWPRTFTextIo that reads.
namespace quillbox::wp {
namespace {

constexpr int kLoadSteps = 100;

// The format that paragraphs begin with when they are read in at `par`.
ParProperties PrototypeAt(const TWPParRecord& par) {
  ParProperties prototype = par.Properties();
  prototype.ParFlags -= kCellFlags | ParFlagSet{parNewPage,    parKeepWithNext, parCellSelected,
                                                parHasDeleted, parMergeStart,   parMergeEnd};
  prototype.NumberStart = 0;
  if (par.IsCell()) prototype.Borders() = {};
  return prototype;
}

IoResult RunReader(TWPCustomTextReader& reader, TStream& stream, ParChain& chain) {
  const ScopedValue loading(reader.Text->Switches.Loading, true);
  chain.First()->Properties() = reader.Prototype;
  chain.First()->Attr = reader.CurrentAttr;
  chain.First()->MarkChanged();
  reader.Init(stream);
  const IoResult result = reader.Read(stream, chain);
  if (!reader.Header->KeepAttributes) reader.Text->MakeUniform(chain);
  return result != IoResult::Ok ? result : reader.Error;
}

bool IsWanted(TWPRTFText& text, ParChain& read) {
  bool do_it = true;
  if (text.Events.OnBeforePaste) text.Events.OnBeforePaste(text.Sender(), do_it, read);
  return do_it;
}

void AdaptToPlace(const TWPRTFTextIo& io, const ParProperties& place, ParChain& read) {
  for (TWPParRecord& par : read) {
    if (io.PasteKeepBorders && !par.IsCell()) par.Borders() = place.Borders();
    if (io.PasteKeepShading) {
      par.Color = place.Color;
      par.Shading = place.Shading;
    }
    if (io.PasteKeepIndents) {
      par.IndentFirst = place.IndentFirst;
      par.IndentLeft = place.IndentLeft;
      par.IndentRight = place.IndentRight;
    }
  }
}

}  // namespace

void TWPRTFTextIo::PrepareReader(TWPCustomTextReader& reader) const {
  reader.Text = &text_;
  reader.Header = &text_.Header;
  reader.CurrentAttr = WithoutReference(text_.CurrentAttr);
  reader.DefaultFont = text_.CurrentAttr.Font;
  reader.DefaultSize = text_.CurrentAttr.Size;
  reader.HTMLFilePath = HTMLFilePath;
  reader.HTMLStoreComment = HTMLStoreComment;
  reader.DragDropMode = DragDropMode;
  reader.IgnoreBorders = PasteKeepBorders;
}

IoResult TWPRTFTextIo::ReadReplacing(TStream& stream, TWPCustomTextReader& reader) {
  const ProgramChange change(text_);
  text_.History.SaveUndo(text_.FirstPar(), SnapshotKind::WholeText);
  ParChain& chain = text_.Edited();
  text_.ClearSelection();
  chain.First()->SetCell(nullptr);
  const bool is_whole_document = !text_.EditedItem();
  if (is_whole_document && !KeepColorUsage)
    for (int i = 1; i < kFixedColors; ++i) text_.Header.Colors[i].Used = false;
  if (is_whole_document && !text_.HeaderFooters.HasHeaderFooter()) text_.Footnotes.ClearItems();
  reader.Prototype = PrototypeAt(*chain.First());
  reader.Inserting = !is_whole_document;

  const auto discard = [&] { is_whole_document ? text_.Clear() : chain.Clear(); };
  IoResult result = IoResult::Incomplete;
  try {
    result = RunReader(reader, stream, chain);
  } catch (...) {
    discard();
    throw;
  }
  if (!IsWanted(text_, chain)) {
    discard();
    result = IoResult::Refused;
  }
  text_.Header.UpdateDeviceValues();
  if (text_.Events.SaveForUNDO) text_.Events.SaveForUNDO(text_.Sender());
  text_.Cursor = std::exchange(KeepCursorOnce, false) ? TextPos{chain.First(), 0} : EndOf(*chain.Last());
  text_.Header.SignalChange();
  return result;
}

IoResult TWPRTFTextIo::ReadInserting(TStream& stream, TWPCustomTextReader& reader) {
  const ProgramChange change(text_, InsertUndoKind != UndoAction::None);
  const UndoGroup group(text_, InsertUndoKind != UndoAction::None ? InsertUndoKind : UndoAction::Any);
  TWPParRecord* const cell = FirstSelectedCell(text_);
  text_.Host().DeleteSelection(false);
  if (cell) text_.Cursor = {cell, 0};  // selected cells are emptied, and filled from the first
  reader.Prototype = PrototypeAt(*text_.Cursor.par);
  reader.Inserting = true;

  ParChain read;
  const IoResult result = RunReader(reader, stream, read);
  if (result != IoResult::Ok || read.IsEmpty()) return result;
  if (IsProtectedPos(text_, text_.Cursor) || !IsWanted(text_, read)) return IoResult::Refused;
  AdaptToPlace(*this, reader.Prototype, read);
  InsertParChain(text_, text_.Cursor, read);
  return result;
}

IoResult TWPRTFTextIo::ReadFromStream(TStream& stream, TWPCustomTextReader& reader) {
  LastIOResult = IoResult::Incomplete;
  PrepareReader(reader);
  text_.Progress.ClearProgress();
  const ProgressScope progress(text_.Progress, kLoadSteps);
  const TWPCharAttrRecord writing_attr = text_.CurrentAttr;
  const bool replaces = text_.IsEmpty() && InsertUndoKind == UndoAction::None;
  const IoResult result = replaces ? ReadReplacing(stream, reader) : ReadInserting(stream, reader);

  text_.CurrentAttr = writing_attr;
  progress.Step(kLoadSteps / 2);
  InitializeObjects(text_);
  UpdateNumbering(text_);
  text_.Host().FormatAndShow(true);
  LastIOResult = result;
  text_.Host().TextRead();
  return result;
}

IoResult TWPRTFTextIo::ReadIntoChain(TStream& stream, ParChain& chain, TWPCustomTextReader* reader) {
  const auto own_reader = reader ? nullptr : CreateReader(WPDefaultReaderWriter().RTFReader);
  if (!reader) reader = own_reader.get();
  PrepareReader(*reader);
  reader->Inserting = true;
  chain.Clear();
  const IoResult result = RunReader(*reader, stream, chain);
  InitializeObjects(text_);
  return result;
}

IoResult TWPRTFTextIo::LoadFromStream(TStream& stream) {
  const UpdateScope update(text_);
  LastIOResult = IoResult::Failed;
  LastErrorMessage.clear();
  const auto reader = CreateReader(ChooseReader(TextLoadFormat, LastFileExt, stream));
  try {
    return ReadFromStream(stream, *reader);
  } catch (const EAbort&) {
    return LastIOResult = IoResult::Cancelled;
  } catch (const std::exception& error) {
    LastErrorMessage = error.what();
    return LastIOResult = IoResult::Failed;
  }
}

IoResult TWPRTFTextIo::LoadFromFile(const std::string& name) {
  LastIOResult = IoResult::Failed;
  TFileStream stream(name, FileMode::Read);
  return LoadFromFileStream(stream, name);
}

IoResult TWPRTFTextIo::LoadFromFileStream(TStream& stream, const std::string& name) {
  const ScopeExit tell([this] {
    if (text_.Events.OnAfterLoad) IgnoringErrors([this] { text_.Events.OnAfterLoad(text_.Sender()); });
  });
  const std::string folder = ExtractFilePath(ExpandFileName(name));
  const ScopedValue pictures(HTMLFilePath, HTMLFilePath.empty() ? folder : HTMLFilePath);
  const ScopedValue extension(LastFileExt, UpperCase(ExtractFileExt(name)));
  LastLoadPath = text_.Header.DocumentFolder = folder;
  if (LoadFromStream(stream) == IoResult::Ok) LastFileName = name;
  return LastIOResult;
}

IoResult TWPRTFTextIo::LoadHeaderFooterFromStream(TWPPagePropertyRange range, TWPPagePropertyKind kind,
                                                  TStream& stream) {
  TWPRTFText scratch(text_.GetMemoryFormat());
  scratch.Io.TextLoadFormat = TextLoadFormat;
  scratch.Io.HTMLFilePath = HTMLFilePath;
  LastIOResult = scratch.Io.LoadFromStream(stream);
  if (LastIOResult == IoResult::Ok) SetHeaderFooterFromText(text_, range, kind, &scratch);
  return LastIOResult;
}

void TWPRTFTextIo::ReadData(TStream& stream) {
  const UpdateScope update(text_);
  text_.Clear();
  ReadFromStream(stream, *CreateReader(WPDefaultReaderWriter().RTFReader));
}

}  // namespace quillbox::wp
