#include "spell/reading/ignore_filters.h"

#include "spell/words/word_list.h"

namespace quillbox::spelling {
namespace {

// Leaves the parser on the last character of `text` when that stands there, else where it was.
bool LookAhead(TControlParser& parser, std::string_view text) {
  if (parser.GetChar() != text[0]) return false;
  if (text.size() == 1) return true;
  if (parser.MoveNext() && LookAhead(parser, text.substr(1))) return true;
  parser.MovePrevious();
  return false;
}

bool BeginsWebAddress(std::string_view word) { return SameLetters(word.substr(0, 4), "www."); }

bool IsScheme(std::string_view word) {
  static const Words kSchemes = {"http", "ftp", "news", "mailto", "nntp", "file", "https", "telnet", "wais"};
  return HoldsInAnyCase(kSchemes, word);
}

}  // namespace

bool THTMLIgnore::ExecuteIgnore(char character, TControlParser& parser) {
  if (character != '<') return false;
  if (!parser.MoveNext()) return true;
  const bool comment = LookAhead(parser, "!--");
  const char first = parser.GetChar();
  const bool server_block = !comment && (first == '%' || first == '?');
  for (char before = '\0';;) {
    if (comment ? LookAhead(parser, "-->") : parser.GetChar() == '>' && (!server_block || before == first)) break;
    before = parser.GetChar();
    if (!parser.MoveNext()) break;
  }
  return true;
}

bool TURLIgnore::ExecuteIgnoreWord(std::string_view word, TControlParser& parser) {
  constexpr std::string_view kDelimiters = "\r\n\t \"()[]{},<>'";
  const char c = parser.GetChar();
  if (c != '@' && !(c == ':' && IsScheme(word)) && !((c == '\\' || c == '/') && BeginsWebAddress(word)))
    return false;
  while (kDelimiters.find(parser.GetChar()) == kDelimiters.npos && parser.MoveNext()) continue;
  return true;
}

bool TURLIgnore::IgnoreWord(std::string_view word, TControlParser*) { return BeginsWebAddress(word); }

bool TQuotedLineIgnore::IgnoreWord(std::string_view, TControlParser* parser) {
  return parser && IgnoreLine(parser->GetLine());
}

bool TQuotedLineIgnore::IgnoreLine(std::string_view line) {
  return !line.empty() && quote_characters_.find(line[0]) != quote_characters_.npos;
}

bool TUppercaseWordIgnore::IgnoreWord(std::string_view word, TControlParser*) { return IsAllUpper(word); }

bool TNumbersIgnore::IgnoreWord(std::string_view word, TControlParser*) {
  return std::any_of(word.begin(), word.end(), IsDigit);
}

bool TAbbreviationsIgnore::IgnoreWord(std::string_view word, TControlParser*) {
  if (word.find('.') == word.npos) return false;
  while (word.size() >= 3 && word[1] == '.') word.remove_prefix(2);
  return word.size() < 3;
}

}  // namespace quillbox::spelling
