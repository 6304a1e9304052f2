#pragma once

#include <optional>

#include "wordproc/formats/rtf/writing/paragraph_writer.h"
#include "wordproc/formats/text/text_writer.h"

namespace quillbox::wp {

// Writes RTF. Each paragraph and each run carries all of its format; nothing depends on a style.
class TWPRTFWriter : public TWPTextWriter {
 public:
  IoResult SetStream(TStream& stream) override;  // the prologue
  IoResult Write(TStream& stream) override;
  IoResult WriteEnd(TStream& stream) override;

  // For objects: their bytes, raw or as hexadecimal text as the document's options say.
  IoResult WriteData(std::string_view bytes);

 protected:
  void WriteParagraphStart() override;
  void WriteParagraphEnd() override;
  void WriteLineEnd(const LineSpan& line) override;
  void WriteCharAttr() override;
  void WriteChars(std::u16string_view chars) override;
  void WriteObject(TTextObj& entry) override;
  void WriteFieldMark(char16_t mark, TTextObj& entry) override;
  void WriteFootnote(const Footnote& note) override;
  bool NeedsLines() const override;

 private:
  void WriteHeadersAndFooters();
  void WriteHeaderFooter(std::string_view word, TWPPagePropertyKind kind, TWPPagePropertyRange range);
  void WriteAttrWords();
  void OpenLink();
  void OpenInsertPoint();
  void CloseAutoText();
  void CloseLink();
  void CloseRawCode();
  void WriteFieldObject(const TWPObjectField& field);
  void WriteNativeObject(TTextObj& entry);

  std::optional<rtf::Output> rtf_;
  std::optional<rtf::ParagraphWriter> paragraphs_;
  bool row_open_ = false;
  bool link_open_ = false;
  bool skipping_target_ = false;  // the hidden text behind a link that was written as a field
  bool merge_field_open_ = false;
  bool in_raw_code_ = false;
};

}  // namespace quillbox::wp
