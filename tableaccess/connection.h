#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <thread>
#include <vector>

#include "platform/base/lists.h"
#include "tableaccess/errors.h"

namespace quillbox {

class TAdsDataSet;

enum TAdsServerType : unsigned { stADS_LOCAL = 1, stADS_REMOTE = 2, stADS_AIS = 4 };
using TAdsServerTypes = unsigned;  // a set of them
enum TAdsCompressionTypes {
  ccAdsCompressionNotSet = 0,
  ccAdsCompressInternet = 12,
  ccAdsCompressAlways = 4,
  ccAdsCompressNever = 8,
};

QUILLBOX_ERROR(AdsConnectionError, Exception);

// One connection to the engine for the data sets that name it or are attached to it.
class TAdsConnection : public TComponent {
 public:
  explicit TAdsConnection(TComponent* owner = nullptr);
  ~TAdsConnection() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void SetName(const std::string& name) override;  // data sets that name it follow
  void Loaded() override;

  // A folder or a data dictionary (".ADD"), or an alias of ads.ini.
  const std::string& GetConnectPath() const { return connect_path_; }
  void SetConnectPath(const std::string& path);
  const std::string& GetAliasName() const { return alias_name_; }
  void SetAliasName(const std::string& name);

  bool GetIsConnected() const { return connected_; }
  void SetIsConnected(bool connected);
  void Connect() { SetIsConnected(true); }
  void Disconnect() { SetIsConnected(false); }
  TAdsHandle GetConnectionHandle() const { return handle_; }  // 0 while not connected
  bool IsDictionaryConnection() const { return dictionary_; }

  std::string GetConnectionType() const;  // "Local", "Remote", "Internet"
  std::string GetServerName() const;
  std::string GetConnectionPath() const { return connect_path_.empty() ? alias_folder_ : connect_path_; }
  std::string GetConnectionFolder() const;               // of its tables
  int GetAliasTableType() const { return alias_type_; }  // 0 unknown, 1 CDX, 2 NTX, 3 ADT

  void BeginTransaction();
  void Commit();
  void Rollback();
  bool TransactionActive() const;

  void GetTableNames(TStrings* names, const std::string& mask);
  void GetTableNamePairs(TStrings* dictionaries, TStrings* names, const std::string& mask);
  void GetDictionaryObjectNames(TStrings* names);
  const std::string& GetUserPropertyText();
  int GetActiveLinkCount() const;
  void GetActiveLinkInfo(int index, TStrings* pieces) const;
  double GetServerTime();  // days, 1 = 1 January of year 1
  void CloseCachedTables();

  int DataSetCount() const { return static_cast<int>(data_sets_.size()); }
  TAdsDataSet* DataSets(int index) const { return data_sets_.at(index); }

  TAdsServerTypes GetAdsServerTypes() const { return AdsServerTypes; }
  void SetAdsServerTypes(TAdsServerTypes types) { AdsServerTypes = types; }

  TAdsServerTypes AdsServerTypes = 0;
  TAdsCompressionTypes Compression = ccAdsCompressionNotSet;
  bool LoginPrompt = true;  // only for data dictionaries
  bool MiddleTierConnection = false;
  bool StoredProcedureConnection = false;
  bool StoreConnected = true;
  bool ReadOnly = false;           // of every table opened through it
  std::string Username, Password;  // the password is read from a form, never stored with one
  TNotifyEvent AfterCommit, BeforeCommit, AfterRollback, BeforeRollback, OnConnect, OnDisconnect, AfterConnect,
      BeforeConnect, AfterDisconnect, BeforeDisconnect;
  TEvent<std::string&, std::string&> OnLogin;  // user name, password

  // Asks for user name and password; false: the user gave up. Set by the user interface.
  static std::function<bool(const std::string& database, std::string& user, std::string& password)> LoginDialog;

  // For data sets.
  void AddDataSet(TAdsDataSet& data_set) { data_sets_.push_back(&data_set); }
  void RemoveDataSet(TAdsDataSet& data_set);
  bool IsNamed(const std::string& name) const;  // "Name" or "Owner.Name"
  // The connection of that name: best one with the same owner and made by this thread.
  static TAdsConnection* Find(const std::string& name, const TComponent* owner);

 protected:
  void BeforeDestruction() override;

 private:
  void OpenConnection(const std::string& path);
  void CloseDataSets();
  void CheckConnected() const;
  std::string TableMask(const std::string& mask) const;
  void Fire(const TNotifyEvent& event) {
    if (event) event(this);
  }

  std::string alias_name_, alias_folder_, connect_path_;
  int alias_type_ = 0;
  bool alias_valid_ = true, connected_ = false, in_transaction_ = false, connect_when_loaded_ = false;
  bool dictionary_ = false;
  TAdsHandle handle_ = 0;
  std::vector<TAdsDataSet*> data_sets_;
  std::thread::id thread_ = std::this_thread::get_id();
  std::string user_property_;
  bool user_property_loaded_ = false;
};

}  // namespace quillbox
