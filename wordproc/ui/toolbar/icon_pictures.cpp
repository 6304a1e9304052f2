// The pictures of the toolbar. platform/ui/glyph_drawing.h explains the letters.
#include "platform/base/collation.h"
#include "platform/ui/glyph_drawing.h"
#include "wordproc/ui/toolbar/icons.h"

namespace quillbox::wp {
namespace {

struct IconPicture {
  const char* name;
  std::string drawing;
};

// Those that the program has already.
const IconPicture kShared[] = {
    {"WPI_HYPERLINK", "link"},    {"WPI_New", "new"},
    {"WPI_OPEN", "open"},         {"WPI_SAVE", "save"},
    {"WPI_PRINT", "print"},       {"WPI_ZOOMOUT", "zoomout"},
    {"WPI_ZOOMIN", "zoomin"},     {"WPI_ADD", "add"},
    {"WPI_DEL", "remove"},        {"WPI_EDIT", "edit"},
    {"WPI_CANCEL", "close"},      {"WPI_POST", "check"},
    {"WPI_UNDO", "undo"},         {"WPI_REDO", "redo"},
    {"WPI_CUT", "cut"},           {"WPI_COPY", "copy"},
    {"WPI_PASTE", "paste"},       {"WPI_FIND", "find"},
    {"WPI_CREATETABLE", "table"}, {"WPI_DELTETETEXT", "delete"},
};

const std::string kLock = "R3.5 7.5 9 7 1 M5.5 7.5 L5.5 4.5 C5.5 0.9 10.5 0.9 10.5 4.5 L10.5 7.5 D8 11 1.1";
const std::string kSheet = "R3.5 1.5 9 13 0.5 ";
const std::string kFourCells = "P0.3 R1.5 1.5 12 12 0 M7.5 1.5 L7.5 13.5 M1.5 7.5 L13.5 7.5 P1 W1.5 ";
const std::string kNineCells =
    "P0.4 R1.5 1.5 12 12 0 M5.5 1.5 L5.5 13.5 M9.5 1.5 L9.5 13.5 M1.5 5.5 L13.5 5.5 M1.5 9.5 L13.5 9.5 P1 ";
const std::string kRow = "R1.5 1.5 12 5 0 M5.5 1.5 L5.5 6.5 M9.5 1.5 L9.5 6.5 W1.4 ";
const std::string kColumn = "R1.5 1.5 5 12 0 M1.5 5.5 L6.5 5.5 M1.5 9.5 L6.5 9.5 W1.4 ";
const std::string kListLines = "M6.5 3.5 L14.5 3.5 M6.5 8.5 L14.5 8.5 M6.5 13.5 L14.5 13.5 ";
const std::string kIndentedLines = "M1.5 2.5 L14.5 2.5 M8.5 6.5 L14.5 6.5 M8.5 9.5 L14.5 9.5 M1.5 13.5 L14.5 13.5 ";
const std::string kTwoFullLines = "M1.5 3.5 L14.5 3.5 M1.5 9.5 L14.5 9.5 ";

const IconPicture kDrawn[] = {
    // Characters
    {"WPI_NORMAL", "M3.5 13.5 L8 2.5 L12.5 13.5 M5.2 9.5 L10.8 9.5"},
    {"WPI_BOLD", "W2 M5 3 L8.3 3 C11.8 3 11.8 7.8 8.3 7.8 L5 7.8 M8.3 7.8 C12.8 7.8 12.8 13 8.7 13 L5 13 L5 3"},
    {"WPI_ITALIC", "M7 2.5 L12 2.5 M4 13.5 L9 13.5 M9.5 2.5 L6.5 13.5"},
    {"WPI_UNDER", "M4.5 2.5 L4.5 8 C4.5 12.6 11.5 12.6 11.5 8 L11.5 2.5 M3.5 14.5 L12.5 14.5"},
    {"WPI_SUPER", "M2 6.5 L8.5 13.5 M8.5 6.5 L2 13.5 W1 M11 2.6 C11.5 0.8 15.3 1.6 13.7 3.8 L11 6.5 L14.5 6.5"},
    {"WPI_SUB", "M2 2.5 L8.5 9.5 M8.5 2.5 L2 9.5 W1 M11 10.6 C11.5 8.8 15.3 9.6 13.7 11.8 L11 14.5 L14.5 14.5"},
    {"WPI_STRIKEOUT",
     "M11.5 4.5 C10.5 1.5 4.5 1.8 4.7 5.2 C4.8 6.1 5.4 6.6 6.2 7 M11 10 C12.6 14.2 5.3 15 4.3 11.5 M1.5 8.5 L14.5 "
     "8.5"},
    {"WPI_HIDDEN", "M1.5 8 C5 2.5 11 2.5 14.5 8 C11 13.5 5 13.5 1.5 8 O8 8 2 M3 14 L13 2"},
    {"WPI_PROTECTED", kLock},
    {"WPI_RTFCODE",
     "M6 2.5 C2.5 2.5 6 8 2 8 C6 8 2.5 13.5 6 13.5 M10 2.5 C13.5 2.5 10 8 14 8 C10 8 13.5 13.5 10 13.5"},
    // Alignment
    {"WPI_LEFT", kTwoFullLines + "M1.5 6.5 L9.5 6.5 M1.5 12.5 L9.5 12.5"},
    {"WPI_CENTER", kTwoFullLines + "M4.5 6.5 L11.5 6.5 M4.5 12.5 L11.5 12.5"},
    {"WPI_JUSTIFIED", kTwoFullLines + "M1.5 6.5 L14.5 6.5 M1.5 12.5 L14.5 12.5"},
    {"WPI_RIGHT", kTwoFullLines + "M6.5 6.5 L14.5 6.5 M6.5 12.5 L14.5 12.5"},
    // Files and views
    {"WPI_CLOSE", kSheet + "M6 6 L10 10 M10 6 L6 10"},
    {"WPI_EXIT", "M9.5 4.5 L9.5 1.5 L2.5 1.5 L2.5 14.5 L9.5 14.5 L9.5 11.5 M6 8 L14.5 8 M12 5.5 L14.5 8 L12 10.5"},
    {"WPI_FITWIDTH", "M1.5 2.5 L1.5 13.5 M14.5 2.5 L14.5 13.5 M4 8 L12 8 M6 6 L4 8 L6 10 M10 6 L12 8 L10 10"},
    {"WPI_FITHEIGHT", "M2.5 1.5 L13.5 1.5 M2.5 14.5 L13.5 14.5 M8 4 L8 12 M6 6 L8 4 L10 6 M6 10 L8 12 L10 10"},
    {"WPI_PRIORPAGE", kSheet + "M8 11.5 L8 5 M5.8 7.2 L8 5 L10.2 7.2"},
    {"WPI_NEXTPAGE", kSheet + "M8 4.5 L8 11 M5.8 8.8 L8 11 L10.2 8.8"},
    {"WPI_PRINTSETUP",
     "M3.5 5.5 L3.5 1.5 L10.5 1.5 L10.5 5.5 M6.5 11.5 L1.5 11.5 L1.5 5.5 L12.5 5.5 L12.5 6.5 O11.5 11.5 2 M11.5 "
     "8.3 "
     "L11.5 9.3 M11.5 13.7 L11.5 14.7 M8.7 9.9 L9.6 10.4 M13.4 12.6 L14.3 13.1 M8.7 13.1 L9.6 12.6 M13.4 10.4 "
     "L14.3 "
     "9.9"},
    // Records
    {"WPI_TOSTART", "M3.5 3.5 L3.5 12.5 M12 3.5 L7 8 L12 12.5"},
    {"WPI_PREV", "M10.5 3.5 L5.5 8 L10.5 12.5"},
    {"WPI_NEXT", "M5.5 3.5 L10.5 8 L5.5 12.5"},
    {"WPI_TOEND", "M12.5 3.5 L12.5 12.5 M4 3.5 L9 8 L4 12.5"},
    // Editing
    {"WPI_SelAll", "P0.25 R1.5 1.5 13 13 1 F P1 M4.5 4.5 L11.5 4.5 M4.5 7.5 L11.5 7.5 M4.5 10.5 L9.5 10.5"},
    {"WPI_HideSel", "P0.3 R1.5 1.5 13 13 1 P1 M4.5 4.5 L11.5 4.5 M4.5 7.5 L11.5 7.5 M4.5 10.5 L9.5 10.5"},
    {"WPI_REPLACE",
     "R1.5 1.5 5 5 1 R9.5 9.5 5 5 1 F M9 3.5 L12.5 3.5 L12.5 7 M10.8 5.5 L12.5 7.2 L14.2 5.5 M7 12.5 L3.5 12.5 "
     "L3.5 "
     "9 M1.8 10.5 L3.5 8.8 L5.2 10.5"},
    {"WPI_SPELL", "M1.5 10 L5 1.5 L8.5 10 M2.8 7.5 L7.2 7.5 W1.4 M6.5 12 L9 14.5 L14.5 8"},
    // Tables and borders
    {"WPI_SELROW", kNineCells + "R1.5 5.5 12 4 0 F"},
    {"WPI_SELCOL", kNineCells + "R5.5 1.5 4 12 0 F"},
    {"WPI_INSROW", kRow + "M7.5 9 L7.5 14 M5 11.5 L10 11.5"},
    {"WPI_DELROW", kRow + "M5.5 9.5 L9.5 13.5 M9.5 9.5 L5.5 13.5"},
    {"WPI_INSCOL", kColumn + "M11.5 5 L11.5 10 M9 7.5 L14 7.5"},
    {"WPI_DELCOL", kColumn + "M9.5 5.5 L13.5 9.5 M13.5 5.5 L9.5 9.5"},
    {"WPI_SPLITCELL", "P0.4 R0.5 2.5 14 11 0 P1 M7.5 2.5 L7.5 13.5 M4.8 6 L2.8 8 L4.8 10 M10.2 6 L12.2 8 L10.2 10"},
    {"WPI_COMBINECELL", "P0.4 R0.5 2.5 14 11 0 P1 M2 8 L6 8 M4 6 L6 8 L4 10 M13 8 L9 8 M11 6 L9 8 L11 10"},
    {"WPI_BOFF", kFourCells},
    {"WPI_BON", kFourCells + "R1.5 1.5 12 12 0 M7.5 1.5 L7.5 13.5 M1.5 7.5 L13.5 7.5"},
    {"WPI_BINNER", kFourCells + "M7.5 1.5 L7.5 13.5 M1.5 7.5 L13.5 7.5"},
    {"WPI_BOUTER", kFourCells + "R1.5 1.5 12 12 0"},
    {"WPI_BLEFT", kFourCells + "M1.5 1.5 L1.5 13.5"},
    {"WPI_BRIGHT", kFourCells + "M13.5 1.5 L13.5 13.5"},
    {"WPI_BTOP", kFourCells + "M1.5 1.5 L13.5 1.5"},
    {"WPI_BBOTTOM", kFourCells + "M1.5 13.5 L13.5 13.5"},
    // Paragraphs
    {"WPI_BULLETS", kListLines + "D2.5 3.5 1.3 D2.5 8.5 1.3 D2.5 13.5 1.3"},
    {"WPI_NUMBERS", kListLines + "W1 M1.3 2.4 L2.5 1.5 L2.5 6.5 M1 10.6 C1.4 8.8 4.8 9.6 3.4 11.8 L1 14.5 L4 14.5"},
    {"WPI_INCINDENT", kIndentedLines + "M2 5.8 L5 8 L2 10.2 Z F"},
    {"WPI_DECINDENT", kIndentedLines + "M5 5.8 L2 8 L5 10.2 Z F"},
    {"WPI_PARPROTECT",
     "M1.5 2.5 L14.5 2.5 M1.5 6.5 L6.5 6.5 M1.5 10.5 L5.5 10.5 R8.5 9.5 6 5 0.5 M9.7 9.5 L9.7 7.5 C9.7 5 13.3 5 "
     "13.3 "
     "7.5 L13.3 9.5"},
    {"WPI_PARKEEP", "M4 1.5 L1.5 1.5 L1.5 13.5 L4 13.5 M5.5 4.5 L14.5 4.5 M5.5 7.5 L14.5 7.5 M5.5 10.5 L11.5 10.5"},
};

}  // namespace

TBitmap ToolBarPicture(const std::string& name) {
  for (const IconPicture& picture : kDrawn) {
    if (SameText(name, picture.name)) return DrawnGlyph(picture.drawing.c_str());
  }
  for (const IconPicture& picture : kShared) {
    if (SameText(name, picture.name)) return NamedGlyph(picture.drawing);
  }
  return NamedGlyph(name);
}

}  // namespace quillbox::wp
