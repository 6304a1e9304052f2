// compile_rules SOURCE LIST OUTPUT WORDLIST
//
// Makes the rule file of the lemmatizer (.lem) from the description of a language
// and a plain list of its words. WORDLIST is the name of the compiled list of base
// forms (.adm), as seen from the rule file's folder.
#include <cstdio>
#include <set>

#include "engine/lemmatizer_rules.h"
#include "platform/base/files.h"
#include "tools/base_forms.h"

int main(int argc, char** argv) try {
  using namespace quillbox;
  if (argc != 5) {
    std::fprintf(stderr, "usage: compile_rules SOURCE LIST OUTPUT WORDLIST\n");
    return 2;
  }
  const LanguageSource source = ParseLanguageSource(ReadFile(NameFromSystem(argv[1])));
  std::string file;
  int index = 0;
  const auto add = [&](const std::string& line) { file += ScrambleRuleLine(line, index++) + "\r\n"; };
  add("[Exceptions]");
  for (const std::string& line : source.exceptions) add(line);
  for (const std::string& line : BaseForms(source, ReadFile(NameFromSystem(argv[2]))).Exceptions()) add(line);
  add("[Rules]");
  for (const std::string& line : source.rules) add(line);
  add("[Second rules]");
  for (const char* heading : {"[Base words]", "[Valid words]"}) {
    add(heading);
    add(NameFromSystem(argv[4]));
  }
  add("[Elisions]");
  for (const std::string& word : std::set<std::string>(source.elisions.begin(), source.elisions.end())) add(word);
  SaveFile(NameFromSystem(argv[3]), file);
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "compile_rules: %s\n", error.what());
  return 1;
}
