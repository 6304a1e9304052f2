#include "wordproc/ui/editor/published.h"

#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

using RichText = TWPCustomRichText;

template <class Tool>
PropertyInfo LinkedTool(std::string name, Tool* (EditorTools::*get)() const, void (EditorTools::*set)(Tool*)) {
  return Link<RichText>(
      std::move(name), [get](RichText& e) { return (e.Tools.*get)(); },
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

const ClassInfo& TWPRichText::Info() {
  static const ClassInfo info("TWPRichText", &TWPCustomRichText::Info());
  return info;
}

}  // namespace quillbox::wp
