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

constexpr int kFrench = 12, kSpanish = 10;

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

// The French list spells "coeur", as a keyboard does. The two vowels are one sign before "u" and "i", at
// the beginning of a word, and in some words from the Greek: not in "moelle" and "coefficient".
std::string WithLigatures(std::string word) {
  const std::string ligature = Utf8ToAnsi("œ");
  for (const char* rule : {"oeu", "oeil", "foet", "coela", "coelent", "coeli", "xoed"}) {
    const std::string_view letters = rule;
    for (size_t at; (at = word.find(letters)) != word.npos;) word.replace(at + letters.find("oe"), 2, ligature);
  }
  return word.starts_with("oe") ? ligature + word.substr(2) : word;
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
  if (spelling::PrimaryLanguage(info.language) == kFrench) {
    for (size_t i = 0, count = words.size(); i < count; ++i)
      if (std::string word = WithLigatures(words[i]); word != words[i]) words.push_back(std::move(word));
  }
  const bool inflects = spelling::PrimaryLanguage(info.language) == kSpanish && argc > 5;
  for (int i = inflects ? 6 : 5; i < argc; ++i) words.push_back(Utf8ToAnsi(argv[i]));
  if (inflects) words = WithSpanishForms(std::move(words), ParseLanguageSource(ReadFile(NameFromSystem(argv[5]))));
  SaveFile(NameFromSystem(argv[2]), CompileDictionary(std::move(words), info));
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "compile_spelling: %s\n", error.what());
  return 1;
}
