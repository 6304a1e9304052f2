#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>

#include "wordproc/document/edit/append.h"
#include "wordproc/document/io/rtf_strings.h"
#include "wordproc/engine/objects/object_env.h"
#include "wordproc/ui/editor/display.h"
#include "wordproc/ui/editor/keys.h"
#include "wordproc/ui/editor/mouse.h"
#include "wordproc/ui/editor/text_objects.h"
#include "wordproc/ui/editor/transfer.h"
#include "wordproc/ui/printing/print_base.h"

namespace quillbox::wp {

// The editor control: an engine in a window. Forms use TWPRichText, which adds tools, files and
// dialogs. Settings and events that are not here or in the parts are the engine's; ../README.md
// says where. Positions count characters from 0, and one for each paragraph end. A std::string
// is text in the process code page.
class TWPCustomRtfEdit : public TWPCustomRtfEditPrint {
 public:
  explicit TWPCustomRtfEdit(TComponent* owner);
  ~TWPCustomRtfEdit() override;
  void Assign(const TPersistent& source) override;  // the text of another editor
  void Loaded() override;
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();

  TWPRTFText& Document() const { return Engine().Text; }
  TWPRTFTextIo& Io() const { return Document().Io; }  // TextLoadFormat, TextSaveFormat, ...

  TWPObjectEnv ObjectEnv{Engine()};
  EditorDisplay Display{*this};
  EditorKeys Keys{*this};
  EditorMouse Mouse{*this};
  EditorTransfer Transfer{*this};
  EditorObjects Objects{*this};

  // ---- Settings ----
  virtual bool GetReadOnly() const { return Engine().ReadOnly; }
  virtual void SetReadOnly(bool on) { Engine().ReadOnly = on; }
  TWPEditOptions GetEditOptions() const { return Document().EditOptions; }
  void SetEditOptions(TWPEditOptions options);
  int GetZooming() const { return Engine().View.GetZooming(); }
  virtual void SetZooming(int percent);  // ends the automatic zoom
  int GetResizing() const { return Engine().View.GetResizing(); }
  virtual void SetResizing(int percent);  // of the fonts alone
  bool GetWordWrap() const { return Engine().View.GetWordWrap(); }
  virtual void SetWordWrap(bool at_window);  // else lines are as wide as the page
  void SetInserting(bool on);
  void SetMaxLength(int length);
  void SetEditBoxModes(TWPEditBoxModes modes);
  void SetDBCSMode(TWPDBCSMode mode);
  void SetFormatOptions(TWPFormatOptions options);
  void SetMemoryFormat(TWPMemoryFormat format);
  void SetNoBlockMarking(bool on);
  void SetDefaultFont(const TWPFont& font);  // also what an empty text is written in
  void SetWPUndoStack(TWPUndoStack* stack) { Document().History.SetWPUndoStack(stack); }
  void SetWPStyleCollection(TWPCustomStyleCollection* collection) override;
  TextLayer GetWorkOnText() const { return Document().EditLayer(); }
  void SetWorkOnText(TextLayer layer);

  // ---- The whole text ----
  void Clear() override;
  TStrings& Lines() { return lines_; }
  std::string GetText() const override;            // plain, with CR LF and without hidden text
  void SetText(const std::string& text) override;  // RTF, HTML or plain, by its content
  int GetTextLen() const { return static_cast<int>(GetText().size()); }
  virtual std::string GetAsString();  // in TextSaveFormat; raises when it cannot be written
  virtual void SetAsString(const std::string& data);
  virtual std::string GetSelectionAsString();
  virtual void SetSelectionAsString(const std::string& data);
  virtual void SetRtfText(const TPersistent& document);
  // It fills an empty text and inserts into any other. For both: test IOResult.
  virtual void LoadFromStream(TStream& stream);
  void SaveToStream(TStream& stream) override;
  IoResult IOResult() const { return Io().LastIOResult; }

  // ---- Selection ----
  bool HasSelection() const;  // of text
  int GetSelStart() const;    // both are 0 without a selection
  int GetSelLength() const;
  void SetSelStart(int position);
  void SetSelLength(int length);
  void SetSelection(int start, int length);
  std::string GetSelText() const;  // with CR between paragraphs
  std::u16string GetSelTextW() const;
  void SetSelText(std::string_view text);  // what was inserted is selected
  void SetSelText(std::u16string_view text);
  virtual void ClearSelection();  // deletes it, without CanEdit and Changed
  virtual void HideSelection();
  virtual void ClearSelectedCells();

