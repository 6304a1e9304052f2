// What a study tells of its dictionary and exclusion list, and what its user knows without that.
#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/counted.h"
#include "platform/base/files.h"
#include "platform/base/text_tools.h"
#include "study/study.h"
#include "study/words/category_tree.h"
#include "study/words/counted_entries.h"
#include "study/words/elided_words.h"
#include "study/words/word_file_slips.h"

namespace quillbox::study {
namespace {

constexpr const char* kNamesAlone =
    "These rows hold only the word itself, not the whole category of that name: %s.\r\n\r\n"
    "At category level %d what belongs to the category stands in other rows. To leave these out, tick "
    "\"Exclude words equal to category names from categories\" on the page \"Dictionaries\".";

std::string KeyOfSlip(Slip slip, const std::string& name) { return IntToStr(static_cast<int>(slip)) + name; }

// Without those that stand for nothing here, for want of their letters.
Told::Things WordsOf(const std::vector<std::string>& lines) {
  Told::Things words(lines.begin(), lines.end());
  std::erase_if(words, [](const std::string& word) { return word.find(kStandInOfTexts) != word.npos; });
  return words;
}

}  // namespace

void Study::CategoryMade(const std::string& name) {
  told_.IsNews(Told::EntryWithoutEffect, KeyOfSlip(Slip::NoWeight, name));
}

void Study::TellOfSlips() {
  ForgetMendedSlips();
  WordFileSlips slips = FindSlips(Dictionary(), ExclusionList(), options_, *count_);
  std::erase_if(slips, [&](const auto& slip) {
    return !told_.IsNews(Told::EntryWithoutEffect, KeyOfSlip(slip.first, slip.second));
  });
  ElidedWords elided = FindElidedWords(*count_);
  if (options_.SubstitutionActive) elided.words = told_.News(Told::ElidedWord, elided.words);
  std::vector<std::string> names = RowsOfNamesAlone(Dictionary().Tree(), *count_);
  std::erase_if(names, [&](const std::string& row) { return !told_.IsNews(Told::RowOfNameAlone, row); });
  std::string text = TextOf(slips);
  const auto add = [&](const std::string& paragraph) { text += (text.empty() ? "" : "\r\n\r\n") + paragraph; };
  if (!elided.words.empty()) add(TextOf(elided, *count_));
  if (!names.empty()) add(Format(kNamesAlone, {SomeOf(names), count_->Options().IncludeLevel}));
  if (!text.empty()) Notice(text);
}

void Study::ForgetMendedSlips() {
  for (const WordFile* file : {&Dictionary(), &ExclusionList()})
    if (!file->IsOpen() && !file->Name().empty()) return;  // it may only be away
  std::optional<MendedSlips> mended;
  told_.Ended(Told::EntryWithoutEffect, [&](const std::string& slip) {
    if (!mended) mended.emplace(Dictionary().Tree(), ExclusionList(), options_);
    return mended->Contains(static_cast<Slip>(slip[0] - '0'), slip.substr(1));
  });
}

// Other studies may use it too.
void Study::TellOfExclusionList() {
  if (!count_->Options().ExclusionActive || CountIsOutdated()) return;
  const Told::Things words = WordsOf(ExclusionList().Lines());
  const bool first_count = !told_.Knows(Told::WordIsLeftOut);
  const Told::Things before = told_.Known(Told::WordIsLeftOut), come = told_.News(Told::WordIsLeftOut, words);
  std::vector<std::string> gone;
  std::ranges::set_difference(before, words, std::back_inserter(gone));
  if (first_count || (come.empty() && gone.empty())) return;
  const std::string& name = ExclusionList().Name();
  Notice(
      Format("The exclusion list \"%s\" has been changed elsewhere since the last count of this study.", {name}) +
      (come.empty() ? "" : "\r\n\r\nNo longer counted: " + SomeOf({come.begin(), come.end()})) +
      (gone.empty() ? "" : "\r\n\r\nCounted again: " + SomeOf(gone)) +
      (name == DefaultExclusionList() ? "\r\n\r\nAll studies without a list of their own use it. \"Save as...\" on "
                                        "the page \"Dictionaries\" gives this one its own."
                                      : ""));
}

// They belong to her account, so a study that is passed on leaves them behind.
void Study::TellOfGoneExceptions() {
  const EngineOptions& options = count_->Options();
  if (!options.StemmingActive || CountIsOutdated()) return;
  const std::string name = options.StemmingList + ".lex", file = ResourceFile("Proof/" + name);
  Told::Things now;
  if (FileExists(file))
    ForEachLine(TextOfFile(ReadSmallFile(file)),
                [&](std::string_view line) { now.insert(name + " " + std::string(line)); });
  std::vector<std::string> gone;
  for (const std::string& line : told_.Known(Told::HasBaseForm))
    if (line.starts_with(name + " ") && !now.contains(line)) gone.push_back(line.substr(name.size() + 1));
  told_.News(Told::HasBaseForm, now);
  if (gone.empty()) return;
  Notice(Format(
      "Exceptions of stemming that the last count of this study had are no longer there: %s.\r\n\r\nIf you have "
      "the study from somebody else, ask for the file \"%s\", put it into \"%s\", and count again.",
      {SomeOf(gone), name, ExtractFileDir(file)}));
}

// What she has changed herself is no news.
void Study::KnowsEditOf(WordFile& file, const std::vector<std::string>& lines_before) {
  ForgetMendedSlips();
  if (&file != &ExclusionList() || !told_.Knows(Told::WordIsLeftOut)) return;
  const Told::Things before = WordsOf(lines_before), after = WordsOf(file.Lines());
  told_.Ended(Told::WordIsLeftOut,
              [&](const std::string& word) { return before.contains(word) && !after.contains(word); });
  for (const std::string& word : after)
    if (!before.contains(word)) told_.IsNews(Told::WordIsLeftOut, word);
}

// That a category or an entry of the dictionary no longer counts is what she wants, if it is what the row was.
void Study::RowIsExcluded(const std::string& row) {
  const TS_StringList& entries = count_->WordCategoryList();
  for (int i = 0; i < entries.GetCount(); ++i) {
    if (entries.GetCategory(i) != row) continue;
    told_.IsNews(Told::EntryWithoutEffect, KeyOfSlip(Slip::CategoryIsExcluded, row));
    if (entries.Text(i) != row) continue;
    for (const outline::TOutlineNodePlus* word : WordsNamed(Dictionary().Tree(), {row}, options_))
      told_.IsNews(Told::EntryWithoutEffect, KeyOfSlip(Slip::WordIsExcluded, NameOf(*word)));
  }
}

}  // namespace quillbox::study
