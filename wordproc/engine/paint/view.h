#pragma once

#include "wordproc/engine/layout/text_layout.h"

namespace quillbox::wp {

class TWPRTFTextPaint;

// The numbers are those of the bits: PaintModes::FromBits(1024) is {NoCanvas}.
enum class PaintMode : std::uint8_t {
  Printing = 1,  // nothing that belongs to the screen: selection, marks, guide lines, scrolling
  CursorFrozen = 4,
  NoScrollBars = 5,  // they are not told, and nothing scrolls
  Transparent = 6,
  ShowHiddenText = 9,
  NoCanvas = 10,  // there is no window: nothing is laid out unless someone asks for lines
  IgnoreHorzOffset = 11,
  NoSelection = 12,
  WhitePaper = 15,
  NoBackground = 16,
  SingleLine = 20,       // an edit box overflows with a second line; the length limits are off
  SingleLineWidth = 21,  // and also with a line that is wider than the window
  NoMargins = 23,
  NoBackgroundPicture = 24,
  NoShading = 25,  // nor colours behind characters
};
using PaintModes = EnumSet<PaintMode>;

// What the editor should bring up to date when it has time.
enum class UpdateFlag : std::uint8_t { CharAttributes, ParAttributes, Selection, Ruler };
using UpdateFlags = EnumSet<UpdateFlag, std::uint8_t>;
inline constexpr UpdateFlags kAttributeUpdates{UpdateFlag::CharAttributes, UpdateFlag::ParAttributes};

enum class ScrollCommand { LineBack, LineForward, PageBack, PageForward, ThumbPosition, ThumbTrack, Start, End };

// The window on the laid-out text: its size, zoom and scroll position.
class TextView {
 public:
  explicit TextView(TWPRTFTextPaint& engine) : engine_(engine) {}

  // ---- Settings. Each setter has the text laid out and shown as far as needed. ----
  TSize WindowSize() const { return window_; }  // pixels
  void SetWindowSize(TSize pixels);
  int GetZooming() const;
  void SetZooming(int percent);  // 0 and less are ignored
  int GetResizing() const;
  void SetResizing(int percent);  // likewise
  bool GetWordWrap() const { return word_wrap_; }
  void SetWordWrap(bool at_window);
  TWPScreenResMode GetScreenResMode() const { return res_mode_; }
  void SetScreenResMode(TWPScreenResMode mode);  // rm1440: layout units are twips, as on paper
  void SetWYSIWYG(bool on);
  TWPLayoutMode GetLayoutMode() const { return layout_mode_; }
  void SetLayoutMode(TWPLayoutMode mode);
  int GetXOffset() const { return x_offset_; }
  void SetXOffset(int pixels);  // kept free on both sides
  PaintModes GetPaintMode() const { return paint_mode_; }
  void SetPaintMode(PaintModes mode);  // an editor without a window sets {NoCanvas}
  bool Has(PaintMode mode) const { return paint_mode_.Has(mode); }
  void UpdateTextArea();  // after a change of the page

  // Set with a ScopedValue: nothing is invalidated, scrolled to or told. Repaint afterwards.
  bool NoScreenUpdate = false;
  bool IsLive() const;  // there is a window, and changes are to be shown now

  // ---- Pixels of the window and layout units ----
  int ScreenToDoc(int pixels) const;
  int DocToScreen(int units) const;
  double Scale() const;  // pixels for one unit
  TPoint ToWindow(TPoint layout) const;
  TRect ToWindow(const TRect& layout) const;
  TPoint FromWindow(TPoint pixel) const;
  int WindowWidth() const { return ScreenToDoc(window_.cx); }  // layout units
  int WindowHeight() const { return ScreenToDoc(window_.cy); }
  int LeftOffset() const;  // pixels left of the text area before scrolling: XOffset and the margin if it is shown
  int RightOffset() const;
  int ContentWidth() const;  // pixels, with both offsets
  // Of a cell's column or of the text area, in pixels before scrolling: for the ruler.
  Edges GetColumnExtent(const TWPParRecord* par) const;

  // ---- Scrolling ----
  int ScrollX() const { return scroll_x_; }  // layout units, 0 or more
  int ScrollY() const { return scroll_y_; }
  void ScrollTo(int x, int y);  // clamped; whatever the edit options say
  void ScrollDown(int pixels);
  void ScrollUp(int pixels);
  void ScrollRight(int pixels);
  void ScrollLeft(int pixels);
  void VScroll(ScrollCommand command, int position = 0);  // the thumb's, in layout units
  void HScroll(ScrollCommand command, int position = 0);
  void KeepCursorVisible();       // scrolls to it, and tells editor and events
  void MakeCursorVisible();       // only tells the editor where the caret is
  bool JumpToCursorLine = false;  // the next KeepCursorVisible puts that line at the top

  // Text that is wrapped anew in its scope is still read at the same height: the cursor's line if that was in
  // the window, else the line at its top.
  class [[nodiscard]] Steady {
   public:
    explicit Steady(TextView& view);
    Steady(const Steady&) = delete;
    Steady& operator=(const Steady&) = delete;
    ~Steady();

   private:
    TextView& view_;
    TextPos place_;   // none when nothing is shown yet
    int height_ = 0;  // pixels
  };

  // ---- The caret ----
  TRect CaretRect() const;  // pixels, at least 1 wide
  bool CaretIsInWindow() const;

  // ---- Marking what must be painted again. What the layout changes is marked by itself. ----
  void InvalidateAll();
  void InvalidateBand(int top, int bottom);  // layout units
  void InvalidateRect(const TRect& layout);
  void InvalidatePar(TWPParRecord& par);
  void RequestRepaint(UpdateFlags flags);  // also fires a pending OnChangeSelection
  UpdateFlags TakeUpdates();
  void UpdateScrollBars();

 private:
  friend class PrintLayout;
  void ApplySettings();
  void Reshow();
  int OffsetBeside(PageViewFlag margin, int twips) const;
  bool MayScroll(bool vertical) const;
  int LastScrollY() const;
  int LastLineJumpY() const;
  int LastPageJumpY() const;
  int LastScrollX() const;
  void ScrollToCursorLine();
  void ScrollToCaretX();

  TWPRTFTextPaint& engine_;
  TSize window_;
  bool word_wrap_ = false;
  TWPScreenResMode res_mode_ = rmNormal;
  TWPLayoutMode layout_mode_ = wplayNormal;
  int x_offset_ = 0;
  PaintModes paint_mode_;
  int scroll_x_ = 0;
  int scroll_y_ = 0;
  UpdateFlags updates_;
  bool update_posted_ = false;
  bool telling_scroll_bars_ = false;
  TPoint reported_caret_{-1, -1};
};

}  // namespace quillbox::wp
