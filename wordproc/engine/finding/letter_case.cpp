#include "wordproc/engine/finding/letter_case.h"

namespace quillbox::wp {
namespace {

// Capitals whose small letters lie `distance` further on. With a distance of 1 the two take turns.
struct Capitals {
  char16_t first;
  char16_t last;
  int distance;
};

constexpr Capitals kCapitals[] = {
    {u'À', u'Ö', 32},          {u'Ø', u'Þ', 32},          {u'Ā', u'Į', 1},
    {u'İ', u'İ', u'i' - u'İ'}, {u'Ĳ', u'Ķ', 1},           {u'Ĺ', u'Ň', 1},
    {u'Ŋ', u'Ŷ', 1},           {u'Ÿ', u'Ÿ', u'ÿ' - u'Ÿ'}, {u'Ź', u'Ž', 1},
    {u'Ơ', u'Ƥ', 1},           {u'Ư', u'Ư', 1},           {u'Ǎ', u'Ǜ', 1},
    {u'Ǟ', u'Ǯ', 1},           {u'Ǹ', u'Ȟ', 1},           {u'Ά', u'Ά', 38},
    {u'Έ', u'Ί', 37},          {u'Ό', u'Ό', 64},          {u'Ύ', u'Ώ', 63},
    {u'Α', u'Ϋ', 32},          {u'ς', u'ς', 1},  // the final sigma counts as the ordinary one
    {u'Ѐ', u'Џ', 80},          {u'А', u'Я', 32},          {u'Ѡ', u'Ҁ', 1},
    {u'Ҋ', u'Ҿ', 1},           {u'Ӂ', u'Ӎ', 1},           {u'Ӑ', u'Ԧ', 1},
    {u'Ḁ', u'Ẕ', 1},           {u'Ạ', u'Ỿ', 1},
};

}  // namespace

char16_t LowerCaseBeyondAscii(char16_t c) {
  for (const Capitals& capitals : kCapitals) {
    if (c < capitals.first) break;
    if (c > capitals.last) continue;
    const bool is_small = capitals.distance == 1 && (c - capitals.first) % 2 == 1;
    return is_small ? c : static_cast<char16_t>(c + capitals.distance);
  }
  return c;
}

}  // namespace quillbox::wp
