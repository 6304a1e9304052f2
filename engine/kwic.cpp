#include "engine/kwic.h"

#include <algorithm>
#include <cstdlib>
#include <tuple>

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

// No word holds a blank, so "bus stop" can only mean the phrase bus_stop. The signs between words that were copied
// from a text are passed over as they are there.
std::string TypedEntry(const std::string& typed, const WordRules& rules) {
  const std::string words = typed.find_first_of("*?_") == typed.npos ? rules.EntryFor(typed) : "";
  return words.empty() ? rules.Entry(AsPhrase(typed)) : words;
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

// On one line, with the signs between its words.
std::string AsWritten(std::string_view text) {
  std::string result = ReplaceText(std::string(text), "\r\n", " ");
  std::replace_if(
      result.begin(), result.end(), [](char c) { return IsBlankChar(c); }, ' ');
  std::erase(result, kSoftHyphen);
  return result;
}

// Between the words of a phrase may stand another sign than the blank of the row.
std::string WithBlanks(std::string_view text) {
  std::string result(text);
  std::replace_if(
      result.begin(), result.end(), [](char c) { return !IsCharAlpha(c) && !IsDigit(c); }, ' ');
  return result;
}

// How many characters around the keyword at that place are those of the row.
std::ptrdiff_t SharedContext(const KwicRow& row, std::string_view text, size_t position) {
  const std::string_view before = TrimBlanks(text.substr(0, position));
  const std::string_view after = TrimBlanks(text.substr(position + row.Keyword.size()));
  const auto left = std::mismatch(row.Left.rbegin(), row.Left.rend(), before.rbegin(), before.rend()).first;
  const auto right = std::mismatch(row.Right.begin(), row.Right.end(), after.begin(), after.end()).first;
  return (left - row.Left.rbegin()) + (right - row.Right.begin());
}

void MarkBlanks(KwicRow& row, std::string_view text) {
  constexpr std::string_view kLeftOut = "[...]";
  const std::size_t begin = row.Position, end = begin + row.Length;
  row.BlankBefore = row.Left.ends_with(kLeftOut) || (begin > 0 && IsBlankChar(text[begin - 1]));
  row.BlankAfter = row.Right.starts_with(kLeftOut) || (end < text.size() && IsBlankChar(text[end]));
  // The blank of a line end is in the context.
  if (row.Left.ends_with(' ')) row.BlankBefore = false;
  if (row.Right.starts_with(' ')) row.BlankAfter = false;
}

}  // namespace

// The same letters may stand elsewhere too, so the context decides, and among equals the nearest.
std::optional<int> PositionIn(std::string_view text, const KwicRow& row) {
  if (std::ssize(row.Keyword) != row.Length) {  // it goes over a line end or a soft hyphen: is it there still?
    const std::string_view there = text.substr(std::min<size_t>(row.Position, text.size()), row.Length);
    const bool same_ends = there.starts_with(row.Keyword.front()) && there.ends_with(row.Keyword.back());
    return same_ends ? std::optional(row.Position) : std::nullopt;
  }
  const std::string searched = WithBlanks(text), keyword = WithBlanks(row.Keyword);
  std::optional<std::tuple<std::ptrdiff_t, int, int>> best;  // shared context, nearness, position
  for (size_t at = searched.find(keyword); at != searched.npos; at = searched.find(keyword, at + 1)) {
    const int position = static_cast<int>(at);
    best = std::max(best, std::optional(std::tuple(SharedContext(row, text, at), -std::abs(position - row.Position),
                                                   position)));
  }
  return best ? std::optional(std::get<2>(*best)) : std::nullopt;
}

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
  const std::string keyword_text = typed ? TypedEntry(options.KWICWord, rules) : rules.Fold(options.KWICWord);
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
      const OwnPassages text(cases.Text(t));  // the window may use the table meanwhile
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
                        LeftContext(text, begin, memo, options, rules), WordsAsWritten(text.text, found),
                        RightContext(text, end, memo, options, rules), values, moments});
        MarkBlanks(rows.back(), text.text);
        rows.back().Written = AsWritten(std::string_view(text.text).substr(begin, end - begin));
      }
    }
  }
  StopPressed = progress.Stopped();
  return rows;
}

}  // namespace quillbox
