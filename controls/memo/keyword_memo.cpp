// The memo as a control: its life, its published properties, and what happens to its window.

#include "controls/memo/keyword_memo.h"

#include <cmath>

#include "controls/memo/view/line_painter.h"
#include "controls/memo/view/memo_keys.h"
#include "controls/memo/view/window_painter.h"
#include "platform/base/properties.h"
#include "platform/base/reference_property.h"

namespace quillbox::memo {
namespace {

enum Timer { kLayoutTimer = 1, kScrollTimer };

const std::vector<std::string> kOptionNames = {"pmoKeepColumnPos",
                                               "pmoPutExtraSpaces",
                                               "pmoWrapCaret",
                                               "pmoInsertKeyActive",
                                               "pmoWideOverwriteCaret",
                                               "pmoLargeWordSelect",
                                               "pmoAutoScrollBars",
                                               "pmoNoDragnDrop",
                                               "pmoAutoIndent",
                                               "pmoBackIndent",
                                               "pmoWindowsSelColors",
                                               "pmoFullLineSelect",
                                               "pmoDiscardTrailingSpaces",
                                               "pmoNoFineScroll",
                                               "pmoNoLineSelection",
                                               "pmoNoDefaultPopup",
                                               "pmoBlockSelection",
                                               "pmoAutoLineBreak",
                                               "pmoPlainClipboard"};

PropertyValue Number(std::int64_t value) { return value; }

}  // namespace

const ClassInfo& TKeywordMemo::Info() {
  using M = TKeywordMemo;
  static const ClassInfo info =
      ClassTable<M>("TKeywordMemo", TCustomControl::Info())
          .Enumeration("Alignment", {"taLeftJustify", "taRightJustify", "taCenter"}, &M::GetAlignment,
                       &M::SetAlignment, taLeftJustify)
          .Enumeration("BorderStyle", {"bsNone", "bsSingle"}, &M::GetBorderStyle, &M::SetBorderStyle, bsSingle)
          .Property("Cursor", &M::GetCursor, &M::SetCursor, Number(crIBeam))
          .Property("HideSelection", &M::GetHideSelection, &M::SetHideSelection, true)
          .Enumeration("ScrollBars", {"ssNone", "ssHorizontal", "ssVertical", "ssBoth"}, &M::GetScrollBars,
                       &M::SetScrollBars, ssVertical)
          .Field("WantTabs", &M::WantTabs, true)
          .Property("WordWrap", &M::GetWordWrap, &M::SetWordWrap, true)
          .Object<TFont>("AltFont", &M::AltFont)
          .Property("ApplyKeyWords", &M::GetApplyKeyWords, &M::SetApplyKeyWords, true)
          .Property("ApplyStartStopKeys", &M::GetApplyStartStopKeys, &M::SetApplyStartStopKeys, true)
          .Object<TPicture>("BackgroundBmp", &M::BackgroundBmp)
          .Property("CaretWidth", &M::GetCaretWidth, &M::SetCaretWidth, Number(1))
          .Property("ColumnWrap", &M::GetColumnWrap, &M::SetColumnWrap, Number(0))
          .Property("DisplayOnly", &M::GetDisplayOnly, &M::SetDisplayOnly, false)
          .Field("EnableHotKeys", &M::EnableHotKeys, true)
          .Object<TPen>("EndOfTextMark", &M::EndOfTextMark)
          .Property("HighlightBackgnd", &M::GetHighlightBackgnd, &M::SetHighlightBackgnd, Number(clWindow))
          .Property("HighlightColor", &M::GetHighlightColor, &M::SetHighlightColor, Number(clRed))
          .Property("Justified", &M::GetJustified, &M::SetJustified, false)
          .Add(Reference<M, TMemoHighlighter>("Highlighter", &M::GetHighlighter, &M::SetHighlighter))
          .Object<TKeywordList>("Keywords", &M::Keywords)
          .Property("LeftMargin", &M::GetLeftMargin, &M::SetLeftMargin, Number(8))
          .Property("LineHeight", &M::FixedLineHeight, &M::SetLineHeight, Number(0))
          .Field("MouseWheelFactor", &M::MouseWheelFactor, Number(-1))
          .Field("NullReplacement", &M::NullReplacement, Number(0))
          .Set("Options", kOptionNames, &M::GetOptions, &M::SetOptions, kDefaultOptions)
          .Property("Overwrite", &M::GetOverwrite, &M::SetOverwrite, false)
          .Field("PassOverCodes", &M::PassOverCodes, true)
          .Property("ReadOnly", &M::GetReadOnly, &M::SetReadOnly, false)
          .Object<TPen>("RightLinePen", &M::RightLinePen)
          .Property("RightLinePos", &M::GetRightLinePos, &M::SetRightLinePos, Number(0))
          .Property("RightMargin", &M::GetRightMargin, &M::SetRightMargin, Number(8))
          .Property("SelBackColor", &M::GetSelBackColor, &M::SetSelBackColor, Number(clHighlight))
          .Property("SelTextColor", &M::GetSelTextColor, &M::SetSelTextColor, Number(clHighlightText))
          .Property("Separators", &M::GetSeparators, &M::SetSeparators, SeparatorSet().Characters())
          .Field("ShowEndParSelected", &M::ShowEndParSelected, true)
          .Object<TPen>("SpecUnderline", &M::SpecUnderline)
          .Object<TStartStopKeyList>("StartStopKeys", &M::StartStopKeys)
          .Property("StaticFormat", &M::GetStaticFormat, &M::SetStaticFormat, true)
          .Property("TabStops", &M::GetTabStops, &M::SetTabStops, Number(8))
          .Property("UndoMaxSpace", &M::GetUndoMaxSpace, &M::SetUndoMaxSpace, Number(UndoList::kDefaultMaxSpace))
          .Property("UndoMaxLevel", &M::GetUndoMaxLevel, &M::SetUndoMaxLevel, Number(UndoList::kDefaultMaxLevel))
          .Enumeration("UpperCaseType", {"pmuAscii", "pmuAnsi", "pmuUserDefined"}, &M::GetUpperCaseType,
                       &M::SetUpperCaseType, pmuAscii)
          .Enumeration("UpdateMode", {"umImmediate", "umOnNeed", "umBackground"}, &M::GetUpdateMode,
                       &M::SetUpdateMode, umBackground)
          .ReadOnlyText("Version", M::Version())
          .Object<TStrings>("Lines", &M::Lines)
          // Behind the text, which may bring its own.
          .Enumeration("LineBreak", {"pbCRLF", "pbLFCR", "pbCR", "pbLF"}, &M::LineBreak, pbCRLF);
  return info;
}
const ClassInfo& TKeywordMemo::Class() const { return Info(); }

TKeywordMemo::TKeywordMemo(TComponent* owner) : TCustomControl(owner) {
  SetColor(clWindow);
  SetBorderStyle(bsSingle);
  SetTabStop(true);
  SetCursor(crIBeam);
  SetBounds(0, 0, PreferredSize().cx, PreferredSize().cy);
  end_of_text_mark_.SetColor(clRed);
  special_underline_.SetColor(clRed);
  right_line_pen_.SetColor(clGray);
  right_line_pen_.SetStyle(psDot);
  for (TNotifyEvent* changed : {&alt_font_.OnChange, &background_.OnChange, &end_of_text_mark_.OnChange,
                                &right_line_pen_.OnChange, &special_underline_.OnChange})
    *changed = [this](TObject*) { view_.Refresh(); };
  editor_.OnEdited = [this](int start, int stop) { Edited(start, stop); };
  layout_.OnProgress = [this](int percent) { ReportProgress(percent); };
}

TKeywordMemo::~TKeywordMemo() {
  Destroying();
  SetHighlighter(nullptr);
}

void TKeywordMemo::Loaded() {
  TCustomControl::Loaded();
  ClearUndo();
  ReApplyKeywords();
}

TMemoNavigator::TMemoNavigator(TComponent* memo) {
  if (!memo) return;
  auto* keyword_memo = dynamic_cast<TKeywordMemo*>(memo);
  if (!keyword_memo) throw Exception("Internal error: component is not a TKeywordMemo");
  Attach(keyword_memo->Store());
}

// ---- Telling others ----

void TKeywordMemo::Fire(const TNotifyEvent& event) {
  if (event) event(this);
}

void TKeywordMemo::AddListener(MemoListener* listener) {
  RemoveListener(listener);
  listeners_.emplace_back(listener);
}

void TKeywordMemo::RemoveListener(MemoListener* listener) {
  std::erase_if(listeners_, [listener](const TRef<MemoListener>& each) { return !each || each == listener; });
}

void TKeywordMemo::Notify(const MemoNotice& notice) {
  for (const TRef<MemoListener>& listener : std::vector(listeners_))
    if (listener) listener->MemoNotified(*this, notice);
}

void TKeywordMemo::ReportProgress(int percent) {
  constexpr std::chrono::milliseconds kPause{300};
  progress_ = percent;
  const auto now = std::chrono::steady_clock::now();
  if (percent < 100 && now - progress_told_ < kPause) return;
  progress_told_ = now;
  Fire(OnProgress);
}

// ---- Highlighting ----

void TKeywordMemo::ReApplyKeywords() {
  marker_.Forget();
  view_.Refresh();
}

void TKeywordMemo::SetDynFormat(const TMemoNavigator& from, const TMemoNavigator& to, bool mark, bool rule_made,
                                const DynFormatEntry& entry) {
  layout_.ThroughOffset(std::max(from.GetOffset(), to.GetOffset()));
  marker_.SetDynFormat(from.GetOffset(), to.GetOffset(), rule_made, entry);
  if (mark && !layout_.Working()) view_.Refresh();
}

void TKeywordMemo::SetHighlighter(TMemoHighlighter* highlighter) {
  if (marker_.Highlighter) std::erase(marker_.Highlighter->Memos, this);
  marker_.Highlighter = highlighter;
  if (highlighter) highlighter->Memos.push_back(this);
}

// ---- Places ----

int TKeywordMemo::ColumnToX(int paragraph, int column, int line) {
  layout_.Through(paragraph);
  return view_.Placed(text_.FirstLine(paragraph) + line).X(column);
}

int TKeywordMemo::XToColumn(int paragraph, bool keep_column, int x, int line) {
  layout_.Through(paragraph);
  const PlacedLine placed = view_.Placed(text_.FirstLine(paragraph) + line);
  const int under = placed.ColumnUnder(x);
  // The caret can stand inside the gap of a tab, as virtual space behind its start.
  return keep_column && under < placed.End() && GetParagraph(paragraph)[under] == '\t' ? under : placed.ColumnAt(x);
}

int TKeywordMemo::LineToY(int distance) { return distance * view_.LineHeight() - view_.PixelsAboveTop(); }

int TKeywordMemo::YToLine(int y) { return (y + view_.PixelsAboveTop()) / view_.LineHeight(); }

void TKeywordMemo::SetWordWrap(bool on) {
  if (on == word_wrap_) return;
  editor_.Block.reset();
  SetAndScrollLeft(word_wrap_, on);
  ScrollInView();
}

// ---- Other canvases ----

void TKeywordMemo::LayoutForCanvas(TCanvas* canvas, int width) {
  if (!canvas) return view_.MeasureFor(std::nullopt);
  view_.MeasureFor(MemoView::Device{canvas->PixelsPerInchY(), width});
  layout_.All();
}

void TKeywordMemo::PaintLines(TCanvas& canvas, int first, int last, TPoint origin, double pitch) {
  const SavedCanvas saved(canvas);
  const int height = view_.LineHeight();
  LinePainter painter(canvas, *this, layout_.Measure(), height);
  LineRoom room = view_.Room();
  room.left += origin.x;
  room.right += origin.x;
  layout_.ThroughLine(last);
  for (int line = std::max(first, 0); line <= std::min(last, LineCount() - 1); ++line) {
    const int index = text_.ParagraphOfLine(line);
    const ParagraphRecord& paragraph = text_.Paragraph(index);
    const int top = origin.y + static_cast<int>(std::lround((line - first) * pitch));
    if (paragraph.background != kNoColor)
      painter.Fill({room.left, top, room.right, top + height}, paragraph.background);
    painter.Paint(PlacedLine(paragraph, line - text_.FirstLine(index), layout_.Measure(), room), top);
  }
}

void TKeywordMemo::AssignLook(TKeywordMemo& other) {
  InOneUpdate([&] {
    Font().Assign(other.Font());
    SetColor(other.GetColor());
    for (const char* name : {"Alignment",     "AltFont",    "ApplyKeyWords", "ApplyStartStopKeys", "BackgroundBmp",
                             "BorderStyle",   "ColumnWrap", "EndOfTextMark", "HighlightBackgnd",   "HighlightColor",
                             "Justified",     "LeftMargin", "LineHeight",    "NullReplacement",    "RightMargin",
                             "ScrollBars",    "Separators", "SpecUnderline", "StaticFormat",       "TabStops",
                             "UpperCaseType", "WordWrap"})
      SetProperty(*this, name, GetProperty(other, name));
  });
}

// ---- The window ----

void TKeywordMemo::CreateWnd() {
  TCustomControl::CreateWnd();
  editor_.VirtualSpace = 0;
  view_.Refresh();
}

void TKeywordMemo::Paint() { PaintMemo(*this, Canvas()); }

void TKeywordMemo::Resize() {
  view_.Refresh();
  TCustomControl::Resize();
}

void TKeywordMemo::CMFontChanged() {
  TCustomControl::CMFontChanged();
  if (!HandleAllocated()) return;
  view_.Refresh();
  const bool at_top = view_.VerticalPosition() == 0;
  view_.ScrollTo(0, 0);
  if (at_top) Fire(OnVScroll);  // the lines have another height all the same
}

void TKeywordMemo::ContinueLayout() {
  if (update_mode_ == umBackground && !text_.AllLaidOut()) SetTimer(kLayoutTimer, 0);
  if (text_.AllLaidOut() && progress_ != 100) ReportProgress(100);
}

void TKeywordMemo::SetScrollPause(int milliseconds) {
  milliseconds > 0 ? SetTimer(kScrollTimer, milliseconds) : KillTimer(kScrollTimer);
}

void TKeywordMemo::WMTimer(int id) {
  if (id == kScrollTimer) return mouse_.ScrollOn();
  constexpr std::chrono::milliseconds kSlice{25};
  KillTimer(kLayoutTimer);
  if (Updating() || update_mode_ != umBackground) return;
  layout_.WorkFor(kSlice);
  view_.Refresh();
}

void TKeywordMemo::WMVScroll(TScrollMessage& message) {
  if (!Updating()) view_.ScrollVertically(message);
}

void TKeywordMemo::WMHScroll(TScrollMessage& message) {
  if (!Updating()) view_.ScrollHorizontally(message);
}

// ---- Mouse ----

TCursor TKeywordMemo::CursorAt(TPoint at) { return Updating() ? GetCursor() : mouse_.CursorAt(at); }

bool TKeywordMemo::ShowsOwnMenu() const { return !PopupMenu && !OnContextPopup && !editor_.Has(pmoNoDefaultPopup); }

void TKeywordMemo::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  const auto life = Life();
  TCustomControl::MouseDown(button, shift, x, y);
  if (life.expired()) return;
  FocusIfPossible();
  if (button == mbLeft) mouse_.Press(shift, {x, y});
  if (OnAfterMouseDown) OnAfterMouseDown(this, button, shift, x, y);
}

