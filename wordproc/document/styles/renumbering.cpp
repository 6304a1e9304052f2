#include <map>

#include "wordproc/document/document.h"
#include "wordproc/document/styles/numbering.h"

namespace quillbox::wp {
namespace {

// One walk over a chain, with the counters of all lists.
class Renumbering {
 public:
  explicit Renumbering(const TWPRTFText& text) : text_(text) {}

  void Visit(TWPParRecord& par) {
    const TWPRTFNumberingStyle* style = par.Number != 0 ? StyleOf(par) : nullptr;
    // Some word processors put every heading into a list whose levels show nothing.
    const bool looks_plain = par.Number == 0 || (style && style->Group > 0 && style->Style == wp_none);
    if (looks_plain && !text_.ContinueNumbering) simple_counters_.clear();
    if (par.Number == 0) return;
    int value = par.NumberValue;
    if (!style)
      value = ++styleless_counter_;
    else if (!par.Empty() || &par == text_.LastTypedPar)
      value = style->Group > 0 ? CountInGroup(par, *style) : CountSimple(par, *style);

    std::u16string prefix = EnterLevel(par, style, value);
    if (value == par.NumberValue && prefix == par.NumberPrefix) return;
    par.NumberValue = value;
    par.NumberPrefix = std::move(prefix);
    par.MarkChanged();
  }

 private:
  using LevelCounters = std::array<int, kNumberingLevels>;
  // A numbered paragraph that the following ones stand under.
  struct Heading {
    int level;
    const TWPRTFNumberingStyle* style;
    int value;
  };

  static int Advance(int& counter, const TWPParRecord& par) {
    return counter = par.NumberStart >= 1 ? ClampTwips(par.NumberStart) : counter + 1;
  }

  const TWPRTFNumberingStyle* StyleOf(const TWPParRecord& par) {
    const auto [place, is_new] = styles_.try_emplace({par.Number, par.NumLevel});
    if (is_new) place->second = text_.NumberStyles.StyleOfParagraph(par);
    return place->second;
  }

  int CountInGroup(const TWPParRecord& par, const TWPRTFNumberingStyle& style) {
    if (par.Has(parOutlineBreak)) group_counters_.erase(last_group_);
    last_group_ = style.Group;
    LevelCounters& counters = group_counters_[style.Group];
    const int level = std::clamp(style.LevelInGroup, 1, kNumberingLevels);
    std::fill(counters.begin() + level, counters.end(), 0);
    return Advance(counters[level - 1], par);
  }

  int CountSimple(const TWPParRecord& par, const TWPRTFNumberingStyle& style) {
    if (style.Style != wp_none && style.Style != wp_bullet)
      std::erase_if(simple_counters_, [&](const auto& counter) { return counter.first != &style; });
    return Advance(simple_counters_[&style], par);
  }

  // Notes the paragraph as the latest of its level; returns the numbers above it, if it shows them.
  std::u16string EnterLevel(const TWPParRecord& par, const TWPRTFNumberingStyle* style, int value) {
    const int group = style ? style->Group : 0;
    const int level = par.NumLevel == 0 && group > 0 ? style->LevelInGroup : par.NumLevel;
    std::erase_if(headings_, [&](const Heading& heading) {
      return heading.level > level || (heading.level == level && heading.style->Group == group);
    });
    if (group <= 0) return {};
    std::u16string prefix;
    for (const Heading& heading : headings_)
      if (style->UsePrev && heading.style->Group == group) prefix += heading.style->NumberText(heading.value);
    headings_.push_back({level, style, value});
    return prefix;
  }

  const TWPRTFText& text_;
  std::map<std::pair<int, int>, const TWPRTFNumberingStyle*> styles_;
  std::map<const TWPRTFNumberingStyle*, int> simple_counters_;
  std::map<int, LevelCounters> group_counters_;
  std::vector<Heading> headings_;
  int last_group_ = 0;
  int styleless_counter_ = 0;
};

}  // namespace

NumberingText GetNumberingText(const TWPRTFText& text, const TWPParRecord& par) {
  if (par.Number == 0) return {};
  const TWPRTFNumberingStyle* style = text.NumberStyles.StyleOfParagraph(par);
  if (!style) return {nullptr, FormatNumber(par.NumberValue, wp_1) + u"."};
  return {style, par.NumberPrefix + style->NumberText(par.NumberValue)};
}

void UpdateNumbering(TWPRTFText& text) {
  if (text.Events.OnRenumber)
    text.Events.OnRenumber(text.Sender());
  else
    UpdateNumbering(text, text.Edited());
}

void UpdateNumbering(TWPRTFText& text, ParChain& chain) {
  Renumbering walk(text);
  for (TWPParRecord& par : chain) walk.Visit(par);
}

}  // namespace quillbox::wp
