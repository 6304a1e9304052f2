#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "wordproc/document/document.h"
#include "wordproc/document/edit/marks.h"
#include "wordproc/document/io/copying.h"
#include "wordproc/document/io/format_choice.h"

// The half of TWPRTFTextIo that writes.
namespace quillbox::wp {
namespace {

template <class Visit>
void ForEachParagraph(const TWPRTFText& text, Visit visit) {
  for (const TWPParRecord& par : text.Body()) visit(par);
  for (const auto& item : text.HeaderFooters)
    for (const TWPParRecord& par : item->Chain()) visit(par);
}

void SetMostFrequentAttributes(const TWPRTFText& text, TWPCustomTextWriter& writer) {
  using Counts = std::array<std::int64_t, 256>;
  Counts fonts{};
  Counts sizes{};
  Counts colors{};
  ForEachParagraph(text, [&](const TWPParRecord& par) {
    par.Content().ForEachRun(0, par.Length(), [&](int start, int end, const TWPCharAttrRecord& attr) {
      fonts[attr.Font] += end - start;
      sizes[attr.Size] += end - start;
      colors[attr.Color] += end - start;
    });
  });
  const auto most_frequent = [](const Counts& counts) {
    return static_cast<int>(std::max_element(counts.begin(), counts.end()) - counts.begin());
  };
  writer.DefaultFont = most_frequent(fonts);
  writer.DefaultSize = most_frequent(sizes);
  writer.DefaultColor = most_frequent(colors);
}

void MarkColorsInUse(TWPRTFText& text) {
  auto& colors = text.Header.Colors;
  for (ColorEntry& entry : colors) entry.Used = false;
  ForEachParagraph(text, [&](const TWPParRecord& par) {
    for (const AttrRun& run : par.Runs()) colors[run.attr.Color].Used = colors[run.attr.BGColor].Used = true;
    for (const int side : par.BrdColor) colors[side].Used = true;
    if (par.Shading > 0) colors[par.Color].Used = true;
  });
}

IoResult RunWriter(TWPCustomTextWriter& writer, TStream& stream) {
  IoResult result = writer.SetStream(stream);
  if (result == IoResult::Ok) result = writer.Write(stream);
  if (result == IoResult::Ok) result = writer.WriteEnd(stream);
  return result != IoResult::Ok ? result : writer.Error;
}

bool HasAnyText(const TWPRTFText& text) {
  const auto has_text = [](const auto& item) { return !item->IsEmpty(); };
  return !text.Body().IsEmpty() || std::any_of(text.HeaderFooters.begin(), text.HeaderFooters.end(), has_text);
}

TextFormat FormatForPart(const TWPRTFText& text) { return HasAnyText(text) ? TextFormat::Rtf : TextFormat::Plain; }

TextFormat FormatForWhole(const TWPRTFText& text) {
  const TStoreOptions options = text.Header.StoreOptions;
  const bool has_styles =
      options.Has(soAllStylesInCollection) && !options.Has(soNoStyleTable) && text.Host().StyleCollection();
  return has_styles ? TextFormat::Rtf : FormatForPart(text);
}

// Copies of the selected cells as a table of their own, packed to the left.
void CopySelectedCells(const ParChain& text, ParChain& table) {
  TWPParRecord* last = nullptr;
  bool row_is_open = false;
  int left = 0;
  for (const TWPParRecord& par : text) {
    if (!par.Has(parCellHasPrev)) row_is_open = false;
    if (!par.Has(parCellSelected)) continue;
    TWPParRecord& copy = table.InsertCopy(table.Last(), par);
    copy.ParFlags.Remove(parCellHasNext);
    copy.ParFlags.Set(parCellHasPrev, row_is_open);
    if (row_is_open)
      last->ParFlags.Add(parCellHasNext);
    else
      left = 0;
    TWPCell& cell = copy.GetParExtraData();
    cell.Left = static_cast<std::uint8_t>(std::min(left, kRowWidth));
    left += cell.Width;
    last = &copy;
    row_is_open = true;
  }
  table.DeleteParagraph(*table.First());
  // In the text, the row below drew the line under the block.
  for (TWPParRecord* cell = last; cell; cell = cell->Has(parCellHasPrev) ? cell->Prev() : nullptr)
    if (cell->BrdLines.Has(Border::On)) cell->BrdLines.Add(Border::Bottom);
}

// The old file under the extension .BAK, for those who asked to keep it.
void KeepBackup(const std::string& name, TStoreOptions options) {
  if (options.Has(soDontRenameToBAKFile) || !options.Has(soDontDeleteBAKFile)) return;
  if (!FileExists(name) || SameText(ExtractFileExt(name), ".bak")) return;
  try {
    SaveFile(ChangeFileExt(name, ".BAK"), ReadFile(name));
  } catch (const EStreamError&) {
    throw EFileError(Format(WPLoadMessage(meCannotRenameFile), {name}));
  }
}

}  // namespace

void TWPRTFTextIo::PrepareWriter(TWPCustomTextWriter& writer) const {
  writer.ClearError();
  writer.Text = &text_;
  writer.WriteBitmapMode = WriteBitmapMode;
  writer.NoProtectedAttr = NoWriteProtectedAttr;
  writer.CellTextOnly = WriteCellTextOnly;
  writer.HTMLFilePath = HTMLFilePath;
  writer.NoNULChar = SavingToFile || text_.Header.StoreOptions.Has(soNoNULLChar);
  if (writer.WantsDefaultAttributes() || KeepColorUsage) SetMostFrequentAttributes(text_, writer);
}

IoResult TWPRTFTextIo::WriteWithWriter(TStream& stream, TWPCustomTextWriter& writer) {
  PrepareWriter(writer);
  if (KeepColorUsage) MarkColorsInUse(text_);
  writer.Start = {text_.Body().First(), 0};  // also while a header is edited
  writer.End = {};
  writer.TextIsEmpty = text_.Body().IsEmpty();
  const IoResult result = RunWriter(writer, stream);
  if (dynamic_cast<TMemoryStream*>(&stream)) stream.SetSize(stream.GetPosition());
  return result;
}

IoResult TWPRTFTextIo::WriteRangeWithWriter(TextRange range, TStream& stream, TWPCustomTextWriter* writer) {
  const auto own_writer = writer ? nullptr : CreateWriter(WPDefaultReaderWriter().RTFWriter);
  if (!writer) writer = own_writer.get();
  PrepareWriter(*writer);
  writer->NoNULChar |= text_.GetMemoryFormat() == fmPlainText;
  writer->Start = range.start ? range.start : TextPos{text_.FirstPar(), 0};
  writer->End = range.end;
  writer->OpenBookmarks = BookmarksOpenedBefore(text_, {writer->Start, writer->End});
  return RunWriter(*writer, stream);
}

IoResult TWPRTFTextIo::WriteSelectionWithWriter(TStream& stream, TWPCustomTextWriter& writer) {
  if (text_.CellSelCount > 0) {
    ParChain table;
    CopySelectedCells(text_.Edited(), table);
    return WriteRangeWithWriter({{table.First(), 0}, {}}, stream, &writer);
  }
  if (text_.HasTextSelection()) return WriteRangeWithWriter(text_.Selection(), stream, &writer);
  TextPos object{text_.FirstPar(), 0};
  if (!text_.SelectedObject || NextObjectMark(object, {text_.SelectedObject->Number}) == 0) return IoResult::Ok;
  return WriteRangeWithWriter({object, {object.par, object.offset + 1}}, stream, &writer);
}

IoResult TWPRTFTextIo::SaveToStream(TStream& stream) {
  LastIOResult = IoResult::Failed;
  const auto writer = CreateWriter(ChooseWriter(TextSaveFormat, LastFileExt, FormatForWhole(text_)));
  return LastIOResult = WriteWithWriter(stream, *writer);
}

IoResult TWPRTFTextIo::SaveSelectionToStream(TStream& stream) {
  LastIOResult = IoResult::Failed;
  const auto writer = CreateWriter(ChooseWriter(TextSaveFormat, LastFileExt, FormatForPart(text_)));
  return LastIOResult = WriteSelectionWithWriter(stream, *writer);
}

IoResult TWPRTFTextIo::SaveRangeToStream(const std::string& format, TextRange range, TStream& stream) {
  LastIOResult = IoResult::Failed;
  const auto writer = CreateWriter(ChooseWriter(format, {}, FormatForPart(text_)));
  return LastIOResult = WriteRangeWithWriter(range, stream, writer.get());
}

void TWPRTFTextIo::SaveToFile(const std::string& name) {
  const ScopedValue pictures(HTMLFilePath,
                             HTMLFilePath.empty() ? ExtractFilePath(ExpandFileName(name)) : HTMLFilePath);
  const ScopedValue file_name(SaveFileName, name);
  const ScopedValue saving(SavingToFile, true);
  const ScopedValue extension(LastFileExt, UpperCase(ExtractFileExt(name)));
  const std::string failure = Format(WPLoadMessage(meErrorWriteToFile), {name});

  TMemoryStream contents;
  if (SaveToStream(contents) != IoResult::Ok) throw EFileError(failure);
  LastIOResult = IoResult::Failed;
  KeepBackup(name, text_.Header.StoreOptions);
  try {
    SaveFile(name, contents.Text(), name == LastFileName ? Links::Follow : Links::Replace);
  } catch (const EFileError& error) {
    throw EFileError(failure + "\n" + error.Message());
  }
  LastIOResult = IoResult::Ok;
  LastFileName = name;
}

IoResult TWPRTFTextIo::SaveHeaderFooterToStream(TWPPagePropertyRange range, TWPPagePropertyKind kind,
                                                TStream& stream) {
  TWPRTFText scratch(text_.GetMemoryFormat());
  scratch.Io.TextSaveFormat = TextSaveFormat;
  CopyHeaderFooterTo(text_, range, kind, scratch);
  return LastIOResult = scratch.Io.SaveToStream(stream);
}

void TWPRTFTextIo::WriteData(TStream& stream) {
  if (WriteWithWriter(stream, *CreateWriter(WPDefaultReaderWriter().RTFWriter)) != IoResult::Ok)
    throw EWriteError("Stream write error");
  stream.WriteText(std::string(4, '\0'));
}

}  // namespace quillbox::wp
