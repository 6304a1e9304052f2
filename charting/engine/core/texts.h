#pragma once

#include "platform/base/errors.h"

namespace quillbox::chart {

QUILLBOX_ERROR(ChartException, Exception);
QUILLBOX_ERROR(AxisException, ChartException);

// The texts that the engine and its editors show.
namespace PlotConst {
inline constexpr char kEditing[] = "Editing %s";
inline constexpr char kEditorWidth[] = "414";
inline constexpr char kCustomAxis[] = "Custom ";
inline constexpr char kLeftAxis[] = "Left Axis";
inline constexpr char kRightAxis[] = "Right Axis";
inline constexpr char kTopAxis[] = "Top Axis";
inline constexpr char kBottomAxis[] = "Bottom Axis";
inline constexpr char kDepthAxis[] = "Depth Axis";
inline constexpr char kMaximum[] = "Maximum";
inline constexpr char kMinimum[] = "Minimum";
inline constexpr char kValue[] = "Value:";
inline constexpr char kDesiredIncrement[] = "Desired %s Increment";
inline constexpr char kDateTimeFormat[] = "DateTime For&mat:";
inline constexpr char kValuesFormat[] = "Values For&mat:";
inline constexpr char kDefaultValueFormat[] = "#,##0.###";
inline constexpr char kDefaultPercentFormat[] = "##0.## %";
inline constexpr char kClearImage[] = "Clea&r";
inline constexpr char kBrowseImage[] = "B&rowse...";
inline constexpr char kPageOfPages[] = "Page %d of %d";
inline constexpr char kPoint[] = "Point";
inline constexpr char kStack[] = "Stack";
inline constexpr char kBar[] = "Bar";
inline constexpr char kCircled[] = "Circled";
inline constexpr char kPie[] = "Pie";
inline constexpr char kGrid3D[] = "Grid 3D";
inline constexpr char kGantt[] = "Gantt";
inline constexpr char kBox[] = "Box";
inline constexpr char kExtrOut[] = "ExtrOut";
inline constexpr char kMildOut[] = "MildOut";
inline constexpr char kNone[] = "(none)";
inline constexpr char kAll[] = "(all)";
inline constexpr char kSureToDelete[] = "Delete %s ?";
inline constexpr char kIncorrectValue[] = "Incorrect value. Reason: %s";
inline constexpr char kSeries[] = "Series";
inline constexpr char kStandardPage[] = "Standard";
inline constexpr char kMinimumAboveMaximum[] = "Axis Minimum Value must be <= Maximum";
inline constexpr char kMaximumBelowMinimum[] = "Axis Maximum Value must be >= Minimum";
inline constexpr char kLogarithmicRange[] = "A logarithmic axis needs a minimum and a maximum above zero";
inline constexpr char kCircularSeries[] = "Circular Series dependences are not allowed";
}  // namespace PlotConst

}  // namespace quillbox::chart
