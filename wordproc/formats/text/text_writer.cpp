#include "wordproc/formats/text/text_writer.h"

#include "wordproc/document/objects/fields.h"
#include "wordproc/formats/text/encodings.h"

namespace quillbox::wp {
namespace {

constexpr size_t kBufferSize = 64 << 10;
constexpr WrtStyle kSpellingMarks{afsMisSpelled, afsWasChecked};
constexpr WrtStyle kStandsAlone{afsIsObject, afsIsFootnote, afsIsInsertpoint};

TWPCharAttrRecord WithoutSpellingMarks(TWPCharAttrRecord attr) {
  attr.Style -= kSpellingMarks;
  return attr;
}

}  // namespace

IoResult TWPTextWriter::SetStream(TStream& stream) {
  Stream = &stream;
  // Nothing in a text file names our code page; UTF-8 is known by its mark.
  if (!WriteUtf8 && Text->Io.SavingToFile && !IsAscii()) {
    WriteUtf8 = true;
    out_ += kUtf8ByteOrderMark;
  }
  return Error;
}

bool TWPTextWriter::IsAscii() const {
  for (const TWPParRecord* par = Start.par; par; par = par->Next())
    for (const char16_t c : par->Text())
      if (c >= 128) return false;
  return true;
}

IoResult TWPTextWriter::Write(TStream& stream) {
  if (!Start) return IoResult::Incomplete;
  Stream = &stream;
  Walk(Start, End);
  return Flush();
}

IoResult TWPTextWriter::WriteEnd(TStream&) {
  if (!NoNULChar) out_ += '\0';
  return Flush();
}

IoResult TWPTextWriter::Flush() {
  const auto size = static_cast<std::int64_t>(out_.size());
  if (Error == IoResult::Ok && size > 0 && Stream->Write(out_.data(), size) != size) Error = IoResult::Failed;
  out_.clear();
  return Error;
}

// Objects write here or to the stream itself, so nothing of theirs may wait in the buffer.
IoResult TWPTextWriter::WriteRaw(std::string_view bytes) {
  out_ += bytes;
  return Flush();
}

// ---- The walk ----

void TWPTextWriter::Walk(TextPos start, TextPos end) {
  hidden_styles_ = Text->HiddenStyles();
  last_paragraph_ = end.par;
  range_in_one_cell_ = CellTextOnly || end.par == start.par;
  const ProgressScope progress(Text->Progress, start.par->Chain().Length());
  int done = 0;
  for (paragraph_ = start.par; Error == IoResult::Ok; paragraph_ = paragraph_->Next()) {
    const bool ends_range = paragraph_ == end.par;
    more_paragraphs_ = !ends_range && paragraph_->Next();
    WriteParagraphStart();
    WriteParagraphText(paragraph_ == start.par ? start.offset : 0, ends_range ? end.offset : paragraph_->Length());
    if (!more_paragraphs_) CloseOpenFields();
    WriteParagraphEnd();
    if (!more_paragraphs_) break;
    progress.Step(done += paragraph_->Length() + 1);
    if (out_.size() >= kBufferSize) Flush();
  }
}

void TWPTextWriter::WriteParagraphText(int from, int to) {
  if (paragraph_->Empty() && paragraph_->Attr.Size > 0) {  // it carries its font and size
    offset_ = 0;
    attr_ = WithoutReference(paragraph_->Attr);
    attr_.Style -= {afsHyperLink, afsIsRTFCode};
    WriteCharAttr();
  }
  for (const int reference : std::exchange(OpenBookmarks, {}))
    WriteCode(kRangeStart, *Text->References.FindReference(reference));
  if (NeedsLines()) {
    for (const LineSpan& line : Text->Host().LinesOf(*paragraph_)) {
      if (line.end < from || (line.end == from && line.start < from)) continue;
      if (line.end >= to && paragraph_ == last_paragraph_) break;
      WriteRuns(from, line.end);
      from = line.end;
      WriteLineEnd(line);
    }
  }
  WriteRuns(from, to);
}

void TWPTextWriter::WriteRuns(int from, int to) {
  to = std::min(to, paragraph_->Length());
  if (from >= to) return;
  const std::vector<AttrRun>& runs = paragraph_->Runs();
  size_t run = paragraph_->Content().RunIndexAt(from);
  for (offset_ = from; offset_ < to;) {
    if (runs[run].end <= offset_) ++run;
    attr_ = WithoutSpellingMarks(runs[run].attr);
    WriteCharAttr();
    if (attr_.Style.HasAny(kStandsAlone)) {
      WriteEntryChar();
      ++offset_;
      continue;
    }
    while (runs[run].end < to && WithoutSpellingMarks(runs[run + 1].attr) == attr_) ++run;
    const int end = std::min(runs[run].end, to);
    WriteChars(paragraph_->Text().substr(offset_, end - offset_));
    offset_ = end;
  }
}

void TWPTextWriter::WriteEntryChar() {
  const char16_t c = paragraph_->CharAt(offset_);
  if (attr_.Style.Has(afsIsObject) && c <= kRangeEnd) {
    TTextObj* entry = Text->References.FindReference(attr_.Obj);
    if (entry && entry->Type == RefType::Code) WriteCode(c, *entry);
    if (entry && entry->Type != RefType::Code && entry->Object) WriteObject(*entry);
    return;
  }
  const Footnote* note = attr_.Style.Has(afsIsFootnote) ? Text->Footnotes.ItemByNumber(attr_.Obj) : nullptr;
  if (note)
    WriteFootnote(*note);
  else
    WriteChars(paragraph_->Text().substr(offset_, 1));
}

void TWPTextWriter::WriteCode(char16_t mark, TTextObj& entry) {
  if (mark == kRangeStart) ++open_fields_[entry.Number];
  if (mark == kRangeEnd) {
    const auto open = open_fields_.find(entry.Number);
    if (open == open_fields_.end()) return;
    if (--open->second == 0) open_fields_.erase(open);
  }
  WriteFieldMark(mark, entry);
}

void TWPTextWriter::CloseOpenFields() {
  while (!open_fields_.empty()) WriteCode(kRangeEnd, *Text->References.FindReference(open_fields_.rbegin()->first));
}

// ---- For all writers ----

bool TWPTextWriter::AtRangeMark() const {
  return attr_.Style.Has(afsIsObject) && IsRangeMark(paragraph_->CharAt(offset_));
}

bool TWPTextWriter::RowGoesOn(const TWPParRecord& cell) const {
  return cell.Has(parCellHasNext) && &cell != last_paragraph_ && cell.Next() && cell.Next()->IsCell();
}

std::u16string TWPTextWriter::GetHyperlinkTarget() const {
  const StyledText& content = paragraph_->Content();
  std::u16string shown, hidden;
  for (int run = content.RunIndexAt(offset_); run < static_cast<int>(content.Runs().size()); ++run) {
    const int start = std::max(content.RunStart(run), offset_);
    const std::u16string_view chars = content.Chars().substr(start, content.Runs()[run].end - start);
    const WrtStyle style = content.Runs()[run].attr.Style;
    if (style.Has(afsIsObject) && (IsRangeMark(chars[0]) || style.Has(afsHyperLink)) && hidden.empty()) continue;
    if (style.Has(afsHidden) && !style.HasAny(kStandsAlone))
      hidden += chars;
    else if (style.Has(afsHyperLink) && hidden.empty())
      shown += chars;
    else
      break;
  }
  return hidden.empty() ? shown : hidden;
}

std::string TWPTextWriter::DisplayText(TWPObjectField& field) {
  const ScopedValue page(Text->Page.Number, Text->Host().PageOf({paragraph_, offset_}) + 1);
  field.ParNumber = paragraph_->Index();
  return field.GetFieldText(false);
}

// ---- Plain text ----

void TWPTextWriter::WriteParagraphStart() {
  if (paragraph_->Has(parNewPage) && Stores(soANSIFormfeedCode)) out_ += '\f';
}

void TWPTextWriter::WriteParagraphEnd() {
  if (more_paragraphs_ && !Stores(soHardLineBreaks)) out_ += RowGoesOn(*paragraph_) ? "\t" : "\r\n";
}

void TWPTextWriter::WriteLineEnd(const LineSpan&) { out_ += "\r\n"; }

void TWPTextWriter::WriteChars(std::u16string_view chars) {
  if (HideInvisible && IsInvisibleRun(attr_)) return;
  if (WriteUtf8)
    AppendUtf8(chars, out_);
  else
    out_ += Utf16ToAnsi(chars);
}

void TWPTextWriter::WriteObject(TTextObj& entry) {
  if (auto* field = dynamic_cast<TWPObjectField*>(entry.Object.get())) WriteChars(AnsiToUtf16(DisplayText(*field)));
}

}  // namespace quillbox::wp
