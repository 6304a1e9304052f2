#include "wordproc/ui/toolbar/flow.h"

#include <algorithm>

namespace quillbox::wp {
namespace {

constexpr int kMargin = 2;
constexpr int kItemGap = 2;
constexpr int kRowGap = 4;

// Gives the items from `first` on their x, as far as they fit in one row; answers where the next begins.
size_t FillRow(const std::vector<FlowItem>& items, size_t first, const FlowRules& rules, Flow& flow) {
  int x = rules.border + kMargin;
  size_t group_start = first;
  for (size_t i = first; i < items.size(); ++i) {
    const FlowItem& item = items[i];
    const bool begins_group = i > first && item.group != items[i - 1].group;
    if (begins_group || item.group == 0) group_start = i;
    x += kItemGap + (begins_group ? rules.group_gap : 0);
    if (i > first && x + item.size.cx > rules.width - rules.border)
      return rules.keep_groups_together && group_start > first ? group_start : i;
    flow.places[i].x = x;
    x += item.size.cx;
  }
  return items.size();
}

}  // namespace

Flow ArrangeInRows(const std::vector<FlowItem>& items, const FlowRules& rules) {
  Flow flow;
  flow.places.resize(items.size());
  int y = rules.border + kMargin;
  for (size_t first = 0; first < items.size();) {
    const size_t end = FillRow(items, first, rules, flow);
    int height = 0;
    for (size_t i = first; i < end; ++i) height = std::max(height, items[i].size.cy);
    for (size_t i = first; i < end; ++i) flow.places[i].y = y + (height - items[i].size.cy) / 2;
    flow.size.cx = std::max(flow.size.cx, flow.places[end - 1].x + items[end - 1].size.cx);
    y += height + (end < items.size() ? kRowGap : 0);
    first = end;
  }
  flow.size = {flow.size.cx + kMargin + rules.border, y + kMargin + rules.border};
  return flow;
}

}  // namespace quillbox::wp
