#include "engine/kwic.h"

#include "engine/case_walk.h"
#include "engine/lemmatizer.h"
#include "engine/run.h"
#include "engine/text_functions.h"
#include "engine/word_meanings.h"
#include "platform/base/ansi.h"

namespace quillbox {

namespace {

std::string WordsAsWritten(std::string_view text, std::span<const TextWord> words) {
  std::string result;
  for (const TextWord& word : words) (result += result.empty() ? "" : " ") += text.substr(word.begin, word.length);
  std::erase(result, kSoftHyphen);
  return result;
}

// No word holds a blank, so "bus stop" can only mean the phrase bus_stop.
std::string AsEntry(std::string_view typed) {
  return ReplaceText(ReplaceText(std::string(TrimBlanks(typed)), "  ", " "), " ", "_");
}

void ReadValues(CaseSource& cases, std::vector<std::string>& labels, std::vector<std::optional<double>>& moments) {
  for (int v = 0; v < cases.OtherVariableCount(); ++v) {
    labels.push_back(cases.ValueLabel(v, cases.Value(v)));
    const std::optional<double> moment = cases.Moment(v);
    if (!moment) continue;
    moments.resize(v);
    moments.push_back(moment);
  }
}

}  // namespace

std::vector<KwicRow> Engine::BuildKwicList(CaseSource& cases, TProgress& progress) {
  std::vector<KwicRow> rows;
  Run run(*this, progress);
  if (!run.Granted() || Options.KWICWord.empty()) return rows;

  // A keyword of the lists occurs where the count added to it. The user's own word
  // is a dictionary of one entry, and nothing else of the options stands in its way.
  EngineOptions options = Options;
  std::unique_ptr<TLemmatizer> lemmatizer;
  TS_StringList own_entry;
  const bool typed = options.KWICList == KwicSource::UserDefined;
  const WordRules rules(options);
  const std::string keyword_text = typed ? rules.Entry(AsEntry(options.KWICWord)) : rules.Fold(options.KWICWord);
  if (typed) {
    options.ExclusionActive = options.ExcludeCName = false;
    options.SubstitutionActive = options.UncodedInfo = true;
    own_entry.SetCategory(own_entry.Add(keyword_text), keyword_text);
    own_entry.SetSorted(true);
  } else {
    lemmatizer = MakeLemmatizer();
  }
  WordTable words;
  WordMeanings meanings(options, rules, ExclusionList, own_entry.Empty() ? WordCategoryList : own_entry, words,
                        lemmatizer.get());
  const WordTable::Id keyword = words.Add(keyword_text);

  TextReader reader(rules, words);
  CaseWalk walk(cases, options, sample_seed_, progress);
  while (walk.Next()) {
    if (walk.TimeToReport()) progress.Status("Case #" + IntToStr(cases.Position()));
    reader.StartCase();
    std::vector<std::string> values;
    std::vector<std::optional<double>> moments;
    for (int t = 0; t < cases.TextVariableCount() && !progress.Stopped(); ++t) {
      const std::string text(cases.Text(t));  // the window may use the table meanwhile
      const std::span<const TextWord> text_words = reader.Read(text);
      for (std::size_t i = 0; i < text_words.size(); ++i) {
        if (text_words[i].length == 0) continue;
        const WordMeanings::Meaning meaning = meanings.Of(text_words.subspan(i));
        const auto found = text_words.subspan(i, meaning.length);
        i += meaning.length - 1;
        if (!meanings.CountsFor(meaning, keyword)) continue;
        if (progress.Stopped()) break;

        if (values.empty()) ReadValues(cases, values, moments);
        const std::size_t begin = found.front().begin, end = found.back().begin + found.back().length;
        const bool memo = cases.IsMemo(t);
        rows.push_back({cases.RecordNumber(), t, static_cast<int>(begin), static_cast<int>(end - begin),
                        LeftContext(std::string_view(text).substr(0, begin), memo, options, rules),
                        WordsAsWritten(text, found),
                        RightContext(std::string_view(text).substr(end), memo, options, rules), values, moments});
      }
    }
  }
  StopPressed = progress.Stopped();
  return rows;
}

}  // namespace quillbox
