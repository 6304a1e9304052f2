#include "platform/data/engine/files/record_fields.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>

#include "platform/base/byte_order.h"
#include "platform/base/text_tools.h"
#include "platform/data/engine/engine_dates.h"
#include "platform/data/engine/engine_error.h"
#include "platform/data/engine/text/stored_text.h"

namespace quillbox {

namespace {

bool IsBlank(std::string_view bytes) {
  return std::all_of(bytes.begin(), bytes.end(), [](char c) { return c == ' ' || c == '\0'; });
}

// Some programs write asterisks for a number that is missing or too long.
bool HoldsNoNumber(std::string_view text) { return std::none_of(text.begin(), text.end(), IsDigit); }

bool IsTrue(char c) { return std::string_view("TtYy1").find(c) != std::string_view::npos; }

constexpr double kCurrencyUnits = 10000;

// Some programs write numbers with the decimal comma of their country.
double StoredNumber(std::string_view digits) {
  if (digits.find(',') == std::string_view::npos) return ParseNumber(digits);
  std::string text(digits);
  std::replace(text.begin(), text.end(), ',', '.');
  return ParseNumber(text);
}

// What stands for "no value" in the image of a binary number; empty for other fields.
std::string_view NoNumber(const FieldInfo& field) {
  if (field.type == kAdsInteger) return kAdsNoInteger;
  return field.type == kAdsDouble || field.type == kAdsCurrency ? kAdsNoDouble : std::string_view();
}

// A date as it may be typed: 20201231, 2020-12-31, or in the engine's format.
double ParseDay(std::string_view text) {
  if (text.size() >= 10 && text[4] == '-' && text[7] == '-')
    return JulianFromYmd(std::string(text.substr(0, 4)).append(text.substr(5, 2)).append(text.substr(8, 2)));
  const double julian = JulianFromYmd(text);
  return julian > 0 ? julian : EngineDatePicture().Parse(text);
}

std::string TimeStampText(double stamp) {
  const double day = std::floor(stamp / kMsPerDay);
  const int seconds = static_cast<int>((stamp - day * kMsPerDay) / 1000);
  char time[16];
  std::snprintf(time, sizeof time, " %02d:%02d:%02d", seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
  return EngineDatePicture().Format(day) + time;
}

}  // namespace

double ParseNumber(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(" +"), text.size()));
  double value = 0;
  std::from_chars(text.data(), text.data() + text.size(), value, std::chars_format::general);
  return std::isfinite(value) ? value : 0;
}

std::string NumberText(double value, int decimals) {
  char text[400];
  const auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, decimals).ptr;
  return {text, end};
}

std::string ShortestNumber(double value) {
  char text[400];
  const auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::fixed).ptr;
  return {text, end};
}

bool RecordFields::Flag(int bit, const char* record) const {
  return bit >= 0 && (record[layout_->null_flags + bit / 8] >> (bit % 8) & 1);
}

void RecordFields::SetFlag(int bit, char* record, bool on) const {
  if (bit < 0) return;
  char& byte = record[layout_->null_flags + bit / 8];
  byte = static_cast<char>(on ? byte | 1 << (bit % 8) : byte & ~(1 << (bit % 8)));
}

bool RecordFields::IsEmpty(const FieldInfo& field, const char* record) const {
  if (Flag(field.null_bit, record)) return true;
  const std::string_view bytes(record + field.offset, static_cast<std::size_t>(field.length));
  switch (field.type) {
    case kAdsLogical:
      return !IsTrue(bytes[0]) && std::string_view("FfNn0").find(bytes[0]) == std::string_view::npos;
    case kAdsMemo:
    case kAdsBinary:
    case kAdsImage: return MemoBlock(field, record) == 0;
    case kAdsDouble:
    case kAdsInteger:
    case kAdsCurrency: return false;
    case kAdsNumeric: return HoldsNoNumber(bytes);
    case kAdsString: return IsBlank(Bytes(field, record));
    default: return IsBlank(bytes);
  }
}

std::string_view RecordFields::Bytes(const FieldInfo& field, const char* record) const {
  std::size_t length = static_cast<std::size_t>(field.length);
  if (Flag(field.short_bit, record))
    length = std::min<std::size_t>(length - 1, static_cast<unsigned char>(record[field.offset + field.length - 1]));
  return {record + field.offset, length};
}

double RecordFields::Number(const FieldInfo& field, const char* record) const {
  if (Flag(field.null_bit, record)) return 0;
  const char* bytes = record + field.offset;
  switch (field.type) {
    case kAdsLogical: return IsTrue(*bytes);
    case kAdsNumeric: return StoredNumber({bytes, static_cast<std::size_t>(field.length)});
    case kAdsDate: return JulianFromYmd({bytes, 8});
    case kAdsDouble: return LoadLittle<double>(bytes);
    case kAdsInteger: return LoadLittle<std::int32_t>(bytes);
    case kAdsCurrency: return static_cast<double>(LoadLittle<std::int64_t>(bytes)) / kCurrencyUnits;
    case kAdsTimeStamp:
      if (IsBlank({bytes, 8})) return 0;
      return LoadLittle<std::int32_t>(bytes) * kMsPerDay + LoadLittle<std::int32_t>(bytes + 4);
    default: return 0;
  }
}

