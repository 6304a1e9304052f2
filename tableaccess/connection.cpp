#include "tableaccess/connection.h"

#include <algorithm>
#include <mutex>
#include <utility>

#include "platform/base/ansi.h"
#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/properties.h"
#include "tableaccess/aliases.h"
#include "tableaccess/data_set.h"

namespace quillbox {
namespace {

std::recursive_mutex g_connections_lock;
std::vector<TAdsConnection*> g_connections;

void CheckAds(std::uint32_t code) {
  if (code != kAdsOk) throw AdsError();
}

bool NamesDictionary(const std::string& path) { return UpperCase(path).find(".ADD") != std::string::npos; }

// It travels by name; the values are the engine's bits, not places in the list.
PropertyInfo CompressionProperty() {
  static constexpr TAdsCompressionTypes kValues[] = {ccAdsCompressionNotSet, ccAdsCompressInternet,
                                                     ccAdsCompressAlways, ccAdsCompressNever};
  PropertyInfo property;
  property.name = "Compression";
  property.kind = PropertyKind::Enumeration;
  property.names = {"ccAdsCompressionNotSet", "ccAdsCompressInternet", "ccAdsCompressAlways", "ccAdsCompressNever"};
  property.default_value = std::int64_t{0};
  property.get = [](const TPersistent& object) -> PropertyValue {
    return std::int64_t{
        std::find(std::begin(kValues), std::end(kValues), static_cast<const TAdsConnection&>(object).Compression) -
        kValues};
  };
  property.set = [](TPersistent& object, const PropertyValue& value) {
    const auto place = static_cast<size_t>(std::get<std::int64_t>(value));
    if (place >= std::size(kValues)) throw EConvertError("Invalid value for Compression");
    static_cast<TAdsConnection&>(object).Compression = kValues[place];
  };
  return property;
}

// It can be read by its name, but not set.
PropertyInfo ReadOnlyProperty(const char* name, PropertyKind kind, PropertyValue (*get)(const TAdsConnection&)) {
  PropertyInfo property;
  property.name = name;
  property.kind = kind;
  property.get = [get](const TPersistent& object) { return get(static_cast<const TAdsConnection&>(object)); };
  return property;
}

std::string WithOwner(const TComponent* owner, const std::string& name) { return owner->GetName() + "." + name; }

}  // namespace

std::function<bool(const std::string&, std::string&, std::string&)> TAdsConnection::LoginDialog;

TAdsConnection::TAdsConnection(TComponent* owner) : TComponent(owner) {
  std::lock_guard lock(g_connections_lock);
  g_connections.push_back(this);
}

TAdsConnection::~TAdsConnection() {
  Destroying();
  std::lock_guard lock(g_connections_lock);
  std::erase(g_connections, this);
}

void TAdsConnection::BeforeDestruction() {
  const std::vector<TAdsDataSet*> data_sets = std::move(data_sets_);
  data_sets_.clear();
  for (TAdsDataSet* data_set : data_sets) {
    if (connected_) {
      data_set->Close();
      data_set->DropConnectionHandles();
    }
    data_set->connection_ = nullptr;
  }
  if (!std::exchange(connected_, false)) return;
  AdsDisconnect(std::exchange(handle_, 0));
  Fire(OnDisconnect);
}

const ClassInfo& TAdsConnection::Info() {
  using T = TAdsConnection;
  static const ClassInfo info =
      ClassTable<T>("TAdsConnection", TComponent::Info())
          // The path clears the alias, but an unknown alias leaves the path.
          .Property("ConnectPath", &T::GetConnectPath, &T::SetConnectPath, std::string())
          .Property("AliasName", &T::GetAliasName, &T::SetAliasName, std::string())
          .Set("AdsServerTypes", {"stADS_LOCAL", "stADS_REMOTE", "stADS_AIS"}, &T::GetAdsServerTypes,
               &T::SetAdsServerTypes, 0)
          .Field("LoginPrompt", &T::LoginPrompt, true)
          .Field("Username", &T::Username, std::string())
          .Field("Password", &T::Password, std::string())
          .NeverStored()
          .Field("MiddleTierConnection", &T::MiddleTierConnection, false)
          .Field("StoreConnected", &T::StoreConnected, true)
          .Field("StoredProcedureConnection", &T::StoredProcedureConnection, false)
          .Add(CompressionProperty())
          .Add(ReadOnlyProperty("ServerName", PropertyKind::String,
                                [](const T& c) -> PropertyValue { return c.GetServerName(); }))
          .Add(ReadOnlyProperty("ConnectionHandle", PropertyKind::Integer,
                                [](const T& c) -> PropertyValue { return std::int64_t{c.GetConnectionHandle()}; }))
          .Field("ReadOnly", &T::ReadOnly, false)
          .Property("IsConnected", &T::GetIsConnected, &T::SetIsConnected, false)
          .StoredIf([](const T& c) { return c.StoreConnected && c.GetIsConnected(); });
  return info;
}
const ClassInfo& TAdsConnection::Class() const { return Info(); }

void TAdsConnection::Loaded() {
  TComponent::Loaded();
  if (std::exchange(connect_when_loaded_, false) && !connected_) Connect();
}

// ---- Names ----

bool TAdsConnection::IsNamed(const std::string& name) const {
  if (name.empty() || GetName().empty()) return false;
  return AnsiSameText(name, GetName()) || (Owner() && AnsiSameText(name, WithOwner(Owner(), GetName())));
}

TAdsConnection* TAdsConnection::Find(const std::string& name, const TComponent* owner) {
  std::lock_guard lock(g_connections_lock);
  const auto rank = [&](const TAdsConnection& connection) {
    if (!AnsiSameText(name, connection.GetName())) return 3;
    const bool same_owner = connection.Owner() == owner;
    if (connection.thread_ == std::this_thread::get_id()) return same_owner ? 0 : 1;
    return same_owner ? 2 : 3;
  };
  TAdsConnection* best = nullptr;
  for (TAdsConnection* connection : g_connections) {
    if (connection->IsNamed(name) && (!best || rank(*connection) < rank(*best))) best = connection;
  }
  return best;
}

void TAdsConnection::SetName(const std::string& name) {
  const std::string old_name = GetName();
  TComponent::SetName(name);
  if (!Owner() || name.empty()) return;
  const std::string old_long = WithOwner(Owner(), old_name), new_long = WithOwner(Owner(), name);
  TAdsDataSet::ForEach([&](TAdsDataSet& data_set) {
    if (data_set.GetAdsConnection() && data_set.GetAdsConnection() != this) return;
    const std::string& used = data_set.GetDatabaseName();
    if (!old_name.empty() && AnsiSameText(used, old_name))
      data_set.SetDatabaseName(name);
    else if (!old_name.empty() && AnsiSameText(used, old_long))
      data_set.SetDatabaseName(new_long);
    // One that was waiting for a connection of this name.
    else if (data_set.Owner() == Owner() && AnsiSameText(used, name))
      data_set.SetDatabaseName(name);
  });
}

void TAdsConnection::SetConnectPath(const std::string& path) {
  if (connected_) {
    throw AdsConnectionError("The TAdsConnection.ConnectPath may not be changed when IsConnected is TRUE");
  }
  connect_path_ = path;
  dictionary_ = NamesDictionary(path);
  alias_name_.clear();
  alias_folder_.clear();
  alias_type_ = 0;
}

void TAdsConnection::SetAliasName(const std::string& name) {
  if (connected_) {
    throw AdsConnectionError("The TAdsConnection.AliasName may not be changed when IsConnected is TRUE");
  }
  alias_name_ = name;
  alias_folder_.clear();
  alias_type_ = 0;
  const auto alias = name.empty() ? std::nullopt : LookupAdsAlias(name);
  alias_valid_ = name.empty() || alias.has_value();
  if (!alias) return;
  connect_path_.clear();
  alias_folder_ = alias->folder;
  alias_type_ = alias->type == 'C' ? 1 : alias->type == 'N' ? 2 : alias->type == 'A' ? 3 : 0;
  dictionary_ = NamesDictionary(alias_folder_);
  if (alias_type_ == 0 || !Owner()) return;
  static constexpr TAdsTableTypes kTypes[] = {ttAdsCDX, ttAdsNTX, ttAdsADT};
  for (int i = 0; i < Owner()->ComponentCount(); ++i) {
    auto* const data_set = dynamic_cast<TAdsDataSet*>(Owner()->Components(i));
    if (!data_set || data_set->GetAdsConnection() != this) continue;
    if (!data_set->GetDatabaseName().empty() && data_set->GetDatabaseName() != GetName()) continue;
    data_set->SetTableType(kTypes[alias_type_ - 1]);
  }
}

std::string TAdsConnection::GetConnectionFolder() const {
  std::string path = GetConnectionPath();
  if (path.size() <= 4 || !SameText(path.substr(path.size() - 4), ".ADD")) return path;
  size_t end = path.rfind('/');
  if (end == std::string::npos) end = path.rfind('\\');
  return end == std::string::npos ? ".\\" : path.substr(0, end);
}

// ---- Connecting ----

void TAdsConnection::RemoveDataSet(TAdsDataSet& data_set) { std::erase(data_sets_, &data_set); }

void TAdsConnection::CloseDataSets() {
  for (size_t i = 0; i < data_sets_.size(); ++i) {
    try {
      data_sets_[i]->Close();
    } catch (const std::exception&) {
      // The connection goes whatever a table's handlers say.
    }
    data_sets_[i]->DropConnectionHandles();
  }
}

void TAdsConnection::SetIsConnected(bool connected) {
  if (connected == connected_) return;
  if (Loading() && connected) {
    connect_when_loaded_ = true;
    return;
  }
  user_property_loaded_ = false;
  if (!connected) {
    Fire(BeforeDisconnect);
    CloseDataSets();
    const std::uint32_t code = AdsDisconnect(handle_);
    connected_ = false;
    handle_ = 0;
    Fire(AfterDisconnect);
    Fire(OnDisconnect);
    if (code != kAdsOk) throw AdsError(code);
    return;
  }
  Fire(BeforeConnect);
  if (!alias_valid_) SetAliasName(std::string(alias_name_));
  if (!alias_valid_) throw AdsConnectionError("TAdsConnection.AliasName is not valid");
  const std::string path = GetConnectionPath();
  if (path.empty()) {
    throw AdsConnectionError("Must specify connection string before getting a server connection.");
  }
  OpenConnection(path);
  connected_ = true;
  for (size_t i = 0; dictionary_ && i < data_sets_.size(); ++i) data_sets_[i]->ApplyDefaultIndex();
  Fire(AfterConnect);
  Fire(OnConnect);
}

void TAdsConnection::OpenConnection(const std::string& path) {
  std::string user, password;
  if (dictionary_) {
    if (LoginPrompt) {
      if (OnLogin) {
        OnLogin(this, user, password);
      } else {
        user = Username;
        if (!LoginDialog || !LoginDialog(GetName(), user, password)) {
          throw EDatabaseError("Cannot connect to database '" + GetName() + "'");
        }
      }
      Username = user;
      Password = password;
    }
    user = Username;
    password = Password;
  }
  const int options = (MiddleTierConnection ? 1 : 0) + (StoredProcedureConnection ? 2 : 0) + Compression;
  CheckAceError(nullptr, AdsConnect60(path, static_cast<int>(AdsServerTypes), user, password, options, handle_));
}

void TAdsConnection::CheckConnected() const {
  if (!connected_) throw AdsConnectionError("No connection to database server.");
}

std::string TAdsConnection::GetConnectionType() const {
  if (!connected_) return {};
  int type = 0;
  CheckAds(AdsGetConnectionType(handle_, type));
  return type == 1 ? "Local" : type == 2 ? "Remote" : type == 4 ? "Internet" : "";
}

std::string TAdsConnection::GetServerName() const {
  if (!connected_) throw AdsConnectionError("Must be connected to get database server name.");
  std::string name;
  CheckAds(AdsGetServerName(handle_, name));
  return name;
}

// ---- Transactions ----

bool TAdsConnection::TransactionActive() const {
  CheckConnected();
  return in_transaction_;
}

void TAdsConnection::BeginTransaction() {
  CheckConnected();
  CheckAds(AdsBeginTransaction(handle_));
  in_transaction_ = true;
}

void TAdsConnection::Commit() {
  CheckConnected();
  Fire(BeforeCommit);
  CheckAds(AdsCommitTransaction(handle_));
  in_transaction_ = false;
  Fire(AfterCommit);
}

void TAdsConnection::Rollback() {
  CheckConnected();
  Fire(BeforeRollback);
  CheckAds(AdsRollbackTransaction(handle_));
  in_transaction_ = false;
  Fire(AfterRollback);
}

// ---- What can be reached through it ----

std::string TAdsConnection::TableMask(const std::string& mask) const {
  if (dictionary_) return {};
  std::string folder = GetConnectionPath();
  if (!folder.empty() && (folder.back() == '/' || folder.back() == '\\')) folder.pop_back();
  return folder + "\\" + (alias_type_ == 0 ? mask : alias_type_ == 3 ? "*.adt" : "*.dbf");
}

namespace {

// Closes a search for files however it ends.
class TableSearch {
 public:
  explicit TableSearch(TAdsHandle connection) : connection_(connection) {}
  ~TableSearch() {
    if (find) AdsFindClose(connection_, find);
  }
  TAdsHandle find = 0;

