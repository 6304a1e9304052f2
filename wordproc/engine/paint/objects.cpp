#include "platform/base/ansi.h"
#include "wordproc/document/defs/names.h"
#include "wordproc/document/objects/entries.h"
#include "wordproc/document/objects/fields.h"
#include "wordproc/engine/layout/chain_layout.h"
#include "wordproc/engine/layout/measuring.h"
#include "wordproc/engine/paint/paint_job.h"
#include "wordproc/formats/objects/image.h"

namespace quillbox::wp {
namespace {

constexpr int kCornerPixels = 4;

// For an object that is missing or cannot be drawn: its name in a frame, or a crossed box.
void PaintPlaceholder(const PaintJob& job, const TTextObj& entry, const TRect& rect) {
  job.surface.Frame(rect, clBlack, job.Pixels(1));
  if (entry.Name.empty()) {
    job.surface.Line(rect.TopLeft(), rect.BottomRight(), clBlack);
    job.surface.Line({rect.left, rect.bottom}, {rect.right, rect.top}, clBlack);
    return;
  }
  const SavedCanvas saved(job.surface.Canvas());
  job.surface.Canvas().IntersectClipRect(job.surface.ToDevice(rect));
  const FontRef font = job.engine.Layout.Fonts.SelectWidthCache({});
  job.surface.Text({rect.left + job.Pixels(2), rect.top + (rect.Height() + font->ascent) / 2},
                   AnsiToUtf16(entry.Name), *font, clBlack);
}

void PaintAnchor(const PaintJob& job, const TRect& cell) {
  const TRect sign = cell.Inflated(-job.Pixels(1), -job.Pixels(3));
  const int middle = (sign.left + sign.right) / 2, fluke = sign.bottom - sign.Height() / 3;
  job.surface.Line({middle, sign.top}, {middle, sign.bottom}, clNavy);
  job.surface.Line({sign.left + job.Pixels(1), sign.top + job.Pixels(2)}, {sign.right, sign.top + job.Pixels(2)},
                   clNavy);
  for (const int x : {sign.left, sign.right}) job.surface.Line({middle, sign.bottom}, {x, fluke}, clNavy);
}

// A label, so that nobody takes the code's name for text. A wedge points into the range; a code that stands alone
// has a square.
void PaintCodeMarker(const PaintJob& job, const TTextObj& entry, char16_t c, const TRect& cell, bool selected) {
  constexpr TColor color = clWhite;
  const TColor ground = entry.Kind == kBookmarkKind ? clGreen : clBlue;
  job.surface.Fill(cell, selected ? job.engine.Painter.HighLightColor : ground);
  const int half = job.engine.Layout.Pixels(3);
  const TPoint middle{cell.left + 2 * half, (cell.top + cell.bottom) / 2};
  if (!IsRangeMark(c)) return job.surface.Fill(TRect::Sized(middle.x, middle.y, 0, 0).Inflated(half, half), color);
  const int forward = c == kRangeStart ? half : -half;
  TCanvas& canvas = job.surface.Canvas();
  canvas.Pen().SetStyle(psClear);
  canvas.Brush().SetColor(color);
  canvas.Polygon(std::array{job.surface.ToDevice(middle + TPoint{-forward, -half - 1}),
                            job.surface.ToDevice(middle + TPoint{forward, 0}),
                            job.surface.ToDevice(middle + TPoint{-forward, half + 1})});
}

void PaintFieldFrame(const PaintJob& job, const TWPObjectField& field, const TRect& cell) {
  const TColor color = field.BoxOpt.Has(wpfoFrameColor) ? field.FrameColor : clBlack;
  const int pen = job.Pixels(1), corner = job.Pixels(kCornerPixels);
  // The automatic colour behind a field is the paper's.
  if (field.BoxOpt.Has(wpfoBackColor) && field.BackColor != WPAutoColor) job.surface.Fill(cell, field.BackColor);
  if (field.BoxOpt.Has(wpfoBox)) job.surface.Frame(cell, color, pen);
  const auto bracket = [&](int upright, int arms) {
    job.surface.Rule({upright, cell.top, upright + pen, cell.bottom}, color);
    for (const int y : {cell.top, cell.bottom - pen}) job.surface.Rule(TRect::Sized(arms, y, corner, pen), color);
  };
  if (field.BoxOpt.Has(wpfoCornersLeft)) bracket(cell.left, cell.left);
  if (field.BoxOpt.Has(wpfoCornersRight)) bracket(cell.right - pen, cell.right - corner);
}

// In the order of the list, so that later ones lie on top.
std::vector<TTextObj*> PositionedObjects(const TWPRTFText& text, const ParChain& chain, RefType type, int page) {
  std::vector<TTextObj*> found;
  for (const TWPParRecord* par : LayoutOf(chain)->with_objects) {
    const ParLayout& layout = LayoutOf(*par);
    if (page >= 0 && layout.lines.front().page != page) continue;
    for (const AttrRun& run : par->Runs()) {
      TTextObj* entry = EntryOf(text, run.attr);
      if (entry && entry->Type == type && layout.advances[run.end - 1] > 0) found.push_back(entry);
    }
  }
  std::sort(found.begin(), found.end(), [](const TTextObj* a, const TTextObj* b) { return a->Number < b->Number; });
  return found;
}

}  // namespace

bool PaintObjectChar(const PaintJob& job, TextLine line, TextPos place, const TRect& cell, bool selected,
                     std::u16string& shown) {
  TWPRTFText& text = job.engine.Text;
  TTextObj* entry = EntryOf(text, place.par->AttrAt(place.offset));
  if (!entry) return true;
  if (entry->Type == RefType::Code) {
    if (entry->Kind != kPageReferenceKind && job.printing && !text.PrintBookmarkCodes) return true;
    if (entry->Kind != kPageReferenceKind)
      PaintCodeMarker(job, *entry, place.par->CharAt(place.offset), cell, selected);
    shown = DecodeName(GetFieldText(text, entry, place));
    return false;
  }
  if (entry->Type != RefType::InLine) {
    if (job.Shows(wpShowObjectAnchors)) PaintAnchor(job, cell);
    return true;
  }
  if (auto* field = dynamic_cast<TWPObjectField*>(entry->Object.get())) {
    field->ParNumber = place.par->Index();
    shown = AnsiToUtf16(field->GetFieldText(false));
    PaintFieldFrame(job, *field, cell);
    return false;
  }
  const int height = ObjectSize(job.engine.Layout, *entry).cy;
  PaintObjectEntry(job, *entry, {cell.left, line->Baseline() - std::max(height, 1), cell.right, line->Baseline()});
  return true;
}

void PaintObjectEntry(const PaintJob& job, TTextObj& entry, const TRect& rect) {
  if (job.Skips(wpIgnoreGraphics)) return;
  const ObjectPtr object = entry.Object;
  if (!object) return PaintPlaceholder(job, entry, rect);
  TRect pixels = job.surface.ToDevice(rect);
  pixels.bottom = std::max(pixels.bottom, pixels.top + 1);
  ObjectSurface canvas(job.engine, job.surface.Canvas(), job.PixelsPerInch());
  try {
    const SavedCanvas saved(job.surface.Canvas());
    const ScopedValue reference(object->Reference, &entry);
    const ScopedValue<ObjectCanvas*> drawn_on(object->Canvas, &canvas);
    // A control in a header is seen on every page, so it is drawn as a picture.
    const ScopedValue as_picture(job.engine.Text.Page.Printing, job.printing || job.in_margin);
    object->Text = &job.engine.Text;
    if (object->GetParentColor() && !job.printing) object->SetColor(job.engine.Painter.PaperColor);
    object->ScreenRect = pixels;
    object->Draw();
    if (auto* image = dynamic_cast<TWPOImage*>(object.get()); image && canvas.SeeThroughColor() != clNone)
      image->TransparentColor = canvas.SeeThroughColor();
  } catch (const std::exception&) {
    PaintPlaceholder(job, entry, rect);
  }
}

void PaintFloatingObjects(const PaintJob& job, const ParChain& chain, int page) {
  const TRect visible = job.surface.Visible();
  for (TTextObj* entry : PositionedObjects(job.Text(), chain, RefType::ParRelative, page)) {
    if (entry->Rect.Intersected(visible).Empty()) continue;
    const bool see_through = entry->Object && entry->Object->Transparent && entry->Wrap == kNoWrapping &&
                             !job.Text().ViewOptions.Has(wpNoTransparentFloatingObjects);
    if (!see_through && !job.printing && !job.in_margin)
      job.engine.Background.PaintBackgroundRect(job.surface.Canvas(), job.surface.ToDevice(entry->Rect));
    PaintObjectEntry(job, *entry, entry->Rect);
  }
}

void PaintPageObjects(const PaintJob& job, int page) {
  TextLayout& layout = job.engine.Layout;
  std::vector<TTextObj*> entries = PositionedObjects(job.Text(), job.Text().Body(), RefType::PageRelative, page);
  for (const auto& item : job.Text().HeaderFooters) {
    if (page >= 0 && layout.HeaderFooterOfPage(page, item->Kind) != item.get()) continue;
    for (TTextObj* entry : PositionedObjects(job.Text(), item->Chain(), RefType::PageRelative, -1))
      entries.push_back(entry);
  }
  for (TTextObj* entry : entries) {
    const TSize size = ObjectSize(layout, *entry);
    PaintObjectEntry(job, *entry,
                     TRect::Sized(layout.ToUnits(entry->RelX), layout.ToUnits(entry->RelY), size.cx, size.cy));
  }
}

}  // namespace quillbox::wp
