#include "wordproc/ui/ruler/ruler.h"

#include <algorithm>

#include "platform/base/numbers.h"
#include "wordproc/document/defs/published.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

constexpr int kFarthestOffset = 30000;
constexpr int kOwnPageLeft = 4;  // the page that it shows without an editor
constexpr int kOwnPageInches = 8;
constexpr int kTabGrip = 3;  // pixels beside a stop that still hit it

PropertyInfo OfRulerColors(std::string name, TColor RulerColors::*field) {
  return FieldOf<TWPRuler>(std::move(name), &TWPRuler::GetColors, &TWPRuler::SetColors, field);
}

}  // namespace

const ClassInfo& TWPRuler::Info() {
  using R = TWPRuler;
  using C = RulerColors;
  static const ClassInfo info = ClassTable<R>("TWPRuler", TCustomControl::Info())
                                    .Add(OfRulerColors("ColorRuler", &C::Ruler))
                                    .Add(OfRulerColors("ColorTextArea", &C::TextArea))
                                    .Add(OfRulerColors("ColorLabel", &C::Label))
                                    .Add(OfRulerColors("ColorTableMarker", &C::TableMarker))
                                    .Add(OfRulerColors("ColorMarginMarker", &C::MarginMarker))
                                    .Add(OfRulerColors("ColorMarker", &C::Marker))
                                    .Add(OfRulerColors("ColorTabStop", &C::TabStop))
                                    .Property("MarkerWidth", &R::GetMarkerWidth, &R::SetMarkerWidth)
                                    .Property("InnerBorder", &R::GetInnerBorder, &R::SetInnerBorder)
                                    .Add(Setting<R>("DrawOptions", &R::GetDrawOptions, &R::SetDrawOptions))
                                    .Add(Setting<R>("Options", &R::GetOptions, &R::SetOptions))
                                    .Add(Setting<R>("Units", &R::GetUnits, &R::SetUnits))
                                    .Enumeration("BevelOuter", BevelNames(), &R::BevelOuter)
                                    .Field("BorderWidth", &R::BorderWidth);
  return info;
}

TWPRuler::TWPRuler(TComponent* owner) : TWPBasicRulerType(owner), tab_kind_(new TNewTabkind(this)) {
  const auto add = [this](MarkerKind kind, TIndentMarker* marker) { markers_[static_cast<size_t>(kind)] = marker; };
  for (const MarkerKind kind : {MarkerKind::LeftMargin, MarkerKind::RightMargin})
    add(kind, new TWPMarginMarker(this, kind));
  for (const MarkerKind kind : {MarkerKind::TableRight, MarkerKind::TableLeft})
    add(kind, new TWPBorderMarker(this, kind));
  for (const MarkerKind kind : {MarkerKind::FirstLine, MarkerKind::LeftIndent, MarkerKind::RightIndent})
    add(kind, new TIndentMarker(this, kind));
  std::for_each(markers_.rbegin(), markers_.rend(),
                [this](auto* marker) { marker->SetParent(this); });  // indents in front
  tab_kind_->SetParent(this);
  Font().SetName("Arial");
  Font().SetSize(8);
  SetColor(clBtnFace);
  if (WPDefaultUnit() == DefaultUnit::Inch) units_ = wrInch;
  offset_ = kOwnPageLeft;
  PagePixelWidth = TextPixelWidth = kOwnPageInches * resolution_;
  ShowMarkers();
}

// ---- Settings ----

void TWPRuler::SettingsChanged() {
  ShowMarkers();
  Realign();
  Invalidate();
}

void TWPRuler::SetUnits(TWPRulerUnit units) {
  units_ = units;
  SettingsChanged();
}

void TWPRuler::SetDrawOptions(TWPRulerDrawOptions options) {
  draw_options_ = options;
  SettingsChanged();
}

void TWPRuler::SetOptions(TWPRulerOptions options) {
  options_ = options;
  SettingsChanged();
}

void TWPRuler::SetColors(const RulerColors& colors) {
  const bool turned_black = colors.TextArea == clBlack && colors_.TextArea != clBlack;
  colors_ = colors;
  if (turned_black) colors_.Label = clWhite;
  Invalidate();
}

void TWPRuler::SetMarkerWidth(int pixels) {
  marker_width_ = std::max(pixels, 3);
  SettingsChanged();
}

void TWPRuler::SetInnerBorder(int pixels) {
  inner_border_ = std::max(pixels, 3);
  SettingsChanged();
}

void TWPRuler::ShowMarkers() {
  tab_kind_->SetVisible(options_.Has(wrShowTabSelector));
  const bool indents = Editor && !options_.Has(wrHideIndentMarker);
  const bool margins = Editor && draw_options_.Has(wpChangePageMargins) && !no_page_ && !in_table_;
  for (const MarkerKind kind : {MarkerKind::FirstLine, MarkerKind::LeftIndent, MarkerKind::RightIndent})
    Marker(kind).SetVisible(indents);
  for (const MarkerKind kind : {MarkerKind::TableLeft, MarkerKind::TableRight}) Marker(kind).SetVisible(in_table_);
  for (const MarkerKind kind : {MarkerKind::LeftMargin, MarkerKind::RightMargin}) Marker(kind).SetVisible(margins);
}

