#pragma once

#include "platform/ui/grids.h"
#include "platform/ui/pictures.h"
#include "wordproc/engine/paint/caret.h"
#include "wordproc/ui/base/part.h"

namespace quillbox::wp {

// Keeps the engine's view in step with the window: size, zoom, modes, background, caret and scroll bars.
class EditorDisplay : public EditorPart {
 public:
  explicit EditorDisplay(TWPCustomRtfEdit& editor);

  // ---- Settings. Zooming, Resizing and WordWrap are the editor's own. ----
  TWPAutoZoom GetAutoZoom() const { return auto_zoom_; }
  void SetAutoZoom(TWPAutoZoom mode);
  void ZoomToFit(bool full_page);
  TWPLayoutMode GetLayoutMode() const { return engine_.View.GetLayoutMode(); }
  void SetLayoutMode(TWPLayoutMode mode);
  int GetXOffset() const { return engine_.View.GetXOffset(); }  // pixels kept free beside the text
  void SetXOffset(int pixels);
  int GetYOffset() const { return text_.Header.YOffsetX2 / 2; }  // half the gap between pages, twips
  void SetYOffset(int twips);
  TWPScreenResMode GetScreenResMode() const { return engine_.View.GetScreenResMode(); }
  void SetScreenResMode(TWPScreenResMode mode);
  bool GetWYSIWYG() const { return wysiwyg_; }  // lines break as they will on paper
  void SetWYSIWYG(bool on);
  void ApplyWYSIWYG();
  TWPViewOptions GetViewOptions() const { return text_.ViewOptions; }
  void SetViewOptions(TWPViewOptions options);
  TScrollStyle GetScrollBars() const { return scroll_bars_; }
  void SetScrollBars(TScrollStyle bars);
  TColor GetColorDesktop() const { return engine_.Painter.ColorDesktop; }
  void SetColorDesktop(TColor color);
  TColor GetHighLightColor() const { return engine_.Painter.HighLightColor; }  // of the selection
  void SetHighLightColor(TColor color);
  TColor GetHighLightTextColor() const { return engine_.Painter.HighLightTextColor; }
  void SetHighLightTextColor(TColor color);
  bool GetCaretDisabled() const { return caret_disabled_; }
  void SetCaretDisabled(bool disabled);

  // ---- Behind the text ----
  TPicture& BackgroundImage() { return background_; }
  void SetBackgroundImage(const TPicture* picture);  // null clears it; a metafile raises
  bool GetBackgroundScrolling() const { return background_scrolling_; }
  void SetBackgroundScrolling(bool on);
  bool GetTransparent() const { return transparent_; }
  void SetTransparent(bool on);
  void ApplyBackground();
  void ClearBackground();

  // ---- For the editor ----
  // For what only shows the text: in its scope the top of a long one is enough, and the rest is
  // laid out while the program is idle. Anything else that asks waits for the whole.
  class [[nodiscard]] TopFirst {
   public:
    explicit TopFirst(EditorDisplay& display);
    TopFirst(const TopFirst&) = delete;
    TopFirst& operator=(const TopFirst&) = delete;
    ~TopFirst();

   private:
    EditorDisplay& display_;
    ScopedValue<int> height_;
  };
  void LayOutMore();  // from a timer
  static constexpr int kLayoutTimer = 3;

  void WindowCreated();
  void WindowDestroyed();
  void WindowResized();  // several in a row make one automatic zoom
  void TellSize();
  void Zoom(int percent);
  void Paint(TCanvas& canvas);
  void FocusChanged(bool focused);
  void UpdateCaret();

  // What a bar would show, whether or not it is switched on. The vertical one counts in
  // 2^VertShift() layout units, the horizontal one in pixels.
  TCustomControl::ScrollInfo HorzScrollInfo() const;
  TCustomControl::ScrollInfo VertScrollInfo() const;
  int VertShift() const;
  void UpdateHorzScrollBar();
  bool UpdateVertScrollBar();
  void Scroll(bool vertical, TScrollCode code, int position);
  void Wheel(TWheelMessage& message);
  // While the user works a bar, the horizontal one does not go away under the pointer.
  void SetScrollTrackingPending(bool on);

 private:
  bool Shows(bool vertical) const;
  int HeightWorthShowing() const;
  int VertRange() const;
  void ApplyAutoZoom();
  void OwnBackgroundChanged();

  TCaret caret_;
  TPicture background_;
  TWPAutoZoom auto_zoom_ = wpAutoZoomOff;
  TScrollStyle scroll_bars_ = ssBoth;
  bool laying_out_ = false;
  bool auto_zooming_ = false;
  bool zoom_posted_ = false;
  bool wysiwyg_ = true;
  bool transparent_ = false;
  bool background_scrolling_ = true;
  bool caret_disabled_ = false;
  bool focused_ = false;
  bool scroll_tracking_ = false;
};

}  // namespace quillbox::wp
