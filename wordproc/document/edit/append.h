#pragma once

#include <array>
#include <span>
#include <string>
#include <vector>

#include "wordproc/document/lists/references.h"
#include "wordproc/document/text/header.h"
#include "wordproc/document/text/paragraph.h"

// How a program writes a report: it fills a record and appends it. Nothing is laid out.
namespace quillbox::wp {

enum class ParProp : std::uint8_t {
  ByMask = 0,  // take only what the mask names; without it all values are taken
  IndentFirst = 1,
  IndentLeft = 2,
  IndentRight = 3,
  SpaceBefore = 4,
  SpaceAfter = 5,
  SpaceBetween = 6,
  MultSpacing = 7,  // the value itself
  Borders = 8,
  TabSet = 9,
  NewPage = 10,  // the value itself
  Color = 11,
  Shading = 12,
  Align = 13,
  TabPositions = 15,
  Protected = 16,
  ParId = 17,
  VertAlign = 18,
};

struct TParProps {
  EnumSet<ParProp> Mask;
  int IndentFirst = 0;
  int IndentLeft = 0;
  int IndentRight = 0;
  int SpaceBefore = 0;
  int SpaceAfter = 0;
  int SpaceBetween = 0;
  ParBorders Borders;
  std::uint8_t Color = 0;
  std::uint8_t Shading = 0;
  TParAlign Align = paralLeft;
  std::array<int, 6> TabPositions{};  // 0: none
  std::array<TabKind, 6> TabKinds{};
  wp::TabSet TabSet;
  bool Protected = false;
  bool VertCenter = false;
  bool VertBottom = false;
  bool PageBreak = false;
  int ParId = 0;

  std::u16string Text;
  TWPCharAttrRecord Attr;                    // of all characters,
  std::vector<TWPCharAttrRecord> AttrArray;  // but those that have one here
  ObjectPtr Obj;                             // placed instead of the text
  TTextObj* ObjRef = nullptr;                // its entry: given, or filled in from Obj

  int CellWidth = 0;  // in 255ths; 0 in the first cell makes all alike
  std::string CellName;
  std::string CellCommand;
  int CellFormat = 0;
};

void ApplyParProps(TWPRTFText& text, TWPParRecord& par, const TParProps& props);  // by the mask; raw
void AppendTextToPar(TWPRTFText& text, TWPParRecord& par, const TParProps& props);
// Behind `par` or its row; an empty text's paragraph is used. Returns the new paragraph.
TWPParRecord& AppendParagraph(TWPRTFText& text, TWPParRecord& par, TParProps& props);

struct RowOptions {
  bool exact_widths = false;  // a narrow row is not widened
  bool record_undo = false;   // the user asked for the row
  int table = 0;              // 0: the current one of the table list
};
// Likewise; returns the last cell. At most 255 cells.
TWPParRecord& AppendTableRow(TWPRTFText& text, TWPParRecord& par, std::span<TParProps> cells,
                             const RowOptions& options = {});

}  // namespace quillbox::wp
