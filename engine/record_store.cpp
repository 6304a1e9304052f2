#include "engine/record_store.h"

#include <limits>

#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {

int RecordStore::WordTotal(int c) const {
  int total = 0;
  for (int t = 0; t < text_variables_; ++t) total += WordTotal(c, t);
  return total;
}

std::span<const RecordStore::CaseRecord> RecordStore::RecordsOfTexts(int first, int last) const {
  const std::uint32_t start = first > 0 ? texts_[first - 1].end : 0;
  return {records_.data() + start, texts_[last].end - start};
}

std::span<const RecordStore::CaseRecord> RecordStore::Records(int c) const {
  return RecordsOfTexts(c * text_variables_, (c + 1) * text_variables_ - 1);
}

std::span<const RecordStore::CaseRecord> RecordStore::Records(int c, int text_variable) const {
  const int text = c * text_variables_ + text_variable;
  return RecordsOfTexts(text, text);
}

std::span<const RecordStore::WordRecord> RecordStore::WordRecords(WordId word) const {
  if (word_start_.empty()) SortByWord();
  if (word >= word_start_.size() - 1) return {};
  return {by_word_.data() + word_start_[word], word_start_[word + 1] - word_start_[word]};
}

void RecordStore::SortByWord() const {
  constexpr std::uint32_t kNoText = std::numeric_limits<std::uint32_t>::max();
  // How many texts each word stands in; a word may have several units in one.
  std::vector<std::uint32_t> start(words_.Count() + 1, 0);
  std::vector<std::uint32_t> last_text(words_.Count(), kNoText);
  std::uint32_t place = 0;
  for (std::uint32_t text = 0; text < texts_.size(); ++text) {
    for (; place < texts_[text].end; ++place) {
      const WordId word = records_[place].word;
      start[word + 1] += last_text[word] != text;
      last_text[word] = text;
    }
  }
  for (int i = 0; i < words_.Count(); ++i) start[i + 1] += start[i];

  by_word_.resize(start.back());
  std::vector<std::uint32_t> next(start.begin(), start.end() - 1);
  place = 0;
  for (std::uint32_t text = 0; text < texts_.size(); ++text) {
    for (; place < texts_[text].end; ++place) {
      const CaseRecord& record = records_[place];
      std::uint32_t& end = next[record.word];
      if (end > start[record.word] && by_word_[end - 1].text == text) {
        std::uint32_t& weight = by_word_[end - 1].weight;
        weight = Encode(Decode(weight) + Decode(record.weight));
      } else {
        by_word_[end++] = {text, record.weight};
      }
    }
  }
  word_start_ = std::move(start);
}

std::uint32_t RecordStore::EncodeFraction(double weight) const {
  const auto [it, added] = fraction_codes_.try_emplace(weight, static_cast<std::uint32_t>(fractions_.size()));
  if (added) fractions_.push_back(weight);
  return it->second | kFraction;
}

std::string RecordStore::CaseLine(int c) const {
  std::string line = "!!!!!!\t" + IntToStr(RecordNumber(c));
  for (int v = 0; v < OtherVariableCount(); ++v) line += '\t' + Value(c, v);
  if (text_variables_ > 1) line += "\t1";
  return line;
}

std::string RecordStore::WordLine(int c, int text_variable, const CaseRecord& record) const {
  std::string line(WordText(record.word));
  line += '\t' + IntToStr(RecordNumber(c));
  for (int v = 0; v < OtherVariableCount(); ++v) line += '\t' + Value(c, v);
  if (text_variables_ > 1) line += '\t' + IntToStr(text_variable + 1);
  return line + '\t' + IntToStr(record.unit);
}

std::int64_t RecordStore::MemoryBytes() const {
  std::size_t bytes = records_.Bytes() + by_word_.Bytes() + word_start_.capacity() * sizeof(std::uint32_t) +
                      record_numbers_.capacity() * sizeof(int) + texts_.capacity() * sizeof(Text) +
                      fractions_.capacity() * sizeof(double);
  for (const VariableValues& v : values_) bytes += v.of_case.capacity() * sizeof(int);
  return static_cast<std::int64_t>(bytes);
}

void RecordStore::Start(int text_variables, int other_variables, bool on_disk) {
  text_variables_ = text_variables;
  record_numbers_.clear();
  texts_.clear();
  values_.assign(other_variables, {});
  words_.Clear();
  records_.UseDisk(on_disk);
  by_word_.UseDisk(on_disk);
  fractions_.clear();
  fraction_codes_.clear();
  word_start_.clear();
}

void RecordStore::AddCase(int record_number, const std::vector<std::string>& values,
                          std::span<const std::optional<double>> moments) {
  constexpr std::uint32_t kMostRecords = 0xFFF00000u;
  if (NextPlace() > kMostRecords)
    throw Exception(
        "This data file has too many words for the crosstab. Check \"Disable crosstab and cluster "
        "(faster)\" or count a sample.");
  record_numbers_.push_back(record_number);
  for (std::size_t v = 0; v < values_.size(); ++v) {
    VariableValues& variable = values_[v];
    // Dates of two centuries may be written alike.
    const bool dated = v < moments.size() && moments[v];
    const int next = static_cast<int>(variable.texts.size());
    const auto [it, added] = dated ? variable.numbers.try_emplace(FloatToStr(*moments[v]), next)
                                   : variable.numbers.try_emplace(values[v], next);
    if (added) variable.texts.push_back(values[v]);
    if (added && dated) variable.moments.push_back(*moments[v]);
    variable.of_case.push_back(it->second);
  }
}

void RecordStore::EndText(int words) { texts_.push_back({NextPlace(), words}); }

void RecordStore::KeepWords(const std::vector<bool>& keep) {
  word_start_.clear();
  std::uint32_t from = 0, to = 0;
  for (Text& text : texts_) {
    for (; from < text.end; ++from)
      if (keep[records_[from].word]) records_[to++] = records_[from];
    text.end = to;
  }
  records_.resize(to);
  records_.shrink_to_fit();
}

}  // namespace quillbox
