#pragma once

#include "wordproc/engine/paint/surface.h"
#include "wordproc/engine/paint/text_paint.h"

// The steps of painting, for the sources of this folder and for those who draw parts of a text.
namespace quillbox::wp {

// One text on one surface.
struct PaintJob {
  TWPRTFTextPaint& engine;
  Surface surface;
  bool printing = false;
  bool in_margin = false;  // a header or footer on a page of the body
  bool selects = false;    // the selection is shown

  const TWPRTFText& Text() const { return engine.Text; }
  bool Shows(TWPViewOption mark) const { return !printing && !in_margin && Text().ViewOptions.Has(mark); }
  bool Skips(TWPPrintOption what) const { return printing && engine.Painter.PrintOptions.Has(what); }
  bool Shades() const { return !Skips(wpIgnoreShading) && !engine.View.Has(PaintMode::NoShading); }
  int Pixels(int count) const { return count * surface.Pixel(); }
  int PixelsPerInch() const;
};

// What a chain has on one of its pages between two heights, floating objects apart.
void PaintTextOfPage(const PaintJob& job, const ParChain& chain, int page, int top, int bottom);
void PaintLine(const PaintJob& job, TextLine line);

// `box` is the paragraph's room on one page; `opens` and `closes` tell that it has no more above and below.
struct ParBox {
  TWPParRecord* par = nullptr;
  TRect box;
  bool opens = true;
  bool closes = true;
};
void PaintShading(const PaintJob& job, const ParBox& piece);
void PaintBorders(const PaintJob& job, const ParBox& piece);
void PaintBarTabs(const PaintJob& job, TextLine line);

// The character at `place`, whose room in the line is `cell`. False when it is to be drawn as
// the text that `shown` gets.
bool PaintObjectChar(const PaintJob& job, TextLine line, TextPos place, const TRect& cell, bool selected,
                     std::u16string& shown);
void PaintObjectEntry(const PaintJob& job, TTextObj& entry, const TRect& rect);
// Those anchored on the page, or on any for -1.
void PaintFloatingObjects(const PaintJob& job, const ParChain& chain, int page);
// The objects that belong to a page, in a job whose (0, 0) is the corner of the paper. For -1, all.
void PaintPageObjects(const PaintJob& job, int page);

// The sheet or the gap of a page in the window.
void PaintSheet(const PaintJob& job, int page);
void PaintPageSeparator(const PaintJob& job, int page);

}  // namespace quillbox::wp
