#include <map>
#include <set>

#include "wordproc/document/defs/defaults.h"
#include "wordproc/formats/rtf/writing/format_words.h"
#include "wordproc/formats/rtf/writing/prologue.h"
#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp::rtf {
namespace {

using Levels = TWPRTFNumberingStyleCollection::Levels;

constexpr int kListIdBase = 1194736;

int FormatCode(TWPNumberStyle style) {
  switch (style) {
    case wp_1: return 0;
    case wp_lg_i: return 1;
    case wp_i: return 2;
    case wp_lg_a: return 3;
    case wp_a: return 4;
    case wp_bullet: return 23;
    default: return 255;
  }
}

// The characters 0 to 8 stand for the numbers of the levels.
std::u16string LevelText(const Levels& levels, int level) {
  constexpr size_t kLongest = 98;
  const TWPRTFNumberingStyle& own = *levels[level];
  if (own.Style == wp_bullet) return (own.TextB + own.TextA).substr(0, kLongest);
  std::u16string text;
  for (int shown = own.UsePrev ? 0 : level; shown <= level; ++shown)
    if (levels[shown]) text += levels[shown]->TextB + static_cast<char16_t>(shown) + levels[shown]->TextA;
  return text.substr(0, kLongest);
}

// A tab, a blank or nothing behind the number, as the layout sets it.
int FollowingCode(const TWPRTFNumberingStyle& style) {
  if (style.Indent > 0 || style.IndentFirst < 0) return 0;
  return style.Style == wp_none && style.TextB.empty() && style.TextA.empty() ? 2 : 1;
}

void WriteLevel(Output& out, const Levels& levels, int level, int start) {
  if (!levels[level]) return out.Put("{\\listlevel\\levelnfc255}");  // levels count by their order
  const TWPRTFNumberingStyle& style = *levels[level];
  out.Put("{\\listlevel\\leveljc0\\levelfollow", FollowingCode(style));
  out.Put("\\levelstartat", start);
  out.Put("\\levelspace0\\levelindent", style.Indent);
  out.Put("\\levelnfc", FormatCode(style.Style));
  if (style.IndentFirst != 0 || style.IndentLeft != 0) {
    out.Put("\\fi", style.IndentFirst);
    out.Put("\\li", style.IndentLeft);
  }
  const std::u16string text = LevelText(levels, level);
  out.Put("{\\leveltext");
  out.PutByte(static_cast<int>(text.size()));
  WriteNumberChars(out, text, style);
  out.Put(";}{\\levelnumbers");
  for (size_t i = 0; i < text.size(); ++i)
    if (text[i] < kNumberingLevels) out.PutByte(static_cast<int>(i) + 1);
  out.Put(";}");
  if (!style.Font.empty()) out.Put("\\f", out.FontNumber(style.Font));
  out.PutUnlessZero("\\fs", 2 * style.Size);
  out.PutIf(style.UsePrev, "\\levelprev1");
  out.Put("}\r\n");
}

// Some programs forget the font of a bullet, which leaves its letter in that of symbols. So others get a
// character that any font has, and the indents, which they would else lay out as a wide tab.
TWPRTFNumberingStyle StandInFor(const TWPRTFNumberingStyle& style, const ParProperties& par) {
  constexpr std::pair<char16_t, std::u16string_view> kBullets[] = {
      {u'l', u"\u2022"}, {u'p', u"\u25A1"}, {u'n', u"\u25A0"}, {u'v', u"\u2756"}};
  TWPRTFNumberingStyle stand_in = style;
  stand_in.IndentLeft = par.IndentLeft;
  stand_in.IndentFirst = par.IndentFirst;
  if (style.Style != wp_bullet || !ascii::Same(style.Font, WPBulletFontName)) return stand_in;
  for (const auto& [letter, character] : kBullets) {
    if (style.TextB != std::u16string_view(&letter, 1)) continue;
    stand_in.TextB = character;
    stand_in.Font.clear();
  }
  return stand_in;
}

// Newer programs make little of old-style numbering. For them each run of such paragraphs is also a
// list of one level, which this program's reader passes over. Gives the last list number used.
int WriteStandInLists(Output& out, int last_number) {
  constexpr int kMostLists = 2000;
  const int limit = last_number + kMostLists;
  struct Run {
    int list = 0;
    int last_value = 0;
  };
  std::map<const TWPRTFNumberingStyle*, Run> runs;
  for (const TWPParRecord& par : out.text.Body()) {
    TWPRTFNumberingStyle* style = par.Number != 0 ? out.text.NumberStyles.StyleOfParagraph(par) : nullptr;
    if (!style || style->Group > 0 || par.Empty()) continue;
    Run& run = runs[style];
    if (run.list == 0 || (style->Style != wp_bullet && par.NumberValue != run.last_value + 1)) {
      if (last_number == limit) break;
      run.list = ++last_number;
      out.Put("{\\list\\wpstandin\\listsimple1");
      TWPRTFNumberingStyle stand_in = StandInFor(*style, par);
      WriteLevel(out, {&stand_in}, 0, std::max(par.NumberValue, 1));
      out.Put("\\listid", kListIdBase + run.list);
      out.Put("}");
    }
    run.last_value = par.NumberValue;
    out.stand_in_lists[&par] = run.list;
  }
  return last_number;
}

void WriteListTable(Output& out, const std::set<int>& groups) {
  out.Put("{\\*\\listtable");
  std::set<int> lists = groups;
  for (int list = WriteStandInLists(out, *groups.rbegin()); list > *groups.rbegin(); --list) lists.insert(list);
  for (const int group : groups) {
    Levels levels{};
    int left = out.text.NumberStyles.LoadGroupLevels(group, levels);
    out.Put("{\\list\\listtemplateid19690212");
    for (int level = 0; left > 0; left -= levels[level++] != nullptr) WriteLevel(out, levels, level, 1);
    out.Put("\\listid", kListIdBase + group);
    out.Put("}");
  }
  out.Put("}{\\*\\listoverridetable");
  for (const int list : lists) {
    out.Put("{\\listoverride\\listid", kListIdBase + list);
    out.Put("\\listoverridecount0\\ls", list);
    out.Put("}");
  }
  out.Put("}");
  out.has_list_table = true;
}

void WriteSectionLevels(Output& out) {
  Levels levels{};
  out.text.NumberStyles.LoadGroupLevels(kOutlineGroup, levels);
  out.Put("\\sectd\r\n");
  for (const TWPRTFNumberingStyle* style : levels) {
    if (!style) continue;
    out.Put("{\\*\\pnseclvl", style->LevelInGroup);
    PnDescription(out, *style, 1);
    out.Put("}\r\n");
  }
}

}  // namespace

void WriteNumberingTables(Output& out) {
  if (out.Stores(soNoOutlineStyleTable) || out.Stores(soOnlyNumberCompatibilityText)) return;
  std::set<int> groups;
  for (const auto& style : out.text.NumberStyles)
    if (style.Group > 0) groups.insert(style.Group);
  if (groups.empty() || out.Stores(soOldStyleOutlineStyleTable))
    WriteSectionLevels(out);
  else
    WriteListTable(out, groups);
}

}  // namespace quillbox::wp::rtf
