#include "controls/entry/custom_outline.h"
#include "platform/ui/forms.h"

namespace quillbox {

using namespace outline;

// ---- Keys ----

void TCustomOutline::KeyDown(int& key, TShiftState shift) {
  const bool sibling = shift.ctrl && (key == vkUp || key == vkDown);
  const bool all = shift.ctrl && key == vkMultiply;
  const bool own =
      sibling || all || key == vkReturn || key == vkHome || key == vkEnd || key == vkLeft || key == vkRight;
  if (!own) return TCustomGrid::KeyDown(key, shift);

  const auto life = Life();
  TCustomControl::KeyDown(key, shift);
  if (life.expired() || key == 0) return;
  TOutlineNodePlus* node = SelectedNode();
  if (!node) return;
  TOutlineNodePlus* to = nullptr;
  switch (key) {
    case vkReturn: return node->SetExpanded(!node->GetExpanded());
    case vkMultiply: return FullExpand();
    case vkHome: to = tree_->NodeAtRow(0); break;
    case vkEnd: to = tree_->NodeAtRow(tree_->RowCount() - 1); break;
    case vkLeft: to = node->GetLevel() > 1 ? node->Parent() : nullptr; break;
    case vkRight: to = node->GetExpanded() ? node->FirstChild() : nullptr; break;
    case vkUp: to = node->PrevSibling(); break;
    case vkDown: to = node->NextSibling(); break;
  }
  if (to)
    SelectNode(*to, true);
  else
    Beep();
}

void TCustomOutline::KeyPress(char& key) {
  const auto life = Life();
  TCustomGrid::KeyPress(key);
  if (life.expired()) return;
  TOutlineNodePlus* node = SelectedNode();
  if (!node) return;
  if (key == '*')
    node->FullExpand();
  else if (key == '+')
    node->Expand();
  else if (key == '-')
    node->SetExpanded(false);
  else if (static_cast<unsigned char>(key) > ' ' || (key == ' ' && typed_.GoesOn()))
    FindTyped(key);
}

void TCustomOutline::FindTyped(char letter) {
  const int row =
      typed_.Find(letter, tree_->RowCount(), GetRow(), [this](int at) { return tree_->NodeAtRow(at)->GetText(); });
  if (row >= 0 && row != GetRow()) SelectNode(*tree_->NodeAtRow(row), true);
}

// ---- Mouse ----

void TCustomOutline::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  const auto life = Life();
  TCustomGrid::MouseDown(button, shift, x, y);
  if (life.expired()) return;
  pressed_part_ = Part::Nothing;
  const int row = MouseToCell(x, y).y;
  TOutlineNodePlus* node = tree_->NodeAtRow(row);
  if (!node) return;
  const TGridRect chosen = GetSelection();
  const bool one_of_several = chosen.top < chosen.bottom && chosen.Contains(0, row);
  if (button == mbRight && !one_of_several) SelectNode(*node, true);  // its menu follows
  if (button != mbLeft) return;
  const RowParts parts = PartsOf(node->GetLevel());
  const int at = x - RowRect(row).left;
  const auto hit = [at](int left, int width) { return left >= 0 && at >= left && at < left + width; };
  pressed_part_ = hit(parts.mark, GetDefaultRowHeight()) && node->HasChildren() ? Part::Mark
                  : hit(parts.check, CheckWidth())                              ? Part::Check
                                                                                : Part::Rest;
  NodePressed(*node, pressed_part_);
}

void TCustomOutline::NodePressed(TOutlineNodePlus& node, Part part) {
  if (part != Part::Mark) return;
  EndDrag();  // of the selection: the rows move now
  node.SetExpanded(!node.GetExpanded());
}

void TCustomOutline::DblClick() {
  const auto life = Life();
  TCustomGrid::DblClick();
  if (life.expired() || pressed_part_ != Part::Rest) return;
  if (TOutlineNodePlus* node = SelectedNode()) node->SetExpanded(!node->GetExpanded());
}

// ---- Scrolling sideways ----

void TCustomOutline::WMHScroll(TScrollMessage& m) {
  if (m.code != TScrollCode::EndScroll) ScrollSideways(m.position);
}

void TCustomOutline::WMMouseWheel(TWheelMessage& m) {
  if (!m.shift.shift) return TCustomGrid::WMMouseWheel(m);
  TCustomControl::WMMouseWheel(m);
  if (m.handled || GetDefaultColWidth() <= ClientWidth()) return;
  ScrollSideways(offset_ - m.delta * SystemMetrics::wheel_lines * GetDefaultRowHeight() / 120);
  m.handled = true;
}

}  // namespace quillbox
