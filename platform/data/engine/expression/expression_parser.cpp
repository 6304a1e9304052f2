#include <algorithm>
#include <charconv>

#include "platform/base/collation.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "platform/data/engine/engine_dates.h"
#include "platform/data/engine/engine_error.h"
#include "platform/data/engine/expression/expression.h"
#include "platform/data/engine/expression/expression_nodes.h"

namespace quillbox {

namespace {

using namespace expression_nodes;

class Parser {
 public:
  Parser(std::string_view text, const TableLayout& layout) : text_(text), layout_(layout) {
    for (std::size_t i = 0; i < layout.fields.size(); ++i)
      if (IsHeading(layout.fields[i].name)) headings_.push_back(static_cast<int>(i));
  }

  ExprNodePtr Parse() {
    ExprNodePtr root = Disjunction();
    SkipBlanks();
    if (at_ < text_.size()) Fail("is not expected here");
    return root;
  }

 private:
  static constexpr int kDeepest = 200;

  [[noreturn]] void Fail(const std::string& reason) {
    const std::string_view name = PeekName();
    std::string place(name.empty() ? text_.substr(at_, 20) : name);
    place = place.empty() ? "The end" : "\"" + place + "\"";
    std::string whole(text_.substr(0, 200));
    if (whole.size() < text_.size()) whole += "...";
    throw EngineError(kAdsBadExpression,
                      "The expression " + whole + " cannot be used. " + place + " " + reason + ".");
  }

  void SkipBlanks() {
    while (at_ < text_.size() && static_cast<unsigned char>(text_[at_]) <= ' ') ++at_;
  }
  bool Take(std::string_view sign) {
    SkipBlanks();
    if (text_.substr(at_, sign.size()) != sign) return false;
    at_ += sign.size();
    return true;
  }
  static bool InName(char c) { return IsDigit(c) || c == '_' || IsCharAlpha(c); }
  std::string_view PeekName() {
    SkipBlanks();
    std::size_t end = at_;
    while (end < text_.size() && InName(text_[end])) ++end;
    return text_.substr(at_, end - at_);
  }
  // Some programs leave the headings of a worksheet as they are: "Age group", "Q1-2", "2nd".
  static bool IsHeading(std::string_view name) {
    return std::any_of(name.begin(), name.end(), IsCharAlpha) &&
           (IsDigit(name[0]) || !std::all_of(name.begin(), name.end(), InName));
  }
  // The longest field of such a name that stands here, or -1.
  int PeekHeading() {
    SkipBlanks();
    const std::string_view rest = text_.substr(at_);
    int found = -1;
    std::size_t longest = 0;
    for (const int index : headings_) {
      const std::string_view name = FieldAt(index).name;
      const bool goes_on = name.size() < rest.size() && InName(name.back()) && InName(rest[name.size()]);
      if (name.size() <= longest || goes_on || !SameLetters(rest.substr(0, name.size()), name)) continue;
      found = index;
      longest = name.size();
    }
    return found;
  }
  const FieldInfo& FieldAt(int index) const { return layout_.fields[static_cast<std::size_t>(index)]; }

  // AND, .AND.
  bool TakeWord(std::string_view word) {
    SkipBlanks();
    const bool dotted = at_ < text_.size() && text_[at_] == '.';
    if (dotted) {
      const std::string_view rest = text_.substr(at_ + 1, word.size() + 1);
      if (rest.size() != word.size() + 1 || rest.back() != '.' || !SameText(rest.substr(0, word.size()), word))
        return false;
      at_ += word.size() + 2;
      return true;
    }
    if (!SameText(PeekName(), word)) return false;
    at_ += word.size();
    return true;
  }

  void Require(const ExprNode& node, TAdsFieldType kind, const char* name) {
    if (node.Kind() != kind) Fail(std::string("follows a value that should be ") + name);
  }

  ExprNodePtr Disjunction() {
    if (++depth_ > kDeepest) Fail("is nested too deeply");
    ExprNodePtr node = Chain("OR", false, [this] { return Chain("AND", true, [this] { return Negation(); }); });
    --depth_;
    return node;
  }

  template <class Next>
  ExprNodePtr Chain(std::string_view word, bool all, Next next) {
    ExprNodePtr first = next();
    if (!TakeWord(word)) return first;
    ExprArguments parts;
    Require(*first, kAdsLogical, "true or false");
    parts.push_back(std::move(first));
    do {
      parts.push_back(next());
      Require(*parts.back(), kAdsLogical, "true or false");
    } while (TakeWord(word));
    return std::make_unique<AllOrAny>(all, std::move(parts));
  }

  ExprNodePtr Negation() {
    bool negated = false, any = false;
    while (true) {
      SkipBlanks();
      const bool sign = text_.substr(at_, 1) == "!" && text_.substr(at_, 2) != "!=";
      if (sign)
        ++at_;
      else if (PeekHeading() >= 0 || !TakeWord("NOT"))  // "Not sure"
        break;
      negated = !negated;
      any = true;
    }
    ExprNodePtr node = Relations();
    if (any) Require(*node, kAdsLogical, "true or false");
    return negated ? std::make_unique<Not>(std::move(node)) : std::move(node);
  }

