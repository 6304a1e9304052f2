// The half of EditorTools that shows the state of the text on the toolbar.
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

constexpr int kMixed = -1;
constexpr WrtStyle kVisibleStyles{afsBold,      afsItalic,    afsHyperLink, afsSuper, afsSub,
                                  afsProtected, afsUnderline, afsStrikeOut, afsHidden};
constexpr TWPAction kCellCommands[] = {wpaCombineCell, wpaSplitCells, wpaSelectRow, wpaInsRow, wpaSelectColumn,
                                       wpaDelRow,      wpaDelCol,     wpaInsCol,    wpaBAllOn, wpaBInner};

size_t IndexOf(int group) { return (group >> 8) & 0xF; }
std::uint32_t BitOf(int number) { return std::uint32_t{1} << (number & 31); }

void SetBits(std::uint32_t& mask, std::uint32_t bits, bool on) { mask = on ? mask | bits : mask & ~bits; }

}  // namespace

// ---- Buttons ----

void EditorTools::SetButtonEnabled(int group, int number, bool enabled) {
  SetBits(disabled_[IndexOf(group)], number == 0 ? UINT32_MAX : BitOf(number), !enabled);
  if (TWPCustomToolCtrl* tool_bar = OwnToolBar()) tool_bar->EnableIcon(0, group, number, enabled);
}

void EditorTools::SetButtonEnabled(TWPAction action, bool enabled) {
  SetButtonEnabled(GroupOf(action), NumberOf(action), enabled);
}

void EditorTools::SetButtonDown(TWPAction action, bool down) {
  NoteClick(action, down);
  TWPCustomToolCtrl* tool_bar = OwnToolBar();
  if (tool_bar && down) tool_bar->SetIconDown(0, GroupOf(action), NumberOf(action));
  if (tool_bar && !down) tool_bar->SetIconUp(0, GroupOf(action), NumberOf(action));
}

void EditorTools::NoteClick(TWPAction action, bool down) {
  SetBits(down_[IndexOf(action)], BitOf(NumberOf(action)), down);
}

bool EditorTools::IsButtonEnabled(TWPAction action) const {
  return (disabled_[IndexOf(action)] & BitOf(NumberOf(action))) == 0;
}

bool EditorTools::IsButtonDown(TWPAction action) const {
  return (down_[IndexOf(action)] & BitOf(NumberOf(action))) != 0;
}

void EditorTools::ShowInList(TWpSelNr kind, const std::string& text, int number) {
  if (TWPCustomToolCtrl* tool_bar = OwnToolBar()) tool_bar->UpdateSelection(kind, text, number);
}

// ---- What has changed ----

void EditorTools::ForgetShownState() {
  shown_par_.reset();
  shown_chars_.reset();
}

void EditorTools::ShowEverything() {
  ForgetShownState();
  if (editor_.InBulkUpdate()) return;
  UpdateToolbarState(kAllUpdates);
  if (OwnToolBar()) editor_.Transfer.ReportEditState();
}

void EditorTools::UpdateToolbarState(UpdateFlags flags) {
  if (editor_.BeingDestroyed()) return;
  ShowUndoState();
  SetButtonDown(wpaFitWidth, editor_.Display.GetAutoZoom() == wpAutoZoomWidth);
  SetButtonDown(wpaFitHeight, editor_.Display.GetAutoZoom() == wpAutoZoomFullPage);
  RefreshCharState();
  if (flags.Has(UpdateFlag::Ruler)) UpdateRuler();
  RefreshParagraphState();
  UpdateVertRuler();
}

void EditorTools::ShowUndoState() {
  SetButtonEnabled(wpaUndo, text_.EditOptions.Has(wpActivateUndo) && text_.History.CanUndo());
  SetButtonEnabled(wpaRedo, text_.EditOptions.Has(wpActivateRedo) && text_.History.CanRedo());
}

void EditorTools::ShowEditState(bool selection_marked, bool clipboard_not_empty) {
  SetButtonEnabled(wpaPaste, clipboard_not_empty);
  for (const TWPAction action : {wpaCopy, wpaCut, wpaDeleteText, wpaHideSelection})
    SetButtonEnabled(action, selection_marked);
  SetButtonDown(wpaSellAll, editor_.HasSelection() && editor_.GetSelLength() == text_.Edited().Length());
}

// ---- The paragraph ----

