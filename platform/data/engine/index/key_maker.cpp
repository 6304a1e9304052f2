#include "platform/data/engine/index/key_maker.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "platform/base/byte_order.h"
#include "platform/data/engine/engine_dates.h"
#include "platform/data/engine/engine_error.h"

namespace quillbox {

KeyMaker::KeyMaker(std::string_view expression, const TableLayout& layout, int key_length)
    : expression_(expression, layout), layout_(layout), fields_(layout_) {
  const std::vector<int>& plain = expression_.PlainFields();
  const FieldInfo* field = plain.size() == 1 ? &layout.fields[static_cast<std::size_t>(plain[0])] : nullptr;
  const TAdsFieldType type = expression_.Kind();
  format_.length = key_length;
  if (type == kAdsString || type == kAdsRaw) {
    format_.fill = ' ';
    if (field && !field->IsMemo()) text_field_ = field;
  } else if (type == kAdsLogical) {
    kind_ = Kind::Logical;
    format_.length = 1;
  } else {
    // An integer field alone gives short keys, in files of other programs as well.
    const bool integer = field && field->type == kAdsInteger && key_length != 8;
    kind_ = integer ? Kind::Integer : Kind::Number;
    currency_ = field && field->type == kAdsCurrency;
    format_.length = integer ? 4 : 8;
  }
  if (key_length > 0 && format_.length != key_length)
    throw EngineError(kAdsBadExpression,
                      "The keys of the index do not fit its expression " + expression_.Text() + ".");
}

void KeyMaker::FitLength(EvalContext& empty_record, std::size_t longest) {
  if (kind_ != Kind::Text) return;
  const std::size_t length = text_field_ ? static_cast<std::size_t>(text_field_->length)
                                         : std::max(expression_.Evaluate(empty_record).text.size(), longest);
  format_.length = static_cast<int>(std::clamp<std::size_t>(length, 1, kLongestKey));
}

std::string_view KeyMaker::Encode(double value) {
  if (kind_ == Kind::Logical) {
    key_.assign(1, value != 0 ? 'T' : 'F');
  } else if (kind_ == Kind::Integer) {
    key_.resize(4);
    StoreBig32(key_.data(), static_cast<std::uint32_t>(static_cast<std::int32_t>(value)) ^ 0x80000000u);
  } else {
    constexpr std::uint64_t kSign = std::uint64_t{1} << 63;
    const std::uint64_t bits = std::bit_cast<std::uint64_t>(value == 0 ? 0.0 : value);
    key_.resize(8);
    StoreBig64(key_.data(), bits & kSign ? ~bits : bits | kSign);
  }
  return key_;
}

std::string_view KeyMaker::Make(EvalContext& context) {
  if (text_field_) return fields_.Bytes(*text_field_, context.record);
  const ExprValue value = expression_.Evaluate(context);
  if (kind_ != Kind::Text)
    return Encode(expression_.Kind() == kAdsTimeStamp ? value.number / kMsPerDay : value.number);
  if (fields_.Encoding().Same()) return value.text;
  key_ = fields_.Encoding().ToFile(value.text);
  return key_;
}

std::string_view KeyMaker::Full(EvalContext& context) {
  const std::string_view key = Make(context);
  const std::size_t length = static_cast<std::size_t>(format_.length);
  if (key.size() >= length) return key.substr(0, length);
  std::string full(key);
  full.resize(length, format_.fill);
  key_ = std::move(full);
  return key_;
}

std::string KeyMaker::FromText(std::string_view text) {
  switch (expression_.Kind()) {
    case kAdsString:
    case kAdsRaw: return fields_.Encoding().ToFile(text);
    case kAdsDate: {
      const double julian = JulianFromYmd(text);
      return std::string(Encode(julian > 0 ? julian : EngineDatePicture().Parse(text)));
    }
    case kAdsLogical: return std::string(Encode(text.find_first_of("TtYy1") != std::string_view::npos));
    default: return std::string(Encode(ParseNumber(text)));
  }
}

}  // namespace quillbox
