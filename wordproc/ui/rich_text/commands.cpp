#include "wordproc/ui/rich_text/commands.h"

#include "platform/base/ansi.h"
#include "wordproc/engine/paint/table_commands.h"
#include "wordproc/ui/dialogs/table_select.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

constexpr int kNormalZoom = 100;
constexpr int kSmallestZoom = 10;
constexpr int kLargestZoom = 1000;
constexpr int kFullShading = 100;

int ZoomStep(int percent) { return percent > 2 * kNormalZoom ? 50 : percent >= kNormalZoom ? 20 : 10; }

// The others spring back.
bool StaysDown(TWPAction action) {
  const int group = GroupOf(action);
  if (group == kStyleGroup || group == kAlignGroup || group == kParagraphGroup) return true;
  for (const TWPAction toggle : {wpaSellAll, wpaSpellAsYouGo, wpaFitWidth, wpaFitHeight, wpaBLeft, wpaBTop,
                                 wpaBBottom, wpaBRight, wpaBInner, wpaBOuter, wpaBullets, wpaNumbers, wpaIsOutline})
    if (action == toggle) return true;
  return false;
}

std::optional<BorderChanges> BordersOf(TWPAction action, bool down) {
  const BorderChange one = down ? BorderChange::Set : BorderChange::Clear;
  const BorderChange all = action == wpaBAllOn ? BorderChange::Set : BorderChange::Clear;
  switch (action) {
    case wpaBLeft: return BorderChanges{.left = one};
    case wpaBTop: return BorderChanges{.top = one};
    case wpaBRight: return BorderChanges{.right = one};
    case wpaBBottom: return BorderChanges{.bottom = one};
    case wpaBInner: return BorderChanges{.inner = one};
    case wpaBOuter: return BorderChanges{one, one, one, one};
    case wpaBAllOn:
    case wpaBAllOff: return BorderChanges{all, all, all, all, all};
    default: return std::nullopt;
  }
}

// The lists of groups go on counting behind other text, so one there keeps its numbers to itself.
const TWPRTFNumberingStyle* NextNumbering(const TWPRTFText& text, const TWPParRecord* from, bool forward) {
  const auto step = [forward](const TWPParRecord* par) { return forward ? par->Next() : par->Prev(); };
  bool apart = false;
  for (const TWPParRecord* par = step(from); par; par = step(par)) {
    const TWPRTFNumberingStyle* style =
        par->Number != 0 || par->NumLevel != 0 ? text.NumberStyles.StyleOfParagraph(*par) : nullptr;
    apart |= !style || style->Style == wp_none;
    if (style && style->Style > wp_bullet && !(apart && style->Group > 0)) return style;
  }
  return nullptr;
}

}  // namespace

int ZoomedIn(int percent) {
  const int step = ZoomStep(percent);
  return percent < kLargestZoom - 1 ? (percent + step + 1) / step * step : kLargestZoom;
}

int ZoomedOut(int percent) {
  const int step = ZoomStep(percent);
  return std::max((percent - step) / step * step, kSmallestZoom);
}

// ---- Buttons ----

void EditorCommands::Execute(TWPAction action, const std::string& text) {
  editor_.Tools.UpdateToolbarState({});
  const bool toggles =
      StaysDown(action) && GroupOf(action) != kAlignGroup && action != wpaNorm && action != wpaSellAll;
  TWpSelNr kind = toggles && editor_.Tools.IsButtonDown(action) ? TWpSelNr::IconReleased : TWpSelNr::IconPressed;
  editor_.DoToolBarIcon(nullptr, kind, text, GroupOf(action), NumberOf(action), 0);
}

bool EditorCommands::Click(TObject* sender, TWPAction action, bool down, const std::string& text) {
  if (action == wpaExit || GroupOf(action) == kDataGroup) return false;  // the window's business
  editor_.Tools.NoteClick(action, down);
  // Whatever comes of it, the buttons show the truth afterwards.
  const auto life = editor_.Life();
  const ScopeExit show_state([&] {
    if (life.expired()) return;
    IgnoringErrors([&] {
      editor_.Tools.SetButtonDown(action, StaysDown(action) && down);
      editor_.Tools.ForgetShownState();
      editor_.Tools.UpdateToolbarState({});
      editor_.Transfer.ReportEditState();
    });
  });
  return (down || StaysDown(action) || GroupOf(action) == kTableGroup) && Perform(sender, action, down, text);
}