  // ---- Cursor ----
  PositionInfo GetCursorPosition() const;
  int GetCursorOffset() const { return Document().GetCursorPos(); }
  void SetCursorPosition(int position);
  void SetCursorByOffset(const PositionInfo& wanted);
  void MoveCursor(CursorMove move, bool extend = false);
  bool StepCursorRight();  // these two show nothing; false at the text's end or start
  bool StepCursorLeft();
  char16_t GetCharAtCursor() const;  // kParagraphEnd behind the last
  TWPCharAttrRecord GetAttrAtCursor() const;
  void KeepCursorVisible() override;
  int GetTextHeight() const;
  int GetCursorPage() const;  // pages count from 0
  void GotoPage(int page);
  struct PageGapInfo {
    int top = 0;     // layout units below the top of the window
    int height = 0;  // of the paper, in pixels
  };
  // Of the cursor's page; unless `any_line`, of the nearest before it that begins above the window's bottom.
  PageGapInfo GetPageGapInfo(bool any_line) const;

  // ---- The writing attribute ----
  TWPCharAttrRecord GetCurrentAttr() const { return Document().CurrentAttr; }
  void SetCurrentAttr(const TWPCharAttrRecord& attr);  // also for the selection
  void UpdateWritingAttr();                            // from the text at the cursor

  // ---- Building text behind the cursor's paragraph. Nothing is shown until Reformat. ----
  void AppendText(const TParProps& props);
  void AppendParagraph(TParProps& props);
  void AppendTableRow(std::span<TParProps> cells, const RowOptions& options = {});
  int AddTable(const TableValues& values = {}) { return Document().Tables.AddTable(values); }
  int GetTableNumber(const TWPParRecord& cell);  // further rows join that table
  int GetFontNr(std::string_view name) { return GetHeader().AddFont(name); }
  int AddStyle(std::string_view name) { return Document().Styles.AddStyle(name); }
  std::string GetStyleName(int number) const { return Document().Styles.GetStyleName(number); }
  void InsertTextAtCursor(std::u16string_view text, const TWPCharAttrRecord* attr = nullptr);
  // As if it were typed, in place of the selection.
  void InsertText(std::string_view text);
  void InsertText(std::u16string_view text);

  // ---- Changes ----
  bool CanEdit() override;
  virtual bool CanEditByMouse() { return CanEdit(); }
  void Changed() override;
  // Runs `change` if CanEdit agrees, and calls Changed if the text is another one afterwards, which it answers.
  bool ApplyEdit(const std::function<void()>& change);
  bool GetModified() const { return modified_; }
  void SetModified(bool on);
  void Undo();
  void Redo();
  virtual void CopyToClipboard() { Transfer.CopyTextToClipboard(false); }
  virtual void CutToClipboard() { Transfer.Cut(); }
  virtual void PasteFromClipboard() { Transfer.Paste(); }

  // ---- Updates, which nest. See BulkUpdate and PaintLock. ----
  void BeginBulkUpdate();  // nothing is laid out or shown
  void EndBulkUpdate();
  bool InBulkUpdate() const { return bulk_count_ > 0; }
  void BeginUpdate();  // nothing is shown
  void EndUpdate(bool restore_scrolling = false);
  void Reformat() { ReformatEx(false); }
  void ReformatEx(bool check_words);
  bool FocusIfPossible();  // not during a bulk update

  TNotifyEvent OnChange, OnChangeModified, AfterUndo;
  TNotifyEvent OnChangeUndoStack;  // its sender is the stack
  TNotifyEvent OnChangeZooming, OnChangePageSize, OnWorkOnTextChanged;
  TWPUndoKindChange OnUndoChange;
  TEvent<char16_t /*the delimiter that is about to be typed*/> AfterCompleteWordEvent;

