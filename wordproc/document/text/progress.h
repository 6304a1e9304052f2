#pragma once

#include <vector>

namespace quillbox::wp {

class TWPRTFText;

// Nested ranges of work, reported as 0..100 through OnSetGaugeValue.
class ProgressRanges {
 public:
  explicit ProgressRanges(TWPRTFText& text) : text_(text) {}

  int BeginProgress(int steps);  // how many steps make a difference; -1 without steps
  void StepProgress(int step);
  void EndProgress();
  void ClearProgress();
  void SetProgressShare(int percent);  // of what is left, for the next inner range
  bool IsOpen() const { return !ranges_.empty(); }
  int PercentPerStep() const;

  bool NoProgress = false;

 private:
  struct Range {
    int value = 0;
    int end_value = 100;
    int share = 100;
    int last_step = 0;
    int interval = -1;
    float per_step = 0;
  };
  bool IsOff() const;
  void Report(int value) const;

  TWPRTFText& text_;
  std::vector<Range> ranges_;
};

// A range that ends with the scope.
class [[nodiscard]] ProgressScope {
 public:
  ProgressScope(ProgressRanges& ranges, int steps) : ranges_(ranges), interval_(ranges.BeginProgress(steps)) {}
  ProgressScope(const ProgressScope&) = delete;
  ProgressScope& operator=(const ProgressScope&) = delete;
  ~ProgressScope();
  int Interval() const { return interval_; }
  void Step(int step) const { ranges_.StepProgress(step); }

 private:
  ProgressRanges& ranges_;
  int interval_;
};

}  // namespace quillbox::wp
