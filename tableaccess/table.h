#pragma once

#include <string>

#include "tableaccess/extended_data_set.h"

namespace quillbox {

class TAdsExtendedTable : public TAdsExtendedDataSet {
 public:
  using TAdsExtendedDataSet::TAdsExtendedDataSet;
};

// A table of a folder:
//
//   TAdsTable table;
//   table.SetDatabaseName("/home/ann/study");
//   table.SetTableName("INTERVIEWS.DBF");
//   table.SetTableType(ttAdsCDX);
//   table.Open();
//   TField& answer = table.FieldByName("ANSWER");
//   for (table.First(); !table.Eof(); table.Next()) Use(answer.AsText());
class TAdsTable : public TAdsExtendedTable {
 public:
  explicit TAdsTable(TComponent* owner = nullptr) : TAdsExtendedTable(owner) {}
  ~TAdsTable() override { Destroying(); }
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  void SetTableName(const std::string& name);
  TAdsIndexCollationMismatch GetIndexCollationMismatch() const { return collation_mismatch_; }
  void SetIndexCollationMismatch(TAdsIndexCollationMismatch value);
  std::string EncryptionPassword;  // read from a form, never stored with one

  std::uint32_t GetLastAutoInc() override;

 protected:
  TAdsHandle OpenCursorHandle() override;

 private:
  TAdsIndexCollationMismatch collation_mismatch_ = icmError;
};

}  // namespace quillbox
