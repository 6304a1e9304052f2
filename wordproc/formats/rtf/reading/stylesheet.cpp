#include "wordproc/formats/rtf/reading/stylesheet.h"

namespace quillbox::wp::rtf {
namespace {

constexpr size_t kLongestName = 60;
constexpr size_t kLongestAncestry = 32;

// Paragraphs write these themselves. Others would come back from the style to those that have them no more.
constexpr ParAttrs kWrittenByParagraphs{ParAttr::IndentLeft,  ParAttr::IndentRight,      ParAttr::IndentFirst,
                                        ParAttr::SpaceBefore, ParAttr::SpaceBetween,     ParAttr::SpaceAfter,
                                        ParAttr::Align,       ParAttr::MultSpaceBetween, ParAttr::KeepWithNext};

CharAttrs CharAttrsOf(Word word) {
  switch (word) {
    case Word::Bold: return {CharAttr::Bold};
    case Word::Italic: return {CharAttr::Italic};
    case Word::Underline: return {CharAttr::Underline};
    case Word::Font: return {CharAttr::Font};
    case Word::FontSize: return {CharAttr::Size};
    case Word::TextColor: return {CharAttr::FontColor};
    case Word::BackgroundColor: return {CharAttr::FontBGColor};
    default: return {};
  }
}

ParAttrs ParAttrsOf(Word word) {
  switch (word) {
    case Word::IndentLeft: return {ParAttr::IndentLeft};
    case Word::IndentRight: return {ParAttr::IndentRight};
    case Word::IndentFirst: return {ParAttr::IndentFirst};
    case Word::SpaceBefore: return {ParAttr::SpaceBefore};
    case Word::SpaceAfter: return {ParAttr::SpaceAfter};
    case Word::LineSpacing:
    case Word::MultipleSpacing: return {ParAttr::SpaceBetween, ParAttr::MultSpaceBetween};
    case Word::AlignLeft:
    case Word::AlignRight:
    case Word::AlignCenter:
    case Word::AlignBlock: return {ParAttr::Align};
    case Word::Box:
    case Word::BorderTop:
    case Word::BorderLeft:
    case Word::BorderBottom:
    case Word::BorderRight:
    case Word::BorderNone: return {ParAttr::BrdLines};
    case Word::BorderWidth: return {ParAttr::BrdWidth};
    case Word::BorderColor: return {ParAttr::BrdColor};
    case Word::BorderSpacing: return {ParAttr::BrdSpace};
    case Word::Shading: return {ParAttr::Shading};
    case Word::ShadingBackground:
    case Word::ShadingForeground: return {ParAttr::Color};
    case Word::TabStop: return {ParAttr::Tabs};
    case Word::KeepTogether: return {ParAttr::KeepTogether};
    default: return {};
  }
}

}  // namespace

void StyleSheet::BeginEntry() {
  entry_ = {};
  number_ = -1;
  is_paragraph_style_ = true;
  reading_.group.par = {};
  reading_.Enter(Destination::StyleEntry, [this](std::u16string_view name) { EndEntry(name); });
}

void StyleSheet::NoteWord(const Command& command) {
  entry_.own.CharMask |= CharAttrsOf(command.word);
  entry_.own.ParMask |= ParAttrsOf(command.word);
  if (command.word == Word::Style) number_ = command.value;
  if (command.word == Word::BasedOn) entry_.based_on = command.value;
  if (command.word == Word::NextStyle) entry_.next = command.value;
  if (command.word == Word::OtherStyle) is_paragraph_style_ = false;
}

void StyleSheet::EndEntry(std::u16string_view name) {
  if (!is_paragraph_style_) return;
  const Group& group = reading_.ClosedGroup();
  TWPRTFTextStyle& style = entry_.own;
  entry_.name = NameOf(name.substr(0, std::min(name.find(u';'), kLongestName)));
  entry_.code_page = group.code_page;
  style.Attr = group.attr;
  style.Par = group.par;
  style.Par.ParFlags.Set(parKeepTogether, style.ParMask.Has(ParAttr::KeepTogether));
  style.Par.ParFlags.Set(parKeepWithNext, group.keep_with_next);
  style.ParMask.Set(ParAttr::KeepWithNext, group.keep_with_next);
  style.ParMask.Set(ParAttr::Number, style.Par.Number != 0);
  style.ParMask.Set(ParAttr::NumLevel, style.Par.NumLevel != 0);
  definitions_.try_emplace(number_ >= 0 ? number_ : static_cast<int>(definitions_.size()), std::move(entry_));
  entry_ = {};
}

void StyleSheet::Resolve(Definition& definition) {
  std::vector<const Definition*> ancestry{&definition};
  while (ancestry.size() < kLongestAncestry) {
    const auto base = definitions_.find(ancestry.back()->based_on);
    if (base == definitions_.end() || std::count(ancestry.begin(), ancestry.end(), &base->second) > 0) break;
    ancestry.push_back(&base->second);
  }
  TWPRTFTextStyle& resolved = definition.resolved.emplace();
  resolved.Attr.Font = definition.own.Attr.Font;
  resolved.Attr.Size = WPDefaultFontSize;
  int code_page = definition.code_page;
  for (; !ancestry.empty(); ancestry.pop_back()) {
    const TWPRTFTextStyle& own = ancestry.back()->own;
    CopyParAttrsByMask(resolved.Par, {}, own.Par, false, own.ParMask);
    CopyCharAttrsByMask(resolved.Attr, {}, own.Attr, false, own.CharMask);
    resolved.ParMask |= own.ParMask;
    resolved.CharMask |= own.CharMask;
    if (own.CharMask.Has(CharAttr::Font)) code_page = ancestry.back()->code_page;
  }
  definition.code_page = code_page;
}

void StyleSheet::Select(int number) {
  Group& group = reading_.group;
  if (number == 0) {
    group.par.StyleNo = 0;
    group.style = nullptr;
    return;
  }
  const auto found = definitions_.find(number);
  if (found == definitions_.end()) return reading_.Paragraph().ParFlags.Add(parTableOfContents);
  Definition& definition = found->second;
  if (!definition.resolved) Resolve(definition);
  group.style = &*definition.resolved;
  group.attr = group.style->Attr;
  group.code_page = definition.code_page;
  CopyParAttrsByMask(group.par, {}, group.style->Par, false, group.style->ParMask);
  group.par.StyleNo = Keep(definition);
}

int StyleSheet::Keep(const Definition& definition) {
  ParagraphStyles& styles = reading_.text.Styles;
  const int known = styles.FindStyle(definition.name);
  if (known != 0 || reading_.Loads(loDontAddReadParagraphStyleNames)) return known;
  const int number = styles.AddStyle(definition.name);
  if (number == 0 || reading_.text.Host().StyleCollection()) return number;
  *styles.GetStyle(number) = LookOf(definition);
  if (const auto normal = definitions_.find(0); normal != definitions_.end() && !reading_.reader.Inserting) {
    if (!normal->second.resolved) Resolve(normal->second);
    styles.Normal = LookOf(normal->second);
  }
  return number;
}

TWPRTFTextStyle StyleSheet::LookOf(const Definition& definition) const {
  TWPRTFTextStyle look = *definition.resolved;
  look.ParMask &= kWrittenByParagraphs;
  look.Name = definition.name;
  if (const auto next = definitions_.find(definition.next); next != definitions_.end())
    look.Next = next->second.name;
  return look;
}

}  // namespace quillbox::wp::rtf
