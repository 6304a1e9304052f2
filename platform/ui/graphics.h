#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/colors.h"
#include "platform/base/geometry.h"
#include "platform/base/object.h"
#include "platform/base/text_metrics.h"
#include "platform/ui/path.h"

namespace quillbox {

class TGraphic;
class TBitmap;
namespace metafile {
struct Drawing;
}

enum TFontStyle : unsigned { fsBold = 1, fsItalic = 2, fsUnderline = 4, fsStrikeOut = 8 };
using TFontStyles = unsigned;
enum TFontPitch { fpDefault, fpVariable, fpFixed };  // decides what stands in for a font that is not installed

// Pens, brushes and fonts are owned by the thing that they dress. Assign copies
// them; every change calls OnChange.
class TFont : public TPersistent {
 public:
  TFont() = default;
  TFont(const std::string& name, int size, TFontStyles style = 0);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;

  const std::string& GetName() const { return name_; }
  void SetName(const std::string& name);
  int GetSize() const;  // points at PixelsPerInch
  void SetSize(int size);
  int GetHeight() const { return height_; }  // pixels; negative: character height
  void SetHeight(int height);
  TFontStyles GetStyle() const { return style_; }
  void SetStyle(TFontStyles style);
  TColor GetColor() const { return color_; }
  void SetColor(TColor color);
  int GetCharset() const { return charset_; }  // see charsets.h
  void SetCharset(int charset);
  TFontPitch GetPitch() const { return pitch_; }
  void SetPitch(TFontPitch pitch);
  int GetOrientation() const { return orientation_; }  // tenths of a degree, anticlockwise
  void SetOrientation(int tenths);
  int GetPixelsPerInch() const { return pixels_per_inch_; }
  void SetPixelsPerInch(int ppi);  // keeps the height in pixels

  FontSpec Spec() const;
  const FontMetrics& Metrics() const { return Measurer().Metrics(Spec()); }
  int WideWidth(std::u16string_view text) const;
  TNotifyEvent OnChange;

 private:
  void Changed() {
    if (OnChange) OnChange(this);
  }
  std::string name_ = "Tahoma";
  int height_ = -11;
  int pixels_per_inch_ = 96;
  TFontStyles style_ = 0;
  TColor color_ = clWindowText;
  int charset_ = 1;
  TFontPitch pitch_ = fpDefault;
  int orientation_ = 0;
};

enum TPenStyle { psSolid, psDash, psDot, psDashDot, psDashDotDot, psClear, psInsideFrame, psSmallDots };
enum TPenMode { pmCopy, pmXor, pmNotXor, pmNot };
enum TPenEndStyle { esRound, esSquare, esFlat };  // of wide lines; a flat one ends at its very point

inline constexpr int kOpaque = 255;  // opacities run from 0, unseen, to this

class TPen : public TPersistent {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;
  TColor GetColor() const { return color_; }
  void SetColor(TColor color);
  int GetWidth() const { return width_; }  // 0 is one pixel
  void SetWidth(int width);
  TPenStyle GetStyle() const { return style_; }
  void SetStyle(TPenStyle style);
  TPenMode GetMode() const { return mode_; }
  void SetMode(TPenMode mode);
  TPenEndStyle GetEndStyle() const { return end_style_; }
  void SetEndStyle(TPenEndStyle style);
  int GetOpacity() const { return opacity_; }
  void SetOpacity(int opacity);
  TNotifyEvent OnChange;

 private:
  void Changed() {
    if (OnChange) OnChange(this);
  }
  TColor color_ = clBlack;
  int width_ = 1;
  TPenStyle style_ = psSolid;
  TPenMode mode_ = pmCopy;
  TPenEndStyle end_style_ = esRound;
  int opacity_ = kOpaque;
};

enum TBrushStyle { bsSolid, bsClear, bsHorizontal, bsVertical, bsFDiagonal, bsBDiagonal, bsCross, bsDiagCross };

class TBrush : public TPersistent {
 public:
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void Assign(const TPersistent& source) override;
  TColor GetColor() const { return color_; }
  void SetColor(TColor color);  // a clear brush becomes solid
  TBrushStyle GetStyle() const { return style_; }
  void SetStyle(TBrushStyle style);
  int GetOpacity() const { return opacity_; }  // what lies below shines through
  void SetOpacity(int opacity);
  TNotifyEvent OnChange;

