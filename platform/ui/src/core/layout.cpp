#include "platform/ui/layout.h"

#include <algorithm>
#include <numeric>

#include "platform/base/properties.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

// Room between two neighbours, or at the end of a row.
class TGap : public TGraphicControl {
 public:
  TGap(TComponent* owner, int pixels) : TGraphicControl(owner), pixels_(pixels) {}
  TSize PreferredSize() override { return {pixels_, pixels_}; }
  TSize MinimumSize() override { return {pixels_, pixels_}; }
  bool HitTest(TPoint) const override { return false; }

 private:
  int pixels_;
};
bool IsGap(const TControl* control) { return dynamic_cast<const TGap*>(control) != nullptr; }

// One control, column or row along a line of them.
struct Slot {
  int wanted = 0;
  int least = 0;
  int most = 0;  // 0: no limit
  int stretch = 0;
  int size = 0;
};

// Divides `room`. Those with a stretch share what the others leave by their shares,
// but none goes below its least size; when it is too narrow all others give way
// toward theirs.
void Share(std::vector<Slot>& slots, int room) {
  int fixed = 0, slack = 0, total = 0;
  for (Slot& s : slots) {
    s.size = s.stretch > 0 ? s.least : s.wanted;
    fixed += s.size;
    if (s.stretch > 0)
      total += s.stretch;
    else
      slack += std::max(0, s.wanted - s.least);
  }
  int left = room - fixed;
  if (left < 0 && slack > 0) {
    int missing = std::min(-left, slack);
    for (Slot& s : slots) {
      if (s.stretch > 0 || s.wanted <= s.least || slack == 0) continue;
      const int give = static_cast<int>(static_cast<long long>(missing) * (s.wanted - s.least) / slack);
      slack -= s.wanted - s.least;
      missing -= give;
      s.size -= give;
    }
    return;
  }
  if (left <= 0 || total == 0) return;
  // Whoever is fixed by a limit leaves the sharing; then the rest is shared anew.
  std::vector<Slot*> open;
  for (Slot& s : slots)
    if (s.stretch > 0) open.push_back(&s);
  int shared = left;
  for (const Slot* s : open) shared += s->least;
  for (bool settled = false; !settled && !open.empty();) {
    settled = true;
    const int sum =
        std::accumulate(open.begin(), open.end(), 0, [](int a, const Slot* s) { return a + s->stretch; });
    for (auto it = open.begin(); it != open.end(); ++it) {
      Slot& s = **it;
      const int part = static_cast<int>(static_cast<long long>(shared) * s.stretch / sum);
      const int held = s.most > 0 && part > s.most ? s.most : part < s.least ? s.least : part;
      if (held == part) continue;
      s.size = held;
      shared -= held;
      open.erase(it);
      settled = false;
      break;
    }
  }
  int sum = std::accumulate(open.begin(), open.end(), 0, [](int a, const Slot* s) { return a + s->stretch; });
  for (Slot* s : open) {
    s->size = static_cast<int>(static_cast<long long>(shared) * s->stretch / sum);
    shared -= s->size;
    sum -= s->stretch;
  }
}

int GapBefore(const std::vector<TControl*>& children, size_t i, int spacing) {
  return i == 0 || IsGap(children[i]) || IsGap(children[i - 1]) ? 0 : spacing;
}

TRect Inner(const TRect& rect, int padding) {
  TRect r = rect.Inflated(-padding, -padding);
  return {r.left, r.top, std::max(r.left, r.right), std::max(r.top, r.bottom)};
}

// Taller than a line of text or entry: stands in a row at full height.
constexpr int kTallerThanLine = 48;

// A child's place across the box.
void PlaceAcross(TCrossAlign align, int from, int room, int wanted, int& start, int& size) {
  size = align == TCrossAlign::Fill ? room : std::min(wanted, room);
  start = from;
  if (align == TCrossAlign::Centre) start += (room - size) / 2;
}

}  // namespace

// ---- What all have in common ----

const ClassInfo& TBox::Info() {
  static const ClassInfo info = ClassTable<TBox>("TBox", TWinControl::Info());
  return info;
}
const ClassInfo& TBox::Class() const { return Info(); }

TBox::TBox(TComponent* owner) : TWinControl(owner) { control_style_ = csTransparent | csGrows; }

