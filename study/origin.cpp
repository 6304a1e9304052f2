#include "study/origin.h"

#include <algorithm>

#include "engine/engine.h"
#include "platform/base/ansi.h"
#include "platform/base/counted.h"
#include "platform/base/numbers.h"
#include "study/data/filter_condition.h"

namespace quillbox::study {

std::string Origin::LeftOutText() const {
  std::string text;
  for (size_t i = 0; i < silent.left_out.size(); ++i)
    if (const int count = silent.left_out[i]; count > 0)
      text += (text.empty() ? IntToStr(count) : Format(", %d more", {count})) +
              (count == 1 ? " has no " : " have no ") + other_variables[i];
  return text;
}

// "38 of 42 (3 have no AGE, 1 more has no PARTY); the filter lets 2 without INCOME pass"
std::string Origin::CasesText() const {
  const std::string left_out = LeftOutText();
  std::vector<std::string> passing;
  for (const auto& [variable, count] : unknown)
    if (count > 0) passing.push_back(Format("%d without %s", {count, variable}));
  return (cases_read.value_or(cases) < cases ? Format("%d of ", {*cases_read}) : "") + IntToStr(cases) +
         (left_out.empty() ? "" : " (" + left_out + ")") +
         (passing.empty() ? "" : "; the filter lets " + Listed(passing) + " pass");
}

// "12 without words in LIKES, 20 in CHANGES"
std::string Origin::SilentText() const {
  std::vector<std::string> silences;
  const auto add = [&](int count, const std::string& texts) {
    if (count > 0)
      silences.push_back(Format(silences.empty() ? "%d without words in %s" : "%d in %s", {count, texts}));
  };
  if (!compares_texts) add(silent.without_words, Listed(text_variables));
  for (size_t i = 0; compares_texts && i < silent.in_text.size(); ++i) add(silent.in_text[i], text_variables[i]);
  return Listed(silences);
}

std::string Origin::WordListsText() const {
  if (word_lists.text.empty()) return "";
  const std::vector<std::string>& excluded = word_lists.excluded_categories;
  const std::string left_out =
      excluded.empty()       ? ""
      : excluded.size() == 1 ? ".  " + excluded[0] + " is left out: its name is on the exclusion list"
                             : ".  " + SomeOf(excluded, 5) + " are left out: their names are on the exclusion list";
  std::vector<std::string> remarks;
  if (word_lists.changed) remarks.push_back("Exclusion list or stemming changed since the last session");
  if (const int entries = word_lists.without_effect - static_cast<int>(excluded.size()); entries > 0)
    remarks.push_back(entries == 1 ? "1 entry has no effect" : Format("%d entries have no effect", {entries}));
  if (remarks.empty() && !excluded.empty()) return left_out + ".  See \"Statistics...\"";
  if (remarks.empty()) remarks.push_back("There are remarks on the word lists");
  return left_out + ".  " + Listed(remarks) + ": see \"Statistics...\"";
}

void Origin::Add(const Engine& pass, int count) {
  cases_read = count;
  silent = pass.Silent;
  if (sample > 0 || pass.StopPressed) std::ranges::fill(silent.left_out, 0);  // it has not looked at all cases
  if (pass.StopPressed) StopAfter(count);
}

std::string Origin::For(Reader reader, std::optional<int> revision_now) const {
  const std::string filter_text = filter.FilterActive ? "Filter: " + FilterText(filter) : "",
                    silence = SilentText();
  const std::string absent =
      absent_lists.empty() ? "" : "Without " + Listed(absent_lists) + " (missing or refused)";
  if (reader == Reader::CasesLine)
    return filter_text + (filter_text.empty() ? "" : "   ") + "Number of cases: " + CasesText() +
           (sample > 0 ? Format("   Sample: 1 out of %d", {sample}) : "");
  const auto is_asked_for = [&](const std::string& text) {
    return AnsiUpperCase(filter_text).find("EMPTY(" + AnsiUpperCase(text) + ")") != std::string::npos;
  };
  if (reader == Reader::StatusLine)
    // A narrow window cuts off the end, so what changes the figures comes first.
    return (absent.empty() ? "" : ".  " + absent) +
           (gone_codes.empty() ? "" : ".  No text has the code " + Listed(gone_codes)) + WordListsText() +
           (silence.empty() ? "" : ".  " + Counted(*cases_read, "case") + ", " + silence) +
           (silence.empty() || std::ranges::all_of(text_variables, is_asked_for)
                ? ""
                : ". Filter NOT EMPTY(...) leaves out the empty ones");
  if (reader == Reader::Program) return stopped.empty() ? "" : "\r\n" + stopped;

  std::string text;
  const auto add = [&](bool said, const std::string& line) {
    if (said) text += "\r\n" + line;
  };
  const bool all = reader == Reader::Table;
  add(all && !text_variables.empty(),
      (text_variables.size() == 1 ? "Text variable: " : "Text variables: ") + Listed(text_variables));
  add(all && !dictionary.empty(), "Dictionary: " + dictionary);
  add(all && !absent.empty(), absent);
  add(filter.FilterActive, filter_text);
  add(sample > 0, Format("Random sample of the cases: 1 out of %d", {sample}));
  add(segments.Mode != CodesMode::AllText,
      (segments.Mode == CodesMode::OnlyCodes ? "Only coded segments: " : "Without coded segments: ") +
          Listed(segments.Codes));
  add(all && cases_read, "Number of cases: " + CasesText() + (silence.empty() ? "" : "; " + silence));
  add(!stopped.empty(), stopped);
  add(all && revision_now.value_or(revision) != revision, "Out of date: the study has changed since");
  return reader == Reader::Picture && !text.empty() ? text.substr(2) : text;
}

}  // namespace quillbox::study