 private:
  void Changed() {
    if (OnChange) OnChange(this);
  }
  TColor color_ = clWhite;
  TBrushStyle style_ = bsSolid;
  int opacity_ = kOpaque;
};

// How the pixels of a bitmap meet those that are there: in their place, or by XOR, AND, OR.
enum TCopyMode { cmSrcCopy, cmSrcInvert, cmSrcAnd, cmSrcPaint };

// Bits of DrawText.
enum : unsigned {
  dtLeft = 0,
  dtTop = 0,
  dtCenter = 1,
  dtRight = 2,
  dtVCenter = 4,
  dtBottom = 8,
  dtWordBreak = 0x10,
  dtSingleLine = 0x20,
  dtExpandTabs = 0x40,
  dtExternalLeading = 0x200,
  dtCalcRect = 0x400,
  dtNoPrefix = 0x800,  // otherwise "&x" underlines x and "&&" is one "&"
  dtEditControl = 0x2000,
  dtEndEllipsis = 0x8000,
};

enum TEdgeStyle { esNone, esRaised, esLowered };
enum : unsigned { ebLeft = 1, ebTop = 2, ebRight = 4, ebBottom = 8, ebRect = 15 };

enum class TFrameControl {
  CheckBox,
  RadioButton,
  PushButton,
  ScrollUp,
  ScrollDown,
  ScrollLeft,
  ScrollRight,
  ComboArrow,
  SizeGrip
};
enum : unsigned { fcPushed = 1, fcChecked = 2, fcInactive = 4, fcFlat = 8, fcHot = 16, fcMixed = 32 };

// One canvas for four places: a control's image, a bitmap, a printed page (or PDF)
// and a recorded picture. Whole pixels unless smoothing is on; the end pixel of a
// line is left out; rectangles leave out their right and bottom edge.
class TCanvas : public TObject {
 public:
  ~TCanvas() override = default;

  TFont& Font() { return font_; }
  TPen& Pen() { return pen_; }
  TBrush& Brush() { return brush_; }

  virtual void MoveTo(int x, int y) = 0;
  virtual void LineTo(int x, int y) = 0;
  virtual TPoint PenPos() const = 0;
  virtual void Rectangle(const TRect& rect) = 0;  // pen outline, brush inside
  virtual void FillRect(const TRect& rect) = 0;   // brush only
  virtual void FrameRect(const TRect& rect) = 0;  // one pixel wide, in the brush's colour
  virtual void RoundRect(const TRect& rect, int rx, int ry) = 0;
  virtual void Ellipse(const TRect& rect) = 0;
  // From the direction of `from` anticlockwise to that of `to`.
  virtual void Arc(const TRect& rect, TPoint from, TPoint to) = 0;
  virtual void Pie(const TRect& rect, TPoint from, TPoint to) = 0;
  virtual void Polygon(std::span<const TPoint> points, bool winding = false) = 0;
  virtual void Polyline(std::span<const TPoint> points) = 0;
  virtual void DrawFocusRect(const TRect& rect) = 0;
  virtual void GradientFill(const TRect& rect, TColor from, TColor to, bool vertical) = 0;
  virtual TColor GetPixel(int x, int y) const = 0;  // clNone outside and on a printer
  virtual void SetPixel(int x, int y, TColor color) = 0;
  virtual void InvertRect(const TRect& rect) = 0;  // nothing on paper and in a recorded picture

  // Soft edges for all slanting and round lines and shapes: charts switch it on, controls
  // do not. Upright and level ones in whole pixels stay sharp.
  virtual void SetSmoothing(bool on) = 0;
  virtual bool GetSmoothing() const = 0;

  // Shapes between the pixels. Whole numbers give sharp edges: the pen runs through the
  // middle of the pixel that they name, and a shape without a pen ends before it.
  virtual void DrawPath(const TPath& path) = 0;    // pen outline, brush inside
  virtual void StrokePath(const TPath& path) = 0;  // pen only
  virtual void FillPath(const TPath& path) = 0;    // brush only
  virtual void FillGradient(const TPath& path, const TGradient& gradient) = 0;
  void LineF(TPointF from, TPointF to) { StrokePath(TPath().MoveTo(from).LineTo(to)); }
  void PolylineF(std::span<const TPointF> points) { StrokePath(TPath().AddPolyline(points)); }
  void EllipseF(const TRectF& bounds) { DrawPath(TPath().AddEllipse(bounds)); }

