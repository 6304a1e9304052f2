#include "controls/grid/entry/edit_mask.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"

namespace quillbox {

EditMask::EditMask(std::string_view pattern) {
  TEditCharCase letter_case = ecNormal;
  const auto add = [&](Kind kind, char literal = ' ') { places_.push_back({kind, literal, letter_case}); };
  for (size_t i = 0; i < pattern.size() && pattern[i] != ';'; ++i) {
    switch (pattern[i]) {
      case '!': break;
      case '>': letter_case = i > 0 && pattern[i - 1] == '<' ? ecNormal : ecUpperCase; break;
      case '<': letter_case = ecLowerCase; break;
      case '\\':
        if (++i < pattern.size()) add(Kind::Literal, pattern[i]);
        break;
      case '0':
      case '9': add(Kind::Digit); break;
      case '#': add(Kind::SignedDigit); break;
      case 'L':
      case 'l': add(Kind::Letter); break;
      case 'A':
      case 'a': add(Kind::LetterOrDigit); break;
      case 'C':
      case 'c': add(Kind::Any); break;
      case ':': add(Kind::Literal, Formats().time_separator); break;
      case '/': add(Kind::Literal, Formats().date_separator); break;
      default: add(Kind::Literal, pattern[i]);
    }
  }
}

bool EditMask::Place::Takes(char character) const {
  const bool digit = character >= '0' && character <= '9';
  const bool letter = UpperChar(character) != LowerChar(character);
  switch (kind) {
    case Kind::Literal: return false;
    case Kind::Digit: return digit;
    case Kind::SignedDigit: return digit || character == '+' || character == '-';
    case Kind::Letter: return letter;
    case Kind::LetterOrDigit: return digit || letter;
    case Kind::Any: break;
  }
  return true;
}

char EditMask::Place::Cased(char character) const {
  if (letter_case == ecNormal) return character;
  return letter_case == ecUpperCase ? UpperChar(character) : LowerChar(character);
}

std::string EditMask::Applied(std::string_view text) const {
  std::string result;
  for (const Place& place : places_) {
    if (place.kind == Kind::Literal) {
      result += place.literal;
      if (text.starts_with(place.literal)) text.remove_prefix(1);
      continue;
    }
    result += !text.empty() && place.Takes(text.front()) ? place.Cased(text.front()) : ' ';
    if (!text.empty()) text.remove_prefix(1);
  }
  return result;
}

bool EditMask::Filled(std::string_view text) const {
  for (size_t i = 0; i < places_.size(); ++i) {
    if (places_[i].kind != Kind::Literal && (i >= text.size() || text[i] == ' ')) return false;
  }
  return true;
}

size_t EditMask::NextOpenPlace(size_t from) const {
  while (from < places_.size() && places_[from].kind == Kind::Literal) ++from;
  return from;
}

std::string EditMask::Blanked(const TCustomEdit& edit, size_t from, size_t count) const {
  std::string text = Applied(edit.GetText());
  for (size_t i = from; i < std::min(from + count, text.size()); ++i) text[i] = places_[i].literal;
  return text;
}

bool EditMask::Type(TCustomEdit& edit, char character) const {
  const size_t start = edit.GetSelStart(), place = NextOpenPlace(start);
  if (place >= places_.size() || !places_[place].Takes(character)) {
    // Who types the separator that the caret has just passed has made no mistake.
    return start > 0 && start <= places_.size() && places_[start - 1].kind == Kind::Literal &&
           places_[start - 1].literal == character;
  }
  std::string text = Blanked(edit, start, edit.GetSelLength());
  text[place] = places_[place].Cased(character);
  edit.SetText(text);
  edit.Select(static_cast<int>(NextOpenPlace(place + 1)), 0);
  return true;
}

void EditMask::Erase(TCustomEdit& edit, bool backward) const {
  size_t start = std::min<size_t>(edit.GetSelStart(), places_.size()), count = edit.GetSelLength();
  if (count == 0) {
    while (backward && start > 0 && places_[start - 1].kind == Kind::Literal) --start;
    if (backward && start == 0) return;
    start = backward ? start - 1 : NextOpenPlace(start);
    count = 1;
  }
  edit.SetText(Blanked(edit, start, count));
  edit.Select(static_cast<int>(start), 0);
}

}  // namespace quillbox
