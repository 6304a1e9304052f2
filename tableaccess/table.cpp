#include "tableaccess/table.h"

#include "platform/base/files.h"
#include "platform/base/properties.h"
#include "tableaccess/connection.h"
#include "tableaccess/shared_connections.h"

namespace quillbox {

const ClassInfo& TAdsTable::Info() {
  using T = TAdsTable;
  static const ClassInfo info =
      ClassTable<T>("TAdsTable", TAdsDataSet::Info())
          .Property("TableName", &T::GetTableName, &T::SetTableName, std::string())
          .Enumeration("TableType", {"ttAdsCDX", "ttAdsNTX", "ttAdsADT", "ttAdsDefault"}, &T::GetTableType,
                       &T::SetTableType, ttAdsADT)
          .Property("Exclusive", &T::GetExclusive, &T::SetExclusive, false)
          .Property("ReadOnly", &T::GetReadOnly, &T::SetReadOnly, false)
          .Enumeration("IndexCollationMismatch", {"icmError", "icmIgnore", "icmReindex"},
                       &T::GetIndexCollationMismatch, &T::SetIndexCollationMismatch, icmError)
          .Field("EncryptionPassword", &T::EncryptionPassword, std::string())
          .NeverStored();
  return info;
}
const ClassInfo& TAdsTable::Class() const { return Info(); }

void TAdsTable::SetTableName(const std::string& name) {
  CheckClosed();
  if (name != GetTableName() && !Loading()) IndexFiles().Clear();
  SetTableNameText(name);
  ApplyDefaultIndex();
  DataEvent(TDataEvent::PropertyChange);
}

void TAdsTable::SetIndexCollationMismatch(TAdsIndexCollationMismatch value) {
  CheckClosed();
  collation_mismatch_ = value;
}

std::uint32_t TAdsTable::GetLastAutoInc() {
  std::uint32_t value = 0;
  Check(AdsGetLastAutoinc(Handle(), value));
  return value;
}

TAdsHandle TAdsTable::OpenCursorHandle() {
  if (GetTableName().empty()) Raise("Missing TableName property");
  TAdsConnection* const connection = GetAdsConnection();
  const bool dictionary = connection && connection->IsDictionaryConnection();
  if (connection && connection->ReadOnly) SetReadOnly(true);
  const std::uint32_t options = (GetExclusive() ? kAdsExclusive : 0) | (GetReadOnly() ? kAdsReadOnly : 0) |
                                (collation_mismatch_ == icmIgnore    ? 0x200
                                 : collation_mismatch_ == icmReindex ? 0x100
                                                                     : 0);

  const std::string folder = GetDatabasePath();
  if (folder.empty()) {
    Raise("One of the DatabaseName property or the AdsConnection property must have a value.");
  }
  const TAdsHandle engine = connection ? EngineConnection() : TDynamicConnList::Shared().FindOrAdd(folder);
  if (!engine) Raise("Internal Error: invalid connection handle.");

  TAdsHandle table = 0;
  const TAdsTableOptions& wanted = AdsTableOptions();
  const auto open = [&](const std::string& name, int type) {
    return AdsOpenTable(
        engine, name, {}, type, wanted.GetAdsCharType() == TAdsCharTypes::OEM ? kAdsOem : kAdsAnsi,
        wanted.GetAdsLockType() == TAdsLockTypes::Compatible ? kAdsCompatibleLocking : kAdsProprietaryLocking,
        wanted.GetAdsRightsCheck() ? kAdsCheckRights : kAdsIgnoreRights, options, table);
  };
  const std::string full_name = JoinPath(folder, GetTableName());
  std::uint32_t code = dictionary ? open(GetTableName(), 0) : open(full_name, EngineTableType());
  if (dictionary && code == kAdsNotInDictionary) code = open(full_name, EngineTableType());
  Check(code);
  try {
    if (dictionary) FollowEngineType(table);
    bool encrypted = false, enabled = true;
    if (!EncryptionPassword.empty()) {
      Check(AdsIsTableEncrypted(table, encrypted));
      if (encrypted) Check(AdsIsEncryptionEnabled(table, enabled));
      if (!enabled) Check(AdsEnableEncryption(table, EncryptionPassword));
    }
    OpenIndexFiles(table, folder);
  } catch (...) {
    AdsCloseTable(table);
    throw;
  }
  return table;
}

}  // namespace quillbox
