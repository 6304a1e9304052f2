// compile_words LIST OUTPUT TITLE LANGUAGE [SOURCE]
//
// Makes a compiled word list (.adm) from a plain one in UTF-8, one word a line.
// LANGUAGE is a Windows language identifier. With the description of the language
// (SOURCE) only base forms go into the list.
#include <cstdio>
#include <sstream>

#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "spell/dictionary_compiler.h"
#include "tools/base_forms.h"

int main(int argc, char** argv) try {
  using namespace quillbox;
  if (argc < 5) {
    std::fprintf(stderr, "usage: compile_words LIST OUTPUT TITLE LANGUAGE [SOURCE]\n");
    return 2;
  }
  const std::string list = ReadFile(NameFromSystem(argv[1]));
  std::vector<std::string> words;
  if (argc > 5) {
    words = BaseForms(ParseLanguageSource(ReadFile(NameFromSystem(argv[5]))), list).Words();
  } else {
    std::istringstream lines(list);
    for (std::string line; std::getline(lines, line);) words.push_back(Utf8ToAnsi(line));
  }
  const WordListInfo info{Utf8ToAnsi(argv[3]), static_cast<int>(StrToInt(argv[4]))};
  SaveFile(NameFromSystem(argv[2]), CompileDictionary(std::move(words), info));
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "compile_words: %s\n", error.what());
  return 1;
}
