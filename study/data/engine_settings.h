#pragma once

#include "tableaccess/settings.h"

namespace quillbox::study {

// The settings under which the program reads its tables. There is one for the whole run.
class EngineSettings : public TAdsSettings {
 public:
  EngineSettings() {
    // Dates are shown as the user writes them, and with their century. The format is for filters.
    SetSetCalverDate(false);
    SetDateFormat("MM/DD/YY");
    SetNumDecimals(2);
    SetShowDeleted(false);
    SetAdsServerTypes(stADS_LOCAL);
    SetNumCachedTables(0);
  }
};

}  // namespace quillbox::study
