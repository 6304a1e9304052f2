#pragma once

#include <memory>
#include <string>

#include "platform/data/dataset/params.h"
#include "tableaccess/extended_data_set.h"
#include "tableaccess/sql_params.h"

namespace quillbox {

// An SQL statement over the tables of a folder, and the rows that it gives.
class TAdsQuery : public TAdsExtendedDataSet {
 public:
  explicit TAdsQuery(TComponent* owner = nullptr);
  ~TAdsQuery() override;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  void DefineProperties(TFiler& filer) override;

  TStrings& SQL() { return sql_; }  // a change closes the query and lists its parameters anew
  void SetSQL(const TStrings& lines);
  TParams& Params() { return params_; }
  void SetParams(const TParams& values) { params_.AssignValues(values); }  // by name
  TParam& ParamByName(std::string_view name) { return params_.ParamByName(name); }
  // Gives values to the parameters that have none, from its fields of the same names.
  TDataSource* GetDataSource() const override { return link_.GetDataSource(); }
  void SetDataSource(TDataSource* source);

  void ExecSQL();                                      // for statements without rows
  int RowsAffected() const { return rows_affected_; }  // -1 when not known

  void SetDatabaseName(const std::string& name) override;
  void SetTableType(TAdsTableTypes type) override;
  TAdsTableTypes GetSourceTableType() const { return GetTableType(); }
  void SetSourceTableType(TAdsTableTypes type) { SetTableType(type); }
  std::uint32_t GetLastAutoInc() override;
  void DropConnectionHandles() override;

  bool ReadAllColumns = false;
  bool Constrained = false;
  bool ParamCheck = true;
  bool RequestLive = false;

 protected:
  TAdsHandle OpenCursorHandle() override;

 private:
  class QueryLink : public TDataLink {
   public:
    explicit QueryLink(TAdsQuery& query) : query_(query) {}

   protected:
    void ActiveChanged() override { query_.RefreshFromMaster(); }
    void RecordChanged(TField* field) override {
      if (!field) query_.RefreshFromMaster();
    }
    void CheckBrowseMode() override {
      if (query_.GetActive()) query_.TDataSet::CheckBrowseMode();
    }

   private:
    TAdsQuery& query_;
  };

  void QueryChanged();
  void RefreshFromMaster();
  void PrepareHandle();
  void CloseStatement();
  void BindParams();
  TAdsHandle ExecuteStatement();  // the cursor, 0 without one

  TStringList sql_;
  TParams params_;
  std::string prepared_sql_;
  std::string stored_statement_;  // as a form brought it; it goes back into the form until the text changes
  QueryLink link_;
  TAdsHandle statement_ = 0, folder_connection_ = 0;
  int rows_affected_ = -1;
};

}  // namespace quillbox
