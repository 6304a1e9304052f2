#include "wordproc/document/defs/published.h"
#include "platform/base/reference_property.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

using RichText = TWPCustomRichText;

template <class Tool>
PropertyInfo LinkedTool(std::string name, Tool* (EditorTools::*get)() const, void (EditorTools::*set)(Tool*)) {
  return Reference<RichText, Tool>(
      std::move(name), [get](const RichText& e) { return (e.Tools.*get)(); },
      [set](RichText& e, Tool* tool) { (e.Tools.*set)(tool); });
}

}  // namespace

const ClassInfo& TWPCustomRichText::Info() {
  using T = EditorTools;
  static const ClassInfo info =
      ClassTable<RichText>("TWPCustomRichText", TWPCustomRtfEdit::Info())
          .Add(LinkedTool("WPToolBar", &T::GetWPToolBar, &T::SetWPToolBar))
          .Add(LinkedTool("WPRuler", &T::GetWPRuler, &T::SetWPRuler))
          .Add(LinkedTool("WPVertRuler", &T::GetWPVertRuler, &T::SetWPVertRuler))
          .Add(LinkedTool("WPGutter", &T::GetWPGutter, &T::SetWPGutter))
          .Add(LinkedTool("ExternVerScrollBar", &T::GetExternVerScrollBar, &T::SetExternVerScrollBar))
          .Add(LinkedTool("ExternHorScrollBar", &T::GetExternHorScrollBar, &T::SetExternHorScrollBar))
          .Add(Setting<RichText>("InitialDir", [](RichText& e) -> std::string& { return e.Files.InitialDir; }));
  return info;
}

const ClassInfo& TWPSetModeControl::Info() {
  using C = TWPSetModeControl;
  static const ClassInfo info = [] {
    ClassTable<C> table("TWPSetModeControl", TPersistent::Info());
    const auto add = [&table](std::string name, auto get, auto set) {
      table.Add(Setting<C>(std::move(name), get, set));
    };
    add("Style", &C::GetStyle, &C::SetStyle);
    add("Alignment", &C::GetAlignment, &C::SetAlignment);
    add("VertAlignment", &C::GetVertAlignment, &C::SetVertAlignment);
    add("Color", &C::GetColor, &C::SetColor);
    add("BKColor", &C::GetBKColor, &C::SetBKColor);
    add("FontName", &C::GetFontName, &C::SetFontName);
    add("FontNr", &C::GetFontNr, &C::SetFontNr);
    add("Size", &C::GetSize, &C::SetSize);
    add("IndentLeft", &C::GetIndentLeft, &C::SetIndentLeft);
    add("IndentRight", &C::GetIndentRight, &C::SetIndentRight);
    add("IndentFirst", &C::GetIndentFirst, &C::SetIndentFirst);
    add("SpaceBefore", &C::GetSpaceBefore, &C::SetSpaceBefore);
    add("SpaceAfter", &C::GetSpaceAfter, &C::SetSpaceAfter);
    add("SpaceBetween", &C::GetSpaceBetween, &C::SetSpaceBetween);
    add("MultSpaceBetween", &C::GetMultSpaceBetween, &C::SetMultSpaceBetween);
    add("ParColor", &C::GetParColor, &C::SetParColor);
    add("ParShading", &C::GetParShading, &C::SetParShading);
    add("ParId", &C::GetParId, &C::SetParId);
    add("StyleName", &C::GetStyleName, &C::SetStyleName);
    add("NumberStyle", &C::GetNumberStyle, &C::SetNumberStyle);
    add("OutlineLevel", &C::GetOutlineLevel, &C::SetOutlineLevel);
    add("OutlineStyle", &C::GetOutlineStyle, &C::SetOutlineStyle);
    add("NumberStart", &C::GetNumberStart, &C::SetNumberStart);
    add("OutlineMode", &C::GetOutlineMode, &C::SetOutlineMode);
    add("OutlineBreak", &C::GetOutlineBreak, &C::SetOutlineBreak);
    add("ParProtect", &C::GetParProtect, &C::SetParProtect);
    add("ParKeep", &C::GetParKeep, &C::SetParKeep);
    add("ParKeepNext", &C::GetParKeepNext, &C::SetParKeepNext);
    add("CellName", &C::GetCellName, &C::SetCellName);
    add("CellCommand", &C::GetCellCommand, &C::SetCellCommand);
    add("CellFormat", &C::GetCellFormat, &C::SetCellFormat);
    add("TableName", &C::GetTableName, &C::SetTableName);
    PropertyInfo numbering;
    numbering.name = "ExNumberStyle";
    numbering.kind = PropertyKind::Object;
    numbering.get = [](const TPersistent& o) -> PropertyValue {
      return static_cast<TPersistent*>(Published<C>(o).GetExNumberStyle());
    };
    numbering.set = [](TPersistent& o, const PropertyValue& value) {
      Published<C>(o).SetExNumberStyle(dynamic_cast<TWPRTFNumberingStyle*>(std::get<TPersistent*>(value)));
    };
    table.Add(std::move(numbering));
    return table;
  }();
  return info;
}

const ClassInfo& TWPRichText::Info() {
  static const ClassInfo info("TWPRichText", &TWPCustomRichText::Info());
  return info;
}

}  // namespace quillbox::wp
