// The editor's settings by name, for component streams and for copying them.
#include "wordproc/ui/editor/published.h"

#include "platform/base/filer.h"
#include "wordproc/ui/editor/rtf_edit.h"

namespace quillbox::wp {
namespace {

using E = TWPCustomRtfEdit;
using Table = ClassTable<E>;

template <class Get, class Set>
PropertyInfo OfDisplay(std::string name, Get get, Set set) {
  return Setting<E>(
      std::move(name), [get](E& e) { return std::invoke(get, e.Display); },
      [set](E& e, auto value) { std::invoke(set, e.Display, value); });
}

template <class V>
PropertyInfo OfIo(std::string name, V TWPRTFTextIo::*field) {
  return Setting<E>(std::move(name), [field](E& e) -> V& { return e.Io().*field; });
}

// clang-format off
void AddText(Table& table) {
  table.Add(Setting<E>("MemoryFormat", [](E& e) { return e.Document().GetMemoryFormat(); }, &E::SetMemoryFormat))
      .Add(Setting<E>("DBCSMode", [](E& e) { return e.Engine().Layout.Settings.DBCSMode; }, &E::SetDBCSMode))
      .Add(Owned<E>("DefaultFont", [](E& e) -> auto& { return e.Engine().DefaultFont; }))
      .Add(OfIo("TextLoadFormat", &TWPRTFTextIo::TextLoadFormat))
      .Add(OfIo("TextSaveFormat", &TWPRTFTextIo::TextSaveFormat))
      .Add(OfIo("HTMLFilePath", &TWPRTFTextIo::HTMLFilePath))
      .Add(OfIo("HTMLStoreComment", &TWPRTFTextIo::HTMLStoreComment))
      .Add(OfIo("HTMLCreateImages", &TWPRTFTextIo::HTMLCreateImages))
      .Add(OfIo("WriteBitmapMode", &TWPRTFTextIo::WriteBitmapMode))
      .Add(OfIo("WriteObjectMode", &TWPRTFTextIo::WriteObjectMode))
      .Add(Setting<E>("BackgroundLoadFromFile", [](E& e) -> auto& { return e.Document().Background.LoadFromFile; }))
      .Add(Setting<E>("BackgroundSaveToFile", [](E& e) -> auto& { return e.Document().Background.SaveToFile; }))
      .Add(Owned<E>("RtfText", [](E& e) -> auto& { return e.Document(); }));
}

void AddEditing(Table& table) {
  table.Add(Setting<E>("ReadOnly", &E::GetReadOnly, &E::SetReadOnly))
      .Add(Setting<E>("Inserting", [](E& e) { return e.Document().Inserting; }, &E::SetInserting))
      .Add(Setting<E>("EditOptions", &E::GetEditOptions, &E::SetEditOptions))
      .Add(Setting<E>("EditBoxModes", [](E& e) { return e.Engine().Box.Modes; }, &E::SetEditBoxModes))
      .Add(Setting<E>("MaxLength", [](E& e) { return e.Engine().Box.MaxLength; }, &E::SetMaxLength))
      .Add(Setting<E>("NoBlockMarking", [](E& e) { return e.Engine().Marking.NoBlockMarking; }, &E::SetNoBlockMarking))
      .Add(Setting<E>("ProtectedProp", [](E& e) -> auto& { return e.Document().ProtectedProp; }))
      .Add(Setting<E>("WantTabs", [](E& e) -> auto& { return e.Keys.WantTabs; }))
      .Add(Setting<E>("AcceptFiles", &E::GetAcceptFiles, &E::SetAcceptFiles))
      .Add(Setting<E>("ClipboardOptions", [](E& e) -> auto& { return e.Transfer.ClipboardOptions; }))
      .Add(Setting<E>("DragAndDropSupport", [](E& e) -> auto& { return e.Transfer.DragAndDropSupport; }))
      .Add(Setting<E>("OneClickHyperlink", [](E& e) -> auto& { return e.Mouse.OneClickHyperlink; }))
      .Add(Setting<E>("HyperLinkCursor", [](E& e) -> auto& { return e.Mouse.HyperLinkCursor; }))
      .Add(Setting<E>("TextObjectCursor", [](E& e) -> auto& { return e.Mouse.TextObjectCursor; }));
}

template <class V>
PropertyInfo OfPrinting(std::string name, V TWPPrinterEngine::*field) {
  return Setting<E>(std::move(name), [field](E& e) -> V& { return e.PrintParameter().*field; });
}

void AddPrinting(Table& table) {
  using P = TWPPrinterEngine;
  table.Add(OfPrinting("NumberOfCopies", &P::NumberOfCopies))
      .Add(OfPrinting("PrintTitle", &P::PrintTitle))
      .Add(OfPrinting("PageMirror", &P::PageMirror))
      .Add(OfPrinting("PageRange", &P::PageRange))
      .Add(OfPrinting("PageList", &P::PageList))
      .Add(OfPrinting("PageSides", &P::PageSides))
      .Add(OfPrinting("PrintHeaderFooterOnLastPage", &P::PrintHeaderFooterOnLastPage))
      .Add(OfPrinting("RespectPhysicalMargins", &P::RespectPhysicalMargins))
      .Add(Setting<E>("PrintHeaderFooter", [](E& e) -> auto& { return e.Document().PrintHeaderFooter; }))
      .Add(Setting<E>("PrintOptions", [](E& e) { return e.PrintParameter().GetPrintOptions(); },
                      [](E& e, TWPPrintOptions options) { e.PrintParameter().SetPrintOptions(options); }));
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
      .Add(OfDisplay("ScrollBars", &D::GetScrollBars, &D::SetScrollBars))
      .Add(OfDisplay("CaretDisabled", &D::GetCaretDisabled, &D::SetCaretDisabled))
      .Add(OfDisplay("ColorDesktop", &D::GetColorDesktop, &D::SetColorDesktop))
      .Add(OfDisplay("HighLightColor", &D::GetHighLightColor, &D::SetHighLightColor))
      .Add(OfDisplay("HighLightTextColor", &D::GetHighLightTextColor, &D::SetHighLightTextColor))
      .Add(OfDisplay("BackgroundScrolling", &D::GetBackgroundScrolling, &D::SetBackgroundScrolling))
      .Add(OfDisplay("Transparent", &D::GetTransparent, &D::SetTransparent))
      .Add(Owned<E>("BackgroundImage", [](E& e) -> auto& { return e.Display.BackgroundImage(); }));
}
// clang-format on

// Some fields as one list of numbers.
template <class... Fields>
void DefineRecord(TFiler& filer, const std::string& name, Fields&... fields) {
  const auto read = [&](TReader& reader) {
    reader.ReadListBegin();
    ((fields = static_cast<Fields>(reader.ReadInteger())), ...);
    reader.ReadListEnd();
  };
  const auto write = [&](TWriter& writer) {
    writer.WriteListBegin();
    (writer.WriteInteger(fields), ...);
    writer.WriteListEnd();
  };
  filer.DefineProperty(name, read, write, true);
}

void DefineHighlight(TFiler& filer, const std::string& name, HighlightValues& look) {
  DefineRecord(filer, name, look.Bold, look.Italic, look.Underline, look.StrikeOut, look.SuperScript,
               look.SubScript, look.DoubleUnderline, look.Hidden, look.NotUsedForSpellAsYouGo,
               look.UseUnderlineColor, look.UseTextColor, look.UseBackgroundColor, look.UnderlineColor,
               look.TextColor, look.BackgroundColor, look.HotStyleIsActive, look.UseHotUnderlineColor,
               look.UseHotTextColor, look.UseHotBackgroundColor, look.HotUnderlineColor, look.HotTextColor,
               look.HotBackgroundColor, look.HotEffectColor, look.HotUnderline, look.HotEffect);
}

}  // namespace

const ClassInfo& TWPCustomRtfEdit::Info() {
  static const ClassInfo info = [] {
    Table table("TWPCustomRtfEdit", TCustomControl::Info());
    AddText(table);
    AddEditing(table);
    AddDisplay(table);
    AddPrinting(table);
    return table;
  }();
  return info;
}

void TWPCustomRtfEdit::DefineProperties(TFiler& filer) {
  TWPCustomRtfEditPrint::DefineProperties(filer);
  PageBlock& page = GetHeader().Page;
  DefineRecord(filer, "Header", page.Width, page.Height, page.LeftMargin, page.RightMargin, page.TopMargin,
               page.BottomMargin, page.MarginHeader, page.MarginFooter, page.DefaultTabstop, page.Landscape,
               page.TitlePage, page.FacingPages, page.MarginMirror);
  Highlights& looks = Document().Highlights;
  DefineHighlight(filer, "InsertPointAttr", looks.InsertPointAttr);
  DefineHighlight(filer, "HiddenTextAttr", looks.HiddenTextAttr);
  DefineHighlight(filer, "AutomaticTextAttr", looks.AutomaticTextAttr);
  DefineHighlight(filer, "HyperlinkTextAttr", looks.HyperlinkTextAttr);
  DefineHighlight(filer, "ProtectedTextAttr", looks.ProtectedTextAttr);
  DefineHighlight(filer, "BookmarkTextAttr", looks.BookmarkTextAttr);
  DefineHighlight(filer, "FieldObjectTextAttr", looks.FieldObjectTextAttr);
}

}  // namespace quillbox::wp
