#pragma once

#include <optional>
#include <string>

#include "platform/base/geometry.h"
#include "platform/base/object.h"

namespace quillbox {
class TWinControl;
}

namespace quillbox::wp {

class TWPCustomStyleCollection;

// All that the engine knows of its editor. This class itself is the editor of an engine that
// nobody sees. Rectangles and distances are pixels of the client area.
class EditorLink {
 public:
  virtual ~EditorLink() = default;

  virtual TObject* Sender() { return nullptr; }      // of all events
  virtual TWinControl* Window() { return nullptr; }  // the parent of controls in the text
  virtual bool IsLoading() { return false; }
  virtual TWPCustomStyleCollection* StyleCollection() { return nullptr; }
  virtual void Beep() {}
  virtual void ShowHourglass(bool on) {}
  virtual std::optional<std::string> AskText(const std::string& caption, const std::string& prompt,
                                             const std::string& text) {
    return std::nullopt;
  }

  // ---- The window. The engine never draws on it by itself: the editor's Paint calls Painter.PaintWindow. ----
  virtual void InvalidateArea(const TRect& area) {}
  virtual void ScrollWindow(const TRect& area, int dx, int dy) { InvalidateArea(area); }
  virtual void UpdateCaret() {}  // View.CaretRect() or View.CaretIsInWindow() may have changed
  virtual void UpdateHorzScrollBar() {}
  // Whether the bar came or went. The editor then tells View.SetWindowSize, also from in here.
  virtual bool UpdateVertScrollBar() { return false; }
  virtual void TextAreaChanged() {}  // its width or its place: for the ruler
  // Once for any number of requests. Later, from the event loop, the editor calls View.TakeUpdates.
  // False when it cannot post yet; it is asked again.
  virtual bool PostUpdate() { return false; }
  virtual void EditedTextChanged() {}  // body, header or footer

  // ---- As a box of limited or self-adjusting size ----
  virtual TSize BoxSize() { return {}; }  // of the whole control
  virtual void ResizeBox(TSize size) {}
  virtual void TakeFocus() {}  // the cursor has followed text into this box
};

}  // namespace quillbox::wp
