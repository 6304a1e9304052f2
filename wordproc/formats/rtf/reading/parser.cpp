#include "wordproc/formats/rtf/reading/parser.h"

#include "wordproc/formats/rtf/reading/characters.h"

namespace quillbox::wp::rtf {
namespace {

using Kind = Token::Kind;

bool IsEscapedByte(const Token& token) {
  return token.kind == Kind::Control && (token.text == "\\" || token.text == "{" || token.text == "}");
}

}  // namespace

bool Parser::Run() {
  if (PageBlock& page = reading_.page; !reading_.reader.Inserting && !reading_.Loads(loIgnorePageSize)) {
    if (std::exchange(page.Landscape, false)) std::swap(page.Width, page.Height);
  }
  const bool complete = ReadTokens();
  DecodePendingBytes();
  while (reading_.Depth() > 0) PopGroup();
  paragraphs_.Close();
  tables_.CloseOpenRow();
  DropParagraphBehindLast();
  lists_.FitToParagraphs();
  paragraphs_.ApplySelectionMarker();
  pages_.StorePage();
  return complete;
}

bool Parser::ReadTokens() {
  for (;;) {
    const Token token = reading_.scanner.Next();
    if (token.kind == Kind::Text || IsEscapedByte(token)) {
      TakeBytes(token.text);
      continue;
    }
    if (token.kind == Kind::Byte) {
      pending_bytes_ += static_cast<char>(token.value);
      continue;
    }
    DecodePendingBytes();
    switch (token.kind) {
      case Kind::Control: TranslateKeyword(token); break;
      case Kind::GroupStart: PushGroup(); break;
      case Kind::GroupEnd:
        if (reading_.Depth() > 0) PopGroup();
        if (reading_.Depth() == 0) return true;
        break;
      default: return token.kind == Kind::End && reading_.Depth() == 0;
    }
  }
}

void Parser::PushGroup() {
  reading_.PushGroup();
  if (reading_.Current() == Destination::StyleSheet) styles_.BeginEntry();
}

void Parser::PopGroup() {
  starred_ = false;
  paragraphs_.BeforeGroupEnd();
  reading_.PopGroup();
}

// ---- Characters ----

void Parser::TakeBytes(std::string_view bytes) {
  if (reading_.Current() == Destination::PictureData) return pictures_.TakeHex(bytes);
  if (reading_.Current() == Destination::ColorTable) return colors_.TakeChars(bytes);
  if (pending_bytes_.empty()) {
    chars_.resize(bytes.size());
    char16_t* const chars = chars_.data();
    unsigned unusual = 0;  // the high bit marks a control character or a byte beyond ASCII
    for (size_t i = 0; i < bytes.size(); ++i) {
      const auto byte = static_cast<unsigned char>(bytes[i]);
      chars[i] = byte;
      unusual |= byte | static_cast<unsigned char>(byte - ' ');
    }
    if (unusual < 0x80) return OutputChars(chars_);
  }
  pending_bytes_ += bytes;
}

void Parser::DecodePendingBytes() {
  if (pending_bytes_.empty()) return;
  const int code_page = reading_.group.code_page != 0 ? reading_.group.code_page : reading_.code_page;
  if (code_page == kSymbolCodePage) {
    chars_.clear();
    for (const char byte : pending_bytes_) chars_ += static_cast<unsigned char>(byte);
  } else {
    chars_ = DecodeCodePage(pending_bytes_, code_page);
  }
  pending_bytes_.clear();
  ParseChars(chars_);
}

void Parser::TakeUnicode(char16_t c) {
  if (reading_.InDocument() && reading_.text.GetMemoryFormat() != fmRichTextUnicode)
    return;  // its fallback is read
  if (reading_.group.code_page == kSymbolCodePage && c >> 8 == 0xF0) c &= 0xFF;
  chars_ = c;
  ParseChars(chars_);
  reading_.scanner.SkipFallback(reading_.group.fallback_length);
}

// The text has no place for control characters; some of them would be taken for marks.
void Parser::ParseChars(std::u16string& chars) {
  if (reading_.InDocument()) {
    std::replace_if(
        chars.begin(), chars.end(), [](char16_t c) { return c >= kLineBreak && c <= kParagraphEnd; }, u' ');
    std::erase_if(chars, [](char16_t c) { return c <= kRangeEnd; });
  }
  OutputChars(chars);
}

void Parser::OutputChars(std::u16string_view chars) {
  if (reading_.Current() == Destination::FontTable)
    fonts_.TakeChars(chars);
  else
    reading_.Write(chars);
}

// ---- Control words ----

void Parser::TranslateKeyword(const Token& token) {
  const bool starred = std::exchange(starred_, false);
  const Keyword* keyword = FindKeyword(token.text);
  if (!keyword) {
    if (starred && reading_.Current() == Destination::Info) return data_.BeginInfoItem(token.text);
    if (starred) reading_.scanner.SkipGroup();
    return;
  }
  const int value = keyword->fixed || !token.has_value ? keyword->default_value : token.value;
  const Command command{keyword->word, value, keyword->name, starred};
  if (reading_.Current() == Destination::StyleEntry) styles_.NoteWord(command);
  ApplyProperty(keyword->topic, command);
}

void Parser::ApplyProperty(Topic topic, const Command& command) {
  const bool formats = topic == Topic::Character || topic == Topic::Paragraph;
  if (formats && lists_.IsReadingLevel()) return lists_.ApplyToLevel(command);
  if (reading_.Current() == Destination::FontTable && (formats || topic == Topic::FontsAndColors))
    return fonts_.Apply(command);
  if (formats && reading_.InDocument()) reading_.format_touched = true;
  switch (topic) {
    case Topic::Symbol: return ApplySymbol(command);
    case Topic::Character: return ApplyCharacterWord(command, reading_, fonts_, colors_);
    case Topic::FontsAndColors: return colors_.Apply(command);
    case Topic::Paragraph:
      if (command.word == Word::Style && reading_.InDocument()) return styles_.Select(command.value);
      return paragraphs_.Apply(command);
    case Topic::Border: return borders_.Apply(command);
    case Topic::Table: return tables_.Apply(command);
    case Topic::Numbering: return lists_.Apply(command);
    case Topic::Stylesheet: return;
    case Topic::Page: return pages_.Apply(command);
    case Topic::Picture: return pictures_.Apply(command);
    case Topic::Mark: return ApplyMark(command);
    case Topic::Destination: return ChangeDestination(command);
  }
}

void Parser::ApplySymbol(const Command& command) {
  switch (command.word) {
    case Word::Character: reading_.Write(static_cast<char16_t>(command.value)); break;
    case Word::Unicode: TakeUnicode(static_cast<char16_t>(command.value)); break;
    case Word::FallbackLength: reading_.group.fallback_length = command.value; break;
    case Word::Ignorable: starred_ = true; break;
    case Word::OptionalHyphen: reading_.hyphen_pending = reading_.InDocument(); break;
    case Word::DefaultFont: fonts_.SetDefault(command.value); break;
    case Word::ParagraphEnd:
    case Word::ColumnBreak: EndParagraph(); break;
    case Word::PageBreak:
    case Word::SectionBreak: Break(command.word); break;
    case Word::CodePage:
      if (command.value <= 0) break;
      reading_.code_page = command.value;
      fonts_.NoteDeclaredCodePage();
      break;
    case Word::Binary: {
      const std::string_view bytes = reading_.scanner.TakeBytes(command.value);
      if (reading_.Current() == Destination::PictureData) pictures_.TakeBytes(bytes);
      break;
    }
    default: break;
  }
}

void Parser::EndParagraph() {
  if (reading_.group.in_text_box && reading_.InDocument()) return reading_.BeginLine();
  if (!reading_.InDocument() || reading_.group.in_row) return reading_.Write(kLineBreak);
  tables_.CloseOpenRow();
  paragraphs_.End();
  borders_.ParagraphEnded();
}

// Here \par parts two paragraphs; other word processors also end the last one with it.
void Parser::DropParagraphBehindLast() {
  TWPParRecord& last = reading_.Paragraph();
  if (!reading_.from_elsewhere || reading_.reader.Inserting || !last.Empty() || last.Has(parNewPage)) return;
  TWPParRecord* before = last.Prev();
  if (!before || before->IsCell()) return;
  reading_.reader.ContinueIn(*before);
  before->Chain().DeleteParagraph(last);
}

void Parser::Break(Word kind) {
  if (!reading_.InDocument() || !reading_.Paragraph().Empty()) EndParagraph();
  if (reading_.InDocument()) kind == Word::PageBreak ? pages_.BeginPage() : pages_.BeginSection();
}

void Parser::ApplyMark(const Command& command) {
  if (command.word == Word::FootnoteNumber) return notes_.SetFootnoteNumber(command.value);
  if (command.word == Word::PropertyType) return data_.SetPropertyType(command.value);
  if (!reading_.InDocument()) return;
  switch (command.word) {
    case Word::InsertPoint: return fields_.InsertNumberedPoint(command.value);
    case Word::DateField: return fields_.InsertFieldObject(FieldInstruction(u"DATE"), reading_.TextAttr());
    case Word::TimeField: return fields_.InsertFieldObject(FieldInstruction(u"TIME"), reading_.TextAttr());
    case Word::PageField: return fields_.InsertFieldObject(FieldInstruction(u"PAGE"), reading_.TextAttr());
    default: return notes_.WriteAutomaticMark();
  }
}

void Parser::ChangeDestination(const Command& command) {
  switch (command.word) {
    case Word::FontTable: return fonts_.Begin();
    case Word::ColorTable: return colors_.Begin();
    case Word::StyleSheet: return reading_.Enter(Destination::StyleSheet);
    case Word::Info:
    case Word::InfoItem:
    case Word::PropertyName:
    case Word::PropertyValue:
    case Word::DataItem:
    case Word::DataName:
    case Word::DataBytes: return data_.Begin(command);
    case Word::Pict:
    case Word::PictureFile:
    case Word::NativeObject:
    case Word::Background:
    case Word::Shape:
    case Word::ShapeText:
    case Word::ShapeProperty:
    case Word::ShapeValue:
    case Word::ModernPicture:
    case Word::FallbackPicture:
    case Word::ObjectData: return pictures_.Begin(command);
    case Word::Field:
    case Word::FieldInstruction:
    case Word::FieldResult:
    case Word::FieldFormat: return fields_.Begin(command);
    case Word::Numbering:
    case Word::SectionNumbering:
    case Word::TextBefore:
    case Word::TextAfter:
    case Word::ListTable:
    case Word::List:
    case Word::ListLevel:
    case Word::LevelText:
    case Word::OverrideTable: return lists_.Begin(command);
    case Word::BookmarkStart: return notes_.BeginBookmark(kRangeStart);
    case Word::BookmarkEnd: return notes_.BeginBookmark(kRangeEnd);
    case Word::Footnote: return notes_.BeginFootnote();
    case Word::Header: return pages_.BeginHeaderFooter(wpIsHeader, command.value);
    case Word::Footer: return pages_.BeginHeaderFooter(wpIsFooter, command.value);
    case Word::TableName: return tables_.BeginTableName();
    case Word::CellName: return tables_.BeginCellText(&TWPCell::CellName);
    case Word::CellCommand: return tables_.BeginCellText(&TWPCell::CellCommand);
    case Word::TwoEncodings: return reading_.scanner.SkipNextGroup();  // the second version is in Unicode
    case Word::ShapeResult:
      if (pictures_.ShapeWasTaken()) return reading_.scanner.SkipGroup();
      reading_.group.in_shape = true;
      return;
    case Word::NestedRowEnd:  // its definition must not replace that of the outer row
      reading_.Write(kLineBreak);
      return reading_.scanner.SkipGroup();
    case Word::Transparent: return;
    case Word::ListText:
      if (reading_.Loads(loOnlyListText)) return;
      [[fallthrough]];
    default: return reading_.scanner.SkipGroup();
  }
}

}  // namespace quillbox::wp::rtf
