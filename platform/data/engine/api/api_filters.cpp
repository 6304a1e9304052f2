#include "platform/data/engine/api/api_call.h"

namespace quillbox {

std::uint32_t AdsSetFilter(TAdsHandle table, std::string_view expression) {
  return Call([&] { Resolve<Cursor>(table).SetFilter(expression); });
}

std::uint32_t AdsClearFilter(TAdsHandle table) {
  return Call([&] {
    if (!Resolve<Cursor>(table).ClearFilter()) throw EngineError(kAdsNoFilter, "No filter is set.");
  });
}

std::uint32_t AdsSetAOF(TAdsHandle table, std::string_view expression, int) {
  return AdsSetFilter(table, expression);
}

std::uint32_t AdsGetAOF(TAdsHandle table, std::string& expression) {
  return Call([&] {
    const Expression* filter = Resolve<Cursor>(table).Filter();
    if (!filter) throw EngineError(kAdsNoFilter, "No filter is set.");
    expression = filter->Text();
  });
}

std::uint32_t AdsClearAOF(TAdsHandle table) { return AdsClearFilter(table); }

std::uint32_t AdsSetExact22(TAdsHandle table, bool exact) {
  return Call([&] { Resolve<Cursor>(table).SetExact(exact); });
}

std::uint32_t AdsGetExact22(TAdsHandle table, bool& exact) {
  return Call([&] { exact = Resolve<Cursor>(table).Exact(); });
}

std::uint32_t AdsExpressionLongToShort(TAdsHandle table, std::string_view expression, std::string& result) {
  return Call([&] {
    Resolve<Cursor>(table);
    result = expression;
  });
}

std::uint32_t AdsExpressionShortToLong(TAdsHandle table, std::string_view expression, std::string& result) {
  return AdsExpressionLongToShort(table, expression, result);
}

std::uint32_t AdsEvalLogicalExpr(TAdsHandle table, std::string_view expression, bool& value) {
  return Call([&] {
    Cursor& cursor = Resolve<Cursor>(table);
    const Expression& parsed = cursor.Parsed(expression);
    if (parsed.Kind() != kAdsLogical)
      throw EngineError(kAdsBadExpression, "The expression " + parsed.Text() + " is neither true nor false.");
    value = parsed.Test(cursor.Context());
  });
}

std::uint32_t AdsEvalTestExpr(TAdsHandle table, std::string_view expression, int& type) {
  return Call([&] { type = Resolve<Cursor>(table).Parsed(expression).Kind(); });
}

std::uint32_t AdsSetMissingTest(TAdsHandle table, MissingTest test) {
  return Call([&] { Resolve<Cursor>(table).Data().SetMissingTest(std::move(test)); });
}

}  // namespace quillbox
