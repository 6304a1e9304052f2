#include "wordproc/ui/ruler/markers.h"

#include <algorithm>
#include <array>

#include "wordproc/ui/rich_text/rich_text.h"
#include "wordproc/ui/ruler/ruler.h"

namespace quillbox::wp {
namespace {

constexpr TSize kTableMarker{8, 17};
constexpr int kMarginMarkerWidth = 4;
constexpr int kBelowBand = 6;
constexpr int kTipRows = 4;
constexpr int kNarrowestText = 283;  // twips: two markers do not pass each other

}  // namespace

TIndentMarker::TIndentMarker(TWPRuler* ruler, MarkerKind kind)
    : TGraphicControl(ruler), ruler_(*ruler), kind_(kind) {
  constexpr std::array kHints{"First line indent",      "Left indent", "Right indent", "Right edge of the table",
                              "Left edge of the table", "Left margin", "Right margin"};
  control_style_ = csCaptureMouse;
  SetHint(kHints[static_cast<size_t>(kind)]);
  if (kind > MarkerKind::RightIndent) SetCursor(crSizeWE);
}

void TIndentMarker::SetValue(int twips) {
  value_ = twips;
  UpdatePosition();
}

// ---- Its place ----

TRect TIndentMarker::Place() const {
  const int side = ruler_.GetMarkerWidth();
  const int pixels = ruler_.ToPixels(value_);
  const int indent_top = ruler_.BandBottom + kBelowBand - side - side / 2;
  const int text_left = ruler_.TextOrigin() - side / 2;
  const auto table = [](int left) { return TRect::Sized(left, 2, kTableMarker.cx, kTableMarker.cy); };
  const auto margin = [this](int left) {
    return TRect::Sized(left, 1, kMarginMarkerWidth, ruler_.GetHeight() - 2);
  };
  switch (kind_) {
    case MarkerKind::FirstLine: {
      const int start = ruler_.Marker(MarkerKind::LeftIndent).GetValue() + value_;
      return TRect::Sized(text_left + ruler_.ToPixels(start), 0, side, side + 1);
    }
    case MarkerKind::LeftIndent: return TRect::Sized(text_left + pixels, indent_top, side, side + side / 2);
    case MarkerKind::RightIndent:
      return TRect::Sized(text_left + ruler_.TextPixelWidth - pixels, indent_top, side, side);
    case MarkerKind::TableRight: return table(ruler_.PageOrigin() + ruler_.PagePixelWidth - pixels);
    case MarkerKind::TableLeft: return table(ruler_.PageOrigin() + pixels - kTableMarker.cx);
    case MarkerKind::LeftMargin: return margin(ruler_.PaperOrigin() + pixels - kMarginMarkerWidth);
    case MarkerKind::RightMargin: break;
  }
  const int paper_width = ruler_.Header ? ruler_.Header->GetPaperWidth() : 0;
  return margin(ruler_.PaperOrigin() + ruler_.ToPixels(paper_width - value_) - 1);
}

void TIndentMarker::UpdatePosition() {
  const TRect place = Place();
  int left = place.left;
  if (ruler_.GetOptions().Has(wpKeepMarksVisible))
    left = std::max(0, std::min(left, ruler_.GetWidth() - place.Width()));
  if (std::exchange(held_, left != place.left) != held_) Invalidate();
  SetBounds(left, place.top, place.Width(), place.Height());
}

bool TIndentMarker::HitTest(TPoint p) const {
  if (kind_ > MarkerKind::RightIndent) return true;
  const int from_tip = kind_ == MarkerKind::FirstLine ? GetHeight() - 1 - p.y : p.y;
  return from_tip >= kTipRows || std::abs(p.x - GetWidth() / 2) <= from_tip;
}

// ---- Dragging ----

bool TIndentMarker::CountsFromRight() const {
  return kind_ == MarkerKind::RightIndent || kind_ == MarkerKind::TableRight || kind_ == MarkerKind::RightMargin;
}

int TIndentMarker::Limited(int value) const {
  const auto of = [this](MarkerKind kind) { return ruler_.Marker(kind).GetValue(); };
  const int first = of(MarkerKind::FirstLine), left = of(MarkerKind::LeftIndent);
  const int text = ruler_.ToTwips(ruler_.TextPixelWidth) - kNarrowestText;
  const int page = ruler_.ToTwips(ruler_.PagePixelWidth) - kNarrowestText;
  const int paper = ruler_.Header->GetPaperWidth() - kNarrowestText;
  const auto within = [&](int least, int most) {
    return std::clamp(value, std::min(least, start_value_), std::max({least, most, start_value_}));
  };
  switch (kind_) {
    case MarkerKind::FirstLine: return within(-left, text - of(MarkerKind::RightIndent) - left);
    case MarkerKind::LeftIndent:
      return within(both_ ? std::max(0, -first) : 0,
                    text - of(MarkerKind::RightIndent) - (both_ ? std::max(0, first) : 0));
    case MarkerKind::RightIndent: return within(0, text - left - std::max(0, first));
    case MarkerKind::TableRight: return within(0, page - of(MarkerKind::TableLeft));
    case MarkerKind::TableLeft: return within(-ruler_.Header->Page.LeftMargin, page - of(MarkerKind::TableRight));
    case MarkerKind::LeftMargin: return within(0, paper - of(MarkerKind::RightMargin));
    case MarkerKind::RightMargin: break;
  }
  return within(0, paper - of(MarkerKind::LeftMargin));
}

void TIndentMarker::DragTo(int value) {
  const int moved = value - value_;
  SetValue(value);
  if (kind_ != MarkerKind::LeftIndent) return;
  TIndentMarker& first = ruler_.Marker(MarkerKind::FirstLine);
  first.SetValue(first.GetValue() - (both_ ? 0 : moved));
}

void TIndentMarker::ShowGuideLine(bool on) {
  if (!ruler_.Editor) return;
  std::optional<int> x;
  if (on && ruler_.GetOptions().Has(wpDrawIndentLine))
    x = ruler_.Editor->ScreenToClient(ClientToScreen({GetWidth() / 2, 0})).x;
  ruler_.Engine->Painter.SetGuideLine(x);
}

void TIndentMarker::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  if (button != mbLeft || !ruler_.Editor) return;
  ruler_.Engine->Text.History.NewUndoLevel();  // the steps of one drag fold into one, but not into the drag before
  dragging_ = true;
  applied_ = false;
  both_ = kind_ == MarkerKind::LeftIndent && (shift.shift || y >= GetHeight() - GetWidth() / 2);
  start_x_ = ClientToScreen({x, y}).x;
  start_value_ = value_;
  ShowGuideLine(true);
  ruler_.Invalidate();
}

