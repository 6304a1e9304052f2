// The editor's life, its settings, and the way from the window to its parts.
#include "wordproc/ui/editor/rtf_edit.h"

#include "platform/ui/forms.h"
#include "wordproc/document/undo/undo_stack.h"
#include "wordproc/ui/editor/engine_link.h"
#include "wordproc/ui/editor/hyperlinks.h"

namespace quillbox::wp {
namespace {

constexpr TWPEditOptions kDefaultEditOptions{
    wpTableResizing,           wpTableColumnResizing, wpObjectMoving,       wpObjectResizingWidth,
    wpObjectResizingHeight,    wpObjectSelecting,     wpObjectDeletion,     wpSpreadsheetCursorMovement,
    wpObjectResizingKeepRatio, wpActivateUndo,        wpActivateUndoHotkey, wpMoveCPOnPageUpDown};
constexpr int kNormalSize = 100;  // percent
constexpr int kSmallestSize = 10;

std::array<TCharacterAttr*, 7> AllOf(Highlights& highlights) {
  return {&highlights.InsertPointAttr,    &highlights.HiddenTextAttr,    &highlights.AutomaticTextAttr,
          &highlights.HyperlinkTextAttr,  &highlights.ProtectedTextAttr, &highlights.BookmarkTextAttr,
          &highlights.FieldObjectTextAttr};
}

}  // namespace

// ---- Life ----

TWPCustomRtfEdit::TWPCustomRtfEdit(TComponent* owner)
    : TWPCustomRtfEditPrint(owner), link_(std::make_unique<EngineLink>(*this)) {
  Engine().SetLayoutFlags({PaintMode::NoCanvas});
  Engine().View.SetWYSIWYG(Display.GetWYSIWYG());
  Document().EditOptions = kDefaultEditOptions;
  ConnectEngine();
  SetParentFont(false);
  SetColor(clWindow);
  SetCursor(crIBeam);
  SetBorderStyle(bsSingle);
  SetTabStop(true);
  control_style_ |= csClickFocus | csGrows;
}

TWPCustomRtfEdit::~TWPCustomRtfEdit() { Destroying(); }

void TWPCustomRtfEdit::ConnectEngine() {
  TWPRTFTextInput& engine = Engine();
  engine.SetEditorLink(link_.get());
  engine.Editing.OnTextChanged = [this](TObject*) {
    if (!Keys.Typing()) UpdateWritingAttr();  // she goes on in the look that she has chosen
  };
  engine.Editing.OnClearCells = [this](TObject*) { ClearSelectedCells(); };
  engine.Text.Events.OnTextObjectCheck = [this](TObject*, ObjectPtr& object, bool& call_again) {
    InitTextObject(object, call_again);
  };
  engine.Text.Events.OnUndoChange = [this](TObject*, TWPUndoStack& stack) {
    if (OnUndoChange) OnUndoChange(this, stack);
    UndoStackChanged();
  };
  for (TCharacterAttr* highlight : AllOf(engine.Text.Highlights))
    highlight->OnChange = [this](WrtStyle, bool measure_again) { TextAttrChanged(measure_again); };
}

// No call of the engine may reach an editor that is partly gone.
void TWPCustomRtfEdit::BeforeDestruction() {
  TWPRTFTextInput& engine = Engine();
  engine.Editing = {};
  engine.Events = {};
  engine.Layout.Events = {};
  const auto object_destroying = engine.Text.Events.OnTextObjectDestroying;
  engine.Text.Events = {};
  engine.Text.Events.OnTextObjectDestroying = object_destroying;
  for (TCharacterAttr* highlight : AllOf(engine.Text.Highlights)) highlight->OnChange = nullptr;
  ObjectEnv.HideFrame();
  engine.SetLayoutFlags({PaintMode::NoCanvas});
  engine.SetEditorLink(nullptr);
  SetWPUndoStack(nullptr);
  TWPCustomRtfEditPrint::BeforeDestruction();
}

void TWPCustomRtfEdit::Loaded() {
  GetHeader().SignalChange();  // not all settings of the header do so
  Engine().View.ScrollTo(0, 0);
  Engine().SetAttrFromFont(Engine().DefaultFont);
  PaperDefs().LoadPaperList(Display.GetWYSIWYG());
  TWPCustomRtfEditPrint::Loaded();
}

void TWPCustomRtfEdit::CreateWnd() {
  TWPCustomRtfEditPrint::CreateWnd();
  if (!Document().IsEmpty()) UpdateWritingAttr();
  Display.WindowCreated();
  if (OnWorkOnTextChanged) OnWorkOnTextChanged(this);
  Engine().View.RequestRepaint(kAllUpdates);
}

void TWPCustomRtfEdit::DestroyWnd() {
  Display.WindowDestroyed();
  TWPCustomRtfEditPrint::DestroyWnd();
}

// ---- Settings ----

void TWPCustomRtfEdit::SetEditOptions(TWPEditOptions options) {
  Document().EditOptions = options;
  Engine().FormatAndShow();
  ObjectEnv.RefreshFrame();
  Engine().View.RequestRepaint(kAllUpdates);
}

void TWPCustomRtfEdit::SetZooming(int percent) { Display.Zoom(std::max(percent, kSmallestSize)); }

void TWPCustomRtfEdit::SetResizing(int percent) {
  percent = percent <= 0 ? kNormalSize : std::max(percent, kSmallestSize);
  if (percent == GetResizing()) return;
  Engine().View.SetResizing(percent);
  KeepCursorVisible();
}

void TWPCustomRtfEdit::SetWordWrap(bool at_window) {
  Engine().Box.Modes.Set(wpemLimitTextWidth, at_window);
  Engine().Box.UpdateEditBoxMode();
  Engine().View.SetWordWrap(at_window);
}

void TWPCustomRtfEdit::SetInserting(bool on) {
  Document().Inserting = on;
  if (const auto& tell = Document().Events.OnSetStatusString)
    tell(this, StatusKind::InsertMode, "INS", on ? "INS" : "");
  Engine().View.MakeCursorVisible();
}

void TWPCustomRtfEdit::SetMaxLength(int length) {
  Engine().Box.MaxLength = std::max(length, 0);
  Engine().Box.UpdateEditBoxMode();
}

void TWPCustomRtfEdit::SetEditBoxModes(TWPEditBoxModes modes) {
  const TWPEditBoxModes added = modes - Engine().Box.Modes;
  if (added.Has(wpemLimitTextHeight))
    modes.Remove(wpemCheckTextFlow);
  else if (added.Has(wpemCheckTextFlow))
    modes.Remove(wpemLimitTextHeight);
  Engine().Box.Modes = modes;
  SetWordWrap(modes.Has(wpemLimitTextWidth));
  Engine().Box.UpdateEditBoxMode();
  if (!modes.Has(wpemLimitTextHeight)) return;
  const bool keeps_horizontal =
      !GetWordWrap() && Display.GetScrollBars() != ssNone && Display.GetScrollBars() != ssVertical;
  Display.SetScrollBars(keeps_horizontal ? ssHorizontal : ssNone);
}

void TWPCustomRtfEdit::SetDBCSMode(TWPDBCSMode mode) {
  Engine().Layout.Settings.DBCSMode = mode.Has(wpdb_Enabled) ? mode : TWPDBCSMode{};
  Engine().FormatAndShow();
}

void TWPCustomRtfEdit::SetFormatOptions(TWPFormatOptions options) {
  Document().FormatOptions = options;
  Engine().FormatAndShow();
}

void TWPCustomRtfEdit::SetMemoryFormat(TWPMemoryFormat format) {
  Document().SetMemoryFormat(format);
  Engine().FormatAndShow();
}

void TWPCustomRtfEdit::SetNoBlockMarking(bool on) {
  if (Engine().Marking.NoBlockMarking && !on) HideSelection();
  Engine().Marking.NoBlockMarking = on;
}

void TWPCustomRtfEdit::SetDefaultFont(const TWPFont& font) {
  Engine().DefaultFont.Assign(font);
  if (!Document().IsEmpty()) return;
  Engine().SetAttrFromFont(font);
  Document().FirstPar()->Attr = Document().CurrentAttr;
  Engine().FormatParagraph(*Document().FirstPar());
  Engine().View.RequestRepaint(kAttributeUpdates);
}

void TWPCustomRtfEdit::SetWPStyleCollection(TWPCustomStyleCollection* collection) {
  TWPCustomRtfEditPrint::SetWPStyleCollection(collection);
  if (!collection) return;
  TWPRTFText& text = Document();
  collection->ApplyStyles(text, text.Cursor.par);
  if (text.Cursor.par->StyleNo != 0) text.CurrentAttr = text.Cursor.par->Attr;
  Engine().FormatAndShow();
}

void TWPCustomRtfEdit::SetWorkOnText(TextLayer layer) {
  if (layer == GetWorkOnText()) return;
  ObjectEnv.HideFrame();
  Document().SelectHeaderFooterText(layer);
}

void TWPCustomRtfEdit::TextAttrChanged(bool measure_again) {
  if (measure_again) Engine().RefreshLayout();
  Engine().Repaint();
}

// ---- What descendants add to ----

void TWPCustomRtfEdit::ChangePageSize() {
  if (OnChangePageSize) OnChangePageSize(this);
}

void TWPCustomRtfEdit::UpdateSize() { Display.TellSize(); }

void TWPCustomRtfEdit::DoHyperlink(const std::string& text, const std::string& target, int line) {
  if (Mouse.HyperLinkEvent) return Mouse.HyperLinkEvent(this, text, target, line);
  if (const std::string address = SafeAddressOf(text, target); !address.empty()) OpenAddress(address);
}

void TWPCustomRtfEdit::DoAfterCompleteWord(char16_t delimiter) {
  if (AfterCompleteWordEvent) AfterCompleteWordEvent(this, delimiter);
}

void TWPCustomRtfEdit::DoEditState(bool selection_marked, bool clipboard_not_empty) {
  if (Transfer.EditStateEvent) Transfer.EditStateEvent(this, selection_marked, clipboard_not_empty);
}

void TWPCustomRtfEdit::UndoStackChanged() {
  if (OnChangeUndoStack) OnChangeUndoStack(&Document().History.GetUndoStack());
}

// ---- From the window ----

unsigned TWPCustomRtfEdit::WantedKeys() const {
  return kWantArrows | kWantChars | kWantAllKeys | (Keys.WantTabs ? kWantTab : 0u);
}

void TWPCustomRtfEdit::CMMouseLeave() {
  TWPCustomRtfEditPrint::CMMouseLeave();
  Mouse.Leave();
}

void TWPCustomRtfEdit::CMColorChanged() {
  Engine().Painter.PaperColor = Document().Background.Color = GetColor();
  TWPCustomRtfEditPrint::CMColorChanged();
}

void TWPCustomRtfEdit::KeyDown(int& key, TShiftState shift) {
  const auto life = Life();
  TWPCustomRtfEditPrint::KeyDown(key, shift);
  if (!life.expired() && key != 0) Keys.KeyDown(key, shift);
}

void TWPCustomRtfEdit::WMChar(TKeyMessage& message) {
  typed_ = message;
  TWPCustomRtfEditPrint::WMChar(message);
}

void TWPCustomRtfEdit::KeyPress(char& key) {
  const TKeyMessage typed = std::exchange(typed_, {});
  const auto life = Life();
  TWPCustomRtfEditPrint::KeyPress(key);
  if (life.expired() || key == '\0') return;
  // A handler may have put another character in the typed one's place.
  const bool as_typed = typed.wide != 0 && typed.key == static_cast<unsigned char>(key);
  Keys.Character(as_typed ? typed.wide : AnsiToUnicodeChar(key), typed.shift);
}

void TWPCustomRtfEdit::WMSetFocus(TWinControl* previous) {
  Display.FocusChanged(true);
  Transfer.ReportEditState();
}

void TWPCustomRtfEdit::WMKillFocus(TWinControl* next) {
  Display.FocusChanged(false);
  Mouse.FocusLost();
}

void TWPCustomRtfEdit::WMMouseWheel(TWheelMessage& message) {
  const auto life = Life();
  TWPCustomRtfEditPrint::WMMouseWheel(message);
  if (!life.expired() && !message.handled) Display.Wheel(message);
}

void TWPCustomRtfEdit::WMTimer(int id) {
  if (id == EditorDisplay::kLayoutTimer) Display.LayOutMore();
  if (id == EditorMouse::kScrollTimer) Mouse.AutoScroll();
  if (id == EditorTransfer::kDragTimer) Transfer.FollowDrag();
}

void TWPCustomRtfEdit::WMClear() {
  if (Engine().Selection.HasSelection()) ApplyEdit([this] { ClearSelection(); });
}

void TWPCustomRtfEdit::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  Mouse.Down(button, shift, {x, y});
}

void TWPCustomRtfEdit::DragOver(TObject* source, int x, int y, bool& accept) {
  Transfer.HandleDragOver(source, {x, y}, accept);
}

}  // namespace quillbox::wp
