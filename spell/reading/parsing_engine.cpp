#include "spell/reading/parsing_engine.h"

#include "platform/base/ansi.h"

namespace quillbox::spelling {
namespace {

// \x92 is the typographic apostrophe.
constexpr std::string_view kNoStart = "'\"\x92", kNotContinuing = "'&\x92", kTrailing = "'\".";

bool IsOneOf(std::string_view characters, char c) { return characters.find(c) != characters.npos; }

std::string DefaultWordCharacters() {
  std::string characters = "\x92&'";
  // Whether there is a letter or a sign between these depends on the code page.
  for (int c = 0x80; c < 0xC0; ++c) {
    const char letter = static_cast<char>(c);
    if (UpperChar(letter) != LowerChar(letter)) characters += letter;
  }
  for (const auto& [first, last] : {std::pair<int, int>{'0', '9'}, {'A', 'Z'}, {'a', 'z'}, {0xC0, 0xFF}})
    for (int c = first; c <= last; ++c) characters += static_cast<char>(c);
  return characters;
}

}  // namespace

TMainParsingEngine::TMainParsingEngine() { SetWordCharacters(DefaultWordCharacters()); }

void TMainParsingEngine::SetWordCharacters(std::string_view characters) {
  starts_ = continues_ = {};
  for (const char c : characters) {
    starts_[static_cast<unsigned char>(c)] = !IsOneOf(kNoStart, c);
    continues_[static_cast<unsigned char>(c)] = !IsOneOf(kNotContinuing, c);
  }
}

void TMainParsingEngine::Initialize(TControlParser* parser, CheckMode mode) {
  parser_ = parser;
  if (!parser) return;
  TPoint start, end;
  parser->GetSelectionPosition(start, end);
  if (mode == CheckMode::Selection || mode == CheckMode::FromCursor) SetStart(start.x, start.y);
  if (mode == CheckMode::Selection) parser->SetPosition(end.x, end.y, PositionKind::EndLimit);
  if (mode == CheckMode::WholeText) parser->SetPosition(0, 0, PositionKind::Current);
}

void TMainParsingEngine::SetStart(int x, int y) {
  if (!parser_) return;
  parser_->SetPosition(x, y, PositionKind::Current);
  while (Continues(parser_->GetChar()) && parser_->MovePrevious()) continue;
}

std::string TMainParsingEngine::GetNextWord() {
  while (parser_ && FindStart()) {
    std::string word = ReadWord();
    if (word.empty() || !WordHook || !WordHook(word, *parser_)) return word;
  }
  return {};
}

bool TMainParsingEngine::FindStart() {
  for (;;) {
    const char c = parser_->GetChar();
    if (CharacterHook && CharacterHook(c, *parser_)) continue;
    if (starts_[static_cast<unsigned char>(c)]) return true;
    if (!parser_->MoveNext()) return false;
  }
}

std::string TMainParsingEngine::ReadWord() {
  std::string word(1, parser_->GetChar());
  bool abbreviation = false;  // its last period belongs to it
  for (;;) {
    if (!parser_->MoveNext()) {
      if (!KeepCutWord) return {};
      break;
    }
    const char c = parser_->GetChar();
    if (!Continues(c)) {
      if (c != '.' || !PeriodsInside || word.back() == '.') break;
      parser_->MoveNext();
      const bool inside = Continues(parser_->GetChar());
      parser_->MovePrevious();
      if (!inside && word.find('.') == word.npos) break;
      abbreviation = !inside;
    }
    word += c;
  }
  while (word.size() > 1 && IsOneOf(kTrailing, word.back()) && !(abbreviation && word.back() == '.')) {
    word.pop_back();
    parser_->MovePrevious();
  }
  return word;
}

}  // namespace quillbox::spelling
