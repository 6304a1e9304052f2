#pragma once

#include <optional>

#include "wordproc/engine/layout/context.h"
#include "wordproc/engine/paint/object_surface.h"

namespace quillbox::wp {

// Where and how one page is drawn.
struct PagePlacement {
  TPoint corner;  // of the paper, in pixels of the canvas; outside it for a printer's dead edge
  double pixels_per_inch_x = kScreenPixelsPerInch;  // with the zoom
  double pixels_per_inch_y = kScreenPixelsPerInch;
  bool mirror_margins = false;  // left and right change places on even page numbers
  bool header = true;           // as far as PrintHeaderFooter allows
  bool footer = true;
  bool watermark = true;  // OnPaintPage fires first
  int page_number = 0;    // what page fields show; 0: the true ones
  int page_count = 0;
};

// Something that an application hangs on a paragraph and that is drawn behind its text.
class PaintedParObject : public TParRectObject {
 public:
  virtual void Paint(TCanvas& canvas, const TRect& paragraph) = 0;  // pixels
};

// Draws the laid-out text. The canvas must map pixels; its state is left as it was, but for pen,
// brush and font.
class TextPainter {
 public:
  explicit TextPainter(TWPRTFTextPaint& engine) : engine_(engine) {}

  // What the view shows, as far as the canvas's clip lets it through. For the editor's Paint.
  void PaintWindow(TCanvas& canvas);
  // A page of the body as it is printed, on any canvas; the paper is not filled. False when there
  // is no such page. For the pages of paper rather than those of the view, see PrintLayout.
  bool PaintPage(TCanvas& canvas, int page, const PagePlacement& placement);

  // ---- Settings: Repaint after a change ----
  TColor PaperColor = clWindow;
  TColor ColorDesktop = clBtnShadow;
  TColor HighLightColor = clHighlight;
  TColor HighLightTextColor = clHighlightText;
  TWPPrintOptions PrintOptions;
  int MinTextHeight = 0;  // pixels; lower text becomes grey bars
  TColor GetPaperColor() const;

  // ---- Marks over the text; these setters invalidate ----
  void SetDropMark(TextPos place, TColor color = clBlack);  // none hides it
  void SetGuideLine(std::optional<int> window_x);           // dotted, while a column or an indent is dragged
  void SetHotParagraph(TWPParRecord* par);                  // its characters with afsHotStyle take their hot look
  unsigned HotParagraphId() const { return hot_par_; }

  // ---- Objects ----
  // Controls in the text get their places and are shown or hidden. The view calls it whenever
  // something has moved.
  void PositionEmbeddedControls();
  PictureCache Pictures;

 private:
  TWPRTFTextPaint& engine_;
  TRect drop_mark_;  // layout units
  TColor drop_color_ = clBlack;
  std::optional<int> guide_x_;
  unsigned hot_par_ = 0;
  TRect hot_rect_;
  bool placing_controls_ = false;
};

}  // namespace quillbox::wp