void TBox::AddSpace(int pixels) { Make<TGap>(this, pixels); }
void TBox::AddSpring() { Make<TGap>(this, Spacing)->SetStretch(1); }

TSize TBox::MeasureLine(bool least, int TSize::*along, int TSize::*across) const {
  const auto children = ControlAccess::InOrder(*this);
  TSize size;
  for (size_t i = 0; i < children.size(); ++i) {
    const TSize s = least ? ControlAccess::LeastSize(*children[i]) : ControlAccess::WantedSize(*children[i]);
    size.*along += s.*along + GapBefore(children, i, Spacing);
    if (!IsGap(children[i])) size.*across = std::max(size.*across, s.*across);
  }
  return {size.cx + 2 * Padding, size.cy + 2 * Padding};
}

// ---- Rows ----

TRow::TRow(TComponent* owner) : TBox(owner) { CrossAlign = TCrossAlign::Centre; }

void TRow::AlignControls(TRect& rect) {
  const auto children = ControlAccess::InOrder(*this);
  const TRect inner = Inner(rect, Padding);
  std::vector<Slot> slots;
  int gaps = 0;
  for (size_t i = 0; i < children.size(); ++i) {
    TControl& c = *children[i];
    slots.push_back(
        {ControlAccess::WantedSize(c).cx, ControlAccess::LeastSize(c).cx, c.MaxSize().cx, c.GetStretch()});
    gaps += GapBefore(children, i, Spacing);
  }
  Share(slots, inner.Width() - gaps);
  int x = inner.left;
  for (size_t i = 0; i < children.size(); ++i) {
    TControl& c = *children[i];
    x += GapBefore(children, i, Spacing);
    const int wanted = std::max(ControlAccess::WantedSize(c).cy, 0);
    const bool tall = (ControlAccess::Style(c) & csGrows) || wanted > kTallerThanLine;
    int top, height;
    PlaceAcross(tall && CrossAlign == TCrossAlign::Centre ? TCrossAlign::Fill : CrossAlign, inner.top,
                inner.Height(), wanted, top, height);
    c.SetBounds(x, top, slots[i].size, height);
    x += slots[i].size;
  }
}

// ---- Columns ----

int TColumn::HeightFor(int width) {
  const auto children = ControlAccess::InOrder(*this);
  int height = 2 * Padding;
  for (size_t i = 0; i < children.size(); ++i)
    height += ControlAccess::HeightIn(*children[i], width - 2 * Padding) + GapBefore(children, i, Spacing);
  return height;
}

void TColumn::AlignControls(TRect& rect) {
  const auto children = ControlAccess::InOrder(*this);
  const TRect inner = Inner(rect, Padding);
  std::vector<Slot> slots;
  int gaps = 0;
  for (size_t i = 0; i < children.size(); ++i) {
    TControl& c = *children[i];
    const int wanted = ControlAccess::HeightIn(c, inner.Width());
    slots.push_back({wanted, std::min(wanted, ControlAccess::LeastSize(c).cy), c.MaxSize().cy, c.GetStretch()});
    gaps += GapBefore(children, i, Spacing);
  }
  Share(slots, inner.Height() - gaps);
  int y = inner.top;
  for (size_t i = 0; i < children.size(); ++i) {
    TControl& c = *children[i];
    y += GapBefore(children, i, Spacing);
    int left, width;
    PlaceAcross(CrossAlign, inner.left, inner.Width(), ControlAccess::WantedSize(c).cx, left, width);
    if (c.MaxSize().cx > 0) width = std::min(width, c.MaxSize().cx);
    c.SetBounds(left, y, width, slots[i].size);
    y += slots[i].size;
  }
}

// ---- Tables ----

struct TTable::Cells {
  std::vector<TControl*> children;
  std::vector<Slot> columns, rows;
};

TTable::TTable(TComponent* owner, int columns) : TBox(owner), columns_(std::max(1, columns)) {}