  // Text stands at its top left corner, turned by the font's orientation. The
  // ground is filled with the brush unless that is clear. Angles run from the x axis
  // towards smaller y: anticlockwise in pixels, clockwise where y grows upwards.
  virtual void TextOut(int x, int y, std::string_view text) = 0;
  // Clipped to `rect`, whose whole ground is filled unless the brush is clear.
  virtual void TextRect(const TRect& rect, int x, int y, std::string_view text) = 0;
  // One advance for each character (the word processor justifies with it).
  virtual void TextOutSpaced(int x, int y, std::string_view text, std::span<const int> advances) = 0;
  int TextWidth(std::string_view text) { return font_.Metrics().Width(text); }
  int TextHeight(std::string_view text = {}) { return font_.Metrics().height; }
  TSize TextExtent(std::string_view text) { return {TextWidth(text), TextHeight(text)}; }
  // 16-bit text, whatever the font's character set. No advances: those of the font.
  virtual void WideTextOut(int x, int y, std::u16string_view text, std::span<const int> advances = {}) = 0;
  int WideTextWidth(std::u16string_view text) { return font_.WideWidth(text); }
  // Lays out, draws unless dtCalcRect, and returns the height; with dtCalcRect the
  // rectangle becomes that of the text. Never fills the ground.
  int DrawText(std::string_view text, TRect& rect, unsigned flags);

  virtual void Draw(int x, int y, const TGraphic& graphic) = 0;
  virtual void StretchDraw(const TRect& rect, const TGraphic& graphic) = 0;
  // Part of a bitmap, stretched; a source of negative size mirrors.
  virtual void CopyRect(const TRect& target, const TBitmap& source, const TRect& part) = 0;
  // Without the pixels of one colour.
  virtual void BrushCopy(const TRect& target, const TBitmap& source, const TRect& part, TColor transparent) = 0;
  // Laid over what is there, with the bitmap's own see-through pixels.
  virtual void BlendRect(const TRect& target, const TBitmap& source, const TRect& part, int opacity) = 0;
  virtual void SetCopyMode(TCopyMode mode) = 0;  // for all bitmaps from now on; paper knows only cmSrcCopy
  virtual TCopyMode GetCopyMode() const = 0;
  virtual void Replay(const metafile::Drawing& drawing, const TRect& rect) = 0;  // for TMetafile

  virtual TRect ClipRect() const = 0;
  virtual void IntersectClipRect(const TRect& rect) = 0;
  virtual void ExcludeClipRect(const TRect& rect) = 0;
  virtual void IntersectClipPath(const TPath& path) = 0;
  // Lifts the clip, except for what was fixed: a control never draws outside itself.
  virtual void ResetClip() = 0;
  virtual void FixClip() = 0;  // as it is now, until Restore
  void SetClipRect(const TRect& rect) {
    ResetClip();
    IntersectClipRect(rect);
  }
  virtual void Save() = 0;  // clip, origin, mapping, smoothing and copy mode; use SavedCanvas
  virtual void Restore() = 0;
  virtual void SetOrigin(int x, int y) = 0;  // where (0,0) falls from now on, in device pixels
  virtual TPoint GetOrigin() const = 0;

  // Pixels with y downwards, 0.1 mm with y upwards (printed pages), or the units of
  // SetScale with y downwards. Widths of pens and heights of fonts are in the same
  // units, and so is what texts measure.
  enum class Mapping { Pixels, TenthMillimetres, Scaled };
  virtual void SetMapping(Mapping mapping) = 0;
  virtual Mapping GetMapping() const = 0;
  virtual void SetScale(double x, double y) = 0;  // device pixels for one unit, above 0; sets Mapping::Scaled
  virtual TPointF GetScale() const = 0;           // of the present mapping
  int Downwards() const { return GetMapping() == Mapping::TenthMillimetres ? -1 : 1; }  // the sign of y
  virtual TPoint ToDevice(TPoint logical) const = 0;
  virtual TPoint FromDevice(TPoint device) const = 0;
  virtual int PixelsPerInchX() const = 0;
  virtual int PixelsPerInchY() const = 0;
  virtual bool IsPrinter() const { return false; }
  virtual bool IsRecording() const { return false; }

  // Borders and controls in the look of the program.
  void Frame3D(TRect& rect, TColor top, TColor bottom, int width);
  void DrawEdge(TRect& rect, TEdgeStyle inner, TEdgeStyle outer, unsigned sides = ebRect, bool adjust = false);
  virtual void DrawFrameControl(const TRect& rect, TFrameControl control, unsigned state) = 0;

 protected:
  // The characters alone, without a ground. No advances: those of the font.
  virtual void DrawChars(int x, int y, std::string_view text, std::span<const int> advances, bool underlined) = 0;

  TFont font_;
  TPen pen_;
  TBrush brush_;
};

class SavedCanvas {
 public:
  explicit SavedCanvas(TCanvas& canvas) : canvas_(canvas) { canvas_.Save(); }
  ~SavedCanvas() { canvas_.Restore(); }
  SavedCanvas(const SavedCanvas&) = delete;
  SavedCanvas& operator=(const SavedCanvas&) = delete;

 private:
  TCanvas& canvas_;
};

}  // namespace quillbox
