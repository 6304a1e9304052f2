#pragma once

#include <algorithm>

#include "platform/base/dates.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "platform/data/engine/engine_dates.h"
#include "platform/data/engine/expression/expression_functions.h"

// What the parser builds an expression from. Chains of AND, OR, + and * are flat, so that only brackets nest.
namespace quillbox::expression_nodes {

class Literal : public ExprNode {
 public:
  Literal(TAdsFieldType kind, double number, std::string text = {})
      : ExprNode(kind), number_(number), text_(std::move(text)) {}
  ExprValue Eval(EvalContext&) const override { return {number_, text_}; }
  const std::string& Text() const { return text_; }

 private:
  double number_;
  std::string text_;
};

inline TAdsFieldType KindOfField(const FieldInfo& field) {
  switch (field.type) {
    case kAdsLogical:
    case kAdsDate:
    case kAdsTimeStamp:
    case kAdsRaw: return field.type;
    case kAdsString:
    case kAdsMemo:
    case kAdsBinary:
    case kAdsImage: return kAdsString;
    default: return kAdsNumeric;
  }
}

class FieldNode : public ExprNode {
 public:
  FieldNode(int index, const FieldInfo& field) : ExprNode(KindOfField(field)), index_(index) {}
  int Index() const { return index_; }
  bool IsBlank(EvalContext& c) const override {
    return c.fields->IsEmpty(c.layout->fields[static_cast<std::size_t>(index_)], c.record);
  }
  bool IsMissing(EvalContext& c) const override {
    if (IsBlank(c)) return true;
    const FieldInfo& field = c.layout->fields[static_cast<std::size_t>(index_)];
    const std::string value = Shown(c, field.IsMemo());
    return value.empty() || (c.is_missing && *c.is_missing && (*c.is_missing)(value, field.name));
  }
  ExprValue Eval(EvalContext& c) const override {
    const FieldInfo& field = c.layout->fields[static_cast<std::size_t>(index_)];
    if (field.type == kAdsRaw) return {0, c.fields->Bytes(field, c.record)};
    if (field.type == kAdsString) return {0, InProcessPage(c, field, c.fields->Bytes(field, c.record))};
    if (field.type == kAdsNumeric)
      return {c.fields->Number(field, c.record), LongDigits(c.fields->Bytes(field, c.record))};
    if (!field.IsMemo()) return {c.fields->Number(field, c.record), {}};
    const std::uint32_t block = c.fields->MemoBlock(field, c.record);
    if (block == 0 || !c.memo) return {};
    std::string text;
    c.memo->Read(block, text);
    if (!field.binary) c.memo->Texts(c.fields->Encoding()).Show(text);
    return {0, c.arena.Keep(text)};
  }

 private:
  // The value as the data sets give it.
  std::string Shown(EvalContext& c, bool memo) const {
    static constexpr std::string_view kBlanks(" \0\t\r\n", 5);
    const ExprValue value = Eval(c);
    switch (Kind()) {
      case kAdsString: return std::string(TrimmedRight(memo ? PlainText(c, value.text) : value.text, kBlanks));
      case kAdsLogical: return value.number != 0 ? "True" : "False";
      case kAdsDate: return DateToStr(value.number - kJulianOfDayZero);
      case kAdsTimeStamp: return DateTimeToStr(value.number / kMsPerDay - kJulianOfDayZero);
      default: return value.text.empty() ? FloatToStr(value.number) : std::string(value.text);
    }
  }
  static std::string_view InProcessPage(EvalContext& c, const FieldInfo& field, std::string_view bytes) {
    const TextEncoding& encoding = c.fields->Encoding();
    if (encoding.Same() || field.binary) return bytes;
    char* const text = c.arena.Take(bytes.size());
    std::copy(bytes.begin(), bytes.end(), text);
    return {text, encoding.ToProcess(text, bytes.size())};
  }
  int index_;
};

class Not : public ExprNode {
 public:
  explicit Not(ExprNodePtr part) : ExprNode(kAdsLogical), part_(std::move(part)) {}
  ExprValue Eval(EvalContext& c) const override { return {part_->Eval(c).number == 0 ? 1.0 : 0.0, {}}; }