  ExprNodePtr Relations() {
    ExprNodePtr a = Sum();
    static constexpr std::pair<std::string_view, Relation> kSigns[] = {
        {"==", Relation::SameText},     {"=<", Relation::LessEqual}, {"=>", Relation::GreaterEqual},
        {"=", Relation::Equal},         {"<>", Relation::NotEqual},  {"!=", Relation::NotEqual},
        {"#", Relation::NotEqual},      {"<=", Relation::LessEqual}, {"<", Relation::Less},
        {">=", Relation::GreaterEqual}, {">", Relation::Greater},    {"$", Relation::Within}};
    const auto sign =
        std::find_if(std::begin(kSigns), std::end(kSigns), [this](const auto& s) { return Take(s.first); });
    if (sign == std::end(kSigns)) return a;
    ExprNodePtr b = Sum();
    if (a->Kind() == kAdsDate && b->Kind() == kAdsTimeStamp) a = std::make_unique<Midnight>(std::move(a));
    if (b->Kind() == kAdsDate && a->Kind() == kAdsTimeStamp) b = std::make_unique<Midnight>(std::move(b));
    if (a->Kind() != b->Kind() || (sign->second == Relation::Within && a->Kind() != kAdsString))
      Fail("follows a comparison of two values that differ in kind");
    return std::make_unique<Comparison>(sign->second, std::move(a), std::move(b));
  }

  ExprNodePtr Sum() {
    ExprNodePtr first = Product();
    ExprArguments parts;
    std::string signs;
    TAdsFieldType kind = first->Kind();
    parts.push_back(std::move(first));
    while (true) {
      const char sign = Take("+") ? '+' : Take("-") ? '-' : '\0';
      if (!sign) break;
      parts.push_back(Product());
      const TAdsFieldType next = parts.back()->Kind();
      if (kind == kAdsDate && next == kAdsDate && sign == '-')
        kind = kAdsNumeric;
      else if (kind == kAdsNumeric && next == kAdsDate && sign == '+')
        kind = kAdsDate;
      else if (!(kind == next && (kind == kAdsNumeric || kind == kAdsString)) &&
               !(kind == kAdsDate && next == kAdsNumeric))
        Fail("follows a sum of values that do not go together");
      signs += sign;
    }
    if (signs.empty()) return std::move(parts[0]);
    if (kind == kAdsString) return std::make_unique<Concatenation>(std::move(parts), std::move(signs));
    return std::make_unique<Arithmetic>(kind, std::move(parts), std::move(signs));
  }

  ExprNodePtr Product() {
    ExprArguments parts;
    std::string signs;
    parts.push_back(Signed());
    while (true) {
      const char sign = Take("*") ? '*' : Take("/") ? '/' : '\0';
      if (!sign) break;
      parts.push_back(Signed());
      for (const std::size_t i : {parts.size() - 2, parts.size() - 1}) Require(*parts[i], kAdsNumeric, "a number");
      signs += sign;
    }
    if (signs.empty()) return std::move(parts[0]);
    return std::make_unique<Arithmetic>(kAdsNumeric, std::move(parts), std::move(signs));
  }

  ExprNodePtr Signed() {
    bool minus = false, any = false;
    while (true) {
      const bool found = Take("-");
      if (!found && !Take("+")) break;
      minus ^= found;
      any = true;
    }
    ExprNodePtr node = Primary();
    if (any) Require(*node, kAdsNumeric, "a number");
    if (!minus) return node;
    ExprArguments parts;
    parts.push_back(std::make_unique<Literal>(kAdsNumeric, 0));
    parts.push_back(std::move(node));
    return std::make_unique<Arithmetic>(kAdsNumeric, std::move(parts), "-");
  }

  ExprNodePtr Primary() {
    if (const int heading = PeekHeading(); heading >= 0) {
      at_ += FieldAt(heading).name.size();
      return std::make_unique<FieldNode>(heading, FieldAt(heading));
    }
    if (Take("(")) {
      ExprNodePtr inner = Disjunction();
      if (!Take(")")) Fail("stands where \")\" is missing");
      return inner;
    }
    for (const auto& [open, close] : {std::pair("\"", '"'), std::pair("'", '\''), std::pair("[", ']')})
      if (Take(open)) return Text(close);
    for (const auto& [word, value] :
         {std::pair(".T.", 1), std::pair(".TRUE.", 1), std::pair(".F.", 0), std::pair(".FALSE.", 0)}) {
      const std::string_view name(word);
      if (SameText(text_.substr(at_, name.size()), name)) {
        at_ += name.size();
        return std::make_unique<Literal>(kAdsLogical, value);
      }
    }
    if (at_ < text_.size() && (IsDigit(text_[at_]) || text_[at_] == '.')) return Number();
    return Named();
  }

