#pragma once

#include <cstdint>
#include <string>

#include "platform/data/dataset/database_error.h"
#include "platform/data/engine/engine_api.h"

namespace quillbox {

class TAdsDataSet;

// What the engine or the table layer refused. The message names the data set.
class EADSDatabaseError : public EDatabaseError {
 public:
  EADSDatabaseError(const TAdsDataSet* data_set, const std::string& message, std::uint32_t code);

  std::uint32_t ErrorCode = 0;    // the engine's, or kAdsLayerError
  std::int32_t SQLErrorCode = 0;  // the native error of a statement
  std::string DataSetName, DataSetOwnerName, DatabaseName, DatabasePath, TableName, ColumnName;

 private:
  struct Details;
  EADSDatabaseError(Details details, std::uint32_t code);
};

// Errors of the connection and settings components, with the engine's text.
class AdsError : public Exception {
 public:
  AdsError();                             // the last error
  explicit AdsError(std::uint32_t code);  // the text that belongs to the code
};

// Every result of the engine passes through here; `data_set` may be null.
[[noreturn]] void RaiseAceError(const TAdsDataSet* data_set, std::uint32_t code);
inline void CheckAceError(const TAdsDataSet* data_set, std::uint32_t code) {
  if (code != kAdsOk) [[unlikely]]
    RaiseAceError(data_set, code);
}
[[noreturn]] void RaiseLayerError(const TAdsDataSet* data_set, const std::string& message,
                                  std::uint32_t code = kAdsLayerError);

}  // namespace quillbox