bool EditorCommands::Perform(TObject* sender, TWPAction action, bool down, const std::string& text) {
  TWPSetModeControl& state = editor_.SetModeControl;
  switch (GroupOf(action)) {
    case kStyleGroup:
      if (action == wpaNorm && !down) return false;
      editor_.ApplyEdit([&] { Style(action, down); });
      return true;
    case kAlignGroup:
      if (down) editor_.ApplyEdit([&] { Align(action); });
      return false;
    case kEditGroup: return Edit(action, down);
    case kFileGroup: return File(action);
    case kViewGroup: return View(action, down);
    case kParagraphGroup:
      if (action == wpaParProtect) editor_.ApplyEdit([&] { state.SetParProtect(down); });
      if (action == wpaParKeep) editor_.ApplyEdit([&] { state.SetParKeep(down); });
      return false;
    case kTableGroup: Table(sender, action, down); return true;
    case kOutlineActionGroup: editor_.ApplyEdit([&] { Outline(action, down); }); return false;
    case kInsertGroup: Insert(action, text); return false;
    default: return false;
  }
}

void EditorCommands::Style(TWPAction action, bool down) {
  TextSelection& selection = engine_.Selection;
  const SeparateStep step(text_, UndoAction::ChangeAttributes);
  const ScopedValue unprotected(text_.Switches.IgnoreProtection, action == wpaProtected && !down);
  if (action == wpaNorm) selection.ChangeSelectionStyle({}, true);
  if (down && action == wpaSuperscript) selection.ChangeSelectionStyle({afsSub}, false);
  if (down && action == wpaSubscript) selection.ChangeSelectionStyle({afsSuper}, false);
  for (const StyleButton& button : kStyleButtons)
    if (button.action == action) selection.ChangeSelectionStyle({button.style}, down);
}

void EditorCommands::Align(TWPAction action) {
  TWPSetModeControl& state = editor_.SetModeControl;
  if (action == wpaLeft) state.SetAlignment(paralLeft);
  if (action == wpaRight) state.SetAlignment(paralRight);
  if (action == wpaJustified) state.SetAlignment(paralBlock);
  if (action == wpaCenter) state.SetAlignment(paralCenter);
}

bool EditorCommands::Edit(TWPAction action, bool down) {
  switch (action) {
    case wpaCopy: editor_.CopyToClipboard(); return true;
    case wpaCut: editor_.CutToClipboard(); return true;
    case wpaPaste: editor_.PasteFromClipboard(); return true;
    case wpaSellAll: down ? editor_.SelectAll() : editor_.HideSelection(); return true;
    case wpaHideSelection: editor_.HideSelection(); return true;
    case wpaSearch: editor_.Search.FindDialog(); return false;
    case wpaReplace:
      if (!editor_.GetReadOnly()) editor_.Search.ReplaceDialog();
      return false;
    case wpaSpellcheck: StartSpellCheck(SpellCheckMode::Check); return false;
    case wpaUndo: editor_.Undo(); return false;
    case wpaRedo: editor_.Redo(); return false;
    case wpaDeleteText: editor_.WMClear(); return false;
    case wpaSpellAsYouGo:
      StartSpellCheck(down ? SpellCheckMode::AsYouGoOn : SpellCheckMode::AsYouGoOff);
      return !down;
    case wpaStartThesaurus: StartSpellCheck(SpellCheckMode::Thesaurus); return false;
    default: return false;
  }
}

bool EditorCommands::File(TWPAction action) {
  EditorFiles& files = editor_.Files;
  switch (action) {
    case wpaNew:
      if (editor_.GetReadOnly() || !files.AskSaveChanges() || !editor_.CanEdit()) return false;
      editor_.Clear();
      return true;
    case wpaOpen: files.OpenDialog(); return true;
    case wpaSave: files.SaveAsDialog(); return true;
    case wpaClose:
      if (files.Save()) editor_.Clear();
      return true;
    default: return false;
  }
}

