// What the user can do to the exclusion list.
#include <algorithm>

#include "dictionaries/typed_words.h"
#include "dictionaries/word_commands.h"
#include "engine/text_functions.h"
#include "platform/base/counted.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"

namespace quillbox {

using namespace outline;
using namespace study;

namespace {

// At the level of single words each is a category of its own.
bool HoldsOthers(const Count& count, const std::string& category) {
  const TS_StringList& entries = count.WordCategoryList();
  for (int i = 0; i < entries.GetCount(); ++i)
    if (entries.GetCategory(i) == category && entries.Text(i) != category) return true;
  return false;
}

}  // namespace

// A slip with all rows selected, or one line too high in the menu, would empty the results of many studies.
bool WordCommands::ConfirmExclusion(const std::vector<std::string>& rows) const {
  const CountPtr count = study_.LastCount();
  std::vector<std::string> categories, words;
  for (const std::string& row : rows) {
    const std::string& name = words.emplace_back(count->Row(row).name);  // which _PEOPLE shares with a category
    if (HoldsOthers(*count, name)) categories.push_back(name);
  }
  if (!categories.empty())
    return ConfirmLoss("Exclude whole categories? None of their words will be counted.\r\n\r\n" +
                       SomeOf(categories) +
                       "\r\n\r\nTo take words out of a category, choose \"Remove from categorization\".");
  std::vector<std::string> lost = count->EntriesLostTo(words);
  std::erase_if(lost, [&](const std::string& entry) {  // which is the row itself
    return count->Row(entry).is_category && std::ranges::find(rows, entry) != rows.end();
  });
  if (!lost.empty())
    return ConfirmLoss("These entries of the dictionary will count less:\r\n\r\n" + SomeOf(lost) +
                       "\r\n\r\nExclude " + SomeOf(words) + " all the same?");
  return rows.size() <= kMostUnasked || ConfirmLoss(Format("Exclude these %d words?", {rows.size()}));
}

bool WordCommands::Exclude(const std::vector<std::string>& words) {
  if (!HaveOpen(study_.ExclusionList(), "exclusion list")) return false;
  const int revision = study_.Revision();
  const int added = study_.AddToExclusionList(words);
  const std::string& list = study_.ExclusionList().Name();
  workbench_.ShowStatusText(
      (added == 1 && words.size() == 1 ? study_.LastCount()->Row(words[0]).name + " is" : IntToStr(added)) +
      " new in the exclusion list " + ExtractFileName(list) +
      (list == DefaultExclusionList() ? ", which all studies without one of their own use" : ""));
  return study_.Revision() != revision;
}

std::string WordCommands::AskForExclusionWords() {
  std::string text;
  std::string typed;
  for (bool read = false; !read;) {
    if (!InputQuery("Exclusion list", "Words that are not to be counted, parted by blanks or commas:", text))
      return {};
    try {
      typed = ReadTypedWords(text, study_.GetOptions());
      read = true;
    } catch (const EAbort&) {  // she wants to write it otherwise
    }
  }
  if (typed.empty()) return {};
  TStringList words;
  SplitOnBlanks(typed, words);
  std::vector<std::string> entries;
  for (int i = 0; i < words.GetCount(); ++i) entries.push_back(words.Text(i));
  return Exclude(entries) ? entries.front() : std::string();
}

void WordCommands::EditExclusionWord(TOutlineNodePlus& entry) {
  const EntryRef edited = &entry;
  const std::string before = entry.GetText();
  std::string text = before;
  if (!InputQuery("Exclusion list", "Word:", text)) return;
  text = TrimBlanks(text);
  if (text.empty()) throw Exception("Type a word. To take it out of the list, press Delete.");
  if (text != before && before.find(' ') == before.npos)  // only the name of a category has blanks
    text = AsPhrase(ReadTypedWords(AsPhrase(text), study_.GetOptions()));
  if (text != before && !text.empty()) Edit(study_.ExclusionList(), {edited}, [&] { edited->SetText(text); });
}

}  // namespace quillbox
