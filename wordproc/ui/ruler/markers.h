#pragma once

#include "platform/ui/controls.h"

namespace quillbox::wp {

class TWPRuler;

enum class MarkerKind { FirstLine, LeftIndent, RightIndent, TableRight, TableLeft, LeftMargin, RightMargin };

// A value in twips that the user drags along the ruler. The first line counts from the left
// indent; those at the right count from the right.
class TIndentMarker : public TGraphicControl {
 public:
  TIndentMarker(TWPRuler* ruler, MarkerKind kind);

  int GetValue() const { return value_; }
  virtual void SetValue(int twips);
  void UpdatePosition();
  bool Dragging() const { return dragging_; }

  void Paint() override;
  bool HitTest(TPoint p) const override;

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
  TWPRuler& ruler_;

 private:
  TRect Place() const;
  bool CountsFromRight() const;
  int Limited(int value) const;
  void DragTo(int value);
  void ShowGuideLine(bool on);
  void Apply(bool quick);
  void ApplyMargin();

  MarkerKind kind_;
  int value_ = 0;
  bool held_ = false;  // at the ruler's edge, though it lies beyond
  bool dragging_ = false;
  bool both_ = false;     // the first line goes with the left indent
  bool applied_ = false;  // in this drag
  int start_x_ = 0;       // on the screen
  int start_value_ = 0;
};

class TWPBorderMarker : public TIndentMarker {
 public:
  using TIndentMarker::TIndentMarker;
  void Paint() override;
};

class TWPMarginMarker : public TIndentMarker {
 public:
  using TIndentMarker::TIndentMarker;
  void Paint() override;
};

}  // namespace quillbox::wp
