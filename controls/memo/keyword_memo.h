#pragma once

#include <chrono>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "controls/memo/editing/memo_editor.h"
#include "controls/memo/layout/memo_layout.h"
#include "controls/memo/memo_strings.h"
#include "controls/memo/view/memo_mouse.h"
#include "controls/memo/view/memo_view.h"
#include "platform/ui/grids.h"
#include "platform/ui/pictures.h"

namespace quillbox::memo {

// When the paragraphs that nobody has asked for yet are laid out.
enum TUpdateMode { umImmediate, umOnNeed, umBackground };

using TParseEvent = TEvent<int, int>;               // start and stop offset
using TContextEvent = TEvent<int, int, int>;        // context, start and stop offset
using TpmBeforeChangeEvent = TEvent<std::string&>;  // may change the new text

// A text of many lines in which keywords and spans have their own styles and colours.
//
//   auto* memo = Make<TKeywordMemo>(parent);
//   memo->Keywords().AddKeyWord("house", kWholeWord, kBold, 1, 0, kNoColor, clNavy);
//   memo->SetText("A house by the sea.");
//
// After changing keywords, keys or separators of a text that is shown, call ReApplyKeywords.
class TKeywordMemo : public TCustomControl {
 public:
  explicit TKeywordMemo(TComponent* owner);
  ~TKeywordMemo() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  static std::string Version() { return "Quillbox keyword memo 1.0"; }

  // ---- The text. Offsets count a break as CR and LF. ----
  int TextLength() const { return text_.Length(); }
  int LineCount() const { return text_.LineCount(); }  // too low while paragraphs wait for their lines
  int GetParagraphCount() const { return text_.ParagraphCount(); }
  const std::string& GetParagraph(int index) const { return text_.Paragraph(index).text; }
  std::string GetParagraphText(int index) const { return GetParagraph(index); }
  void SetParagraph(int index, std::string_view text);  // adds paragraphs up to it
  int ParagraphStart(int index) const { return text_.ParagraphStart(index); }
  char GetCharAt(int offset) const { return text_.CharAt(offset); }
  std::string GetTextRange(int from, int to) const { return text_.Range(from, to); }
  std::string GetLineText(int line);
  int GetTextBuf(char* buffer, int size) const;  // ends it with a NUL; returns the characters before it
  void SetTextBuf(std::string_view text);
  std::string GetText() const override { return GetTextRange(0, TextLength()); }
  void SetText(const std::string& text) override { SetTextBuf(text); }
  void Clear() { SetTextBuf({}); }
  TStrings& Lines() { return lines_; }
  TStrings& Paragraphs() { return paragraphs_; }
  bool Modified = false;  // set by every load and edit

  virtual void LoadFromStream(TStream& stream);  // after a failure the text is empty
  virtual void SaveToStream(TStream& stream);
  virtual void LoadLayoutFromStream(TStream& stream, bool relayout);
  virtual void SaveLayoutToStream(TStream& stream);
  TMemoLineBreak LineBreak = pbCRLF;
  char NullReplacement = '\0';

  // Layout, painting and OnChange wait for the last EndUpdate.
  void BeginUpdate() { ++update_count_; }
  void EndUpdate();
  void InOneUpdate(const std::function<void()>& work);  // which may close the memo
  bool Updating() const { return update_count_ > 0; }

  // ---- The selection. Its start is the caret; a negative length reaches back from there. ----
  int GetSelStart() const { return editor_.Caret(); }
  void SetSelStart(int offset);
  int GetSelLength() const { return editor_.Anchor() - editor_.Caret(); }
  void SetSelLength(int length);
  void SelectAll();
  std::string GetSelText() const { return editor_.SelectedText(); }
  void SetSelText(std::string_view text) { SetSelTextBuf(text); }
  int CaretParagraph() const { return text_.PlaceOf(editor_.Caret()).paragraph; }
  int CaretLine();
  int CaretColumn();
  void SetCaretColumn(int column);
  void MoveToParagraph(int index);
  void MoveToLine(int line);
  unsigned StyleAtCaret() const;
  // Selects the hit, and does not scroll.
  bool FindText(std::string_view text, bool forward, bool match_case, bool whole_word, bool from_start);

