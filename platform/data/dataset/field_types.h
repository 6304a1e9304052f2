#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>

namespace quillbox {

enum TFieldType {
  ftUnknown,
  ftString,
  ftSmallint,
  ftInteger,
  ftWord,
  ftBoolean,
  ftFloat,
  ftCurrency,
  ftBCD,
  ftDate,
  ftTime,
  ftDateTime,
  ftBytes,
  ftVarBytes,
  ftAutoInc,
  ftBlob,
  ftMemo,
  ftGraphic,
  ftFmtMemo,
  ftParadoxOle,
  ftDBaseOle,
  ftTypedBinary,
  ftCursor,
};

enum TFieldKind {
  fkData,        // stored in the table
  fkCalculated,  // filled by OnCalcFields
  fkLookup,      // read from another data set
};

// A value of any type, for searches and parameters; monostate is "no value".
// Dates and times are doubles (TDateTime).
using Variant = std::variant<std::monostate, bool, std::int64_t, double, std::string>;
inline bool IsNull(const Variant& value) { return value.index() == 0; }

// One value on its way between a field and the record. The field's type says
// which member counts.
struct FieldData {
  std::int64_t integer = 0;  // whole numbers, 0 or 1, dates (days, 1 = 1 January of year 1), times (milliseconds)
  double real = 0;           // floats; dates with a time: milliseconds, counted from day 0
  // Strings, raw bytes, and the digits of whole numbers that `real` only comes near; borrowed, good until the
  // record changes.
  std::string_view text;
};

// Day number 0 of FieldData against day 0 of TDateTime.
inline constexpr int kDayOffset = 693594;
inline constexpr double kMillisecondsPerDay = 86400000.0;

}  // namespace quillbox