 private:
  ExprNodePtr part_;
};

class AllOrAny : public ExprNode {
 public:
  AllOrAny(bool all, ExprArguments parts) : ExprNode(kAdsLogical), all_(all), parts_(std::move(parts)) {}
  ExprValue Eval(EvalContext& c) const override {
    for (const ExprNodePtr& part : parts_)
      if ((part->Eval(c).number != 0) != all_) return {all_ ? 0.0 : 1.0, {}};
    return {all_ ? 1.0 : 0.0, {}};
  }

 private:
  bool all_;
  ExprArguments parts_;
};

enum class Relation { Equal, SameText, NotEqual, Less, LessEqual, Greater, GreaterEqual, Within };

class Comparison : public ExprNode {
 public:
  Comparison(Relation relation, ExprNodePtr a, ExprNodePtr b)
      : ExprNode(kAdsLogical), relation_(relation), a_(std::move(a)), b_(std::move(b)) {}
  ExprValue Eval(EvalContext& c) const override { return {Holds(c) ? 1.0 : 0.0, {}}; }

 private:
  bool Holds(EvalContext& c) const {
    const ExprValue a = a_->Eval(c), b = b_->Eval(c);
    if (relation_ == Relation::Within) return b.text.find(a.text) != std::string_view::npos;
    const TAdsFieldType kind = a_->Kind() == kAdsRaw ? kAdsString : a_->Kind();
    const int order = CompareValues(kind, a, b, c.exact || relation_ == Relation::SameText);
    switch (relation_) {
      case Relation::NotEqual: return order != 0;
      case Relation::Less: return order < 0;
      case Relation::LessEqual: return order <= 0;
      case Relation::Greater: return order > 0;
      case Relation::GreaterEqual: return order >= 0;
      default: return order == 0;
    }
  }
  Relation relation_;
  ExprNodePtr a_, b_;
};

// a + b - c of numbers and dates, a * b / c.
class Arithmetic : public ExprNode {
 public:
  Arithmetic(TAdsFieldType kind, ExprArguments parts, std::string signs)
      : ExprNode(kind), parts_(std::move(parts)), signs_(std::move(signs)) {}
  ExprValue Eval(EvalContext& c) const override {
    double result = parts_[0]->Eval(c).number;
    for (std::size_t i = 1; i < parts_.size(); ++i) {
      const double next = parts_[i]->Eval(c).number;
      switch (signs_[i - 1]) {
        case '+': result += next; break;
        case '-': result -= next; break;
        case '*': result *= next; break;
        default: result = next == 0 ? 0 : result / next;
      }
    }
    return {result, {}};
  }

 private:
  ExprArguments parts_;
  std::string signs_;
};

// "-" moves the blanks at the end of what stands before it to the end of the whole.
class Concatenation : public ExprNode {
 public:
  Concatenation(ExprArguments parts, std::string signs)
      : ExprNode(kAdsString), parts_(std::move(parts)), signs_(std::move(signs)) {}
  ExprValue Eval(EvalContext& c) const override {
    std::string text(parts_[0]->Eval(c).text);
    for (std::size_t i = 1; i < parts_.size(); ++i) {
      std::size_t blanks = 0;
      if (signs_[i - 1] == '-') {
        const std::size_t length = text.find_last_not_of(' ') + 1;
        blanks = text.size() - length;
        text.resize(length);
      }
      text += parts_[i]->Eval(c).text;
      text.append(blanks, ' ');
    }
    return {0, c.arena.Keep(text)};
  }
  const ExprArguments& Parts() const { return parts_; }
  bool Plain() const { return signs_.find('-') == std::string::npos; }

 private:
  ExprArguments parts_;
  std::string signs_;
};

class CallNode : public ExprNode {
 public:
  CallNode(const ExprFunction& function, TAdsFieldType kind, ExprArguments arguments)
      : ExprNode(kind), function_(function), arguments_(std::move(arguments)) {}
  ExprValue Eval(EvalContext& c) const override { return function_.eval(c, arguments_); }

 private:
  const ExprFunction& function_;
  ExprArguments arguments_;
};

// A date compared with a time stamp stands for its midnight.
class Midnight : public ExprNode {
 public:
  explicit Midnight(ExprNodePtr date) : ExprNode(kAdsTimeStamp), date_(std::move(date)) {}
  ExprValue Eval(EvalContext& c) const override { return {date_->Eval(c).number * kMsPerDay, {}}; }

 private:
  ExprNodePtr date_;
};

}  // namespace quillbox::expression_nodes
