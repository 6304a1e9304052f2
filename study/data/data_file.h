#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/case_filter.h"
#include "engine/table_case_source.h"
#include "platform/base/file_state.h"
#include "study/data/command_line.h"
#include "study/data/outside_files.h"
#include "study/data/variable_info.h"
#include "tableaccess/table.h"

namespace quillbox::study {

// The host's data file with its index, its variables and the record filter. The
// host's own index is opened and left as it is; orders that the program makes go to
// a file of the run's own folder, so read-only folders work as well.
class DataFile {
 public:
  // Raises with a message that says what is wrong: no such file, in use, unknown field.
  // EAbort: the user does not want to open what belongs to it and lies elsewhere.
  explicit DataFile(const CommandLine& line, const Confirm& confirm = {});

  const std::string& FileName() const {
    return name_;
  }  // behind a link to it, as all that belongs to it lies there
  OutsideFiles& Outside() { return outside_; }
  std::vector<std::string> Files() const;  // it and all that belong to it, whether they exist or not
  TAdsTable& Table1() { return table_; }
  TableCaseSource& Cases() { return *cases_; }
  const VariableDictionary& Variables() const { return variables_; }
  const std::vector<std::string>& TextVariables() const { return text_variables_; }
  const std::vector<std::string>& OtherVariables() const { return other_variables_; }
  std::vector<std::string> AllFields();
  // The values that occur, in all records, in ascending order, or only the first `most`; none of a memo.
  std::vector<std::string> ValuesOf(const std::string& variable, size_t most = SIZE_MAX);

  // Runs `change`, which writes to the table. Raises instead when there is an obstacle.
  void Write(const std::function<void()>& change);
  void SettleChanges();  // waits until they are on the disk, and what they replaced is gone from it
  std::string ObstacleToWriting() const;  // for the user; empty when there is none
  bool ChangedOutside() const;            // another program has written to it or moved it
  void RefuseToReadChanges() const;       // raises when that is so

  std::string DoubtOnTexts();          // whether they are what people wrote; empty when there is none
  std::vector<std::string> Notices();  // what the user should know of the data file and those beside it
  // The filter that came with the host's index; not active without one.
  const CaseFilter& HostFilter() const { return host_filter_; }
  // `build` makes another order in the index file that it is given and makes it the active
  // one. When it returns false or raises, the order of before is in force.
  bool ChangeOrder(const std::function<bool(const std::string& index_file)>& build);
  int RecordCount() const { return record_count_; }  // that pass the filter
  void CountRecords();                               // after an edit
  int Position();                                    // of the current record among them, from 1
  // How many pass without a value of a variable in the condition, which takes a blank number or date for 0. No
  // count reads those that lack one of the further variables.
  std::map<std::string, int> PassingWithoutValue(const std::string& condition);
  std::string GetValueLabel(const std::string& value, const std::string& variable) const {
    return variables_.GetValueLabel(value, variable);
  }

 private:
  void TakeVariables(const CommandLine& line);
  [[noreturn]] void RefuseWithoutText(const CommandLine& line);
  bool MakesGroups(const std::string& variable);
  void VisitRecords(const std::function<bool()>& visit);  // also deleted ones, as long as it returns true
  std::string LostTextsNotice();
  std::vector<FileState> States() const;
  bool MayBeLate(const std::vector<FileState>& now) const;
  void OpenIndex();
  void TakeHostFilter(const std::string& index);
  void UseIndex(const std::string& file);

  std::string name_;
  OutsideFiles outside_;
  std::vector<std::string> watched_;       // the files of the records and the memos
  mutable std::vector<FileState> states_;  // as this program knows them
  mutable std::vector<FileState> theirs_;  // as another program has left them
  bool written_ = false;                   // by this program
  std::string index_file_;                 // of the active order
  std::vector<std::string> notices_;
  bool index_is_own_ = false;
  int record_count_ = 0;
  CaseFilter host_filter_;
  TAdsTable table_;
  VariableDictionary variables_;
  std::vector<std::string> text_variables_, other_variables_;
  std::unique_ptr<TableCaseSource> cases_;
};

bool HoldsText(TAdsFieldKind kind);

// Do both names lead to one file, or would they if it were there?
bool SameFile(const std::string& a, const std::string& b);

// Makes the code page of the data file that of the program, so that its letters are
// letters. Call it before anything else is read: true means that the page has changed,
// and names that are there already must be read again. It looks into the texts, so it asks
// first when they really lie elsewhere.
bool UseCodePageOf(const std::string& data_file, const Confirm& confirm = {});

}  // namespace quillbox::study
