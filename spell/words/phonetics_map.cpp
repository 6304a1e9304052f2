#include "spell/words/phonetics_map.h"

#include <span>

#include "spell/words/word_list.h"

namespace quillbox::spelling {
namespace {

// `sources` are parted by blanks.
struct SoundRule {
  std::string_view sources, replacement;
  int consumed;
};

constexpr SoundRule kEnglishRules[] = {
    {"b", "b", 1},
    {"cia sio sia tia tio", "x", 1},
    {"ch sh", "x", 2},
    {"tch", "x", 3},
    {"ci ce cy s", "s", 1},
    {"c g k q", "k", 1},
    {"gha ghe ghi gho ghu ghy ck", "k", 2},
    {"dge dgy dgi", "j", 2},
    {"gi ge gy j", "j", 1},
    {"d t", "t", 1},
    {"f v", "f", 1},
    {"ph", "f", 2},
    {"gh ah eh ih oh uh", "", 2},
    {"gn", "n", 2},
    {"h", "h", 1},
    {"aha ahe ahi aho ahu eha ehe ehi eho ehu iha ihe ihi iho ihu oha ohe ohi oho ohu uha uhe uhi uho uhu", "h", 2},
    {"l", "l", 1},
    {"m", "m", 1},
    {"n", "n", 1},
    {"p", "p", 1},
    {"r", "r", 1},
    {"th", "0", 2},
    {"wa we wi wo wu wy", "w", 1},
    {"x", "ks", 1},
    {"ya ye yi yo yu", "y", 1},
    {"yy", "y", 2}};

// In code page 1251.
constexpr SoundRule kRussianRules[] = {
    {"\xE1", "\xE1\xFC", 1},              // б
    {"\xE2", "\xE2\xFC", 1},              // в
    {"\xE3", "\xE3\xFC", 1},              // г
    {"\xEB", "\xEB\xFC", 1},              // л
    {"\xEC", "\xEC\xFC", 1},              // м
    {"\xED", "\xED\xFC", 1},              // н
    {"\xEF", "\xEF\xFC", 1},              // п
    {"\xF0", "\xF0\xFC", 1},              // р
    {"\xF1", "\xF1\xFC", 1},              // с
    {"\xF2", "\xF2\xFC", 1},              // т
    {"\xE7", "\xF1", 1},                  // з
    {"\xE6", "\xF8", 1},                  // ж
    {"\xEA", "\xE3", 1},                  // к
    {"\xEE", "\xE0", 1},                  // о
    {"\xE4", "\xF2", 1},                  // д
    {"\xEE\xF0\xEE", "\xEE\xF0\xE0", 3},  // оро
    {"\xEE\xEB\xEE", "\xEE\xEB\xE0", 3},  // оло
    {"\xED\xED", "\xED", 2},              // нн
    {"\xF1\xF1", "\xF1", 2},              // сс
    {"\xE5\xE5", "\xE5", 2},              // ее
    {"\xE6\xE8", "\xE6\xFB", 2},          // жи
    {"\xF8\xE8", "\xF8\xFB", 2},          // ши
    {"\xF9", "\xF8\xFC", 1},              // щ
    {"\xF9\xF3", "\xF8\xFE", 2},          // щу
    {"\xF1\xF7", "\xF9", 2},              // сч
};

constexpr SoundRule kOtherRules[] = {{"b f p v", "b", 1}, {"c g j k q s x z", "k", 1},
                                     {"d t", "d", 1},     {"l", "l", 1},
                                     {"m n", "m", 1},     {"r", "r", 1}};

std::span<const SoundRule> RulesOf(int language) {
  if (PrimaryLanguage(language) == kEnglish) return kEnglishRules;
  if (PrimaryLanguage(language) == kRussian) return kRussianRules;
  return kOtherRules;
}

}  // namespace

void TReplaceNode::AddRule(std::string_view source, std::string_view replacement, int consumed) {
  if (source.empty()) {
    rule_ = Rule{std::string(replacement), consumed};
    return;
  }
  std::uint16_t& child = child_of_[static_cast<unsigned char>(source[0])];
  if (child == 0) {
    children_.push_back(std::make_unique<TReplaceNode>());
    child = static_cast<std::uint16_t>(children_.size());
  }
  children_[child - 1]->AddRule(source.substr(1), replacement, consumed);
}

const TReplaceNode::Rule* TReplaceNode::Match(std::string_view text) const {
  const Rule* longest = nullptr;
  for (const TReplaceNode* node = this;; text.remove_prefix(1)) {
    if (node->rule_) longest = &*node->rule_;
    const int child = text.empty() ? 0 : node->child_of_[static_cast<unsigned char>(text[0])];
    if (child == 0) return longest;
    node = node->children_[child - 1].get();
  }
}

void TReplaceNode::Clear() {
  child_of_.fill(0);
  children_.clear();
}

void TPhoneticsMap::SetLanguage(int language) {
  if (language == language_) return;
  language_ = language;
  Clear();
  for (const SoundRule& rule : RulesOf(language)) {
    for (std::string_view rest = rule.sources; !rest.empty();) {
      const std::string_view source = rest.substr(0, rest.find(' '));
      AddRule(source, rule.replacement, rule.consumed);
      rest.remove_prefix(std::min(rest.size(), source.size() + 1));
    }
  }
}

void TPhoneticsMap::SetDepth(int depth) {
  if (depth >= 1) depth_ = depth;
}

std::string TPhoneticsMap::GetPhoneticCode(std::string_view word) const {
  std::string lowered;
  if (!IsAllLower(word)) word = lowered = AnsiLowerCase(word);
  std::string code(word.substr(0, depth_));
  word.remove_prefix(code.size());
  for (int budget = CodeLimit; !word.empty();) {
    const Rule* rule = Match(word);
    word.remove_prefix(std::clamp<size_t>(rule ? rule->consumed : 1, 1, word.size()));
    if (!rule || (RemoveDuplicates && rule->consumed == 1 && rule->replacement.starts_with(code.back()))) continue;
    for (const char sound : rule->replacement) code += sound;
    budget -= static_cast<int>(rule->replacement.size());
    if (budget <= 0) break;
  }
  return code;
}

bool TPhoneticsMap::WithinDistance(std::string_view word, int distance) const {
  return distance <= std::ssize(word) / std::max(Divisor, 1) && distance <= MaxDistance;
}

std::string TPrefixMap::GetPhoneticCode(std::string_view word) const {
  return AnsiLowerCase(word.substr(0, GetDepth()));
}

}  // namespace quillbox::spelling
