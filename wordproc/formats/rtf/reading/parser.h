#pragma once

#include "wordproc/formats/rtf/reading/borders.h"
#include "wordproc/formats/rtf/reading/document_data.h"
#include "wordproc/formats/rtf/reading/fields.h"
#include "wordproc/formats/rtf/reading/lists.h"
#include "wordproc/formats/rtf/reading/notes.h"
#include "wordproc/formats/rtf/reading/pages.h"
#include "wordproc/formats/rtf/reading/stylesheet.h"

namespace quillbox::wp::rtf {

// Takes the tokens of one document and hands each to the part that it concerns.
class Parser {
 public:
  Parser(TWPRtfReader& reader, std::string_view input) : reading_(reader, input) {}

  bool Run();  // false when the document broke off
  size_t Position() const { return reading_.scanner.Position(); }

 private:
  bool ReadTokens();
  void PushGroup();
  void PopGroup();
  void TranslateKeyword(const Token& token);
  void ApplyProperty(Topic topic, const Command& command);
  void ApplySymbol(const Command& command);
  void ApplyMark(const Command& command);
  void ChangeDestination(const Command& command);
  void EndParagraph();
  void DropParagraphBehindLast();
  void Break(Word kind);

  void TakeBytes(std::string_view bytes);
  void DecodePendingBytes();
  void TakeUnicode(char16_t c);
  void ParseChars(std::u16string& chars);
  void OutputChars(std::u16string_view chars);

  Reading reading_;
  FontTable fonts_{reading_};
  ColorTable colors_{reading_};
  Paragraphs paragraphs_{reading_};
  Tables tables_{reading_, paragraphs_};
  Borders borders_{reading_, colors_, tables_};
  Lists lists_{reading_, fonts_};
  StyleSheet styles_{reading_};
  Pictures pictures_{reading_};
  Fields fields_{reading_, paragraphs_, pictures_};
  Notes notes_{reading_};
  Pages pages_{reading_, paragraphs_, tables_};
  DocumentData data_{reading_};

  bool starred_ = false;
  std::string pending_bytes_;  // from the first one beyond ASCII on: a character may take several tokens
  std::u16string chars_;
};

}  // namespace quillbox::wp::rtf
