#pragma once

#include <map>
#include <string>
#include <string_view>

#include "wordproc/document/document.h"

namespace quillbox::wp {

class TWPObjectField;

// The writer of plain text, and the walk of all writers: it cuts the range into runs and calls
// one hook for each thing that it meets. Hooks append to `out_`. The first failed write stays
// in `Error` and ends the walk.
class TWPTextWriter : public TWPCustomTextWriter {
 public:
  IoResult SetStream(TStream& stream) override;
  IoResult Write(TStream& stream) override;
  IoResult WriteEnd(TStream& stream) override;
  IoResult WriteRaw(std::string_view bytes) override;

  bool HideInvisible = true;  // leaves out what the document does not show
  // Else the process code page. A file that this page cannot hold becomes UTF-8 with a byte order mark.
  bool WriteUtf8 = false;

 protected:
  virtual void WriteParagraphStart();
  virtual void WriteParagraphEnd();
  virtual void WriteLineEnd(const LineSpan& line);  // only while NeedsLines()
  virtual void WriteCharAttr() {}                   // `attr_` holds for what follows
  virtual void WriteChars(std::u16string_view chars);
  virtual void WriteObject(TTextObj& entry);
  virtual void WriteFieldMark(char16_t mark, TTextObj& entry) {}
  virtual void WriteFootnote(const Footnote& note) {}
  virtual bool NeedsLines() const { return Stores(soHardLineBreaks); }

  void Walk(TextPos start, TextPos end);  // no end: to that of the chain
  IoResult Flush();

  bool Stores(TOneStoreOption option) const { return Text->Header.StoreOptions.Has(option); }
  bool IsInvisibleRun(const TWPCharAttrRecord& attr) const { return attr.Style.HasAny(hidden_styles_); }
  bool AtRangeMark() const;
  bool InTable() const { return paragraph_->IsCell() && !range_in_one_cell_; }
  bool RowGoesOn(const TWPParRecord& cell) const;  // inside the range
  // Of the link at the current place: the hidden text behind it, or else its own.
  std::u16string GetHyperlinkTarget() const;
  std::string DisplayText(TWPObjectField& field);

  std::string out_;
  TWPParRecord* paragraph_ = nullptr;
  int offset_ = 0;
  TWPCharAttrRecord attr_;
  bool more_paragraphs_ = false;

 private:
  void WriteParagraphText(int from, int to);
  void WriteRuns(int from, int to);
  void WriteEntryChar();
  void WriteCode(char16_t mark, TTextObj& entry);
  void CloseOpenFields();
  bool IsAscii() const;

  WrtStyle hidden_styles_;
  const TWPParRecord* last_paragraph_ = nullptr;
  bool range_in_one_cell_ = false;
  std::map<int, int> open_fields_;  // by entry: how many starts were written, but not yet their ends
};

}  // namespace quillbox::wp