TTable::Cells TTable::Fill(bool least) {
  Cells cells;
  cells.children = ControlAccess::AllInOrder(*this);  // a hidden one keeps its cell
  cells.columns.resize(columns_);
  cells.rows.resize((cells.children.size() + columns_ - 1) / columns_);
  for (size_t i = 0; i < cells.children.size(); ++i) {
    TControl& c = *cells.children[i];
    if (!c.GetVisible()) continue;
    Slot& column = cells.columns[i % columns_];
    Slot& row = cells.rows[i / columns_];
    const TSize wanted = ControlAccess::WantedSize(c), smallest = ControlAccess::LeastSize(c);
    if (!IsGap(&c)) column.wanted = std::max(column.wanted, wanted.cx);
    if (!IsGap(&c)) column.least = std::max(column.least, smallest.cx);
    row.wanted = std::max(row.wanted, wanted.cy);
    row.least = std::max(row.least, smallest.cy);
    row.stretch = std::max(row.stretch, c.GetStretch());
  }
  if (StretchColumn >= 0 && StretchColumn < columns_) cells.columns[StretchColumn].stretch = 1;
  return cells;
}

namespace {

// Rows whose every cell is hidden take no spacing either.
int Gaps(const std::vector<Slot>& slots, int spacing) {
  const auto used = std::count_if(slots.begin(), slots.end(), [](const Slot& s) { return s.wanted > 0; });
  return static_cast<int>(std::max<std::ptrdiff_t>(0, used - 1)) * spacing;
}

}  // namespace

TSize TTable::Measure(bool least) {
  const Cells cells = Fill(least);
  TSize size{2 * Padding + Gaps(cells.columns, Spacing), 2 * Padding + Gaps(cells.rows, Spacing)};
  for (const Slot& s : cells.columns) size.cx += least ? s.least : s.wanted;
  for (const Slot& s : cells.rows) size.cy += least ? s.least : s.wanted;
  return size;
}

void TTable::AlignControls(TRect& rect) {
  Cells cells = Fill(false);
  const TRect inner = Inner(rect, Padding);
  Share(cells.columns, inner.Width() - Gaps(cells.columns, Spacing));
  Share(cells.rows, inner.Height() - Gaps(cells.rows, Spacing));
  int y = inner.top;
  for (size_t row = 0; row < cells.rows.size(); ++row) {
    int x = inner.left;
    for (int column = 0; column < columns_; ++column) {
      const size_t i = row * columns_ + column;
      if (i >= cells.children.size()) break;
      TControl& c = *cells.children[i];
      const int cell_width = cells.columns[column].size, cell_height = cells.rows[row].size;
      const TSize wanted = ControlAccess::WantedSize(c);
      const bool fills = column == StretchColumn || (ControlAccess::Style(c) & csGrows);
      const int width = fills ? cell_width : std::min(wanted.cx, cell_width);
      const bool tall = (ControlAccess::Style(c) & csGrows) || wanted.cy > kTallerThanLine || c.GetStretch() > 0;
      const int height = tall ? cell_height : std::min(wanted.cy, cell_height);
      // Beside something tall a label stands at its first line.
      const int top =
          cell_height > kTallerThanLine ? std::min(4, cell_height - height) : (cell_height - height) / 2;
      if (c.GetVisible()) c.SetBounds(x, y + (tall ? 0 : top), width, height);
      if (cells.columns[column].wanted > 0) x += cell_width + Spacing;
    }
    if (cells.rows[row].wanted > 0) y += cells.rows[row].size + Spacing;
  }
}

// ---- Buttons of a dialog ----

TButtonRow::TButtonRow(TComponent* owner) : TRow(owner) { AddSpring(); }

TButton* TButtonRow::AddButton(const std::string& caption, int modal_result) {
  auto* button = Make<TButton>(this, caption);
  button->ModalResult = modal_result;
  if (modal_result == mrOk || modal_result == mrYes) button->SetDefault(true);
  if (modal_result == mrCancel) button->Cancel = true;
  return button;
}

void TButtonRow::Equalise() {
  int width = 0;
  for (TControl* child : ControlAccess::InOrder(*this))
    if (auto* button = dynamic_cast<TButton*>(child)) width = std::max(width, button->PreferredSize().cx);
  for (TControl* child : ControlAccess::InOrder(*this))
    if (auto* button = dynamic_cast<TButton*>(child); button && button->MinSize().cx != width)
      ControlAccess::SetLeastWidth(*button, width);
}

TSize TButtonRow::Measure(bool least) {
  Equalise();
  return TRow::Measure(least);
}

void TButtonRow::AlignControls(TRect& rect) {
  Equalise();
  TRow::AlignControls(rect);
}

}  // namespace quillbox