void TKeywordMemo::MouseMove(TShiftState shift, int x, int y) {
  TCustomControl::MouseMove(shift, x, y);
  mouse_.Move(shift, {x, y});
}

void TKeywordMemo::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  const auto life = Life();
  TCustomControl::MouseUp(button, shift, x, y);
  if (!life.expired() && button == mbLeft) mouse_.Release(shift, {x, y});
}

void TKeywordMemo::DblClick() {
  mouse_.DoubleClick();  // first, so that a handler finds the word selected
  TCustomControl::DblClick();
}

void TKeywordMemo::WMRButtonUp(TMouseMessage& message) {
  // Where nobody waits for clicks on spans, the menu is there for them as for all other text.
  const bool spans_answer = OnContext || !listeners_.empty() || marker_.Highlighter;
  const auto life = Life();
  if (spans_answer && mouse_.ClickSpan(mbRight, message.Pos())) message.handled = true;
  if (life.expired()) return;
  const bool own_menu = !message.handled && ShowsOwnMenu();
  TCustomControl::WMRButtonUp(message);
  if (!life.expired() && own_menu) mouse_.Menu().Popup(ClientToScreen(message.Pos()));
}

void TKeywordMemo::WMMouseWheel(TWheelMessage& message) {
  TCustomControl::WMMouseWheel(message);
  if (message.handled || Updating()) return;
  view_.Wheel(message.delta);
  message.handled = true;
}

// ---- Keyboard ----

unsigned TKeywordMemo::WantedKeys() const {
  return kWantArrows | kWantAllKeys | kWantChars | (WantTabs && !display_only_ ? kWantTab : 0u);
}

void TKeywordMemo::KeyDown(int& key, TShiftState shift) {
  const auto life = Life();
  TCustomControl::KeyDown(key, shift);
  if (life.expired() || key == 0 || Updating()) return;
  if (mouse_.DragsText()) return mouse_.ShiftChanged(shift);
  if (key == vkMenu && ShowsOwnMenu()) {
    key = 0;
    mouse_.Menu().Popup(ClientToScreen(view_.PointOf(editor_.Caret()) + TPoint{0, view_.LineHeight()}));
  } else if (HandleKeyDown(*this, key, shift)) {
    key = 0;
  }
}

void TKeywordMemo::KeyUp(int& key, TShiftState shift) {
  mouse_.ShiftChanged(shift);
  TCustomControl::KeyUp(key, shift);
}

void TKeywordMemo::KeyPress(char& key) {
  const auto life = Life();
  TCustomControl::KeyPress(key);
  if (!life.expired() && !Updating() && !mouse_.DragsText()) HandleCharacter(*this, key);
}

}  // namespace quillbox::memo
