#include "wordproc/formats/html/reading/blocks.h"

#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp::html {
namespace {

constexpr size_t kMostLevels = 15;
constexpr int kParagraphSpacing = 90;
constexpr int kStep = kDefaultNumberingIndent;

struct HeadingLook {
  std::uint8_t size;
  WrtStyle style;
  TParAlign align;
  int space_before, space_after, indent;
};
constexpr HeadingLook kHeadings[] = {{22, {}, paralCenter, 200, 250, 0},
                                     {15, {afsBold}, paralLeft, 200, 250, 0},
                                     {15, {afsItalic}, paralLeft, 200, 200, 180},
                                     {12, {afsBold}, paralLeft, 100, 100, 360},
                                     {12, {afsItalic}, paralLeft, 100, 0, 360},
                                     {12, {afsBold}, paralLeft, 100, 0, 540},
                                     {10, {}, paralLeft, 0, 0, 0}};

TWPNumberStyle NumberTypeOf(const Token& tag) {
  constexpr std::pair<std::string_view, TWPNumberStyle> kTypes[] = {
      {"1", wp_1}, {"a", wp_a}, {"A", wp_lg_a}, {"i", wp_i}, {"I", wp_lg_i}};
  const std::string type = tag.Value("type");
  const auto* found = std::ranges::find(kTypes, type, &std::pair<std::string_view, TWPNumberStyle>::first);
  return found != std::end(kTypes) ? found->second : wp_none;
}

// At this level of any group, so that lists can stand in each other; it looks like a simple list of that type.
int NumberingOfType(TWPRTFNumberingStyleCollection& styles, TWPNumberStyle type, int level) {
  for (const auto& style : styles)
    if (style.Group > 0 && style.LevelInGroup == level && style.Style == type && !style.UsePrev)
      return style.Number;
  TWPRTFNumberingStyleCollection::Levels levels;
  int group = kOutlineGroup;
  while (styles.LoadGroupLevels(group, levels) > 0 && levels[level - 1]) ++group;
  TWPRTFNumberingStyle& style = *styles.GetGroupLevelStyle(group, level);
  const TWPRTFNumberingStyle* simple = styles.FindStyle(type, 0);
  style.Style = type;
  style.TextA = simple ? simple->TextA : u".";
  style.Indent = kStep;
  return style.Number;
}

}  // namespace

void Blocks::Begin() {
  EndBlock();
  const bool starts_item = flow_.Paragraph().Empty() && flow_.Paragraph().Number != 0;  // as in <li><p>
  const TParAlign align = flow_.Paragraph().Align;
  if (!starts_item) flow_.StartParagraph();
  if (aligned_ == &flow_.Paragraph()) flow_.Paragraph().Align = align;  // as in <center><p>
}

void Blocks::EndBlock() {
  if (look_before_) RestoreLook(flow_.attr, *std::exchange(look_before_, std::nullopt));
  flow_.PartWords();
}

void Blocks::ApplyAttributes(const Token& tag) {
  const TWPCharAttrRecord before = flow_.attr;
  if (const auto align = AlignmentOf(tag)) flow_.Paragraph().Align = *align;
  inlines_.ApplyStyles(tag);
  if (!look_before_ && flow_.attr != before) look_before_ = before;
}

void Blocks::BeginParagraph(const Token& tag) {
  Begin();
  if (!flow_.in_cell) flow_.Paragraph().SpaceBefore = flow_.Paragraph().SpaceAfter = kParagraphSpacing;
  ApplyAttributes(tag);
}

void Blocks::BeginCellText(const Token& tag) { ApplyAttributes(tag); }

void Blocks::BeginHeading(const Token& tag, int level) {
  Begin();
  const HeadingLook& look = kHeadings[std::min<size_t>(level, std::size(kHeadings)) - 1];
  look_before_ = flow_.attr;
  flow_.attr.Size = look.size;
  flow_.attr.Style = look.style | (flow_.attr.Style & WrtStyle{afsHyperLink, afsBookmark});
  if (!flow_.in_cell) {
    TWPParRecord& par = flow_.Paragraph();
    par.Align = look.align;
    par.SpaceBefore = look.space_before;
    par.SpaceAfter = look.space_after;
    par.IndentFirst = par.IndentLeft = look.indent;
    par.StyleNo = flow_.text.Styles.AddStyle("h" + std::to_string(level));
  }
  ApplyAttributes(tag);
}

