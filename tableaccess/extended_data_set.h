#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "platform/base/progress.h"
#include "tableaccess/data_set.h"

namespace quillbox {

enum class TAdsFieldKind {
  Logical,
  Numeric,
  Date,
  String,
  Memo,
  VarChar,
  CompactDate,
  Double,
  Integer,
  ShortInt,
  Time,
  TimeStamp,
  AutoInc,
  Raw,
  Binary,
  Image,
  Currency,
};
enum class TAdsExprKind { Logical, Numeric, Date, String, Raw };

// Options of CreateIndex, to be added up.
enum TAdsIndexOptions : unsigned { optCompound = 1, optUnique = 2, optDescending = 4, optCustom = 8 };

// What the program asks of a table beyond reading and editing it. Without a current
// record the numbers are 0.
class TAdsExtendedDataSet : public TAdsDataSet {
 public:
  using TAdsDataSet::TAdsDataSet;

  // Makes an empty table and closes it. Fields: "NAME,TYPE,length,decimals;" each.
  void CreateTable(const std::string& name, TAdsTableTypes type, bool oem, int memo_block,
                   const std::string& fields, const std::string& encoding = {});
  std::string GetEncoding();  // of the texts in the file: "UTF-8", "850"; empty when it is not known

  // To be shown once after opening: that characters of the texts are left over in the page
  // of the process, or that their encoding is not supported. Empty when all is well.
  std::string GetEncodingNotice();

  // ---- Indexes. An empty file name means the table's own index file. ----
  void CreateIndex(const std::string& file, const std::string& tag, const std::string& key,
                   const std::string& condition, const std::string& while_condition, unsigned options);
  void OpenIndex(const std::string& file);
  void CloseAllIndexes();
  void Reindex();
  void AddCustomKey(const std::string& tag);     // of the current record
  TAdsHandle GetIndexHandleByOrder(int number);  // from 1
  using TAdsDataSet::GetIndexName;
  std::string GetIndexName(TAdsHandle index);  // 0: the active one
  void SetIndexByOrder(int number);            // 0: natural order
  std::string GetIndexCondition();
  int GetKeyCount();

  // ---- Records ----
  int GetKeyNum();     // position of the current record in the active order, from 1
  int GetRecordNum();  // its physical number
  int GetAdsRecordCount();
  void GotoRecord(int number);
  void SkipRecords(int count);  // negative: back; past the end it stays on the last one with Eof
  // The one that the active order shows before (-1) or behind (1) a record, which it may hide itself;
  // 0: none. The current record stays.
  int RecordBeside(int number, int step);
  void DeleteCurrentRecord();

  // ---- The file, beside other programs ----
  // Waits until all changes are on the disk and the texts that they replaced are gone from the memo file.
  // False, and those texts stay: another program has changed the table meanwhile.
  bool SettleChanges();
  bool IsAsLeft() const;                // the whole table, since a change was first settled
  std::string ObstacleToTexts() const;  // for the user: why no memo can be written; mostly empty

  // ---- A text of the current record that is being edited: see TextOrigins ----
  std::string GetStoredText(const std::string& field);
  void SetTextOrigins(const TextOrigins& origins);  // of what is assigned between Edit and Post

  // ---- Expressions over the current record ----
  bool EvalLogicalExpr(std::string_view expression);
  TAdsExprKind EvalTestExpr(std::string_view expression);  // raises when it cannot be understood
  // Which values MISSING(FIELD) finds beside blank ones, until the table is closed everywhere.
  void SetMissingTest(std::function<bool(const std::string& value, const std::string& field)> test);

  // ---- Fields ----
  std::string GetFieldName(int number);
  int GetFieldNum(const std::string& name);
  TAdsFieldKind GetFieldType(const std::string& name);
  int GetFieldLength(const std::string& name);
  int GetFieldDecimals(const std::string& name);

 protected:
  void CheckAceResult(std::uint32_t code) const {
    if (code != kAdsNoCurrentRecord) Check(code);
  }
  void ResyncAfterMove();
  TAdsHandle EngineConnection();  // the component's, connected; 0 without one
};

// Puts copies of the closed table `draft`, its memo file and its .CPG in the place of the table `name`:
// all or none, even if the program is killed. The old table's .CDX and .CPG go with it.
// False when it was stopped: then nothing has changed.
bool ReplaceTableFiles(const std::string& name, const std::string& draft, TProgress& progress);

}  // namespace quillbox
