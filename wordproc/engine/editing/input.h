#pragma once

#include "wordproc/engine/editing/cursor_moves.h"
#include "wordproc/engine/editing/deleting.h"
#include "wordproc/engine/editing/edit_fields.h"
#include "wordproc/engine/editing/font.h"
#include "wordproc/engine/editing/formats.h"
#include "wordproc/engine/editing/hot_styles.h"
#include "wordproc/engine/editing/marking.h"
#include "wordproc/engine/editing/typing.h"
#include "wordproc/engine/paint/text_paint.h"

namespace quillbox::wp {

class TWPObjectEnv;

using TWPEditFieldFocusEvent =
    TEvent<const std::string& /*name*/, int /*insert point*/, bool /*entering*/, bool& /*refuse*/>;
using TWPActivateHotStyleEvent = TEvent<const TWPCharAttrRecord&, TextPos>;
using TWPEditBoxCursorLeavesEvent =
    TEvent<bool /*upwards*/, TWPRTFTextInput*& /*the engine of the other box*/, char16_t /*key, or 0*/>;

// Fired with the editor as the sender.
struct EditingEvents {
  // ---- Those that an editor publishes ----
  TEvent<TWPParRecord&> OnNewParCreatedEvent;  // by Enter
  TEvent<TWPParRecord&> OnUpdateParAttr;       // its format was set or reset
  TWPEditFieldFocusEvent OnEditFieldFocus;
  TWPActivateHotStyleEvent OnActivateHotStyle;
  TNotifyEvent OnDeactivateHotStyle;
  TWPEditBoxCursorLeavesEvent OnEditBoxCursorLeaves;  // also serves Box's event of that name

  // ---- For the editor itself ----
  // The character at the cursor may be another one: time to take its look as the writing attribute.
  TNotifyEvent OnTextChanged;
  TNotifyEvent OnCursorMoved;
  // Selected cells are to be emptied. Without a handler it is ClearCellContents.
  TNotifyEvent OnClearCells;
};

// The whole engine of an editor: a document that is seen (TWPRTFTextPaint) and the parts that
// edit it. Every operation records its undo steps and shows its result; none asks the editor's
// CanEdit or tells its Changed. Zoom, word wrap and resolution are View's. See README.md.
//
//   engine.Typing.InputString(u"Hello\r");
//   engine.Moves.CursorWordLeft(1, true);
//   engine.Selection.ChangeSelectionStyle({afsBold}, true);
//   engine.Text.History.Undo();
class TWPRTFTextInput : public TWPRTFTextPaint {
 public:
  explicit TWPRTFTextInput(TWPMemoryFormat format = fmRichTextUnicode);
  ~TWPRTFTextInput() override;

  TextTyping Typing{*this};
  SelectionDeleting Deleting{*this};
  CursorMoves Moves{*this};
  SelectionMarking Marking{*this};
  SelectionFormats Formats{*this};
  EditFields Fields{*this};
  HotStyles Hot{*this};
  EditingEvents Editing;
  TWPObjectEnv* ObjectEnv = nullptr;  // the editor owns it; it enters itself here

  // ---- The writing attribute ----
  TWPFont DefaultFont;         // what Clear returns to
  TWPFont CurrentFont{*this};  // reads the writing attribute, and writes to it and the selection
  void SetAttrFromFont(const TWPFont& font);
  // Fires OnTextChanged, but not for an empty text, during input or while the layout is off.
  void NotifyTextChanged();

  // ---- One side of the window, in layout units or pixels; see View.SetWindowSize ----
  void SetViewWidth(int units) { SetViewWidthPixels(View.DocToScreen(units)); }
  void SetViewHeight(int units) { SetViewHeightPixels(View.DocToScreen(units)); }
  void SetViewWidthPixels(int pixels) { View.SetWindowSize({pixels, View.WindowSize().cy}); }
  void SetViewHeightPixels(int pixels) { View.SetWindowSize({View.WindowSize().cx, pixels}); }
  void SetLayoutFlags(PaintModes flags);  // View.SetPaintMode; the object frame follows

  // The cursor comes from a neighbouring box: to the end or to `position`; then `key` is typed, unless it is 0.
  void ReceiveFlowCursor(bool to_end, int position, char16_t key);

  // ---- What the layers below leave to this one ----
  bool DeleteSelection(bool by_delete_key) override { return Deleting.DeleteSelection(by_delete_key); }
  bool MoveCursorToPoint(TPoint pixel, bool scroll, bool hide_selection) override;
  void ShowObjectFrame(TTextObj* entry) override;
  void OnScroll(int dx, int dy) override;
  void FormatAndShow(bool measure = true) override;
  void RefreshLayout() override;
  void ParagraphLeaving(TWPParRecord& par) override;
  void ChainClearing(ParChain& chain) override;
  void EntryLeaving(TTextObj& entry) override;
  void Cleared() override;
  void TextRead() override;
  void Assigned() override;
};

}  // namespace quillbox::wp
