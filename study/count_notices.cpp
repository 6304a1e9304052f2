// What a count brings to light about the word lists.
#include <algorithm>

#include "engine/dictionary.h"
#include "engine/fate_reader.h"
#include "platform/base/ansi.h"
#include "platform/base/counted.h"
#include "platform/base/files.h"
#include "platform/base/text_tools.h"
#include "study/study.h"
#include "study/words/counted_entries.h"
#include "study/words/elided_words.h"
#include "study/words/word_file_slips.h"

namespace quillbox::study {
namespace {

// Without those that stand for nothing here, for want of their letters.
CountedLists::Lines WordsOf(const std::vector<std::string>& lines) {
  CountedLists::Lines words(lines.begin(), lines.end());
  std::erase_if(words, [](const std::string& word) { return word.find(kStandInOfTexts) != word.npos; });
  return words;
}

CountedLists::Lines SumOf(WordFiles& files) {
  std::string text;
  for (WordFile* file : {&files.Dictionary(), &files.ExclusionList()})
    for (const std::string& line : file->Lines()) text.append(line).append("\n");
  return {IntToStr(WordTable::Hash(text))};
}

}  // namespace

void Study::TellOfCount() {
  if (count_->Stopped() || CountIsOutdated()) return;
  const EngineOptions& options = count_->Options();
  if (options.ExclusionActive) TellOfExclusionList();
  if (options.StemmingActive) TellOfExceptions();

  WordFileSlips slips = FindSlips(Dictionary(), options_.CanSelect, *count_);
  Told::Things keys;
  for (const WordFileSlip& slip : slips) keys.insert(slip.Key());
  // While the lists are the same, what is no slip now may be one again with other options.
  if (options.SubstitutionActive && counted_lists_.Replace(CountedLists::Sum, SumOf(words_)).Any())
    told_.Ended(Told::EntryWithoutEffect, [&](const std::string& key) { return !keys.contains(key); });
  std::erase_if(slips, [&](const auto& slip) { return !told_.IsNews(Told::EntryWithoutEffect, slip.Key()); });
  if (!slips.empty()) Notice(TextOf(slips, options));

  ElidedWords elided = FindElidedWords(*count_);
  if (options.SubstitutionActive) elided.words = told_.News(Told::ElidedWord, elided.words);
  if (!elided.words.empty()) Notice(TextOf(elided, *count_));
  std::string names;
  for (const std::string& row : RowsOfNamesAlone(Dictionary().Tree(), *count_))
    if (told_.IsNews(Told::RowOfNameAlone, row))
      names += (names.empty() ? "" : "\r\n") + Format("%s counts only the word \"%s\".", {row, AnsiLowerCase(row)});
  if (!names.empty()) Notice(names);
}

// Others may change it, and it may stay behind when the study is passed on.
void Study::TellOfExclusionList() {
  CountedLists::Difference news =
      counted_lists_.Replace(CountedLists::ExclusionList, WordsOf(ExclusionList().Lines()));
  for (std::vector<std::string>* words : {&news.gone, &news.come})
    std::erase_if(*words, [this](const std::string& word) { return !count_->TextsHold(word); });
  if (!news.gone.empty())
    Notice(
        Format("This study was last counted without %s. Your exclusion list lacks them, so they count "
               "now.\r\n\r\nAdd them "
               "on the page \"Dictionaries\", or ask whoever has passed the study on to you for the list.",
               {SomeOf(news.gone, 60)}));
  if (!news.come.empty())
    Notice(Format("This study was last counted with %s. The exclusion list \"%s\" leaves them out by now.",
                  {SomeOf(news.come, 60), ExclusionList().Name()}));
}

// They belong to her account, so a study that is passed on leaves them behind.
void Study::TellOfExceptions() {
  const std::string name = count_->Options().StemmingList + ".lex", file = ResourceFile("Proof/" + name);
  CountedLists::Lines now;
  if (FileExists(file))
    ForEachLine(TextOfFile(ReadSmallFile(file)),
                [&](std::string_view line) { now.insert(name + " " + std::string(line)); });
  std::vector<std::string> gone;
  for (const std::string& line : counted_lists_.Replace(CountedLists::StemmingExceptions, now).gone)
    if (line.starts_with(name + " ")) gone.push_back(line.substr(name.size() + 1));
  std::erase_if(gone,
                [this](const std::string& line) { return !count_->TextsHold(line.substr(0, line.find('='))); });
  if (gone.empty()) return;
  Notice(Format(
      "Exceptions of stemming that the last count of this study had are no longer there: %s.\r\n\r\nIf you have "
      "the study from somebody else, ask for the file \"%s\", put it into \"%s\", and count again.",
      {SomeOf(gone), name, ExtractFileDir(file)}));
}

void Study::WordsEdited(WordFile& file, const std::vector<std::string>& lines_before) {
  if (&file == &ExclusionList())
    counted_lists_.Follow(CountedLists::ExclusionList, WordsOf(lines_before), WordsOf(file.Lines()));
}

void Study::KnowsOf(Slip slip, const std::string& entry) {
  told_.IsNews(Told::EntryWithoutEffect, WordFileSlip{slip, entry, {}}.Key());
}

std::vector<EntryFate> Study::FatesOf(const std::vector<std::string>& words) {
  EngineOptions options = words_.InOptions(options_);
  options.SubstitutionActive = true;
  TS_StringList exclusion, entries;
  LoadExclusionList(options, exclusion);
  for (const std::string& word : words) entries.Add(word);
  entries.SetSorted(true);
  FateReader reader(options, exclusion, entries);
  std::vector<EntryFate> fates;
  for (const std::string& word : words) fates.push_back(reader.OfEntry(entries.IndexOf(word)));
  return fates;
}

int Study::AddToExclusionList(const std::vector<std::string>& entries, ExcludedAs kind) {
  std::vector<std::string> words;
  for (const std::string& entry : entries) {
    const ResultRow row = count_->Row(entry);
    words.push_back(kind == ExcludedAs::Words ? entry : row.name);
    if (kind == ExcludedAs::Rows && row.is_category) KnowsOf(Slip::CategoryIsExcluded, entry);
  }
  if (kind == ExcludedAs::Rows)
    for (const std::string& entry : count_->EntriesLostTo(words)) KnowsOf(Slip::WordIsExcluded, entry);
  const int added = words_.Exclude(words);
  if (ExclusionList().IsOpen()) ChangeOptions([](Options& options) { options.ExclusionActive = true; });
  return added;
}

}  // namespace quillbox::study
