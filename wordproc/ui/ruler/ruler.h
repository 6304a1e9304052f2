#pragma once

#include <array>

#include "wordproc/document/text/header.h"
#include "wordproc/ui/base/panels.h"
#include "wordproc/ui/ruler/markers.h"

namespace quillbox::wp {

enum TWPRulerUnit : std::uint8_t { wrCentimeter, wrInch };
enum TWPRulerDrawOption : std::uint8_t { wrShowNumbers, wrShowLines, wrShow3DLines, wpChangePageMargins };
using TWPRulerDrawOptions = EnumSet<TWPRulerDrawOption>;
enum TWPRulerOption : std::uint8_t {
  wrShowTabSelector,
  wrShowTabStops,
  wrHideIndentMarker,
  wpUseIntervalls,  // dragged markers snap to the ticks, unless Alt is held
  wpUpdateAtOnce,   // the text follows while a marker is dragged
  wpDrawIndentLine,
  wpKeepMarksVisible,
};
using TWPRulerOptions = EnumSet<TWPRulerOption>;

struct RulerColors {
  TColor Ruler = clBtnShadow;
  TColor TextArea = clWindow;  // black makes the labels white
  TColor Label = clBlack;
  TColor Marker = clBtnFace;
  TColor TableMarker = clBtnShadow;
  TColor MarginMarker = clBtnFace;
  TColor TabStop = clBlack;
};

// The button that says which kind of tab stop a click on the ruler sets.
class TNewTabkind : public TGraphicControl {
 public:
  explicit TNewTabkind(TComponent* owner);
  TabKind Kind() const { return kind_; }
  void Click() override;
  void Paint() override;

 private:
  TabKind kind_ = TabKind::Left;
};

// Above an editor: the page's scale, the tab stops of the paragraph, and markers for its indents,
// the bounds of its table and the page's margins.
class TWPRuler : public TWPBasicRulerType {
 public:
  explicit TWPRuler(TComponent* owner);
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();
  void GetChildren(const std::function<void(TComponent*)>& visit) override {}  // it makes its parts itself

  TWPRulerUnit GetUnits() const { return units_; }
  void SetUnits(TWPRulerUnit units);
  TWPRulerDrawOptions GetDrawOptions() const { return draw_options_; }
  void SetDrawOptions(TWPRulerDrawOptions options);
  TWPRulerOptions GetOptions() const { return options_; }
  void SetOptions(TWPRulerOptions options);
  const RulerColors& GetColors() const { return colors_; }
  void SetColors(const RulerColors& colors);
  int GetMarkerWidth() const { return marker_width_; }
  void SetMarkerWidth(int pixels);
  int GetInnerBorder() const { return inner_border_; }
  void SetInnerBorder(int pixels);  // below the band; at least 3

  TIndentMarker& Marker(MarkerKind kind) const { return *markers_[static_cast<size_t>(kind)]; }
  TNewTabkind& TabKindButton() const { return *tab_kind_; }
  void ToggleTabAt(int x);

  // ---- Measures, in its own pixels ----
  int ToPixels(int twips) const;
  int ToTwips(int pixels) const;
  double UnitPixels() const;
  int Snapped(int twips) const;               // to the nearest quarter of a unit
  int PageOrigin() const { return offset_; }  // where the page's text area begins: 0 of the scale
  int PaperOrigin() const { return offset_ - margin_; }
  int TextOrigin() const { return offset_ + TextLeft - PageLeft; }  // that of the paragraph or cell

  // ---- From the editor ----
  void SetEditor(TWPCustomRichText* editor) override;
  void SetResolution(int pixels_per_inch) override;
  void SetIndents(int first, int left, int right, int table) override;
  void SetPageMargins(int left, int right, int top, int bottom) override;
  void SetOffset(int start, int margin) override;
  void UpdateMarkers() override;
  void SetPageExtent(int origin, int extent) override;
  void SetNoPageMode(bool on) override;

  TSize PreferredSize() override { return {200, 22}; }
  TSize MinimumSize() override { return PreferredSize(); }
  void Paint() override;

 protected:
  void AlignControls(TRect& rect) override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;

 private:
  bool IsDragging() const;
  void ShowMarkers();
  void SettingsChanged();
  int TabNear(int x) const;
  TRect Band() const;
  void PaintBand();
  void PaintScale();
  void PaintTabStops();
  void PaintCellEdges();

  std::array<TIndentMarker*, 7> markers_{};
  TNewTabkind* tab_kind_;
  TWPRulerUnit units_ = wrCentimeter;
  TWPRulerDrawOptions draw_options_{wrShowNumbers, wrShowLines, wpChangePageMargins};
  TWPRulerOptions options_{wrShowTabSelector, wrShowTabStops, wpUseIntervalls, wpDrawIndentLine};
  RulerColors colors_;
  int marker_width_ = 9;
  int inner_border_ = 6;
  int resolution_ = kScreenPixelsPerInch;
  int offset_ = 0;
  int margin_ = 0;
  bool no_page_ = false;
  bool in_table_ = false;
  TPoint extent_;  // origin and length, as an upright ruler gets them
};

}  // namespace quillbox::wp