  // ---- Editing ----
  virtual void ReplaceSelection(std::string_view text);
  void SetSelTextBuf(std::string_view text);  // the same, filling a gap before the caret if so chosen
  void ToggleStyle(char code);
  void DropSelection(int offset, bool copy);
  void Undo();
  void Redo();
  bool CanUndo() const { return editor_.UndoRecords.CanUndo(); }
  bool CanRedo() const { return editor_.UndoRecords.CanRedo(); }
  void ClearUndo() { editor_.UndoRecords.Clear(); }
  void CopyToClipboard();
  void CutToClipboard();
  void PasteFromClipboard();
  void CheckConsistency();

  // ---- Highlighting ----
  TKeywordList& Keywords() { return marker_.Keywords; }
  TStartStopKeyList& StartStopKeys() { return marker_.StartStopKeys; }
  void ReApplyKeywords();
  // The format lasts until its paragraph is edited. `mark` shows it at once.
  virtual void SetDynFormat(const TMemoNavigator& from, const TMemoNavigator& to, bool mark, bool rule_made,
                            const DynFormatEntry& entry);
  std::string GetSeparators() const { return marker_.Separators.Characters(); }
  void SetSeparators(const std::string& characters) { SetSeparatorSet(SeparatorSet(characters)); }
  void SetSeparatorSet(const SeparatorSet& separators) { marker_.Separators = separators; }
  bool GetApplyKeyWords() const { return marker_.ApplyKeyWords; }
  void SetApplyKeyWords(bool on) { marker_.ApplyKeyWords = on; }
  bool GetApplyStartStopKeys() const { return marker_.ApplyStartStopKeys; }
  void SetApplyStartStopKeys(bool on) { marker_.ApplyStartStopKeys = on; }
  TpmUpperCase GetUpperCaseType() const { return marker_.GetUpperCaseType(); }
  void SetUpperCaseType(TpmUpperCase how) { marker_.SetUpperCaseType(how); }
  TMemoHighlighter* GetHighlighter() const { return marker_.Highlighter.Get(); }
  void SetHighlighter(TMemoHighlighter* highlighter);
  bool GetStaticFormat() const { return text_.StaticFormat; }
  void SetStaticFormat(bool on);

  // ---- Places in the window; `line` counts inside the paragraph, `distance` from the top line ----
  virtual int ColumnToX(int paragraph, int column, int line);
  virtual int XToColumn(int paragraph, bool keep_column, int x, int line);
  virtual int LineToY(int distance);
  virtual int YToLine(int y);
  void ScrollTo(int y, int x) { view_.ScrollTo(y, x); }
  void ScrollToLine(int line) { view_.ScrollToLine(line); }
  void ScrollInView() { view_.ScrollInView(); }
  int Progress() const { return progress_; }  // of loading, saving and layout: -1 before any, 100 when done

  // ---- On another canvas ----
  void LayoutForCanvas(TCanvas* canvas, int width);  // null: for the window again
  void PaintLines(TCanvas& canvas, int first, int last, TPoint origin, double pitch);
  void AssignLook(TKeywordMemo& other);  // fonts, colours, margins and wrapping
  // Takes the other's text with its highlighting as it is, or without any.
  void AssignMarkedText(TKeywordMemo& other, bool plain);

