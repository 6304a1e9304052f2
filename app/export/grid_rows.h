#pragma once

#include <memory>

#include "controls/grid/adv_grid.h"
#include "study/export/data_export.h"

// Data files are written from rows, all other formats from grids. Each of these borrows its source.
namespace quillbox {

std::unique_ptr<study::ExportRows> RowsOfGrid(const TAdvStringGrid& grid);
std::unique_ptr<TAdvStringGrid> GridOfRows(const study::ExportRows& rows);  // holds no texts but the headings

}  // namespace quillbox
