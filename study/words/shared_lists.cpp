#include "study/words/shared_lists.h"

#include "engine/lemmatizer.h"
#include "platform/base/files.h"
#include "platform/base/text_tools.h"

namespace quillbox::study {

std::vector<std::string> SharedLists(WordFiles& files) {
  const Options options = files.InEffect();
  std::vector<std::string> lines;
  if (options.ExclusionActive) lines = files.ExclusionList().Lines();
  if (const std::string exceptions = ExceptionsOfStemming(options.StemmingList);
      options.StemmingActive && FileExists(exceptions))
    ForEachLine(TextOfFile(ReadSmallFile(exceptions)), [&](std::string_view line) { lines.emplace_back(line); });
  return lines;
}

std::int64_t SumOf(const std::vector<std::string>& lists, const Count& count) {
  std::string held;
  for (const std::string& line : lists)
    if (count.TextsHold(line.substr(0, line.find('=')))) held += line + "\n";
  return (std::int64_t{count.SumOfTexts()} << 32) | WordTable::Hash(held);
}

bool ListsDiffer(std::int64_t sum, std::int64_t other) { return sum != other && sum >> 32 == other >> 32; }

}  // namespace quillbox::study
