#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/lists.h"

namespace quillbox {

// The statistics of an entry, numbered from 1 in this order.
struct WordCountRec {
  double Frequency = 0;   // 1: sum of the weights
  double CaseCount = 0;   // 2: number of cases
  double LastCase = 0;    // 3: the case that added last; the crosstab keeps its statistic here
  double FirstOrder = 0;  // 4: order of first appearance; the crosstab keeps its probability here
  double Extra5 = 0;      // 5: order of a category in the dictionary
  double Extra6 = 0;      // 6: free for the owner of the list
};

// The numbers of the statistics, named for what they hold.
enum WordStatistic {
  kWordFrequency = 1,
  kEntryWeight = 1,  // in a list of dictionary entries
  kWordCases = 2,
  kCrosstabStatistic = 3,
  kCrosstabProbability = 4,
  kCategoryOrder = 5,
};

// Words, categories or dictionary entries with their statistics. Texts are told
// apart by their exact bytes and ordered by AnsiCompareStr.
//
// A sorted list keeps its order at every Add, which moves all that follows. To
// fill a long one, add to the unsorted list and sort it once with SetSorted(true).
class TS_StringList : public TStrings {
 public:
  int GetCount() const override { return static_cast<int>(entries_.size()); }
  std::string Get(int index) const override { return Text(index); }
  const std::string& Text(int index) const;                  // the same without a copy
  void Put(int index, const std::string& text) override;     // refused in a sorted list
  int Add(const std::string& text) override;                 // in its place when sorted
  void Insert(int index, const std::string& text) override;  // refused in a sorted list
  void Delete(int index) override;
  void Clear() override;
  void RemoveIf(const std::function<bool(int index)>& condition);  // all in one go
  void Exchange(int a, int b) override;
  void Assign(const TPersistent& source) override;  // with the statistics of another word list
  void AddStringsFrom(const TStrings& other);       // likewise

  // The first entry with exactly this text, or -1.
  int IndexOf(const std::string& text) const override { return IndexOfText(text); }
  int IndexOfText(std::string_view text) const;
  // The place of `text` in a sorted list, or where it belongs.
  bool Find(std::string_view text, int& index) const;
  void Sort();  // stable: equal texts stay as they were added
  bool GetSorted() const { return sorted_; }
  void SetSorted(bool sorted);
  TDuplicates Duplicates = TDuplicates::Ignore;

  // ---- Counting ----
  // Adds `weight` to the text's entry, which is made when there is none. A case
  // counts once; case 0 counts every time. Returns the entry's index.
  int Accumulate(const std::string& text, int case_id, double weight);
  void AccumulateAt(int index, int case_id, double weight);
  // A new entry without a search.
  void AddWithWeight(const std::string& text, int case_id, double weight);

  double GetValue(int index, int statistic) const;  // 0 for a negative index
  void SetValue(int index, int statistic, double value);
  const WordCountRec& Record(int index) const;
  WordCountRec& Record(int index);

  // By the statistic, equal ones by their text or by their ending. The list is
  // unsorted afterwards.
  void SortByValue(int statistic, bool ascending);
  void SortByValueThenEnding(int statistic, bool ascending);
  void SortByEnding();  // alone

  // ---- Dictionary entries ----
  const std::string& GetCategory(int index) const;           // empty for a negative index
  void SetCategory(int index, const std::string& category);  // once; later calls change nothing
  int IndexOfCategory(std::string_view category) const;      // the first entry of the category, or -1

  // One entry a line; a missing file leaves the list empty.
  void LoadFromTextFile(const std::string& name);

 private:
  struct Entry {
    std::string text;
    WordCountRec record;
    int category = -1;  // place in categories_
  };
  int Append(const std::string& text);
  int InsertAt(int index, const std::string& text);
  void CheckIndex(int index) const;
  void CheckUnsorted() const;
  void Permute(const std::vector<int>& order);
  void SortByValue(int statistic, bool ascending, bool by_ending);
  std::size_t Slot(std::string_view text) const;
  void BuildSlots() const;

  std::vector<Entry> entries_;
  std::vector<std::string> categories_;
  bool sorted_ = false;
  // Hash index of the first entry of every text: places, -1 when free. Made when
  // enough searches came to pay for it, dropped when entries move.
  mutable std::vector<int> slots_;
  mutable int searches_ = 0;
};

std::string ReverseText(std::string_view text);

}  // namespace quillbox
