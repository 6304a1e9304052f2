#include "wordproc/ui/editor/display.h"

#include "platform/base/numbers.h"
#include "platform/ui/forms.h"
#include "platform/ui/metafile/metafile.h"
#include "wordproc/document/defs/messages.h"
#include "wordproc/engine/objects/object_drawing.h"
#include "wordproc/ui/editor/rtf_edit.h"

namespace quillbox::wp {
namespace {

constexpr int kFitSlack = 10;  // pixels that a fitted page leaves free
constexpr int kParagraphsAtATime = 1000;

void SetPaintMode(TWPRTFTextInput& engine, PaintMode mode, bool on) {
  PaintModes modes = engine.View.GetPaintMode();
  modes.Set(mode, on);
  engine.SetLayoutFlags(modes);
}

// Empty for none, and for a damaged one.
TBitmap Decoded(const Picture& picture) {
  TBitmap bitmap;
  TMemoryStream file(picture.Bytes());
  if (!picture.Empty() && !picture.IsMetafile()) IgnoringErrors([&] { bitmap.LoadFromStream(file); });
  return bitmap;
}

}  // namespace

EditorDisplay::EditorDisplay(TWPCustomRtfEdit& editor) : PartOf(editor), caret_(editor, engine_.View) {
  background_.OnChange = [this](TObject*) { OwnBackgroundChanged(); };
  engine_.Background.BackgroundScrolling = background_scrolling_;
}

// ---- The top first ----

EditorDisplay::TopFirst::TopFirst(EditorDisplay& display)
    : display_(display), height_(display.engine_.Layout.EnoughHeight, display.HeightWorthShowing()) {}

EditorDisplay::TopFirst::~TopFirst() {
  if (display_.engine_.Layout.HasOnlyHead() && !std::exchange(display_.laying_out_, true))
    display_.editor_.SetTimer(kLayoutTimer, 1);
}

// 0: all of it.
int EditorDisplay::HeightWorthShowing() const {
  const bool sized_by_text = !(engine_.Box.Modes - TWPEditBoxModes{wpemLimitTextWidth}).Empty();
  if (engine_.View.ScrollY() > 0 || sized_by_text || !editor_.HandleAllocated()) return 0;
  return engine_.View.ScreenToDoc(std::max(editor_.GetHeight(), 1));
}

void EditorDisplay::LayOutMore() {
  if (!text_.LayoutIsOff() && engine_.Layout.WrapAhead(kParagraphsAtATime)) return;
  editor_.KillTimer(kLayoutTimer);
  laying_out_ = false;
  engine_.FormatAndShow();
}

// ---- The window ----

void EditorDisplay::WindowCreated() {
  const TopFirst top_first(*this);
  TellSize();
  SetPaintMode(engine_, PaintMode::NoCanvas, false);
  engine_.Box.UpdateEditBoxMode();
  engine_.FormatAndShow();
  engine_.View.UpdateScrollBars();
  if (auto_zoom_ != wpAutoZoomOff) WindowResized();
}

void EditorDisplay::WindowDestroyed() {
  laying_out_ = false;  // its timer goes with it
  SetPaintMode(engine_, PaintMode::NoCanvas, true);
}

void EditorDisplay::TellSize() {
  const TSize size{editor_.ClientWidth(), editor_.ClientHeight()};
  if (size != engine_.View.WindowSize()) engine_.View.SetWindowSize(size);
}

void EditorDisplay::WindowResized() {
  const TopFirst top_first(*this);
  editor_.UpdateSize();
  if (auto_zoom_ == wpAutoZoomOff || editor_.GetWordWrap() || std::exchange(zoom_posted_, true)) return;
  Application().Post(&editor_, [this] {
    zoom_posted_ = false;
    ApplyAutoZoom();
  });
}

void EditorDisplay::Paint(TCanvas& canvas) {
  const TopFirst top_first(*this);
  if (editor_.InBulkUpdate() || text_.LayoutIsOff()) {
    canvas.Brush().SetColor(editor_.GetColor());
    canvas.FillRect(editor_.ClientRect());
    return;
  }
  if (TWinControl* parent = editor_.GetParent(); parent && transparent_) {
    const SavedCanvas saved(canvas);
    const TPoint origin = canvas.GetOrigin() - editor_.BoundsRect().TopLeft();
    canvas.SetOrigin(origin.x, origin.y);
    parent->PaintBackground(canvas);
  }
  engine_.Painter.PaintWindow(canvas);
}

// ---- The caret ----

void EditorDisplay::FocusChanged(bool focused) {
  focused_ = focused;
  caret_.SetFocused(focused);
  UpdateCaret();
}

void EditorDisplay::UpdateCaret() {
  const TopFirst top_first(*this);
  if (focused_ && !engine_.View.IsLive()) return;
  const bool selected = editor_.HasSelection() || text_.CellSelCount > 0 || editor_.ObjectEnv.FramedEntry();
  if (focused_) caret_.UpdatePosition();
  caret_.SetShowing(focused_ && !selected && engine_.View.CaretIsInWindow());
}

void EditorDisplay::SetCaretDisabled(bool disabled) {
  caret_disabled_ = disabled;
  caret_.SetDisabled(disabled);
  UpdateCaret();
}

// ---- Zoom ----

void EditorDisplay::Zoom(int percent) {
  if (percent == engine_.View.GetZooming()) return;
  editor_.ObjectEnv.HideFrame();
  if (!auto_zooming_) auto_zoom_ = wpAutoZoomOff;
  if (percent < engine_.View.GetZooming()) engine_.View.ScrollTo(0, engine_.View.ScrollY());
  engine_.View.SetZooming(percent);
  Fire(engine_.Events.OnXPosChanged);
  Fire(engine_.Events.OnYPosChanged);
  editor_.KeepCursorVisible();
  engine_.View.RequestRepaint({UpdateFlag::Ruler});
  Fire(editor_.OnChangeZooming);
}

void EditorDisplay::SetAutoZoom(TWPAutoZoom mode) {
  if (std::exchange(auto_zoom_, mode) == mode) return;
  ApplyAutoZoom();
  engine_.View.RequestRepaint({UpdateFlag::Ruler});
  Fire(editor_.OnChangeZooming);
}

void EditorDisplay::ApplyAutoZoom() {
  if (auto_zoom_ == wpAutoZoomOff) return;
  const int width = editor_.ClientWidth();
  ZoomToFit(auto_zoom_ == wpAutoZoomFullPage);
  if (editor_.ClientWidth() < width) ZoomToFit(auto_zoom_ == wpAutoZoomFullPage);  // a scroll bar has come
}

void EditorDisplay::ZoomToFit(bool full_page) {
  const PageBlock& page = text_.Header.Page;
  const bool whole_paper = GetLayoutMode() == wplayLayout || GetLayoutMode() == wplayFullLayout;
  const auto fitting = [this](int room, int twips) {
    const int pixels = MulDiv(twips, kScreenPixelsPerInch, kTwipsPerInch) + 2 * GetXOffset() + kFitSlack;
    return MulDiv(room, 100, std::max(pixels, 1));
  };
  const int by_width = fitting(editor_.ClientWidth(), whole_paper ? page.Width : page.TextWidth());
  const int by_height = fitting(editor_.ClientHeight(), whole_paper ? page.Height : page.TextHeight());
  const ScopedValue automatic(auto_zooming_, true);
  if (!full_page) engine_.View.ScrollTo(0, engine_.View.ScrollY());
  editor_.SetZooming(full_page ? std::min(by_width, by_height) : by_width);
}

// ---- Modes ----

void EditorDisplay::SetLayoutMode(TWPLayoutMode mode) {
  if (mode > wplayShowManualPageBreaks) mode = wplayNormal;
  if (mode == GetLayoutMode()) return;
  editor_.ObjectEnv.HideFrame();
  engine_.View.SetLayoutMode(mode);
  ApplyAutoZoom();
  editor_.KeepCursorVisible();
}

void EditorDisplay::SetXOffset(int pixels) { engine_.View.SetXOffset(pixels); }

void EditorDisplay::SetYOffset(int twips) {
  if (std::exchange(text_.Header.YOffsetX2, 2 * twips) != 2 * twips) ApplyWYSIWYG();
}

void EditorDisplay::SetScreenResMode(TWPScreenResMode mode) {
  if (mode == GetScreenResMode()) return;
  engine_.View.SetScreenResMode(mode);
  editor_.KeepCursorVisible();
}

void EditorDisplay::SetWYSIWYG(bool on) {
  wysiwyg_ = on;
  engine_.View.SetWYSIWYG(on);
}

void EditorDisplay::ApplyWYSIWYG() {
  engine_.RefreshLayout();
  engine_.Repaint();
}

void EditorDisplay::SetViewOptions(TWPViewOptions options) {
  const TextView::Steady steady(engine_.View);
  const TWPViewOptions before = std::exchange(text_.ViewOptions, options);
  if (before.Has(wpUseWatermark) != options.Has(wpUseWatermark)) engine_.Background.RemovePageBuffer(-1);
  engine_.FormatAndShow();
  engine_.Repaint();
}

void EditorDisplay::SetColorDesktop(TColor color) {
  engine_.Painter.ColorDesktop = color;
  engine_.Repaint();
}

void EditorDisplay::SetHighLightColor(TColor color) {
  engine_.Painter.HighLightColor = color;
  engine_.Repaint();
}

void EditorDisplay::SetHighLightTextColor(TColor color) {
  engine_.Painter.HighLightTextColor = color;
  engine_.Repaint();
}

// ---- Behind the text ----

void EditorDisplay::SetBackgroundImage(const TPicture* picture) {
  if (!picture) return ClearBackground();
  if (dynamic_cast<const TMetafile*>(picture->GetGraphic())) throw Exception(WPLoadMessage(meUseOnlyBitmaps));
  background_.Assign(*picture);
  OwnBackgroundChanged();
}

void EditorDisplay::ClearBackground() {
  background_.SetGraphic(nullptr);
  OwnBackgroundChanged();
}

// It takes the place of one that came with the text.
void EditorDisplay::OwnBackgroundChanged() {
  text_.Background.Image = {};
  text_.Background.FileName.clear();
  ApplyBackground();
}

void EditorDisplay::SetBackgroundScrolling(bool on) {
  background_scrolling_ = on;
  ApplyBackground();
}

void EditorDisplay::SetTransparent(bool on) {
  if (std::exchange(transparent_, on) == on) return;
  SetPaintMode(engine_, PaintMode::Transparent, on);
  ApplyBackground();
}

void EditorDisplay::ApplyBackground() {
  // Readers and writers know only what the document has.
  PageBackground& of_text = text_.Background;
  if (std::exchange(of_text.Changed, false) && of_text.Color != clNone) editor_.SetColor(of_text.Color);
  const auto* own = dynamic_cast<const TBitmap*>(background_.GetGraphic());
  if (of_text.Image.Empty() && own && !own->Empty()) of_text.Image = PictureOf(*own);
  const TBitmap bitmap = Decoded(of_text.Image);
  engine_.Background.SetPicture(transparent_ || bitmap.Empty() ? nullptr : &bitmap);
  engine_.Background.BackgroundScrolling = background_scrolling_ && !transparent_;
  engine_.Background.RemovePageBuffer(-1);
  engine_.Repaint();
}

}  // namespace quillbox::wp
