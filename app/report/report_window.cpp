#include "app/report/report_window.h"

#include <algorithm>

#include "app/report/report_editor.h"
#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/shared_save.h"
#include "platform/ui/dialogs.h"
#include "wordproc/ui/dialogs/page_dialog.h"
#include "wordproc/ui/ruler/ruler.h"
#include "wordproc/ui/toolbar/tool_bar.h"

namespace quillbox {

using namespace wp;

namespace {

constexpr const char* kTitle = "Report";
constexpr TSize kWindowSize{900, 680};
constexpr int kMargin = 720;
constexpr int kRulerHeight = 20;
constexpr const char* kFontName = "Arial";
constexpr int kTextPoints = 10;
constexpr int kHeadingPoints = 9;

TWPToolBar* AddToolBar(TWinControl* parent, const char* name, TwpTbListboxen lists, const IconChoice& icons) {
  auto* bar = Make<TWPToolBar>(parent);
  bar->SetName(name);
  bar->SetAlign(alTop);
  bar->SetBevels({esNone, esNone, 1, {}});
  bar->SetLook({.WidthBetweenGroups = 8});
  bar->SetListBoxes(lists);
  bar->SetIcons(icons);
  return bar;
}

IconChoice CommandIcons() {
  IconChoice icons;
  icons.Status = {};
  icons.Action = {SelOpen,   SelSave,      SelFitWidth, SelFitHeight, SelZoomOut,
                  SelZoomIn, SelPriorPage, SelNextPage, SelPrint};
  icons.Edit = {SelUndo, SelRedo, SelCut, SelCopy, SelPaste, SelFind, SelReplace};
  icons.Table = {SelCreateTable, SelInsRow,  SelDelRow, SelInsCol, SelDelCol, SelSplitCell,
                 SelCombineCell, SelBAllOff, SelBAllOn, SelBInner, SelBOuter};
  return icons;
}

IconChoice FormatIcons() {
  IconChoice icons;
  icons.Status = {SelBold,      SelItalic, SelUnder,  SelSuper, SelSub,
                  SelStrikeOut, SelLeft,   SelCenter, SelBlock, SelRight};
  icons.Action = {};
  icons.Edit = {};
  icons.Outline = {SelBullets, SelNumbers, SelNextLevel, SelPriorLevel};
  return icons;
}

}  // namespace

TReportDlg::TReportDlg(TComponent* owner) : TForm(owner) {
  SetCaption(kTitle);
  SetPosition(poOwnerFormCenter);
  SetClientSize(kWindowSize.cx, kWindowSize.cy);
  AddEditor();
  AddTools();
  AddMenus();
  ClearText();
}

void TReportDlg::AddEditor() {
  editor_ = Make<ReportEditor>(this);
  editor_->SetName("RtfMemo");
  editor_->SetAlign(alClient);
  SetActiveControl(editor_);
  editor_->Files.OnChangeLastFilename = [this](TObject*) {
    const std::string file = ExtractFileName(editor_->Files.GetLastFileName());
    SetCaption(file.empty() ? kTitle : file + " - " + kTitle);
    editor_->PrintParameter().PrintTitle = file.empty() ? kTitle : ChangeFileExt(file, "");
  };
}

void TReportDlg::AddTools() {
  TWPToolBar* commands = AddToolBar(this, "CommandBar", {}, CommandIcons());
  commands->NextToolBar = AddToolBar(
      this, "FormatBar", {SelFontName, SelFontSize, SelFontColor, SelBackgroundColor, SelParColor}, FormatIcons());
  auto* ruler = Make<TWPRuler>(this);
  ruler->SetName("Ruler");
  ruler->SetAlign(alTop);
  ruler->SetHeight(kRulerHeight);
  ruler->BevelOuter = esLowered;
  ruler->SetDrawOptions({wrShowNumbers, wrShowLines});
  ruler->SetOptions({wrShowTabStops, wpUseIntervalls, wpDrawIndentLine});
  editor_->Tools.SetWPToolBar(commands);
  editor_->Tools.SetWPRuler(ruler);
}

// ---- Menus ----

void TReportDlg::AddCommand(TMenuItem& menu, const std::string& caption, const std::string& keys,
                            TWPAction action) {
  TMenuItem* item = menu.Add(caption, [this, action](TObject*) { editor_->Commands.Execute(action); });
  item->ShortCut = keys;
  commands_.emplace_back(item, action);
}

TMenuItem& TReportDlg::AddMenu(TMainMenu& bar, const std::string& caption) {
  return *bar.Items().Add(caption, [this](TObject*) { ShowCommandStates(); });
}

void TReportDlg::ShowCommandStates() {
  // The toolbar's state lags by a turn of the event loop, and a short cut may come sooner.
  editor_->Tools.UpdateToolbarState({});
  editor_->Transfer.ReportEditState();
  for (const auto& [item, action] : commands_) {
    item->Enabled = editor_->Tools.IsButtonEnabled(action);
    const bool is_state = GroupOf(action) == kStyleGroup || GroupOf(action) == kAlignGroup ||
                          action == wpaBullets || action == wpaNumbers;
    item->Checked = is_state && editor_->Tools.IsButtonDown(action);
  }
}

void TReportDlg::AddMenus() {
  auto* bar = new TMainMenu(this);
  FillFileMenu(AddMenu(*bar, "&File"));
  FillEditMenu(AddMenu(*bar, "&Edit"));
  FillViewMenu(AddMenu(*bar, "&View"));
  FillFormatMenu(AddMenu(*bar, "F&ormat"));
  FillTableMenu(AddMenu(*bar, "&Table"));
  SetMenu(bar);
}

void TReportDlg::FillFileMenu(TMenuItem& file) {
  AddCommand(file, "&Open...", "Ctrl+O", wpaOpen);
  AddCommand(file, "&Save", "Ctrl+S", wpaSave);
  file.Add("Save &As...", [this](TObject*) { editor_->Files.SaveAsDialog(); });
  file.AddLine();
  auto* page_setup = new TWPPagePropDlg(this);
  page_setup->SetEditBox(editor_);
  file.Add("Page Set&up...", [page_setup](TObject*) { page_setup->Execute(); });
  AddCommand(file, "&Print...", "Ctrl+P", wpaPrintDialog);
  file.AddLine();
  file.Add("&Close", [this](TObject*) { Close(); })->ShortCut = "Ctrl+W";
}

void TReportDlg::FillEditMenu(TMenuItem& edit) {
  AddCommand(edit, "&Undo", "Ctrl+Z", wpaUndo);
  AddCommand(edit, "&Redo", "Ctrl+Y", wpaRedo);
  edit.AddLine();
  AddCommand(edit, "Cu&t", "Ctrl+X", wpaCut);
  AddCommand(edit, "&Copy", "Ctrl+C", wpaCopy);
  AddCommand(edit, "&Paste", "Ctrl+V", wpaPaste);
  AddCommand(edit, "Select &All", "Ctrl+A", wpaSellAll);
  edit.AddLine();
  AddCommand(edit, "&Find...", "Ctrl+F", wpaSearch);
  AddCommand(edit, "Find &Next", "F3", wpaFindNext);
  AddCommand(edit, "R&eplace...", "Ctrl+H", wpaReplace);
}

void TReportDlg::FillViewMenu(TMenuItem& view) {
  AddCommand(view, "Zoom &In", "", wpaZoomIn);
  AddCommand(view, "Zoom &Out", "", wpaZoomOut);
  AddCommand(view, "Page &Width", "", wpaFitWidth);
  AddCommand(view, "Page &Height", "", wpaFitHeight);
}

void TReportDlg::FillFormatMenu(TMenuItem& format) {
  format.Add("&Font...", [this](TObject*) { ChooseFont(); });
  AddCommand(format, "&Bold", "Ctrl+B", wpaBold);
  AddCommand(format, "&Italic", "Ctrl+I", wpaItalic);
  AddCommand(format, "&Underlined", "Ctrl+U", wpaUnderline);
  AddCommand(format, "Su&perscript", "", wpaSuperscript);
  AddCommand(format, "&Subscript", "", wpaSubscript);
  AddCommand(format, "Stri&keout", "", wpaStrikeout);
  format.AddLine();
  AddCommand(format, "&Left", "", wpaLeft);
  AddCommand(format, "&Centered", "", wpaCenter);
  AddCommand(format, "&Justified", "", wpaJustified);
  AddCommand(format, "&Right", "", wpaRight);
  format.AddLine();
  AddCommand(format, "Bulle&ts", "", wpaBullets);
  AddCommand(format, "&Numbers", "", wpaNumbers);
  AddCommand(format, "Indent &More", "", wpaIncIndent);
  AddCommand(format, "In&dent Less", "", wpaDecIndent);
}

void TReportDlg::FillTableMenu(TMenuItem& table) {
  AddCommand(table, "&New Table...", "", wpaCreateTable);
  table.AddLine();
  AddCommand(table, "Insert &Row", "", wpaInsRow);
  AddCommand(table, "&Delete Row", "", wpaDelRow);
  AddCommand(table, "Insert &Column", "", wpaInsCol);
  AddCommand(table, "D&elete Column", "", wpaDelCol);
  AddCommand(table, "&Split Cell", "", wpaSplitCells);
  AddCommand(table, "Co&mbine Cells", "", wpaCombineCell);
  table.AddLine();
  AddCommand(table, "&All Borders", "", wpaBAllOn);
  AddCommand(table, "&Inner Borders", "", wpaBInner);
  AddCommand(table, "&Outer Borders", "", wpaBOuter);
  AddCommand(table, "No &Borders", "", wpaBAllOff);
}

// Only what she has changed is set, so a selection keeps what differs within it.
void TReportDlg::ChooseFont() {
  TWPSetModeControl& format = editor_->SetModeControl;
  static constexpr std::pair<TFontStyles, TWPAction> kStyles[] = {
      {fsBold, wpaBold}, {fsItalic, wpaItalic}, {fsUnderline, wpaUnderline}, {fsStrikeOut, wpaStrikeout}};
  TFont before(format.GetFontName(), format.GetSize());
  for (const auto& [style, action] : kStyles)
    if (editor_->Tools.IsButtonDown(action)) before.SetStyle(before.GetStyle() | style);
  TFontDialog dialog(nullptr);
  dialog.Font.Assign(before);
  if (!dialog.Execute()) return;
  editor_->ApplyEdit([&] {
    if (dialog.Font.GetName() != before.GetName()) format.SetFontName(dialog.Font.GetName());
    if (dialog.Font.GetSize() != before.GetSize()) format.SetSize(dialog.Font.GetSize());
  });
  for (const auto& [style, action] : kStyles)
    if ((dialog.Font.GetStyle() ^ before.GetStyle()) & style) editor_->Commands.Execute(action);
}

// ---- The text ----

void TReportDlg::ClearText() {
  editor_->Clear();
  editor_->SetZooming(100);
  editor_->ChangePageLayout(kMargin, kMargin, kMargin, kMargin, kUnchanged, kUnchanged);
  const auto look = [this](int points, WrtStyle style, TColor color) {
    TWPCharAttrRecord attr;
    attr.Font = static_cast<std::uint8_t>(editor_->GetFontNr(kFontName));
    attr.Size = static_cast<std::uint8_t>(points);
    attr.Style = style;
    if (color != clBlack) attr.Color = static_cast<std::uint8_t>(editor_->GetHeader().GetColorIndex(color));
    return attr;
  };
  looks_ = {look(kHeadingPoints, {afsBold}, clGray), look(kTextPoints, {}, clBlack),
            look(kTextPoints, {afsBold}, clNavy)};
  editor_->SetCurrentAttr(looks_[kContext - 1]);
  editor_->Document().History.ClearUndo();
  editor_->SetModified(false);
}

TParProps TReportDlg::Piece(const std::string& text, Style style) const {
  TParProps props;
  props.Mask = {ParProp::ByMask};
  props.Attr = looks_[static_cast<size_t>(style - 1)];
  props.Text = AnsiToUtf16(text);
  // Control characters of a case would be marks of the document.
  std::replace_if(
      props.Text.begin(), props.Text.end(), [](char16_t c) { return c < u' '; }, u' ');
  return props;
}

void TReportDlg::AddText(const std::string& text, int spacing) {
  TParProps props = Piece(text, kContext);
  props.Mask.Add(ParProp::SpaceBefore);
  props.SpaceBefore = spacing;
  editor_->AppendParagraph(props);
}

void TReportDlg::AppendText(const std::string& text, Style style) {
  editor_->AppendText(Piece(text, style));
  editor_->GetCurrentParagraph()->ParFlags.Set(parKeepWithNext, style == kHeading);
}

void TReportDlg::DoShow() {
  editor_->PrintParameter().PrintTitle = GetCaption();
  editor_->SetCursorPosition(0);
  editor_->SetModified(false);
  TForm::DoShow();
}

void TReportDlg::KeepUnsaved(const std::string& data_file) {
  if (!GetVisible() || !editor_->GetModified()) return;
  KeepBeside(data_file, ChangeFileExt(ExtractFileName(data_file), "") + " report kept.rtf", editor_->GetAsString());
}

bool TReportDlg::CloseQuery() { return editor_->Files.AskSaveChanges() && TForm::CloseQuery(); }

}  // namespace quillbox
