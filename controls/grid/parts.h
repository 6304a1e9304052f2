#pragma once

#include <string>

#include "controls/grid/editing/editing.h"
#include "controls/grid/editing/markup_controls.h"
#include "controls/grid/export/clipboard.h"
#include "controls/grid/footer/footer_panel.h"
#include "controls/grid/input/input.h"
#include "controls/grid/int_lists.h"
#include "controls/grid/markup/html_pictures.h"
#include "controls/grid/painting/measure.h"
#include "controls/grid/painting/painter.h"
#include "controls/grid/rich/rich_text.h"
#include "controls/grid/selection.h"
#include "controls/grid/structure.h"
#include "controls/grid/view.h"

namespace quillbox {

struct ChangeListener {
  TRef<TComponent> listener;
  std::function<void(const TGridRect&)> changed;
};

// The parts of one result grid that keep something between two calls. They know each
// other only through the grid. Sorting, printing and files keep nothing and are made
// for each use.
struct GridParts {
  explicit GridParts(TAdvStringGrid& grid)
      : view(grid),
        selection(grid),
        structure(grid),
        painter(grid),
        measure(grid),
        keys(grid),
        mouse(grid),
        wheel(grid),
        clipboard(grid),
        editing(grid),
        markup_controls(grid) {}
  GridView view;
  GridSelection selection;
  GridStructure structure;
  CellPainter painter;
  GridMeasure measure;
  GridKeys keys;
  GridMouse mouse;
  GridWheel wheel;
  GridClipboard clipboard;
  GridEditing editing;
  MarkupControls markup_controls;
  TRef<TFooterPanel> footer;  // null until it is first shown

  TSortIndexList sort_indexes;
  TIntList merged_columns;  // kept merged by equal cells, the later ones inside the earlier
  THTMLPictureCache pictures;
  RichCellText rich_text;
  std::vector<ChangeListener> change_listeners;
  std::string scroll_hint;  // while the thumb of a scroll bar is dragged
  bool destroying = false;
};

// For markup of this grid: where its pictures are found.
HtmlRequest RequestWithPictures(TAdvStringGrid& grid);

}  // namespace quillbox
