#include "tableaccess/shared_connections.h"

#include "platform/base/collation.h"
#include "tableaccess/errors.h"

namespace quillbox {

TDynamicConnList& TDynamicConnList::Shared() {
  static TDynamicConnList list;
  return list;
}

TDynamicConnList::TDynamicConnList() {
  // The engine comes to life at its first call; it must be there before this list
  // to be there still when the list goes.
  int tables = 0;
  AdsGetNumOpenTables(tables);
}

TDynamicConnList::~TDynamicConnList() {
  for (const Entry& entry : entries_) AdsDisconnect(entry.connection);
}

TAdsHandle TDynamicConnList::Add(const std::string& folder) {
  std::lock_guard lock(lock_);
  entries_.reserve(entries_.size() + 1);
  TAdsHandle connection = 0;
  CheckAceError(nullptr, AdsConnect(folder, connection));
  entries_.push_back({connection, folder});
  return connection;
}

TAdsHandle TDynamicConnList::Find(const std::string& folder) {
  std::lock_guard lock(lock_);
  for (const Entry& entry : entries_) {
    if (AnsiSameText(entry.folder, folder)) return entry.connection;
  }
  return 0;
}

TAdsHandle TDynamicConnList::FindOrAdd(const std::string& folder) {
  std::lock_guard lock(lock_);
  const TAdsHandle known = Find(folder);
  return known ? known : Add(folder);
}

}  // namespace quillbox
