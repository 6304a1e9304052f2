#pragma once

#include <string>
#include <utility>
#include <vector>

#include "wordproc/document/document.h"

namespace quillbox::wp::html {

// The elements around the text of paragraphs: lists, tables, headings and divisions.
class BlockWriter {
 public:
  BlockWriter(TWPRTFText& text, std::string& out) : text_(text), out_(out) {}

  void BeginParagraph(const TWPParRecord& par);
  void BeginCell(const TWPParRecord& par);
  void End(bool ends_row);
  void CloseAll();
  bool InHeading() const { return in_heading_; }
  // The number of a heading is text before its own: each list would count anew.
  std::u16string TakeHeadingNumber() { return std::exchange(heading_number_, {}); }

 private:
  struct List {
    const TWPRTFNumberingStyle* style;
    int level;  // 0: a list of one level
    int last_number;
  };
  void Open(const std::string& name, const std::string& attributes);
  void BeginListItem(const TWPParRecord& par, const TWPRTFNumberingStyle& style);
  void BeginTable(const TWPParRecord& par);
  int ColumnSpan(const TWPCell& cell) const;
  void CloseList();
  void CloseTable();
  std::string BackgroundAttribute(const ParProperties& par) const;

  TWPRTFText& text_;
  std::string& out_;
  std::vector<List> lists_;
  std::u16string heading_number_;
  std::string end_tags_;  // of the current paragraph
  int table_number_ = 0;
  std::vector<int> columns_;  // of the open table: where they begin
  bool table_open_ = false;
  bool row_open_ = false;
  bool in_heading_ = false;
};

}  // namespace quillbox::wp::html
