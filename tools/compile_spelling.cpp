// compile_spelling LIST OUTPUT TITLE LANGUAGE [DESCRIPTION] [WORD]...
//
// Makes a main dictionary of the spell checker (.adm) from a plain list in UTF-8, one word a line,
// and from the further words. LANGUAGE is a Windows language identifier. Spanish, and only Spanish,
// needs the DESCRIPTION of its language, from which the list gets its inflected forms.
#include <cstdio>
#include <sstream>

#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "spell/dictionary_compiler.h"
#include "spell/words/word_list.h"
#include "tools/spanish_forms.h"

namespace {

using namespace quillbox;

constexpr int kSpanish = 10;

// The checker cuts words at apostrophes and hyphens, so it must know "isn" and "aujourd". The whole
// word is there to be suggested; English possessives are known by a rule.
void AddWithFragments(const std::string& word, int language, spelling::Words& words) {
  if (spelling::PrimaryLanguage(language) != spelling::kEnglish || !word.ends_with("'s")) words.push_back(word);
  for (size_t from = 0; from < word.size();) {
    const size_t end = std::min(word.find_first_of("'-", from), word.size());
    if (end - from > 1 && end - from < word.size()) words.push_back(word.substr(from, end - from));
    from = end + 1;
  }
}

}  // namespace

int main(int argc, char** argv) try {
  if (argc < 5) {
    std::fprintf(stderr, "usage: compile_spelling LIST OUTPUT TITLE LANGUAGE [DESCRIPTION] [WORD]...\n");
    return 2;
  }
  const WordListInfo info{Utf8ToAnsi(argv[3]), static_cast<int>(StrToInt(argv[4]))};
  spelling::Words words;
  std::istringstream lines(ReadFile(NameFromSystem(argv[1])));
  for (std::string line; std::getline(lines, line);) AddWithFragments(Utf8ToAnsi(line), info.language, words);
  const bool inflects = spelling::PrimaryLanguage(info.language) == kSpanish && argc > 5;
  for (int i = inflects ? 6 : 5; i < argc; ++i) words.push_back(Utf8ToAnsi(argv[i]));
  if (inflects) words = WithSpanishForms(std::move(words), ParseLanguageSource(ReadFile(NameFromSystem(argv[5]))));
  SaveFile(NameFromSystem(argv[2]), CompileDictionary(std::move(words), info));
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "compile_spelling: %s\n", error.what());
  return 1;
}