  // ---- Look ----
  TAlignment GetAlignment() const { return alignment_; }
  void SetAlignment(TAlignment alignment) { SetAndScrollLeft(alignment_, alignment); }
  bool GetJustified() const { return justified_; }
  void SetJustified(bool on) { SetAndScrollLeft(justified_, on); }
  bool GetWordWrap() const { return word_wrap_; }
  void SetWordWrap(bool on);
  int GetColumnWrap() const { return column_wrap_; }
  void SetColumnWrap(int columns) { Set(column_wrap_, columns); }
  int GetLeftMargin() const { return left_margin_; }
  void SetLeftMargin(int pixels) { Set(left_margin_, pixels); }
  int GetRightMargin() const { return right_margin_; }
  void SetRightMargin(int pixels) { Set(right_margin_, pixels); }
  int GetTabStops() const { return editor_.TabStops; }
  void SetTabStops(int columns) { Set(editor_.TabStops, columns); }
  int GetLineHeight() const { return view_.LineHeight(); }
  void SetLineHeight(int pixels) { Set(fixed_line_height_, std::max(0, pixels)); }  // 0: by the font
  int FixedLineHeight() const { return fixed_line_height_; }
  int GetRightLinePos() const { return right_line_pos_; }
  void SetRightLinePos(int columns) { Set(right_line_pos_, columns); }  // negative: pixels; 0: no line
  int GetCaretWidth() const { return caret_width_; }
  void SetCaretWidth(int pixels) { Set(caret_width_, pixels); }  // 0: by the line height
  TScrollStyle GetScrollBars() const { return scroll_bars_; }
  void SetScrollBars(TScrollStyle bars) { Set(scroll_bars_, bars); }
  bool GetHideSelection() const { return hide_selection_; }
  void SetHideSelection(bool on) { Set(hide_selection_, on); }
  TColor GetHighlightColor() const { return highlight_color_; }
  void SetHighlightColor(TColor color) { Set(highlight_color_, color); }
  TColor GetHighlightBackgnd() const { return highlight_background_; }
  void SetHighlightBackgnd(TColor color) { Set(highlight_background_, color); }
  TColor GetSelTextColor() const { return selected_text_color_; }
  void SetSelTextColor(TColor color) { Set(selected_text_color_, color); }
  TColor GetSelBackColor() const { return selected_background_; }
  void SetSelBackColor(TColor color) { Set(selected_background_, color); }
  TFont& AltFont() { return alt_font_; }
  TPicture& BackgroundBmp() { return background_; }
  TPen& EndOfTextMark() { return end_of_text_mark_; }  // none with kNoColor
  TPen& RightLinePen() { return right_line_pen_; }
  TPen& SpecUnderline() { return special_underline_; }
  bool ShowEndParSelected = true;

  // ---- Behaviour ----
  TKeywordMemoOptions GetOptions() const { return editor_.Options; }
  void SetOptions(TKeywordMemoOptions options);
  bool GetReadOnly() const { return read_only_; }
  void SetReadOnly(bool on) { read_only_ = on; }
  bool GetDisplayOnly() const { return display_only_; }
  void SetDisplayOnly(bool on) { Set(display_only_, on); }  // no caret; the keys only scroll
  bool GetOverwrite() const { return overwrite_; }
  void SetOverwrite(bool on) { Set(overwrite_, on); }
  TUpdateMode GetUpdateMode() const { return update_mode_; }
  void SetUpdateMode(TUpdateMode mode) { Set(update_mode_, mode); }
  int GetUndoMaxLevel() const { return editor_.UndoRecords.GetMaxLevel(); }
  void SetUndoMaxLevel(int level) { editor_.UndoRecords.SetMaxLevel(level); }
  int GetUndoMaxSpace() const { return editor_.UndoRecords.GetMaxSpace(); }
  void SetUndoMaxSpace(int bytes) { editor_.UndoRecords.SetMaxSpace(bytes); }
  bool WantTabs = true;
  bool EnableHotKeys = true;
  bool PassOverCodes = true;
  int MouseWheelFactor = -1;  // lines for a notch; below 0: as usual

  TNotifyEvent OnChange, OnStyleChange, OnSelMove, OnHScroll, OnVScroll, OnProgress;
  TParseEvent OnParse;
  TContextEvent OnContext;
  TpmBeforeChangeEvent OnBeforeChange;
  TMouseEvent OnAfterMouseDown;
  void AddListener(MemoListener* listener);  // until it dies
  void RemoveListener(MemoListener* listener);

