#pragma once

#include <cstdint>
#include <string>

#include "controls/grid/grid_types.h"

namespace quillbox {

class TAdvStringGrid;

// How the cells of a column are compared.
struct SortFormat {
  TSortStyle style = ssAutoDetect;
  std::string prefix, suffix;  // taken off numbers
};

// What a comparison needs of one cell, read once.
struct SortKey {
  std::string text;                       // ready for a comparison byte by byte
  double value = 0;                       // number, date, image or state
  TSortStyle value_style = ssAutoDetect;  // what `value` was read as
  TSortStyle detected = ssText;
  bool converted = false;  // `value` is that of the whole text
  bool empty = false;
};

// The front of a key as one number: two leads of the same kind order as their keys do,
// and only equal ones need a look at the keys themselves.
struct SortLead {
  std::uint64_t value = 0;
  enum class Kind : unsigned char { None, Text, Number, Date } kind = Kind::None;
};
SortLead LeadOf(SortKey& key, const SortFormat& format);

SortKey MakeSortKey(TAdvStringGrid& grid, int col, int row, const SortFormat& format);
// Negative, 0 or positive. When the style is detected, the first cell decides; in a sort
// (`kinds_apart`) numbers come before dates and dates before texts, or else words would
// lose their order where a number stands among them.
int CompareSortKeys(SortKey& a, SortKey& b, const SortFormat& format, bool kinds_apart);

}  // namespace quillbox
