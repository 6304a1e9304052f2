#pragma once

#include "wordproc/formats/rtf/writing/output.h"

// The words for the parts of a format that paragraphs, cells and styles have in common.
namespace quillbox::wp::rtf {

enum class Framed { Paragraph, Cell };
void WriteBorders(Output& out, const ParBorders& borders, Framed what);
void WriteShading(Output& out, const ParProperties& par, Framed what);
void WriteTabStops(Output& out, const TabSet& tabs);
void WriteAlignment(Output& out, TParAlign align);
void WriteLineSpacing(Output& out, const ParProperties& par);

// Old-style numbering: the description of a style, and the group that gives it to a paragraph.
void PnDescription(Output& out, const TWPRTFNumberingStyle& style, int start);
void PnGroup(Output& out, const ParProperties& par, const TWPRTFNumberingStyle& style);
// By the list table when the file has one and the paragraph has a level.
bool IsListItem(const Output& out, const ParProperties& par, const TWPRTFNumberingStyle& style);
void WriteFootnoteLook(Output& out, const Footnote& note);
void WriteNumbering(Output& out, const ParProperties& par, const TWPRTFNumberingStyle& style);
void WriteNumberChars(Output& out, std::u16string_view chars, const TWPRTFNumberingStyle& style);

}  // namespace quillbox::wp::rtf
