#include "wordproc/formats/rtf/reading/lists.h"

#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp::rtf {
namespace {

constexpr int kMostStyles = 1000;
constexpr int kUntilTab = -1;  // as an Indent: nothing tells how far the tab behind the number reaches
constexpr size_t kLongestNumberText = 99;
constexpr char16_t kDefaultBullet = 183;

TWPNumberStyle StyleOfFormat(int format) {
  switch (format) {
    case 1: return wp_lg_i;
    case 2: return wp_i;
    case 3: return wp_lg_a;
    case 4: return wp_a;
    case 23: return wp_bullet;
    case 255: return wp_none;
    default: return wp_1;
  }
}

// The glyphs of symbol fonts come as bytes, or in a private block of Unicode. Bullets of other fonts are western.
std::u16string NumberTextOf(std::u16string_view collected) {
  constexpr char16_t kWesternBullet = 0x95, kWesternDash = 0x96;
  std::u16string text(collected.substr(0, kLongestNumberText));
  for (char16_t& c : text) {
    if (c == kWesternBullet) c = u'\u2022';
    if (c == kWesternDash) c = u'\u2013';
    if (c >> 8 == 0xF0) c &= 0xFF;
  }
  return text;
}

bool LooksLikeGroup(const std::vector<TWPRTFNumberingStyle>& read, const TWPRTFNumberingStyleCollection& styles,
                    int group) {
  TWPRTFNumberingStyleCollection::Levels levels;
  styles.LoadGroupLevels(group, levels);
  return std::equal(read.begin(), read.end(), levels.begin(), [](const NumberingLook& a, const NumberingLook* b) {
    return b ? a.Style == b->Style && a.TextB == b->TextB && a.TextA == b->TextA : a.Style == wp_none;
  });
}

int HighestGroup(const TWPRTFNumberingStyleCollection& styles) {
  int highest = kOutlineGroup;
  for (const auto& style : styles) highest = std::max(highest, style.Group);
  return highest;
}

}  // namespace

void Lists::Begin(const Command& command) {
  const auto collect = [this](std::u16string& text) {
    if (level_.Style == wp_bullet) reading_.group.code_page = kSymbolCodePage;  // its font may not be named yet
    reading_.Enter(Destination::Collected, [&text](std::u16string_view chars) { text = NumberTextOf(chars); });
  };
  switch (command.word) {
    case Word::Numbering: return BeginNumbering(0, false);
    case Word::SectionNumbering: return BeginNumbering(command.value, true);
    case Word::TextBefore: return collect(level_.TextB);
    case Word::TextAfter: return collect(level_.TextA);
    case Word::LevelText: return collect(level_text_);
    case Word::ListTable: return reading_.Enter(Destination::ListTable);
    case Word::OverrideTable: return reading_.Enter(Destination::OverrideTable);
    default: break;
  }
  if (command.word == Word::List && reading_.Current() == Destination::ListTable) {
    list_ = {};
    reading_.Enter(Destination::List, [this](std::u16string_view) { EndList(); });
  } else if (command.word == Word::ListLevel && reading_.Current() == Destination::List) {
    level_ = {};
    level_.Style = wp_1;
    level_text_.clear();
    tab_follows_ = false;
    reading_.Enter(Destination::ListLevel, [this](std::u16string_view) { EndLevel(); });
  } else {
    reading_.scanner.SkipGroup();
  }
}

bool Lists::IsReadingLevel() const {
  return reading_.Current() == Destination::ListLevel || reading_.Current() == Destination::Numbering;
}

void Lists::ApplyToLevel(const Command& command) {
  switch (command.word) {
    case Word::Font: level_.Font = fonts_.UseName(command.value); break;
    case Word::FontSize: level_.Size = std::clamp(command.value / 2, 0, 255); break;
    case Word::IndentLeft: level_.IndentLeft = std::max(ClampTwips(command.value), 0); break;
    case Word::IndentFirst: level_.IndentFirst = ClampTwips(command.value); break;
    default: break;
  }
}

