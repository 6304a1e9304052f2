#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/engine.h"
#include "engine/kwic.h"
#include "platform/base/progress.h"

namespace quillbox {

class DataFile;
class TAdvStringGrid;

struct ExportColumn {
  std::string title;
  char type = 'C';  // character, number, memo
  int width = 0;
  int decimals = 0;
};

// A result as rows of text, one at a time, for any kind of file.
class ExportRows {
 public:
  virtual ~ExportRows() = default;
  const std::vector<ExportColumn>& Columns() const { return columns_; }
  virtual int Count() const = 0;
  virtual void Get(int row, std::vector<std::string>& texts) const = 0;  // one for each column

 protected:
  std::vector<ExportColumn> columns_;
};

// A row for each case: record number, further variables, and how often it holds each
// included word or category.
std::unique_ptr<ExportRows> CaseCountRows(const Engine& engine, const DataFile& data);
// A row for each occurrence of a keyword.
std::unique_ptr<ExportRows> KwicListRows(const std::vector<KwicRow>& rows, const DataFile& data);
// What a result page shows.
std::unique_ptr<ExportRows> GridRows(const TAdvStringGrid& grid);

// Field names of a dBASE table: letters, digits and "_", at most 10, no two alike.
std::vector<std::string> FieldNames(const std::vector<ExportColumn>& columns);

// Writes a dBASE table, complete or not at all. The titles of fields whose names had
// to be changed go to a text file beside it. Raises when there are too many columns.
void WriteDataFile(const std::string& name, const ExportRows& rows, TProgress& progress);

}  // namespace quillbox
