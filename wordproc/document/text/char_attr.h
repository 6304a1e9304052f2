#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "wordproc/document/defs/enum_set.h"

namespace quillbox::wp {

// clang-format off
enum TOneWrtStyle : std::uint8_t {
  afsBold, afsItalic, afsHyperLink, afsSuper, afsSub, afsProtected, afsIsFootnote, afsIsInsertpoint,
  afsAutomatic, afsUnderline, afsStrikeOut, afsHidden, afsIsRTFCode, afsDelete, afsUserdefined, afsBookmark,
  afsMisSpelled, afsIsObject, afsHyphen, afsWasChecked, afsUppercaseStyle, afsHotStyle,
  // The character sets this attribute itself; its paragraph style leaves it alone.
  afsParStyleBold, afsParStyleItalic, afsParStyleUnderline, afsParStyleFont, afsParStyleSize, afsParStyleColor,
  afsParStyleBGColor,
  afsDBCSOne, afsDBCSTwo,
};
// clang-format on
using WrtStyle = EnumSet<TOneWrtStyle>;

// With one of these a character stands for an entry of a list, whose number is in `Obj`.
inline constexpr WrtStyle kReferringStyles{afsIsObject, afsIsFootnote, afsIsInsertpoint, afsAutomatic};

// The look of characters. It holds no measures: those are the layout's.
struct TWPCharAttrRecord {
  WrtStyle Style;
  std::int32_t Obj = 0;      // afsIsObject: reference; afsIsFootnote: footnote; else insert point
  std::uint8_t Color = 0;    // index of the colour table; see FullColorMode
  std::uint8_t BGColor = 0;  // likewise; 0 is none
  std::uint8_t Font = 0;     // slot of the font table
  std::uint8_t Size = 0;     // points

  friend bool operator==(const TWPCharAttrRecord&, const TWPCharAttrRecord&) = default;
};

// The same look for ordinary text, which stands for no entry.
constexpr TWPCharAttrRecord WithoutReference(TWPCharAttrRecord attr) {
  if (attr.Style.HasAny(kReferringStyles)) attr.Obj = 0;
  attr.Style -= kReferringStyles;
  return attr;
}

// The character attributes that a paragraph style can define.
enum class CharAttr : std::uint8_t { Bold, Italic, Underline, Font, Size, FontColor, FontBGColor };
using CharAttrs = EnumSet<CharAttr>;
inline constexpr std::array<std::string_view, 7> kCharAttrNames = {"Bold", "Italic",    "Underline",  "Font",
                                                                   "Size", "FontColor", "FontBGColor"};
constexpr TOneWrtStyle OverrideBitOf(CharAttr attr) {
  return static_cast<TOneWrtStyle>(afsParStyleBold + static_cast<int>(attr));
}

// What ApplyAttrByMask takes from the source. AttrChanges::FromBits(64) is {AddStyle}.
enum class AttrChange : std::uint8_t {
  Font,                // 1
  Size,                // 2
  SizeUp,              // 4
  SizeDown,            // 8
  Color,               // 16
  BGColor,             // 32
  AddStyle,            // 64
  SetStyle,            // 128: the styles that a user can choose
  SetStyleKeepHidden,  // 256: the same, but hidden text stays hidden
  SetFontStyle,        // 512: bold, italic, underline and strike-out go, the source's come
  RemoveStyle,         // 1024
};
using AttrChanges = EnumSet<AttrChange>;
void ApplyAttrByMask(TWPCharAttrRecord& attr, AttrChanges mask, const TWPCharAttrRecord& source,
                     bool full_color_mode);

}  // namespace quillbox::wp