void EditorTools::RefreshParagraphState() {
  if (editor_.BeingDestroyed()) return;
  TWPSetModeControl& state = editor_.SetModeControl;
  const TWPParRecord& par = state.ShownParagraph();
  const ShownPar now{par.Properties(), par.Cell() ? std::optional(*par.Cell()) : std::nullopt,
                     text_.CellSelCount > 0};
  if (std::exchange(shown_par_, now) == now) return;
  ShowParagraphButtons(par);
  ShowInList(TWpSelNr::ParagraphColor, {}, par.Color);
  ShowInList(TWpSelNr::Alignment, {}, par.Align);
  ShowInList(TWpSelNr::StyleName, state.GetStyleName(), par.StyleNo);
  UpdateRuler();
  Fire(OnParagraphAttrChange, state);
}

void EditorTools::ShowParagraphButtons(const ParProperties& par) {
  SetButtonDown(wpaParProtect, par.Has(parProtected));
  SetButtonDown(wpaParKeep, par.Has(parKeepTogether));
  constexpr TWPAction kByAlignment[] = {wpaLeft, wpaCenter, wpaRight, wpaJustified};
  SetButtonDown(kByAlignment[par.Align], true);
  for (const TWPAction action : kByAlignment)
    if (action != kByAlignment[par.Align]) SetButtonDown(action, false);

  const TWPRTFNumberingStyle* numbering = text_.NumberStyles.StyleOfParagraph(par);
  SetButtonDown(wpaBullets, numbering && numbering->Style == wp_bullet);
  SetButtonDown(wpaNumbers, numbering ? numbering->Style > wp_bullet : par.NumLevel > 0);

  if (text_.CellSelCount > 0) return;
  const auto has = [&](BorderSet sides) { return par.BrdLines.Has(Border::On) && par.BrdLines.HasAll(sides); };
  SetButtonDown(wpaBLeft, has({Border::Left}));
  SetButtonDown(wpaBTop, has({Border::Top}));
  SetButtonDown(wpaBRight, has({Border::Right}));
  SetButtonDown(wpaBBottom, has({Border::Bottom}));
  SetButtonDown(wpaBInner, has(kBorderSides));
  SetButtonDown(wpaBOuter, has(kBorderSides));
}

// ---- The characters ----

void EditorTools::RefreshCharState() {
  if (editor_.BeingDestroyed()) return;
  ShownChars now{.attr = text_.CurrentAttr,
                 .mixed = {},
                 .selected = editor_.HasSelection(),
                 .in_table = text_.Cursor.par->IsCell(),
                 .in_outline = editor_.SetModeControl.GetOutlineLevel() > 0};
  // Protection is never written with: it is that of the text itself.
  const TextPos first = text_.Selection().start;
  if (first.offset < first.par->Length())
    now.attr.Style.Take({afsProtected}, first.par->AttrAt(first.offset).Style);
  if (now.selected && text_.EditOptions.Has(wpToolBarDisableDifferentFontsInSelections)) {
    const ScopedValue kept(text_.CurrentAttr, text_.CurrentAttr);
    SelectionSummary summary;
    GetSelectionAttributes(text_, summary);
    now.mixed = summary.Different;
  }
  if (std::exchange(shown_chars_, now) == now) return;
  SetButtonEnabled(wpaCreateTable, !now.in_table);
  for (const TWPAction action : kCellCommands) SetButtonEnabled(action, now.in_table);
  SetButtonDown(wpaIsOutline, now.in_outline);
  ShowStyleButtons(now);
  ShowCharLists(now);
  Fire(OnCharacterAttrChange, editor_.SetModeControl);
}

void EditorTools::ShowStyleButtons(const ShownChars& chars) {
  for (const StyleButton& button : kStyleButtons) SetButtonDown(button.action, chars.attr.Style.Has(button.style));
  SetButtonDown(wpaNorm, !chars.selected && !chars.attr.Style.HasAny(kVisibleStyles));
}

void EditorTools::ShowCharLists(const ShownChars& chars) {
  const TWPSetModeControl& state = editor_.SetModeControl;
  const auto unless_mixed = [&](Differs what, int value) { return chars.mixed.Has(what) ? kMixed : value; };
  ShowInList(TWpSelNr::FontName, chars.mixed.Has(Differs::Font) ? std::string() : state.GetFontName(), 0);
  ShowInList(TWpSelNr::FontSize, {}, unless_mixed(Differs::Size, state.GetSize()));
  ShowInList(TWpSelNr::FontColor, {}, unless_mixed(Differs::TextColor, state.GetColor()));
  ShowInList(TWpSelNr::BackgroundColor, {}, unless_mixed(Differs::BGColor, state.GetBKColor()));
}

}  // namespace quillbox::wp