bool EditorCommands::View(TWPAction action, bool down) {
  switch (action) {
    case wpaPrint: editor_.Print(); return true;
    case wpaPrinterSetup: PrinterSetupDialog(); return true;
    case wpaPrintDialog: PrintDialog(); return true;
    case wpaFitWidth:
    case wpaFitHeight: {
      const TWPAutoZoom fitting = action == wpaFitWidth ? wpAutoZoomWidth : wpAutoZoomFullPage;
      editor_.Display.SetAutoZoom(down && editor_.Display.GetAutoZoom() != fitting ? fitting : wpAutoZoomOff);
      if (!down) editor_.SetZooming(kNormalZoom);
      return false;
    }
    case wpaZoomIn: editor_.SetZooming(ZoomedIn(editor_.GetZooming())); return true;
    case wpaZoomOut: editor_.SetZooming(ZoomedOut(editor_.GetZooming())); return true;
    case wpaNextPage: editor_.GotoPage(editor_.GetCursorPage() + 1); return true;
    case wpaPriorPage: editor_.GotoPage(editor_.GetCursorPage() - 1); return true;
    default: return false;
  }
}

void EditorCommands::Table(TObject* sender, TWPAction action, bool down) {
  EditorTables& tables = editor_.Tables;
  if (const std::optional<BorderChanges> borders = BordersOf(action, down)) {
    editor_.ApplyEdit([&] { SetBorders(engine_, *borders); });
    return;
  }
  switch (action) {
    case wpaCreateTable:
      if (!editor_.GetReadOnly()) ShowTableSelect(editor_.GetParent(), dynamic_cast<TControl*>(sender), &editor_);
      break;
    case wpaSelectRow: engine_.Selection.SelectRows(*text_.Cursor.par, 1); break;
    case wpaSelectColumn: engine_.Selection.SelectColumn(*text_.Cursor.par); break;
    case wpaInsRow: tables.InsertRow(); break;
    case wpaDelRow: tables.DeleteRow(); break;
    case wpaInsCol: tables.InsertColumn(); break;
    case wpaDelCol: tables.DeleteColumn(); break;
    case wpaSplitCells: tables.SplitCell(); break;
    case wpaCombineCell: tables.CombineCell(); break;
    default: break;
  }
}

void EditorCommands::Outline(TWPAction action, bool down) {
  TWPSetModeControl& state = editor_.SetModeControl;
  const SeparateStep step(text_, UndoAction::ChangeAttributes);
  switch (action) {
    case wpaBullets: down ? state.SetOutlineStyle(wp_bullet) : ChangeNumbering(ListKind::None, 0); break;
    case wpaNumbers: down ? ToggleNumbers() : ChangeNumbering(ListKind::None, 0); break;
    case wpaIncIndent: state.IncIndent(); break;
    case wpaDecIndent: state.DecIndent(); break;
    case wpaIsOutline:
      state.SetOutlineMode(down);
      down ? state.SetOutlineLevel(1) : state.SetExNumberStyle(nullptr);
      break;
    case wpaOutlineUp: DecOutlineLevel(text_); break;
    case wpaOutlineDown: IncOutlineLevel(text_); break;
    default: break;
  }
  engine_.FormatAndShow();
}

void EditorCommands::ToggleNumbers() {
  TWPSetModeControl& state = editor_.SetModeControl;
  if (state.GetOutlineStyle() > wp_bullet) return state.SetOutlineStyle(wp_none);
  const std::vector<TWPParRecord*> items = engine_.Marking.TargetParagraphs();
  if (items.empty()) return;
  const TWPRTFNumberingStyle* neighbour = NextNumbering(text_, items.back(), true);
  if (!neighbour) neighbour = NextNumbering(text_, items.front(), false);
  neighbour ? state.SetExNumberStyle(neighbour) : state.SetOutlineStyle(wp_1);
}

