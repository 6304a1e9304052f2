// compile_rules SOURCE OUTPUT WORDLIST
//
// Makes the rule file of the lemmatizer (.lem) from the description of a language.
// WORDLIST is the name of its compiled list of base forms (.adm), which lies beside it.
#include <cstdio>

#include "platform/base/files.h"
#include "tools/language_source.h"

int main(int argc, char** argv) try {
  using namespace quillbox;
  if (argc != 4) {
    std::fprintf(stderr, "usage: compile_rules SOURCE OUTPUT WORDLIST\n");
    return 2;
  }
  const LanguageSource source = ParseLanguageSource(ReadFile(NameFromSystem(argv[1])));
  SaveFile(NameFromSystem(argv[2]), MakeRuleFile(source, NameFromSystem(argv[3])));
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "compile_rules: %s\n", error.what());
  return 1;
}
