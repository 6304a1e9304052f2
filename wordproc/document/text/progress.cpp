#include "wordproc/document/text/progress.h"

#include "platform/base/numbers.h"
#include "wordproc/document/document.h"

namespace quillbox::wp {

bool ProgressRanges::IsOff() const { return NoProgress || !text_.Events.OnSetGaugeValue; }

void ProgressRanges::Report(int value) const {
  if (!text_.Host().EditorIsLoading()) text_.Events.OnSetGaugeValue(text_.Sender(), value);
}

int ProgressRanges::BeginProgress(int steps) {
  if (IsOff()) return 1;
  Range range;
  if (IsOpen()) {
    const Range& outer = ranges_.back();
    range.value = outer.value;
    range.end_value = outer.value + std::clamp(outer.share, 0, 100) * (outer.end_value - outer.value) / 100;
  }
  if (steps > 0) {
    range.per_step = static_cast<float>(range.end_value - range.value) / static_cast<float>(steps);
    const std::int64_t interval = range.per_step > 0 ? Round(1 / range.per_step) : 1;
    range.interval = static_cast<int>(std::clamp<std::int64_t>(interval, 1, steps));
  }
  ranges_.push_back(range);
  return range.interval;
}

void ProgressRanges::StepProgress(int step) {
  if (IsOff() || !IsOpen()) return;
  Range& range = ranges_.back();
  if (step - range.last_step < range.interval || range.value >= range.end_value) return;
  const std::int64_t growth = Round(static_cast<float>(step - range.last_step) * range.per_step);
  if (growth <= 0) return;
  range.value = static_cast<int>(std::min<std::int64_t>(range.value + growth, range.end_value));
  range.last_step = step;
  Report(range.value);
}

void ProgressRanges::EndProgress() {
  if (IsOff() || !IsOpen()) return;
  const int end_value = ranges_.back().end_value;
  ranges_.pop_back();
  Report(end_value);
  if (!IsOpen()) Report(0);
}

void ProgressRanges::ClearProgress() {
  if (IsOff()) return;
  ranges_.clear();
  Report(0);
}

void ProgressRanges::SetProgressShare(int percent) {
  if (!IsOff() && IsOpen()) ranges_.back().share = percent;
}

int ProgressRanges::PercentPerStep() const {
  return IsOpen() ? static_cast<int>(Round(ranges_.back().per_step)) : 0;
}

ProgressScope::~ProgressScope() {
  IgnoringErrors([this] { ranges_.EndProgress(); });
}

}  // namespace quillbox::wp
