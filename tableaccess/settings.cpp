#include "tableaccess/settings.h"

#include <algorithm>

#include "platform/base/numbers.h"
#include "platform/base/properties.h"
#include "tableaccess/critical_section.h"

namespace quillbox {
namespace {

constexpr char kPlainDateFormat[] = "MM/dd/ccyy";
constexpr size_t kEngineFormatLength = 11, kKeptFormatLength = 12;

TCriticalSection g_instances_lock;
int g_instances = 0;

void CheckSetting(std::uint32_t code) {
  if (code != kAdsOk) throw AdsError(code);
}

void CountInstance(int change) {
  std::lock_guard lock(g_instances_lock);
  g_instances += change;
}

}  // namespace

TAdsSettings::TAdsSettings(TComponent* owner) : TComponent(owner) {
  CountInstance(1);
  try {
    if (g_instances > 1) throw Exception("Only one AdsSettings component is allowed per application");
    SetNumCachedCursors(25);
    date_format_ = Formats().short_date_format;
    if (AdsSetDateFormat(date_format_.substr(0, kEngineFormatLength)) != kAdsOk) {
      date_format_ = kPlainDateFormat;
      CheckSetting(AdsSetDateFormat(date_format_));
    }
    date_format_.resize(std::min(date_format_.size(), kKeptFormatLength));
    CheckSetting(AdsGetDecimals(decimals_));
    CheckSetting(AdsGetDeleted(show_deleted_));
    SetAdsServerTypes(stADS_REMOTE | stADS_AIS);
  } catch (...) {
    CountInstance(-1);
    throw;
  }
}

TAdsSettings::~TAdsSettings() { CountInstance(-1); }

const ClassInfo& TAdsSettings::Info() {
  using T = TAdsSettings;
  static const ClassInfo info = ClassTable<T>("TAdsSettings", TComponent::Info())
                                    .Property("DateFormat", &T::GetDateFormat, &T::SetDateFormat)
                                    .Property("NumDecimals", &T::GetNumDecimals, &T::SetNumDecimals)
                                    .Property("SetCalverDate", &T::GetSetCalverDate, &T::SetSetCalverDate)
                                    .Property("ShowDeleted", &T::GetShowDeleted, &T::SetShowDeleted)
                                    .Set("AdsServerTypes", {"stADS_LOCAL", "stADS_REMOTE", "stADS_AIS"},
                                         &T::GetAdsServerTypes, &T::SetAdsServerTypes, 0)
                                    .Property("NumCachedTables", &T::GetNumCachedTables, &T::SetNumCachedTables)
                                    .Property("NumCachedCursors", &T::GetNumCachedCursors, &T::SetNumCachedCursors);
  return info;
}
const ClassInfo& TAdsSettings::Class() const { return Info(); }

void TAdsSettings::SetDateFormat(const std::string& value) {
  const std::string format = value.empty() ? kPlainDateFormat : value;
  CheckSetting(AdsSetDateFormat(format.substr(0, kEngineFormatLength)));
  date_format_ = format.substr(0, kKeptFormatLength);
  if (!follow_dates_) return;
  std::string own = format;
  for (char& c : own) {
    if (c == 'C' || c == 'c' || c == 'Y') c = 'y';
  }
  replaced_format_ = Formats().short_date_format;
  Formats().short_date_format = own;
  const size_t separator = own.find_first_not_of("yMDmd");
  if (separator != std::string::npos) Formats().date_separator = own[separator];
}

// A form sets the format before this property: what the format did to the program's
// own is then taken back.
void TAdsSettings::SetSetCalverDate(bool follow) {
  if (!follow && Loading() && !replaced_format_.empty()) Formats().short_date_format = replaced_format_;
  follow_dates_ = follow;
}

void TAdsSettings::SetNumDecimals(int decimals) {
  CheckSetting(AdsSetDecimals(decimals));
  decimals_ = decimals;
}

void TAdsSettings::SetShowDeleted(bool show) {
  CheckSetting(AdsShowDeleted(show));
  show_deleted_ = show;
}

void TAdsSettings::SetAdsServerTypes(TAdsServerTypes types) {
  if (types == server_types_) return;
  if (types == 0) throw AdsSettingsError("At least one server type must be selected.");
  CheckSetting(AdsSetServerType(static_cast<int>(types)));
  server_types_ = types;
}

void TAdsSettings::SetNumCachedTables(int count) {
  if (count < 0) throw Exception("NumCachedTables value must be greater than zero.");
  if (count == cached_tables_) return;
  cached_tables_ = count;
  CheckSetting(AdsCacheOpenTables(count));
}

void TAdsSettings::SetNumCachedCursors(int count) {
  if (count < 0) throw Exception("NumCachedCursors value must be greater than zero.");
  if (count == cached_cursors_) return;
  cached_cursors_ = count;
  CheckSetting(AdsCacheOpenCursors(count));
}

std::uint32_t TAdsSettings::GetLastAdsError() const {
  std::uint32_t code = 0;
  std::string text;
  AdsGetLastError(code, text);
  return code;
}

int TAdsSettings::GetNumOpenTables() const {
  int count = 0;
  CheckSetting(AdsGetNumOpenTables(count));
  return count;
}

}  // namespace quillbox
