#include "wordproc/ui/dialogs/table_select.h"

#include <algorithm>

#include "platform/base/numbers.h"
#include "platform/ui/layout.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

constexpr TSize kFirstSize{149, 119};
constexpr int kStatusHeight = 21;
constexpr int kMostColumns = 255;  // a row's width is shared out in so many parts

}  // namespace

TWPTableSelect::TWPTableSelect(TComponent* owner) : TForm(owner) {
  SetCaption("New table");
  SetBorderStyle(bsNoBorder);
  SetPosition(poDesigned);
  SetClientSize(kFirstSize.cx, kFirstSize.cy);
  KeyPreview = true;

  auto* frame = Make<TPanel>(this);
  frame->SetAlign(alClient);
  frame->SetBorderStyle(bsSingle);
  status_ = Make<TPanel>(frame);
  status_->SetName("Status");
  status_->SetAlign(alBottom);
  status_->SetHeight(kStatusHeight);
  AddButtons(frame);

  grid_ = Make<TPaintBox>(frame);
  grid_->SetName("PaintBox1");
  grid_->SetAlign(alClient);
  grid_->OnPaint = [this](TObject*) { PaintGrid(); };
  grid_->OnMouseDown = [this](TObject*, TMouseButton, TShiftState, int x, int y) {
    dragging_ = true;
    ChooseAt(x, y);
  };
  grid_->OnMouseMove = [this](TObject*, TShiftState, int x, int y) {
    if (dragging_) ChooseAt(x, y);
  };
  grid_->OnMouseUp = [this](TObject*, TMouseButton, TShiftState, int, int) { dragging_ = false; };
  grid_->OnDblClick = [this](TObject*) { SetModalResult(mrOk); };
  Choose(1, 1);
}

void TWPTableSelect::AddButtons(TWinControl* parent) {
  auto* column = Make<TColumn>(parent);
  column->SetAlign(alLeft);
  column->Padding = 3;
  column->Spacing = 3;
  const auto add = [column](const char* name, const char* glyph, const char* hint) {
    auto* button = Make<TSpeedButton>(column);
    button->SetName(name);
    button->SetGlyph(NamedGlyph(glyph));
    button->SetHint(hint);
    return button;
  };
  borders_ = add("ShowBord", "table", "With borders");
  borders_->GroupIndex = 1;
  borders_->AllowAllUp = true;
  borders_->SetDown(true);
  add("SpeedButton2", "close", "Cancel")->OnClick = [this](TObject*) { SetModalResult(mrCancel); };
  add("OKButton", "check", "Insert the table")->OnClick = [this](TObject*) { SetModalResult(mrOk); };
}

int TWPTableSelect::CellSize() const { return Font().Metrics().height; }

void TWPTableSelect::PlaceAt(TPoint screen) {
  const TRect area = Screen().WorkArea();
  const int left = std::max(area.left, std::min(screen.x, area.right - GetWidth()));
  const int top = std::max(area.top, std::min(screen.y, area.bottom - GetHeight()));
  SetBounds(left, top, GetWidth(), GetHeight());
}

// A cell counts once the pointer has passed its middle.
void TWPTableSelect::ChooseAt(int x, int y) {
  const int cell = CellSize();
  Choose((x + cell / 2) / cell, (y + cell / 2) / cell);
}

void TWPTableSelect::Choose(int columns, int rows) {
  columns_ = std::clamp(columns, 1, kMostColumns);
  rows_ = std::max(rows, 1);
  status_->SetCaption(IntToStr(columns_) + " X" + IntToStr(rows_));
  grid_->Invalidate();
  if (!Showing()) return;
  const int cell = CellSize();
  const int wider = columns_ * cell >= grid_->GetWidth() ? cell + 2 : 0;
  const int taller = rows_ * cell >= grid_->GetHeight() ? cell + 2 : 0;
  if (wider + taller > 0) SetClientSize(ClientWidth() + wider, ClientHeight() + taller);
}

void TWPTableSelect::PaintGrid() {
  TCanvas& canvas = grid_->Canvas();
  const TRect area = grid_->ClientRect();
  const int cell = CellSize();
  canvas.Brush().SetColor(clWindow);
  canvas.FillRect(area);
  canvas.Brush().SetColor(clHighlight);
  canvas.FillRect({0, 0, columns_ * cell, rows_ * cell});
  canvas.Brush().SetColor(clBtnShadow);
  for (int x = 0; x < area.right; x += cell) canvas.FillRect({x, 0, x + 1, area.bottom});
  for (int y = 0; y < area.bottom; y += cell) canvas.FillRect({0, y, area.right, y + 1});
}

void TWPTableSelect::KeyDown(int& key, TShiftState shift) {
  TForm::KeyDown(key, shift);
  if (key >= vkLeft && key <= vkDown)
    Choose(columns_ + (key == vkRight) - (key == vkLeft), rows_ + (key == vkDown) - (key == vkUp));
}

void TWPTableSelect::KeyPress(char& key) {
  TForm::KeyPress(key);
  if (key == vkReturn) SetModalResult(mrOk);
  if (key == vkEscape) SetModalResult(mrCancel);
}

void ShowTableSelect(TControl* parent, TControl* anchor, TWPCustomRichText* editor) {
  if (!editor) return;
  auto* window = new TWPTableSelect(parent);
  const ScopeExit release([window] { window->Free(); });
  window->PlaceAt(anchor ? anchor->ClientToScreen({0, anchor->GetHeight()}) : GetCursorPos());
  if (window->ShowModal() == mrOk)
    editor->Tables.InsertTable(window->Columns(), window->Rows(), window->WithBorders());
}

}  // namespace quillbox::wp
