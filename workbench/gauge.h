#pragma once

#include "controls/entry/meter.h"

namespace quillbox::workbench {

inline TOvcMeter* MakeGauge(TWinControl* parent) {
  constexpr TColor kGaugeColor = RGB(0x2F, 0x6F, 0xB7);
  auto* gauge = Make<TOvcMeter>(parent);
  gauge->SetMinSize(160, 18);
  gauge->SetUsedColor(kGaugeColor);
  return gauge;
}

}  // namespace quillbox::workbench
