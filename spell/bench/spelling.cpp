#include <cmath>
#include <random>
#include <sstream>
#include <unordered_set>

#include "benchmark/bench.h"
#include "platform/base/files.h"
#include "spell/checker/proof_spell_base.h"
#include "spell/dictionary_compiler.h"

using namespace quillbox;
using namespace quillbox::spelling;

namespace {

Words PlainWords() {
  Words words;
  std::istringstream lines(ReadFile("/usr/share/dict/american-english"));
  for (std::string line; std::getline(lines, line);)
    if (line.find('\'') == line.npos) words.push_back(Utf8ToAnsi(line));
  std::shuffle(words.begin(), words.end(), std::mt19937(1));
  return words;
}

// The n-th word stands 1/n times as often as the first.
Words Prose(const Words& words, size_t count) {
  std::mt19937 random(2);
  std::uniform_real_distribution<double> share;
  Words prose;
  while (prose.size() < count)
    prose.push_back(words[static_cast<size_t>(std::pow(words.size(), share(random))) - 1]);
  return prose;
}

}  // namespace

int main() {
  bench::Group group("spelling");
  const Words words = PlainWords();
  SaveFile(JoinPath(TempFolder(), "American.adm"), CompileDictionary(words, {"American English", 1033}));
  TProofSpell3Base spell(nullptr);
  spell.SetConfigStorage(csNone);
  spell.ConfigDictionaryDir.Put(0, TempFolder());
  spell.SetSuggestionsLearningDict(JoinPath(TempFolder(), "learned.adl"));
  spell.SetKeepDictionariesActive(true);

  const std::unordered_set<std::string> set(words.begin(), words.end());
  const Words prose = Prose(words, 1'000'000);
  const auto look_up = [&](size_t count) {
    for (size_t i = 0; i < count; ++i) bench::Keep(set.count(prose[i % prose.size()]));
  };
  std::string text;
  for (const std::string& word : prose) text += word + ", ";
  group.Ratio(
      "checking a million words / looking them up", 20, [&] { look_up(prose.size()); },
      [&] { spell.CheckString(text); });

  constexpr size_t kSlips = 200;
  Words slips(words.begin(), words.begin() + kSlips);
  for (std::string& slip : slips) slip.insert(slip.size() / 2, 1, 'e');
  group.Ratio(
      "suggestions for a word / 30,000 look-ups", 1, [&] { look_up(kSlips * 30'000); },
      [&] {
        for (const std::string& slip : slips) bench::Keep(spell.BuildSuggestions(slip, -1).size());
      });
  return group.Finish();
}