void TIndentMarker::MouseMove(TShiftState shift, int x, int y) {
  if (!dragging_ || !ruler_.Editor) return;
  const int way = ruler_.ToTwips(ClientToScreen({x, y}).x - start_x_);
  int value = start_value_ + (CountsFromRight() ? -way : way);
  if (way != 0 && ruler_.GetOptions().Has(wpUseIntervalls) && !shift.alt) {
    const int base = kind_ == MarkerKind::FirstLine ? ruler_.Marker(MarkerKind::LeftIndent).GetValue() : 0;
    value = ruler_.Snapped(base + value) - base;
  }
  value = Limited(value);
  if (value == value_) return;
  DragTo(value);
  ShowGuideLine(true);
  if (ruler_.GetOptions().Has(wpUpdateAtOnce) && kind_ < MarkerKind::LeftMargin && ruler_.Editor->CanEdit())
    Apply(true);
}

void TIndentMarker::MouseUp(TMouseButton button, TShiftState, int, int) {
  if (button != mbLeft || !dragging_) return;
  ShowGuideLine(false);
  TWPCustomRichText* editor = ruler_.Editor;
  {
    const ScopeExit end([this] { dragging_ = false; });  // until then the editor does not move the markers
    if (editor && (applied_ || value_ != start_value_) && editor->CanEdit()) {
      Apply(false);
      editor->Changed();
      editor->KeepCursorVisible();
    }
  }
  if (editor) editor->Tools.UpdateRuler();  // after a refusal too
  ruler_.Invalidate();
}

