#pragma once

#include "charting/engine/core/attributes.h"

// The modal dialogs for gradients, brushes, fonts and pictures. They change their object while they are
// open; true means OK, and otherwise it has got its settings back.
namespace quillbox::chart {

bool EditPlotGradient(TComponent* owner, TCustomPlotGradient& gradient);
// Without its extras the gradient can neither be switched off nor be given an end colour.
bool EditPlotGradientEx(TComponent* owner, TCustomPlotGradient& gradient, bool hide_extras);
bool EditChartBrush(TComponent* owner, TChartBrush& brush);
bool EditPlotFont(TComponent* owner, TFont& font);

std::string GetPictureFileName(TComponent* owner);              // empty: cancelled
void LoadOrClearPicture(TComponent* owner, TPicture& picture);  // a file that cannot be read raises

inline constexpr int kBrushPatternCount = 12;
TBitmap LoadBrushPattern(int number);  // from 1

}  // namespace quillbox::chart