void TWPRuler::AlignControls(TRect&) {
  BandBottom = GetHeight() - inner_border_;
  tab_kind_->SetBounds(0, 1, BandBottom + 1, BandBottom + 1);
  UpdateMarkers();
}

// ---- Measures ----

int TWPRuler::ToPixels(int twips) const { return MulDiv(twips, resolution_, kTwipsPerInch); }
int TWPRuler::ToTwips(int pixels) const { return MulDiv(pixels, kTwipsPerInch, resolution_); }
double TWPRuler::UnitPixels() const {
  return units_ == wrInch ? resolution_ : resolution_ * kTwipsPerCm / kTwipsPerInch;
}

int TWPRuler::Snapped(int twips) const {
  const double quarter = (units_ == wrInch ? kTwipsPerInch : kTwipsPerCm) / 4;
  return static_cast<int>(Round(static_cast<double>(Round(twips / quarter)) * quarter));
}

// ---- From the editor ----

void TWPRuler::SetEditor(TWPCustomRichText* editor) {
  TWPBasicRulerType::SetEditor(editor);
  if (BeingDestroyed()) return;
  if (!editor) in_table_ = false;
  ShowMarkers();
  Invalidate();
}

void TWPRuler::SetResolution(int pixels_per_inch) {
  if (pixels_per_inch <= 0 || std::exchange(resolution_, pixels_per_inch) == pixels_per_inch) return;
  UpdateMarkers();
  Invalidate();
}

bool TWPRuler::IsDragging() const {
  return std::any_of(markers_.begin(), markers_.end(), [](const auto* marker) { return marker->Dragging(); });
}

void TWPRuler::SetIndents(int first, int left, int right, int table) {
  if (IsDragging()) return;
  Marker(MarkerKind::LeftIndent).SetValue(left);
  Marker(MarkerKind::FirstLine).SetValue(first);
  Marker(MarkerKind::RightIndent).SetValue(right);
  int table_left = 0, table_right = 0;
  in_table_ = table != 0 && Engine && Engine->Text.Tables.GetTableInfo(table, table_left, table_right);
  Marker(MarkerKind::TableLeft).SetValue(table_left);
  Marker(MarkerKind::TableRight).SetValue(table_right);
  ShowMarkers();
}

void TWPRuler::SetPageMargins(int left, int right, int, int) {
  if (IsDragging()) return;
  Marker(MarkerKind::LeftMargin).SetValue(left);
  Marker(MarkerKind::RightMargin).SetValue(right);
}

void TWPRuler::SetOffset(int start, int margin) {
  const int offset = std::clamp(start + margin, -kFarthestOffset, kFarthestOffset);
  if (offset == offset_ && margin == margin_) return;
  offset_ = offset;
  margin_ = margin;
  UpdateMarkers();
  Invalidate();
}

void TWPRuler::UpdateMarkers() {
  for (TIndentMarker* marker : markers_) marker->UpdatePosition();
}

void TWPRuler::SetPageExtent(int origin, int extent) {
  if (std::exchange(extent_, {origin, extent}) == TPoint{origin, extent}) return;
  SetNoPageMode(extent_ == TPoint{});
  if (no_page_) SetOffset(0, 0);
}

void TWPRuler::SetNoPageMode(bool on) {
  if (std::exchange(no_page_, on) != on) SettingsChanged();
}

// ---- Tab stops ----

// The slot of the paragraph's nearest stop that is drawn there, or -1.
int TWPRuler::TabNear(int x) const {
  int nearest = -1, distance = kTabGrip + 1;
  for (int slot = 0; slot < kTabSlots; ++slot) {
    const int position = Header->TabStops[static_cast<size_t>(slot)].Pos;
    const int away = std::abs(TextOrigin() + ToPixels(position) - x);
    if (position <= 0 || !Tabs[static_cast<size_t>(slot)] || away >= distance) continue;
    nearest = slot;
    distance = away;
  }
  return nearest;
}

void TWPRuler::ToggleTabAt(int x) {
  const int position = ToTwips(x - TextOrigin());
  if (!Editor || position <= 0 || Editor->GetReadOnly()) return;
  int slot = TabNear(x);
  if (slot < 0) slot = Header->FindTab(position, TabKind::Any, Tabs);
  TabSet request;
  if (slot >= 0) {
    request.set(static_cast<size_t>(slot));
  } else {
    Header->ClearTabsAndAdd(position, tab_kind_->Kind());
    request = Header->WorkTabSet;
  }
  Editor->RulerTabsChanged(this, (request & Tabs).any(), request);
  if (Editor) Editor->Tools.UpdateRuler();
  Invalidate();
}

void TWPRuler::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  if (button != mbRight) ToggleTabAt(x);
  TWPBasicRulerType::MouseDown(button, shift, x, y);
}

}  // namespace quillbox::wp
