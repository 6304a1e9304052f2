// What the popup button publishes.
#include "controls/el/buttons/popup_button.h"
#include "controls/el/tools/value_names.h"
#include "platform/base/reference_property.h"

namespace quillbox::el {
namespace {

using T = TCustomElPopupButton;

void PublishBehaviour(ClassTable<T>& table) {
  table.Field<bool>("Cancel", &T::Cancel, false)
      .Field<int>("ModalResult", &T::ModalResult, std::int64_t{mrNone})
      .Field("IsSwitch", &T::IsSwitch, false)
      .Property("GroupIndex", &T::GetGroupIndex, &T::SetGroupIndex, std::int64_t{0})
      .Property("AllowAllUp", &T::GetAllowAllUp, &T::SetAllowAllUp, false)
      .Property("Down", &T::GetDown, &T::SetDown, false)
      .Property("UseArrow", &T::GetUseArrow, &T::SetUseArrow, false)
      .Add(Reference<T, TPopupMenu>("PullDownMenu", &T::GetPullDownMenu, &T::SetPullDownMenu))
      .Enumeration("PopupPlace", {"ppDown", "ppRight", "ppTop"}, &T::PopupPlace, ppDown)
      .Field("DisableAutoPopup", &T::DisableAutoPopup, false)
      .Add(ReferenceField("SoundMap", &T::SoundMap))
      .Field("DownSound", &T::DownSound)
      .Field("UpSound", &T::UpSound)
      .Field("ClickSound", &T::ClickSound)
      .Field("ArrowClickSound", &T::ArrowClickSound);
}

void PublishContent(ClassTable<T>& table) {
  table.Object("Glyph", &T::Glyph)
      .Property("NumGlyphs", &T::GetNumGlyphs, &T::SetNumGlyphs)
      .Object("Icon", &T::Icon)
      .Property("UseIcon", &T::GetUseIcon, &T::SetUseIcon, false)
      .Add(Reference<T, TImageList>("Images", &T::GetImages, &T::SetImages))
      .Add(Reference<T, TImageList>("HotImages", &T::GetHotImages, &T::SetHotImages))
      .Add(Reference<T, TImageList>("DownImages", &T::GetDownImages, &T::SetDownImages))
      .Add(Reference<T, TImageList>("DisabledImages", &T::GetDisabledImages, &T::SetDisabledImages))
      .Property("ImageIndex", &T::GetImageIndex, &T::SetImageIndex, std::int64_t{-1})
      .Property("UseImageList", &T::GetUseImageList, &T::SetUseImageList, false)
      .Property("ImageIsAlphaBlended", &T::GetImageIsAlphaBlended, &T::SetImageIsAlphaBlended, false)
      .Enumeration("Layout", {"blGlyphLeft", "blGlyphRight", "blGlyphTop", "blGlyphBottom"}, &T::GetLayout,
                   &T::SetLayout, blGlyphLeft)
      .Property("Margin", &T::GetMargin, &T::SetMargin, std::int64_t{-1})
      .Property("Spacing", &T::GetSpacing, &T::SetSpacing, std::int64_t{4})
      .Enumeration("Alignment", AlignmentNames(), &T::GetAlignment, &T::SetAlignment, taCenter)
      .Property("AdjustSpaceForGlyph", &T::GetAdjustSpaceForGlyph, &T::SetAdjustSpaceForGlyph, true)
      .Property("ShowGlyph", &T::GetShowGlyph, &T::SetShowGlyph, true)
      .Property("ShowText", &T::GetShowText, &T::SetShowText, true)
      .Property("IsHTML", &T::GetIsHTML, &T::SetIsHTML, false)
      .Property("LinkColor", &T::GetLinkColor, &T::SetLinkColor, std::int64_t{clBlue})
      .Set("LinkStyle", FontStyleNames(), &T::GetLinkStyle, &T::SetLinkStyle, fsUnderline)
      .Add(ReferenceField("LinkPopupMenu", &T::LinkPopupMenu));
}

void PublishLook(ClassTable<T>& table) {
  const auto own_shadows = [](const T& b) { return b.GetShadowsUseCustom() && !b.GetShadowFollowsColor(); };
  table.Object("Background", &T::Background)
      .Object("DownBackground", &T::DownBackground)
      .Property("BackgroundDrawBorder", &T::GetBackgroundDrawBorder, &T::SetBackgroundDrawBorder, false)
      .Add(Reference<T, TCustomElImageForm>("ImageForm", &T::GetImageForm, &T::SetImageForm))
      .Property("Flat", &T::GetFlat, &T::SetFlat, false)
      .Property("ThinFrame", &T::GetThinFrame, &T::SetThinFrame, false)
      .Property("OldStyled", &T::GetOldStyled, &T::SetOldStyled, false)
      .Property("ShowBorder", &T::GetShowBorder, &T::SetShowBorder, true)
      .Property("ShowFocus", &T::GetShowFocus, &T::SetShowFocus, true)
      .Property("DrawDefaultFrame", &T::GetDrawDefaultFrame, &T::SetDrawDefaultFrame)
      .Property("DrawFocusFrame", &T::GetDrawFocusFrame, &T::SetDrawFocusFrame, false)
      .Property("ShadowFollowsColor", &T::GetShadowFollowsColor, &T::SetShadowFollowsColor, true)
      .Property("ShadowsUseCustom", &T::GetShadowsUseCustom, &T::SetShadowsUseCustom, false)
      .Property("ShadowBtnHighlight", &T::GetShadowBtnHighlight, &T::SetShadowBtnHighlight)
      .StoredIf(own_shadows)
      .Property("ShadowBtnShadow", &T::GetShadowBtnShadow, &T::SetShadowBtnShadow)
      .StoredIf(own_shadows)
      .Property("ShadowBtnDkShadow", &T::GetShadowBtnDkShadow, &T::SetShadowBtnDkShadow)
      .StoredIf(own_shadows);
}

}  // namespace

const ClassInfo& TCustomElPopupButton::Info() {
  static const ClassInfo info = [] {
    ClassTable<T> table("TElPopupButton", TElButtonControl::Info());
    PublishBehaviour(table);
    PublishContent(table);
    PublishLook(table);
    return table;
  }();
  return info;
}
const ClassInfo& TCustomElPopupButton::Class() const { return Info(); }

}  // namespace quillbox::el