std::uint32_t RecordFields::MemoBlock(const FieldInfo& field, const char* record) const {
  if (Flag(field.null_bit, record)) return 0;
  const char* const bytes = record + field.offset;
  constexpr std::uint32_t kBlanks = 0x20202020;
  if (field.length == 4) return LoadLittle<std::uint32_t>(bytes) == kBlanks ? 0 : LoadLittle<std::uint32_t>(bytes);
  std::uint64_t number = 0;
  for (int i = 0; i < field.length; ++i)
    if (IsDigit(bytes[i])) number = number * 10 + static_cast<std::uint64_t>(bytes[i] - '0');
  return number <= 0xFFFFFFFF ? static_cast<std::uint32_t>(number) : 0;
}

void RecordFields::GetText(const FieldInfo& field, const char* record, std::string& text) const {
  switch (field.type) {
    case kAdsString:
      text.assign(Bytes(field, record));
      if (!field.binary) StoredText(Encoding()).Show(text);
      text.resize(static_cast<std::size_t>(field.length), ' ');
      return;
    case kAdsRaw: text.assign(Bytes(field, record)); return;
    case kAdsDouble:
    case kAdsInteger:
    case kAdsCurrency: text = IsEmpty(field, record) ? "" : ShortestNumber(Number(field, record)); return;
    case kAdsNumeric:
      text.assign(record + field.offset, static_cast<std::size_t>(field.length));
      std::replace(text.begin(), text.end(), ',', '.');
      return;
    case kAdsTimeStamp: text = IsEmpty(field, record) ? "" : TimeStampText(Number(field, record)); return;
    default: text.assign(record + field.offset, static_cast<std::size_t>(field.length));
  }
}

bool RecordFields::DifferInMemosOnly(const char* a, const char* b) const {
  const auto without_memos = [this](const char* record) {
    std::string bytes(record, static_cast<std::size_t>(layout_->record_length));
    for (const FieldInfo& field : layout_->fields)
      if (field.IsMemo()) SetEmpty(field, bytes.data());
    return bytes;
  };
  return without_memos(a) == without_memos(b);
}

void RecordFields::MakeImage(const char* record, char* image) const {
  std::memcpy(image, record, static_cast<std::size_t>(layout_->record_length));
  if (Encoding().Same() && layout_->stored_as_seen) return;
  for (const FieldInfo& field : layout_->fields) {
    char* at = image + field.offset;
    const std::size_t length = static_cast<std::size_t>(field.length);
    if (Flag(field.null_bit, record)) {
      std::memset(at, field.type >= kAdsDouble || field.length == 4 ? 0 : ' ', length);
      std::copy(NoNumber(field).begin(), NoNumber(field).end(), at);
    } else if (field.type == kAdsString) {
      std::size_t used = Bytes(field, record).size();
      if (!field.binary) used = Encoding().ToProcess(at, used);
      std::memset(at + used, ' ', length - used);
    } else if (field.type == kAdsCurrency) {
      StoreLittle(at, Number(field, record));
    } else if (field.type == kAdsTimeStamp && IsBlank({at, length})) {
      std::memset(at, 0, length);
    }
  }
}

void RecordFields::Clear(char* record) const {
  std::memset(record, ' ', static_cast<std::size_t>(layout_->record_length));
  std::memset(record + layout_->null_flags, 0, static_cast<std::size_t>(layout_->null_flags_length));
  for (const FieldInfo& field : layout_->fields) SetEmpty(field, record);
}

void RecordFields::SetEmpty(const FieldInfo& field, char* record) const {
  const bool zero = field.type >= kAdsDouble || (field.IsMemo() && field.length == 4);
  std::memset(record + field.offset, zero ? 0 : ' ', static_cast<std::size_t>(field.length));
  SetFlag(field.null_bit, record, true);
  SetFlag(field.short_bit, record, true);
  if (field.short_bit >= 0) record[field.offset + field.length - 1] = 0;
}

void RecordFields::Refuse(const FieldInfo& field, std::string_view value) {
  std::string shown(value.substr(0, 60));
  if (shown.size() < value.size()) shown += "...";
  throw EngineError(kAdsValueRefused,
                    "The value \"" + shown + "\" does not fit into column \"" + field.name + "\".");
}

void RecordFields::SetDigits(const FieldInfo& field, char* record, std::string_view digits) const {
  const std::size_t length = static_cast<std::size_t>(field.length);
  if (digits.size() > length) Refuse(field, digits);
  char* const at = record + field.offset;
  std::memset(at, ' ', length - digits.size());
  std::memcpy(at + length - digits.size(), digits.data(), digits.size());
  SetFlag(field.null_bit, record, false);
}

