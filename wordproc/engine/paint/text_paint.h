#pragma once

#include "wordproc/engine/layout/positions.h"
#include "wordproc/engine/paint/backgrounds.h"
#include "wordproc/engine/paint/edit_box.h"
#include "wordproc/engine/paint/editor_link.h"
#include "wordproc/engine/paint/painter.h"
#include "wordproc/engine/paint/selection.h"
#include "wordproc/engine/paint/view.h"

namespace quillbox::wp {

inline constexpr char kObjectClipboardFormat[] = "Quillbox Text Object";  // an object stream

// How a run of highlighted characters is about to be drawn; a handler may change it.
struct RunColors {
  TColor text = clBlack;
  TColor background = clNone;
  TColor underline_color = clBlack;
  bool underline = false;
  bool double_underline = false;
};

using TWPPaintPageEvent =
    TEvent<TCanvas&, const TRect& /*page*/, int /*x resolution*/, int /*y resolution*/, int /*page, from 0*/,
           TextLine /*its first*/, TWPPageBackgroundBuffer* /*or null*/>;
using TWPGetPageGapTextEvent = TEvent<int /*page number*/, std::string& /*text*/>;
using TWPGetAttrColorEvent = TEvent<TOneWrtStyle /*highlight*/, TextPos, bool /*hot*/, RunColors&>;
using TWPTextObjectSelectEvent = TEvent<TTextObj&, bool /*selected*/>;

struct PaintEvents {
  TWPPaintPageEvent OnPaintPage;
  TWPGetPageGapTextEvent OnGetPageGapText;
  TWPGetAttrColorEvent OnGetAttrColor;
  // Colours and underlines characters of the body on the screen, without changing the text; clNone leaves one
  // alone.
  std::function<TColor(TextPos)> OnGetCharColor;
  TWPTextObjectSelectEvent OnTextObjectSelect;
  TNotifyEvent OnXPosChanged;  // of the caret
  TNotifyEvent OnYPosChanged;
};

// A document that is seen: the parts that lay it out, show it and select in it. It is the
// document's host; the editing layer derives from it. See ../README.md.
//
// After changing the text: FormatAndShow(), then View.KeepCursorVisible(). Both cost what has changed.
class TWPRTFTextPaint : public DocumentHost {
 public:
  explicit TWPRTFTextPaint(TWPMemoryFormat format = fmRichTextUnicode);
  ~TWPRTFTextPaint() override;

  // Borrowed; null returns to the editor that does nothing. An editor leaves before it dies.
  void SetEditorLink(EditorLink* link);
  EditorLink& Link() const { return *link_; }

  TWPRTFText Text;
  TextLayout Layout{Text};
  TextPositions Positions{Layout};
  TextView View{*this};
  TextSelection Selection{*this};
  TextPainter Painter{*this};
  Backgrounds Background{*this};
  EditBox Box{*this};
  PaintEvents Events;

  bool ReadOnly = false;
  bool HideInsertpoints = false;  // whatever their highlight attributes say
  bool HideAutomaticText = false;
  bool KeepHiddenPositions = false;  // the cursor may rest before an invisible character
  bool ClearingCells = false;        // see ClearSelectedCells

  // ---- Formatting. These wait while the document's LayoutIsOff() or there is no canvas. ----
  // Lays out what has changed, marks it in the window, tells scroll bars and caret. Changed text
  // is always measured, and so is all text when a setting or an option of the document has changed.
  void FormatAndShow(bool measure = true) override;
  // The same for a paragraph whose look has changed in a way that the document has not noticed.
  LayoutChange FormatParagraph(TWPParRecord& par);
  void RefreshLayout() override;  // measures everything again
  void ReformatAll();             // that, and keeps the cursor visible
  void ReformatFromTop();         // that, and scrolls to the top left
  void RecalcPageLayout() override;
  void Repaint() override { View.InvalidateAll(); }
  void KeepCursorVisible() override { View.KeepCursorVisible(); }

  // ---- The cursor ----
  // To a pixel of the window. False while printing.
  virtual bool MoveCursorToPoint(TPoint pixel, bool scroll, bool hide_selection);
  void SkipHiddenAtCursor();
  // Has the word at the cursor spell-checked if that is pending; `mark` makes it so.
  void RecheckCursorWord(bool mark);

  // ---- Texts of a paragraph ----
  virtual std::string GetParText(const TWPParRecord& par) const;      // with its number, without control characters
  virtual std::u16string GetParTextW(const TWPParRecord& par) const;  // with both
  virtual std::string GetMarginText(const TWPParRecord& par) const;

  // ---- For the editing layer ----
  virtual void OnScroll(int dx, int dy) {}          // the window's contents are about to move by these pixels
  virtual void ShowObjectFrame(TTextObj* entry) {}  // null hides it

  // ---- As the document's host. Who overrides one of these calls it too. ----
  TObject* Editor() override { return link_->Sender(); }
  bool EditorIsLoading() override { return link_->IsLoading(); }
  TWPCustomStyleCollection* StyleCollection() override { return link_->StyleCollection(); }
  void Beep() override { link_->Beep(); }
  void ShowHourglass(bool on) override { link_->ShowHourglass(on); }
  std::optional<std::string> AskText(const std::string& caption, const std::string& prompt,
                                     const std::string& text) override;
  void UpdateTextArea(int code) override;
  void ResetWidthCache() override;
  void ParagraphLeaving(TWPParRecord& par) override;
  void ChainClearing(ParChain& chain) override;
  void Cleared() override;
  void TextRead() override;
  void Assigned() override;
  void EditedTextChanged() override;
  std::vector<LineSpan> LinesOf(const TWPParRecord& par) override;
  int PageOf(TextPos place) override;
  int CountPages(const ParChain& body) override;
  TPoint CaretPoint() override;
  int GetScrollY() override { return View.ScrollY(); }
  void SetScrollY(int y) override;
  WrtStyle AdjustHiddenStyles(WrtStyle hidden) override;
  void SelectObject(TTextObj* entry) override { Selection.SelectObject(entry); }
  bool PlaceObject(TWPObjectBase& object) override;
  bool UpdateObjectRect(TWPObjectBase& object) override;
  void RepaintObject(TWPObjectBase& object) override;
  Picture RenderObject(TWPObject& object) override;
  void CopyObjectToClipboard(TWPObject& object) override;

 private:
  bool FormattingIsOff() const;
  LayoutChange Show();

  EditorLink* link_;
  bool objects_moved_ = false;
};

}  // namespace quillbox::wp
