#include "tableaccess/data_set.h"

#include <mutex>

#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/reference_property.h"
#include "tableaccess/aliases.h"
#include "tableaccess/connection.h"

namespace quillbox {
namespace {

std::recursive_mutex g_tables_lock;
std::vector<TAdsDataSet*> g_data_sets;

TAdsTableTypes TypeOfLetter(char letter) { return letter == 'N' ? ttAdsNTX : letter == 'C' ? ttAdsCDX : ttAdsADT; }

}  // namespace

TAdsDataSet::TAdsDataSet(TComponent* owner) : TDataSet(owner), options_(*this), index_files_(*this), master_(this) {
  master_.OnMasterChange = [this](TObject*) { MasterChanged(); };
  master_.OnMasterDisable = [this](TObject*) { CancelRange(); };
  std::lock_guard lock(g_tables_lock);
  g_data_sets.push_back(this);
}

TAdsDataSet::~TAdsDataSet() {
  Destroying();
  if (connection_) connection_->RemoveDataSet(*this);
  std::lock_guard lock(g_tables_lock);
  std::erase(g_data_sets, this);
}

void TAdsDataSet::BeforeDestruction() { Close(); }

void TAdsDataSet::ForEach(const std::function<void(TAdsDataSet&)>& visit) {
  std::lock_guard lock(g_tables_lock);
  for (size_t i = 0; i < g_data_sets.size(); ++i) visit(*g_data_sets[i]);
}

const ClassInfo& TAdsDataSet::Info() {
  using T = TAdsDataSet;
  static const ClassInfo info =
      ClassTable<T>("TAdsDataSet", TDataSet::Info())
          .ReadOnlyText("Version", GetVersion())
          .Property("DatabaseName", &T::GetDatabaseName, &T::SetDatabaseName, std::string())
          .Property("IndexName", &T::GetIndexName, &T::SetIndexName, std::string())
          .Property("IndexFieldNames", &T::GetIndexFieldNames, &T::SetIndexFieldNames, std::string())
          .Property("MasterFields", &T::GetMasterFields, &T::SetMasterFields, std::string())
          .Property("ScopeBegin", &T::GetScopeBegin, &T::SetScopeBegin, std::string())
          .Property("ScopeEnd", &T::GetScopeEnd, &T::SetScopeEnd, std::string())
          .Property("Scoped", &T::GetScoped, &T::SetScoped, false)
          .Field("Sequenced", &T::Sequenced, false)
          .Enumeration("SequencedLevel", {"slStandard", "slExact"}, &T::SequencedLevel, slStandard)
          .Field("StoreActive", &T::StoreActive, true)
          .Field("InfoExpression", &T::InfoExpression, std::string())
          .Field("InfoStructure", &T::InfoStructure, std::string())
          .Object("AdsTableOptions", static_cast<TAdsTableOptions& (T::*)()>(&T::AdsTableOptions))
          .Object("IndexFiles", &T::IndexFiles)
          .Add(Reference<T, TAdsConnection>("AdsConnection", &T::GetAdsConnection, &T::SetAdsConnection))
          .Add(Reference<T, TDataSource>("MasterSource", &T::GetMasterSource, &T::SetMasterSource))
          .Property("Active", &T::GetActive, &T::SetActive, false)
          .StoredIf([](const T& data_set) { return data_set.StoreActive; });
  return info;
}
const ClassInfo& TAdsDataSet::Class() const { return Info(); }

std::string TAdsDataSet::GetVersion() {
  std::uint32_t major = 0, minor = 0;
  char letter = ' ';
  AdsGetVersion(major, minor, letter);
  std::string text = "7.0 (ACE " + IntToStr(major) + (minor > 9 ? "." : ".0") + IntToStr(minor);
  if (letter != ' ') text += letter;
  return text + ")";
}

void TAdsDataSet::CheckClosed() const {
  if (table_) Raise("Cannot perform this operation on an open dataset");
}

void TAdsDataSet::SetExclusive(bool exclusive) {
  CheckInactive();
  exclusive_ = exclusive;
}

void TAdsDataSet::SetReadOnly(bool read_only) {
  CheckInactive();
  read_only_ = read_only;
}

// ---- Where the table is ----

void TAdsDataSet::SetDatabaseName(const std::string& name) {
  CheckClosed();
  if (TAdsConnection* const named = TAdsConnection::Find(name, Owner())) {
    database_name_ = name;
    alias_folder_.clear();
    SetAdsConnection(named);
    return;
  }
  database_name_ = name;
  alias_folder_.clear();
  if (!name.empty() && !HasPathSeparator(name)) {
    if (const auto alias = LookupAdsAlias(name)) {
      alias_folder_ = alias->folder;
      table_type_ = TypeOfLetter(alias->type);
      engine_type_ = EngineType(table_type_);
    }
  }
  if (name.empty()) GetDatabasePath();
}

void TAdsDataSet::SetAdsConnection(TAdsConnection* connection) {
  if (table_) Raise("Table must not be Active.");
  if (connection != connection_) {
    if (connection_) connection_->RemoveDataSet(*this);
    connection_ = connection;
    if (connection) connection->AddDataSet(*this);
  }
  GetDatabasePath();
}

std::string TAdsDataSet::GetDatabasePath() {
  std::string folder = alias_folder_;
  if (folder.empty()) {
    const bool through_connection = database_name_.empty() || (connection_ && connection_->IsNamed(database_name_));
    if (through_connection) {
      if (!connection_) return {};
      folder = connection_->GetConnectionFolder();
      static constexpr TAdsTableTypes kTypes[] = {ttAdsDefault, ttAdsCDX, ttAdsNTX, ttAdsADT};
      const int type = connection_->GetAliasTableType();
      if (type != 0 && kTypes[type] != table_type_ && !table_) SetTableType(kTypes[type]);
    } else {
      const auto alias = HasPathSeparator(database_name_) ? std::nullopt : LookupAdsAlias(database_name_);
      folder = alias ? alias->folder : database_name_;
    }
  }
  DropTrailingSeparator(folder);
  return folder;
}

void TAdsDataSet::SetTableType(TAdsTableTypes type) {
  CheckClosed();
  bool differs = false;
  if (!database_name_.empty()) {
    if (!HasPathSeparator(database_name_)) {
      const auto alias = LookupAdsAlias(database_name_);
      differs = alias && TypeOfLetter(alias->type) != type;
    }
  } else if (connection_) {
    const int code = connection_->GetAliasTableType();
    differs = (code == 3 && type != ttAdsADT) || (code == 2 && type != ttAdsNTX) || (code == 1 && type != ttAdsCDX);
  }
  if (differs) Raise("The table type must remain identical to the table type associated with the alias.");
  table_type_ = type;
  engine_type_ = EngineType(type);
}

void TAdsDataSet::FollowEngineType(TAdsHandle table) {
  Check(AdsGetTableType(table, engine_type_));
  table_type_ = engine_type_ == kAdsCdx ? ttAdsCDX : engine_type_ == kAdsNtx ? ttAdsNTX : ttAdsADT;
}

// ---- Open and close ----

void TAdsDataSet::InternalOpen() {
  if (table_) Raise("Table is already open.");
  table_ = order_ = OpenCursorHandle();
  Check(AdsGetRecordLength(table_, record_length_));
  Check(AdsGetTableOpenOptions(table_, open_options_));
  Check(AdsGetTableType(table_, image_type_));
  can_modify_ = (open_options_ & kAdsReadOnly) == 0;
  if (options_.GetAdsRecordCache() != rcStandard) options_.SetAdsRecordCache(options_.GetAdsRecordCache());

  std::vector<TAdsHandle> orders;
  options_.AdsIndexPageSize = 512;
  if (AdsGetAllIndexes(table_, orders) == kAdsOk && !orders.empty()) {
    AdsGetIndexPageSize(orders[0], options_.AdsIndexPageSize);
  }

  InternalInitFieldDefs();
  CreateFields();
  BindFields(true);
  for (TAdsKeyBuffer& key : keys_) InitKeyBuffer(key);
  MutableIndexDefs().Updated = false;

  if (index_kind_ != IndexKind::None) SwitchIndex();
  if (scoped_) ActivateScope();
  if (GetFiltered()) ActivateFilter();
  InternalFirst();
}

void TAdsDataSet::InternalClose() {
  BindFields(false);
  for (TAdsKeyBuffer& key : keys_) key = {};
  key_ = nullptr;
  old_values_ = {};
  if (table_) AdsCloseTable(table_);  // nobody could do anything about a failure here
  table_ = order_ = 0;
  can_modify_ = false;
}

void TAdsDataSet::DoAfterOpen() {
  if (master_.Active() && !master_.Fields().empty()) MasterChanged();
  TDataSet::DoAfterOpen();
}

void TAdsDataSet::OpenIndexFiles(TAdsHandle table, const std::string& folder) {
  for (int i = 0; i < index_files_.GetCount(); ++i) {
    std::vector<TAdsHandle> orders;
    Check(AdsOpenIndex(table, JoinPath(folder, index_files_.Text(i)), orders));
  }
}

// ---- Field definitions ----

void TAdsDataSet::ReadFieldDefs(TAdsHandle table) {
  int count = 0;
  Check(AdsGetNumFields(table, count));
  ace_fields_.clear();
  blob_fields_.clear();
  MutableFieldDefs().Clear();
  for (int number = 1; number <= count; ++number) {
    TACEFieldDef def;
    def.number = number;
    Check(AdsGetFieldType(table, number, def.type));
    Check(AdsGetFieldLength(table, number, def.length));
    if (def.type == kAdsNumeric) Check(AdsGetFieldDecimals(table, number, def.decimals));
    Check(AdsGetFieldName(table, number, def.name));
    Check(AdsGetFieldOffset(table, number, def.offset));
    Check(AdsGetColumnPermissions(table, number, def.permissions));
    if (IsBlobKind(def.type)) {
      def.blob = static_cast<int>(blob_fields_.size());
      blob_fields_.push_back(number - 1);
    }
    if (DeclaredType(def) != ftUnknown) {
      MutableFieldDefs().Add({def.name, DeclaredType(def), DeclaredSize(def), number});
    }
    ace_fields_.push_back(std::move(def));
  }
}

void TAdsDataSet::InitFieldDefs() {
  if (table_) return ReadFieldDefs(table_);
  const TAdsHandle table = OpenCursorHandle();
  try {
    ReadFieldDefs(table);
  } catch (...) {
    AdsCloseTable(table);
    throw;
  }
  AdsCloseTable(table);
}

std::unique_ptr<TRecordBuffer> TAdsDataSet::AllocRecordBuffer() {
  auto buffer = std::make_unique<TAdsRecordBuffer>();
  buffer->image.assign(record_length_, ' ');
  buffer->blobs.resize(blob_fields_.size());
  return buffer;
}

}  // namespace quillbox
