#pragma once

#include <vector>

#include "platform/base/geometry.h"

// Where the controls of a toolbar stand: in rows that wrap, icons in groups.
namespace quillbox::wp {

struct FlowItem {
  TSize size;
  int group = 0;  // 0: no icon
};

struct FlowRules {
  int width = 0;
  int border = 0;
  int group_gap = 0;
  bool keep_groups_together = true;
};

struct Flow {
  std::vector<TPoint> places;  // of the items
  TSize size;                  // that all of them need
};

Flow ArrangeInRows(const std::vector<FlowItem>& items, const FlowRules& rules);

}  // namespace quillbox::wp
