#pragma once

#include <string>

#include "tableaccess/connection.h"

namespace quillbox {

QUILLBOX_ERROR(AdsSettingsError, Exception);

// The engine's settings, which hold for every table of the program. There is one
// instance; each property reaches the engine at once.
class TAdsSettings : public TComponent {
 public:
  explicit TAdsSettings(TComponent* owner = nullptr);
  ~TAdsSettings() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // "MM/DD/YY", "MM/dd/ccyy". With SetCalverDate the program writes its dates so too.
  const std::string& GetDateFormat() const { return date_format_; }
  void SetDateFormat(const std::string& format);
  bool GetSetCalverDate() const { return follow_dates_; }
  void SetSetCalverDate(bool follow);
  int GetNumDecimals() const { return decimals_; }
  void SetNumDecimals(int decimals);
  bool GetShowDeleted() const { return show_deleted_; }
  void SetShowDeleted(bool show);
  TAdsServerTypes GetAdsServerTypes() const { return server_types_; }
  void SetAdsServerTypes(TAdsServerTypes types);
  int GetNumCachedTables() const { return cached_tables_; }
  void SetNumCachedTables(int count);
  int GetNumCachedCursors() const { return cached_cursors_; }
  void SetNumCachedCursors(int count);

  std::uint32_t GetLastAdsError() const;
  int GetNumOpenTables() const;

 private:
  std::string date_format_, replaced_format_;
  bool follow_dates_ = true;
  int decimals_ = 0;
  bool show_deleted_ = false;
  TAdsServerTypes server_types_ = 0;
  int cached_tables_ = 0, cached_cursors_ = 0;
};

}  // namespace quillbox
