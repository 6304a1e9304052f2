#pragma once

#include <array>
#include <bitset>
#include <cstdint>
#include <string>
#include <string_view>

#include "wordproc/document/defs/options.h"

namespace quillbox::wp {

inline constexpr int kSingleSpacing = 240;  // of parMultSpacing

enum ParFlag : std::uint8_t {
  parNewPage = 0,
  parProtected = 1,
  parMultSpacing = 3,  // SpaceBetween is a multiple, in 240ths
  parCellSelected = 5,
  parKeepTogether = 6,
  parKeepWithNext = 7,
  parNoWrap = 8,
  parCellHasPrev = 9,   // a cell of the same row precedes
  parCellHasNext = 10,  // a cell of the same row follows
  parIsCell = 11,
  parIsOutline = 12,
  parNoParLines = 13,
  parMergeStart = 17,
  parMergeEnd = 18,
  parHidden = 19,
  parTableOfContents = 20,
  parRightToLeft = 21,
  parNoFirstIndent = 22,  // the first line begins like the others
  parHasDeleted = 23,     // characters with afsDelete wait for their removal
  parCellVertCenter = 26,
  parCellVertBottom = 27,
  parCollapsed = 29,      // hidden inside a closed outline
  parOutlineClosed = 30,  // the outline below it is closed
  parOutlineBreak = 32,   // numbering levels restart here
  // For layout and painting alone.
  parKeepLineLengths = 33,
  parUniformAttr = 34,
  parJustifyLastLine = 35,
  parWrapOnce = 36,
  parBarTabs = 37,
  parNumberInMargin = 38,
  parGrayCell = 39,
};
using ParFlagSet = EnumSet<ParFlag, std::uint64_t>;
inline constexpr ParFlagSet kCellFlags{parIsCell, parCellHasPrev, parCellHasNext};

enum class Border : std::uint8_t {
  On = 0,
  EndOfGroup = 1,  // the frame closes below this paragraph; cells always have it
  Top = 2,
  Bottom = 3,
  Left = 4,
  Right = 5,
  Box = 6,  // all four sides
  Double = 7,
  Dotted = 8,
  Hairline = 9,
  Bar = 10,
  Shadow = 11,
  BetweenRows = 14,
};
using BorderSet = EnumSet<Border, std::uint16_t>;
inline constexpr BorderSet kBorderSides{Border::Top, Border::Bottom, Border::Left, Border::Right};

struct ParBorders {
  BorderSet BrdLines;
  std::uint8_t BrdWidth = 0;               // twips
  std::array<std::uint8_t, 4> BrdColor{};  // left, top, right, bottom
  std::uint8_t BrdSpace = 0;               // to the text, in units of 20 twips

  friend bool operator==(const ParBorders&, const ParBorders&) = default;
};

// The paragraph attributes that a style can define and a paragraph can set itself.
// clang-format off
enum class ParAttr : std::uint8_t {
  IndentLeft, IndentRight, IndentFirst, SpaceBefore, MultSpaceBetween, SpaceBetween, SpaceAfter, BrdLines,
  BrdWidth, BrdColor, Align, Color, Shading, Tabs, Number, NumLevel, IsOutline, BrdSpace, KeepTogether,
  KeepWithNext,
};
inline constexpr std::array<std::string_view, 20> kParAttrNames = {
    "IndentLeft", "IndentRight", "IndentFirst", "SpaceBefore", "MultSpaceBetween", "SpaceBetween", "SpaceAfter",
    "BrdLines", "BrdWidth", "BrdColor", "Align", "Color", "Shading", "Tabs", "Number", "NumLevel", "IsOutline",
    "BrdSpace", "KeepTogther", "KeepWithNext"};
// clang-format on
using ParAttrs = EnumSet<ParAttr>;

inline constexpr int kTabSlots = 128;
using TabSet = std::bitset<kTabSlots>;  // bit i: slot i of the header's tab table applies

// The format of a paragraph: a plain value that is copied as a whole.
struct ParProperties : ParBorders {
  int IndentFirst = 0;  // from IndentLeft; negative hangs out
  int IndentLeft = 0;
  int IndentRight = 0;
  int SpaceBefore = 0;
  int SpaceAfter = 0;
  int SpaceBetween = 0;
  int Number = 0;             // numbering style; 0 none
  int NumberStart = 0;        // 1 or more: the numbering restarts with it
  std::uint8_t NumLevel = 0;  // 1..9 inside a numbering group
  std::uint8_t Color = 0;     // of the shading
  std::uint8_t Shading = 0;   // percent
  TParAlign Align = paralLeft;
  int StyleNo = 0;       // paragraph style, from 1; 0 none
  int ParId = 0;         // the application's
  ParAttrs AttrMask;     // set by the paragraph itself, not taken from its style
  int OutlineLevel = 0;  // 0 at the top, negative below
  TabSet Tabs;
  ParFlagSet ParFlags;

  ParBorders& Borders() { return *this; }
  const ParBorders& Borders() const { return *this; }
  bool Has(ParFlag flag) const { return ParFlags.Has(flag); }
  bool IsCell() const { return Has(parIsCell); }
  bool IsDisplayable() const { return !ParFlags.HasAny({parHidden, parCollapsed}); }

  friend bool operator==(const ParProperties&, const ParProperties&) = default;
};

inline constexpr int kRowWidth = 255;  // cells measure in 255ths of their table's width

// What a table cell has besides the properties of its paragraph.
struct TWPCell {
  std::uint8_t Width = 0;
  std::uint8_t Left = 0;
  std::uint8_t CellFlags = 0;  // low half: columns spanned - 1; high half: rows spanned - 1, 15 covered
  int WidthSpec = 0;           // from HTML: negative a percentage, positive pixels
  int CellFormat = 0;          // the application's
  int TableNo = 0;
  std::array<std::uint16_t, 4> Padding{};  // twips to the text: left, top, right, bottom
  std::string CellName;
  std::string CellCommand;

  bool IsLocked() const { return (CellFlags & 0xF0) == 0xF0; }  // covered by a cell above: no typing
  friend bool operator==(const TWPCell&, const TWPCell&) = default;
};

}  // namespace quillbox::wp