void Blocks::BeginItem(const Token& tag) {
  EndBlock();
  flow_.StartParagraph();
  Level outside_lists;
  const auto list = std::find_if(levels_.rbegin(), levels_.rend(),
                                 [](const Level& level) { return level.nesting != Nesting::Division; });
  Number(list == levels_.rend() ? outside_lists : *list);
  if (const int value = NumberOf(tag, "value", 0); value > 0) flow_.Paragraph().NumberStart = ClampTwips(value);
  ApplyAttributes(tag);
}

void Blocks::Number(Level& level) {
  TWPParRecord& par = flow_.Paragraph();
  TWPRTFNumberingStyleCollection& styles = flow_.text.NumberStyles;
  if (level.nesting == Nesting::Numbers) {
    AssignClamped(par.NumLevel, std::clamp(level.depth, 1, kNumberingLevels));
    par.Number = level.type != wp_none ? NumberingOfType(styles, level.type, par.NumLevel)
                                       : styles.GetGroupLevelStyle(kOutlineGroup, par.NumLevel)->Number;
    if (level.depth == 1 && !level.has_items) par.ParFlags.Add(parOutlineBreak);  // each list counts from 1
    if (!level.has_items && (level.start > 1 || level.type != wp_none)) par.NumberStart = level.start;
  } else {
    par.NumLevel = 0;
    par.Number = styles.FindOrAddStyle({.Style = wp_bullet,
                                        .TextB = {WPBulletChar},
                                        .TextA = {},
                                        .Font = std::string(WPBulletFontName),
                                        .Indent = kStep});
  }
  level.has_items = true;
  if (flow_.in_cell) return;
  const int depth = std::max(level.depth, 1);
  par.IndentLeft = flow_.text.Header.RoundTabPos(depth * kStep);
  par.IndentFirst = (depth - 1) * kStep - par.IndentLeft;
  par.SpaceBefore = par.SpaceAfter = 0;
  par.Tabs = level.tabs;
}

void Blocks::BreakLine() {
  if (levels_.empty() || flow_.in_cell) return flow_.BreakLine();
  flow_.Paragraph().SpaceAfter = 0;
  flow_.ForceParagraph();
}

void Blocks::Align(TParAlign align, bool on) {
  if (on) {
    Begin();
    flow_.Paragraph().Align = align;
    aligned_ = &flow_.Paragraph();
  } else {
    flow_.StartParagraph();
  }
}

void Blocks::Open(const Token& tag, Nesting nesting) {
  nesting == Nesting::Division ? Begin() : flow_.StartParagraph();
  if (levels_.size() == kMostLevels) {
    ++ignored_levels_;
    return;
  }
  Level level{nesting,
              flow_.indent,
              levels_.empty() ? 0 : levels_.back().depth,
              {},
              false,
              ClampTwips(NumberOf(tag, "start", 1)),
              NumberTypeOf(tag)};
  if (nesting == Nesting::Division) {
    if (!flow_.in_cell) flow_.Paragraph().SpaceAfter = 0;
    if (const auto align = AlignmentOf(tag)) {
      flow_.Paragraph().Align = *align;
      aligned_ = &flow_.Paragraph();
    }
  } else {
    TTextHeader& header = flow_.text.Header;
    const ScopedValue no_purge(header.OnTabTableFull, nullptr);
    level.indent = nesting == Nesting::Definitions ? kStep : header.RoundTabPos((level.depth + 1) * kStep);
    ++level.depth;
    if (const int slot = header.ClearTabsAndAdd(level.indent, TabKind::Left); slot >= 0) level.tabs.set(slot);
  }
  flow_.indent = levels_.emplace_back(level).indent;
}

void Blocks::Close() {
  EndBlock();
  if (ignored_levels_ > 0)
    --ignored_levels_;
  else if (!levels_.empty())
    levels_.pop_back();
  flow_.indent = levels_.empty() ? 0 : levels_.back().indent;
  flow_.StartParagraph();
}

}  // namespace quillbox::wp::html
