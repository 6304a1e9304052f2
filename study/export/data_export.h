#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/progress.h"
#include "study/count.h"
#include "study/data/data_file.h"

namespace quillbox::study {

struct ExportColumn {
  std::string title;
  char type = 'C';  // character, number, date, memo
  int width = 0;
  int decimals = 0;
  bool to_the_right = false;  // ends at its right edge, as numbers do and what stands before a keyword
  int width_in_utf8 = 0;      // of characters
};

inline constexpr int kWidestText = 254;  // of a field of characters; what is longer is a memo

// Finds the field that holds all texts of a column. One that should be of numbers or dates
// becomes one of characters when a text is none.
class ColumnFitter {
 public:
  ColumnFitter(std::string title, char type) : title_(std::move(title)), type_(type) {}
  void Add(const std::string& text);
  ExportColumn Column() const;

 private:
  std::string title_;
  char type_;
  size_t longest_ = 1, longest_in_utf8_ = 1, digits_ = 1, decimals_ = 0;
};

// A result as cells of text, made when they are asked for, for any kind of file.
class ExportRows {
 public:
  virtual ~ExportRows() = default;
  const std::vector<ExportColumn>& Columns() const { return columns_; }
  virtual int Count() const = 0;
  virtual std::string Cell(int row, int col) const = 0;

 protected:
  std::vector<ExportColumn> columns_;
};

// A row for each case: record number, further variables, and how often it holds each
// included word or category.
std::unique_ptr<ExportRows> CaseCountRows(CountPtr count, DataFile& data);
// A row for each occurrence of a keyword; it borrows them.
std::unique_ptr<ExportRows> KwicListRows(const std::vector<KwicRow>& rows, DataFile& data);

// ---- dBASE tables (table_writer.cpp) ----

// Field names: letters, digits and "_", at most 10, no two alike.
std::vector<std::string> FieldNames(const std::vector<ExportColumn>& columns);

// The files beside a table that writing it replaces or removes, whether they exist or not.
std::vector<std::string> CompanionsOfDataFile(const std::string& name);

// Writes a table, complete or not at all: false when it was stopped. Its texts are in `encoding`, named as by
// TAdsExtendedDataSet::GetEncoding, or in UTF-8 when that cannot hold them. The titles of fields whose names had to
// be changed go to a text file beside it. Raises when there are too many columns.
bool WriteDataFile(const std::string& name, const ExportRows& rows, const std::string& encoding,
                   TProgress& progress);

}  // namespace quillbox::study
