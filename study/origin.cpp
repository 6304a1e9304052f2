#include "study/origin.h"

#include <algorithm>

#include "engine/engine.h"
#include "platform/base/counted.h"
#include "platform/base/numbers.h"
#include "study/data/filter_condition.h"

namespace quillbox::study {

std::string Origin::LackingText() const {
  std::string text;
  for (const auto& [variable, count] : lacking)
    text += (text.empty() ? IntToStr(count) : Format(", %d more", {count})) +
            (count == 1 ? " has no " : " have no ") + variable;
  return text;
}

// "42, 38 of them counted (3 have no AGE, 1 more has no PARTY)"
std::string Origin::CasesText() const {
  return IntToStr(cases) +
         (cases_read.value_or(cases) < cases ? Format(", %d of them counted", {*cases_read}) : "") +
         (lacking.empty() ? "" : " (" + LackingText() + ")");
}

// "12 without words in LIKES, CHANGES"
std::string Origin::SilentText() const {
  std::string text;
  for (const Silent& group : silent)
    if (group.without_words > 0)
      text += Format("%s%d without words", {text.empty() ? "" : ", ", group.without_words}) +
              (text_variables.size() > 1 ? " in " + Listed(group.texts) : "");
  return text;
}

std::string Origin::FilterOfEmptyTexts() const {
  std::string text;
  for (const Silent& group : silent)
    for (size_t i = 0; group.empty > 0 && i < group.texts.size(); ++i)
      text += (text.empty()        ? ". Filter "
               : silent.size() > 1 ? " AND "
                                   : " OR ") +
              ("NOT EMPTY(" + group.texts[i] + ")");
  return text.empty() ? "" : text + " leaves out the empty ones";
}

std::string Origin::WordListsText() const {
  const int entries = word_lists.without_effect;
  const std::string remark = entries == 0   ? "There are remarks on the word lists"
                             : entries == 1 ? "1 entry has no effect"
                                            : Format("%d entries have no effect", {entries});
  return (word_lists.text.empty() ? "" : ".  " + remark + ": see \"Statistics...\"") +
         (lists_changed && absent_lists.empty()
              ? ".  The exclusion list or the exceptions of stemming have changed since the last session"
              : "");
}

// A random sample has not looked at all cases. Who passes the filter without a value may be left out for that.
void Origin::Add(const Engine& pass, int count) {
  cases_read = count;
  silent = {{text_variables, pass.CasesWithoutWords, pass.EmptyCases}};
  if (pass.StopPressed) StopAfter(count);
  if (sample > 0) return;
  std::vector<Lacking> left_out;
  for (size_t i = 0; i < pass.CasesLeftOut.size(); ++i)
    if (pass.CasesLeftOut[i] > 0) left_out.push_back({other_variables[i], pass.CasesLeftOut[i]});
  for (Lacking& passing : lacking)
    if (std::ranges::find(other_variables, passing.variable) == other_variables.end())
      left_out.push_back(std::move(passing));
  lacking = std::move(left_out);
}

std::string Origin::For(Reader reader, std::optional<int> revision_now) const {
  const std::string filter_text = filter.FilterActive ? "Filter: " + FilterText(filter) : "",
                    silence = SilentText();
  const std::string absent =
      absent_lists.empty() ? "" : "Without " + Listed(absent_lists) + " (missing or refused)";
  if (reader == Reader::CasesLine)
    return filter_text + (filter_text.empty() ? "" : "   ") + "Number of cases: " + CasesText() +
           (sample > 0 ? Format("   Sample: 1 out of %d", {sample}) : "");
  if (reader == Reader::StatusLine)
    return (absent.empty() ? "" : ".  " + absent) +
           (silence.empty() ? "" : ".  " + Counted(*cases_read, "case") + ", " + silence + FilterOfEmptyTexts()) +
           (gone_codes.empty() ? "" : ".  No text has the code " + Listed(gone_codes)) + WordListsText();

  std::string text;
  const auto add = [&](bool said, const std::string& line) {
    if (said) text += "\r\n" + line;
  };
  const bool all = reader == Reader::Table, narrowing = reader != Reader::Program;
  const bool chosen = narrowing && segments.Mode != CodesMode::AllText;
  add(all && !text_variables.empty(),
      (text_variables.size() == 1 ? "Text variable: " : "Text variables: ") + Listed(text_variables));
  add(all && !dictionary.empty(), "Dictionary: " + dictionary);
  add(all && !absent.empty(), absent);
  add(narrowing && filter.FilterActive, filter_text);
  add(narrowing && sample > 0, Format("Random sample of the cases: 1 out of %d", {sample}));
  add(chosen, (segments.Mode == CodesMode::OnlyCodes ? "Only coded segments: " : "Without coded segments: ") +
                  Listed(segments.Codes));
  add(chosen && filter.SearchesWholeTexts(), "The condition of the filter has searched the whole texts");
  add(all && cases_read, "Number of cases: " + CasesText() + (silence.empty() ? "" : "; " + silence));
  add(!stopped.empty(), stopped);
  add(all && revision_now.value_or(revision) != revision, "Out of date: the study has changed since");
  return reader == Reader::Picture && !text.empty() ? text.substr(2) : text;
}

}  // namespace quillbox::study
