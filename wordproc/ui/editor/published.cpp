// The editor's settings by name, for component streams and for copying them.
#include "wordproc/document/defs/published.h"

#include <algorithm>

#include "platform/base/reference_property.h"
#include "wordproc/document/undo/undo_stack.h"
#include "wordproc/ui/editor/rtf_edit.h"

namespace quillbox::wp {
namespace {

using E = TWPCustomRtfEdit;
using Table = ClassTable<E>;

template <class V>
PropertyInfo OfDisplay(std::string name, V (EditorDisplay::*get)() const, void (EditorDisplay::*set)(V),
                       std::vector<std::string> names = NamesIn<V>::Get()) {
  return Setting<E>(
      std::move(name), [get](E& e) { return (e.Display.*get)(); },
      [set](E& e, V value) { (e.Display.*set)(value); }, std::move(names));
}

template <class V>
PropertyInfo OfIo(std::string name, V TWPRTFTextIo::*field) {
  return Setting<E>(std::move(name), [field](E& e) -> V& { return e.Io().*field; });
}

PropertyInfo OfHighlights(std::string name, TCharacterAttr Highlights::*attr) {
  return Part<E>(std::move(name), [attr](E& e) -> TCharacterAttr& { return e.Document().Highlights.*attr; });
}

bool AnyNumberingIsLocked(const E& editor) {
  const TWPRTFNumberingStyleCollection& styles = editor.Document().NumberStyles;
  return std::any_of(styles.begin(), styles.end(), [](const auto& style) { return !style.Locked.Empty(); });
}

bool AnyPaperIsLocked(const E& editor) {
  const TWPPaperDefinitionCollection& papers = Published<E>(editor).PaperDefs();
  return std::any_of(papers.begin(), papers.end(), [](const auto& paper) { return paper.Locked; });
}

PropertyInfo BackgroundImageProperty() {
  PropertyInfo image = Part<E>(
      "BackgroundImage", [](E & e) -> auto& { return e.Display.BackgroundImage(); });
  image.set = [](TPersistent& editor, const PropertyValue& value) {
    Published<E>(editor).Display.SetBackgroundImage(dynamic_cast<const TPicture*>(std::get<TPersistent*>(value)));
  };
  return image;
}

// clang-format off
void AddText(Table& table) {
  table.Property("Caption", &E::GetCaption, &E::SetCaption).NeverStored();  // the text, which RtfText has
  table.Add(Setting<E>("MemoryFormat", [](E& e) { return e.Document().GetMemoryFormat(); }, &E::SetMemoryFormat))
      .Add(Setting<E>("DBCSMode", [](E& e) { return e.Engine().Layout.Settings.DBCSMode; }, &E::SetDBCSMode))
      .Add(Part<E>("DefaultFont", [](E& e) -> auto& { return e.Engine().DefaultFont; }))
      .Add(WithDefault(OfIo("TextLoadFormat", &TWPRTFTextIo::TextLoadFormat), std::string("AUTO")))
      .Add(WithDefault(OfIo("TextSaveFormat", &TWPRTFTextIo::TextSaveFormat), std::string("AUTO")))
      .Add(OfIo("HTMLFilePath", &TWPRTFTextIo::HTMLFilePath))
      .Add(OfIo("HTMLStoreComment", &TWPRTFTextIo::HTMLStoreComment))
      .Add(OfIo("HTMLCreateImages", &TWPRTFTextIo::HTMLCreateImages))
      .Add(OfIo("WriteBitmapMode", &TWPRTFTextIo::WriteBitmapMode))
      .Add(OfIo("WriteObjectMode", &TWPRTFTextIo::WriteObjectMode))
      .Add(Setting<E>("BackgroundLoadFromFile", [](E& e) -> auto& { return e.Document().Background.LoadFromFile; }))
      .Add(Setting<E>("BackgroundSaveToFile", [](E& e) -> auto& { return e.Document().Background.SaveToFile; }))
      .Add(Reference<E, TWPCustomStyleCollection>("WPStyleCollection", &E::GetWPStyleCollection, &E::SetWPStyleCollection))
      // Loading the text keeps the locked numberings, and replaces the variables and the page.
      .Add(Part<E>("NumberStyles", [](E& e) -> auto& { return e.Document().NumberStyles; })).StoredIf(AnyNumberingIsLocked)
      .Add(Part<E>("RtfText", [](E& e) -> auto& { return e.Document(); }))
      .Add(Part<E>("RTFVariables", [](E& e) -> auto& { return e.Document().RTFVariables; }))
      .Add(Part<E>("Header", &E::GetHeader))
      .Add(OfHighlights("InsertPointAttr", &Highlights::InsertPointAttr))
      .Add(OfHighlights("HiddenTextAttr", &Highlights::HiddenTextAttr))
      .Add(OfHighlights("AutomaticTextAttr", &Highlights::AutomaticTextAttr))
      .Add(OfHighlights("HyperlinkTextAttr", &Highlights::HyperlinkTextAttr))
      .Add(OfHighlights("ProtectedTextAttr", &Highlights::ProtectedTextAttr))
      .Add(OfHighlights("BookmarkTextAttr", &Highlights::BookmarkTextAttr))
      .Add(OfHighlights("FieldObjectTextAttr", &Highlights::FieldObjectTextAttr))
      .Add(Part<E>("PrintParameter", &E::PrintParameter))
      .Add(Part<E>("PaperDefs", &E::PaperDefs)).StoredIf(AnyPaperIsLocked);
}

void AddEditing(Table& table) {
  table.Add(Setting<E>("ReadOnly", &E::GetReadOnly, &E::SetReadOnly))
      .Add(Setting<E>("Inserting", [](E& e) { return e.Document().Inserting; }, &E::SetInserting))
      .Add(Setting<E>("EditOptions", &E::GetEditOptions, &E::SetEditOptions))
      .Add(Setting<E>("EditBoxModes", [](E& e) { return e.Engine().Box.Modes; }, &E::SetEditBoxModes))
      .Add(Setting<E>("MaxLength", [](E& e) { return e.Engine().Box.MaxLength; }, &E::SetMaxLength))
      .Add(Setting<E>("NoBlockMarking", [](E& e) { return e.Engine().Marking.NoBlockMarking; }, &E::SetNoBlockMarking))
      .Add(Reference<E, TWPUndoStack>("WPUndoStack", [](const E& e) { return e.Document().History.GetWPUndoStack(); }, &E::SetWPUndoStack))
      .Add(Setting<E>("ProtectedProp", [](E& e) -> auto& { return e.Document().ProtectedProp; }))
      .Add(Setting<E>("WantTabs", [](E& e) -> auto& { return e.Keys.WantTabs; }))
      .Add(Setting<E>("AcceptFiles", &E::GetAcceptFiles, &E::SetAcceptFiles))
      .Add(Setting<E>("ClipboardOptions", [](E& e) -> auto& { return e.Transfer.ClipboardOptions; }))
      .Add(Setting<E>("DragAndDropSupport", [](E& e) -> auto& { return e.Transfer.DragAndDropSupport; }))
      .Add(Setting<E>("OneClickHyperlink", [](E& e) -> auto& { return e.Mouse.OneClickHyperlink; }))
      .Add(Setting<E>("HyperLinkCursor", [](E& e) -> auto& { return e.Mouse.HyperLinkCursor; }))
      .Add(Setting<E>("TextObjectCursor", [](E& e) -> auto& { return e.Mouse.TextObjectCursor; }));
}

void AddDisplay(Table& table) {
  using D = EditorDisplay;
  table.Enumeration("BorderStyle", {"bsNone", "bsSingle"}, &E::GetBorderStyle, &E::SetBorderStyle, bsSingle)
      .Property("Cursor", &E::GetCursor, &E::SetCursor, std::int64_t{crIBeam});
  table.Add(Setting<E>("FormatOptions", [](E& e) { return e.Document().FormatOptions; }, &E::SetFormatOptions))
      .Add(Setting<E>("WordWrap", &E::GetWordWrap, &E::SetWordWrap))
      .Add(Setting<E>("Resizing", &E::GetResizing, &E::SetResizing))
      .Add(Setting<E>("Zooming", &E::GetZooming, &E::SetZooming))  // before AutoZoom, which it would end
      .Add(OfDisplay("AutoZoom", &D::GetAutoZoom, &D::SetAutoZoom))
      .Add(OfDisplay("LayoutMode", &D::GetLayoutMode, &D::SetLayoutMode))
      .Add(OfDisplay("ViewOptions", &D::GetViewOptions, &D::SetViewOptions))
      .Add(OfDisplay("WYSIWYG", &D::GetWYSIWYG, &D::SetWYSIWYG))
      .Add(OfDisplay("ScreenResMode", &D::GetScreenResMode, &D::SetScreenResMode))
      .Add(OfDisplay("XOffset", &D::GetXOffset, &D::SetXOffset))
      .Add(OfDisplay("YOffset", &D::GetYOffset, &D::SetYOffset))
      .Add(OfDisplay("ScrollBars", &D::GetScrollBars, &D::SetScrollBars, {"ssNone", "ssHorizontal", "ssVertical", "ssBoth"}))
      .Add(OfDisplay("CaretDisabled", &D::GetCaretDisabled, &D::SetCaretDisabled))
      .Add(OfDisplay("ColorDesktop", &D::GetColorDesktop, &D::SetColorDesktop))
      .Add(OfDisplay("HighLightColor", &D::GetHighLightColor, &D::SetHighLightColor))
      .Add(OfDisplay("HighLightTextColor", &D::GetHighLightTextColor, &D::SetHighLightTextColor))
      .Add(OfDisplay("BackgroundScrolling", &D::GetBackgroundScrolling, &D::SetBackgroundScrolling))
      .Add(OfDisplay("Transparent", &D::GetTransparent, &D::SetTransparent))
      .Add(BackgroundImageProperty());
}
// clang-format on

}  // namespace

const ClassInfo& TWPCustomRtfEdit::Info() {
  static const ClassInfo info = [] {
    Table table("TWPCustomRtfEdit", TCustomControl::Info());
    AddText(table);
    AddEditing(table);
    AddDisplay(table);
    return table;
  }();
  return info;
}

}  // namespace quillbox::wp
