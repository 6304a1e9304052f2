#pragma once

#include "platform/ui/controls.h"

namespace quillbox {

// Windows are laid out by rows, columns and tables that follow the sizes of their
// fonts and texts, never by pixel positions. Boxes nest; they draw nothing.
//
//   auto* row = Make<TRow>(page);
//   Make<TLabel>(row, "&Keyword:")->FocusControl = words;
//   words->SetStretch(1);  // takes the room that is left
//
// A child keeps its preferred size along the box unless it has a stretch; across
// the box it fills (columns) or is centred (rows), as CrossAlign says. Invisible
// children take no room. Distances are in pixels at 96 per inch. A box that stands
// on something else than a box fills it.
enum class TCrossAlign { Fill, Start, Centre };

class TBox : public TWinControl {
 public:
  explicit TBox(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  int Spacing = 6;
  int Padding = 0;
  TCrossAlign CrossAlign = TCrossAlign::Fill;
  void AddSpace(int pixels);  // a fixed gap after the children so far
  void AddSpring();           // a gap that takes the room left
  TSize PreferredSize() override { return Measure(false); }
  TSize MinimumSize() override { return Measure(true); }

 protected:
  // What the children need; `least`: when the window is made as small as it may be.
  virtual TSize Measure(bool least) = 0;
  // The same of one row or column, by its direction and the other one.
  TSize MeasureLine(bool least, int TSize::*along, int TSize::*across) const;
};

class TRow : public TBox {
 public:
  explicit TRow(TComponent* owner);  // children centred across

 protected:
  TSize Measure(bool least) override { return MeasureLine(least, &TSize::cx, &TSize::cy); }
  void AlignControls(TRect& rect) override;
};

class TColumn : public TBox {
 public:
  using TBox::TBox;
  int HeightFor(int width) override;

 protected:
  TSize Measure(bool least) override { return MeasureLine(least, &TSize::cy, &TSize::cx); }
  void AlignControls(TRect& rect) override;
};

// Children fill the cells row by row; column widths and row heights follow the
// largest child. A form of labels and fields: TTable form(owner, 2); form.StretchColumn = 1.
class TTable : public TBox {
 public:
  explicit TTable(TComponent* owner, int columns = 2);
  int StretchColumn = -1;  // takes the room left; its children fill their cell

 protected:
  TSize Measure(bool least) override;
  void AlignControls(TRect& rect) override;

 private:
  struct Cells;
  Cells Fill(bool least);
  int columns_;
};

// The row of buttons at the foot of a dialog, right-aligned and equally wide.
class TButtonRow : public TRow {
 public:
  explicit TButtonRow(TComponent* owner);
  class TButton* AddButton(const std::string& caption,
                           int modal_result);  // mrOk is the default, mrCancel takes Escape

 protected:
  TSize Measure(bool least) override;
  void AlignControls(TRect& rect) override;

 private:
  void Equalise();
};

}  // namespace quillbox
