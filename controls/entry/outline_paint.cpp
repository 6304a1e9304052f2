#include <algorithm>

#include "controls/entry/custom_outline.h"

namespace quillbox {

using namespace outline;

namespace {
constexpr TColor kLineColor = clSilver;
}

TCustomOutline::RowParts TCustomOutline::PartsOf(int level) const {
  const int cell = GetDefaultRowHeight();
  const bool root = outline_options_ & ooDrawTreeRoot;
  RowParts parts;
  int x = cell * (level - 1);
  if (DrawsLines()) {
    if (!root) x -= cell;
    if (x >= 0) parts.mark = x;
    x += cell;
  } else if (outline_style_ == osPlusMinusText || outline_style_ == osPlusMinusPictureText) {
    parts.mark = x;
    x += cell;
  }
  if (CheckWidth() > 0) {
    parts.check = x;
    x += CheckWidth();
  }
  if (outline_style_ == osPictureText || outline_style_ == osPlusMinusPictureText ||
      outline_style_ == osTreePictureText) {
    parts.picture = x;
    x += cell;
  }
  parts.text = x;
  return parts;
}

TRect TCustomOutline::RowRect(int row) const { return CellRect(0, row).Offset(-offset_, 0); }

void TCustomOutline::DrawCell(int col, int row, const TRect& rect, TGridDrawState state) {
  TCanvas& canvas = Canvas();
  canvas.Brush().SetColor(GetColor());
  TOutlineNodePlus* node = tree_->NodeAtRow(row);
  const bool selected = GetSelection().Contains(0, row);
  if (node && OwnerDrawn()) {
    const bool focused = selected && Focused();
    OnDrawItem(this, node->Index(), rect, (selected ? odSelected : 0u) | (focused ? odFocused : 0u));
    if (focused && (outline_options_ & ooDrawFocusRect)) canvas.DrawFocusRect(rect);
    return;
  }
  canvas.FillRect(rect);
  if (!node) return;

  const TRect whole = rect.Offset(-offset_, 0);
  const RowParts parts = PartsOf(node->GetLevel());
  const auto cell = [&](int left, int width) {
    return TRect::Sized(whole.left + left, whole.top, width, whole.Height());
  };
  if (DrawsLines()) DrawTree(*node, whole);
  if (parts.mark >= 0 && node->HasChildren()) DrawMark(*node, cell(parts.mark, whole.Height()));
  if (parts.check >= 0) DrawCheck(*node, cell(parts.check, CheckWidth()));
  if (parts.picture >= 0) {
    const TOutlinePicture kind = !node->HasChildren() ? opLeaf : node->GetExpanded() ? opOpen : opClosed;
    DrawPicture(*node, kind, cell(parts.picture, whole.Height()));
  }
  if (node->GetText().empty()) return;
  const int width = Font().Metrics().Width(node->GetText()) + 2 * kTextMargin;
  DrawText(*node, cell(parts.text, width), selected);
}

// A line down from the parent to each of its children, and across to the node.
void TCustomOutline::DrawTree(const TOutlineNodePlus& node, const TRect& row) {
  TCanvas& canvas = Canvas();
  canvas.Pen().SetColor(kLineColor);
  canvas.Pen().SetWidth(1);
  const int half = row.Height() / 2;
  const auto middle = [&](const TOutlineNodePlus& n) { return row.left + PartsOf(n.GetLevel()).mark + half; };
  if (const int mark = PartsOf(node.GetLevel()).mark; mark >= 0) {
    const int x = row.left + mark + half;
    const bool first = node.GetLevel() == 1 && !node.PrevSibling();
    canvas.MoveTo(x, first ? row.top + half : row.top);
    canvas.LineTo(x, node.NextSibling() ? row.bottom : row.top + half);
    if (!node.HasChildren()) {
      canvas.MoveTo(x, row.top + half);
      canvas.LineTo(row.left + mark + row.Height() - 2, row.top + half);
    }
  }
  for (const TOutlineNodePlus* up = node.Parent(); up->Parent(); up = up->Parent()) {
    if (!up->NextSibling() || PartsOf(up->GetLevel()).mark < 0) continue;
    canvas.MoveTo(middle(*up), row.top);
    canvas.LineTo(middle(*up), row.bottom);
  }
}

void TCustomOutline::DrawMark(TOutlineNodePlus& node, const TRect& cell) {
  const TOutlinePicture kind = node.GetExpanded() ? opMinus : opPlus;
  if (!DrawsLines()) {
    if (HasOwnPicture(kind) && CheckWidth() == 0) return DrawPicture(node, kind, cell);
    const TBitmap* bitmap = &pictures_[kind];
    if (OnGetBitmap) OnGetBitmap(this, node, kind, bitmap);
    if (bitmap != &pictures_[kind]) return DrawBitmap(bitmap, kind, cell);
  }
  TCanvas& canvas = Canvas();
  const TRect box = TRect::Sized(cell.left + cell.Width() / 2 - 6, cell.top + cell.Height() / 2 - 6, 13, 13);
  canvas.Brush().SetColor(GetColor());
  canvas.FillRect(box);
  canvas.DrawFrameControl(box, node.GetExpanded() ? TFrameControl::ScrollDown : TFrameControl::ScrollRight, fcFlat);
}

void TCustomOutline::DrawPicture(TOutlineNodePlus& node, TOutlinePicture kind, const TRect& cell) {
  const TBitmap* bitmap = &pictures_[kind];
  if (OnGetBitmap) OnGetBitmap(this, node, kind, bitmap);
  DrawBitmap(bitmap, kind, cell);
}

void TCustomOutline::DrawBitmap(const TBitmap* bitmap, TOutlinePicture kind, const TRect& cell) {
  if (!bitmap || bitmap->Empty()) return;
  TCanvas& canvas = Canvas();
  const int size = PictureSize(), space = (cell.Height() - size) / 2;
  TRect target = TRect::Sized(cell.left + space, cell.top + space, size, size);
  if (bitmap == &pictures_[kind] && !HasOwnPicture(kind)) return canvas.Draw(target.left, target.top, *bitmap);
  TRect part{0, 0, bitmap->GetWidth(), bitmap->GetHeight()};
  if (!(outline_options_ & ooStretchBitmaps)) {
    part = {0, 0, std::min(part.right, size), std::min(part.bottom, size)};
    const int top = part.bottom + 2 <= size ? cell.top + (cell.Height() - part.bottom) / 2 : target.top;
    target = TRect::Sized(target.left, top, part.right, part.bottom);
  }
  canvas.BrushCopy(target, *bitmap, part, bitmap->GetTransparentColor());
}

void TCustomOutline::DrawText(const TOutlineNodePlus& node, const TRect& rect, bool selected) {
  TCanvas& canvas = Canvas();
  const bool active = selected && Focused();
  canvas.Font().Assign(Font());
  if (!IsEnabledWithParents())
    canvas.Font().SetColor(clGrayText);
  else if (active)
    canvas.Font().SetColor(clHighlightText);
  if (selected) {
    canvas.Brush().SetColor(active ? clHighlight : cl3DLight);
    canvas.FillRect(rect);
  }
  TRect text = rect.Inflated(-kTextMargin, 0);
  canvas.DrawText(node.GetText(), text, dtSingleLine | dtVCenter | dtNoPrefix);
  if (active && (outline_options_ & ooDrawFocusRect)) canvas.DrawFocusRect(rect);
}

}  // namespace quillbox
