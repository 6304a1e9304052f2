#pragma once

#include <string>
#include <vector>

#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"
#include "platform/ui/up_down.h"

namespace quillbox::el {
class TElPanel;
}

namespace quillbox::dendrogram {

// A list in which the more similar items stand farther left, below a scale from 1.0 to 0.0.
class TProximityPlot : public TColumn {
 public:
  struct Entry {
    std::string label;
    double similarity;
  };

  explicit TProximityPlot(TComponent* owner);
  // The first one is the item with which the others are compared.
  void SetEntries(std::vector<Entry> entries);
  TEvent<int> OnChoose;  // a double click, or Enter, on the entry with this index

 private:
  void FillList();
  int TickX(int tick);
  void PaintScale();
  void DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected);

  std::vector<Entry> entries_;
  el::TElPanel* scale_;
  TUpDown* scale_mult_;  // so many blanks lie between 1.0 and 0.0
  TListBox* list_;
};

}  // namespace quillbox::dendrogram
