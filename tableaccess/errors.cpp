#include "tableaccess/errors.h"

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "tableaccess/data_set.h"

namespace quillbox {

struct EADSDatabaseError::Details {
  std::string message, name, owner, database, path, table, column;
  std::int32_t sql_code = 0;
};

namespace {

// Finding the details may fail too; such an error stays plain and goes nowhere.
thread_local bool t_gathering = false;

std::string TextAfter(const std::string& text, std::string_view mark, char end) {
  const size_t found = text.find(mark);
  if (found == std::string::npos) return {};
  const size_t begin = found + mark.size();
  return text.substr(begin, text.find(end, begin) - begin);
}

}  // namespace

EADSDatabaseError::EADSDatabaseError(const TAdsDataSet* data_set, const std::string& message, std::uint32_t code)
    : EADSDatabaseError(
          [&] {
            Details details;
            if (t_gathering) return details;
            t_gathering = true;
            try {
              if (data_set) {
                details.name = data_set->GetName();
                if (data_set->Owner()) details.owner = data_set->Owner()->GetName();
                details.database = data_set->GetDatabaseName();
                details.table = data_set->GetTableName();
                if (code >= kAdsValueRefused && code <= kAdsValueRefused + 2) {
                  details.column = TextAfter(message, "column \"", '"');
                }
                details.path = const_cast<TAdsDataSet*>(data_set)->GetDatabasePath();
              }
              const std::string upper = UpperCase(message);
              if (upper.find("ERROR 7200:") != std::string::npos) {
                details.sql_code =
                    static_cast<std::int32_t>(StrToIntDef(TextAfter(upper, "NATIVEERROR = ", ';'), 0));
              }
            } catch (const std::exception&) {
            }
            t_gathering = false;
            details.message = details.name.empty() ? message : details.name + ": " + message;
            return details;
          }(),
          code) {}

EADSDatabaseError::EADSDatabaseError(Details details, std::uint32_t code)
    : EDatabaseError(details.message),
      ErrorCode(code),
      SQLErrorCode(details.sql_code),
      DataSetName(details.name),
      DataSetOwnerName(details.owner),
      DatabaseName(details.database),
      DatabasePath(details.path),
      TableName(details.table),
      ColumnName(details.column) {}

namespace {

std::string LastErrorText() {
  std::uint32_t code = 0;
  std::string text;
  if (AdsGetLastError(code, text) != kAdsOk) AdsShowError("Ads Exception Error");
  return text;
}

std::string TextOfCode(std::uint32_t code) {
  std::string text;
  if (AdsGetErrorString(code, text) != kAdsOk) AdsShowError("Ads Exception Error");
  return text;
}

}  // namespace

AdsError::AdsError() : Exception(LastErrorText()) {}
AdsError::AdsError(std::uint32_t code) : Exception(TextOfCode(code)) {}

void RaiseAceError(const TAdsDataSet* data_set, std::uint32_t code) {
  if (code == kAdsStopped) throw EAbort();
  std::string text;
  AdsGetLastError(code, text);
  throw EADSDatabaseError(data_set, text, code);
}

void RaiseLayerError(const TAdsDataSet* data_set, const std::string& message, std::uint32_t code) {
  throw EADSDatabaseError(data_set, message, code);
}

}  // namespace quillbox
