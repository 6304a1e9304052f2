#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace quillbox {

// A rule file (.lem) is text in sections, each opened by a line that begins with
// "[": exceptions (word=lemma), two passes of rules (ending=replacement), names of
// base-form word lists, names of validation word lists, and the small words that lose their
// vowel and join the next word (l'). Our own files are stored scrambled; a file that begins
// with "[" is plain text.
struct LemmatizerRules {
  std::array<std::vector<std::string>, 6> sections;
};
LemmatizerRules ParseLemmatizerRules(std::string_view text);

// "word=lemma" in two; false without "=".
bool SplitRuleLine(std::string_view line, std::string& key, std::string& value);

// `index` is the line's place in its file, from 0.
std::string ScrambleRuleLine(std::string_view line, int index);
std::string UnscrambleRuleLine(std::string_view line, int index);

}  // namespace quillbox
