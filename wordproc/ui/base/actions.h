#pragma once

#include <cstdint>

namespace quillbox::wp {

// What a tool reports to the editor, and the editor to its tools. Who has dealt with it sets None.
enum class TWpSelNr : std::uint8_t {
  None = 0,
  FontName = 1,
  FontSize = 2,
  FontColor = 3,  // colours are indexes of the document's table
  BackgroundColor = 4,
  ParagraphStyle = 5,  // the editor takes it as StyleName
  IconPressed = 6,
  IconReleased = 7,
  ParagraphColor = 10,
  Alignment = 11,
  StyleName = 12,
};

// An action is a group and a number from 1 within it.
inline constexpr int kStyleGroup = 0x100;
inline constexpr int kAlignGroup = 0x200;
inline constexpr int kEditGroup = 0x300;
inline constexpr int kFileGroup = 0x400;
inline constexpr int kViewGroup = 0x500;
inline constexpr int kDataGroup = 0x600;
inline constexpr int kParagraphGroup = 0x700;
inline constexpr int kTableGroup = 0x800;
inline constexpr int kOutlineActionGroup = 0x900;
inline constexpr int kInsertGroup = 0xA00;
inline constexpr int kListBoxGroup = 0xB00;

// Both in one value.
// clang-format off
enum TWPAction : int {
  wpaNorm = kStyleGroup + 1, wpaBold, wpaItalic, wpaUnderline, wpaHyperlinkStyle, wpaStrikeout, wpaSuperscript,
  wpaSubscript, wpaHidden, wpaRTFCode, wpaProtected, wpaUppercase,

  wpaLeft = kAlignGroup + 1, wpaRight, wpaJustified, wpaCenter,

  wpaCopy = kEditGroup + 1, wpaCut, wpaPaste, wpaSellAll, wpaHideSelection, wpaSearch, wpaReplace, wpaSpellcheck,
  wpaUndo, wpaFindNext, wpaDeleteText, wpaRedo, wpaSpellAsYouGo, wpaStartThesaurus,

  wpaExit = kFileGroup + 1, wpaNew, wpaOpen, wpaSave, wpaClose,

  wpaPrint = kViewGroup + 1, wpaPrinterSetup, wpaFitWidth, wpaFitHeight, wpaZoomIn, wpaZoomOut, wpaNextPage,
  wpaPriorPage, wpaPrintDialog,

  wpaNext = kDataGroup + 1, wpaBack, wpaAdd, wpaDelete, wpaEdit, wpaCancel, wpaToStart, wpaToEnd, wpaOK,

  wpaParProtect = kParagraphGroup + 1, wpaParKeep,

  wpaCreateTable = kTableGroup + 1, wpaBAllOff, wpaBLeft, wpaBTop, wpaBBottom, wpaBRight, wpaSelectRow, wpaInsRow,
  wpaDelRow, wpaDelCol, wpaInsCol, wpaSelectColumn, wpaSplitCells, wpaCombineCell, wpaBAllOn, wpaBInner, wpaBOuter,

  wpaBullets = kOutlineActionGroup + 1, wpaNumbers, wpaIncIndent, wpaDecIndent, wpaIsOutline, wpaOutlineUp,
  wpaOutlineDown,

  wpaInsertNumber = kInsertGroup + 1, wapInsertField, wpaEditHyperlink,
};
// clang-format on

constexpr int GroupOf(TWPAction action) { return action & 0xFF00; }
constexpr int NumberOf(TWPAction action) { return action & 0xFF; }
constexpr TWPAction ActionOf(int group, int number) {
  return static_cast<TWPAction>((group & 0xFF00) | (number & 0xFF));
}

}  // namespace quillbox::wp
