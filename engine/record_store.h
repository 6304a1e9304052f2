#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/paged_array.h"
#include "engine/word_table.h"

namespace quillbox {

// What a count leaves for the crosstab, the co-occurrences and the classification:
// which word stood how often in which case.
//
// A "text" is one text variable of one case. Texts are numbered case by case:
// text = case * TextVariableCount() + text variable; all numbers start at 0.
// Words are known by their id; WordOf and WordText translate. Weights are exact.
//
//   for (int c = 0; c < store.CaseCount(); ++c)
//     for (const auto& r : store.Records(c)) use(r.word, r.unit, store.Weight(r));
//
//   for (const auto& r : store.WordRecords(store.WordOf("HOUSE")))
//     use(store.CaseOfText(r.text), store.Weight(r));
class RecordStore {
 public:
  using WordId = WordTable::Id;

  // A word in one unit of a text, in reading order. Without co-occurrence units
  // every unit is 1, and a word has one record for each text.
  struct CaseRecord {
    WordId word;
    std::uint32_t unit;
    std::uint32_t weight;  // coded, see Weight()
  };
  // A word in one text, all units added up; ordered by text.
  struct WordRecord {
    std::uint32_t text;
    std::uint32_t weight;
  };

  // ---- Cases ----
  int CaseCount() const { return static_cast<int>(record_numbers_.size()); }
  int TextVariableCount() const { return text_variables_; }
  int OtherVariableCount() const { return static_cast<int>(values_.size()); }
  int TextCount() const { return CaseCount() * text_variables_; }
  int CaseOfText(std::uint32_t text) const { return static_cast<int>(text / text_variables_); }
  int TextVariableOfText(std::uint32_t text) const { return static_cast<int>(text % text_variables_); }
  int RecordNumber(int c) const { return record_numbers_[c]; }
  int WordTotal(int c) const;  // words read in the case, counted or not
  int WordTotal(int c, int text_variable) const { return TextOf(c, text_variable).words; }

  // The value of a further variable, as its place among the variable's distinct
  // values, which stand in order of first appearance; a few may belong to no case.
  int ValueNumber(int c, int variable) const { return values_[variable].of_case[c]; }
  const std::string& Value(int c, int variable) const { return DistinctValues(variable)[ValueNumber(c, variable)]; }
  const std::vector<std::string>& DistinctValues(int variable) const { return values_[variable].texts; }
  // Of a variable with dates or times: each distinct value in days. Else empty.
  const std::vector<double>& DistinctMoments(int variable) const { return values_[variable].moments; }

  // ---- Words ----
  int WordCount() const { return words_.Count(); }  // ids below it; some have no records
  std::string_view WordText(WordId word) const { return words_.Text(word); }
  WordId WordOf(std::string_view text) const { return words_.Find(text); }  // WordTable::kNone when unknown

  // ---- Records, in two orders ----
  std::int64_t RecordCount() const { return static_cast<std::int64_t>(records_.size()); }
  std::span<const CaseRecord> Records(int c) const;                     // of a case
  std::span<const CaseRecord> Records(int c, int text_variable) const;  // of one of its texts
  std::span<const WordRecord> WordRecords(WordId word) const;           // empty for kNone; the first call sorts
  double Weight(const CaseRecord& record) const { return Decode(record.weight); }
  double Weight(const WordRecord& record) const { return Decode(record.weight); }

  // The same as lines of text with TABs between the fields: the word ("!!!!!!" for
  // the case itself), the record number, the values of the further variables, the
  // number of the text variable when there are several, and the unit of a word.
  std::string CaseLine(int c) const;
  std::string WordLine(int c, int text_variable, const CaseRecord& record) const;

  std::int64_t MemoryBytes() const;  // of both orders and the table of cases, without the words

  // ---- Filling, by the counting pass ----
  // On disk the records lie in a private work file that vanishes with them.
  void Start(int text_variables, int other_variables, bool on_disk);
  void Clear() { Start(1, 0, false); }
  WordTable& Words() { return words_; }
  const WordTable& Words() const { return words_; }
  void AddCase(int record_number, const std::vector<std::string>& values,
               std::span<const std::optional<double>> moments = {});
  // Closes the next text of the case; `words` were read in it.
  void EndText(int words);
  std::uint32_t NextPlace() const { return static_cast<std::uint32_t>(records_.size()); }
  // Returns the record's place, for AddTo while the same unit lasts.
  std::uint32_t Add(WordId word, std::uint32_t unit, double weight) {
    records_.push_back({word, unit, Encode(weight)});
    return NextPlace() - 1;
  }
  std::uint32_t UnitAt(std::uint32_t place) const { return records_[place].unit; }
  void AddTo(std::uint32_t place, double weight) {
    std::uint32_t& code = records_[place].weight;
    code = Encode(Decode(code) + weight);
  }
  // Drops the records of every word whose flag is not set. The cases stay, also those without any.
  void KeepWords(const std::vector<bool>& keep);

 private:
  struct Text {
    std::uint32_t end;  // the place after its last record
    int words;
  };
  struct VariableValues {
    std::vector<std::string> texts;
    std::vector<double> moments;
    std::unordered_map<std::string, int> numbers;
    std::vector<int> of_case;
  };

  const Text& TextOf(int c, int text_variable) const { return texts_[c * text_variables_ + text_variable]; }

  // A whole number stands for itself; any other weight for its place in fractions_.
  static constexpr std::uint32_t kFraction = 0x80000000u;
  double Decode(std::uint32_t code) const {
    return code & kFraction ? fractions_[code & ~kFraction] : static_cast<double>(code);
  }
  std::uint32_t Encode(double weight) const {
    if (weight >= 0 && weight < kFraction) {
      const auto whole = static_cast<std::uint32_t>(weight);
      if (static_cast<double>(whole) == weight) return whole;
    }
    return EncodeFraction(weight);
  }
  std::uint32_t EncodeFraction(double weight) const;
  void SortByWord() const;
  std::span<const CaseRecord> RecordsOfTexts(int first, int last) const;

  int text_variables_ = 1;
  std::vector<int> record_numbers_;
  std::vector<Text> texts_;
  std::vector<VariableValues> values_;
  WordTable words_;
  PagedArray<CaseRecord> records_;
  mutable std::vector<double> fractions_;
  mutable std::unordered_map<double, std::uint32_t> fraction_codes_;

  // By word, made when it is first asked for.
  mutable PagedArray<WordRecord> by_word_;
  mutable std::vector<std::uint32_t> word_start_;  // one more than words
};

}  // namespace quillbox
