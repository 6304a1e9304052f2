#include "wordproc/formats/text/text_reader.h"

#include <climits>

#include "wordproc/document/defs/errors.h"
#include "wordproc/document/defs/messages.h"
#include "wordproc/document/objects/object.h"
#include "wordproc/formats/text/encodings.h"

namespace quillbox::wp {
namespace {

constexpr std::int64_t kLargestInput = INT_MAX / 2;  // places in a text have 32 bits

// A stream in memory is read where it lies.
std::string_view RestOf(TStream& stream, std::string& copy) {
  if (stream.GetSize() - stream.GetPosition() > kLargestInput) throw EReadError("The document is too large.");
  const auto* memory = dynamic_cast<const TMemoryStream*>(&stream);
  if (!memory) return copy = stream.ReadToEnd();
  return memory->Text().substr(static_cast<size_t>(std::min(stream.GetPosition(), stream.GetSize())));
}

}  // namespace

void TWPTextReader::Init(TStream&) { CodePage = static_cast<int>(ProcessCodePage()); }

IoResult TWPTextReader::Read(TStream& stream, ParChain& chain) {
  if (!Text || !Header) throw EWPEngineModeError(WPLoadMessage(meWrongArgumentError));
  Init(stream);
  Error = IoResult::ReaderError;  // stays when an exception passes
  const std::int64_t start = stream.GetPosition();
  std::string copy;
  const std::string_view input = RestOf(stream, copy);
  const ProgressScope progress(Text->Progress, static_cast<int>(input.size()));
  ContinueIn(*chain.Last());
  stream.SetPosition(start + static_cast<std::int64_t>(ReadDocument(input)));
  if (Error == IoResult::ReaderError) Error = IoResult::Ok;  // else the format has told of damage
  return Error;
}

size_t TWPTextReader::ReadDocument(std::string_view input) {
  const size_t length = std::min(input.find('\0'), input.size());
  const std::u16string text = DecodeDocumentBytes(input.substr(0, length));
  for (size_t i = 0; i < text.size(); ++i) {
    PutControlChar(text[i]);
    if (text[i] == kParagraphEnd) ReportPosition(i);
  }
  return std::min(length + 1, input.size());
}

void TWPTextReader::PutChar(char16_t c) {
  if (c > kRangeEnd && c != kParagraphEnd && c != kLineBreak) PutCharRaw(Storable(c));
}

void TWPTextReader::PutCharRaw(char16_t c) {
  if (c != 0) paragraph_->Append(c, CurrentAttr);
}

void TWPTextReader::PutControlChar(char16_t c) {
  if (c == kParagraphEnd) return NewParagraph();
  if (c != kPageBreak) return PutChar(c);
  if (!Header->LoadOptions.Has(loANSIFormfeedCode)) return;
  if (!paragraph_->Empty()) NewParagraph();
  paragraph_->ParFlags.Add(parNewPage);
}

char16_t TWPTextReader::Storable(char16_t c) const {
  if (c < 128 || Text->GetMemoryFormat() == fmRichTextUnicode) return c;
  return UnicodeToByte(c, CharsetToCodePage(Header->Fonts[CurrentAttr.Font].Charset)) ? c : u'?';
}

void TWPTextReader::NewParagraph() {
  paragraph_->ShrinkToFit();
  paragraph_ = &paragraph_->Chain().InsertParagraphAfter(*paragraph_);
  paragraph_->ParFlags &= {parMultSpacing};
  paragraph_->Attr = WithoutReference(CurrentAttr);
}

TTextObj& TWPTextReader::InsertReferenceMark(std::string_view name, char16_t mark) {
  TWPObjReferenceList& references = Text->References;
  const int known = references.Count();
  TTextObj& entry = *references.FindReference(references.AddNamedReference(name, kBookmarkKind));
  if (references.Count() == known) references.AddUse(entry.Number);  // each mark holds one
  entry.IsStart = mark == kRangeStart;
  entry.IsEnd = mark == kRangeEnd;
  InsertEntryChar(entry, mark);
  return entry;
}

void TWPTextReader::InsertEntryChar(const TTextObj& entry, char16_t c) {
  TWPCharAttrRecord attr = CurrentAttr;
  attr.Style -= {afsIsInsertpoint, afsIsFootnote};
  attr.Style.Add(afsIsObject);
  attr.Obj = entry.Number;
  paragraph_->Append(c, attr);
}

TTextObj& TWPTextReader::AddObjectEntry(const ObjectPtr& object) {
  TTextObj& entry = Text->References.AddObject(object);
  entry.Width = object->GetWidthTW();
  entry.Height = object->GetHeightTW();
  return entry;
}

}  // namespace quillbox::wp
