#include "tableaccess/field_values.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>

#include "platform/base/ansi.h"
#include "platform/base/byte_order.h"
#include "platform/base/collation.h"
#include "platform/base/dates.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "tableaccess/errors.h"

namespace quillbox {
namespace {

constexpr std::int64_t kJulianOffset = 1721425;  // Julian day of day 0 of FieldData
constexpr std::int16_t kNoShortInt = INT16_MIN;
constexpr std::string_view kPadding(" \0", 2);

bool AllOf(std::string_view bytes, char wanted) {
  return std::all_of(bytes.begin(), bytes.end(), [wanted](char c) { return c == wanted; });
}

bool IsBlank(std::string_view bytes) { return TrimmedLeft(bytes, kPadding).empty(); }

bool DecodeNumber(const TACEFieldDef& def, std::string_view text, FieldData* data) {
  text = Trimmed(text, kPadding);
  if (!text.empty() && text.front() == '+') text.remove_prefix(1);
  constexpr size_t kExactDigits = 15;
  if (!text.empty() && text.size() <= kExactDigits && std::all_of(text.begin(), text.end(), IsDigit)) {
    data->integer = 0;
    for (const char c : text) data->integer = data->integer * 10 + (c - '0');
    data->real = static_cast<double>(data->integer);
    return true;
  }
  data->text = LongDigits(text);
  // Other programs write decimals where none are declared, and decimal commas.
  std::string with_point;
  if (text.find(',') != std::string_view::npos) {
    with_point = text;
    std::replace(with_point.begin(), with_point.end(), ',', '.');
    text = with_point;
  }
  const char* const end = text.data() + text.size();
  const auto result = std::from_chars(text.data(), end, data->real);
  if (result.ec != std::errc() || result.ptr != end || !std::isfinite(data->real)) return false;
  if (DeclaredType(def) != ftSmallint) return true;
  if (std::abs(data->real) > INT32_MAX) return false;
  data->integer = std::llround(data->real);
  return true;
}

bool DecodeDate(int year, int month, int day, FieldData* data) {
  TDateTime date;
  if (!TryEncodeDate(year, month, day, date)) return false;
  data->integer = static_cast<std::int64_t>(date) + kDayOffset;
  return true;
}

bool DecodeDigits(std::string_view text, FieldData* data) {
  if (text.size() < 8 ||
      !std::all_of(text.begin(), text.begin() + 8, [](char c) { return c >= '0' && c <= '9'; })) {
    return false;
  }
  const auto number = [&](int begin, int count) {
    int value = 0;
    for (int i = begin; i < begin + count; ++i) value = value * 10 + (text[i] - '0');
    return value;
  };
  return DecodeDate(number(0, 4), number(4, 2), number(6, 2), data);
}

}  // namespace

int TACEFieldDefs::IndexOf(std::string_view name) const {
  for (size_t i = 0; i < size(); ++i) {
    if (SameText((*this)[i].name, name)) return static_cast<int>(i);
  }
  return -1;
}

TFieldType DeclaredType(const TACEFieldDef& def) {
  switch (def.type) {
    case kAdsLogical: return ftBoolean;
    case kAdsNumeric: return def.decimals > 0 || def.length > 4 ? ftFloat : ftSmallint;
    case kAdsDate:
    case kAdsCompactDate: return ftDate;
    case kAdsString: return ftString;
    case kAdsMemo:
    case kAdsVarChar: return ftMemo;
    case kAdsBinary:
    case kAdsImage: return ftBlob;
    case kAdsDouble: return ftFloat;
    case kAdsInteger: return ftInteger;
    case kAdsShortInt: return ftSmallint;
    case kAdsTime: return ftTime;
    case kAdsTimeStamp: return ftDateTime;
    case kAdsAutoInc: return ftAutoInc;
    case kAdsRaw: return ftBytes;
    case kAdsCurrency: return ftCurrency;
    default: return ftUnknown;
  }
}

int DeclaredSize(const TACEFieldDef& def) {
  if (def.type == kAdsString || def.type == kAdsRaw) return def.length;
  return IsBlobKind(def.type) ? 1 : 0;
}

bool IsFieldEmptyRaw(const TACEFieldDef& def, const char* image, int table_type) {
  const char* const place = image + def.offset;
  const std::string_view bytes(place, def.length);
  if (IsBlobKind(def.type)) return LoadLittle<std::int32_t>(place) == 0;
  if (table_type != kAdsAdt) {
    switch (def.type) {
      case kAdsLogical:
        return std::string_view("1TYty0FNfn").find(*place) == std::string_view::npos;  // "?" is unset
      case kAdsNumeric:
      case kAdsString: return IsBlank(bytes);
      case kAdsDate: return (def.length == 4 && LoadLittle<std::int32_t>(place) == 0) || IsBlank(bytes);
      case kAdsShortInt:
      case kAdsAutoInc: return false;
      case kAdsTimeStamp: return IsBlank(bytes.substr(0, 4));
      case kAdsRaw: return IsBlank(bytes);
      default: break;  // as in the other kind of table
    }
  }
  switch (def.type) {
    case kAdsLogical: return *place == ' ';
    case kAdsNumeric:
    case kAdsDate:
    case kAdsString:
    case kAdsCompactDate:
    case kAdsRaw: return AllOf(bytes, '\0');
    case kAdsDouble:
    case kAdsCurrency: return bytes == kAdsNoDouble;
    case kAdsInteger: return bytes == kAdsNoInteger;
    case kAdsShortInt: return LoadLittle<std::int16_t>(place) == kNoShortInt;
    case kAdsTime:
    case kAdsAutoInc: return LoadLittle<std::int32_t>(place) == -1;
    case kAdsTimeStamp: return LoadLittle<std::int32_t>(place) == 0;
    default: return true;
  }
}

bool DecodeFieldValue(const TACEFieldDef& def, const char* image, int table_type, FieldData* data) {
  if (IsFieldEmptyRaw(def, image, table_type)) return false;
  FieldData unused;
  if (!data) data = &unused;
  const char* const place = image + def.offset;
  switch (def.type) {
    case kAdsLogical: data->integer = std::strchr("1TYty", *place) != nullptr; return true;
    case kAdsNumeric: return DecodeNumber(def, {place, static_cast<size_t>(def.length)}, data);
    case kAdsDate:
      if (def.length != 4) return DecodeDigits({place, static_cast<size_t>(def.length)}, data);
      data->integer = LoadLittle<std::int32_t>(place) - kJulianOffset;
      return true;
    case kAdsString: {
      const void* const nul = std::memchr(place, '\0', def.length);
      size_t length = nul ? static_cast<const char*>(nul) - place : def.length;
      // Wide fields are mostly blanks: eight at a time.
      while (length >= 8 && LoadLittle<std::uint64_t>(place + length - 8) == 0x2020202020202020u) length -= 8;
      while (length > 0 && place[length - 1] == ' ') --length;
      data->text = {place, length};
      return true;
    }
    case kAdsCompactDate: {
      const auto* const b = reinterpret_cast<const unsigned char*>(place);
      return DecodeDate(b[0] * 128 + (b[1] >> 1), (b[1] & 1) * 8 + (b[2] >> 5), b[2] & 31, data);
    }
    case kAdsDouble:
    case kAdsCurrency: data->real = LoadLittle<double>(place); return true;
    case kAdsInteger:
    case kAdsAutoInc:
    case kAdsTime: data->integer = LoadLittle<std::int32_t>(place); return true;
    case kAdsShortInt: data->integer = LoadLittle<std::int16_t>(place); return true;
    case kAdsTimeStamp:
      data->real = std::max(0.0, (LoadLittle<std::int32_t>(place) - kJulianOffset) * kMillisecondsPerDay +
                                     LoadLittle<std::int32_t>(place + 4));
      return true;
    case kAdsRaw: data->text = {place, static_cast<size_t>(def.length)}; return true;
    default: return true;  // a blob: there is one
  }
}

namespace {

std::string NumberText(const TACEFieldDef& def, const FieldData& data) {
  if (DeclaredType(def) == ftSmallint) return IntToStr(data.integer);
  const int precision = std::min(18, def.decimals > 0 ? def.length - 1 : def.length);
  std::string text = FloatToStrF(data.real, FloatFormat::Fixed, precision, def.decimals);
  std::replace(text.begin(), text.end(), Formats().decimal_separator, '.');
  return text;
}

void EncodeNothing(const TACEFieldDef& def, int table_type, char* place) {
  const bool has_mark =
      def.type == kAdsTime || def.type == kAdsDouble || def.type == kAdsCurrency || def.type == kAdsInteger;
  if (table_type != kAdsAdt && !has_mark) {
    std::memset(place, def.type <= kAdsString ? ' ' : '\0', def.length);
    return;
  }
  std::memset(place, def.type == kAdsLogical ? ' ' : '\0', def.length);
  switch (def.type) {
    case kAdsDouble:
    case kAdsCurrency: kAdsNoDouble.copy(place, kAdsNoDouble.size()); break;
    case kAdsInteger: kAdsNoInteger.copy(place, kAdsNoInteger.size()); break;
    case kAdsShortInt: StoreLittle(place, kNoShortInt); break;
    case kAdsTime:
    case kAdsAutoInc: StoreLittle<std::int32_t>(place, -1); break;
    case kAdsTimeStamp: StoreLittle<std::int32_t>(place + 4, -1); break;
    default: break;
  }
}

}  // namespace

void EncodeFieldValue(const TACEFieldDef& def, const FieldData* data, int table_type, char* image,
                      const TAdsDataSet* data_set) {
  char* const place = image + def.offset;
  const size_t length = def.length;
  if (!data) return EncodeNothing(def, table_type, place);
  switch (def.type) {
    case kAdsLogical: *place = data->integer ? 'T' : 'F'; break;
    case kAdsNumeric: {
      const std::string text = NumberText(def, *data);
      if (text.size() > length || text.find_first_not_of("0123456789.-") != std::string::npos) {
        RaiseLayerError(data_set, "Numeric out of range.");
      }
      std::memset(place, ' ', length - text.size());
      std::memcpy(place + length - text.size(), text.data(), text.size());
      break;
    }
    case kAdsDate:
    case kAdsCompactDate: {
      if (def.length == 4) {
        StoreLittle(place, static_cast<std::int32_t>(data->integer + kJulianOffset));
        break;
      }
      int year, month, day;
      quillbox::DecodeDate(static_cast<double>(data->integer - kDayOffset), year, month, day);
      if (year < 1 || year > 9999) RaiseLayerError(data_set, "Something's wrong with ADS date functions");
      if (def.type == kAdsCompactDate) {
        const int high = year * 2 + (month >> 3);
        place[0] = static_cast<char>(high >> 8);
        place[1] = static_cast<char>(high);
        place[2] = static_cast<char>(month * 32 + day);
        break;
      }
      const std::string text = IntToStr(100000000 + year * 10000 + month * 100 + day).substr(1);
      if (text.size() > length) RaiseLayerError(data_set, "Something's wrong with ADS date functions");
      std::memcpy(place, text.data(), text.size());
      break;
    }
    case kAdsString: {
      const size_t count = std::min(length, data->text.size());
      std::memset(place, count == 0 && table_type == kAdsAdt ? '\0' : ' ', length);
      std::memcpy(place, data->text.data(), count);
      break;
    }
    case kAdsDouble:
    case kAdsCurrency: StoreLittle(place, data->real); break;
    case kAdsInteger:
    case kAdsAutoInc:
    case kAdsTime: StoreLittle(place, static_cast<std::int32_t>(data->integer)); break;
    case kAdsShortInt: StoreLittle(place, static_cast<std::int16_t>(data->integer)); break;
    case kAdsTimeStamp: {
      const double day = std::trunc(data->real / kMillisecondsPerDay);
      StoreLittle(place, static_cast<std::int32_t>(day + kJulianOffset));
      StoreLittle(place + 4, static_cast<std::int32_t>(std::lround(data->real - day * kMillisecondsPerDay)));
      break;
    }
    case kAdsRaw:
      std::memset(place, '\0', length);
      std::memcpy(place, data->text.data(), std::min(length, data->text.size()));
      break;
    default: break;
  }
}

}  // namespace quillbox
