#include "wordproc/ui/toolbar/icons.h"

namespace quillbox::wp {

const std::array<TTbBtnSty, 71> WPToolBarIcons{{
    {"WPI_NORMAL", 0x100, 1},      {"WPI_BOLD", 0x100, 2},       {"WPI_ITALIC", 0x100, 3},
    {"WPI_UNDER", 0x100, 4},       {"WPI_SUPER", 0x100, 7},      {"WPI_SUB", 0x100, 8},
    {"WPI_STRIKEOUT", 0x100, 6},   {"WPI_HYPERLINK", 0x100, 5},  {"WPI_HIDDEN", 0x100, 9},
    {"WPI_PROTECTED", 0x100, 11},  {"WPI_RTFCODE", 0x100, 10},   {"WPI_LEFT", 0x200, 1},
    {"WPI_CENTER", 0x200, 4},      {"WPI_JUSTIFIED", 0x200, 3},  {"WPI_RIGHT", 0x200, 2},
    {"WPI_New", 0x400, 2},         {"WPI_OPEN", 0x400, 3},       {"WPI_SAVE", 0x400, 4},
    {"WPI_CLOSE", 0x400, 5},       {"WPI_EXIT", 0x400, 1},       {"WPI_FITWIDTH", 0x500, 3},
    {"WPI_FITHEIGHT", 0x500, 4},   {"WPI_ZOOMOUT", 0x500, 6},    {"WPI_ZOOMIN", 0x500, 5},
    {"WPI_PRIORPAGE", 0x500, 8},   {"WPI_NEXTPAGE", 0x500, 7},   {"WPI_PRINT", 0x500, 1},
    {"WPI_PRINTSETUP", 0x500, 2},  {"WPI_TOSTART", 0x600, 7},    {"WPI_PREV", 0x600, 2},
    {"WPI_NEXT", 0x600, 1},        {"WPI_TOEND", 0x600, 8},      {"WPI_ADD", 0x600, 3},
    {"WPI_DEL", 0x600, 4},         {"WPI_EDIT", 0x600, 5},       {"WPI_CANCEL", 0x600, 6},
    {"WPI_POST", 0x600, 9},        {"WPI_UNDO", 0x300, 9},       {"WPI_REDO", 0x300, 12},
    {"WPI_SelAll", 0x300, 4},      {"WPI_HideSel", 0x300, 5},    {"WPI_DELTETETEXT", 0x300, 11},
    {"WPI_CUT", 0x300, 2},         {"WPI_COPY", 0x300, 1},       {"WPI_PASTE", 0x300, 3},
    {"WPI_FIND", 0x300, 6},        {"WPI_REPLACE", 0x300, 7},    {"WPI_SPELL", 0x300, 8},
    {"WPI_CREATETABLE", 0x800, 1}, {"WPI_SELROW", 0x800, 7},     {"WPI_INSROW", 0x800, 8},
    {"WPI_DELROW", 0x800, 9},      {"WPI_INSCOL", 0x800, 11},    {"WPI_DELCOL", 0x800, 10},
    {"WPI_SELCOL", 0x800, 12},     {"WPI_SPLITCELL", 0x800, 13}, {"WPI_COMBINECELL", 0x800, 14},
    {"WPI_BOFF", 0x800, 2},        {"WPI_BON", 0x800, 15},       {"WPI_BINNER", 0x800, 16},
    {"WPI_BOUTER", 0x800, 17},     {"WPI_BLEFT", 0x800, 3},      {"WPI_BRIGHT", 0x800, 6},
    {"WPI_BTOP", 0x800, 4},        {"WPI_BBOTTOM", 0x800, 5},    {"WPI_BULLETS", 0x900, 1},
    {"WPI_NUMBERS", 0x900, 2},     {"WPI_INCINDENT", 0x900, 3},  {"WPI_DECINDENT", 0x900, 4},
    {"WPI_PARPROTECT", 0x700, 1},  {"WPI_PARKEEP", 0x700, 2},
}};

std::vector<TTbBtnSty> IconChoice::Rows() const {
  std::vector<TTbBtnSty> rows;
  size_t row = 0;
  const auto take = [&](auto set, auto last) {
    for (int element = 0; element <= last; ++element, ++row) {
      if (set.Has(static_cast<decltype(last)>(element))) rows.push_back(WPToolBarIcons[row]);
    }
  };
  take(Status, SelRight);
  take(Action, SelPrintSetup);
  take(Database, SelPost);
  take(Edit, SelSpellCheck);
  take(Table, SelBBottom);
  take(Outline, SelParKeep);
  return rows;
}

}  // namespace quillbox::wp