 private:
  TAdsHandle connection_;
};

}  // namespace

void TAdsConnection::GetTableNames(TStrings* names, const std::string& mask) {
  CheckConnected();
  if (!names) return;
  TableSearch search(handle_);
  std::string name;
  std::uint32_t code = AdsFindFirstTable(handle_, TableMask(mask), name, search.find);
  for (; code == kAdsOk; code = AdsFindNextTable(handle_, search.find, name)) names->Add(name);
  if (code != kAdsNoMoreTables) throw AdsError();
}

void TAdsConnection::GetTableNamePairs(TStrings* dictionaries, TStrings* names, const std::string& mask) {
  CheckConnected();
  TableSearch search(handle_);
  std::string dictionary, name;
  std::uint32_t code = AdsFindFirstTable62(handle_, TableMask(mask), dictionary, name, search.find);
  for (; code == kAdsOk; code = AdsFindNextTable62(handle_, search.find, dictionary, name)) {
    if (dictionaries) dictionaries->Add(dictionary);
    if (names) names->Add(name);
  }
  if (code != kAdsNoMoreTables) throw AdsError();
}

void TAdsConnection::GetDictionaryObjectNames(TStrings* names) {
  constexpr int kObjectType = 10;
  Connect();
  if (!names || !dictionary_) return;
  TAdsHandle find = 0;
  std::string name;
  std::uint32_t code = AdsDDFindFirstObject(handle_, kObjectType, {}, name, find);
  for (; code == kAdsOk; code = AdsDDFindNextObject(handle_, find, name)) names->Add(name);
  if (find) AdsDDFindClose(handle_, find);
  if (code != kAdsNoMoreObjects) CheckAceError(nullptr, code);
}

const std::string& TAdsConnection::GetUserPropertyText() {
  constexpr int kUserProperty = 1102;
  if (user_property_loaded_) return user_property_;
  user_property_.clear();
  if (!connected_ || !dictionary_) return user_property_;
  const std::uint32_t code = AdsDDGetUserProperty(handle_, Username, kUserProperty, user_property_);
  if (code != kAdsNoProperty) CheckAceError(nullptr, code);
  user_property_loaded_ = !user_property_.empty();
  return user_property_;
}

int TAdsConnection::GetActiveLinkCount() const {
  int count = 0;
  CheckAceError(nullptr, AdsGetNumActiveLinks(handle_, count));
  return count;
}

void TAdsConnection::GetActiveLinkInfo(int index, TStrings* pieces) const {
  if (!pieces) return;
  std::string text;
  CheckAceError(nullptr, AdsGetActiveLinkInfo(handle_, index, text));
  for (size_t begin = 0, end; (end = text.find(';', begin)) != std::string::npos; begin = end + 1) {
    pieces->Add(text.substr(begin, end - begin));
  }
}

double TAdsConnection::GetServerTime() {
  Connect();
  constexpr double kDayZero = 1721425;
  std::string date, time;
  std::int32_t milliseconds = 0;
  double julian = 0;
  CheckAceError(nullptr, AdsGetServerTime(handle_, date, time, milliseconds));
  CheckAceError(nullptr, AdsConvertDateToJulian(date, julian));
  return julian - kDayZero + milliseconds / 86400000.0;
}

void TAdsConnection::CloseCachedTables() {
  if (connected_) CheckAceError(nullptr, AdsCloseCachedTables(handle_));
}

}  // namespace quillbox
