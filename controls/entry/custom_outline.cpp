#include "controls/entry/custom_outline.h"

#include <algorithm>

#include "platform/base/filer.h"
#include "platform/base/properties.h"
#include "platform/ui/forms.h"

// Nodes, selection and sizes; painting and input are in outline_paint.cpp and
// outline_input.cpp.
namespace quillbox {

using namespace outline;

const ClassInfo& TCustomOutline::Info() {
  static const ClassInfo info = [] {
    ClassTable<TCustomOutline> table("TCustomOutline", TCustomControl::Info());
    table.Object("Lines", &TCustomOutline::GetLines)
        .Enumeration("BorderStyle", {"bsNone", "bsSingle"}, &TCustomOutline::GetBorderStyle,
                     &TCustomOutline::SetBorderStyle, bsSingle)
        .Enumeration("OutlineStyle",
                     {"osText", "osPlusMinusText", "osPictureText", "osPlusMinusPictureText", "osTreeText",
                      "osTreePictureText"},
                     &TCustomOutline::GetOutlineStyle, &TCustomOutline::SetOutlineStyle, osTreePictureText)
        .Set("Options", {"ooDrawTreeRoot", "ooDrawFocusRect", "ooStretchBitmaps"},
             &TCustomOutline::GetOutlineOptions, &TCustomOutline::SetOutlineOptions,
             ooDrawTreeRoot | ooDrawFocusRect)
        .Enumeration("Style", {"otStandard", "otOwnerDraw"}, &TCustomOutline::GetStyle, &TCustomOutline::SetStyle,
                     otStandard)
        .Property("ItemHeight", &TCustomOutline::GetItemHeight, &TCustomOutline::SetItemHeight)
        .Property("ItemSeparator", &TCustomOutline::GetItemSeparator, &TCustomOutline::SetItemSeparator,
                  std::string("\\"))
        .Enumeration("ScrollBars", {"ssNone", "ssHorizontal", "ssVertical", "ssBoth"},
                     &TCustomOutline::GetScrollBars, &TCustomOutline::SetScrollBars, ssBoth);
    const auto picture = [&table](const char* name, TBitmap& (TCustomOutline::*getter)(), TOutlinePicture kind) {
      table.Object(name, getter).StoredIf([kind](const TCustomOutline& o) {
        return (o.own_pictures_ >> kind) & 1;
      });
    };
    picture("PicturePlus", &TCustomOutline::PicturePlus, opPlus);
    picture("PictureMinus", &TCustomOutline::PictureMinus, opMinus);
    picture("PictureOpen", &TCustomOutline::PictureOpen, opOpen);
    picture("PictureClosed", &TCustomOutline::PictureClosed, opClosed);
    picture("PictureLeaf", &TCustomOutline::PictureLeaf, opLeaf);
    return table;
  }();
  return info;
}
const ClassInfo& TCustomOutline::Class() const { return Info(); }

TCustomOutline::TCustomOutline(TComponent* owner) : TCustomGrid(owner), lines_(own_tree_) {
  own_horizontal_bar_ = true;
  DefaultDrawing = false;
  TCustomGrid::SetOptions(goThumbTracking);
  SetFixedCols(0);
  SetFixedRows(0);
  SetColCount(1);
  SetRowCount(1);
  Attach();
  for (TBitmap& picture : pictures_) {
    picture.OnChange = [this, kind = &picture - pictures_](TObject*) {
      own_pictures_ |= 1u << kind;
      Invalidate();
    };
  }
  UpdateRowHeight();
}

TCustomOutline::~TCustomOutline() {
  Destroying();
  Detach();
}

void TCustomOutline::Attach() {
  tree_->SetListener(this);
  tree_->Order().Measure = [this](const std::string& text) { return Font().Metrics().Width(text); };
  lines_.SetTree(*tree_);
}

void TCustomOutline::Detach() {
  tree_->SetListener(nullptr);
  tree_->Order().Measure = {};
}

void TCustomOutline::ShowTree(TOutlineTree& tree) {
  Detach();
  tree_ = &tree;
  selected_ = nullptr;
  Attach();
  UpdateRowHeight();
  TreeLoaded();
}

// ---- Selection ----

TOutlineNodePlus* TCustomOutline::SelectedNode() {
  if (!selected_) selected_ = tree_->NodeAtRow(GetRow());
  if (selected_) selected_ = tree_->ShownAncestor(*selected_);
  return selected_;
}

std::vector<TOutlineNodePlus*> TCustomOutline::SelectedNodes() {
  std::vector<TOutlineNodePlus*> nodes;
  const TGridRect rows = GetSelection();
  for (int row = rows.top; row <= rows.bottom; ++row)
    if (TOutlineNodePlus* node = tree_->NodeAtRow(row)) nodes.push_back(node);
  return nodes;
}

int TCustomOutline::GetSelectedItem() {
  const TOutlineNodePlus* node = SelectedNode();
  return node ? node->Index() : 0;
}

void TCustomOutline::SetSelectedItem(int index) {
  if (tree_->Updating()) return;
  if (index == 0 && tree_->GetItemCount() > 0) index = 1;
  if (index <= 0) throw EOutlineError("Invalid selection");
  SelectNode(*tree_->GetItem(index), false);
}

void TCustomOutline::SelectNode(TOutlineNodePlus& node, bool by_user) {
  const bool has_room = ClientHeight() >= GetDefaultRowHeight();  // not yet before the window is laid out
  MoveColRow(0, tree_->RowOf(*tree_->ShownAncestor(node)), true, has_room);
  show_later_ = !has_room;
  if (by_user) Click();
}

bool TCustomOutline::SelectCell(int col, int row) {
  if (!placing_row_) selected_ = tree_->NodeAtRow(row);
  return true;
}

int TCustomOutline::GetItemAtPos(int x, int y) {
  if (tree_->GetItemCount() == 0) return -1;
  const TOutlineNodePlus* node = tree_->NodeAtRow(MouseToCell(x, y).y);
  return node ? node->Index() : 0;
}

// ---- What the tree tells ----

void TCustomOutline::RowsChanged() {
  placing_row_ = true;
  SetRowCount(tree_->RowCount());
  if (const TOutlineNodePlus* node = SelectedNode()) {
    const int row = tree_->RowOf(*node);
    if (row != GetRow() || SelectedNodes().size() > 1) MoveColRow(0, row, true, false);
  }
  placing_row_ = false;
  UpdateExtent();
  Invalidate();
}

void TCustomOutline::NodeChanged(TOutlineNodePlus& node) {
  if (tree_->Updating()) return;
  InvalidateRow(tree_->RowOf(node));
  UpdateExtent();
}

// The selection goes to the node that takes the place, else to the one above.
void TCustomOutline::Removing(TOutlineNodePlus& node) {
  const TOutlineNodePlus* up = selected_;
  while (up && up != &node) up = up->Parent();
  if (!up) return;
  selected_ = node.NextSibling()    ? node.NextSibling()
              : node.PrevSibling()  ? node.PrevSibling()
              : node.GetLevel() > 1 ? node.Parent()
                                    : nullptr;
}

void TCustomOutline::TreeLoaded() {
  selected_ = tree_->NodeAtRow(0);
  RowsChanged();
  SetTopRow(0);
  ScrollSideways(0);
}

bool TCustomOutline::ShowError(const EOutlineError& error) {
  Application().HandleException(error);
  return true;
}

// ---- Sizes ----

void TCustomOutline::SetOutlineStyle(TOutlineStyle style) {
  if (style == outline_style_) return;
  outline_style_ = style;
  UpdateExtent();
  Invalidate();
}

void TCustomOutline::SetOutlineOptions(unsigned options) {
  if (options == outline_options_) return;
  outline_options_ = options;
  UpdateExtent();
  Invalidate();
}

void TCustomOutline::SetStyle(TOutlineType style) {
  if (style == style_) return;
  style_ = style;
  UpdateRowHeight();
}

void TCustomOutline::SetItemHeight(int height) {
  if (style_ != otOwnerDraw || height < 1 || height == GetItemHeight()) return;
  SetDefaultRowHeight(height);
  UpdateRowHeight();
}

void TCustomOutline::CMFontChanged() {
  TCustomGrid::CMFontChanged();
  UpdateRowHeight();
}

void TCustomOutline::UpdateRowHeight() {
  if (style_ == otStandard) SetDefaultRowHeight(Font().Metrics().height + 5);  // like the rows of list boxes
  tree_->Order().indent = GetDefaultRowHeight();
  tree_->Order().MeasureAgain();
  MakeStandardPictures();
  UpdateExtent();
  Invalidate();
}

// The column is as wide as the widest shown node, and at least as the window.
void TCustomOutline::UpdateExtent() {
  if (tree_->Updating()) return;
  const bool scrolls = (GetScrollBars() == ssHorizontal || GetScrollBars() == ssBoth) && !OwnerDrawn();
  const int extent =
      scrolls && tree_->RowCount() > 0 ? tree_->Order().Extent() + PartsOf(0).text + 2 * kTextMargin : 0;
  // A bar at the bottom can call for the one at the side, and the other way round.
  for (int pass = 0; pass < 2; ++pass) {
    const TSize client{ClientWidth(), ClientHeight()};
    const int width = std::max(extent, client.cx);
    offset_ = std::clamp(offset_, 0, width - client.cx);
    SetScrollBar(false, {0, extent, client.cx, GetDefaultRowHeight(), offset_});
    if (width != GetDefaultColWidth() || ClientHeight() != client.cy) SetDefaultColWidth(width);
    if (ClientWidth() == client.cx) break;
  }
}

void TCustomOutline::Resize() {
  TCustomGrid::Resize();
  UpdateExtent();
  if (!show_later_ || ClientHeight() < GetDefaultRowHeight()) return;
  show_later_ = false;
  ClampInView(current_);
}

void TCustomOutline::CreateWnd() {
  TCustomGrid::CreateWnd();
  UpdateExtent();
}

void TCustomOutline::ScrollSideways(int to) {
  to = std::clamp(to, 0, std::max(0, GetDefaultColWidth() - ClientWidth()));
  if (to == offset_) return;
  const int step = offset_ - to;
  offset_ = to;
  if (HandleAllocated()) ScrollContents(ClientRect(), step, 0);
  ScrollInfo bar = GetScrollBar(false);
  bar.position = offset_;
  SetScrollBar(false, bar);
}

// ---- Pictures ----

TBitmap& TCustomOutline::GetPicture(TOutlinePicture kind) {
  if (Loading()) own_pictures_ |= 1u << kind;
  return pictures_[kind];
}

void TCustomOutline::MakeStandardPictures() {
  const struct {
    TOutlinePicture kind;
    const char* glyph;
    TColor color;
  } standard[] = {{opOpen, "open", RGB(176, 125, 43)},
                  {opClosed, "folder", RGB(176, 125, 43)},
                  {opLeaf, "dot", RGB(140, 148, 160)}};
  for (const auto& s : standard) {
    const unsigned own = own_pictures_;
    if (!HasOwnPicture(s.kind)) pictures_[s.kind] = NamedGlyph(s.glyph, PictureSize(), s.color);
    own_pictures_ = own;
  }
}

void TCustomOutline::DefineProperties(TFiler& filer) {
  TCustomGrid::DefineProperties(filer);
  filer.DefineBinaryProperty(
      "Data",
      [this](TStream& stream) {
        unsigned char flags = 0;
        stream.ReadBuffer(&flags, 1);
        loaded_pictures_ = flags;
      },
      [this](TStream& stream) {
        const auto flags = static_cast<unsigned char>(own_pictures_);
        stream.WriteBuffer(&flags, 1);
      },
      own_pictures_ != 0);
}

void TCustomOutline::Loaded() {
  TCustomGrid::Loaded();
  // A picture that the program chose to leave empty has no data of its own.
  for (int kind = 0; kind < 5; ++kind) {
    if ((loaded_pictures_ & ~own_pictures_) >> kind & 1) pictures_[kind].SetSize(0, 0);
  }
  loaded_pictures_ = 0;
}

}  // namespace quillbox
