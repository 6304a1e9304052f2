#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/data/engine/expression/expression.h"
#include "platform/data/engine/index/index_page.h"
#include "platform/data/engine/index/order_definition.h"

namespace quillbox {

// Turns the value of an order's key expression into bytes whose plain order is the
// order of the values, in the form that index files have.
class KeyMaker {
 public:
  // `key_length` 0: a new order, its length is found by FitLength.
  KeyMaker(std::string_view expression, const TableLayout& layout, int key_length);

  const Expression& Source() const { return expression_; }
  const KeyFormat& Format() const { return format_; }
  bool OfCurrency() const { return currency_; }
  // Texts have the length of the expression for an empty record, but no less than `longest`.
  void FitLength(EvalContext& empty_record, std::size_t longest);

  // Borrowed until the next call. A text may be shorter than its key.
  std::string_view Make(EvalContext& context);
  std::string_view Full(EvalContext& context);  // filled up, or cut
  std::string FromText(std::string_view text);  // a value that a user typed

 private:
  enum class Kind { Text, Number, Integer, Logical };
  std::string_view Encode(double value);

  Expression expression_;
  const TableLayout& layout_;
  const RecordFields fields_;
  Kind kind_ = Kind::Text;
  const FieldInfo* text_field_ = nullptr;  // the expression is this field: its bytes are the key
  bool currency_ = false;
  KeyFormat format_;
  std::string key_;
};

}  // namespace quillbox
