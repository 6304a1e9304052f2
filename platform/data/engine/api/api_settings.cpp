#include <algorithm>
#include <cstdio>

#include "platform/data/engine/api/api_call.h"
#include "platform/data/engine/engine_dates.h"
#include "platform/data/engine/expression/expression_functions.h"

namespace quillbox {

namespace {

struct LastError {
  std::uint32_t code = kAdsOk;
  std::string text;
};
thread_local LastError g_last_error;
std::function<void(const std::string&, const std::string&)> g_error_box;
int g_decimals = 2;

struct CodeText {
  std::uint32_t code;
  const char* text;
};
constexpr CodeText kTexts[] = {
    {kAdsOk, "No error."},
    {kAdsCustomUnknown, "It is not known whether the index takes its keys from the program."},
    {kAdsRecordUnreachable, "There is no such record."},
    {kAdsNotConnected, "There is no connection."},
    {kAdsNoFilter, "No filter is set."},
    {kAdsNoScope, "No scope is set."},
    {kAdsNoRelativePosition, "There is no current record in this order."},
    {kAdsPermission, "Permission denied."},
    {kAdsNoMoreTables, "There are no more tables."},
    {kAdsStaticView, "The rows of this view cannot be changed."},
    {kAdsNoCurrentRecord, "There is no current record."},
    {kAdsNothingToCancel, "There is no change to cancel."},
    {kAdsBadStatement, "There is no such statement."},
    {kAdsNoRowCount, "The statement changed no rows."},
    {kAdsNotInDictionary, "The table is in no data dictionary."},
    {kAdsNoMoreObjects, "There are no more objects."},
    {kAdsNoProperty, "There is no such property."},
    {kAdsValueRefused, "A value does not fit into its column."},
    {kAdsBadHandle, "The table is not open."},
    {kAdsBadArgument, "A value is outside its range."},
    {kAdsFileNotFound, "The file does not exist."},
    {kAdsFileError, "The file cannot be read or written."},
    {kAdsFileDamaged, "The file is damaged."},
    {kAdsFileInUse, "The file is in use."},
    {kAdsNoSuchField, "There is no such field."},
    {kAdsNoSuchIndex, "There is no such index."},
    {kAdsBadExpression, "The expression cannot be used."},
    {kAdsDuplicateKey, "There is a record with this key already."},
    {kAdsUnsupported, "This kind of file cannot be used here."},
    {kAdsRecordLocked, "The record is being changed elsewhere."},
    {kAdsSqlError, "The statement cannot be carried out."},
};

}  // namespace

std::uint32_t AdsGetLastError(std::uint32_t& code, std::string& text) {
  code = g_last_error.code;
  text = g_last_error.text;
  return kAdsOk;
}

std::uint32_t AdsSetLastError(std::uint32_t code, std::string_view text) {
  g_last_error = {code, std::string(text)};
  return code;
}

std::uint32_t AdsGetErrorString(std::uint32_t code, std::string& text) {
  const auto found = std::find_if(std::begin(kTexts), std::end(kTexts),
                                  [code](const CodeText& entry) { return entry.code == code; });
  if (found == std::end(kTexts))
    return AdsSetLastError(kAdsBadArgument, "There is no error " + std::to_string(code) + ".");
  text = g_last_error.code == code && !g_last_error.text.empty() ? g_last_error.text : found->text;
  return kAdsOk;
}

std::uint32_t AdsShowError(std::string_view title) {
  if (g_error_box)
    g_error_box(std::string(title), g_last_error.text);
  else
    std::fprintf(stderr, "%.*s: %s\n", static_cast<int>(title.size()), title.data(), g_last_error.text.c_str());
  return kAdsOk;
}

void AdsSetPlainTextReader(std::function<std::string(std::string_view)> reader) {
  SetPlainTextReader(std::move(reader));
}

void AdsSetErrorBox(std::function<void(const std::string& title, const std::string& text)> box) {
  g_error_box = std::move(box);
}

std::uint32_t AdsGetVersion(std::uint32_t& major, std::uint32_t& minor, char& letter) {
  major = 1;
  minor = 0;
  letter = ' ';
  return kAdsOk;
}

std::uint32_t AdsSetDateFormat(std::string_view format) {
  if (EngineDatePicture().Set(format)) return kAdsOk;
  return AdsSetLastError(kAdsBadArgument,
                         "The date format \"" + std::string(format) + "\" needs day, month and year.");
}

std::uint32_t AdsGetDateFormat(std::string& format) {
  format = EngineDatePicture().Text();
  return kAdsOk;
}

std::uint32_t AdsSetDecimals(int decimals) {
  if (decimals < 0 || decimals > 20) return AdsSetLastError(kAdsBadArgument, "Decimals go from 0 to 20.");
  g_decimals = decimals;
  return kAdsOk;
}

std::uint32_t AdsGetDecimals(int& decimals) {
  decimals = g_decimals;
  return kAdsOk;
}

std::uint32_t AdsShowDeleted(bool show) {
  ShowDeleted(show);
  return kAdsOk;
}

std::uint32_t AdsGetDeleted(bool& shown) {
  shown = DeletedShown();
  return kAdsOk;
}

std::uint32_t AdsSetServerType(int mask) {
  if (mask < 1 || mask > 7) return AdsSetLastError(kAdsBadArgument, "At least one server type must be selected.");
  return kAdsOk;
}

std::uint32_t AdsCacheOpenTables(int count) {
  return count >= 0 ? kAdsOk : AdsSetLastError(kAdsBadArgument, "The number of cached tables cannot be negative.");
}

std::uint32_t AdsCacheOpenCursors(int count) { return AdsCacheOpenTables(count); }

std::uint32_t AdsGetNumOpenTables(int& count) {
  count = static_cast<int>(Handles().All(HandleKind::Table).size());
  return kAdsOk;
}

std::uint32_t AdsConvertStringToJulian(std::string_view yyyymmdd, double& julian) {
  const double value = JulianFromYmd(yyyymmdd);
  if (value == 0) return AdsSetLastError(kAdsBadArgument, "\"" + std::string(yyyymmdd) + "\" is no date.");
  julian = value;
  return kAdsOk;
}

std::uint32_t AdsConvertJulianToString(double julian, std::string& yyyymmdd) {
  int year = 0, month = 0, day = 0;
  if (!SplitJulian(julian, year, month, day)) return AdsSetLastError(kAdsBadArgument, "The date is out of range.");
  yyyymmdd = YmdFromJulian(julian);
  return kAdsOk;
}

std::uint32_t AdsConvertDateToJulian(std::string_view date, double& julian) {
  const double value = EngineDatePicture().Parse(date);
  if (value == 0) return AdsSetLastError(kAdsBadArgument, "\"" + std::string(date) + "\" is no date.");
  julian = value;
  return kAdsOk;
}

}  // namespace quillbox
