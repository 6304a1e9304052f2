#include "controls/memo/editing/text_walks.h"

#include <algorithm>

namespace quillbox::memo {
namespace {

// Walks inside the paragraph of an offset.
class Walk {
 public:
  Walk(const MemoText& text, int offset) {
    const TextPlace place = text.PlaceOf(offset);
    characters_ = text.Paragraph(place.paragraph).text;
    start_ = offset - place.column;
    column_ = std::min<size_t>(place.column, characters_.size());
  }
  int Offset() const { return start_ + static_cast<int>(column_); }
  bool AtStart() const { return column_ == 0; }
  bool AtEnd() const { return column_ == characters_.size(); }

  template <class Test>
  Walk& BackWhile(const Test& test) {
    while (!AtStart() && test(characters_[column_ - 1])) --column_;
    return *this;
  }
  template <class Test>
  Walk& OnWhile(const Test& test) {
    while (!AtEnd() && test(characters_[column_])) ++column_;
    return *this;
  }

 private:
  std::string_view characters_;
  int start_;
  size_t column_;
};

auto Separates(const SeparatorSet& separators) {
  return [&separators](char c) { return separators.Contains(c); };
}
auto InWord(const SeparatorSet& separators) {
  return [&separators](char c) { return !separators.Contains(c); };
}

int ColumnBehind(const MemoText& text, char c, int column, int tab_stops) {
  if (c == '\t') return tab_stops < 1 ? column : (column / tab_stops + 1) * tab_stops;
  return text.IsCode(c) ? column : column + 1;
}

}  // namespace

int CharacterBefore(const MemoText& text, int offset, bool pass_codes) {
  Walk walk(text, offset);
  walk.BackWhile([&](char c) { return pass_codes && text.IsCode(c); });
  return std::max(0, walk.Offset() - (walk.AtStart() ? kBreakLength : 1));
}

int CharacterAfter(const MemoText& text, int offset, bool pass_codes) {
  Walk walk(text, offset);
  walk.OnWhile([&](char c) { return pass_codes && text.IsCode(c); });
  return std::min(text.Length(), walk.Offset() + (walk.AtEnd() ? kBreakLength : 1));
}

int PreviousWordStart(const MemoText& text, int offset, const SeparatorSet& separators) {
  Walk walk(text, offset);
  if (walk.AtStart()) return CharacterBefore(text, offset, false);
  return walk.BackWhile(Separates(separators)).BackWhile(InWord(separators)).Offset();
}

int NextWordStart(const MemoText& text, int offset, const SeparatorSet& separators) {
  Walk walk(text, offset);
  if (walk.AtEnd()) return CharacterAfter(text, offset, false);
  return walk.OnWhile(InWord(separators)).OnWhile(Separates(separators)).Offset();
}

int WordStart(const MemoText& text, int offset, const SeparatorSet& separators) {
  Walk walk(text, offset);
  if (walk.AtEnd() || separators.Contains(text.CharAt(offset))) walk.BackWhile(Separates(separators));
  return walk.BackWhile(InWord(separators)).Offset();
}

int WordEnd(const MemoText& text, int offset, const SeparatorSet& separators) {
  return Walk(text, offset).OnWhile(InWord(separators)).Offset();
}

int VisualColumn(const MemoText& text, int offset, int tab_stops) {
  const TextPlace place = text.PlaceOf(offset);
  int column = 0;
  for (const char c : std::string_view(text.Paragraph(place.paragraph).text).substr(0, place.column))
    column = ColumnBehind(text, c, column, tab_stops);
  return column;
}

int OffsetAtVisualColumn(const MemoText& text, int paragraph, int column, int tab_stops) {
  int reached = 0;
  const auto is_before = [&](char c) {
    if (reached >= column) return false;
    reached = ColumnBehind(text, c, reached, tab_stops);
    return true;
  };
  return Walk(text, text.ParagraphStart(paragraph)).OnWhile(is_before).Offset();
}

std::optional<int> FindInText(const MemoText& text, int offset, const TextSearch& search,
                              const SeparatorSet& separators) {
  if (search.wanted.empty()) return std::nullopt;
  const auto folded = [&](std::string_view characters) {
    return search.match_case ? std::string(characters) : ToUpper(characters, search.upper_case);
  };
  const std::string wanted = folded(search.wanted);
  const TextPlace start = text.PlaceOf(offset);
  for (int i = start.paragraph; i >= 0 && i < text.ParagraphCount(); i += search.forward ? 1 : -1) {
    const std::string& original = text.Paragraph(i).text;
    const std::string characters = folded(original);
    const auto next_from = [&](size_t at) {
      if (search.forward) return characters.find(wanted, at);
      return at > 0 ? characters.rfind(wanted, at - 1) : characters.npos;
    };
    const size_t from = i == start.paragraph ? start.column : search.forward ? 0 : characters.size();
    for (size_t at = next_from(from); at != characters.npos; at = next_from(search.forward ? at + 1 : at)) {
      const bool whole = separators.StandsBefore(original, at) && separators.StandsAt(original, at + wanted.size());
      if (whole || !search.whole_word) return text.ParagraphStart(i) + static_cast<int>(at);
    }
  }
  return std::nullopt;
}

}  // namespace quillbox::memo
