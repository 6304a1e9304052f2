// What menus and their items publish, and how their trees stand in a component stream.
#include "controls/el/menus/menus.h"
#include "platform/base/reference_property.h"

namespace quillbox::el {
namespace {

template <class T>
ClassTable<T> MenuTable(const std::string& name) {
  ClassTable<T> table(name, TComponent::Info());
  table
      .Enumeration("DrawStyle", {"tdsNormal", "tdsOfficeXP", "tdsWindowsXP"}, &T::GetDrawStyle, &T::SetDrawStyle,
                   tdsNormal)
      .template Object<TFont>("Font", &T::Font)
      .StoredIf([](const T& menu) { return !menu.GetSystemFont(); })
      .Property("SystemFont", &T::GetSystemFont, &T::SetSystemFont, true)
      .Add(Reference<T, TImageList>("Images", &T::GetImages, &T::SetImages))
      .template Field<bool>("OwnerDraw", &T::OwnerDraw, false)
      .Property("RightToLeft", &T::GetRightToLeft, &T::SetRightToLeft, false)
      .Property("IsHTML", &T::GetIsHTML, &T::SetIsHTML, false);
  return table;
}

void VisitItems(const TMenuItem& parent, const std::function<void(TComponent*)>& visit) {
  for (int i = 0; i < parent.Count(); ++i) visit(parent.Items(i));
}

}  // namespace

const ClassInfo& TElMenuItem::Info() {
  using T = TElMenuItem;
  static const ClassInfo info =
      ClassTable<T>("TElMenuItem", TMenuItem::Info())
          .Property("Caption", &T::GetCaption, &T::SetCaption, std::string())
          .Field<std::string>("Hint", &T::Hint)
          .Field<std::string>("ShortCutText", &T::ShortCut)
          .Field<bool>("Enabled", &T::Enabled, true)
          .Field<bool>("Visible", &T::Visible, true)
          .Field<int>("GroupIndex", &T::GroupIndex, std::int64_t{0})
          .Field<bool>("RadioItem", &T::RadioItem, false)
          .Property("Checked", &T::GetChecked, &T::SetChecked, false)
          .Property("Default", &T::GetDefault, &T::SetDefault, false)
          .Enumeration("Break", {"mbNone", "mbBreak", "mbBarBreak"}, &T::GetBreak, &T::SetBreak, mbNone)
          .Property("ImageIndex", &T::GetImageIndex, &T::SetImageIndex, std::int64_t{-1})
          .Object("Bitmap", &T::Bitmap)
          .Add(Reference<T, TImageList>("SubMenuImages", &T::GetSubMenuImages, &T::SetSubMenuImages))
          .Field("HelpContext", &T::HelpContext, std::int64_t{0});
  return info;
}
const ClassInfo& TElMenuItem::Class() const { return Info(); }

const ClassInfo& TElMainMenu::Info() {
  using T = TElMainMenu;
  static const ClassInfo info = MenuTable<T>("TElMainMenu").Field("AutoMerge", &T::AutoMerge, false);
  return info;
}
const ClassInfo& TElMainMenu::Class() const { return Info(); }

const ClassInfo& TElPopupMenu::Info() {
  using T = TElPopupMenu;
  static const ClassInfo info =
      MenuTable<T>("TElPopupMenu")
          .Enumeration("Alignment", {"paLeft", "paRight", "paCenter"}, &T::Alignment, paLeft)
          .Enumeration("TrackButton", {"tbRightButton", "tbLeftButton"}, &T::TrackButton, tbRightButton)
          .Set("MenuAnimation", {"maLeftToRight", "maRightToLeft", "maTopToBottom", "maBottomToTop"},
               &T::MenuAnimation, 0)
          .Field<bool>("AutoPopup", &T::AutoPopup, true)
          .Field<int>("HelpContext", &T::HelpContext, std::int64_t{0});
  return info;
}
const ClassInfo& TElPopupMenu::Class() const { return Info(); }

void TElMenuItem::GetChildren(const std::function<void(TComponent*)>& visit) { VisitItems(*this, visit); }
void TElMainMenu::GetChildren(const std::function<void(TComponent*)>& visit) { VisitItems(root_item_, visit); }
void TElPopupMenu::GetChildren(const std::function<void(TComponent*)>& visit) { VisitItems(root_item_, visit); }

void TElMenuItem::SetParentComponent(TComponent* parent) {
  if (auto* item = dynamic_cast<TElMenuItem*>(parent)) item->Add(this);
  if (auto* menu = dynamic_cast<TElMenu*>(parent)) menu->root_item_.Add(this);
}

}  // namespace quillbox::el