void RecordFields::SetNumber(const FieldInfo& field, char* record, double value) const {
  char* at = record + field.offset;
  SetFlag(field.null_bit, record, false);
  if (field.type == kAdsNumeric) {
    if (!std::isfinite(value)) Refuse(field, ShortestNumber(value));
    SetDigits(field, record, NumberText(value, field.decimals));
  } else if (field.type == kAdsInteger) {
    if (!(std::abs(value) <= 2147483647)) Refuse(field, ShortestNumber(value));
    StoreLittle(at, static_cast<std::int32_t>(std::round(value)));
  } else if (field.type == kAdsCurrency) {
    if (!(std::abs(value) < 9e14)) Refuse(field, ShortestNumber(value));
    StoreLittle(at, static_cast<std::int64_t>(std::round(value * kCurrencyUnits)));
  } else {
    StoreLittle(at, value);
  }
}

void RecordFields::SetText(const FieldInfo& field, char* record, std::string_view text,
                           const TextOrigins* origins) const {
  char* at = record + field.offset;
  const std::size_t length = static_cast<std::size_t>(field.length);
  if (field.type != kAdsString && IsBlank(text)) return SetEmpty(field, record);
  switch (field.type) {
    case kAdsString:
    case kAdsRaw: {
      const std::string_view given = text;
      std::string stored;
      if (field.type == kAdsString && !field.binary && !Encoding().Same()) {
        stored = StoredText(Encoding())
                     .Store(TrimmedRight(text), TrimmedRight(Bytes(field, record)), field.name, origins);
        text = stored;
      }
      while (text.size() > length && text.back() == ' ') text.remove_suffix(1);
      if (text.size() > length) Refuse(field, TrimmedRight(given));
      SetFlag(field.null_bit, record, false);
      std::memset(at, ' ', length);
      std::copy(text.begin(), text.end(), at);
      if (field.short_bit < 0) return;
      if (field.letter == 'V') text = TrimmedRight(text);
      SetFlag(field.short_bit, record, text.size() < length);
      if (text.size() < length) at[length - 1] = static_cast<char>(text.size());
      return;
    }
    case kAdsLogical:
      SetFlag(field.null_bit, record, false);
      *at = IsTrue(text[0]) || text.substr(0, 2) == ".T" || text.substr(0, 2) == ".t" ? 'T' : 'F';
      return;
    case kAdsDate: {
      const double julian = ParseDay(text);
      if (julian == 0) Refuse(field, text);
      SetFlag(field.null_bit, record, false);
      std::memcpy(at, YmdFromJulian(julian).data(), 8);
      return;
    }
    case kAdsTimeStamp: {
      const std::size_t blank = text.find(' ');
      const double julian = ParseDay(text.substr(0, blank));
      if (julian == 0) Refuse(field, text);
      SetFlag(field.null_bit, record, false);
      const double ms = blank == std::string_view::npos ? 0 : ParseTimeOfDay(text.substr(blank));
      StoreLittle(at, static_cast<std::int32_t>(julian));
      StoreLittle(at + 4, static_cast<std::int32_t>(ms));
      return;
    }
    default: {
      const std::string_view trimmed = Trimmed(text);
      double value = 0;
      const char* const from = trimmed.data() + (trimmed[0] == '+' ? 1 : 0);
      const auto result = std::from_chars(from, trimmed.data() + trimmed.size(), value);
      if (result.ec != std::errc() || result.ptr != trimmed.data() + trimmed.size()) Refuse(field, text);
      // Digits that suit the column stay as they are: a double cannot hold all of a long number.
      const std::size_t point = std::min(trimmed.find('.'), trimmed.size() - 1);
      const bool suits = trimmed.find_first_not_of("-.0123456789") == std::string_view::npos &&
                         IsDigit(trimmed.back()) && static_cast<int>(trimmed.size() - 1 - point) == field.decimals;
      if (field.type == kAdsNumeric && suits)
        SetDigits(field, record, trimmed);
      else
        SetNumber(field, record, value);
    }
  }
}

void RecordFields::SetImageBytes(const FieldInfo& field, char* record, std::string_view bytes) const {
  if (field.type == kAdsString || field.type == kAdsNumeric || field.type == kAdsLogical ||
      field.type == kAdsDate || field.type == kAdsRaw)
    return SetText(field, record, bytes);
  if (bytes.size() != static_cast<std::size_t>(field.length))
    throw EngineError(kAdsBadArgument, "Wrong length of a value for column \"" + field.name + "\".");
  if (bytes == NoNumber(field)) return SetEmpty(field, record);
  if (field.type == kAdsCurrency) return SetNumber(field, record, LoadLittle<double>(bytes.data()));
  SetFlag(field.null_bit, record, false);
  std::memcpy(record + field.offset, bytes.data(), bytes.size());
}

void RecordFields::SetMemoBlock(const FieldInfo& field, char* record, std::uint32_t block) const {
  SetEmpty(field, record);
  SetFlag(field.null_bit, record, false);
  if (block == 0) return;
  char* at = record + field.offset;
  if (field.length == 4) return StoreLittle(at, block);
  const std::string digits = std::to_string(block);
  std::memcpy(at + field.length - static_cast<int>(digits.size()), digits.data(), digits.size());
}

}  // namespace quillbox
