#include "workbench/word_marks.h"

#include <algorithm>

#include "engine/memo_reader.h"
#include "platform/base/ansi.h"

namespace quillbox::workbench {

void WordMarks::FollowCount() {
  if (count_ == study_.LastCount()) return;
  finder_.reset();
  count_ = study_.LastCount();
  finder_ = count_->MakeDictionaryHits();
  segments_ = finder_ ? count_->Options().Segments : CodedSegments();
  colors_.clear();
  for (const auto& [word, color] : study_.Settings().WordColors()) colors_[AnsiUpperCase(word)] = color;
}

void WordMarks::StartText(const CasePlace& place) {
  FollowCount();
  earlier_texts_.clear();
  MemoReader reader;
  for (int variable = 0; finder_ && variable < place.text_variable; ++variable)
    earlier_texts_.append(reader.Text(study_.StoredCaseText(place.record_number, variable))) += ' ';
}

WordMarks::Marks WordMarks::Find(const Passages& passages) {
  Marks marks;
  if (!finder_) return marks;
  for (const DictionaryHits::Hit& hit : finder_->Find(passages, earlier_texts_))
    marks.push_back({hit.position, hit.position + hit.length, hit.category,
                     ColorOf(passages.text.substr(hit.position, hit.length), hit.category)});
  return marks;
}

TColor WordMarks::ColorOf(std::string_view word, const std::string& category) const {
  constexpr TColor kUsual = RGB(0x1F, 0x5F, 0xB0);
  if (colors_.empty()) return kUsual;
  for (const std::string_view name : {word, std::string_view(category)})
    if (const auto own = colors_.find(AnsiUpperCase(name)); own != colors_.end()) return own->second;
  return kUsual;
}

WordMarks::Marks::const_iterator WordMarks::From(const Marks& marks, int offset) {
  return std::partition_point(marks.begin(), marks.end(),
                              [offset](const Mark& mark) { return mark.end <= offset; });
}

const WordMarks::Mark* WordMarks::At(const Marks& marks, int offset) {
  const auto mark = From(marks, offset);
  return mark != marks.end() && mark->start <= offset ? &*mark : nullptr;
}

}  // namespace quillbox::workbench