void Lists::Apply(const Command& command) {
  const int value = command.value;
  const Destination destination = reading_.Current();
  const bool numbers_paragraph =
      (reading_.InDocument() || destination == Destination::StyleEntry) && !reading_.Loads(loOnlyListText);
  switch (command.word) {
    case Word::NumberLevel:
      level_.LevelInGroup = value;
      if (destination == Destination::StyleEntry && numbers_paragraph) SelectLevel(value);
      break;
    case Word::NumberBullet: level_.Style = wp_bullet; break;
    case Word::NumberFormat:
    case Word::LevelFormat: level_.Style = StyleOfFormat(value); break;
    case Word::LevelFollow: tab_follows_ = value == 0; break;
    case Word::NumberIndent:
      level_.Indent = ClampTwips(value);
      tab_follows_ = false;
      break;
    case Word::NumberFont: level_.Font = fonts_.UseName(value); break;
    case Word::NumberSize: level_.Size = std::clamp(value / 2, 0, 255); break;
    case Word::NumberPrevious: level_.UsePrev = value == 1; break;
    case Word::NumberStart:
      if (reading_.InDocument())
        reading_.Paragraph().NumberStart = std::max(ClampTwips(value), 0);
      else
        start_ = ClampTwips(value);
      break;
    case Word::ListId:
      if (destination == Destination::List) list_.id = value;
      if (destination == Destination::OverrideTable)
        overrides_.try_emplace(++override_count_, override_id_ = value);
      break;
    case Word::ListOverride:
      if (destination == Destination::OverrideTable) overrides_[value] = override_id_;
      if (numbers_paragraph) SelectList(value);
      break;
    case Word::ListLevelNumber:
      if (numbers_paragraph && value < kNumberingLevels) SelectLevel(reading_.group.list_level = value + 1);
      break;
    default: break;
  }
}

// ---- Old style ----

void Lists::BeginNumbering(int level, bool of_section) {
  level_ = {};
  level_.LevelInGroup = level;
  start_ = 0;
  reading_.Enter(Destination::Numbering,
                 [this, of_section](std::u16string_view) { of_section ? EndSectionNumbering() : EndNumbering(); });
}

void Lists::EndNumbering() {
  TWPRTFNumberingStyleCollection& styles = reading_.text.NumberStyles;
  ParProperties& par = reading_.group.par;
  const int level = std::exchange(level_.LevelInGroup, 0);
  par.Number = par.NumLevel = 0;
  if (reading_.Loads(loOnlyListText)) return;
  if (level >= 1 && level <= kNumberingLevels) {
    AssignClamped(par.NumLevel, level);
    par.Number = styles.GetGroupLevelStyle(kOutlineGroup, 1)->Number;
  } else if (styles.Count() < kMostStyles) {
    par.Number = styles.FindOrAddStyle(level_);
  }
  if (!reading_.InDocument()) return;
  if (start_ > 1) reading_.Paragraph().NumberStart = start_;
  reading_.format_touched = true;
}

void Lists::EndSectionNumbering() {
  const int level = level_.LevelInGroup;
  if (!lists_.empty() || reading_.Loads(loOnlyListText) || JoinsOtherLists()) return;
  if (level >= 1 && level <= kNumberingLevels) Store(level_, kOutlineGroup, level);
}

// ---- The list table ----

void Lists::EndLevel() {
  if (list_.levels.size() == kNumberingLevels) return;
  SplitLevelText(static_cast<int>(list_.levels.size()));
  if (level_.Style == wp_bullet && level_.TextB.empty() && level_.TextA.empty()) level_.TextB = kDefaultBullet;
  const bool has_room = level_.Indent > 0 || level_.IndentFirst < 0;
  if (tab_follows_ && !has_room && level_.Style != wp_none) level_.Indent = kUntilTab;
  list_.levels.push_back(level_);
}

// The text begins with its length. The characters below the blank stand for the levels' numbers.
void Lists::SplitLevelText(int level) {
  if (level_text_.empty()) return;
  const std::u16string text = level_text_.substr(1, level_text_[0]);
  if (text.empty() && level_.Style != wp_bullet) level_.Style = wp_none;  // not even the number is shown
  const auto is_number = [](char16_t c) { return c < u' '; };
  const auto own = std::find(text.begin(), text.end(), static_cast<char16_t>(level));
  const auto before = std::find_if(std::make_reverse_iterator(own), text.rend(), is_number).base();
  level_.TextB.assign(before, own);
  if (own != text.end()) level_.TextA.assign(own + 1, std::find_if(own + 1, text.end(), is_number));
  if (before == text.begin() || list_.levels.empty()) return;
  level_.UsePrev = true;  // as in "1.2.": the level above brings what follows its own number
  const std::u16string& brought = list_.levels.back().TextA;
  if (level_.TextB.starts_with(brought)) level_.TextB.erase(0, brought.size());
}

