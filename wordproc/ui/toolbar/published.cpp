#include "wordproc/document/defs/published.h"
#include "platform/base/reference_property.h"
#include "wordproc/ui/toolbar/tool_bar.h"

namespace quillbox::wp {
namespace {

template <class V>
PropertyInfo OfIcons(std::string name, V IconChoice::*field) {
  return FieldOf<TWPToolBar>(std::move(name), &TWPToolBar::GetIcons, &TWPToolBar::SetIcons, field);
}

template <class V>
PropertyInfo OfLists(std::string name, V ListOptions::*field) {
  return FieldOf<TWPToolBar>(std::move(name), &TWPToolBar::GetListOptions, &TWPToolBar::SetListOptions, field);
}

template <class V>
PropertyInfo OfLook(std::string name, V TWPToolBar::Look::*field) {
  return FieldOf<TWPToolBar>(std::move(name), &TWPToolBar::GetLook, &TWPToolBar::SetLook, field);
}

template <class V>
PropertyInfo OfBevels(std::string name, V TWPToolBar::Bevels::*field,
                      std::vector<std::string> names = NamesIn<V>::Get()) {
  return FieldOf<TWPToolBar>(std::move(name), &TWPToolBar::GetBevels, &TWPToolBar::SetBevels, field,
                             std::move(names));
}

}  // namespace

const ClassInfo& TWPToolBar::Info() {
  using T = TWPToolBar;
  using L = ListOptions;
  using I = IconChoice;
  static const ClassInfo info = ClassTable<T>("TWPToolBar", TCustomControl::Info())
                                    .Add(Setting<T>("sel_ListBoxes", &T::GetListBoxes, &T::SetListBoxes))
                                    .Add(OfIcons("sel_StatusIcons", &I::Status))
                                    .Add(OfIcons("sel_ActionIcons", &I::Action))
                                    .Add(OfIcons("sel_DatabaseIcons", &I::Database))
                                    .Add(OfIcons("sel_EditIcons", &I::Edit))
                                    .Add(OfIcons("sel_TableIcons", &I::Table))
                                    .Add(OfIcons("sel_OutlineIcons", &I::Outline))
                                    .Add(OfLists("FontSizeFrom", &L::FontSizeFrom))
                                    .Add(OfLists("FontSizeTo", &L::FontSizeTo))
                                    .Add(OfLists("FontChoice", &L::FontChoice))
                                    .Add(OfLists("TrueTypeOnly", &L::TrueTypeOnly))
                                    .Add(OfLists("ShowFont", &L::ShowFont))
                                    .Add(OfLook("FlatButtons", &T::Look::FlatButtons))
                                    .Add(OfLook("ButtonHeight", &T::Look::ButtonHeight))
                                    .Add(OfLook("WidthBetweenGroups", &T::Look::WidthBetweenGroups))
                                    .Add(OfLook("KeepGroupsTogether", &T::Look::KeepGroupsTogether))
                                    .Add(OfBevels("BevelLines", &T::Bevels::Lines))
                                    .Add(OfBevels("BevelInner", &T::Bevels::Inner, BevelNames()))
                                    .Add(OfBevels("BevelOuter", &T::Bevels::Outer, BevelNames()))
                                    .Add(OfBevels("BevelWidth", &T::Bevels::Width))
                                    .Field("AutoEnabling", &T::AutoEnabling)
                                    .Field("Locked", &T::Locked)
                                    .Add(ReferenceField<T, TWPCustomToolCtrl>("NextToolBar", &T::NextToolBar))
                                    .Add(ReferenceField<T, TComponent>("UpdateObject", &T::UpdateObject))
                                    .Field("UpdateObjectName", &T::UpdateObjectName);
  return info;
}

void TWPToolBar::GetChildren(const std::function<void(TComponent*)>& visit) {
  TWPCustomToolPanel::GetChildren([&](TComponent* child) {
    if (!dynamic_cast<TWPSpeedButton*>(child) && !dynamic_cast<TWPTBCombo*>(child)) visit(child);
  });
}

}  // namespace quillbox::wp
