#include "wordproc/document/styles/numbering.h"

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "wordproc/document/defs/defaults.h"
#include "wordproc/document/defs/published.h"

// The numbering styles. The walk that gives paragraphs their numbers is in renumbering.cpp.
namespace quillbox::wp {
namespace {

constexpr int kFirstFreeNumber = 20;  // those below are kept for the defaults
constexpr int kLetters = 26;

std::string Letters(int value) {
  constexpr int kLabels = kLetters + kLetters * kLetters;
  if (value < 1) return {};
  const int label = (value - 1) % kLabels;
  const char last = static_cast<char>('a' + label % kLetters);
  return label < kLetters ? std::string{last} : std::string{static_cast<char>('a' + label / kLetters - 1), last};
}

std::string Roman(int value) {
  static constexpr std::array<std::string_view, 10> kUnits = {"",  "i",  "ii",  "iii",  "iv",
                                                              "v", "vi", "vii", "viii", "ix"};
  const int rest = std::max(value, 0) % 100;
  return std::string(rest / 50, 'l') + std::string(rest % 50 / 10, 'x') + std::string(kUnits[rest % 10]);
}

bool Matches(const NumberingLook& style, const NumberingLook& wanted) {
  return style.Style == wanted.Style && style.UsePrev == wanted.UsePrev && style.Group == wanted.Group &&
         style.LevelInGroup == wanted.LevelInGroup && (wanted.Indent <= 0 || style.Indent == wanted.Indent) &&
         (wanted.Size <= 0 || style.Size == wanted.Size) && style.TextA == wanted.TextA &&
         style.TextB == wanted.TextB && SameText(style.Font, wanted.Font);
}

bool IsLevel(int level) { return level >= 1 && level <= kNumberingLevels; }

struct DefaultLook {
  TWPNumberStyle style;
  std::u16string_view before;
  std::u16string_view after;
};
// Their numbers are those of their kinds.
constexpr std::array<DefaultLook, 6> kSimpleLists = {{{wp_bullet, {&WPBulletChar, 1}, u""},
                                                      {wp_lg_a, u"", u")"},
                                                      {wp_a, u"", u")"},
                                                      {wp_lg_i, u"", u"."},
                                                      {wp_i, u"", u"."},
                                                      {wp_1, u"", u"."}}};
constexpr std::array<DefaultLook, 3> kMoreBullets = {
    {{wp_bullet, u"p", u""}, {wp_bullet, u"n", u""}, {wp_bullet, u"v", u""}}};
constexpr std::array<DefaultLook, kNumberingLevels> kOutlineLevels = {{{wp_lg_i, u"", u"."},
                                                                       {wp_lg_a, u"", u"."},
                                                                       {wp_1, u"", u"."},
                                                                       {wp_a, u"", u")"},
                                                                       {wp_i, u"(", u")"},
                                                                       {wp_a, u"(", u")"},
                                                                       {wp_1, u"(", u")"},
                                                                       {wp_1, u"(", u")"},
                                                                       {wp_1, u"(", u")"}}};

void Fill(TWPRTFNumberingStyle& style, const DefaultLook& look) {
  style.Style = look.style;
  style.TextB = look.before;
  style.TextA = look.after;
  style.Indent = kDefaultNumberingIndent;
  if (look.style == wp_bullet) style.Font = WPBulletFontName;
}

}  // namespace

std::u16string FormatNumber(int value, TWPNumberStyle style) {
  switch (style) {
    case wp_a: return AnsiToUtf16(Letters(value));
    case wp_lg_a: return AnsiToUtf16(UpperCase(Letters(value)));
    case wp_i: return AnsiToUtf16(Roman(value));
    case wp_lg_i: return AnsiToUtf16(UpperCase(Roman(value)));
    case wp_1: return AnsiToUtf16(std::to_string(value));
    default: return {};
  }
}

std::u16string TWPRTFNumberingStyle::NumberText(int value) const {
  return TextB + FormatNumber(value, Style) + TextA;
}

TWPRTFNumberingStyle::TWPRTFNumberingStyle(TCollection* collection) : ValueItem(collection) {
  int number = kFirstFreeNumber;
  for (const TCollectionItem* style : *collection)  // this one too, which has none yet
    number = std::max(number, static_cast<const TWPRTFNumberingStyle*>(style)->Number + 1);
  Number = number;
}

const ClassInfo& TWPRTFNumberingStyle::Info() {
  using S = TWPRTFNumberingStyle;
  static const ClassInfo info = ClassTable<S>("TWPRTFNumberingStyle", TCollectionItem::Info())
                                    .Add(WideText<S>("TextB", &S::TextB))
                                    .Add(WideText<S>("TextA", &S::TextA))
                                    .Field("Font", &S::Font)
                                    .Field("Size", &S::Size)
                                    .Enumeration("Style", ValueNames<TWPNumberStyle>(), &S::Style)
                                    .Field("Indent", &S::Indent)
                                    .Field("IndentLeft", &S::IndentLeft)
                                    .Field("IndentFirst", &S::IndentFirst)
                                    .Field("UsePrev", &S::UsePrev)
                                    .Field("Number", &S::Number)
                                    .Field("Group", &S::Group)
                                    .Field("LevelInGroup", &S::LevelInGroup)
                                    .Set("Locked", ValueNames<NumberingLock>(), &S::Locked);
  return info;
}

void TWPRTFNumberingStyle::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TWPRTFNumberingStyle*>(&source);
  if (!other) return ValueItem::Assign(source);
  static_cast<NumberingLook&>(*this) = *other;
  Number = other->Number;
  Locked = other->Locked;
}

