#include "engine/engine.h"

#include <unordered_map>

#include "engine/dictionary.h"
#include "engine/lemmatizer.h"
#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace quillbox {

Engine::Engine() = default;
Engine::~Engine() = default;

std::string Engine::NormalizeCase(std::string_view text) const {
  return Options.CaseSensitive ? std::string(text) : AnsiUpperCase(text);
}

std::unique_ptr<TLemmatizer> LemmatizerFor(const EngineOptions& options) {
  if (!options.StemmingActive) return nullptr;
  auto lemmatizer = std::make_unique<TLemmatizer>(ResourceFile("Proof\\" + options.StemmingList + ".lem"));
  lemmatizer->KeepCase = options.CaseSensitive;
  return lemmatizer;
}

std::unique_ptr<TLemmatizer> Engine::MakeLemmatizer() {
  std::unique_ptr<TLemmatizer> lemmatizer = LemmatizerFor(Options);
  if (lemmatizer) Warnings = lemmatizer->Messages();
  return lemmatizer;
}

void Engine::PrepareDictionaries() {
  if (!running_) Prepare(nullptr);
}

void Engine::Prepare(TProgress* progress) {
  if (!Options.CanSelect && !FileExists(Options.ChangeL)) Options.SubstitutionActive = false;
  if (!Options.ExclusionWords && !FileExists(Options.ExclusionL)) Options.ExclusionActive = false;
  LoadExclusionList(Options, ExclusionList);

  TStringList lines;
  if (Options.SubstitutionActive) {
    if (!Options.CanSelect) lines.LoadFromFile(Options.ChangeL);
    for (const std::string& line : Options.CheckedItems)
      if (Options.CanSelect) lines.Add(line);
  }
  constexpr int kWorthAStatus = 1000;
  if (progress && lines.GetCount() > kWorthAStatus) progress->Status("Creating linked list");
  LoadCategories(Options, lines, WordCategoryList, IncludedList);

  if (Options.Overlap || !OnOverlaps) return;
  OverlapQuestion question;
  question.Lines = FindOverlaps(WordCategoryList);
  question.Count = static_cast<int>(question.Lines.size());
  if (question.Count == 0) return;
  question.Text = IntToStr(question.Count) + " overlap(s) in dictionary.\r\rDo you want to enable overlaps?";
  const OverlapAnswer answer = OnOverlaps(question);
  if (answer == OverlapAnswer::Yes) Options.Overlap = true;
  if (answer == OverlapAnswer::Abort && progress) progress->Stop();
}

void Engine::TakeOverLists(const Engine& counted) {
  ExclusionList.Assign(counted.ExclusionList);
  WordCategoryList.Assign(counted.WordCategoryList);
  sample_seed_ = counted.sample_seed_;
}

void Engine::SortCountedWords(WordOrder order) { SortWords(CountedWords, order, WordCategoryList); }

void SortWords(TS_StringList& words, WordOrder order, const TS_StringList& dictionary) {
  switch (order) {
    case WordOrder::Word: words.SetSorted(true); break;
    case WordOrder::Frequency: words.SortByValue(kWordFrequency, false); break;
    case WordOrder::CaseOccurrence: words.SortByValue(kWordCases, false); break;
    case WordOrder::DictionaryOrder: {
      // Categories as they stand in the dictionary, then all other words.
      std::unordered_map<std::string_view, double> orders;
      for (int i = 0; i < dictionary.GetCount(); ++i)
        orders.emplace(dictionary.GetCategory(i), dictionary.GetValue(i, kCategoryOrder));
      for (int i = 0; i < words.GetCount(); ++i) {
        const auto at = orders.find(words.Text(i));
        words.SetValue(i, kCategoryOrder, at != orders.end() ? at->second : static_cast<double>(orders.size()));
      }
      words.SortByValue(kCategoryOrder, true);
      break;
    }
    case WordOrder::WordEnding: words.SortByEnding(); break;
  }
}

}  // namespace quillbox
