#pragma once

#include <array>
#include <string>
#include <vector>

#include "platform/ui/pictures.h"
#include "wordproc/document/defs/enum_set.h"

namespace quillbox::wp {

// Together they are the rows of WPToolBarIcons, in this order.
// clang-format off
enum TwpTbIcon : std::uint8_t {
  SelNormal, SelBold, SelItalic, SelUnder, SelSuper, SelSub, SelStrikeOut, SelHyperLink, SelHidden,
  SelProtected, SelRTFCode, SelLeft, SelCenter, SelBlock, SelRight,
};
enum TwpTbIcon2 : std::uint8_t {
  SelNew, SelOpen, SelSave, SelClose, SelExit, SelFitWidth, SelFitHeight, SelZoomOut, SelZoomIn, SelPriorPage,
  SelNextPage, SelPrint, SelPrintSetup,
};
enum TwpTbIcon3 : std::uint8_t {
  SelToStart, SelPrev, SelNext, SelToEnd, SelAdd, SelDel, SelEdit, SelCancel, SelPost,
};
enum TwpTbIcon4 : std::uint8_t {
  SelUndo, SelRedo, SelSelAll, SelHideSel, SelDeleteText, SelCut, SelCopy, SelPaste, SelFind, SelReplace,
  SelSpellCheck,
};
enum TwpTbIcon5 : std::uint8_t {
  SelCreateTable, SelSelRow, SelInsRow, SelDelRow, SelInsCol, SelDelCol, SelSelCol, SelSplitCell,
  SelCombineCell, SelBAllOff, SelBAllOn, SelBInner, SelBOuter, SelBLeft, SelBRight, SelBTop, SelBBottom,
};
enum TwpTbIcon6 : std::uint8_t {
  SelBullets, SelNumbers, SelNextLevel, SelPriorLevel, SelParProtect, SelParKeep,
};
// clang-format on
using TwpTbIcons = EnumSet<TwpTbIcon>;
using TwpTbIcons2 = EnumSet<TwpTbIcon2>;
using TwpTbIcons3 = EnumSet<TwpTbIcon3>;
using TwpTbIcons4 = EnumSet<TwpTbIcon4>;
using TwpTbIcons5 = EnumSet<TwpTbIcon5>;
using TwpTbIcons6 = EnumSet<TwpTbIcon6>;

struct TTbBtnSty {
  const char* name;  // of its picture
  int group;
  int number;
};
extern const std::array<TTbBtnSty, 71> WPToolBarIcons;

// Which icons a toolbar shows.
struct IconChoice {
  TwpTbIcons Status{SelBold, SelItalic, SelUnder, SelLeft, SelRight, SelBlock, SelCenter};
  TwpTbIcons2 Action{SelPrint, SelPrintSetup};
  TwpTbIcons3 Database{};
  TwpTbIcons4 Edit{SelCopy, SelCut, SelPaste, SelFind, SelReplace};
  TwpTbIcons5 Table{};
  TwpTbIcons6 Outline{};

  std::vector<TTbBtnSty> Rows() const;
};

// By the name in the table, or one of NamedGlyph. Empty for an unknown one.
TBitmap ToolBarPicture(const std::string& name);

}  // namespace quillbox::wp
