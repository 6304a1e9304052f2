#include "study/origin.h"

#include <algorithm>

#include "engine/engine.h"
#include "platform/base/counted.h"
#include "platform/base/numbers.h"
#include "study/data/filter_condition.h"

namespace quillbox::study {

std::vector<std::string> Origin::Narrowing() const {
  std::vector<std::string> lines;
  if (filter.FilterActive) lines.push_back("Filter: " + FilterText(filter));
  if (sample > 0) lines.push_back(Format("Random sample of the cases: 1 out of %d", {sample}));
  if (segments.Mode == CodesMode::AllText) return lines;
  lines.push_back((segments.Mode == CodesMode::OnlyCodes ? "Only coded segments: " : "Without coded segments: ") +
                  Listed(segments.Codes));
  if (filter.SearchesWholeTexts()) lines.emplace_back("The condition of the filter has searched the whole texts");
  return lines;
}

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

std::string Origin::AbsentText() const {
  return absent_lists.empty() ? "" : "Without " + Listed(absent_lists) + " (missing or refused)";
}

// A random sample has not looked at all cases. Who passes the filter without a value may be left out for that.
void Origin::Add(const Engine& pass, int count, const std::vector<std::string>& other_variables) {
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
  std::vector<std::string> lines;
  switch (reader) {
    case Reader::Table:
      if (!text_variables.empty())
        lines.push_back((text_variables.size() == 1 ? "Text variable: " : "Text variables: ") +
                        Listed(text_variables));
      if (!dictionary.empty()) lines.push_back("Dictionary: " + dictionary);
      if (!absent_lists.empty()) lines.push_back(AbsentText());
      for (std::string& line : Narrowing()) lines.push_back(std::move(line));
      if (cases_read)
        lines.push_back("Number of cases: " + CasesText() + (SilentText().empty() ? "" : "; " + SilentText()));
      if (!stopped.empty()) lines.push_back(stopped);
      if (revision_now.value_or(revision) != revision)
        lines.emplace_back("Out of date: the study has changed since");
      break;
    case Reader::Program:
      if (!stopped.empty()) lines.push_back(stopped);
      break;
    case Reader::Picture: {
      std::string text;
      lines = Narrowing();
      if (!stopped.empty()) lines.push_back(stopped);
      for (const std::string& line : lines) text += (text.empty() ? "" : "\r\n") + line;
      return text;
    }
    case Reader::StatusLine: {
      std::string filter_text;
      for (const Silent& group : silent)
        for (const std::string& text : group.texts)
          if (group.empty > 0)
            filter_text += (filter_text.empty() ? ". Filter NOT EMPTY("
                            : silent.size() > 1 ? " AND NOT EMPTY("
                                                : " OR NOT EMPTY(") +
                           text + ")";
      if (!filter_text.empty()) filter_text += " leaves out the empty ones";
      return (absent_lists.empty() ? "" : ".  " + AbsentText()) +
             (SilentText().empty()
                  ? ""
                  : ".  " + Counted(cases_read.value_or(0), "case") + ", " + SilentText() + filter_text);
    }
    case Reader::CasesLine:
      return (filter.FilterActive ? "Filter: " + FilterText(filter) + "   " : "") +
             "Number of cases: " + CasesText() + (sample > 0 ? Format("   Sample: 1 out of %d", {sample}) : "");
  }
  std::string text;
  for (const std::string& line : lines) text += "\r\n" + line;
  return text;
}

bool Origin::OnlyEmptyTexts() const {
  return cases_read.value_or(0) > 0 && !silent.empty() && silent[0].empty == *cases_read;
}

}  // namespace quillbox::study
