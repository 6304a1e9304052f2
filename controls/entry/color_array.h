#pragma once

#include <vector>

#include "platform/base/colors.h"
#include "platform/base/errors.h"
#include "platform/base/object.h"

namespace quillbox {

QUILLBOX_ERROR(EColorArrayIndexError, Exception);  // "Array index out of bounds"

// A grid of colours; columns, rows and positions count from 1, positions row by row.
class TColorArrayClass : public TPersistent {
 public:
  TColorArrayClass(int x_size, int y_size);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  int GetXSize() const { return x_size_; }
  void SetXSize(int size) { Resize(size, y_size_); }
  int GetYSize() const { return y_size_; }
  void SetYSize(int size) { Resize(x_size_, size); }
  int Count() const { return static_cast<int>(colors_.size()); }

  TColor GetColorXY(int x, int y) const;
  void SetColorXY(int x, int y, TColor color);
  TColor GetColorByIndex(int index) const;
  int IndexOf(TColor color) const;  // 0: it is not there
  void Fill(TColor color);
  virtual bool IsEqual(const TColorArrayClass* other) const;

  void Assign(const TPersistent& source) override;
  void DefineProperties(TFiler& filer) override;  // "XSize", "YSize" and "Colors", column by column

 private:
  void Resize(int x_size, int y_size);  // forgets the colours
  int x_size_ = 0, y_size_ = 0;
  std::vector<TColor> colors_;
};

// The 4 x 5 colours that are offered first.
const TColorArrayClass& DefaultPalette();

}  // namespace quillbox
