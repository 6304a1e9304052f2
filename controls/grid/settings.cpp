#include "controls/grid/adv_grid.h"

namespace quillbox {

void TSortSettings::SetRow(int row) {
  // A grid that has lost fixed rows since may have been stored.
  if (row > grid_->GetFixedRows() && !grid_->Loading())
    throw Exception("Sort row should be smaller than number of fixed rows");
  row_ = row;
}

void TColumnSize::SetStretch(bool on) {
  stretch_ = on;
  grid_->StretchColumn(StretchColumn);
}

}  // namespace quillbox
