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

std::unique_ptr<TLemmatizer> Engine::MakeLemmatizer() {
  if (!Options.StemmingActive) return nullptr;
  auto lemmatizer = std::make_unique<TLemmatizer>(ResourceFile("Proof\\" + Options.StemmingList + ".lem"));
  lemmatizer->KeepCase = Options.CaseSensitive;
  Warnings = lemmatizer->Messages();
  return lemmatizer;
}

void Engine::PrepareDictionaries() {
  if (!running_) Prepare(nullptr);
}

void Engine::Prepare(TProgress* progress) {
  if (!FileExists(Options.ChangeL)) Options.SubstitutionActive = false;
  if (!FileExists(Options.ExclusionL)) Options.ExclusionActive = false;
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

void Engine::SortCountedWords(WordOrder order) {
  switch (order) {
    case WordOrder::Word: CountedWords.SetSorted(true); break;
    case WordOrder::Frequency: CountedWords.SortByValue(1, false); break;
    case WordOrder::CaseOccurrence: CountedWords.SortByValue(2, false); break;
    case WordOrder::DictionaryOrder: {
      // Categories as they stand in the dictionary, then all other words.
      std::unordered_map<std::string_view, double> orders;
      for (int i = 0; i < WordCategoryList.GetCount(); ++i)
        orders.emplace(WordCategoryList.GetCategory(i), WordCategoryList.GetValue(i, 5));
      for (int i = 0; i < CountedWords.GetCount(); ++i) {
        const auto at = orders.find(CountedWords.Text(i));
        CountedWords.SetValue(i, 5, at != orders.end() ? at->second : static_cast<double>(orders.size()));
      }
      CountedWords.SortByValue(5, true);
      break;
    }
    case WordOrder::WordEnding: CountedWords.SortByEnding(); break;
  }
}

}  // namespace quillbox
