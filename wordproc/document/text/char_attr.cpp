#include "wordproc/document/text/char_attr.h"

#include <algorithm>

namespace quillbox::wp {
namespace {

constexpr WrtStyle kConcealing{afsHidden, afsIsRTFCode};
constexpr WrtStyle kChoosable{afsBold, afsItalic,    afsHyperLink, afsSuper,
                              afsSub,  afsUnderline, afsStrikeOut, afsBookmark};
constexpr WrtStyle kFontStyles{afsBold, afsItalic, afsUnderline, afsStrikeOut};

void ApplySize(TWPCharAttrRecord& attr, AttrChanges mask, int size) {
  if (mask.Has(AttrChange::SizeUp) && !mask.Has(AttrChange::Size))
    size = std::min(attr.Size + size, UINT8_MAX);
  else if (mask.Has(AttrChange::SizeDown) && !mask.Has(AttrChange::Size))
    size = std::max(attr.Size - size, 1);
  else if (!mask.Has(AttrChange::Size))
    return;
  attr.Size = static_cast<std::uint8_t>(size);
  attr.Style.Add(afsParStyleSize);
}

void ApplyColors(TWPCharAttrRecord& attr, AttrChanges mask, const TWPCharAttrRecord& source) {
  if (mask.Has(AttrChange::Color)) {
    attr.Color = source.Color;
    attr.Style.Add(afsParStyleColor);
  }
  if (mask.Has(AttrChange::BGColor)) {
    attr.BGColor = source.BGColor;
    attr.Style.Add(afsParStyleBGColor);
  }
}

void ApplyPackedColors(TWPCharAttrRecord& attr, AttrChanges mask, const TWPCharAttrRecord& source) {
  const int halves = (mask.Has(AttrChange::Color) ? 0x0F : 0) | (mask.Has(AttrChange::BGColor) ? 0xF0 : 0);
  attr.Color = static_cast<std::uint8_t>((attr.Color & ~halves) | (source.Color & halves));
}

void ApplyStyles(WrtStyle& style, AttrChanges mask, WrtStyle source) {
  if (mask.Has(AttrChange::AddStyle)) style |= source;
  if (mask.Has(AttrChange::RemoveStyle)) style -= source;
  if (mask.HasAny({AttrChange::AddStyle, AttrChange::RemoveStyle})) {
    if (source.Has(afsBold)) style.Add(afsParStyleBold);
    if (source.Has(afsItalic)) style.Add(afsParStyleItalic);
    if (source.Has(afsUnderline)) style.Add(afsParStyleUnderline);
  }
  if (mask.Has(AttrChange::SetStyle)) style.Take(kChoosable | kConcealing, source);
  if (mask.Has(AttrChange::SetStyleKeepHidden)) {
    style.Take(kChoosable, source);
    style |= source & kConcealing;
  }
  if (mask.Has(AttrChange::SetFontStyle)) style = (style - kFontStyles) | source;
  if (style.HasAny({afsSuper, afsIsFootnote})) style.Remove(afsSub);
}

}  // namespace

void ApplyAttrByMask(TWPCharAttrRecord& attr, AttrChanges mask, const TWPCharAttrRecord& source,
                     bool full_color_mode) {
  if (mask.Has(AttrChange::Font)) {
    attr.Font = source.Font;
    attr.Style.Add(afsParStyleFont);
  }
  ApplySize(attr, mask, source.Size);
  if (full_color_mode)
    ApplyColors(attr, mask, source);
  else
    ApplyPackedColors(attr, mask, source);
  ApplyStyles(attr.Style, mask, source.Style);
  if (source.Obj != 0 && !attr.Style.HasAny(kReferringStyles)) attr.Obj = source.Obj;
}

}  // namespace quillbox::wp