  // ---- Its parts, and what they ask of it ----
  MemoText& Store() { return text_; }
  Marker& Marks() { return marker_; }
  MemoLayout& Layout() { return layout_; }
  MemoEditor& Editor() { return editor_; }
  MemoView& View() { return view_; }
  MemoMouse& Mouse() { return mouse_; }
  void Fire(const TNotifyEvent& event);
  void Notify(const MemoNotice& notice);
  void ContinueLayout();
  void SetScrollPause(int milliseconds);  // of the mouse held outside; 0: it scrolls no more

  void Loaded() override;
  void Paint() override;
  TSize PreferredSize() override { return {100, 60}; }
  TCursor CursorAt(TPoint at) override;
  unsigned WantedKeys() const override;
  void CMFontChanged() override;
  void Resize() override;
  void DblClick() override;
  void WMRButtonUp(TMouseMessage& message) override;
  void WMMouseWheel(TWheelMessage& message) override;
  void WMHScroll(TScrollMessage& message) override;
  void WMVScroll(TScrollMessage& message) override;
  void WMSetFocus(TWinControl* previous) override { view_.Refresh(); }
  void WMKillFocus(TWinControl* next) override { Invalidate(); }
  void WMTimer(int id) override;
  void WMCut() override { CutToClipboard(); }
  void WMCopy() override { CopyToClipboard(); }
  void WMPaste() override { PasteFromClipboard(); }
  void WMUndo() override { Undo(); }

 protected:
  virtual bool BeginEdit() { return true; }  // asked before every edit; false refuses it
  virtual void Edited(int start, int stop);
  virtual void EditsEnd() {}  // the last one of an update is done, and nothing of them is shown yet
  std::string BeforeChange(std::string text);
  virtual void TextLoaded() {}  // a whole new one, not laid out yet
  // After a copy to the clipboard, and when that text comes back: the pieces that it is made of, if known.
  virtual void SelectionCopied() { editor_.RememberCopied(); }
  virtual std::string SelectionInUtf8();  // a descendant may know characters that cannot be shown
  virtual std::vector<TextPiece> PiecesOfPasted(std::string& text) { return editor_.CopiedPieces(text); }
  virtual void Change();
  void CreateWnd() override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
  void KeyDown(int& key, TShiftState shift) override;
  void KeyUp(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;

 private:
  template <class T>
  void Set(T& field, T value) {
    if (std::exchange(field, value) != value) view_.Refresh();
  }
  template <class T>
  void SetAndScrollLeft(T& field, T value) {
    if (field == value) return;
    Set(field, value);
    view_.ScrollTo(view_.VerticalPosition(), 0);
  }
  void Edit(const std::function<void()>& change);
  void Select(int anchor, int caret);
  void Load(const std::function<std::vector<ParagraphRecord>()>& read);
  void Reload();
  TextRules Rules() const;
  void ReportProgress(int percent);
  bool ShowsOwnMenu() const;

  TAlignment alignment_ = taLeftJustify;
  bool justified_ = false, word_wrap_ = true;
  int column_wrap_ = 0, left_margin_ = 8, right_margin_ = 8;
  int fixed_line_height_ = 0, right_line_pos_ = 0, caret_width_ = 1;
  TScrollStyle scroll_bars_ = ssVertical;
  bool hide_selection_ = true, read_only_ = false, display_only_ = false, overwrite_ = false;
  TColor highlight_color_ = clRed, highlight_background_ = clWindow;
  TColor selected_text_color_ = clHighlightText, selected_background_ = clHighlight;
  TUpdateMode update_mode_ = umBackground;
  TFont alt_font_;
  TPicture background_;
  TPen end_of_text_mark_, right_line_pen_, special_underline_;

  MemoText text_{this};
  Marker marker_{text_};
  MemoLayout layout_{text_, marker_};
  MemoEditor editor_{text_};
  MemoView view_{*this};
  MemoMouse mouse_{*this};
  TMemoLinesStrings lines_{*this};
  TMemoParaStrings paragraphs_{*this};

  std::vector<TRef<MemoListener>> listeners_;
  int update_count_ = 0;
  bool change_untold_ = false;
  int progress_ = -1;
  std::chrono::steady_clock::time_point progress_told_;
};

}  // namespace quillbox::memo
