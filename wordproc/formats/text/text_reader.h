#pragma once

#include <string>
#include <string_view>

#include "wordproc/document/document.h"

namespace quillbox::wp {

// The reader of plain text, and what all readers share: the input, and writing into a chain.
class TWPTextReader : public TWPCustomTextReader {
 public:
  void Init(TStream& stream) override;
  IoResult Read(TStream& stream, ParChain& chain) final;

  void PutChar(char16_t c) override;  // drops line ends and the characters that stand for entries
  void PutCharRaw(char16_t c) override;
  void PutControlChar(char16_t c) override;
  void PutTab(char16_t c) override { PutChar(c); }

  // ---- For the parts of the readers ----
  TWPParRecord& Paragraph() const { return *paragraph_; }
  void ContinueIn(TWPParRecord& paragraph) { paragraph_ = &paragraph; }
  void NewParagraph();  // in the format of the last one, without its flags
  // A mark of a bookmark: kRangeStart or kRangeEnd. All marks of one name share their entry.
  TTextObj& InsertReferenceMark(std::string_view name, char16_t mark);
  void InsertEntryChar(const TTextObj& entry, char16_t c = kObjectChar);
  TTextObj& AddObjectEntry(const ObjectPtr& object);  // of the object's size
  // What the memory format keeps of a character in the current font.
  char16_t Storable(char16_t c) const;
  void ReportPosition(size_t position) const { Text->Progress.StepProgress(static_cast<int>(position)); }

 protected:
  // Reads the rest of the stream into the current paragraph and those behind it. Gives the
  // number of bytes that belong to the document.
  virtual size_t ReadDocument(std::string_view input);

 private:
  TWPParRecord* paragraph_ = nullptr;
};

}  // namespace quillbox::wp
