#pragma once

#include "wordproc/formats/html/html_reader.h"
#include "wordproc/formats/html/tokenizer.h"

namespace quillbox::wp::html {

// The way of a page's text into the document: white space collapses, and paragraphs begin
// when something is to stand in them. A cell is one paragraph; inside it, lines begin instead.
class Flow {
 public:
  explicit Flow(TWPHTMLReader& owner);

  TWPParRecord& Paragraph() const { return reader.Paragraph(); }

  void TakeText(std::u16string_view chars);  // as it stands in the page
  void Put(char16_t c);                      // a character that is no white space
  void PutHidden(std::u16string_view chars);
  void PutEntry(const TTextObj& entry);
  void PartWords() { blank_pending_ = !at_line_start_; }
  void PutPendingBlank();
  void BreakLine();
  void StartParagraph();  // an empty one is used again
  void ForceParagraph();
  void StartTitle();
  void EndTitle();

  TWPHTMLReader& reader;
  TWPRTFText& text;
  TWPCharAttrRecord& attr;
  int indent = 0;  // of the innermost list
  bool in_cell = false;
  bool in_head = false;  // nothing is written
  bool in_title = false;
  bool preformatted = false;
  ObjectPtr capturing;  // takes the characters and tags of its element
  std::string capturing_tag;

 private:
  void Write(char16_t c);
  void TakePreformatted(char16_t c);
  void ResetFormat();

  bool blank_pending_ = false;
  bool break_pending_ = false;
  bool at_line_start_ = true;
  char16_t previous_ = 0;
  std::u16string title_;
  bool has_title_ = false;
};

// The values of attributes.
std::optional<TColor> ColorOf(const Token& tag, std::string_view attribute);
std::optional<TParAlign> AlignmentOf(const Token& tag);
int NumberOf(const Token& tag, std::string_view attribute, int otherwise);

}  // namespace quillbox::wp::html
