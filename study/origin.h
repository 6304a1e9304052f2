#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/case_filter.h"
#include "engine/options.h"
#include "engine/silent_cases.h"
#include "platform/base/numbers.h"

namespace quillbox {
class Engine;
}

namespace quillbox::study {

// Who is told what a result stands on.
enum class Reader {
  Table,    // whoever has a saved or printed table, a report or a listing: everything, each line behind a line end
  Picture,  // whoever sees a chart or a map: what narrows its cases, in lines
  Program,  // a program that reads a file: only, behind a line end, that the result is not complete
  StatusLine,  // the user, behind what a page says of its result
  CasesLine,   // the same, below all pages: the cases that a result now has
};

// What a count has found about the word lists.
struct ListRemarks {
  int without_effect = 0;  // entries
  bool changed = false;    // those that the study shares with others, since its last session
  std::string text;        // names them and all else, each paragraph behind an empty line
  std::vector<std::string> excluded_categories = {};  // through their names; among those without effect
};

// What a result stands on. It is made with the result (Study::OriginNow), which hands it to whatever shows, saves,
// prints or draws it. A fact that is to be said beside results is a member here, and For has the words for it.
struct Origin {
  std::vector<std::string> text_variables, other_variables;
  std::string dictionary;                 // its file, without the folder
  std::vector<std::string> absent_lists;  // that she wants; also those that she has refused to open
  CaseFilter filter;
  int sample = 0;  // one out of so many cases; 0: no sample
  CodedSegments segments;
  std::vector<std::string> gone_codes;  // of these; no text has them any more
  int cases = 0;                        // that pass the filter
  std::map<std::string, int> unknown;   // how many of them lack a value that the filter asks for
  std::optional<int> cases_read;        // none before a pass
  SilentCases silent;
  bool compares_texts = false;  // so the silent cases of each one matter
  ListRemarks word_lists;
  int revision = 0;     // of the study
  std::string stopped;  // "Stopped after 12 of 200 cases"; empty: the result is whole

  void Add(const Engine& pass, int count);  // what it has found in so many cases
  void StopAfter(int count) { stopped = Format("Stopped after %d of %d cases", {count, cases}); }

  // `revision_now` of the study tells people who have a table that it has changed since.
  std::string For(Reader reader, std::optional<int> revision_now = {}) const;
  std::string LeftOutText() const;  // "3 have no AGE, 1 more has no PARTY"

 private:
  std::string CasesText() const;
  std::string SilentText() const;
  std::string WordListsText() const;
};

}  // namespace quillbox::study
