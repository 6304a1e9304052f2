#include "wordproc/document/defs/units.h"

#include "platform/base/numbers.h"

namespace quillbox::wp {

int CmToTwips(double cm) { return static_cast<int>(Round(cm * kTwipsPerCm)); }
int InchToTwips(double inches) { return static_cast<int>(Round(inches * kTwipsPerInch)); }

int Measures::ScreenToDoc(int pixels) const {
  if (UseRefResolution) return MulDiv(pixels, RefResolution, ScreenResolution);
  return ZoomOff ? pixels : MulDiv(pixels, 100, Zooming);
}

int Measures::DocToScreen(int units) const {
  if (UseRefResolution) return MulDiv(units, ScreenResolution, RefResolution);
  return ZoomOff ? units : MulDiv(units, Zooming, 100);
}

}  // namespace quillbox::wp