void EditorCommands::Insert(TWPAction action, const std::string& name) {
  EditorFields& fields = editor_.Fields;
  if (action == wpaInsertNumber) fields.InsertField(name);
  if (action == wpaEditHyperlink) fields.EditHyperlink();
  if (action != wapInsertField || !editor_.CanEdit()) return;
  const SeparateStep step(text_, UndoAction::Input);
  if (fields.InsertInsertpoint(WPFieldStartChar, AnsiToUtf16("<" + name + ">"), name) != 0)
    fields.InsertInsertpoint(WPFieldEndChar, {}, name);
}

// ---- Lists of the toolbar ----

bool EditorCommands::Choose(TWpSelNr kind, const std::string& text, int number) {
  bool allowed = false;
  editor_.ApplyEdit([&] {
    allowed = true;
    ApplyChoice(kind, text, number);
  });
  if (!allowed) text_.Io.LastIOResult = IoResult::Refused;
  editor_.Tools.ForgetShownState();
  engine_.View.RequestRepaint(kAttributeUpdates);
  return allowed;
}

void EditorCommands::ApplyChoice(TWpSelNr kind, const std::string& text, int number) {
  TWPSetModeControl& state = editor_.SetModeControl;
  switch (kind) {
    case TWpSelNr::FontName: {
      const int charset = text_.Header.Fonts[state.GetFontNr()].Charset;
      return state.SetFontNr(text_.Header.AddFontCharset(text, charset == kSymbolCharset ? 0 : charset));
    }
    case TWpSelNr::FontSize: return state.SetSize(number);
    case TWpSelNr::FontColor: return state.SetColor(number);
    case TWpSelNr::BackgroundColor: return state.SetBKColor(number);
    case TWpSelNr::ParagraphColor:
      if (number == state.GetParColor()) return;
      // The automatic colour is none; a full shading in it would be black on black.
      return ChangeShading(number == 0                 ? 0
                           : state.GetParShading() > 0 ? state.GetParShading()
                                                       : kFullShading,
                           number);
    case TWpSelNr::Alignment:
      if (number >= paralLeft && number <= paralBlock) state.SetAlignment(static_cast<TParAlign>(number));
      return;
    case TWpSelNr::ParagraphStyle:
    case TWpSelNr::StyleName: return state.SetStyleName(text);
    default: return;
  }
}

// ---- For the program ----

void EditorCommands::SetParagraphShading(int percent, int color) {
  editor_.ApplyEdit([&] { ChangeShading(percent, color); });
}

void EditorCommands::ChangeShading(int percent, int color) {
  TWPSetModeControl& state = editor_.SetModeControl;
  state.BeginChange();
  state.SetParColor(color);
  state.SetParShading(percent);
  state.EndChange();
}

void EditorCommands::SetNumbering(ListKind kind, int level) {
  editor_.ApplyEdit([&] { ChangeNumbering(kind, level); });
}

void EditorCommands::ChangeNumbering(ListKind kind, int level) {
  constexpr TWPNumberStyle kStyleOfKind[] = {wp_none, wp_none, wp_bullet, wp_1, wp_lg_a, wp_a, wp_lg_i, wp_i};
  TWPSetModeControl& state = editor_.SetModeControl;
  const SeparateStep step(text_, UndoAction::ChangeAttributes);
  state.BeginChange();
  state.SetOutlineStyle(kStyleOfKind[static_cast<int>(kind)]);
  state.SetOutlineLevel(level % kNumberingLevels);
  state.SetNumberStart(0);
  state.EndChange();
}

void EditorCommands::StartSpellCheck(SpellCheckMode mode) {
  if (mode == SpellCheckMode::AsYouGoOff) {
    for (TWPParRecord& par : text_.Body())
      par.ChangeAttrsUnmarked(0, par.Length(), [](TWPCharAttrRecord& attr) {
        attr.Style -= {afsMisSpelled, afsWasChecked};
      });
    engine_.Repaint();
  }
  Fire(OnStartSpellCheck, mode);
  if (mode == SpellCheckMode::AsYouGoOn) editor_.ReformatEx(true);
}

}  // namespace quillbox::wp
