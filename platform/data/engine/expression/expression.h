#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/data/engine/files/memo_file.h"
#include "platform/data/engine/files/record_fields.h"
#include "platform/data/engine/files/table_layout.h"

namespace quillbox {

// Room for the texts that an evaluation makes; all of it is free again at the next one.
class TextArena {
 public:
  char* Take(std::size_t size);
  std::string_view Keep(std::string_view text);
  void Reset();

 private:
  std::vector<std::unique_ptr<char[]>> blocks_;
  std::vector<std::size_t> sizes_;
  std::size_t block_ = 0, used_ = 0;
};

// Whether a value of a field stands for none, such as a 9 for "not asked".
using MissingTest = std::function<bool(const std::string& value, const std::string& field)>;

// What an expression looks at: one record of one table.
struct EvalContext {
  const TableLayout* layout = nullptr;
  const RecordFields* fields = nullptr;
  MemoFile* memo = nullptr;                 // may be missing
  const MissingTest* is_missing = nullptr;  // the table's
  const char* record = nullptr;
  std::uint32_t number = 0;
  bool exact = false;  // "=" compares whole texts, not the start of the left one
  TextArena arena;
};

// The kind of a value is known before it is computed. A logical is 0 or 1, a date
// a Julian day, a time or a time stamp counts milliseconds. A whole number with more
// digits than a double holds has them as its text.
struct ExprValue {
  double number = 0;
  std::string_view text;
};

class ExprNode {
 public:
  explicit ExprNode(TAdsFieldType kind) : kind_(kind) {}
  virtual ~ExprNode() = default;
  virtual ExprValue Eval(EvalContext& context) const = 0;
  virtual bool IsBlank(EvalContext&) const { return false; }    // a field without a value, which is not 0
  virtual bool IsMissing(EvalContext&) const { return false; }  // or with one that stands for none
  TAdsFieldType Kind() const { return kind_; }

 private:
  TAdsFieldType kind_;
};
using ExprNodePtr = std::unique_ptr<ExprNode>;

// An expression of the dBASE family, bound to the fields of one table.
class Expression {
 public:
  // Raises kAdsBadExpression with the place that cannot be understood.
  Expression(std::string_view text, const TableLayout& layout);

  const std::string& Text() const { return text_; }
  TAdsFieldType Kind() const { return root_->Kind(); }  // logical, numeric, date, string, time, time stamp, raw
  ExprValue Evaluate(EvalContext& context) const {
    context.arena.Reset();
    return root_->Eval(context);
  }
  bool Test(EvalContext& context) const { return Evaluate(context).number != 0; }

  // The fields of "NAME" or "NAME + TOWN"; none for anything beyond.
  const std::vector<int>& PlainFields() const { return plain_fields_; }

 private:
  std::string text_;
  ExprNodePtr root_;
  std::vector<int> plain_fields_;
};

// Negative, 0 or positive. Both values are of the same kind. With `exact` off a
// text equals another one that it begins with.
int CompareValues(TAdsFieldType kind, const ExprValue& a, const ExprValue& b, bool exact);

}  // namespace quillbox
