#include "controls/entry/color_array.h"

#include <algorithm>
#include <memory>

#include "platform/base/filer.h"
#include "platform/base/properties.h"

namespace quillbox {

const ClassInfo& TColorArrayClass::Info() {
  static const ClassInfo info = ClassTable<TColorArrayClass>("TColorArrayClass", TPersistent::Info());
  return info;
}
const ClassInfo& TColorArrayClass::Class() const { return Info(); }

TColorArrayClass::TColorArrayClass(int x_size, int y_size) { Resize(x_size, y_size); }

void TColorArrayClass::Resize(int x_size, int y_size) {
  constexpr int kMost = 256;  // a stream may ask for anything
  if (x_size < 0 || y_size < 0 || x_size > kMost || y_size > kMost)
    throw EColorArrayIndexError("Array index out of bounds");
  if (x_size == x_size_ && y_size == y_size_) return;
  x_size_ = x_size;
  y_size_ = y_size;
  colors_.assign(static_cast<size_t>(x_size) * y_size, clBlack);
}

TColor TColorArrayClass::GetColorByIndex(int index) const {
  if (index < 1 || index > Count()) throw EColorArrayIndexError("Array index out of bounds");
  return colors_[index - 1];
}

TColor TColorArrayClass::GetColorXY(int x, int y) const {
  if (x < 1 || x > x_size_ || y < 1 || y > y_size_) throw EColorArrayIndexError("Array index out of bounds");
  return colors_[(y - 1) * x_size_ + x - 1];
}

void TColorArrayClass::SetColorXY(int x, int y, TColor color) {
  GetColorXY(x, y);
  colors_[(y - 1) * x_size_ + x - 1] = color;
}

int TColorArrayClass::IndexOf(TColor color) const {
  const auto at = std::find(colors_.begin(), colors_.end(), color);
  return at == colors_.end() ? 0 : static_cast<int>(at - colors_.begin()) + 1;
}

void TColorArrayClass::Fill(TColor color) { std::fill(colors_.begin(), colors_.end(), color); }

bool TColorArrayClass::IsEqual(const TColorArrayClass* other) const {
  return other && other->x_size_ == x_size_ && other->colors_ == colors_;
}

void TColorArrayClass::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TColorArrayClass*>(&source);
  if (!other) return TPersistent::Assign(source);
  x_size_ = other->x_size_;
  y_size_ = other->y_size_;
  colors_ = other->colors_;
}

void TColorArrayClass::DefineProperties(TFiler& filer) {
  TPersistent::DefineProperties(filer);
  filer.DefineProperty(
      "XSize", [this](TReader& r) { SetXSize(static_cast<int>(r.ReadInteger())); },
      [this](TWriter& w) { w.WriteInteger(x_size_); }, true);
  filer.DefineProperty(
      "YSize", [this](TReader& r) { SetYSize(static_cast<int>(r.ReadInteger())); },
      [this](TWriter& w) { w.WriteInteger(y_size_); }, true);
  filer.DefineProperty(
      "Colors",
      [this](TReader& r) {
        r.ReadListBegin();
        for (int i = 0; !r.EndOfList(); ++i)
          SetColorXY(y_size_ > 0 ? i / y_size_ + 1 : 0, y_size_ > 0 ? i % y_size_ + 1 : 0,
                     static_cast<TColor>(r.ReadInteger()));
        r.ReadListEnd();
      },
      [this](TWriter& w) {
        w.WriteListBegin();
        for (int x = 1; x <= x_size_; ++x)
          for (int y = 1; y <= y_size_; ++y) w.WriteInteger(GetColorXY(x, y));
        w.WriteListEnd();
      },
      true);
}

const TColorArrayClass& DefaultPalette() {
  static const auto palette = [] {
    constexpr TColor kRows[5][4] = {
        {RGB(255, 255, 255), RGB(0, 0, 0), RGB(191, 191, 191), RGB(127, 127, 127)},
        {RGB(255, 0, 0), RGB(127, 0, 0), RGB(255, 255, 0), RGB(127, 127, 0)},
        {RGB(0, 255, 0), RGB(0, 127, 0), RGB(0, 255, 255), RGB(0, 127, 127)},
        {RGB(0, 0, 255), RGB(0, 0, 127), RGB(255, 0, 255), RGB(127, 0, 127)},
        {RGB(191, 215, 191), RGB(159, 191, 239), RGB(255, 247, 239), RGB(159, 159, 159)},
    };
    auto colors = std::make_unique<TColorArrayClass>(4, 5);
    for (int y = 1; y <= 5; ++y)
      for (int x = 1; x <= 4; ++x) colors->SetColorXY(x, y, kRows[y - 1][x - 1]);
    return colors;
  }();
  return *palette;
}

}  // namespace quillbox
