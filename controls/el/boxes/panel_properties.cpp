// What the panel publishes.
#include "controls/el/boxes/panel.h"
#include "controls/el/tools/value_names.h"
#include "platform/base/reference_property.h"

namespace quillbox::el {
namespace {

std::vector<std::string> BevelNames() { return {"bvNone", "bvLowered", "bvRaised"}; }

}  // namespace

const ClassInfo& TCustomElPanel::PublishedHandle::Class() const {
  using T = PublishedHandle;
  using H = TElPanelGrabHandle;
  static const ClassInfo info =
      ClassTable<T>("TElPanelGrabHandle", TPersistent::Info())
          .Property("Enabled", &T::Get<bool, &H::Enabled>, &T::Set<bool, &H::Enabled>, false)
          .Property("Visible", &T::Get<bool, &H::Visible>, &T::Set<bool, &H::Visible>, false)
          .Property("Size", &T::Get<int, &H::Size>, &T::Set<int, &H::Size>, std::int64_t{0})
          .Enumeration("Kind", {"ghkNone", "ghkMove", "ghkResize", "ghkMoveParent"},
                       &T::Get<TElPanelGrabHandleKind, &H::Kind>, &T::Set<TElPanelGrabHandleKind, &H::Kind>,
                       ghkNone)
          .Enumeration("BevelKind", BevelNames(), &T::Get<TPanelBevel, &H::BevelKind>,
                       &T::Set<TPanelBevel, &H::BevelKind>, bvNone);
  return info;
}

void TCustomElPanel::PublishedHandle::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const PublishedHandle*>(&source);
  if (!other) return TPersistent::Assign(source);
  panel_.Reframe(handle_, other->handle_);
}

const ClassInfo& TCustomElPanel::Info() {
  using T = TCustomElPanel;
  static const ClassInfo info =
      ClassTable<T>("TElPanel", TCustomControl::Info())
          .Object("Background", &T::Background)
          .Enumeration("BackgroundType", BackgroundTypeNames(), &T::GetBackgroundType, &T::SetBackgroundType,
                       bgtColorFill)
          .Property("GradientStartColor", &T::GetGradientStartColor, &T::SetGradientStartColor)
          .Property("GradientEndColor", &T::GetGradientEndColor, &T::SetGradientEndColor)
          .Property("GradientSteps", &T::GetGradientSteps, &T::SetGradientSteps, std::int64_t{16})
          .Add(Reference<T, TCustomElImageForm>("ImageForm", &T::GetImageForm, &T::SetImageForm))
          .Property("AlphaLevel", &T::GetAlphaLevel, &T::SetAlphaLevel, std::int64_t{0})
          .Enumeration("Alignment", AlignmentNames(), &T::GetAlignment, &T::SetAlignment, taCenter)
          .Enumeration("Layout", {"tlTop", "tlCenter", "tlBottom"}, &T::GetLayout, &T::SetLayout, tlCenter)
          .Enumeration("BevelInner", BevelNames(), &T::GetBevelInner, &T::SetBevelInner, bvNone)
          .Enumeration("BevelOuter", BevelNames(), &T::GetBevelOuter, &T::SetBevelOuter, bvRaised)
          .Property("BevelWidth", &T::GetBevelWidth, &T::SetBevelWidth, std::int64_t{1})
          .Field("BevelSpaceColor", &T::BevelSpaceColor, std::int64_t{clBtnFace})
          .Enumeration("BorderStyle", {"bsNone", "bsSingle"}, &T::GetBorderStyle, &T::SetBorderStyle, bsNone)
          .Property("BorderWidth", &T::GetBorderWidth, &T::SetBorderWidth, std::int64_t{0})
          .Object("LeftGrabHandle", &T::Published<kLeft>)
          .Object("RightGrabHandle", &T::Published<kRight>)
          .Object("TopGrabHandle", &T::Published<kTop>)
          .Object("BottomGrabHandle", &T::Published<kBottom>)
          .Field("Locked", &T::Locked, false)
          .Property("MouseCapture", &T::GetMouseCapture, &T::SetMouseCapture)
          .NeverStored()
          .Property("OwnerDraw", &T::GetOwnerDraw, &T::SetOwnerDraw, false)
          .Property("AlwaysPaintBackground", &T::GetAlwaysPaintBackground, &T::SetAlwaysPaintBackground, false)
          .Property("Movable", &T::GetMovable, &T::SetMovable, false)
          .Property("Resizable", &T::GetResizable, &T::SetResizable, false)
          .Property("SizeGrip", &T::GetSizeGrip, &T::SetSizeGrip, false)
          .Property("Transparent", &T::GetTransparent, &T::SetTransparent, false)
          .Property("TransparentXPThemes", &T::GetTransparentXPThemes, &T::SetTransparentXPThemes, true)
          .Property("UseXPThemes", &T::GetUseXPThemes, &T::SetUseXPThemes, true);
  return info;
}
const ClassInfo& TCustomElPanel::Class() const { return Info(); }

}  // namespace quillbox::el
