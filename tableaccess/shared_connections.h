#pragma once

#include <string>
#include <vector>

#include "platform/data/engine/engine_api.h"
#include "tableaccess/critical_section.h"

namespace quillbox {

// The engine connections of tables that have no connection component: one for each
// folder, open until the program ends.
class TDynamicConnList {
 public:
  TDynamicConnList();
  ~TDynamicConnList();
  TDynamicConnList(const TDynamicConnList&) = delete;
  TAdsHandle Add(const std::string& folder);   // connects; raises EADSDatabaseError
  TAdsHandle Find(const std::string& folder);  // 0 when there is none; ignores case
  TAdsHandle FindOrAdd(const std::string& folder);

  static TDynamicConnList& Shared();

 private:
  struct Entry {
    TAdsHandle connection;
    std::string folder;
  };
  std::vector<Entry> entries_;
  TCriticalSection lock_;
};

}  // namespace quillbox