  ExprNodePtr Text(char close) {
    const std::size_t end = text_.find(close, at_);
    if (end == std::string_view::npos) Fail("begins a text without an end");
    auto literal = std::make_unique<Literal>(kAdsString, 0, std::string(text_.substr(at_, end - at_)));
    at_ = end + 1;
    return literal;
  }

  ExprNodePtr Number() {
    // Digits and one point only: in "5.AND." the point belongs to the word.
    std::size_t end = at_;
    bool point = false;
    while (end < text_.size() && (IsDigit(text_[end]) || (text_[end] == '.' && !point))) {
      const bool word_follows = text_[end] == '.' && end + 1 < text_.size() && IsCharAlpha(text_[end + 1]);
      if (word_follows) break;
      point |= text_[end++] == '.';
    }
    if (end == at_ || (end == at_ + 1 && point)) Fail("is not understood");
    const std::string_view digits = text_.substr(at_, end - at_);
    at_ = end;
    return std::make_unique<Literal>(kAdsNumeric, ParseNumber(digits), std::string(LongDigits(digits)));
  }

  ExprNodePtr Named() {
    const std::string_view name = PeekName();
    if (name.empty()) Fail("stands where a value should be");
    const std::size_t start = at_;
    at_ += name.size();
    if (Take("(")) {
      const ExprFunction* function = FindExprFunction(name);
      if (function) return FunctionCall(*function);
      at_ = start;
      Fail("is no function");
    }
    const int index = layout_.FindField(name);
    if (index < 0) {
      for (const bool value : {false, true})  // as results show them
        if (SameText(name, value ? "TRUE" : "FALSE")) return std::make_unique<Literal>(kAdsLogical, value);
      at_ = start;
      Fail("is no field of the table. A text needs quotation marks, as in CITY = \"Ulm\"");
    }
    return std::make_unique<FieldNode>(index, FieldAt(index));
  }

  ExprNodePtr FunctionCall(const ExprFunction& function) {
    ExprArguments arguments;
    if (!Take(")")) {
      do arguments.push_back(Disjunction());
      while (Take(","));
      if (!Take(")")) Fail("stands where \")\" is missing");
    }
    const TAdsFieldType kind = CheckArguments(function, arguments);
    if (function.name == "CTOD") CheckDate(*arguments[0]);
    return std::make_unique<CallNode>(function, kind, std::move(arguments));
  }

  // What is no date is a blank one, so "15/03/2020" would be earlier than all others.
  void CheckDate(const ExprNode& argument) {
    const auto* const written = dynamic_cast<const Literal*>(&argument);
    if (!written || Trimmed(written->Text(), " /.-").empty() || EngineDatePicture().Parse(written->Text()) != 0)
      return;
    Fail("follows \"" + written->Text() + "\", which is no date. Write it as " + EngineDatePicture().Text());
  }

  TAdsFieldType CheckArguments(const ExprFunction& function, const ExprArguments& arguments) {
    std::string_view wanted = function.arguments;
    const std::string name(function.name);
    bool optional = false;
    std::size_t given = 0;
    const ExprNode* same = nullptr;
    while (!wanted.empty()) {
      if (wanted[0] == '|') {
        optional = true;
        wanted.remove_prefix(1);
        continue;
      }
      const bool repeats = wanted.substr(1) == "...";
      if (given == arguments.size()) {
        if (!optional && !(repeats && given > 1)) Fail("follows " + name + "(), which needs more values");
        break;
      }
      const ExprNode& argument = *arguments[given++];
      const char letter = wanted[0];
      if (letter == '=' && !same) same = &argument;
      const bool fits = letter == '?'   ? true
                        : letter == '=' ? argument.Kind() == same->Kind()
                        : letter == 'S' ? argument.Kind() == kAdsString
                        : letter == 'N' ? argument.Kind() == kAdsNumeric
                        : letter == 'D' ? argument.Kind() == kAdsDate
                                        : argument.Kind() == kAdsLogical;
      if (!fits) Fail("follows " + name + "(), which was given a value of the wrong kind");
      if (!repeats) wanted.remove_prefix(1);
    }
    if (given < arguments.size()) Fail("follows " + name + "(), which was given too many values");
    return function.result ? function.result : same->Kind();
  }

  std::string_view text_;
  const TableLayout& layout_;
  std::vector<int> headings_;  // the fields that are named like one
  std::size_t at_ = 0;
  int depth_ = 0;
};

std::vector<int> FindPlainFields(const ExprNode& root) {
  if (const auto* field = dynamic_cast<const FieldNode*>(&root)) return {field->Index()};
  const auto* sum = dynamic_cast<const Concatenation*>(&root);
  if (!sum || !sum->Plain()) return {};
  std::vector<int> fields;
  for (const ExprNodePtr& part : sum->Parts()) {
    const auto* field = dynamic_cast<const FieldNode*>(part.get());
    if (!field) return {};
    fields.push_back(field->Index());
  }
  return fields;
}

}  // namespace

Expression::Expression(std::string_view text, const TableLayout& layout)
    : text_(text), root_(Parser(text_, layout).Parse()), plain_fields_(FindPlainFields(*root_)) {}

}  // namespace quillbox
