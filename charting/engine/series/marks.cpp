#include "charting/engine/series/marks.h"

namespace quillbox::chart {

CHART_TABLE(TSeriesMarks, TPlotCustomShape, PUBLISH_ENUM(Style, CHART_MARK_STYLE_NAMES), PUBLISH(ArrowLength),
            PUBLISH_PART(Arrow), PUBLISH(Angle), PUBLISH(Clip), PUBLISH(DrawEvery), PUBLISH(MultiLine),
            PUBLISH(SkipCrowded), PUBLISH(ComeFirst))

const TSeriesMarkPosition* TSeriesMarksPositions::GetPosition(int index) const {
  return index >= 0 && index < GetCount() && positions_[index] ? &*positions_[index] : nullptr;
}

void TSeriesMarksPositions::SetPosition(int index, const TSeriesMarkPosition& position) {
  if (index >= GetCount()) positions_.resize(index + 1);
  positions_.at(index) = position;
}

bool TSeriesMarksPositions::HasCustomPositions() const {
  return std::any_of(positions_.begin(), positions_.end(),
                     [](const auto& position) { return position && position->custom; });
}

void TSeriesMarksPositions::ForgetAutomatic() {
  for (auto& position : positions_)
    if (position && !position->custom) position.reset();
}

TSeriesMarks::TSeriesMarks(ChangeSink* owner) : TPlotCustomShape(owner) {
  SetVisible(false);
  Font().SetHeight(-11);
}

void TSeriesMarks::ResetPositions() {
  positions_.Clear();
  Changed();
}

int TSeriesMarks::Clicked(Point p) const {
  for (int i = positions_.GetCount() - 1; i >= 0 && GetVisible(); --i)
    if (const TSeriesMarkPosition* position = positions_.GetPosition(i); position && position->Bounds().Contains(p))
      return i;
  return -1;
}

}  // namespace quillbox::chart
