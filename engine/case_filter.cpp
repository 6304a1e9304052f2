#include "engine/case_filter.h"

#include "engine/lemmatizer.h"
#include "engine/run.h"
#include "engine/word_meanings.h"
#include "platform/base/files.h"
#include "tableaccess/extended_data_set.h"

namespace quillbox {

std::string CaseFilter::Description() const {
  if (FilterCategory1.empty()) return {};
  static const std::string kJoints[] = {" OR ", " AND ", " NOT "};
  std::string text = FilterCategory1;
  if (!FilterCategory2.empty()) text += kJoints[CodeBoolean] + FilterCategory2;
  return DoNotContains ? "NOT(" + text + ")" : text;
}

std::string CaseFilter::Condition() const {
  return FilterActive && !FilterExpression.empty() ? "(" + FilterExpression + ") AND !DELETED()" : "!DELETED()";
}

bool CaseFilter::ReadsTexts() const {
  return ByContent() || (FilterActive && UpperCase(FilterExpression).find("PLAIN(") != std::string::npos);
}

namespace {

// Looks words up as the count does: one that another category or a phrase takes is not found.
class CaseMatcher {
 public:
  CaseMatcher(const EngineOptions& options, const CaseFilter& filter, const Engine& engine,
              std::unique_ptr<TLemmatizer> lemmatizer)
      : options_(options),
        filter_(filter),
        rules_(options_),
        reader_(rules_, words_),
        lemmatizer_(std::move(lemmatizer)),
        meanings_(options_, rules_, engine.ExclusionList, engine.WordCategoryList, words_, lemmatizer_.get()),
        first_(words_.Add(filter.FilterCategory1)),
        second_(words_.Add(filter.FilterCategory2)) {}

  bool Matches(CaseSource& cases) {
    const bool two = !filter_.FilterCategory2.empty();
    bool first = false, second = false;
    reader_.StartCase();
    for (int t = 0; t < cases.TextVariableCount(); ++t) {
      const std::span<const TextWord> text = reader_.Read(cases.Text(t));
      for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i].length == 0) continue;
        const WordMeanings::Meaning meaning = meanings_.Of(text.subspan(i));
        first = first || meanings_.CountsFor(meaning, first_);
        second = second || meanings_.CountsFor(meaning, second_);
        i += meaning.length - 1;
      }
    }
    bool result = first;
    if (two && filter_.CodeBoolean == CaseFilter::Or) result = first || second;
    if (two && filter_.CodeBoolean == CaseFilter::And) result = first && second;
    if (two && filter_.CodeBoolean == CaseFilter::Not) result = first && !second;
    return result != filter_.DoNotContains;
  }

 private:
  const EngineOptions options_;
  const CaseFilter filter_;
  const WordRules rules_;
  WordTable words_;
  TextReader reader_;
  const std::unique_ptr<TLemmatizer> lemmatizer_;
  WordMeanings meanings_;
  const WordTable::Id first_, second_;
};

}  // namespace

std::function<bool(CaseSource&)> Engine::MakeCaseMatcher(const CaseFilter& filter) {
  if (filter.FilterCategory1.empty()) return [](CaseSource&) { return true; };
  const auto matcher = std::make_shared<CaseMatcher>(Options, filter, *this, MakeLemmatizer());
  return [matcher](CaseSource& cases) { return matcher->Matches(cases); };
}

namespace {

// The records that a filter lets through, whatever the order shows now. False when the
// user stopped the search; the order is the old one again in any case.
bool FindRecords(TAdsExtendedDataSet& table, const std::string& condition,
                 const std::function<bool(CaseSource&)>& matches, CaseSource& cases, TProgress& progress,
                 std::vector<int>& records) {
  const std::string old_order = table.GetIndexName();
  const auto restore = [&] {
    table.SetIndexName(old_order);
    table.First();
  };
  table.SetIndexByOrder(0);
  try {
    const double step = 100.0 / std::max(cases.CaseCount(), 1);
    int visited = 0;
    for (cases.First(); !cases.Eof() && !progress.Stopped(); cases.Next()) {
      if ((++visited & 63) == 0) progress.Percent(step * visited);
      if (table.EvalLogicalExpr(condition) && matches(cases)) records.push_back(cases.RecordNumber());
    }
  } catch (...) {
    restore();
    throw;
  }
  restore();
  return !progress.Stopped();
}

}  // namespace

bool Engine::BuildCaseFilterIndex(TAdsExtendedDataSet& table, const std::string& index_file,
                                  const CaseFilter& filter, CaseSource& cases, TProgress& progress) {
  Run run(*this, progress);
  if (!run.Granted()) return false;
  const std::string tag = filter.FilterActive ? ExtractFileName(ChangeFileExt(table.GetTableName(), "")) : "MAIN";
  const bool reads_texts = filter.ReadsTexts();  // that takes its time, so it can be stopped
  const auto matches = MakeCaseMatcher(filter);

  table.EvalTestExpr(filter.Condition());  // a wrong one must raise while the old order still stands
  std::vector<int> records;
  if (reads_texts && !FindRecords(table, filter.Condition(), matches, cases, progress, records)) return false;
  table.CloseAllIndexes();
  table.CreateIndex(index_file, tag, "RECNO()", filter.Condition(), "", reads_texts ? unsigned{optCustom} : 0u);
  for (const int record : records) {
    table.GotoRecord(record);
    table.AddCustomKey(tag);
  }
  table.SetIndexName(tag);
  table.First();
  return true;
}

}  // namespace quillbox
