#include "wordproc/document/text/styled_text.h"

namespace quillbox::wp {
namespace {

void PushMerged(std::vector<AttrRun>& runs, const AttrRun& run) {
  if (!runs.empty() && runs.back().attr == run.attr)
    runs.back().end = run.end;
  else
    runs.push_back(run);
}

// The first run that holds the character at `offset`; the count of runs beyond the end.
size_t RunHolding(const std::vector<AttrRun>& runs, int offset) {
  const auto ends_before = [offset](const AttrRun& run) { return run.end <= offset; };
  return static_cast<size_t>(std::partition_point(runs.begin(), runs.end(), ends_before) - runs.begin());
}

}  // namespace

int StyledText::RunIndexAt(int offset) const {
  return static_cast<int>(std::min(RunHolding(runs_, offset), runs_.size() - 1));
}

StyledText StyledText::Slice(int from, int to) const {
  StyledText slice;
  ForEachRun(from, to, [&](int start, int end, const TWPCharAttrRecord& attr) {
    slice.Append(Chars().substr(start, end - start), attr);
  });
  return slice;
}

void StyledText::Append(std::u16string_view chars, const TWPCharAttrRecord& attr) {
  if (chars.empty()) return;
  chars_.append(chars);
  ExtendRuns(attr);
}

void StyledText::Append(const StyledText& other) { Replace(Length(), 0, other); }

void StyledText::Replace(int offset, int count, const StyledText& with) {
  offset = std::clamp(offset, 0, Length());
  count = std::clamp(count, 0, Length() - offset);
  const int growth = with.Length() - count;
  std::vector<AttrRun> runs = with.runs_;
  for (AttrRun& run : runs) run.end += offset;
  chars_.replace(offset, count, with.chars_);
  ReplaceRuns(offset, offset + count, runs, growth);
}

void StyledText::ReplaceRuns(int from, int to, const std::vector<AttrRun>& runs, int growth) {
  // The runs on either side of the gap are rebuilt too, since they may merge with the new ones.
  const size_t first = from > 0 ? RunHolding(runs_, from - 1) : 0;
  const size_t behind = RunHolding(runs_, to);
  std::vector<AttrRun> middle;
  if (from > 0) middle.push_back({from, runs_[first].attr});
  for (const AttrRun& run : runs) PushMerged(middle, run);
  if (behind < runs_.size()) PushMerged(middle, {runs_[behind].end + growth, runs_[behind].attr});

  const size_t last = std::min(behind + 1, runs_.size());
  if (growth != 0)
    for (size_t i = last; i < runs_.size(); ++i) runs_[i].end += growth;
  const size_t old_count = last - first;
  const auto start = static_cast<std::ptrdiff_t>(first);
  if (middle.size() > old_count)
    runs_.insert(runs_.begin() + start, middle.size() - old_count, AttrRun{});
  else
    runs_.erase(runs_.begin() + start,
                runs_.begin() + start + static_cast<std::ptrdiff_t>(old_count - middle.size()));
  std::copy(middle.begin(), middle.end(), runs_.begin() + start);
}

void StyledText::Clear() {
  chars_.clear();
  runs_.clear();
}

void StyledText::ShrinkToFit() {
  chars_.shrink_to_fit();
  runs_.shrink_to_fit();
}

}  // namespace quillbox::wp
