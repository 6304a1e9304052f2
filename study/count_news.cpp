#include "study/count_news.h"

#include "engine/lemmatizer.h"
#include "platform/base/ansi.h"
#include "platform/base/counted.h"
#include "platform/base/files.h"
#include "platform/base/text_tools.h"
#include "study/words/counted_entries.h"
#include "study/words/elided_words.h"

namespace quillbox::study {
namespace {

Told::Lines SumOf(WordFiles& files) {
  std::string text;
  for (WordFile* file : {&files.Dictionary(), &files.ExclusionList()})
    for (const std::string& line : file->Lines()) text.append(line).append("\n");
  return {IntToStr(WordTable::Hash(text))};
}

}  // namespace

std::string CountNews::Of(const Count& count, WordFiles& words, bool checked_only) {
  news_.clear();
  if (count.Options().ExclusionActive) AboutExclusionList(count, words.ExclusionList());
  if (count.Options().StemmingActive) AboutExceptions(count);
  AboutEntries(count, words, checked_only);
  if (count.Options().SubstitutionActive) AboutOtherWords(count, words.Dictionary());
  return news_;
}

void CountNews::Add(const std::string& paragraph) { news_ += (news_.empty() ? "" : "\r\n\r\n") + paragraph; }

void CountNews::AboutEntries(const Count& count, WordFiles& words, bool checked_only) {
  WordFileSlips slips = FindSlips(words.Dictionary(), checked_only, count);
  Told::Things keys;
  for (const WordFileSlip& slip : slips) keys.insert(slip.Key());
  // While the lists are the same, what is no slip now may be one again with other options.
  if (count.Options().SubstitutionActive && !told_.Replace(Told::WordListsCounted, SumOf(words)).come.empty())
    told_.Ended(Told::EntryWithoutEffect, [&](const std::string& key) { return !keys.contains(key); });
  std::erase_if(slips, [&](const auto& slip) { return !told_.IsNews(Told::EntryWithoutEffect, slip.Key()); });
  if (!slips.empty()) Add(TextOf(slips));
}

// That count for less, or more, than one expects.
void CountNews::AboutOtherWords(const Count& count, WordFile& dictionary) {
  ElidedWords elided = FindElidedWords(count);
  elided.words = told_.News(Told::ElidedWord, {elided.words.begin(), elided.words.end()});
  if (!elided.words.empty()) Add(TextOf(elided, count));
  std::string names;
  for (const std::string& row : RowsOfNamesAlone(dictionary.Tree(), count))
    if (told_.IsNews(Told::RowOfNameAlone, row))
      names += (names.empty() ? "" : "\r\n") + Format("%s counts only the word \"%s\".", {row, AnsiLowerCase(row)});
  if (!names.empty()) Add(names);
  for (const auto& [row, paths] : RowsOfNamesakes(dictionary.Tree(), count))
    if (const std::string all = SomeOf({paths.begin(), paths.end()}); told_.IsNews(Told::RowOfNamesakes, all))
      Add(Format("%s adds up %s. \"Use full path as category name\" counts each on its own.", {row, all}));
}

// Others may change it, and it may stay behind when the study is passed on.
void CountNews::AboutExclusionList(const Count& count, WordFile& list) {
  Told::Difference news = told_.Replace(Told::ExclusionListCounted, list.Lines());
  for (std::vector<std::string>* words : {&news.gone, &news.come})
    std::erase_if(*words, [&](const std::string& word) { return !count.TextsHold(word); });
  if (!news.gone.empty())
    Add(
        Format("This study was last counted without %s. Your exclusion list lacks them, so they count now.\r\n\r\n"
               "Add them on the page \"Dictionaries\", or ask whoever has passed the study on to you for the list.",
               {SomeOf(news.gone, kMostToldOnce)}));
  for (const std::string& word : news.come) KnowsOf(Slip::WordIsExcluded, word);  // from this
  if (!news.come.empty())
    Add(Format("This study was last counted with %s. The exclusion list \"%s\" leaves them out by now.",
               {SomeOf(news.come, kMostToldOnce), list.Name()}));
}

// They belong to her account, so a study that is passed on leaves them behind.
void CountNews::AboutExceptions(const Count& count) {
  const std::string file = ExceptionsOfStemming(count.Options().StemmingList), name = ExtractFileName(file);
  Told::Lines now;
  if (FileExists(file))
    ForEachLine(TextOfFile(ReadSmallFile(file)),
                [&](std::string_view line) { now.push_back(name + " " + std::string(line)); });
  std::vector<std::string> gone;
  for (const std::string& line : told_.Replace(Told::StemmingExceptionsCounted, now).gone)
    if (line.starts_with(name + " ")) gone.push_back(line.substr(name.size() + 1));
  std::erase_if(gone, [&](const std::string& line) { return !count.TextsHold(line.substr(0, line.find('='))); });
  if (gone.empty()) return;
  Add(Format(
      "Exceptions of stemming that the last count of this study had are no longer there: %s.\r\n\r\nIf you have "
      "the study from somebody else, ask for the file \"%s\", put it into \"%s\", and count again.",
      {SomeOf(gone), name, ExtractFileDir(file)}));
}

void CountNews::KnowsOf(Slip slip, const std::string& entry) {
  told_.IsNews(Told::EntryWithoutEffect, WordFileSlip{slip, entry, {}}.Key());
}

}  // namespace quillbox::study
