#pragma once

#include "analysis_windows/tree/dendrogram_drawing.h"
#include "platform/ui/controls.h"
#include "workbench/picture_files.h"

namespace quillbox::clustering {

// A dendrogram as wide as its window, with scroll bars. Only the rows in sight are painted.
class TDendrogramView : public TCustomControl {
 public:
  explicit TDendrogramView(TComponent* owner);

  const Dendrogram& GetDendrogram() const { return dendrogram_; }
  // The row at the top stays there as long as the tree is the same.
  void SetDendrogram(Dendrogram dendrogram);
  const DendrogramLayout& Layout() const { return layout_; }
  // The whole of it, for SavePicture and PrintGraphic; it borrows nothing from the view.
  DrawnPicture Picture() const;

  TPoint GetOffset() const { return offset_; }  // of the part in sight
  void ScrollTo(TPoint offset);

  TSize PreferredSize() override { return {400, 240}; }
  TSize MinimumSize() override { return {80, 60}; }
  void Paint() override;
  unsigned WantedKeys() const override { return kWantArrows; }
  void WMSize() override;
  void WMHScroll(TScrollMessage& m) override { Scroll(m.code, m.position, false); }
  void WMVScroll(TScrollMessage& m) override { Scroll(m.code, m.position, true); }
  void WMMouseWheel(TWheelMessage& m) override;

 protected:
  void KeyDown(int& key, TShiftState shift) override;

 private:
  void Arrange();
  void ShowScrollBars();
  void Scroll(TScrollCode code, int thumb, bool vertical);

  Dendrogram dendrogram_;
  DendrogramLayout layout_;
  TPoint offset_;
};

}  // namespace quillbox::clustering