void Lists::EndList() {
  if (list_.levels.empty()) return;
  List& list = lists_[list_.id] = std::move(list_);
  list_ = {};
  list.position = static_cast<int>(lists_.size());
  if (last_group_ == 0 && !JoinsOtherLists()) GroupOf(list);
}

bool Lists::JoinsOtherLists() {
  if (!reading_.reader.Inserting) return false;
  if (joins_other_lists_) return *joins_other_lists_;
  joins_other_lists_ = false;
  for (const TWPParRecord& par : reading_.text.Body()) {
    const TWPRTFNumberingStyle* style =
        par.Number != 0 ? reading_.text.NumberStyles.StyleOfParagraph(par) : nullptr;
    if (style && style->Group > 0) return *(joins_other_lists_ = true);
  }
  return false;
}

int Lists::GroupOf(List& list) {
  if (list.group != 0) return list.group;
  const TWPRTFNumberingStyleCollection& styles = reading_.text.NumberStyles;
  if (reading_.Loads(loIgnoreOutlineStyles) || styles.Count() >= kMostStyles) return list.group = kOutlineGroup;
  // Items that were copied from this text go on counting in their own list.
  if (JoinsOtherLists() && LooksLikeGroup(list.levels, styles, list.position)) return list.group = list.position;
  list.group = JoinsOtherLists() ? HighestGroup(styles) + 1 : ++last_group_;
  for (int level = 0; TWPRTFNumberingStyle & read : list.levels) {
    read.ListId = list.id;
    Store(read, list.group, ++level);
  }
  return list.group;
}

void Lists::Store(const TWPRTFNumberingStyle& read, int group, int level) {
  TWPRTFNumberingStyle& style = *reading_.text.NumberStyles.GetGroupLevelStyle(group, level);
  if (reading_.Loads(loIgnoreOutlineStyles) || style.Locked.Has(wpLoadDoesNotOverride)) return;
  static_cast<NumberingLook&>(style) = read;
  if (read.Indent == kUntilTab) {
    style.Indent = reading_.page.DefaultTabstop;
    until_tab_.insert(&style);
  }
  style.Group = group;
  style.LevelInGroup = level;
  style.IndentLeft = read.IndentLeft;
  style.IndentFirst = read.IndentFirst;
  style.ListId = read.ListId;
}

// The tab ends at the indent of a paragraph that leaves room for its number.
void Lists::FitToParagraphs() {
  if (until_tab_.empty()) return;
  for (const TWPParRecord& par : reading_.Paragraph().Chain()) {
    TWPRTFNumberingStyle* style = par.Number != 0 ? reading_.text.NumberStyles.StyleOfParagraph(par) : nullptr;
    if (par.IndentFirst >= 0 || until_tab_.erase(style) == 0) continue;
    style->Indent = 0;
    style->IndentLeft = par.IndentLeft;
    style->IndentFirst = par.IndentFirst;
  }
}

void Lists::SelectList(int override_number) {
  const auto named = overrides_.find(override_number);
  const auto list = named == overrides_.end() ? lists_.end() : lists_.find(named->second);
  Group& group = reading_.group;
  group.list_group = list == lists_.end() || list->second.levels.empty() ? 0 : GroupOf(list->second);
  if (group.list_group != 0) SelectLevel(std::max<int>({group.list_level, group.par.NumLevel, 1}));
}

void Lists::SelectLevel(int level) {
  ParProperties& par = reading_.group.par;
  const bool in_style = reading_.Current() == Destination::StyleEntry;
  const int named = reading_.group.list_group;
  const int group = in_style && named == 0 ? kOutlineGroup : named;
  if (level < 1 || level > kNumberingLevels || group == 0) return;
  const TWPRTFNumberingStyle& style = *reading_.text.NumberStyles.GetGroupLevelStyle(group, level);
  par.Number = style.Number;
  AssignClamped(par.NumLevel, level);
  const std::pair indents(par.IndentLeft, par.IndentFirst);
  if (indents != std::pair(0, 0) && indents != given_indents_) return;  // the paragraph has its own
  std::tie(par.IndentLeft, par.IndentFirst) = given_indents_ = {style.IndentLeft, style.IndentFirst};
}

}  // namespace quillbox::wp::rtf
