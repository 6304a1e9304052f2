#include "platform/ui/layout.h"
#include "platform/ui/src/core/host_widget.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

constexpr int kInset = 10;

}  // namespace

// ---- A frame with a caption ----

TGroupBox::TGroupBox(TComponent* owner, const std::string& caption) : TWinControl(owner) {
  text_ = caption;
  control_style_ |= csTransparent | csGrows;
}

NativeWidget* TGroupBox::CreateNative(NativeWidget* parent) {
  return ToNative(new HostWidget(*this, ToWidget(parent), {}, true));
}

TRect TGroupBox::ClientRect() const {
  const int top = text_.empty() ? kInset : Font().Metrics().height + kInset / 2 + 2;
  return {kInset, top, std::max(kInset, GetWidth() - kInset), std::max(top, GetHeight() - kInset)};
}

TSize TGroupBox::PreferredSize() {
  const TSize inside = TWinControl::PreferredSize();
  const int caption = Font().Metrics().Width(text_) + 2 * kInset + 8;
  return {std::max(inside.cx + 2 * kInset, caption), inside.cy + ClientRect().top + kInset};
}

TSize TGroupBox::MinimumSize() {
  const TSize inside = TWinControl::MinimumSize();
  return {inside.cx + 2 * kInset, inside.cy + ClientRect().top + kInset};
}

void TGroupBox::PaintWindow(TCanvas& canvas) {
  const int height = text_.empty() ? 0 : Font().Metrics().height;
  canvas.Brush().SetStyle(bsClear);
  canvas.Pen().SetColor(clBtnShadow);
  TRect text = TRect::Sized(kInset + 2, 0, GetWidth() - 2 * kInset - 4, height);
  SavedCanvas saved(canvas);
  if (height > 0) {
    TRect taken = text;
    canvas.DrawText(text_, taken, dtSingleLine | dtCalcRect);
    canvas.Font().SetColor(IsEnabledWithParents() ? Font().GetColor() : clGrayText);
    canvas.DrawText(text_, text, dtSingleLine | dtEndEllipsis);
    canvas.ExcludeClipRect({taken.left - 4, 0, std::min(taken.right, text.right) + 4, height});
  }
  canvas.RoundRect({0, height / 2, GetWidth(), GetHeight()}, 6, 6);
}

// ---- Radio buttons of which one is on ----

TRadioGroup::TRadioGroup(TComponent* owner, const std::string& caption) : TGroupBox(owner, caption) {
  items_.OnChange = [this](TObject*) { Rebuild(); };
}

void TRadioGroup::SetColumns(int columns) {
  columns_ = std::max(1, columns);
  Rebuild();
}

// Items run down the columns.
void TRadioGroup::Rebuild() {
  if (items_.Updating()) return;
  DisableAlign();
  if (table_) table_->Free();
  auto* table = new TTable(this, columns_);
  table_ = table;
  table->Spacing = 4;
  const int count = items_.GetCount();
  const int rows = (count + columns_ - 1) / columns_;
  buttons_.assign(count, nullptr);
  for (int cell = 0; cell < rows * columns_; ++cell) {
    const int item = cell % columns_ * rows + cell / columns_;
    if (item >= count) {
      Make<TPaintBox>(table);
      continue;
    }
    auto* button = new TRadioButton(table, items_.Text(item));
    button->SetParent(table);
    buttons_[item] = button;
  }
  if (index_ >= count) index_ = -1;
  if (index_ >= 0) buttons_[index_]->SetChecked(true);
  for (int i = 0; i < count; ++i)
    buttons_[i]->OnClick = [this, i](TObject*) {
      index_ = i;
      Click();
    };
  table->SetParent(this);
  EnableAlign();
}

void TRadioGroup::SetItemIndex(int index) {
  if (index < -1 || index >= static_cast<int>(buttons_.size())) index = -1;
  if (index == index_) return;
  if (index >= 0) return buttons_[index]->SetChecked(true);
  TRadioButton* old = buttons_[index_];
  index_ = -1;
  old->SetChecked(false);
  Click();
}

}  // namespace quillbox