std::string TWPRTFNumberingStyle::GetDisplayName() const {
  const bool locked = Locked.Has(wpClearDoesNotDelete);
  std::string name = std::to_string(Number) + (locked ? "= \"" : "  \"") + Utf16ToAnsi(NumberText(1)) + "\"";
  std::string notes = Number < kFirstFreeNumber ? "reserved number " : "";
  if (const auto* styles = dynamic_cast<TWPRTFNumberingStyleCollection*>(Collection()); styles && Group > 0) {
    TWPRTFNumberingStyleCollection::Levels levels;
    styles->LoadGroupLevels(Group, levels);
    name += " <in group " + std::to_string(Group) + "> ";
    for (const TWPRTFNumberingStyle* level : levels)
      if (level) name += " " + Utf16ToAnsi(level->NumberText(1));
    if (!IsLevel(LevelInGroup) || levels[LevelInGroup - 1] != this)
      notes += "not used, level=" + std::to_string(LevelInGroup) + " ";
  }
  if (!locked) notes += "not locked";
  return notes.empty() ? name : name + "  <" + notes + ">";
}

int TWPRTFNumberingStyleCollection::FindOrAddStyle(const NumberingLook& look) {
  for (TWPRTFNumberingStyle& style : *this)
    if (Matches(style, look)) return style.Number;
  TWPRTFNumberingStyle& style = AddItem();
  static_cast<NumberingLook&>(style) = look;
  style.Indent = std::max(look.Indent, 0);
  style.Size = std::max(look.Size, 0);
  return style.Number;
}

TWPRTFNumberingStyle* TWPRTFNumberingStyleCollection::FindInGroup(int group, int level) const {
  for (TWPRTFNumberingStyle& style : *this)
    if (style.Group == group && (level <= 0 || style.LevelInGroup == level)) return &style;
  return nullptr;
}

TWPRTFNumberingStyle* TWPRTFNumberingStyleCollection::GetGroupLevelStyle(int group, int level) {
  if (group <= 0) return nullptr;
  if (!IsLevel(level)) level = kNumberingLevels;
  if (TWPRTFNumberingStyle* found = FindInGroup(group, level)) return found;
  TWPRTFNumberingStyle& style = AddItem();
  style.Group = group;
  style.LevelInGroup = level;
  return &style;
}

TWPRTFNumberingStyle* TWPRTFNumberingStyleCollection::FindStyle(int number, int level) const {
  if (number < 0) return FindInGroup(kOutlineGroup, level);
  for (TWPRTFNumberingStyle& style : *this) {
    if (style.Number != number) continue;
    const bool other_level = style.Group > 0 && level > 0 && level != style.LevelInGroup;
    TWPRTFNumberingStyle* at_level = other_level ? FindInGroup(style.Group, level) : nullptr;
    return at_level ? at_level : &style;
  }
  return nullptr;
}

int TWPRTFNumberingStyleCollection::LoadGroupLevels(int group, Levels& levels) const {
  levels = {};
  int count = 0;
  for (TWPRTFNumberingStyle& style : *this) {
    if (style.Group != group || !IsLevel(style.LevelInGroup) || levels[style.LevelInGroup - 1]) continue;
    levels[style.LevelInGroup - 1] = &style;
    ++count;
  }
  return count;
}

void TWPRTFNumberingStyleCollection::RemoveUnlocked() {
  RemoveIf([](const TWPRTFNumberingStyle& style) { return !style.Locked.Has(wpClearDoesNotDelete); });
}

void TWPRTFNumberingStyleCollection::ResetDefaults(bool keep_existing) {
  RemoveUnlocked();
  if (keep_existing && Count() > 0) return;
  for (const DefaultLook& look : kSimpleLists) {
    if (FindStyle(look.style, 0)) continue;
    TWPRTFNumberingStyle& style = AddItem();
    style.Number = look.style;
    Fill(style, look);
  }
  for (const DefaultLook& look : kMoreBullets) Fill(AddItem(), look);
  if (FindInGroup(kOutlineGroup, 0)) return;
  int level = 0;
  for (const DefaultLook& look : kOutlineLevels) Fill(*GetGroupLevelStyle(kOutlineGroup, ++level), look);
}

}  // namespace quillbox::wp