  // ---- For the parts, the engine and descendants ----
  bool MayEditAtCursor() const;  // not outside tables with wpNoEditOutsideTable
  void ExtractToStream(bool clear, TStream& stream) override;
  void ReceiveFlowCursor(bool to_end, int position, char16_t key) override;
  void ChangePageSize() override;
  void UpdateSize() override;
  virtual void UpdateHorzScrollBar() { Display.UpdateHorzScrollBar(); }
  virtual bool UpdateVertScrollBar() { return Display.UpdateVertScrollBar(); }  // whether it came or went
  virtual void UpdateToolbarState(UpdateFlags flags) {}  // from the event loop, once for many changes
  virtual void InitTextObject(ObjectPtr& object, bool& call_again) { Objects.InitTextObject(object, call_again); }
  virtual void DoHyperlink(const std::string& text, const std::string& target, int line);
  virtual void DoAfterCompleteWord(char16_t delimiter);
  virtual void DoEditState(bool selection_marked, bool clipboard_not_empty);
  virtual void UndoStackChanged();

  // ---- As a control ----
  TSize PreferredSize() override { return {100, 100}; }
  void Paint() override { Display.Paint(Canvas()); }
  TCursor CursorAt(TPoint at) override { return Mouse.ShapeAt(at); }
  unsigned WantedKeys() const override;
  bool CMWantSpecialKey(int key) override { return key == vkTab && CurrentShift().ctrl && Keys.WantsCtrlTab(); }
  void Click() override { Mouse.Click(); }
  void DblClick() override { Mouse.DblClick(); }
  void CMMouseLeave() override;
  void CMColorChanged() override;
  void WMSize() override { Display.WindowResized(); }
  void WMChar(TKeyMessage& message) override;
  void WMSetFocus(TWinControl* previous) override;
  void WMKillFocus(TWinControl* next) override;
  void WMHScroll(TScrollMessage& message) override { Display.Scroll(false, message.code, message.position); }
  void WMVScroll(TScrollMessage& message) override { Display.Scroll(true, message.code, message.position); }
  void WMMouseWheel(TWheelMessage& message) override;
  void WMTimer(int id) override;
  void WMCut() override { CutToClipboard(); }
  void WMCopy() override { CopyToClipboard(); }
  void WMPaste() override { PasteFromClipboard(); }
  void WMClear() override;
  void WMUndo() override { Undo(); }
  void WMDropFiles(const std::vector<std::string>& names, TPoint at) override { Transfer.DropFiles(names, at); }

 protected:
  void BeforeDestruction() override;
  void CreateWnd() override;
  void DestroyWnd() override;
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override { Mouse.Move(shift, {x, y}); }
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override { Mouse.Up(button, shift, {x, y}); }
  void DragOver(TObject* source, int x, int y, bool& accept) override;
  void DragDrop(TObject* source, int x, int y) override { Transfer.HandleDragDrop(source, {x, y}); }

 private:
  struct PaintLockState {
    int count = 0;
    TPoint scroll;
    bool was_off = false;
  };

  void ConnectEngine();
  void TextAttrChanged(bool measure_again);
  void StepThroughHistory(bool forward);

  std::unique_ptr<EditorLink> link_;
  TWPRtfStrings lines_{Document()};
  TKeyMessage typed_;  // while its KeyPress runs
  PaintLockState paint_lock_;
  int bulk_count_ = 0;
  bool modified_ = false;
  bool telling_modified_ = false;
};

// For building a text: it is laid out and shown once, at the end of the scope.
class [[nodiscard]] BulkUpdate {
 public:
  explicit BulkUpdate(TWPCustomRtfEdit& editor) : editor_(editor) { editor.BeginBulkUpdate(); }
  BulkUpdate(const BulkUpdate&) = delete;
  BulkUpdate& operator=(const BulkUpdate&) = delete;
  ~BulkUpdate() noexcept(false);  // an error of the layout passes, unless another is under way

 private:
  TWPCustomRtfEdit& editor_;
  int errors_under_way_ = std::uncaught_exceptions();
};

// The window shows the changes of the scope at its end.
class [[nodiscard]] PaintLock {
 public:
  explicit PaintLock(TWPCustomRtfEdit& editor, bool restore_scrolling = false)
      : editor_(editor), restore_scrolling_(restore_scrolling) {
    editor.BeginUpdate();
  }
  PaintLock(const PaintLock&) = delete;
  PaintLock& operator=(const PaintLock&) = delete;
  ~PaintLock();

 private:
  TWPCustomRtfEdit& editor_;
  bool restore_scrolling_;
};

}  // namespace quillbox::wp