void TIndentMarker::Apply(bool quick) {
  applied_ = true;
  SelectionFormats& formats = ruler_.Engine->Formats;
  const int first = both_ ? kUnchanged : ruler_.Marker(MarkerKind::FirstLine).GetValue();
  // One twip is not seen, and keeps a real value from being taken for "unchanged".
  const auto real = [](int twips) { return twips == kUnchanged ? twips + 1 : twips; };
  switch (kind_) {
    case MarkerKind::FirstLine: return formats.SetSelectionIndents(quick, real(value_), kUnchanged, kUnchanged);
    case MarkerKind::LeftIndent:
      return formats.SetSelectionIndents(quick, both_ ? first : real(first), value_, kUnchanged);
    case MarkerKind::RightIndent: return formats.SetSelectionIndents(quick, kUnchanged, kUnchanged, value_);
    case MarkerKind::TableRight: return formats.SetSelectedTableBounds(false, kUnchanged, value_);
    case MarkerKind::TableLeft: return formats.SetSelectedTableBounds(false, real(value_), kUnchanged);
    default: return ApplyMargin();
  }
}

void TIndentMarker::ApplyMargin() {
  const bool left = kind_ == MarkerKind::LeftMargin;
  ruler_.Engine->Formats.SetPageLayout(left ? value_ : kUnchanged, left ? kUnchanged : value_, kUnchanged,
                                       kUnchanged, kUnchanged, kUnchanged);
}

// ---- Painting ----

void TIndentMarker::Paint() {
  TCanvas& canvas = Canvas();
  const int right = GetWidth() - 1, bottom = GetHeight() - 1, tip = right / 2;
  const std::array<TPoint, 5> down{{{0, 1}, {0, bottom - tip}, {tip, bottom}, {right, bottom - tip}, {right, 1}}};
  const std::array<TPoint, 5> up{{{0, bottom}, {0, tip}, {tip, 0}, {right, tip}, {right, bottom}}};
  const TIndentMarker& left = ruler_.Marker(MarkerKind::LeftIndent);
  const bool pressed = dragging_ || (kind_ == MarkerKind::FirstLine && left.dragging_ && left.both_);
  canvas.Brush().SetColor(pressed ? clHighlight : ruler_.GetColors().Marker);
  canvas.Pen().SetColor(held_ ? clBtnShadow : clBlack);
  canvas.Polygon(kind_ == MarkerKind::FirstLine ? down : up);
  if (kind_ != MarkerKind::LeftIndent) return;
  const auto across = [&](int y, TColor color) {
    canvas.Brush().SetColor(color);
    canvas.FillRect({1, y, right, y + 1});
  };
  across(bottom - tip - 1, clBtnShadow);
  if (!held_) across(bottom - tip, clWhite);
}

void TWPBorderMarker::Paint() {
  TCanvas& canvas = Canvas();
  canvas.Pen().SetColor(clBtnShadow);
  canvas.Brush().SetColor(ruler_.GetColors().TableMarker);
  canvas.Rectangle(ClientRect());
  const TRect grip = ClientRect().Inflated(-1, -4);
  canvas.Brush().SetColor(clBtnHighlight);
  canvas.FillRect(grip);
  canvas.Brush().SetColor(clBlack);
  for (int y = grip.top; y < grip.bottom; y += 2) {
    for (int x = grip.left; x < grip.right; x += 2) canvas.FillRect(TRect::Sized(x, y, 1, 1));
  }
}

void TWPMarginMarker::Paint() {
  Canvas().Pen().SetColor(clBtnShadow);
  Canvas().Brush().SetColor(ruler_.GetColors().MarginMarker);
  Canvas().Rectangle(ClientRect());
}

}  // namespace quillbox::wp
