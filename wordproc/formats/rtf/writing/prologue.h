#pragma once

#include "wordproc/formats/rtf/writing/output.h"

namespace quillbox::wp::rtf {

// All that precedes the text: fonts, colours, page, document information, lists and styles.
// It fills the maps of `out`.
void WritePrologue(Output& out);

// Parts of it, in files of their own.
void WriteNumberingTables(Output& out);

struct NamedStyle {
  std::string name;
  TWPRTFTextStyle style;
};
std::vector<NamedStyle> StylesToWrite(const Output& out);  // enters their fonts and colours into the document
void WriteStyleSheet(Output& out, const std::vector<NamedStyle>& styles);

}  // namespace quillbox::wp::rtf
