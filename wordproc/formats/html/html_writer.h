#pragma once

#include "wordproc/formats/html/writing/blocks.h"
#include "wordproc/formats/text/text_writer.h"

namespace quillbox::wp {

// Writes HTML of the old, plain kind that every mail program shows.
class TWPHTMLWriter : public TWPTextWriter {
 public:
  IoResult SetStream(TStream& stream) override;  // the head
  IoResult WriteEnd(TStream& stream) override;

 protected:
  void WriteParagraphStart() override;
  void WriteParagraphEnd() override;
  void WriteLineEnd(const LineSpan& line) override;
  void WriteCharAttr() override;
  void WriteChars(std::u16string_view chars) override;
  void WriteObject(TTextObj& entry) override;
  void WriteFieldMark(char16_t mark, TTextObj& entry) override;
  void WriteFootnote(const Footnote& note) override;

 private:
  bool Wants(TOneHTMLStoreOption option) const { return Text->Header.HTMLStoreOptions.Has(option); }
  std::string BodyTag() const;
  void OpenInline(const std::string& start_tag, std::string_view end_tag);
  void OpenStyles();
  void OpenFont();
  void CloseInlines();
  void WriteAnchor(bool is_link);
  void WriteField(TWPObjectField& field);

  std::optional<html::BlockWriter> blocks_;
  std::string inline_ends_;  // the end tags that are due
  bool link_open_ = false;
};

}  // namespace quillbox::wp
